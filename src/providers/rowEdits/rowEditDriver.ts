import type { RunningQueries, Stop } from '@/providers/common/runningQueries'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { TableRef } from '@/shared/data/tableRef'
import type { ParameterizedStatement } from './parameterizedStatement'

/** What each writable source must provide. `createRowEditor` builds the edits, inserts and deletes on it. */
export interface RowEditDriver {
  readonly dialect: SqlDialect
  /** Throws when the connection isn't open. */
  describeTarget(table: TableRef): RowEditTarget
  /** All that runs on the table's connection. */
  getQueries(table: TableRef): RunningQueries
  /** Lends one database session to `use` and takes it back afterwards. Rejects when none can be had. */
  withSession<T>(
    table: TableRef,
    use: (session: RowEditSession) => Promise<T>,
    signal?: AbortSignal,
  ): Promise<T>
}

export interface RowEditTarget {
  /** The profile's setting. */
  readOnly: boolean
  /** From the last catalog; without them names are taken as given. */
  columns?: CatalogColumn[]
}

type Answer<T> = T | Promise<T>

/**
 * One session of the database, used by one operation at a time. When it answers without promises,
 * a transaction runs without a pause and no other statement of the program can fall into it.
 */
export interface RowEditSession {
  /** Must fail when a transaction is open already: that is the user's, and it is left alone. */
  begin(): Answer<void>
  run(statement: ParameterizedStatement): Answer<StatementOutcome>
  commit(): Answer<void>
  /** Called only after `begin` succeeded. Its failure is ignored. Returns a text if not all could be undone. */
  rollback(): Answer<unknown>
  /** Ends the running statement. */
  stop: Stop
  /** Whether the server, or the line to it, is out of reach: nobody knows what became of the last statement. */
  isLost(): Answer<boolean>
}

export interface StatementOutcome {
  /** As the client delivers them; empty for a statement that returns none. */
  rows: Record<string, unknown>[]
  /** Rows changed by the statement itself, without those that its triggers changed. */
  affectedRows: number
  /** MySQL's insert id, or what Oracle put into `rowIdParam`. */
  newRowId?: number | string
}
