/*
 * Draws the head of the results: a row of column names that sort, hide and resize, and below it,
 * when switched on, a row of filter boxes. Both rows place their cells by the left and width
 * handed in, so they line up with each other. Nothing is kept here: each press works out the next
 * sorting, visibility or filters from the present view and passes it to changeView, and widths go
 * to the grid's sizing.
 */
import { ArrowDown, ArrowUp, ChevronsUpDown, EyeOff } from 'lucide-react'
import { ColumnResizer } from '@/frontend/common/grid/ColumnResizer'
import { GridPart } from '@/frontend/common/grid/GridPart'
import type { PlacedColumn } from '@/frontend/common/grid/placedColumns'
import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import { FilterBox } from '@/frontend/grids/FilterBox'
import { cx } from '@/frontend/ui/cx'
import { roving } from '@/frontend/ui/roving'
import { filterTextOf, toggleSort, withColumnFilter } from './resultsView'
import type { ResultsGridState } from './useResultsGrid'

/**
 * Height in pixels of one head row. The table reserves 30 for the names alone and 60 with the
 * filter row open, so both rows must keep to this height.
 */
export const HEAD_ROW_HEIGHT = 30

interface ResultsHeadProps {
  /**
   * Supplies the view, the filter problems by column name, and the full list of visible columns,
   * which is needed to tell whether a column may still be hidden.
   */
  grid: ResultsGridState
  /** Those on screen. */
  columns: PlacedColumn<GridColumn>[]
}

/**
 * Made once outside the component, so its handlers are shared by all renders. They are spread on
 * the row of names only; the filter boxes below keep the arrow keys for their text.
 */
const arrowRoving = roving('horizontal')

/**
 * Columns out of sight are not drawn, so the accessible column number comes from the index each
 * column carries and not from its turn in this list. If the first one drawn has index 12, it is
 * announced as column 13.
 */
export const ResultsHead = ({ grid, columns }: ResultsHeadProps) => {
  const { view, changeView, sizing } = grid
  // Each change builds a new value from these and leaves them as they are. Hiding a column spreads
  // the present visibility first, as the others would otherwise be shown again.
  const { sorting, columnFilters, columnVisibility, showColumnFilters } = view
  return (
    <>
      <GridPart
        role="row"
        aria-rowindex={1}
        style={{ height: HEAD_ROW_HEIGHT }}
        className="relative border-hairline border-b bg-subtle leading-7"
        {...arrowRoving}
      >
        {columns.map(({ column: { name, isNumeric }, index, left, width }) => {
          // The sort entry of this column, or undefined when the rows are not sorted by it.
          // Columns are matched by name here, as in the filters and the visibility. With several
          // sort keys, each of their columns finds its own entry and shows its own arrow.
          const key = sorting.find(({ id }) => id === name)
          // A descending entry gives the down arrow and an ascending one the up arrow. An unsorted
          // column gets the double arrow, which is shown only under the pointer.
          const Arrow = key ? (key.desc ? ArrowDown : ArrowUp) : ChevronsUpDown
          return (
            <GridPart
              key={name}
              role="columnheader"
              aria-colindex={index + 1}
              aria-sort={key && (key.desc ? 'descending' : 'ascending')}
              style={{ left, width }}
              className="group absolute inset-y-0 border-line border-r font-semibold text-secondary text-sm"
            >
              <button
                type="button"
                data-roving="0"
                // The press leaves the focus with the cells.
                onMouseDown={(event) => event.preventDefault()}
                title={`Click to sort by ${name} (Shift+click for multi-sort)`}
                onClick={(event) => changeView({ sorting: toggleSort(sorting, name, event.shiftKey) })}
                className={cx(
                  'flex h-full w-full items-center gap-1 pr-2.75 pl-3 -outline-offset-2',
                  isNumeric && 'flex-row-reverse',
                  key && 'text-accent',
                )}
              >
                <span className="truncate">{name}</span>
                <Arrow className={cx('size-3', !key && 'hidden opacity-50 group-hover:block')} />
              </button>
              {/* In a narrow column it lies over the arrow, not over the name. */}
              {grid.visibleColumns.length > 1 && (
                <button
                  type="button"
                  tabIndex={-1}
                  title={`Hide ${name}`}
                  aria-label={`Hide ${name}`}
                  onClick={() => changeView({ columnVisibility: { ...columnVisibility, [name]: false } })}
                  className={cx(
                    'absolute inset-y-1 grid w-5.5 place-items-center rounded-sm bg-subtle text-muted opacity-0 transition hover:text-strong group-hover:opacity-100',
                    isNumeric ? 'left-1' : 'right-1',
                  )}
                >
                  <EyeOff className="size-3.5" />
                </button>
              )}
              <ColumnResizer
                name={name}
                width={width}
                onResize={(next) => sizing.resize(name, next)}
                onAutoFit={() => sizing.autoFit(name)}
              />
            </GridPart>
          )
        })}
      </GridPart>
      {showColumnFilters && (
        <GridPart
          role="row"
          style={{ height: HEAD_ROW_HEIGHT }}
          className="relative border-hairline border-b bg-subtle"
        >
          {columns.map(({ column: { name }, index, left, width }) => (
            <GridPart
              key={name}
              role="columnheader"
              aria-colindex={index + 1}
              style={{ left, width }}
              className="@container absolute inset-y-0 border-line border-r px-0.75 py-0.5"
            >
              <FilterBox
                label={`Filter ${name}`}
                placeholder="Filter…"
                clearLabel={`Clear ${name} filter`}
                value={filterTextOf(columnFilters, name)}
                problem={grid.problems.get(name)}
                onChange={(text) =>
                  changeView({ columnFilters: withColumnFilter(columnFilters, name, text) })
                }
                onEnter={grid.flushTransformNow}
                // In a narrow column the text has the room of the cross: Escape clears it as well.
                className="@max-[110px]:[&>input]:px-1 @max-[110px]:[&>span]:hidden"
              />
            </GridPart>
          ))}
        </GridPart>
      )}
    </>
  )
}
