import { clamp } from '@/shared/clamp'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { formatGridNumber } from '@/shared/grid/numbers/formatGridNumber'
import type { GridNumberOptions } from '@/shared/grid/numbers/gridNumberOptions'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { isStatusColumn, statusTone } from '@/shared/grid/statusPills'
import type { GridFont, MeasureText } from './measureText'

/** The rows to measure: three quarters from the start, the others spread over the rest. */
export const buildSampleIndices = (rowCount: number, sampleSize: number): number[] => {
  if (rowCount <= sampleSize) return Array.from({ length: rowCount }, (_, index) => index)
  const headCount = Math.max(1, Math.floor(0.75 * sampleSize))
  const tailCount = sampleSize - headCount
  const step = (rowCount - headCount) / tailCount
  return Array.from({ length: headCount + Math.max(0, tailCount) }, (_, index) =>
    index < headCount ? index : headCount + Math.floor((index - headCount) * step),
  )
}

/** A column of a result or of the catalog. */
export interface MeasuredColumn extends GridNumberOptions {
  name: string
}

interface ColumnWidthEstimateOptions {
  measureText: MeasureText
  /** The header has a second line with the column's type. */
  includeDataTypeInHeader?: boolean
}

/** How many rows are measured, and how much room a column may take. */
interface Bounds {
  sampleSize: number
  minWidth: number
  maxWidth: number
}

const DEFAULT_AUTO_MIN_COL_WIDTH = 64
const DEFAULT_AUTO_MAX_COL_WIDTH = 420
const DEFAULT_AUTOFIT_MAX_COL_WIDTH = 640

const OPENING: Bounds = {
  sampleSize: 200,
  minWidth: DEFAULT_AUTO_MIN_COL_WIDTH,
  maxWidth: DEFAULT_AUTO_MAX_COL_WIDTH,
}
const AUTO_FIT: Bounds = { sampleSize: 500, minWidth: 72, maxWidth: DEFAULT_AUTOFIT_MAX_COL_WIDTH }

/** With the room for the header's icons. */
const HEADER_PADDING = 40
const CELL_PADDING = 24
const PILL_PADDING = 38
const MAX_MEASURED_CHARS = 120

/** Widens a column for a cell with its padding, where it needs more. */
const cellWidener = (column: MeasuredColumn, measureText: MeasureText) => {
  const { name, dataType } = column
  const isNumeric = isNumericSqlType(dataType)
  const hasPills = isStatusColumn(name)
  return (width: number, value: CellValue | undefined): number => {
    const widenFor = (text: string, font: GridFont, padding = CELL_PADDING) =>
      measureText(text, font, width - padding) + padding
    if (value === null || value === undefined) return widenFor('NULL', 'mono')
    const text = plainCellText(value)
    const isPill = typeof value === 'boolean' || (hasPills && statusTone(text))
    if (isPill) return widenFor(text, 'header', PILL_PADDING)
    if (typeof value === 'number' || (isNumeric && text.trim() !== '')) {
      const number = typeof value === 'number' ? value : text
      return widenFor(formatGridNumber(number, name, column), 'mono')
    }
    const [firstLine = ''] = text.slice(0, MAX_MEASURED_CHARS).split(/[\r\n]/, 1)
    return widenFor(firstLine, 'body')
  }
}

/** The width that shows the header and a sample of the cells. */
const estimateSingleColumnWidthFromSamples = (
  column: MeasuredColumn,
  rows: RowValues[],
  { measureText, includeDataTypeInHeader }: ColumnWidthEstimateOptions,
  { sampleSize, minWidth, maxWidth }: Bounds,
): number => {
  const nameWidth = measureText(column.name, 'header') + HEADER_PADDING
  const typeWidth = includeDataTypeInHeader
    ? measureText(column.dataType || 'text', 'headerType') + CELL_PADDING
    : 0
  const read = cellReader(column.name)
  const widen = cellWidener(column, measureText)
  let widest = Math.max(nameWidth, typeWidth)
  for (const index of buildSampleIndices(rows.length, sampleSize)) {
    if (widest >= maxWidth) break
    const row = rows[index]
    if (row) widest = widen(widest, read(row))
  }
  return clamp(Math.round(widest), minWidth, maxWidth)
}

/** The opening widths of all columns, by their names. */
export const estimateAutoColumnWidths = (
  columns: MeasuredColumn[],
  rows: RowValues[],
  options: ColumnWidthEstimateOptions,
): Map<string, number> =>
  new Map(
    columns.map((column) => [
      column.name,
      estimateSingleColumnWidthFromSamples(column, rows, options, OPENING),
    ]),
  )

/** The width that a double click on a column's edge gives: more rows are measured, and more room allowed. */
export const measureColumnAutoFitWidth = (
  column: MeasuredColumn,
  rows: RowValues[],
  options: ColumnWidthEstimateOptions,
): number => estimateSingleColumnWidthFromSamples(column, rows, options, AUTO_FIT)
