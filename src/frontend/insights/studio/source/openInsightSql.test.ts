import { expect, test, vi } from 'vitest'
import { newDraft } from '@/frontend/insights/drafts/newDraft'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { startInsights } from '@/frontend/insights/testing/testInsights'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { openInsightSql } from './openInsightSql'

test.each<[SqlDialect, string]>([
  ['tsql', 'SELECT TOP 5000 * FROM [sales].[Orders]'],
  ['oracle', 'SELECT * FROM "sales"."Orders" FETCH FIRST 5000 ROWS ONLY'],
])('a table that was never read opens as a statement that %s can run', async (dialect, sql) => {
  await startInsights()
  const source = { kind: 'table', schema: 'sales', tableName: 'Orders', fullName: 'sales.Orders' } as const
  useInsightsStore.setState({ draft: newDraft({ connectionId: 'a', name: '', visualType: 'bar', source }) })
  const createSqlTab = vi.fn()
  useWorkbenchStore.setState({ createSqlTab, catalog: catalogWith({ dialect }) })
  openInsightSql()
  expect(createSqlTab).toHaveBeenCalledWith('Insight', sql, { connectionId: 'a', dialect })
})
