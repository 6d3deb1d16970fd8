/*
 * Writes the DELETE for one row in two forms: readable text for the preview and a statement with
 * bound parameters. Both share writeDelete and differ in the function that writes the values, so
 * the preview shows the same table and conditions.
 */
import type { DeleteRowPreview, DeleteRowRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatQualifiedTable } from '@/shared/sql/quoting'
import type { ColumnValueEntry } from './columnValues'
import { resolveDeleteRowRequest } from './deleteEntries'
import { bindParameters, type ParameterizedStatement, type WriteValue } from './parameterizedStatement'
import { createPreviewWriter } from './previewWriter'
import { writeConditions } from './writeConditions'

const writeDelete = (
  schema: string,
  tableName: string,
  entries: readonly ColumnValueEntry[],
  dialect: SqlDialect,
  write: WriteValue,
  tableColumns?: readonly CatalogColumn[],
): string =>
  `DELETE FROM ${formatQualifiedTable(schema, tableName, dialect)} WHERE ${writeConditions(entries, dialect, write, tableColumns)}`

/**
 * Checks the raw request itself and returns a refusal with an empty sqlPreview. The closing
 * semicolon is added only to this text.
 */
export const buildPreviewDeleteStatement = (
  request: DeleteRowRequest,
  dialect: SqlDialect,
  readOnly = false,
  tableColumns?: readonly CatalogColumn[],
): DeleteRowPreview => {
  const resolved = resolveDeleteRowRequest(request, readOnly, tableColumns)
  if (!resolved.ok) return { ...resolved, sqlPreview: '' }
  const write = createPreviewWriter(dialect, tableColumns)
  const sql = writeDelete(request.schema, request.tableName, resolved.entries, dialect, write, tableColumns)
  return { ok: true, sqlPreview: `${sql};` }
}

/**
 * Takes entries that are already resolved and doesn't check them against the key, so callers
 * should pass what resolveDeleteRowRequest returned.
 */
export const buildParameterizedDeleteSql = (
  schema: string,
  tableName: string,
  entries: readonly ColumnValueEntry[],
  dialect: SqlDialect,
  tableColumns?: readonly CatalogColumn[],
): ParameterizedStatement => {
  // Without entries there would be no condition to limit the DELETE. This throws instead of
  // returning a refusal, since resolved entries are never empty.
  if (!entries.length) {
    throw new Error('Refusing to build an unfiltered DELETE statement without Primary Key bindings.')
  }
  return bindParameters(
    dialect,
    (bind) => writeDelete(schema, tableName, entries, dialect, bind, tableColumns),
    tableColumns,
  )
}
