/*
 * Checks a request for cell edits and gathers its edits by row, so that one statement can be
 * written for each row. The check returns the first obstacle as a text for the user, or undefined
 * if there is none. Grouping does no checking of its own and turns an absent key value into null,
 * so the check has to come first.
 */
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { isBinaryDescription } from '@/shared/data/placeholders'
import type { TableEditRequest } from '@/shared/data/rowEdits'
import { explainBinaryKey, explainBinaryValue } from './binaryValues'

/** All edits of one row. */
export interface RowUpdateGroup {
  /** The key columns only. */
  primaryKey: RowValues
  /**
   * One entry for each column, in the order in which the columns were first edited.
   */
  changes: { column: string; newValue: CellValue }[]
}

/** What keeps the edits from being made, if anything does. */
export const validateTableEditRequest = (
  request: TableEditRequest,
  readOnly: boolean,
): string | undefined => {
  if (readOnly) return 'This data source or connection is read-only; inline cell editing is disabled.'
  if (!request.tableName?.trim()) return 'Table name is required for cell edits.'
  if (!request.primaryKeyColumns?.length) return 'Inline editing requires a Primary Key on the table.'
  if (!request.updates?.length) return 'No cell edits to apply.'
  for (const { column, primaryKey, newValue } of request.updates) {
    if (!column?.trim()) return 'Each cell edit must specify a column name.'
    // NULL is a valid key value, but a key that is absent or undefined is refused: it would
    // otherwise be written as IS NULL and could match other rows.
    const missing = request.primaryKeyColumns.find(
      (name) => !Object.hasOwn(primaryKey, name) || primaryKey[name] === undefined,
    )
    if (missing !== undefined) return `Missing primary key value for column "${missing}".`
    const binary = request.primaryKeyColumns.find((name) => isBinaryDescription(primaryKey[name]))
    if (binary !== undefined) return explainBinaryKey(binary)
    if (isBinaryDescription(newValue)) return explainBinaryValue(column)
  }
}

export const groupTableCellUpdatesByRow = ({
  primaryKeyColumns,
  updates,
}: TableEditRequest): RowUpdateGroup[] => {
  const rows = new Map<string, { primaryKey: RowValues; changes: Map<string, CellValue> }>()
  for (const { primaryKey, column, newValue } of updates) {
    const key = primaryKeyColumns.map((name) => [name, primaryKey[name] ?? null] as const)
    // The pairs follow primaryKeyColumns, so { b: 2, a: 1 } and { a: 1, b: 2 } both give
    // [["a",1],["b",2]]. The number 1 and the text '1' remain different rows.
    const rowId = JSON.stringify(key)
    const row = rows.get(rowId) ?? { primaryKey: Object.fromEntries(key), changes: new Map() }
    // A later edit of the same cell takes the place of the earlier one.
    row.changes.set(column, newValue)
    rows.set(rowId, row)
  }
  return Array.from(rows.values(), ({ primaryKey, changes }) => ({
    primaryKey,
    changes: Array.from(changes, ([column, newValue]) => ({ column, newValue })),
  }))
}
