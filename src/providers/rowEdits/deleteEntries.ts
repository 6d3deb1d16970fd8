import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { isBinaryDescription } from '@/shared/data/placeholders'
import type { DeleteRowRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { isRecord } from '@/shared/isRecord'
import { explainBinaryKey } from './binaryKey'
import type { ColumnValueEntry, ResolvedEntries } from './columnValues'

/** The whole primary key, without gaps: anything less could delete more than one row. */
export const resolveDeletePkEntries = (
  primaryKeyValues: RowValues,
  tableColumns: readonly CatalogColumn[] = [],
): ResolvedEntries => {
  const refuse = (error: string): ResolvedEntries => ({ ok: false, error })
  if (!isRecord(primaryKeyValues)) return refuse('Primary key values are required to delete a row safely.')

  const given = new Map<string, { name: string; value: CellValue }>()
  for (const [givenName, value] of Object.entries(primaryKeyValues)) {
    const name = givenName.trim()
    if (!name) return refuse('Primary key column name cannot be empty.')
    given.set(name.toLowerCase(), { name, value })
  }

  let keyNames = Array.from(given.values(), ({ name }) => name)
  if (tableColumns.length) {
    const keyColumns = tableColumns.filter((column) => column.isPrimaryKey).map((column) => column.name)
    if (!keyColumns.length) return refuse('Deleting rows requires a Primary Key on the target table.')
    const known = new Set(keyColumns.map((name) => name.toLowerCase()))
    const stranger = keyNames.find((name) => !known.has(name.toLowerCase()))
    if (stranger !== undefined) return refuse(`Column "${stranger}" is not part of the table's Primary Key.`)
    keyNames = keyColumns
  } else if (!keyNames.length) {
    return refuse('Deleting rows requires at least one Primary Key value.')
  }

  const entries: ColumnValueEntry[] = []
  for (const column of keyNames) {
    const value = given.get(column.toLowerCase())?.value ?? null
    if (value === null) return refuse(`Missing primary key value for column "${column}".`)
    if (isBinaryDescription(value)) return refuse(explainBinaryKey(column))
    entries.push({ column, value })
  }
  return { ok: true, entries }
}

/** The key of the row to delete, or the first reason against deleting it. */
export const resolveDeleteRowRequest = (
  request: DeleteRowRequest,
  readOnly: boolean,
  tableColumns?: readonly CatalogColumn[],
): ResolvedEntries => {
  if (readOnly) {
    return { ok: false, error: 'This data source or connection is read-only; deleting rows is disabled.' }
  }
  if (!request.tableName?.trim()) return { ok: false, error: 'Table name is required to delete a row.' }
  return resolveDeletePkEntries(request.primaryKeyValues, tableColumns)
}
