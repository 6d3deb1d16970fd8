/*
 * Shows one sheet as a scrolling grid and remembers where each sheet was scrolled to. The measured
 * scroll view is joined with the placed columns and the row counts into one layout, and the
 * visible range, the pointer handling, the row panes and the cell field work from that same
 * layout. After a render, a layout effect compares it with the sheet, sought cells and size it saw
 * before, stores the resulting place under the open workbook, and scrolls only if that place
 * differs from the current one.
 */
import { useId, useLayoutEffect, useMemo, useRef } from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { hoverTitle } from '@/frontend/common/grid/hoverTitle'
import { widthOfColumns } from '@/frontend/common/grid/placedColumns'
import { useScrollView } from '@/frontend/common/grid/useScrollView'
import { cx } from '@/frontend/ui/cx'
import type { Point } from '@/frontend/ui/overlay/place'
import { MAX_FROZEN_ROWS } from '@/frontend/worksheets/actions/structure'
import { useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { clamp } from '@/shared/clamp'
import type { CellRange } from '@/shared/worksheets/cellRange'
import type { CellRows } from '@/shared/worksheets/cellRows'
import { CellField } from './CellField'
import { ColumnLetters } from './ColumnLetters'
import {
  type GridLayout,
  type GridSpot,
  headHeight,
  placeSheetColumns,
  rangeInSight,
  scrollCoordIntoView,
  WS_COL_HEADER_HEIGHT,
  WS_ROW_GUTTER_WIDTH,
  WS_ROW_HEIGHT,
} from './gridLayout'
import { RowPane } from './RowPane'
import { cellTitle } from './SheetRow'
import { useGridPointer } from './useGridPointer'

interface WorksheetGridProps {
  /** Set while the formula picker waits for cells. It gets the clicked ones, and the selection stays. */
  onPick: ((address: string) => void) | undefined
  /**
   * Handed to the pointer handling and to `CellField`, so a menu can be asked for from either.
   */
  onOpenMenu: (spot: GridSpot, at: Point) => void
}

/** The columns with formulas that are not the source's. */
const findModeledColumns = (cells: CellRows, source: CellRange | undefined): Set<number> => {
  const modeled = new Set<number>()
  for (const row of cells) {
    for (let col = 0; col < row.length; col++) {
      // Jumps over the source's columns in every row, also in rows above or below the source. With
      // a source in B to D, `col` goes from 1 to 3 and the loop's own step goes on at 4. Without a
      // source the comparison is with undefined and never holds.
      if (col === source?.startCol) col = source.endCol
      else if (row[col]?.formula) modeled.add(col)
    }
  }
  return modeled
}

interface ScrollPlace {
  /**
   * In pixels, counted without the frozen rows: at 0 the first scrolling row lies directly below
   * them.
   */
  top: number
  left: number
}

/** The scroll position of each sheet of an open workbook, also while another tab is in front. */
const scrollPlaces = new WeakMap<object, Map<string, ScrollPlace>>()

const isSamePlace = (a: ScrollPlace, b: ScrollPlace): boolean => a.top === b.top && a.left === b.left

/**
 * Scrolls to where the sheet was left, and to each cell that an action seeks. The active cell stays in sight when a
 * panel opens beside the grid.
 */
const useScrolling = (layout: GridLayout, scrollTo: (place: ScrollPlace) => void) => {
  const opening = useScene(({ session }) => session.opening)
  const sheetId = useScene(({ sheet }) => sheet.id)
  const sought = useScene(({ session }) => session.sought)
  const anchor = useScene(({ session }) => session.anchor)
  // Sheet, sought cells and size at the last run that had a measured grid. It is a ref because the
  // effect writes it after a render and must not cause another one by that.
  const followed = useRef({ sheetId: '', sought, width: 0, height: 0 })

  // Has no dependency list, so it runs after each render and also records what the user scrolled
  // to by hand.
  useLayoutEffect(() => {
    // Not yet measured.
    if (layout.width === 0) return
    // Keyed by the open workbook's object, so the places can be collected together with it.
    const places = scrollPlaces.get(opening) ?? new Map<string, ScrollPlace>()
    scrollPlaces.set(opening, places)
    const { current: before } = followed
    // Stays unwritten while the grid has no width, so cells sought before the first measurement
    // still count as new afterwards.
    followed.current = { sheetId, sought, width: layout.width, height: layout.height }
    const isSameSheet = before.sheetId === sheetId
    const { top, left } = isSameSheet ? layout : (places.get(sheetId) ?? { top: 0, left: 0 })
    let place = { top, left }
    const sizeBefore = { width: before.width, height: before.height }
    // Follows the active cell only if it was wholly in sight at the old size; one that the user
    // scrolled away from stays away. With no frozen rows, a cell at 75 in a view of height 100
    // fits at top 0. When the height shrinks to 50, the new top is 75 + 25 - 50 = 50.
    if (isSameSheet && isSamePlace(place, scrollCoordIntoView({ ...layout, ...sizeBefore }, anchor)))
      place = scrollCoordIntoView(layout, anchor)
    // Compared by identity, so seeking the same cell again needs a new list. Each cell starts from
    // the place that the one before it gave, so the last cell is sure to be in sight.
    if (sought !== before.sought)
      for (const cell of sought) place = scrollCoordIntoView({ ...layout, ...place }, cell)
    places.set(sheetId, place)
    // Without this check, an effect that runs after each render would ask for a scroll each time.
    if (!isSamePlace(place, layout)) scrollTo(place)
  })
}

/**
 * Draws only the visible cells. As in the other grids, these stay in place while an empty canvas of the
 * sheet's size scrolls behind them.
 */
export const WorksheetGrid = ({ onPick, onOpenMenu }: WorksheetGridProps) => {
  const { focusSheet } = useWorksheet()
  const sheet = useScene((scene) => scene.sheet)
  const { rowCount, colCount, colWidths, cells, sourceBinding } = sheet
  const gridId = useId()
  const activeId = `${gridId}-active`
  const scroller = useRef<HTMLDivElement>(null)

  // Holds the stored number within what the sheet has and what may be frozen: three frozen rows in
  // a sheet of one row count as one.
  const frozenRows = clamp(sheet.frozenRows, 0, Math.min(MAX_FROZEN_ROWS, rowCount))
  const frozenHeight = frozenRows * WS_ROW_HEIGHT
  const head = headHeight(frozenRows)
  // Only the rows that scroll make up the content height. With 100 rows, two of them frozen, that
  // is 2500 - 50 = 2450, below a head of 24 + 50 = 74.
  const { view, canvasHeight, scrollTo } = useScrollView(
    scroller,
    rowCount * WS_ROW_HEIGHT - frozenHeight,
    head,
  )
  const allColumns = useMemo(() => placeSheetColumns(colCount, colWidths), [colCount, colWidths])
  const layout: GridLayout = { ...view, columns: allColumns, rowCount, frozenRows }
  const inSight = rangeInSight(layout)
  // Depends on the two column bounds instead of the layout, which is a new object at each render.
  // The array thus stays the same while scrolling moves within the same columns. `endCol` is
  // included, hence the + 1.
  const columns = useMemo(
    () => allColumns.slice(inSight.startCol, inSight.endCol + 1),
    [allColumns, inSight.startCol, inSight.endCol],
  )
  // Walks through the whole sheet, so it must not run at each scroll. It relies on `cells` being a
  // new array after a change.
  const modeledCols = useMemo(() => findModeledColumns(cells, sourceBinding), [cells, sourceBinding])

  useScrolling(layout, scrollTo)
  const { stage, fillTarget, spotUnder } = useGridPointer({ layout, onPick, onOpenMenu })
  const pane = { layout, modeledCols, fillTarget, activeId }

  // The canvas gives the scrollbars their range, and the sticky stage in it is only as large as
  // the view. The letters are shifted by `-view.left`, since they lie outside the panes. The
  // frozen pane has offset 0. The other one adds `frozenHeight`: with two frozen rows and a top of
  // 250 it gets 300, the upper edge of row index 12, which is also the first row in sight.
  return (
    <div className="group/sheet relative isolate grid min-h-0 min-w-0 flex-1 overflow-clip">
      <GridPart
        ref={scroller}
        id={gridId}
        role="grid"
        tabIndex={0}
        aria-label={sheet.name}
        aria-rowcount={rowCount}
        aria-colcount={colCount}
        aria-multiselectable
        onFocus={focusSheet}
        {...hoverTitle((event) => {
          // Letters, numbers and the empty room beyond the cells get no title from here.
          const spot = spotUnder(event)
          return spot?.kind === 'cell' ? cellTitle(sheet, spot) : undefined
        })}
        className="overflow-auto overscroll-contain outline-none"
      >
        <div
          role="presentation"
          style={{ width: WS_ROW_GUTTER_WIDTH + widthOfColumns(allColumns), height: head + canvasHeight }}
          className="min-h-full min-w-full overflow-clip"
        >
          <div
            role="presentation"
            style={{ width: view.width, height: head + view.height }}
            className={cx('sticky top-0 left-0 overflow-clip', fillTarget && 'cursor-crosshair')}
            {...stage}
          >
            <div
              role="presentation"
              style={{ height: WS_COL_HEADER_HEIGHT }}
              className="flex border-hairline border-b bg-subtle font-medium text-secondary text-xs"
            >
              <div
                title="Select all cells"
                style={{ width: WS_ROW_GUTTER_WIDTH }}
                className="relative shrink-0 border-hairline border-r after:absolute after:right-1 after:bottom-1 after:border-4 after:border-transparent after:border-r-hairline after:border-b-hairline hover:bg-hover"
              />
              <div role="presentation" className="min-w-0 flex-1 overflow-x-clip">
                <GridPart
                  role="row"
                  style={{ transform: `translateX(${-view.left}px)` }}
                  className="relative h-full"
                >
                  <ColumnLetters columns={columns} modeledCols={modeledCols} />
                </GridPart>
              </div>
            </div>
            {frozenRows > 0 && (
              <RowPane
                {...pane}
                inSight={{ ...inSight, startRow: 0, endRow: frozenRows - 1 }}
                offset={0}
                style={{ top: WS_COL_HEADER_HEIGHT, height: frozenHeight }}
              />
            )}
            <RowPane
              {...pane}
              inSight={inSight}
              offset={frozenHeight + view.top}
              style={{ top: head, bottom: 0 }}
            />
            {frozenRows > 0 && (
              <div
                style={{ top: head - 1 }}
                className={cx(
                  'pointer-events-none absolute inset-x-0 h-px bg-edge/70',
                  view.top > 0 && 'shadow-float',
                )}
              />
            )}
          </div>
        </div>
      </GridPart>
      <CellField layout={layout} gridId={gridId} activeId={activeId} onOpenMenu={onOpenMenu} />
    </div>
  )
}
