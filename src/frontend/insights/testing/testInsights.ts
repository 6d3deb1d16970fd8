/*
 * Gives insight tests a back end in memory and sample data. startInsights registers the handlers,
 * connects the page to them, resets the store and loads the insights of connection "a". The
 * handlers share a map of stored insights and a list of executed statements with the test, which
 * can fill or inspect them around its calls to the store.
 */
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'

/** Sales by region, as many rows as asked for. */
export const salesOf = ({ sql, connectionId }: QueryRequest, rowCount = 2): QueryResult => {
  // Row 0 is R0 with sales of 0 and row 1 is R1 with 10, so a test can tell rows apart and work
  // out totals.
  const rows = Array.from({ length: rowCount }, (_, index) => ({ region: `R${index}`, sales: index * 10 }))
  const columns = [
    { name: 'region', dataType: 'text', nullable: true },
    { name: 'sales', dataType: 'integer', nullable: true },
  ]
  return {
    queryId: '',
    connectionId,
    sql,
    dialect: 'sqlite',
    resultSets: [{ columns, rows, rowCount }],
    executionTimeMs: 4,
    executedAt: '',
  }
}

/**
 * An input with an id keeps it, so saving it replaces the stored record. The fixed timestamps keep
 * records equal from run to run.
 */
export const savedFrom = (input: InsightRecordInput, newId: string): InsightRecord => ({
  ...input,
  id: input.id ?? newId,
  schemaVersion: 1,
  createdAt: '',
  updatedAt: 'now',
})

interface Answers {
  /**
   * A handler given here replaces the standard one of that name; the others stay.
   */
  query?: Partial<HandlersOf<'query'>>
  insights?: Partial<HandlersOf<'insights'>>
}

/** The requests of a back end that keeps insights, and answers every statement with sales by region. */
export const answerInsights = (requests: RequestTable, { query, insights }: Answers = {}) => {
  const stored = new Map<string, InsightRecord>()
  let lastId = 0
  const executed: string[] = []
  requests.handle('query', {
    read: (request) => {
      // A test that passes its own read replaces this handler, and executed then stays empty.
      executed.push(request.sql)
      return salesOf(request)
    },
    ...query,
  })
  requests.handle('insights', {
    validateReadOnlySql: () => ({ ok: true }),
    list: (connectionId) => [...stored.values()].filter((insight) => insight.connectionId === connectionId),
    save: (input) => {
      // The counter goes up with each save, also for an input that has an id, so the numbers of
      // new records can have gaps.
      const insight = savedFrom(input, `saved-${++lastId}`)
      stored.set(insight.id, insight)
      return insight
    },
    rename: (id, name) => {
      const insight = stored.get(id)
      // Stores a copy, so a record that a test took from the map earlier keeps its old name.
      if (insight) stored.set(id, { ...insight, name })
      return stored.get(id) ?? null
    },
    // Map.delete tells whether the id was there, so ok is false for an unknown one.
    delete: (id) => ({ ok: stored.delete(id) }),
    ...insights,
  })
  return { stored, executed }
}

/** The insight store of a window that has just connected to "a". */
export const startInsights = async (answers?: Answers) => {
  const requests = new RequestTable()
  const backEnd = answerInsights(requests, answers)
  answerPageWith(requests)
  stubLocalStorage()
  // The store is shared by all tests of a module. Passing true replaces its state instead of
  // merging, so nothing remains from an earlier test.
  useInsightsStore.setState(useInsightsStore.getInitialState(), true)
  // Comes after the handlers, the storage stub and the reset, since a later reset would throw away
  // what it loads.
  await useInsightsStore.getState().loadSavedInsights('a')
  return backEnd
}

/** From columns such as "id int, name text". */
export const catalogTable = (name: string, columns: string): CatalogTable => ({
  schema: 'main',
  name,
  fullName: `main.${name}`,
  kind: 'table',
  columns: columns.split(', ').map((column, index) => {
    // This name is the column's and hides the table's. Only the first two words count: "price
    // double precision" gets the type double.
    const [name = '', dataType = ''] = column.split(' ')
    return {
      name,
      dataType,
      nullable: true,
      isPrimaryKey: false,
      isForeignKey: false,
      ordinalPosition: index + 1,
    }
  }),
  indexes: [],
  foreignKeys: [],
})
