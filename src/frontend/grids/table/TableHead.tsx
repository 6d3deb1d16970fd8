/*
 * Draws the header row of a table grid, with a sort button and a resize handle in each column.
 * Columns arrive already placed, so each header is positioned by its left and width and does no
 * layout of its own. Clicks go out through onToggleSort and come back as a new sortBy, from which
 * arrow, number, tint and aria-sort are derived. Width changes go to sizing, which is told of each
 * step and saves on release.
 */
import { ArrowDown, ArrowUp, ChevronsUpDown } from 'lucide-react'
import { ColumnResizer } from '@/frontend/common/grid/ColumnResizer'
import { GridPart } from '@/frontend/common/grid/GridPart'
import type { PlacedColumn } from '@/frontend/common/grid/placedColumns'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import { cx } from '@/frontend/ui/cx'
import { roving } from '@/frontend/ui/roving'
import type { TableSortSpec } from '@/shared/data/tableSort'
import { sameName } from '@/shared/sql/sameName'
import { Gutter } from './TableRow'
import type { useTableWidths } from './useTableWidths'

/**
 * In pixels, and set on the row itself; code that makes room for the head has to use the same
 * value.
 */
export const TABLE_HEAD_HEIGHT = 42

interface TableHeadProps {
  columns: PlacedColumn<GridColumn>[]
  /** 0 without one. */
  gutterWidth: number
  /**
   * The order counts: a column's place in this list is the number shown beside its arrow.
   */
  sortBy: TableSortSpec[]
  /**
   * multi is true when Shift was held during the click.
   */
  onToggleSort: (column: GridColumn, multi: boolean) => void
  sizing: ReturnType<typeof useTableWidths>
}

/**
 * Made once for the module, as it depends on nothing a render could change; its props are spread
 * on the row that holds the buttons.
 */
const arrowRoving = roving('horizontal')

/**
 * The key is undefined for a column that is not sorted.
 */
const sortTitle = (key: TableSortSpec | undefined) =>
  key
    ? `Sorted ${key.direction} (server-side) · Click to toggle · Shift+click to multi-sort`
    : 'Click to sort entire table on server · Shift+click to multi-sort'

/**
 * A gutter width of 0 leaves the "#" cell out altogether.
 */
export const TableHead = ({ columns, gutterWidth, sortBy, onToggleSort, sizing }: TableHeadProps) => (
  <GridPart
    role="row"
    aria-rowindex={1}
    style={{ height: TABLE_HEAD_HEIGHT }}
    className="relative border-hairline border-b bg-subtle"
    {...arrowRoving}
  >
    {gutterWidth > 0 && <Gutter width={gutterWidth}>#</Gutter>}
    {columns.map(({ column, index, left, width }) => {
      // A missing type becomes an empty string here, and both are shown as "text" below.
      const { name, dataType = '', isNumeric } = column
      // Names are compared with sameName rather than by strict equality. For an unsorted column
      // the place is -1, and reading the list there gives undefined, so key also tells whether the
      // column is sorted. With the sort "name ASC, id DESC", column id has place 1, a down arrow
      // and the number 2.
      const place = sortBy.findIndex((key) => sameName(key.column, name))
      const key = sortBy[place]
      // Any direction other than DESC counts as ascending, here and in aria-sort.
      const Arrow = key ? (key.direction === 'DESC' ? ArrowDown : ArrowUp) : ChevronsUpDown
      return (
        <GridPart
          key={name}
          role="columnheader"
          aria-colindex={index + 1}
          aria-sort={key && (key.direction === 'DESC' ? 'descending' : 'ascending')}
          style={{ left, width }}
          className={cx('group absolute inset-y-0 border-line border-r', key && 'bg-warm-soft')}
        >
          <button
            type="button"
            data-roving="0"
            title={sortTitle(key)}
            // The press leaves the focus with the rows.
            onMouseDown={(event) => event.preventDefault()}
            onClick={(event) => onToggleSort(column, event.shiftKey)}
            className={cx(
              'flex h-full w-full flex-col justify-center pr-2.75 pl-3 -outline-offset-2',
              isNumeric ? 'items-end' : 'items-start',
            )}
          >
            <span className={cx('flex max-w-full items-center gap-1', isNumeric && 'flex-row-reverse')}>
              <span className="truncate font-semibold text-sm">{name}</span>
              <span
                className={cx(
                  'items-center text-xs',
                  isNumeric && 'flex-row-reverse',
                  key ? 'flex text-accent' : 'hidden opacity-50 group-hover:flex',
                )}
              >
                <Arrow className="size-3" />
                {/* It stands in the padding, and takes no room from the name. */}
                {key && sortBy.length > 1 && (
                  <span className={cx('flex w-0', isNumeric && 'justify-end')}>{place + 1}</span>
                )}
              </span>
            </span>
            <span className="max-w-full truncate font-mono text-2xs text-muted leading-3.5">
              {dataType || 'text'}
            </span>
          </button>
          <ColumnResizer
            name={name}
            width={width}
            onResize={(next) => sizing.resize(name, next)}
            onRelease={sizing.save}
            onAutoFit={() => sizing.handleAutoFitColumn(name)}
          />
        </GridPart>
      )
    })}
  </GridPart>
)
