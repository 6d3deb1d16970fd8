/*
 * Describes a DuckDB table for the schema catalog. Columns come from the information schema and
 * the row count from the table itself; both then go into the plain builder, which also serves
 * callers that already know them.
 */
import type { DuckDBConnection } from '@duckdb/node-api'
import { buildCreateTableDdl } from '@/providers/common/createTableDdl'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'

export const MAIN_SCHEMA = 'main'

/**
 * Keys and indexes are left empty here, in the entry as well as in its DDL.
 */
export const describeTable = (name: string, columns: CatalogColumn[], rowCount: number): CatalogTable => ({
  schema: MAIN_SCHEMA,
  name,
  fullName: name,
  kind: 'table',
  rowCountEstimate: rowCount,
  columns,
  indexes: [],
  foreignKeys: [],
  ddl: buildCreateTableDdl(MAIN_SCHEMA, name, columns, [], 'duckdb'),
})

export const readTable = async (connection: DuckDBConnection, tableName: string): Promise<CatalogTable> => {
  // The name is compared as a value here, hence a string literal; the count below needs it as an
  // identifier. For an unknown table this gives no rows, and the count then fails.
  const reader = await connection.runAndReadAll(
    `SELECT column_name, data_type, is_nullable FROM information_schema.columns
     WHERE table_name = ${formatSqlStringLiteral(tableName, 'duckdb')} ORDER BY ordinal_position`,
  )
  // Positions are numbered anew from 1 in the order of the result.
  const columns = reader.getRows().map(([name, dataType, isNullable], index) => ({
    name: String(name),
    dataType: String(dataType),
    nullable: isNullable !== 'NO',
    isPrimaryKey: false,
    isForeignKey: false,
    ordinalPosition: index + 1,
  }))
  // The count arrives as a bigint, which the catalog entry takes as a number.
  const count = await connection.runAndReadAll(`SELECT COUNT(*) FROM ${quoteIdent(tableName, 'duckdb')}`)
  return describeTable(tableName, columns, Number(count.getRows()[0]?.[0]))
}
