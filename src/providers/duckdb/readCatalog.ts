import type { DuckDBConnection } from '@duckdb/node-api'
import { buildCreateTableDdl } from '@/providers/common/createTableDdl'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'

export const MAIN_SCHEMA = 'main'

const readColumns = async (connection: DuckDBConnection, tableName: string): Promise<CatalogColumn[]> => {
  const reader = await connection.runAndReadAll(
    `SELECT column_name, data_type, is_nullable, ordinal_position FROM information_schema.columns
     WHERE table_name = ${formatSqlStringLiteral(tableName, 'duckdb')} ORDER BY ordinal_position`,
  )
  return reader.getRows().map(([name, dataType, isNullable, position], index) => ({
    name: String(name),
    dataType: String(dataType),
    nullable: isNullable !== 'NO',
    isPrimaryKey: false,
    isForeignKey: false,
    ordinalPosition: Number(position ?? index + 1),
  }))
}

export const readTable = async (
  connection: DuckDBConnection,
  name: string,
  storageSizeBytes: number | undefined,
): Promise<CatalogTable> => {
  const columns = await readColumns(connection, name)
  const count = await connection.runAndReadAll(`SELECT COUNT(*) AS cnt FROM ${quoteIdent(name, 'duckdb')}`)
  return {
    schema: MAIN_SCHEMA,
    name,
    fullName: name,
    kind: 'table',
    rowCountEstimate: Number(count.getRows()[0]?.[0] ?? 0),
    storageSizeBytes,
    columns,
    indexes: [],
    foreignKeys: [],
    ddl: buildCreateTableDdl(MAIN_SCHEMA, name, columns, [], 'duckdb'),
  }
}
