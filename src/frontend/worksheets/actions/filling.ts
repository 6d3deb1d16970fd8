/*
 * Fills a target range from a source range inside it, going on with series of numbers or dates and
 * copying what forms none. `createFiller` first looks for a series in each column or row of the
 * source, then answers cell by cell what belongs at a place. `fillRange` writes those answers in
 * one mutation, leaving the source and locked cells alone. The two fill-down actions merely work
 * out the ranges and hand them to it.
 */
import { selectionOver } from '@/frontend/worksheets/session'
import { type CellRange, isCoordInRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt, withCells } from '@/shared/worksheets/cellRows'
import { EMPTY, numberScalar, numericValueOf } from '@/shared/worksheets/cellScalar'
import { dateScalar, excelSerialToYmd, ymdToExcelSerial } from '@/shared/worksheets/dates'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { formatRangeRef } from '@/shared/worksheets/references'
import type { WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { changeSheet, mutateWorkbook, settledScene } from './mutateWorkbook'
import { heightOf, selectedRange, widthOf } from './scene'
import { isCellPopulated } from './selecting'
import { isCoordInsideSource, lockedBlock } from './sourceLock'
import { copiedCell, valueCell } from './typedCell'

/**
 * Fractions are not exact in floating point: for 0.1, 0.2, 0.3 the third value is computed as
 * 0.30000000000000004, which must still count as even.
 */
const SERIES_TOLERANCE = 1e-9

/**
 * The `%` operator keeps the sign of a negative value, and places above or left of the source are
 * negative. `modulo(-1, 3)` is 2, the last place of a source of three.
 */
const modulo = (value: number, size: number): number => ((value % size) + size) % size

/** Returns the number that is `offset` places after the first of a series. */
type Series = (offset: number) => number

/**
 * The first two numbers set the step and the rest must fit it. After 1 and 2 a third number has to
 * be 3, so 1, 2, 4 gives undefined, as does a single number.
 */
const findSteps = (numbers: readonly number[]): Series | undefined => {
  const [first, second] = numbers
  if (first === undefined || second === undefined) return
  const valueAt = (offset: number) => first + (second - first) * offset
  const isEven = numbers.every((value, offset) => Math.abs(value - valueAt(offset)) <= SERIES_TOLERANCE)
  return isEven ? valueAt : undefined
}

/**
 * `month` counts from 1 but `Date.UTC` counts from 0, so day 0 of that index is the last day of
 * the wanted month: 2024 and 2 give 29.
 */
const lastDayOf = (year: number, month: number): number => new Date(Date.UTC(year, month, 0)).getUTCDate()

/** Dates on the same day of their months, or all on the last one, go on by months; others by days. */
const findDateSteps = (serials: readonly number[]): Series | undefined => {
  const dates = serials.flatMap((serial) => excelSerialToYmd(serial) ?? [])
  const areLast = dates.every(({ year, month, day }) => day === lastDayOf(year, month))
  // 31 stands for the last day, as the result is cut to the length of its month. Without it, 29
  // February and 31 March would not go on to 30 April and 31 May.
  const wanted = areLast ? 31 : (dates[0]?.day ?? 0)
  // Months are counted in one row across years: November 2024 is 24298, and two later 24300 splits
  // back into 2025 and month 1.
  const months = findSteps(dates.map(({ year, month }) => year * 12 + month - 1))
  if (!months || !(areLast || dates.every(({ day }) => day === wanted))) return findSteps(serials)
  return (offset) => {
    const [year, month] = [Math.floor(months(offset) / 12), modulo(months(offset), 12) + 1]
    return ymdToExcelSerial(year, month, Math.min(wanted, lastDayOf(year, month)))
  }
}

/** Two or more typed numbers or dates at equal distances. Text and formulas are only ever copied. */
const findSeries = (line: (WorksheetCell | undefined)[]) => {
  // A date has a numeric value too, so mixed kinds must be ruled out here; the length check then
  // rules out lines with empty or text cells.
  const kinds = new Set(line.map((cell) => (cell?.formula ? undefined : cell?.value?.kind)))
  const numbers = line.flatMap(({ value = EMPTY } = {}) => numericValueOf(value) ?? [])
  if (kinds.size > 1 || numbers.length < line.length) return
  const areDates = kinds.has('date')
  const numberAt = areDates ? findDateSteps(numbers) : findSteps(numbers)
  if (!numberAt) return
  return (offset: number): WorksheetCell => {
    const date = areDates ? excelSerialToYmd(numberAt(offset)) : undefined
    return valueCell(date ? dateScalar(date) : numberScalar(numberAt(offset)), line[0]?.format)
  }
}

/** Returns the cell that a fill puts at a place of the target, which reaches out from the source in one direction. */
const createFiller = (cells: CellRows, source: CellRange, target: CellRange) => {
  const { startRow, startCol } = source
  const [height, width] = [heightOf(source), widthOf(source)]
  const times = <Item>(length: number, make: (at: number) => Item) =>
    Array.from({ length }, (_, at) => make(at))
  const sourceAt = (dRow: number, dCol: number) => cellAt(cells, startRow + dRow, startCol + dCol)
  // An equal width means that the fill runs up or down. A target that grew both ways would be
  // taken as sideways, so callers have to extend one direction at a time.
  const isVertical = widthOf(target) === width
  const series = isVertical
    ? times(width, (dCol) => findSeries(times(height, (dRow) => sourceAt(dRow, dCol))))
    : times(height, (dRow) => findSeries(times(width, (dCol) => sourceAt(dRow, dCol))))

  return (row: number, col: number): WorksheetCell | undefined => {
    const [dRow, dCol] = [row - startRow, col - startCol]
    const [templateRow, templateCol] = [modulo(dRow, height), modulo(dCol, width)]
    const next = isVertical ? series[dCol]?.(dRow) : series[dRow]?.(dCol)
    // The shift is the distance from the template cell, not from the start of the source. For a
    // source B3:B4, cell B1 has `dRow` -2 and template row 0, so `=A3` moves by -2 and becomes
    // `=A1`.
    return next ?? copiedCell(sourceAt(templateRow, templateCol), dRow - templateRow, dCol - templateCol)
  }
}

export const fillRange = (id: string, source: CellRange, target: CellRange): boolean =>
  mutateWorkbook(id, `Fill ${formatRangeRef(target)}`, (scene) => {
    const locked = lockedBlock(scene)
    // The filler reads the cells from before the fill, so what is written to the draft can't
    // become a template for later cells.
    const fillerAt = createFiller(scene.sheet.cells, source, target)
    const cells = withCells(scene.sheet.cells, (draft) => {
      for (let row = target.startRow; row <= target.endRow; row++) {
        for (let col = target.startCol; col <= target.endCol; col++) {
          const isKept = isCoordInRange({ row, col }, source) || isCoordInsideSource(locked, { row, col })
          if (!isKept) draft.set(row, col, fillerAt(row, col))
        }
      }
    })
    return { workbook: changeSheet(scene, { cells }), selection: selectionOver(target) }
  })

/** The end of the source's rows; without a source, that of the data in the column beside the range. */
const findFillEnd = (sheet: OpenSheet, range: CellRange): number => {
  const { sourceBinding, totalsRowIndex } = sheet
  if (sourceBinding && sourceBinding.endRow > range.endRow) return sourceBinding.endRow
  // The left neighbour leads; a range that starts in the first column has none, so the column to
  // its right is taken.
  const col = range.startCol === 0 ? range.endCol + 1 : range.startCol - 1
  let row = range.endRow + 1
  // If the very next cell is empty the loop doesn't run and the result is the range's own end,
  // which `autoFillDown` takes as nothing to do.
  while (row < sheet.rowCount && row !== totalsRowIndex && isCellPopulated(sheet, { row, col })) row += 1
  return row - 1
}

export const autoFillDown = (id: string): void => {
  const scene = settledScene(id)
  if (!scene) return
  const range = selectedRange(scene.session)
  const endRow = findFillEnd(scene.sheet, range)
  if (endRow > range.endRow) fillRange(id, range, { ...range, endRow })
}

/** Copies the first row of the selection into its others; a single row goes as far as the data does. */
export const fillDownShortcut = (id: string): void => {
  const scene = settledScene(id)
  if (!scene) return
  const range = selectedRange(scene.session)
  // Either way the source is one row high. A single cell forms no series downwards, so numbers are
  // repeated here and not counted up.
  if (heightOf(range) === 1) autoFillDown(id)
  else fillRange(id, { ...range, endRow: range.startRow }, range)
}
