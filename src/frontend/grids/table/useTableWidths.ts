/*
 * Two layers of column widths are merged here: estimates measured from the loaded rows, and widths
 * set by hand, held in state and stored per connection and table. `resize` changes the state
 * alone, `save` writes that state to storage, and auto-fit does both in one step.
 */
import { useMemo, useState } from 'react'
import { measureTextPx } from '@/frontend/common/measureTextPx'
import type { NamedColumn } from '@/frontend/grids/body/gridColumn'
import { loadSavedWidthsForKey, persistWidthsForKey } from '@/frontend/grids/savedColumnWidths'
import type { RowValues } from '@/shared/data/cellValue'
import { estimateAutoColumnWidths, measureColumnAutoFitWidth } from '@/shared/grid/widths/estimateColumnWidth'
import { type ColumnWidths, clampResultColumnWidth } from '@/shared/grid/widths/resultColumnWidths'

const MEASURE = { measureText: measureTextPx, includeDataTypeInHeader: true }

/** As wide as the contents, but for the columns that the user set: those alone are kept, for each table. */
export const useTableWidths = (
  columns: NamedColumn[],
  rows: RowValues[],
  connectionId: string | null,
  tableFullName: string | undefined,
) => {
  // Stays undefined until both the connection and the table name are known.
  const storageKey = connectionId && tableFullName ? `table:${connectionId}:${tableFullName}` : undefined
  // React runs this initialiser on the first render only, so a later change of key does not read
  // the storage again.
  const [own, setOwn] = useState<ColumnWidths>(() => loadSavedWidthsForKey(storageKey) ?? new Map())
  const estimates = useMemo(() => estimateAutoColumnWidths(columns, rows, MEASURE), [columns, rows])

  // Returns the new map because `own` in this closure keeps its old value until the next render.
  const resize = (name: string, width: number) => {
    const changed = new Map(own).set(name, clampResultColumnWidth(width))
    setOwn(changed)
    return changed
  }
  // Later entries win in a Map: an estimate of 120 and an own width of 200 for the same name give
  // 200.
  const widths = useMemo<ColumnWidths>(() => new Map([...estimates, ...own]), [estimates, own])
  return {
    widths,
    resize,
    /** At the end of a drag. */
    save: () => persistWidthsForKey(storageKey, own),
    handleAutoFitColumn: (name: string) => {
      const column = columns.find((other) => other.name === name)
      if (column)
        persistWidthsForKey(storageKey, resize(name, measureColumnAutoFitWidth(column, rows, MEASURE)))
    },
  }
}
