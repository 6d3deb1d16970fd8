import type { SqlDialect } from '@/shared/data/sqlDialect'

/** Always quotes; a closing quote inside the name is doubled. */
export const quoteIdent = (name: string, dialect?: SqlDialect): string => {
  if (dialect === 'tsql') return `[${name.replaceAll(']', ']]')}]`
  if (dialect === 'mysql') return `\`${name.replaceAll('`', '``')}\``
  return `"${name.replaceAll('"', '""')}"`
}

/** These keep every table in one schema, whose name the catalog gives but no statement needs. */
export const hasOneSchema = (dialect: SqlDialect): boolean => dialect === 'sqlite' || dialect === 'duckdb'

/** The quoted table, behind its quoted schema where the source has schemas. */
export const formatQualifiedTable = (
  schema: string | undefined,
  tableName: string,
  dialect: SqlDialect,
): string => {
  const table = quoteIdent(tableName, dialect)
  if (!schema || (hasOneSchema(dialect) && (schema === 'main' || schema === 'default'))) return table
  return `${quoteIdent(schema, dialect)}.${table}`
}
