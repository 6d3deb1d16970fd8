/*
 * Draws the strip for a record that isn't saved yet, one cell for each column that the grid passes
 * in. What it shows comes from the shared row changes: the draft row gives a cell its text, and
 * the columns of a failed draft turn rose. A column without a draft cell falls back to its
 * placeholder. The tint and the gutter's sign go by whether a draft exists at all.
 */
import { Pencil } from 'lucide-react'
import { memo } from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { GridRow } from '@/frontend/grids/body/GridRow'
import { Gutter, type RowPlace, TABLE_ROW_HEIGHT } from '@/frontend/grids/table/TableRow'
import type { TableColumn } from '@/frontend/grids/table/tableColumns'
import { type DraftCellState, hasDraftRow } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { cx } from '@/frontend/ui/cx'
import { describeDraftColumn, draftCellOf, placeholderOf } from './draftRow'
import { useRowChanges } from './useRowChanges'

/**
 * A typed but empty text shows as two quotation marks, so that it can be told from NULL and from a
 * cell that nobody has filled.
 */
const textOf = (cell: DraftCellState | undefined, column: TableColumn) => {
  if (!cell) return placeholderOf(column)
  return cell.mode === 'null' ? 'NULL' : cell.raw || '""'
}

/** The row below the last, in which a new one is typed. */
export const NewRowStrip = memo(({ position, top, columns, gutterWidth }: RowPlace) => {
  const unsaved = useRowChanges((changes) => changes.unsaved)
  // Stays undefined while no draft has failed, and then no cell is marked.
  const failed = useRowChanges(({ draftFailure }) => draftFailure?.columns)
  const hasDraft = hasDraftRow(unsaved)
  return (
    <GridRow
      aria-label="New row"
      position={position}
      top={top}
      height={TABLE_ROW_HEIGHT}
      tint={hasDraft ? 'bg-warm-soft dark:bg-pick' : 'bg-track'}
      className="leading-8.75"
    >
      <Gutter
        width={gutterWidth}
        title={hasDraft ? 'Editing new record draft' : 'New record — click any cell to type'}
      >
        {hasDraft ? <Pencil className="size-3 text-amber-fg" /> : <b className="text-accent text-lg">*</b>}
      </Gutter>
      {columns.map(({ column, index, left, width }) => {
        const cell = draftCellOf(unsaved.draftRow, column.name)
        // False for NULL as well as for an untouched cell: both are set in italics and muted,
        // unless the column is among the failed ones.
        const isValue = cell?.mode === 'value'
        return (
          <GridPart
            key={column.name}
            role="gridcell"
            aria-colindex={index + 1}
            title={describeDraftColumn(column) || undefined}
            style={{ left, width }}
            className={cx(
              'absolute inset-y-0 truncate border-line border-r pr-2.75 pl-3',
              column.isEditableInNewRow && 'cursor-text',
              column.isNumeric && 'text-right',
              (cell?.mode === 'null' || (isValue && column.isNumeric)) && 'font-mono',
              !isValue && 'italic',
              failed?.includes(column.name) ? 'bg-rose text-rose-fg' : !isValue && 'text-muted',
            )}
          >
            {textOf(cell, column)}
          </GridPart>
        )
      })}
    </GridRow>
  )
})
