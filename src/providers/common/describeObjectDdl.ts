import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { buildCreateTableDdl } from './createTableDdl'

/** For a table or view whose own DDL the server doesn't give. A remark if the catalog lacks it. */
export const describeObjectDdl = (
  table: CatalogTable | undefined,
  schema: string,
  tableName: string,
  dialect: SqlDialect,
): string =>
  table
    ? buildCreateTableDdl(schema, tableName, table.columns, table.foreignKeys, dialect)
    : `-- Object ${schema}.${tableName} not found`
