import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { formatGridNumber } from '@/shared/grid/numbers/formatGridNumber'
import type { GridNumberOptions } from '@/shared/grid/numbers/gridNumberOptions'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { isStatusColumn, statusTone } from '@/shared/grid/statusPills'
import { buildSampleIndices } from './buildSampleIndices'
import type { MeasureText } from './measureText'

/** A column of a result or of the catalog. */
export interface MeasuredColumn extends GridNumberOptions {
  name: string
}

export interface ColumnWidthEstimateOptions {
  measureText: MeasureText
  sampleSize?: number
  minWidth?: number
  maxWidth?: number
  /** Room for the icons of the header. */
  headerIconPadding?: number
  /** The header has a second line with the column's type. */
  includeDataTypeInHeader?: boolean
  /** Lower-case names of the table's key columns. */
  pkSet?: ReadonlySet<string>
  fkSet?: ReadonlySet<string>
}

const CELL_PADDING = 24
const PILL_PADDING = 38
const BOOLEAN_WIDTH = 64
const MAX_MEASURED_CHARS = 120

/** The width of a cell with its padding. */
const cellMeasure = (column: MeasuredColumn, { measureText, pkSet, fkSet }: ColumnWidthEstimateOptions) => {
  const { name, dataType } = column
  const key = name.toLowerCase()
  const numberOptions: GridNumberOptions = {
    dataType,
    isPrimaryKey: column.isPrimaryKey || pkSet?.has(key),
    isForeignKey: column.isForeignKey || fkSet?.has(key),
    isIdentity: column.isIdentity,
  }
  const isNumeric = isNumericSqlType(dataType)
  const hasPills = isStatusColumn(name)
  return (value: CellValue | undefined): number => {
    if (value === null || value === undefined) return measureText('NULL', 'mono') + CELL_PADDING
    if (typeof value === 'boolean') return BOOLEAN_WIDTH
    const text = plainCellText(value)
    if (typeof value === 'number' || (isNumeric && text.trim() !== '')) {
      const number = typeof value === 'number' ? value : text
      return measureText(formatGridNumber(number, name, numberOptions), 'mono') + CELL_PADDING
    }
    if (hasPills && statusTone(text)) return measureText(text, 'header') + PILL_PADDING
    const [firstLine = ''] = text.slice(0, MAX_MEASURED_CHARS).split(/[\r\n]/, 1)
    return measureText(firstLine, 'body') + CELL_PADDING
  }
}

/** The width that shows the header and the sampled cells of a column. */
const estimateSingleColumnWidthFromSamples = (
  column: MeasuredColumn,
  rows: RowValues[],
  sampleIndices: number[],
  options: ColumnWidthEstimateOptions,
): number => {
  const { measureText, minWidth = 64, maxWidth = 420, headerIconPadding = 18 } = options
  const nameWidth = measureText(column.name, 'header') + headerIconPadding + 22
  const typeWidth = options.includeDataTypeInHeader
    ? measureText(column.dataType || 'text', 'headerType') + CELL_PADDING
    : 0
  const read = cellReader(column.name)
  const measure = cellMeasure(column, options)
  let widest = Math.max(nameWidth, typeWidth)
  for (const index of sampleIndices) {
    if (widest >= maxWidth) break
    const row = rows[index]
    if (row) widest = Math.max(widest, measure(read(row)))
  }
  return Math.min(maxWidth, Math.max(minWidth, Math.round(widest)))
}

/** The opening widths of all columns, by their names. */
export const estimateAutoColumnWidths = (
  columns: MeasuredColumn[],
  rows: RowValues[],
  options: ColumnWidthEstimateOptions,
): Map<string, number> => {
  const sampleIndices = buildSampleIndices(rows.length, options.sampleSize ?? 200)
  return new Map(
    columns.map((column) => [
      column.name,
      estimateSingleColumnWidthFromSamples(column, rows, sampleIndices, options),
    ]),
  )
}

/** The width that a double click on a column's edge gives: more rows are measured, and more room allowed. */
export const measureColumnAutoFitWidth = (
  column: MeasuredColumn,
  rows: RowValues[],
  options: ColumnWidthEstimateOptions,
): number =>
  estimateSingleColumnWidthFromSamples(
    column,
    rows,
    buildSampleIndices(rows.length, options.sampleSize ?? 500),
    { minWidth: 72, maxWidth: 640, ...options },
  )
