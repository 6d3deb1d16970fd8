/*
 * Turns a request for cell edits into one UPDATE for each row, and into the SELECTs that read
 * those rows. Preview and execution share the same text builders and differ only in the `write`
 * function: one puts literals into the SQL, the other binds parameters and returns their
 * placeholders.
 */
import type { TableEditPreview, TableEditRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable, quoteIdent } from '@/shared/sql/quoting'
import { bindParameters, type ParameterizedStatement, type WriteValue } from './parameterizedStatement'
import { createPreviewWriter } from './previewWriter'
import { groupTableCellUpdatesByRow, type RowUpdateGroup, validateTableEditRequest } from './tableEdits'
import { writeKeyColumn } from './writeConditions'

/**
 * Joins the conditions on all key columns with AND. A null value becomes IS NULL, since `= NULL`
 * is never true in standard SQL, and it binds nothing. The index counts columns, not parameters:
 * for a null first column and a second one with the value 3, the only name is pk_1.
 */
const writeRowKey = (
  { primaryKeyColumns }: TableEditRequest,
  { primaryKey }: RowUpdateGroup,
  dialect: SqlDialect,
  write: WriteValue,
  tableColumns?: readonly CatalogColumn[],
): string =>
  primaryKeyColumns
    .map((column, index) => {
      const value = primaryKey[column] ?? null
      const name = writeKeyColumn(column, dialect, tableColumns)
      return value === null ? `${name} IS NULL` : `${name} = ${write(value, `pk_${index}`, column)}`
    })
    .join(' AND ')

const writeUpdate = (
  request: TableEditRequest,
  row: RowUpdateGroup,
  dialect: SqlDialect,
  write: WriteValue,
  tableColumns?: readonly CatalogColumn[],
): string => {
  // Must be written before the key. Where parameters go by position, the order of the `write`
  // calls is the order of the values: two changes take $1 and $2, and the key starts at $3.
  const assignments = row.changes.map(
    ({ column, newValue }, index) =>
      `${quoteIdent(column, dialect)} = ${write(newValue, `val_${index}`, column)}`,
  )
  const table = formatQualifiedTable(request.schema, request.tableName, dialect)
  const key = writeRowKey(request, row, dialect, write, tableColumns)
  return `UPDATE ${table} SET ${assignments.join(', ')} WHERE ${key}`
}

export const buildPreviewUpdateStatements = (
  request: TableEditRequest,
  dialect: SqlDialect,
  readOnly = false,
  tableColumns?: readonly CatalogColumn[],
): TableEditPreview => {
  // Of the three exported builders only this one validates. The other two expect a checked
  // request, as without key columns nothing would follow WHERE.
  const error = validateTableEditRequest(request, readOnly)
  if (error !== undefined) return { ok: false, error, statements: [], sqlPreview: '' }
  const write = createPreviewWriter(dialect, tableColumns)
  // The closing semicolon belongs to the preview alone; the statements with parameters go without
  // it.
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

/** One SELECT for each edited row. */
export const buildStoredRowSql = (
  request: TableEditRequest,
  dialect: SqlDialect,
  tableColumns?: readonly CatalogColumn[],
): ParameterizedStatement[] => {
  // The table is the same for all the rows, so its name is written once.
  const table = formatQualifiedTable(request.schema, request.tableName, dialect)
  return groupTableCellUpdatesByRow(request).map((row) =>
    bindParameters(
      dialect,
      (bind) => `SELECT * FROM ${table} WHERE ${writeRowKey(request, row, dialect, bind, tableColumns)}`,
      tableColumns,
    ),
  )
}
