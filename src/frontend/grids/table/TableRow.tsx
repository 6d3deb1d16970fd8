import { Pencil } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import type { PlacedColumn } from '@/frontend/common/grid/placedColumns'
import { GridCell } from '@/frontend/grids/body/GridCell'
import { GridRow } from '@/frontend/grids/body/GridRow'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { DisplayedPosition } from '@/frontend/grids/body/rowPlaces'
import { isRefused, type StagedCellEdit } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { cx } from '@/frontend/ui/cx'
import type { RowValues } from '@/shared/data/cellValue'
import type { TableColumn } from './tableColumns'

export const TABLE_ROW_HEIGHT = 36

/** Before a row's cells while the table is edited. */
export const Gutter = ({ width, ...rest }: { width: number; title?: string; children: ReactNode }) => (
  <div
    style={{ width }}
    className="absolute inset-y-0 left-0 grid place-items-center border-line border-r font-mono text-2xs text-muted"
    {...rest}
  />
)

export interface RowPlace {
  position: DisplayedPosition
  top: number
  columns: PlacedColumn<TableColumn & GridColumn>[]
  /** 0 outside Editing mode. */
  gutterWidth: number
}

interface TableRowProps extends RowPlace {
  row: RowValues
  /** Its number in the table. */
  number: number
  edits: StagedCellEdit[] | undefined
  isNew: boolean
  canEdit: boolean
  /** Present on the selected row: the cell that the keys act on. */
  active: { id: string; columnIndex: number } | undefined
}

export const TableRow = memo((props: TableRowProps) => {
  const { position, top, columns, gutterWidth, row, number, edits, isNew, canEdit, active } = props
  const editMode = gutterWidth > 0
  const hintOf = ({ isPrimaryKey }: TableColumn) => {
    if (isPrimaryKey) return editMode ? 'Primary Key columns cannot be edited inline' : undefined
    return canEdit ? 'Double-click to edit cell' : undefined
  }
  return (
    <GridRow
      position={position}
      top={top}
      height={TABLE_ROW_HEIGHT}
      start={columns[0]?.left}
      selected={active !== undefined}
      tint={isNew && 'bg-mint'}
      className="leading-8.75"
    >
      {editMode && (
        <Gutter width={gutterWidth}>
          {isNew ? (
            <b className="font-sans font-semibold text-mint-fg">New</b>
          ) : edits ? (
            <Pencil aria-label="Edited" className="size-3 text-amber-fg" />
          ) : (
            number
          )}
        </Gutter>
      )}
      {columns.map((place) => {
        const { column } = place
        const edit = edits?.find((other) => other.column === column.name)
        const isActive = active?.columnIndex === place.index
        return (
          <GridCell
            key={column.name}
            id={isActive ? active.id : undefined}
            place={place}
            value={edit ? edit.newValue : column.read(row)}
            title={edit?.doubt?.message ?? hintOf(column)}
            className={cx(
              edit && (isRefused(edit) ? 'bg-rose text-rose-fg' : 'bg-warm-soft'),
              editMode && canEdit && !column.isPrimaryKey && 'cursor-text',
              isActive && 'outline-accent -outline-offset-2 group-focus/grid:outline-2',
            )}
          >
            {edit && <span className="absolute top-1 right-1 size-1.5 rounded-full bg-warm" />}
          </GridCell>
        )
      })}
    </GridRow>
  )
})
