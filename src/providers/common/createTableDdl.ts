import type { CatalogColumn, CatalogForeignKey } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'

/** A CREATE TABLE text for tables whose source keeps none. */
export const buildCreateTableDdl = (
  schema: string,
  tableName: string,
  columns: readonly CatalogColumn[],
  foreignKeys: readonly CatalogForeignKey[],
  dialect: SqlDialect,
): string => {
  const quote = (name: string) => quoteIdent(name, dialect)

  const describeColumn = ({ name, dataType, nullable, defaultValue }: CatalogColumn) =>
    `${quote(name)} ${dataType}${nullable ? '' : ' NOT NULL'}${defaultValue ? ` DEFAULT ${defaultValue}` : ''}`

  const describeForeignKey = (key: CatalogForeignKey) => {
    const target = formatQualifiedTable(key.referencedSchema, key.referencedTable, dialect)
    return `CONSTRAINT ${quote(key.name)} FOREIGN KEY (${quote(key.column)}) REFERENCES ${target} (${quote(key.referencedColumn)})`
  }

  const keyColumns = columns.filter((column) => column.isPrimaryKey).map((column) => quote(column.name))
  const lines = [
    ...columns.toSorted((a, b) => a.ordinalPosition - b.ordinalPosition).map(describeColumn),
    ...(keyColumns.length ? [`PRIMARY KEY (${keyColumns.join(', ')})`] : []),
    ...foreignKeys.map(describeForeignKey),
  ]
  const body = lines.map((line) => `  ${line}`).join(',\n')
  return `CREATE TABLE ${formatQualifiedTable(schema, tableName, dialect)} (\n${body}\n);`
}
