/*
 * Follows the result of a SQL tab through openSource into the insights store, once up to a
 * question that the user declines and once on to a refresh. Each test starts the query back end
 * first and then polls a store, because openSource returns nothing that could be awaited.
 */
import { expect, test } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { resultOf, startQueries } from '@/frontend/state/testing/testQueries'
import { INITIAL_SQL_TAB } from '@/frontend/state/workbench/sql/sqlTab'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import type { ResultRequest } from '@/shared/data/queryRequest'
import { openSource } from './openSource'

test('asks before it charts rows of a SQL tab that only the user’s session can read', async () => {
  await startQueries()
  const resultSet = { columns: [], rows: [{ id: 99 }], rowCount: 1 }
  const ran = resultOf({ connectionId: 'a', sql: 'SELECT id FROM t' })
  const tab = { ...INITIAL_SQL_TAB, result: { ...ran, ownSession: 'the database staging' } }
  openSource({ kind: 'result', tab, resultSet })
  // The question may come up after openSource has returned. Without this wait the optional call
  // below could find no question and pass over it silently.
  await expect.poll(() => useQuestions.getState()).toHaveLength(1)
  useQuestions.getState()[0]?.answer(false)
  expect(useInsightsStore.getState().dataset).toBeNull()
})

test('a refresh reads the result of a script that was charted, and not its first one', async () => {
  const read: ResultRequest[] = []
  await startQueries({
    query: {
      read: (request) => {
        read.push(request)
        return resultOf(request)
      },
    },
  })
  const setOf = (id: number) => ({ columns: [], rows: [{ id }], rowCount: 1 })
  const second = setOf(2)
  const sql = 'SELECT 1 AS id; SELECT 2 AS id'
  const result = { ...resultOf({ connectionId: 'a', sql }), resultSets: [setOf(1), second] }
  // The set passed here is the second one of the script, with id 2, so a refresh has to ask for
  // index 1.
  openSource({ kind: 'result', tab: { ...INITIAL_SQL_TAB, sql, result }, resultSet: second })
  await expect.poll(() => useInsightsStore.getState().dataset?.rows).toEqual([{ id: 2 }])
  await useInsightsStore.getState().refreshActiveDataset()
  // An array has to match in length too: there was exactly one read, so charting ran no statement
  // and only the refresh did.
  expect(read).toMatchObject([{ sql, resultSetIndex: 1 }])
})
