/*
 * Works out which key columns and values identify the one row to delete, or gives a reason to
 * refuse. The request is checked first for permission and a table name, then its key values are
 * matched with the catalog's key columns. Without catalog columns the names are taken as the
 * caller gave them.
 */
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { isBinaryDescription } from '@/shared/data/placeholders'
import type { DeleteRowRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { isRecord } from '@/shared/isRecord'
import { explainBinaryKey } from './binaryValues'
import { type ColumnValueEntry, findColumn, type ResolvedEntries } from './columnValues'

/** The whole primary key, without gaps: anything less could delete more than one row. */
const resolveDeletePkEntries = (
  primaryKeyValues: RowValues,
  tableColumns: readonly CatalogColumn[] = [],
): ResolvedEntries => {
  const refuse = (error: string): ResolvedEntries => ({ ok: false, error })
  if (!isRecord(primaryKeyValues)) return refuse('Primary key values are required to delete a row safely.')

  const keyColumns = tableColumns.filter((column) => column.isPrimaryKey)
  if (tableColumns.length && !keyColumns.length) {
    return refuse('Deleting rows requires a Primary Key on the target table.')
  }

  // Keyed by the catalog's spelling where it is known, so that the loop over keyNames finds values
  // sent under another letter case. If two spellings mean one column, the later value counts.
  const given = new Map<string, CellValue>()
  for (const [name, value] of Object.entries(primaryKeyValues)) {
    if (!name.trim()) return refuse('Primary key column name cannot be empty.')
    const column = keyColumns.length ? findColumn(keyColumns, name)?.name : name
    if (column === undefined) return refuse(`Column "${name.trim()}" is not part of the table's Primary Key.`)
    given.set(column, value)
  }
  // The catalog's full key decides what is required, not what was sent. With a key of id and
  // tenant and only id given, the loop below refuses because tenant is missing.
  const keyNames = keyColumns.length ? keyColumns.map(({ name }) => name) : [...given.keys()]
  if (!keyNames.length) return refuse('Deleting rows requires at least one Primary Key value.')

  const entries: ColumnValueEntry[] = []
  for (const column of keyNames) {
    // Absent, undefined and null values all end as null and are refused, while 0, false and an
    // empty text pass.
    const value = given.get(column) ?? null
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
