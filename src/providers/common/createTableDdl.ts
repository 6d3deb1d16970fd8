import type { CatalogColumn, CatalogForeignKey } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { groupBy } from '@/shared/groupBy'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'

/**
 * The catalogs of SQL Server and Oracle name a type without its size: so written, a text would hold one letter or be
 * refused, and a decimal would lose its cents.
 */
const writeSize = ({ dataType, maxLength, precision, scale }: CatalogColumn, dialect: SqlDialect): string => {
  if (dialect === 'tsql') {
    if (maxLength && /^n?(?:var)?(?:char|binary)$/.test(dataType))
      return `(${maxLength < 0 ? 'max' : maxLength})`
    return precision && /^(?:decimal|numeric)$/.test(dataType) ? `(${precision}, ${scale ?? 0})` : ''
  }
  if (dialect === 'oracle') {
    if (maxLength && /^(?:VARCHAR2|CHAR|RAW)$/.test(dataType)) return `(${maxLength})`
    // The catalog gives the length in bytes, two for each character.
    if (maxLength && /^N(?:VARCHAR2|CHAR)$/.test(dataType)) return `(${maxLength / 2})`
    if (dataType === 'NUMBER' && typeof scale === 'number') return `(${precision ?? '*'}, ${scale})`
  }
  return ''
}

/** A CREATE TABLE text for tables whose source keeps none. */
export const buildCreateTableDdl = (
  schema: string,
  tableName: string,
  columns: readonly CatalogColumn[],
  foreignKeys: readonly CatalogForeignKey[],
  dialect: SqlDialect,
): string => {
  const quote = (name: string) => quoteIdent(name, dialect)

  const describeColumn = (column: CatalogColumn) => {
    const { name, dataType, nullable, defaultValue } = column
    // Without IDENTITY the new table would ask for a number with each row.
    const identity = dialect === 'tsql' && column.isIdentity ? ' IDENTITY(1, 1)' : ''
    const type = dataType + writeSize(column, dialect) + identity
    return `${quote(name)} ${type}${nullable ? '' : ' NOT NULL'}${defaultValue ? ` DEFAULT ${defaultValue}` : ''}`
  }

  // A key over several columns comes as one entry for each, under one name.
  const describeForeignKey = (pairs: CatalogForeignKey[]) => {
    const list = (side: 'column' | 'referencedColumn') => pairs.map((pair) => quote(pair[side])).join(', ')
    return pairs.slice(0, 1).map(({ name, referencedSchema, referencedTable }) => {
      const target = formatQualifiedTable(referencedSchema, referencedTable, dialect)
      return `CONSTRAINT ${quote(name)} FOREIGN KEY (${list('column')}) REFERENCES ${target} (${list('referencedColumn')})`
    })
  }

  const keys = groupBy(foreignKeys, ({ name }) => name)
  const keyColumns = columns.filter((column) => column.isPrimaryKey).map((column) => quote(column.name))
  const lines = [
    ...columns.toSorted((a, b) => a.ordinalPosition - b.ordinalPosition).map(describeColumn),
    ...(keyColumns.length ? [`PRIMARY KEY (${keyColumns.join(', ')})`] : []),
    ...[...keys.values()].flatMap(describeForeignKey),
  ]
  const body = lines.map((line) => `  ${line}`).join(',\n')
  return `CREATE TABLE ${formatQualifiedTable(schema, tableName, dialect)} (\n${body}\n);`
}
