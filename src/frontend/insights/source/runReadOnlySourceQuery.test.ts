/*
 * Checks how a source's statement is chosen, validated, filled with parameter values and read. The
 * run helper answers the requests for validation, saved queries and reads with handlers that a
 * test can replace, and records the reads that reach the query handler. Tests then compare the
 * outcome with those records, so a refusal must both name its reason and leave no read behind.
 */
import { beforeEach, expect, test } from 'vitest'
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { savePreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { InsightSource } from '@/shared/insights/insightSource'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { askForParametersAgain, runReadOnlySourceQuery } from './runReadOnlySourceQuery'

/**
 * The blanks around the statement must be gone when it runs. Its text differs from the snapshot's,
 * so the executed SQL tells which of the two was taken.
 */
const SAVED: SavedQuery = {
  id: 'q',
  connectionId: 'c',
  name: 'Q',
  kind: 'sql',
  preferredMode: 'sql',
  sql: ' SELECT 2 LIMIT 7 ',
  createdAt: '',
  updatedAt: '',
}
const SNAPSHOT: InsightSource = {
  kind: 'saved_query',
  savedQueryId: 'q',
  nameSnapshot: 'Q',
  sqlSnapshot: 'SELECT 1 LIMIT 7',
  maxRows: 50_000,
}

/**
 * Throwing inside a handler makes the request fail, and an empty message leads to the fallback
 * texts.
 */
const fail = (message: string) => () => {
  throw new Error(message)
}

let executed: QueryRequest[]
beforeEach(() => {
  executed = []
  stubLocalStorage()
})

interface Answers {
  validate?: HandlersOf<'insights'>['validateReadOnlySql']
  read?: () => Partial<QueryResult>
  savedQueries?: () => SavedQuery[]
}

/**
 * By default every statement passes validation, no saved query exists and a read gives two rows.
 */
const run = (
  source: InsightSource,
  { validate = () => ({ ok: true }), read, savedQueries = () => [] }: Answers = {},
) => {
  const requests = new RequestTable()
  requests.handle('insights', { validateReadOnlySql: validate })
  requests.handle('savedQueries', { list: savedQueries })
  requests.handle('query', {
    read: (request) => {
      // Recorded before the test's own answer is made, so a read that fails counts as well.
      executed.push(request)
      return {
        queryId: '',
        ...request,
        dialect: 'sqlite',
        resultSets: [{ columns: [], rows: [{ a: 1 }, { a: 2 }], rowCount: 2 }],
        executionTimeMs: 4,
        executedAt: '',
        ...read?.(),
      }
    },
  })
  answerPageWith(requests)
  return runReadOnlySourceQuery('c', source, 'sqlite')
}

test('a source runs with its limit, else with the one the user prefers', async () => {
  savePreferredRowLimit(10_000)
  const outcome = await run({ kind: 'sql', sql: ' SELECT 1 LIMIT 2 ' })
  // The single entry also shows that nothing is read twice: two rows are far below the limit of
  // 10,000.
  expect(executed).toEqual([{ connectionId: 'c', sql: 'SELECT 1 LIMIT 2', maxRows: 10_000 }])
  expect(outcome).toMatchObject({
    ok: true,
    dataset: {
      rows: [{ a: 1 }, { a: 2 }],
      truncated: false,
      executionTimeMs: 4,
      resolvedSql: 'SELECT 1 LIMIT 2',
    },
  })
  // Two rows under a limit of 2 count as cut, because the answer doesn't say whether more exist.
  expect(await run({ kind: 'sql', sql: 'SELECT 1', maxRows: 2 })).toMatchObject({
    dataset: { truncated: true },
  })
})

// A statement of blanks is trimmed to nothing and a failed listing counts as an empty one, so both
// end at the snapshot. The limit of 50,000 comes from the source in each case.
test.each([
  ['a saved query runs as it is now', () => [SAVED], 'SELECT 2 LIMIT 7'],
  ['one that is gone runs as it was', () => [], 'SELECT 1 LIMIT 7'],
  ['one that was emptied runs as it was', () => [{ ...SAVED, sql: ' ' }], 'SELECT 1 LIMIT 7'],
  ['without an answer it runs as it was', fail('gone'), 'SELECT 1 LIMIT 7'],
])('%s', async (_, savedQueries, sql) => {
  expect(await run(SNAPSHOT, { savedQueries })).toMatchObject({ ok: true, dataset: { resolvedSql: sql } })
  expect(executed).toEqual([{ connectionId: 'c', sql, maxRows: 50_000 }])
})

// The blank statement must be turned down before validation: if the validator were asked, its
// error would replace the expected message. A validator that fails blocks the statement just as a
// refusal does.
test.each<[string, Answers, string]>([
  [' ', { validate: fail('never asked') }, 'No SQL query is configured for this data source.'],
  ['DROP', { validate: () => ({ ok: false, reason: 'It drops.' }) }, 'It drops.'],
  [
    'DROP',
    { validate: () => ({ ok: false, reason: '' }) },
    'Vuzuveru executes read-only SELECT queries only. Write or DDL statements are blocked.',
  ],
  ['SELECT', { validate: fail('gone') }, 'Read-only validation failed: gone'],
  ['SELECT', { validate: fail('') }, 'Unable to validate read-only SQL safety.'],
])('%j never runs with %o', async (sql, answers, error) => {
  expect(await run({ kind: 'sql', sql }, answers)).toEqual({ ok: false, error })
  expect(executed).toEqual([])
})

// The first two reads throw, while the third answers normally and carries its error as a field;
// both ways must end in the same kind of failure.
test.each([
  [fail('gone'), 'gone'],
  [fail(''), 'Failed to load dataset for Insight.'],
  [() => ({ error: 'no such table' }), 'no such table'],
])('a run that fails says why', async (read, error) => {
  expect(await run({ kind: 'sql', sql: 'SELECT' }, { read })).toEqual({ ok: false, error })
})

test('a statement without a result has no rows', async () => {
  const outcome = await run({ kind: 'sql', sql: 'SELECT' }, { read: () => ({ resultSets: [] }) })
  expect(outcome).toMatchObject({ ok: true, dataset: { columns: [], rows: [], truncated: false } })
})

// The values are kept in a map of the module, by connection and statement, so they outlive a
// single load. The third load gets no answer from the test and would hang if it asked again.
test('values are asked for once by all that load a query, and again when the user loads it', async () => {
  const workbench = useWorkbenchStore.getState
  const answer = async (value: string | null) => {
    // The prompt opens only after some asynchronous steps of the load, so it has to be waited for.
    await expect.poll(() => workbench().parameterPrompt).not.toBeNull()
    if (value === null) workbench().dismissParameterPrompt()
    else workbench().parameterPrompt?.onSubmit({ '@id': { type: 'number', value } })
  }
  const load = () => run({ kind: 'sql', sql: 'SELECT @id' })
  const tiles = Promise.all([load(), load()])
  await answer('24')
  await tiles
  await load()
  expect(executed.map(({ sql }) => sql)).toEqual(['SELECT 24', 'SELECT 24', 'SELECT 24'])

  askForParametersAgain()
  // Dismissing the prompt gives no statement to run, hence the count of reads below stays at 3.
  const [refused] = await Promise.all([load(), answer(null)])
  expect(refused).toEqual({ ok: false, error: 'Not run: the query needs a value for @id.' })
  expect(executed).toHaveLength(3)
})
