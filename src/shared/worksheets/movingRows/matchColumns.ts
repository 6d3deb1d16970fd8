/*
 * Pairs a range's bound columns with freshly fetched ones by name and keeps each bound column's
 * place. It returns the bound columns in their old order, updated or marked missing, then the
 * fetched ones left over as new columns to the right. Pairing takes columns out of one shared
 * list, so what remains there is new.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { WORKSHEET_MAX_COL_COUNT } from '@/shared/worksheets/limits'
import { describeSourceColumns } from '@/shared/worksheets/sourceColumns'
import type { SourceColumnMeta, SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import type { WorksheetSourceColumn } from '@/shared/worksheets/worksheetSource'

/** Exact names pair first and each fetched column serves once, so that "ID" and "id" stay apart. */
export const matchColumns = (
  binding: SourceRangeBinding,
  fetched: readonly WorksheetSourceColumn[],
  rows: RowValues[],
) => {
  // Some sources describe no columns when they have no rows.
  if (fetched.length === 0) return { known: binding.columns, added: [] }
  const unmatched = describeSourceColumns(fetched, rows)
  const matches = new Map<SourceColumnMeta, (typeof unmatched)[number]>()
  for (const fold of [(name: string) => name, (name: string) => name.toLowerCase()])
    for (const bound of binding.columns) {
      // The second pass skips columns paired in the first, or one could take two fetched columns.
      const index = matches.has(bound)
        ? -1
        : unmatched.findIndex(({ name }) => fold(name) === fold(bound.name))
      const [match] = index < 0 ? [] : unmatched.splice(index, 1)
      if (match) matches.set(bound, match)
    }
  // With startCol 0 and endCol 2, the first new column gets colOffset 3.
  return {
    known: binding.columns.map((bound): SourceColumnMeta => {
      // Without the old mark, a column that is back counts as present.
      const { isMissing: _, ...column } = bound
      const match = matches.get(bound)
      return match
        ? {
            ...column,
            textFormat: column.textFormat ?? match.textFormat,
            name: match.name,
            sqlType: match.sqlType || column.sqlType,
          }
        : { ...column, isMissing: true }
    }),
    added: unmatched.slice(0, Math.max(0, WORKSHEET_MAX_COL_COUNT - 1 - binding.endCol)).map(
      (column, index): SourceColumnMeta => ({
        ...column,
        colOffset: binding.endCol - binding.startCol + 1 + index,
      }),
    ),
  }
}
