import type { ParameterizedStatement } from '@/providers/rowEdits/parameterizedStatement'
import type { StatementOutcome } from '@/providers/rowEdits/rowEditDriver'
import { validatePragmaStatement } from '@/providers/safety/readOnlyPragma'
import type { SqliteDatabase, SqliteStatement } from '@/providers/sqlite/engine'
import type { CellValue } from '@/shared/data/cellValue'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { quoteIdent } from '@/shared/sql/quoting'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import type { WrittenOutput } from './protocol'
import { readCatalogObjects } from './readCatalog'
import { type RowStatement, readRows } from './readRows'
import { runSql } from './runSql'

/** What a task may ask of the program while it runs. */
export interface RunningTask {
  /** Throws when the program no longer wants the task. */
  throwIfStopped(): void
  /** Refuses a statement that would change a file which is no longer in its place. */
  prepare<Row>(sql: string): Promise<SqliteStatement<unknown[], Row>>
  /** Runs the statement again if the file was locked, after the program's own readers have released it. */
  retryUnlocked<T>(run: () => T | Promise<T>): Promise<T>
}

/** After this time, a counting task returns what it has. */
const COUNTING_STRETCH_MS = 50

/** The engine takes every number for a fraction: 5 would arrive in a text column as "5.0". */
const toBound = (value: CellValue): unknown =>
  typeof value === 'number' && Number.isSafeInteger(value) ? BigInt(value) : value

/** Changes of a setting, such as keeping a lock, count as reading for the engine. */
const setsPragma = (sql: string): boolean => {
  const code = splitSql(sql, 'sqlite').filter(({ kind }) => kind !== 'comment')
  const text = code
    .map(({ source }) => source)
    .join('')
    .trim()
  return /^PRAGMA\b/i.test(text) && !validatePragmaStatement(text).ok
}

/** What the process does for the program, one task at a time. */
export const createTasks = (database: SqliteDatabase, task: RunningTask) => ({
  readVersion: () => database.prepare<[], string>('SELECT sqlite_version()').pluck().get(),

  /** Whatever the user typed. */
  runSql: (request: QueryRequest) => runSql(database, request, task),

  /** One statement, which may change nothing. */
  readSql: async (request: QueryRequest): Promise<WrittenOutput> => {
    const sql = request.sql.trim()
    if (!sql) return { resultSets: [] }
    const statement: RowStatement = database.prepare(sql)
    if (!statement.reader || !statement.readonly || setsPragma(sql)) {
      throw new Error('The program runs only queries by itself.')
    }
    return { resultSets: [await readRows(statement, request, task.throwIfStopped)] }
  },

  readCatalog: () => readCatalogObjects(database),

  readDdl: (name: string) =>
    database
      .prepare<[string], string>("SELECT sql FROM sqlite_master WHERE name = ? AND type IN ('table', 'view')")
      .pluck()
      .get(name),

  /** Counts the first of these tables and views, as far as it gets in a moment. A broken one gives null. */
  countRows: (names: readonly string[]): (number | null)[] => {
    const end = performance.now() + COUNTING_STRETCH_MS
    const counts: (number | null)[] = []
    for (const name of names) {
      try {
        const sql = `SELECT COUNT(*) FROM ${quoteIdent(name, 'sqlite')}`
        counts.push(database.prepare<[], number>(sql).pluck().get() ?? null)
      } catch {
        counts.push(null)
      }
      if (performance.now() > end) break
    }
    return counts
  },

  /** One statement of a row's edit. */
  runStatement: async ({
    sql,
    positionalParams,
  }: Pick<ParameterizedStatement, 'sql' | 'positionalParams'>): Promise<StatementOutcome> => {
    const statement = await task.prepare<Record<string, unknown>>(sql)
    return task.retryUnlocked(() => {
      const values = positionalParams.map(toBound)
      if (!statement.reader) return { rows: [], affectedRows: statement.run(...values).changes }
      const rows = statement.safeIntegers().all(...values)
      return { rows, affectedRows: rows.length }
    })
  },
})

type EngineTasks = ReturnType<typeof createTasks>
export type TaskName = keyof EngineTasks
export type TaskArguments<Name extends TaskName> = Parameters<EngineTasks[Name]>
export type TaskAnswer<Name extends TaskName> = Awaited<ReturnType<EngineTasks[Name]>>
