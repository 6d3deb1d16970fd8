import type { TableEditPreview, TableEditRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'
import { bindParameters, type ParameterizedStatement, type WriteValue } from './parameterizedStatement'
import { createPreviewWriter } from './previewWriter'
import { groupTableCellUpdatesByRow, type RowUpdateGroup, validateTableEditRequest } from './tableEdits'
import { writeKeyColumn } from './writeConditions'

const writeUpdate = (
  { schema, tableName, primaryKeyColumns }: TableEditRequest,
  { primaryKey, changes }: RowUpdateGroup,
  dialect: SqlDialect,
  write: WriteValue,
  tableColumns?: readonly CatalogColumn[],
): string => {
  const assignments = changes.map(
    ({ column, newValue }, index) =>
      `${quoteIdent(column, dialect)} = ${write(newValue, `val_${index}`, column)}`,
  )
  const conditions = primaryKeyColumns.map((column, index) => {
    const value = primaryKey[column] ?? null
    const name = writeKeyColumn(column, dialect, tableColumns)
    return value === null ? `${name} IS NULL` : `${name} = ${write(value, `pk_${index}`, column)}`
  })
  const table = formatQualifiedTable(schema, tableName, dialect)
  return `UPDATE ${table} SET ${assignments.join(', ')} WHERE ${conditions.join(' AND ')}`
}

export const buildPreviewUpdateStatements = (
  request: TableEditRequest,
  dialect: SqlDialect,
  readOnly = false,
  tableColumns?: readonly CatalogColumn[],
): TableEditPreview => {
  const error = validateTableEditRequest(request, readOnly)
  if (error !== undefined) return { ok: false, error, statements: [], sqlPreview: '' }
  const write = createPreviewWriter(dialect, tableColumns)
  const statements = groupTableCellUpdatesByRow(request).map(
    (row) => `${writeUpdate(request, row, dialect, write, tableColumns)};`,
  )
  return { ok: true, statements, sqlPreview: statements.join('\n') }
}

/** One UPDATE for each edited row. */
export const buildParameterizedUpdateSql = (
  request: TableEditRequest,
  dialect: SqlDialect,
  tableColumns?: readonly CatalogColumn[],
): ParameterizedStatement[] =>
  groupTableCellUpdatesByRow(request).map((row) =>
    bindParameters(dialect, (bind) => writeUpdate(request, row, dialect, bind, tableColumns), tableColumns),
  )
