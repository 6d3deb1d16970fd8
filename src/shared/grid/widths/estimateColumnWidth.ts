import { clamp } from '@/shared/clamp'
import type { RowValues } from '@/shared/data/cellValue'
import { CELL_LOOKS, displayCell } from '@/shared/grid/displayCell'
import type { GridNumberOptions } from '@/shared/grid/numbers/gridNumberOptions'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import type { MeasureText } from './measureText'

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

const OPENING: Bounds = { sampleSize: 200, minWidth: 64, maxWidth: 420 }
const AUTO_FIT: Bounds = { sampleSize: 500, minWidth: 72, maxWidth: 640 }

/** With the room for the header's icons. */
const HEADER_PADDING = 40

/** What is measured of a text, which may be long. */
const START_OF_LINE = /^.{0,120}/

/** The width that shows the header and a sample of the cells. */
const estimateSingleColumnWidthFromSamples = (
  column: MeasuredColumn,
  rows: RowValues[],
  { measureText, includeDataTypeInHeader }: ColumnWidthEstimateOptions,
  { sampleSize, minWidth, maxWidth }: Bounds,
): number => {
  const nameWidth = measureText(column.name, 'header') + HEADER_PADDING
  const typeWidth = includeDataTypeInHeader
    ? measureText(column.dataType || 'text', 'headerType') + CELL_LOOKS.text.padding
    : 0
  const read = cellReader(column.name)
  let widest = Math.max(nameWidth, typeWidth)
  for (const index of buildSampleIndices(rows.length, sampleSize)) {
    if (widest >= maxWidth) break
    const value = read(rows[index] ?? {})
    const display = displayCell(value, { ...column, hasStatusPills: true })
    const { font, padding } = CELL_LOOKS[display.kind]
    const text = display.kind === 'text' ? START_OF_LINE.exec(plainCellText(value ?? ''))?.[0] : display.text
    widest = measureText(text ?? '', font, widest - padding) + padding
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
