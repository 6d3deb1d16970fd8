import {
  type ComponentProps,
  Fragment,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useMemo,
  useRef,
} from 'react'
import { GridPart } from '@/frontend/common/grid/GridPart'
import { type PlacedColumn, widthOfColumns } from '@/frontend/common/grid/placedColumns'
import { useKeyOffset } from '@/frontend/common/grid/useKeyOffset'
import { useScrollView } from '@/frontend/common/grid/useScrollView'
import { cx } from '@/frontend/ui/cx'
import type { CellPlace } from './cellAfterKey'
import { type DisplayedPosition, displayedPosition } from './rowPlaces'

/** Browsers limit an element's position, so rows are placed within stretches of this many. */
const ROWS_IN_STRETCH = 4096

export interface GridBodyHandle {
  focus: () => void
  /** Scrolls just as far as it takes to show the cell, or the row. */
  reveal: (position: DisplayedPosition, columnIndex?: number) => void
  /** The first cell and the number of rows that are seen whole. */
  inView: () => CellPlace & { rowCount: number }
}

export interface OverlayFrame {
  topOf: (position: DisplayedPosition) => number
  /** The edges of the screen, measured along the rows and the columns. */
  bottom: number
  right: number
}

interface GridBodyProps<Column> extends Omit<ComponentProps<'div'>, 'ref' | 'role'> {
  'aria-label': string
  ref?: Ref<GridBodyHandle>
  /** The cell that the keys go to, with the id of its element. */
  active?: CellPlace & { id: string }
  columns: readonly PlacedColumn<Column>[]
  rowCount: number
  rowHeight: number
  headHeight: number
  head: (columns: PlacedColumn<Column>[]) => ReactNode
  /** Drawn again with each frame of a scroll, so it should return a `memo` component. */
  row: (position: DisplayedPosition, top: number, columns: PlacedColumn<Column>[]) => ReactNode
  /** Lies over the rows and moves with them, but stays when its row leaves the screen. */
  overlay?: (frame: OverlayFrame) => ReactNode
  /** In place of rows. */
  children?: ReactNode
}

/**
 * A table of any size in which only what is on screen exists. The part that is seen stays where it is while the
 * canvas behind it scrolls, and its cells move in the same frame: there is never a blank to be filled later.
 */
export const GridBody = <Column,>({
  ref,
  active,
  columns,
  rowCount,
  rowHeight,
  headHeight,
  head,
  row,
  overlay,
  className,
  children,
  ...rest
}: GridBodyProps<Column>) => {
  const scroller = useRef<HTMLDivElement>(null)
  const { view, canvasHeight, scrollTo } = useScrollView(scroller, rowCount * rowHeight, headHeight)
  const width = widthOfColumns(columns)
  const drawnWidth = Math.max(width, view.width)

  const firstColumn = columns.findIndex(({ left, width }) => left + width > view.left)
  const endColumn = columns.findLastIndex(({ left }) => left < view.left + view.width) + 1
  const shownColumns = useMemo(
    () => columns.slice(Math.max(0, firstColumn), endColumn),
    [columns, firstColumn, endColumn],
  )
  const shownHead = useMemo(() => head(shownColumns), [head, shownColumns])

  const firstRow = Math.floor(view.top / rowHeight)
  const endRow = Math.min(rowCount, Math.ceil((view.top + view.height) / rowHeight))
  const keyOffset = useKeyOffset(firstRow, endRow - firstRow)
  const stretch = rowHeight * ROWS_IN_STRETCH
  const leapt = keyOffset * rowHeight
  const origin = leapt + Math.trunc((view.top - leapt) / stretch) * stretch

  const isActiveDrawn =
    active &&
    active.position >= firstRow &&
    active.position < endRow &&
    shownColumns.some(({ index }) => index === active.columnIndex)

  useImperativeHandle(ref, () => ({
    focus: () => scroller.current?.focus({ preventScroll: true }),
    reveal: (position, columnIndex) => {
      const top = position * rowHeight
      const column = columnIndex === undefined ? undefined : columns[columnIndex]
      scrollTo({
        top: Math.min(top, Math.max(view.top, top + rowHeight - view.height)),
        ...(column && {
          // Showing the first column also shows whatever stands before it.
          left: Math.min(
            column.index === 0 ? 0 : column.left,
            Math.max(view.left, column.left + column.width - view.width),
          ),
        }),
      })
    },
    inView: () => ({
      position: displayedPosition(Math.ceil(view.top / rowHeight)),
      columnIndex: Math.max(
        0,
        columns.findIndex(({ left }) => left >= view.left),
      ),
      rowCount: Math.max(1, Math.floor(view.height / rowHeight)),
    }),
  }))

  return (
    <GridPart
      ref={scroller}
      role="grid"
      tabIndex={0}
      aria-rowcount={rowCount + 1}
      aria-colcount={columns.length}
      aria-activedescendant={isActiveDrawn ? active.id : undefined}
      className={cx('group/grid relative min-h-0 overflow-auto overscroll-contain outline-none', className)}
      {...rest}
    >
      <div
        role="presentation"
        style={{ width, height: headHeight + canvasHeight }}
        // On a zoomed page the measured size is rounded. Clipping keeps an excess pixel from adding scroll
        // bars.
        className="min-h-full min-w-full overflow-clip"
      >
        <div
          role="presentation"
          style={{ width: view.width, height: headHeight + view.height }}
          className={cx(
            'sticky top-0 left-0 overflow-clip after:pointer-events-none after:absolute after:inset-0 after:outline-accent after:-outline-offset-2',
            // An active cell shows the focus by itself.
            !isActiveDrawn && 'group-focus-visible/grid:after:outline-2',
          )}
        >
          <GridPart
            role="rowgroup"
            style={{ height: headHeight, width: drawnWidth, transform: `translateX(${-view.left}px)` }}
            className="relative"
          >
            {shownHead}
          </GridPart>
          <GridPart
            role="rowgroup"
            style={{ top: headHeight }}
            className="absolute inset-x-0 bottom-0 overflow-clip"
          >
            <div
              role="presentation"
              style={{ width: drawnWidth, transform: `translate(${-view.left}px, ${origin - view.top}px)` }}
              className="relative will-change-transform"
            >
              {Array.from({ length: Math.max(0, endRow - firstRow) }, (_, offset) => {
                const position = displayedPosition(firstRow + offset)
                return (
                  <Fragment key={position - keyOffset}>
                    {row(position, position * rowHeight - origin, shownColumns)}
                  </Fragment>
                )
              })}
              {overlay?.({
                topOf: (position) => position * rowHeight - origin,
                bottom: view.top + view.height - origin,
                right: view.left + view.width,
              })}
            </div>
            {children}
          </GridPart>
        </div>
      </div>
    </GridPart>
  )
}
