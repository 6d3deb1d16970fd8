import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'

export type InsightSource = TableSource | SavedQuerySource | SqlSource | WizardSource

interface RowLimit {
  /** 0 means all rows. Absent: the limit the user prefers. */
  maxRows?: number
  /** The user wants no more than `maxRows`. Without it, the usual limit is only for what is too large. */
  isLimitChosen?: boolean
}

export interface TableSource extends RowLimit {
  kind: 'table'
  schema: string
  tableName: string
  /** For display, look-ups and keys. SQL is written from the two names above. */
  fullName: string
}

export interface SavedQuerySource extends RowLimit {
  kind: 'saved_query'
  savedQueryId: string
  nameSnapshot: string
  /** Runs only when the saved query is gone. */
  sqlSnapshot: string
}

interface WrittenSql extends RowLimit {
  sql: string
  title?: string
  /** The values that took the place of the statement's parameters, such as "area = West". */
  given?: string
}

/** Blank SQL means no rows of its own. */
export interface SqlSource extends WrittenSql {
  kind: 'sql'
  /** Which result of a script it is. */
  resultSetIndex?: number
}

export interface WizardSource extends WrittenSql {
  kind: 'wizard'
  queryGraphIr?: QueryGraphIr
}
