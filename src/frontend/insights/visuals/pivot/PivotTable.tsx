/*
 * Draws a pivot matrix as a table that scrolls both ways, with head and grand total fixed at the
 * edges. `fitColumns` turns the measured width into a label width and one width for all columns;
 * the row window and the column virtualizer then pick what is in sight. `acrossColumns` lays out
 * head, body and foot alike, which keeps their columns aligned. Rows are placed absolutely and
 * skipped columns are replaced by spacers, so both directions depend on fixed sizes.
 */
import { useVirtualizer } from '@tanstack/react-virtual'
import { ChevronRight } from 'lucide-react'
import { type ReactNode, useCallback, useMemo } from 'react'
import { type Entrance, enter } from '@/frontend/insights/motion/entrance'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import { useRowWindow } from '@/frontend/ui/useRowWindow'
import { useSize } from '@/frontend/ui/useSize'
import { clamp } from '@/shared/clamp'
import type { PivotMatrixResult, PivotRow } from '@/shared/insights/engine/pivot/pivotMatrix'
import { createPivotFormatter } from './createPivotFormatter'
import { barWidth } from './dataBars'

/**
 * Has to match the `h-8.5` of `LINE`, 34px at the usual root size, because rows are placed at
 * multiples of it.
 */
const ROW = 34
const WIDEST_COLUMN = 240
const NARROWEST_LABEL_PX = 104
/**
 * Estimated widths of a character. `fitColumns` reckons with them instead of measuring text in the
 * browser.
 */
const DIGIT_PX = 7.5
const LETTER_PX = 6.8
const PADDING_PX = 24
/** In letters: a group has an arrow in front, and what is in it begins as far in. */
const INDENT = 3
const ENTERING_ROWS = 16
const GRAND_TOTAL = 'Grand Total'

/**
 * As a flex line, a row can be reordered by style alone: the label has order -2, a leading total
 * -1 and the columns 0, while the markup keeps label, columns, total.
 */
const LINE = 'flex h-8.5 w-full'
/** The labels stay in sight, and take whatever width is left over. */
const LABEL =
  'sticky left-0 z-1 -order-2 flex shrink-0 grow items-center border-line border-r bg-inherit px-3 text-left'
const CELL = 'flex shrink-0 items-center justify-end px-3'
const FIGURE = cx(CELL, 'relative')
const TOTAL = cx(CELL, 'border-line border-l font-semibold text-strong')
/** In sight as well, while the other columns scroll. */
const STAYING = 'sticky right-0 z-1 bg-inherit before:right-full'
/** Where nothing fits beside the total, it comes first, and the columns follow. */
const LEADING = 'relative -order-1 before:right-0'
/** Further columns lie under the total, or behind it. */
const MORE =
  'before:absolute before:inset-y-0 before:w-2.5 before:bg-linear-to-l before:from-(--shadow-ink)/15 dark:before:from-(--shadow-ink)/60'
const DIGITS = 'relative select-text font-mono text-sm tabular-nums'

interface PivotTableProps {
  matrix: PivotMatrixResult
  /**
   * The rows left after folding. `matrix.rows` still has them all.
   */
  visibleRows: PivotRow[]
  collapsedGroups: ReadonlySet<string | undefined>
  onToggleGroup: (groupKey: string) => void
  /** Undefined: no bars. */
  barColors: string[] | undefined
  showGrandTotal: boolean
  entrance: Entrance | undefined
}

/** What is in a group doesn't repeat its name. */
const nameRow = ({ rowValues, parentGroupKey }: PivotRow): string =>
  rowValues.slice(parentGroupKey === undefined ? 0 : 1).join(' · ')

const RowLabel = ({ row, isOpen, onToggle }: { row: PivotRow; isOpen: boolean; onToggle: () => void }) => {
  // A subtotal row is the switch of its group. Other rows may leave out the group's name, so their
  // title gives the full path.
  const { rowValues, isSubtotal, groupKey, parentGroupKey } = row
  return isSubtotal ? (
    <button
      type="button"
      aria-expanded={isOpen}
      onClick={onToggle}
      className="cover -ml-1 flex min-w-0 items-center gap-1 after:-outline-offset-2 hover:after:bg-hover"
    >
      <ChevronRight className={cx('text-muted transition-transform', isOpen && 'rotate-90')} />
      <Truncate>{groupKey}</Truncate>
    </button>
  ) : (
    <span title={rowValues.join(' / ')} className={cx('truncate', parentGroupKey !== undefined && 'pl-5')}>
      {nameRow(row)}
    </span>
  )
}

/**
 * Whole labels come first, and the columns share the rest. If that is too little, they scroll between the labels and the
 * total, where no column is cut.
 */
const fitColumns = (width: number, count: number, longestFigure: string, longestLabel: number) => {
  // The least width of a column: room for the longest figure and one more character, or for the
  // heading of the total. A figure of 9 characters needs 10 * 7.5 + 24 = 99px.
  const needed = Math.ceil(Math.max(longestFigure.length + 1, 'Row Total'.length) * DIGIT_PX) + PADDING_PX
  const whole = longestLabel * LETTER_PX + PADDING_PX
  // What the labels could have beside one column and the total. If that is under 104px the two
  // can't both stay, and the labels may take up to half the width.
  const besideTotal = width - Math.min(count, 2) * needed
  const most = besideTotal < NARROWEST_LABEL_PX ? width / 2 : Math.min(width / 2, besideTotal)
  // A figure that is cut reads like a smaller one.
  const besideFigure = Math.max(width - needed, 2 * PADDING_PX)
  // Take a width of 603, 7 columns with the total, `needed` of 99 and a longest label of 20
  // letters. The label wants 20 * 6.8 + 24 = 160px and gets it, being under both limits. The 443px
  // left hold 4 columns of 110px.
  const labelPx = Math.ceil(Math.min(whole, besideFigure, Math.max(NARROWEST_LABEL_PX, most)))
  // At least one column counts as shown, however narrow the table is.
  const shown = clamp(Math.floor((width - labelPx) / needed), 1, count)
  const columnPx = clamp(Math.floor((width - labelPx) / shown), needed, Math.max(needed, WIDEST_COLUMN))
  // When columns scroll, the label also takes the pixels lost to rounding, so that a whole number
  // of columns fits beside it: in the example, 603 - 4 * 110 = 163px.
  return { labelPx: Math.max(labelPx, shown < count ? width - shown * columnPx : 0), columnPx, shown }
}

/** Only the rows and columns in sight are drawn. */
export const PivotTable = (props: PivotTableProps) => {
  const { matrix, visibleRows, collapsedGroups, onToggleGroup, barColors, showGrandTotal, entrance } = props
  const { rowFieldLabels, columnKeys, columnTotals, grandTotal, maxCellValue } = matrix
  const format = useMemo(() => createPivotFormatter(matrix), [matrix])
  const { ref: scroller, width } = useSize()
  // Stands for the longest figure, without formatting each cell. The absolute value lets a large
  // negative total count too.
  const longest = format(Math.max(maxCellValue, Math.abs(grandTotal ?? 0)))
  const heading = rowFieldLabels.join(' / ')
  // Goes through all rows, folded ones too, so that the columns don't change width when a group
  // folds.
  const longestLabel = useMemo(
    () =>
      matrix.rows.reduce(
        (most, row) => Math.max(most, nameRow(row).length + INDENT),
        Math.max(heading.length, GRAND_TOTAL.length),
      ),
    [matrix, heading],
  )
  // The total is a column of its own only if there are several columns; with one it would repeat
  // the same figures.
  const { labelPx, columnPx, shown } = fitColumns(
    width,
    columnKeys.length + (columnKeys.length > 1 ? 1 : 0),
    longest,
    longestLabel,
  )
  const { height, shownRows } = useRowWindow(scroller, { count: visibleRows.length, rowHeight: () => ROW })
  const columns = useVirtualizer({
    horizontal: true,
    count: columnKeys.length,
    getScrollElement: () => scroller.current,
    // Must be the very width that `cell` sets, or the spacers and the drawn columns would drift
    // apart.
    estimateSize: () => columnPx,
    // A new function makes the library ask for the widths again.
    getItemKey: useCallback((at: number) => `${at} ${columnPx}`, [columnPx]),
    overscan: 1,
  })
  const shownColumns = columns.getVirtualItems()

  const label = { width: labelPx }
  const cell = { width: columnPx }
  // Spacers stand in for the columns that aren't drawn. With 12 columns of 110px and those at
  // index 3 to 6 drawn, `before` is 330 and `after` is 8 * 110 - 330 = 550.
  const before = (shownColumns[0]?.index ?? 0) * columnPx
  const after = (columnKeys.length - shownColumns.length) * columnPx - before
  // True while part of the content still lies beyond the right edge, which calls for the shadow on
  // the total. The extra pixel absorbs fractions in the scroll offset.
  const isCut = labelPx + (columnKeys.length + 1) * columnPx - (columns.scrollOffset ?? 0) > width + 1
  // A `scope` marks the heading row and turns the cells into `th`. The total is passed in
  // ready-made, as it isn't among the virtual columns.
  const acrossColumns = (draw: (column: number) => ReactNode, total: ReactNode, scope?: 'col') => {
    const Cell = scope ? 'th' : 'td'
    return (
      <>
        <td aria-hidden="true" tabIndex={-1} className="shrink-0 p-0" style={{ width: before }} />
        {shownColumns.map(({ index }) => (
          <Cell key={index} scope={scope} style={cell} className={cx(FIGURE, scope && 'font-semibold')}>
            {draw(index)}
          </Cell>
        ))}
        <td aria-hidden="true" tabIndex={-1} className="shrink-0 p-0" style={{ width: after }} />
        {columnKeys.length > 1 && (
          <Cell
            scope={scope}
            style={cell}
            className={cx(TOTAL, shown > 1 ? STAYING : LEADING, isCut && MORE)}
          >
            {total}
          </Cell>
        )}
      </>
    )
  }
  const digits = (value: number | null = null) => (
    <Truncate className={cx(DIGITS, value === null && 'text-muted')}>{format(value)}</Truncate>
  )

  const drawRow = (row: PivotRow, index: number) => {
    // Later rows skip the entrance, so a row that scrolls into view from further down appears at
    // once.
    const entering = index < ENTERING_ROWS ? entrance : undefined
    const drawCell = (column: number) => {
      const value = row.cells[column] ?? null
      // Subtotals get no bar. A `width` of 50 in a column of 110px makes a bar of 0.5 * (110 - 8)
      // = 51px, and the two colors alternate by column.
      const width = barColors && !row.isSubtotal ? barWidth(value, maxCellValue) : 0
      return (
        <>
          {width > 0 && (
            <span
              style={{
                width: `calc(${width / 100} * (100% - 8px))`,
                background: barColors?.[column % 2],
                ...enter(entering, 'grow', 520, 90 + Math.min(22 * index, 240)),
              }}
              className="absolute inset-y-1 right-1 origin-right rounded-sm"
            />
          )}
          {digits(value)}
        </>
      )
    }
    // The epoch in the key makes React build a row anew when an entrance starts, which lets its
    // animation run again. `aria-rowindex` counts from 1 and the heading is row 1, so the first
    // body row is 2.
    return (
      <tr
        key={`${index} ${entering?.epoch}`}
        aria-rowindex={index + 2}
        style={{ top: index * ROW, ...enter(entering, 'fade', 260, Math.min(20 * index, 240)) }}
        className={cx(
          LINE,
          'absolute border-line border-b',
          row.isSubtotal ? 'bg-subtle font-semibold' : 'bg-surface text-secondary hover:bg-surface-hover',
        )}
      >
        <th
          scope="row"
          style={label}
          className={cx(LABEL, 'text-strong', row.isSubtotal ? 'font-semibold' : 'font-normal')}
        >
          <RowLabel
            row={row}
            isOpen={!collapsedGroups.has(row.groupKey)}
            onToggle={() => onToggleGroup(row.groupKey)}
          />
        </th>
        {acrossColumns(drawCell, digits(row.rowTotal))}
      </tr>
    )
  }

  // Since few rows are in the document, `aria-rowcount` states the real number, including the
  // heading and the grand total if shown. The body keeps the full height for the scrollbar, and an
  // index past the end of `visibleRows` draws nothing.
  return (
    <div ref={scroller} className="isolate min-h-0 flex-1 scroll-py-8.5 overflow-auto -outline-offset-2">
      <table
        aria-label={matrix.measureLabel}
        aria-rowcount={visibleRows.length + (showGrandTotal ? 2 : 1)}
        className="block w-max min-w-full"
      >
        <thead className="sticky top-0 z-2 block">
          <tr className={cx(LINE, 'border-hairline border-b bg-subtle text-secondary text-sm')}>
            <th scope="col" style={label} className={cx(LABEL, 'font-semibold')}>
              <Truncate>{heading}</Truncate>
            </th>
            {acrossColumns(
              (column) => (
                <Truncate>{columnKeys[column]}</Truncate>
              ),
              'Row Total',
              'col',
            )}
          </tr>
        </thead>
        <tbody className="relative block" style={{ height }}>
          {shownRows.map(({ index }) => visibleRows[index] && drawRow(visibleRows[index], index))}
        </tbody>
        {showGrandTotal && (
          <tfoot className="sticky bottom-0 z-2 -mt-px block">
            <tr className={cx(LINE, 'border-hairline border-t-2 border-b bg-subtle font-semibold')}>
              <th scope="row" style={label} className={cx(LABEL, 'font-semibold')}>
                <Truncate>{GRAND_TOTAL}</Truncate>
              </th>
              {acrossColumns((column) => digits(columnTotals[column]), digits(grandTotal))}
            </tr>
          </tfoot>
        )}
      </table>
    </div>
  )
}
