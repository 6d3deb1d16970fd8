/*
 * Tells which dialects can have their schema changed and writes the table name of a DDL statement,
 * trimmed and quoted.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'

export type SchemaDdlDialect = Exclude<SqlDialect, 'duckdb'>

export interface SchemaDdlTarget {
  schema?: string
  tableName: string
}

export const isSchemaDdlSupportedDialect = (dialect: SqlDialect): dialect is SchemaDdlDialect =>
  dialect !== 'duckdb'

/**
 * A schema of nothing but blanks counts as absent, so no empty qualifier gets in front of a name.
 */
export const hasExplicitSchema = (schema: string | undefined): schema is string => Boolean(schema?.trim())

/** SQLite names the schema of a new index before the index, never before the table. */
export const formatDdlQualifiedTable = (
  schema: string | undefined,
  tableName: string,
  dialect: SqlDialect,
): string =>
  dialect === 'sqlite'
    ? quoteIdent(tableName.trim(), dialect)
    : formatQualifiedTable(schema?.trim(), tableName.trim(), dialect)
