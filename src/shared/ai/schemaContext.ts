import type { SqlDialect } from '@/shared/data/sqlDialect'

/** What the user is working on, as far as the assistant is told. */
export interface WorkContext {
  currentSql?: string
  currentSqlTitle?: string
  /** The last error that the database gave for `currentSql`. */
  currentSqlError?: string
  /** Full or bare names. */
  selectedTables?: string[]
}

export interface SchemaContextOptions extends WorkContext {
  /** The user's question. */
  promptHint?: string
  maxTables?: number
  maxTokens?: number
}

/** What the assistant is told about a database. */
export interface SchemaContextPreview {
  connectionId: string
  databaseName: string
  dialect: SqlDialect
  /** Tables and views written out in `schemaDdl`. */
  tableCount: number
  /** All tables and views of the catalog. */
  totalTableCount: number
  estimatedTokens: number
  schemaDdl: string
  containsRowData: false
  includedQueryTitle?: string
  includedQuerySql?: string
  includedQueryError?: string
}
