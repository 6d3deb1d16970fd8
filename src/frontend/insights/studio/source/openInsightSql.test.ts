/*
 * Tests the SQL tab that an insight opens: its statement in the connection's dialect, its title
 * and its connection. Both stores are filled by hand, and the dataset is left unread, so the
 * statement has to be built from the source.
 */
import { expect, test } from 'vitest'
import { newDraft } from '@/frontend/insights/drafts/newDraft'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { startInsights } from '@/frontend/insights/testing/testInsights'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { openInsightSql } from './openInsightSql'

/** Opens the SQL of an insight on a table, and returns the new SQL tab. */
const openSqlOf = async (connectionId: string, dialect: SqlDialect) => {
  await startInsights()
  const source = { kind: 'table', schema: 'sales', tableName: 'Orders', fullName: 'sales.Orders' } as const
  // Set after startInsights, so that this draft is the one in use. Its blank name is why the tab
  // is titled Insight.
  useInsightsStore.setState({ draft: newDraft({ connectionId, name: '', visualType: 'bar', source }) })
  useWorkbenchStore.setState({ catalog: catalogWith({ dialect }) })
  openInsightSql()
  // A new tab is expected at the end of the list.
  return useWorkbenchStore.getState().sqlTabs.at(-1)
}

test.each<[SqlDialect, string]>([
  ['tsql', 'SELECT TOP 5000 * FROM [sales].[Orders]'],
  ['oracle', 'SELECT * FROM "sales"."Orders" FETCH FIRST 5000 ROWS ONLY'],
])('a table that was never read opens as a statement that %s can run', async (dialect, sql) => {
  expect(await openSqlOf('a', dialect)).toMatchObject({ title: 'Insight', sql })
})

// An ordinary connection id such as a isn't passed on, so the tab's connectionId stays undefined;
// federation:s is kept as it is.
test('the statement runs on the connection that the window shows, that of a sandbox in its sandbox', async () => {
  expect((await openSqlOf('a', 'tsql'))?.connectionId).toBeUndefined()
  expect((await openSqlOf('federation:s', 'tsql'))?.connectionId).toBe('federation:s')
})
