/*
 * Writes a view that selects all columns of the target table, or one sample value when there is no
 * target. The query is built first and already ends in a semicolon, so the dialect cases only put
 * their CREATE clause in front.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'

const selectFrom = (dialect: SqlDialect, target: string | undefined): string => {
  if (target) return `SELECT *\nFROM ${target};`
  // DUAL is Oracle's one-row table for a SELECT that reads no table. The alias is in capitals so
  // that it can also be queried without quotes.
  if (dialect === 'oracle') return 'SELECT 1 AS "SAMPLE_VALUE"\nFROM DUAL;'
  return `SELECT 1 AS ${quoteIdent('SampleValue', dialect)};`
}

export const buildViewTemplate = (
  dialect: SqlDialect,
  schema: string | undefined,
  objectName: string,
  targetTableSchema?: string,
  targetTableName?: string,
): string => {
  const name = formatQualifiedTable(schema, objectName, dialect)
  const target =
    targetTableName && formatQualifiedTable(targetTableSchema ?? schema, targetTableName, dialect)
  const query = selectFrom(dialect, target)
  switch (dialect) {
    case 'tsql':
      return `CREATE OR ALTER VIEW ${name}\nAS\n${query}\nGO`
    case 'postgres':
    case 'mysql':
    case 'oracle':
      return `CREATE OR REPLACE VIEW ${name} AS\n${query}`
    case 'sqlite':
    case 'duckdb':
      // Unlike the replacing forms above, this leaves an existing view of that name as it is.
      return `CREATE VIEW IF NOT EXISTS ${name} AS\n${query}`
  }
}
