/*
 * Starts the real workbench store over a fake back end, so that tests can run, save and delete
 * queries without a database. Handlers answer from memory: statements go into a log and saved
 * queries into a map, and both are returned for checking. A test can replace single handlers. The
 * start installs the back end first, then resets the stores, and connects last.
 */
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useToasts } from '@/frontend/ui/overlay/toast'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { catalogOf, profileOf } from './testWorkbench'

/**
 * Echoes the request in the result. The rowCount of 2 comes without any rows, so it serves to
 * check counts, not data.
 */
export const resultOf = ({ sql, connectionId, queryId = '' }: QueryRequest): QueryResult => ({
  queryId,
  connectionId,
  sql,
  dialect: 'sqlite',
  resultSets: [{ columns: [], rows: [], rowCount: 2 }],
  executionTimeMs: 4,
  executedAt: '',
})

export const analysisOf = (sql: string): SqlSafetyAnalysis => {
  // Looks only at the start of the text and only at capitals: "DELETE FROM t" needs confirmation,
  // "delete from t" does not.
  const safe = !/^(DELETE|DROP)/.test(sql)
  return {
    safe,
    requiresConfirmation: !safe,
    severity: safe ? 'safe' : 'destructive',
    statementCount: 1,
    findings: [],
    parserUsed: 'ast',
    summary: safe ? 'Safe' : 'Deletes rows',
  }
}

/** A graph's SQL in these tests: the names of its tables. */
const sqlOf = (ir: QueryGraphIr) => ir.tables.map(({ name }) => name).join()

/**
 * Handlers given here replace the defaults of the same name and leave the others in place. The
 * saved queries fill the map before the start.
 */
interface Answers {
  connections?: Partial<HandlersOf<'connections'>>
  query?: Partial<HandlersOf<'query'>>
  savedQueries?: Partial<HandlersOf<'savedQueries'>>
  designer?: Partial<HandlersOf<'designer'>>
  insights?: Partial<HandlersOf<'insights'>>
  saved?: SavedQuery[]
}

/** The store connected to "a", over a back end that also has "b", runs every statement and keeps what is saved. */
export const startQueries = async ({
  connections,
  query,
  savedQueries,
  designer,
  insights,
  saved = [],
}: Answers = {}) => {
  const executed: string[] = []
  const kept = new Map(saved.map((record) => [record.id, record]))
  // Serves both execute and read, so either one leaves a line such as "a: SELECT 1" in the log. A
  // handler that a test puts in their place does not write to it.
  const answer = (request: QueryRequest) => {
    executed.push(`${request.connectionId}: ${request.sql}`)
    return resultOf(request)
  }
  const requests = new RequestTable()
  requests.handle('connections', {
    list: () => [profileOf('a'), profileOf('b')],
    connect: (id) => ({ ok: true, catalog: catalogOf(id, ['Orders', 'Items']) }),
    ...connections,
  })
  requests.handle('query', {
    execute: answer,
    read: answer,
    analyzeSafety: (sql) => analysisOf(sql),
    ...query,
  })
  requests.handle('savedQueries', {
    list: (connectionId) => [...kept.values()].filter((record) => record.connectionId === connectionId),
    save: (input) => {
      // A query without an id is numbered by the size of the map: with two kept, the next one is
      // "new2".
      const id = input.id ?? `new${kept.size}`
      // The order of the spread matters: the input may override the defaults before it, but the id
      // comes last, so an undefined id in the input cannot erase the new one.
      const record = { preferredMode: input.kind, createdAt: '', updatedAt: '', ...input, id }
      kept.set(id, record)
      return record
    },
    rename: (id, name) => {
      const record = kept.get(id)
      // Stores a changed copy, so a record handed out earlier keeps its old name. An unknown id
      // gives null.
      if (record) kept.set(id, { ...record, name })
      return kept.get(id) ?? null
    },
    // Takes one id or a list of them. The map runs over every id before includes looks at the
    // results, so all are deleted, and ok is true if at least one was there.
    delete: (ids) => ({
      ok: [ids]
        .flat()
        .map((id) => kept.delete(id))
        .includes(true),
    }),
    ...savedQueries,
  })
  requests.handle('designer', { emitSql: (ir) => ({ sql: sqlOf(ir) }), ...designer })
  requests.handle('insights', {
    list: () => [],
    validateReadOnlySql: (sql) =>
      /^(INSERT|UPDATE|DELETE)/.test(sql) ? { ok: false, reason: '' } : { ok: true },
    ...insights,
  })
  // Has to come before the store's first request below, which these handlers answer.
  answerPageWith(requests)
  stubLocalStorage()
  useToasts.setState([], true)
  // Puts back the initial state left changed by an earlier test. Loading worksheets is replaced
  // with a no-op, as no handler for them is registered here.
  useWorkbenchStore.setState({ ...useWorkbenchStore.getInitialState(), loadSavedWorksheets: async () => {} })
  // This is the getter itself, so workbench() gives a test the current state on each call, not a
  // snapshot from the start.
  const workbench = useWorkbenchStore.getState
  await workbench().refreshConnections()
  await workbench().connectToProfile('a')
  // Clears whatever toasts the connecting raised, so a test sees only those of its own actions.
  useToasts.setState([], true)
  return { workbench, executed, kept }
}

/**
 * The id is part of the SQL, so a line in the log can be traced to its query.
 */
export const savedQueryOf = (id: string, more: Partial<SavedQuery> = {}): SavedQuery => ({
  id,
  connectionId: 'a',
  name: `Query ${id}`,
  kind: 'sql',
  preferredMode: 'sql',
  sql: `SELECT '${id}'`,
  createdAt: '',
  updatedAt: '',
  ...more,
})
