import type { RowValues } from './cellValue'
import type { SqlDialect } from './sqlDialect'

/** Begins the error of a run that the user stopped. More lines may tell what became of a transaction. */
export const QUERY_CANCELLED = 'Query cancelled.'

/** Begins the reason why the program itself has held a statement back. */
export const NOT_RUN = 'Not run:'

export interface QueryResult {
  queryId: string
  connectionId: string
  sql: string
  dialect: SqlDialect
  /** A failed run may still hold the sets that came before the failure. */
  resultSets: ResultSet[]
  messages?: string[]
  executionTimeMs: number
  executedAt: string
  /** Present exactly when the statement failed. */
  error?: string
  /** The place in `sql` where a failed run stopped, if that is known. */
  stoppedAt?: number
  /**
   * What only the user's session has, in words: another database, other schemas, temporary tables. Any other session may
   * read other rows. Absent where all read the same.
   */
  ownSession?: string
  /** A transaction was open at the end: its changes wait for a COMMIT. */
  isUncommitted?: boolean
}

/** One page of one result. */
export interface ResultSet {
  columns: ResultColumn[]
  rows: RowValues[]
  /** Rows on this page. */
  rowCount: number
  totalRowCountEstimate?: number
  /** Rows exist beyond this page. */
  truncated?: boolean
  /** Rows that a sandbox lacks from the start, in words: totals don't cover them. */
  leftOut?: string
  /** Rows changed by a statement that returns none. */
  affectedRows?: number
}

export interface ResultColumn {
  /** Unique within its result set. */
  name: string
  dataType: string
  nullable: boolean
  isIdentity?: boolean
  isPrimaryKey?: boolean
  /** Its source has judged these texts by the whole file, and nothing may take them for numbers or days. */
  isText?: boolean
}
