import { expect, test } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { resultOf, startQueries } from '@/frontend/state/testing/testQueries'
import { INITIAL_SQL_TAB } from '@/frontend/state/workbench/sql/sqlTab'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import { openSource } from './openSource'

test('asks before it charts rows of a SQL tab that only the user’s session can read', async () => {
  await startQueries()
  const resultSet = { columns: [], rows: [{ id: 99 }], rowCount: 1 }
  const ran = resultOf({ connectionId: 'a', sql: 'SELECT id FROM t' })
  const tab = { ...INITIAL_SQL_TAB, result: { ...ran, ownSession: 'the database staging' } }
  openSource({ kind: 'result', tab, resultSet })
  await expect.poll(() => useQuestions.getState()).toHaveLength(1)
  useQuestions.getState()[0]?.answer(false)
  expect(useInsightsStore.getState().dataset).toBeNull()
})
