/*
 * Turns the values given for a new row into column entries, or returns the first reason for
 * refusing them. The read-only check comes first, then the table name, then the values in their
 * own order. With known columns a name must match one of them; without, it is taken as given. An
 * empty object is accepted and yields no entries, which stands for a row of defaults.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { isBinaryDescription } from '@/shared/data/placeholders'
import type { InsertRowRequest } from '@/shared/data/rowEdits'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { isRecord } from '@/shared/isRecord'
import { explainBinaryValue } from './binaryValues'
import { type ColumnValueEntry, findColumn, type ResolvedEntries } from './columnValues'

/** Computed columns are left out; the others take the catalog's spelling. */
const resolveInsertEntries = (
  values: RowValues,
  tableColumns: readonly CatalogColumn[] = [],
): ResolvedEntries => {
  if (!isRecord(values)) return { ok: false, error: 'Insert row values must be an object.' }
  const entries: ColumnValueEntry[] = []
  for (const [name, value] of Object.entries(values)) {
    // An undefined value leaves the column out, so that it takes its default; null stays an entry
    // and is written as NULL.
    if (value === undefined) continue
    if (!name.trim()) return { ok: false, error: 'Column name cannot be empty.' }
    if (isBinaryDescription(value)) return { ok: false, error: explainBinaryValue(name) }
    // An empty list means that the columns are unknown, not that the table has none.
    if (!tableColumns.length) {
      entries.push({ column: name, value })
      continue
    }
    const column = findColumn(tableColumns, name)
    if (!column) return { ok: false, error: `Unknown column "${name.trim()}" on target table.` }
    if (!column.isComputed) entries.push({ column: column.name, value })
  }
  return { ok: true, entries }
}

/** The values of the new row, or the first reason against inserting it. */
export const resolveInsertRowRequest = (
  request: InsertRowRequest,
  readOnly: boolean,
  tableColumns?: readonly CatalogColumn[],
): ResolvedEntries => {
  if (readOnly) {
    return { ok: false, error: 'This data source or connection is read-only; inserting rows is disabled.' }
  }
  if (!request.tableName?.trim()) return { ok: false, error: 'Table name is required to insert a row.' }
  return resolveInsertEntries(request.values, tableColumns)
}
