import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildCreateTableDdl } from './createTableDdl'

/** For a table or view whose own text the server doesn't tell; a remark for one that the catalog lacks. */
export const describeObjectDdl = (
  table: CatalogTable | undefined,
  schema: string,
  tableName: string,
  dialect: SqlDialect,
): string =>
  table
    ? buildCreateTableDdl(schema, tableName, table.columns, table.foreignKeys, dialect)
    : `-- Object ${schema}.${tableName} not found`
