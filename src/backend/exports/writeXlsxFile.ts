import { letOthersIn } from '@/providers/common/letOthersIn'
import { clamp } from '@/shared/clamp'
import { isDateType } from '@/shared/columns/describeColumn'
import { formatCount } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import { readDateText } from '@/shared/data/dateText'
import { toExactNumber } from '@/shared/data/exactNumber'
import type { ExportColumn, ResultsExportRequest } from '@/shared/exports/resultsExport'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { parseDateString } from '@/shared/worksheets/dates'
import { MAX_EXCEL_CELL_LENGTH } from '@/shared/worksheets/limits'
import { replaceFile } from './replaceFile'
import type { PlainValue, SheetCell } from './workbook/describeSheet'
import { describeWorkbook } from './workbook/describeWorkbook'
import { writeZip } from './workbook/writeZip'

const MIN_WIDTH = 10
const MAX_WIDTH = 60

/** As wide as the longest text of each column, within limits. */
const fitColumnWidths = async (columns: readonly string[], rows: RowValues[]): Promise<number[]> => {
  const fitted = columns.map((name) => ({ read: cellReader(name), width: name.length + 3 }))
  await letOthersIn(rows, (row) => {
    for (const column of fitted) {
      if (column.width >= MAX_WIDTH) continue
      const value = column.read(row)
      if (value === null || value === undefined) continue
      column.width = Math.max(column.width, plainCellText(value).length + 2)
    }
  })
  return fitted.map(({ width }) => clamp(width, MIN_WIDTH, MAX_WIDTH))
}

const DAY_STYLE = { numberFormat: 'yyyy-mm-dd' }
const MOMENT_STYLE = { numberFormat: 'yyyy-mm-dd hh:mm:ss' }
const SECONDS_PER_DAY = 86_400

/**
 * A day or a moment in UTC, as spreadsheets count it. They have none before 1900, and no microseconds, with which
 * the last moment of 9999 would be rounded up beyond their calendar.
 */
const toDateCell = (text: string): SheetCell | undefined => {
  const { day = '', time = '' } = readDateText(text) ?? {}
  const serial = parseDateString(day)?.serial ?? 0
  if (serial < 1) return undefined
  const [hours = 0, minutes = 0, seconds = 0] = time.slice(0, 'hh:mm:ss.000'.length).split(':').map(Number)
  const value = serial + (hours * 3600 + minutes * 60 + seconds) / SECONDS_PER_DAY
  return { value, style: text === day ? DAY_STYLE : MOMENT_STYLE }
}

type CellContent = PlainValue | SheetCell | undefined

/** Decimals and dates come as texts, to keep all their digits. */
const readText = (text: string, dataType: string): CellContent => {
  // A number can be summed, so it's used if it keeps all digits.
  if (isNumericSqlType(dataType)) return toExactNumber(text) ?? text
  return (isDateType(dataType) && toDateCell(text)) || text
}

const createCellReader = ({ name, dataType }: ExportColumn): ((row: RowValues) => CellContent) => {
  const read = cellReader(name)
  return (row) => {
    const value = read(row) ?? undefined
    if (typeof value === 'string') return readText(value, dataType)
    return typeof value === 'object' ? plainCellText(value) : value
  }
}

/**
 * At most 31 characters, none of those that references use, and no apostrophe at either end. "History" is a name that
 * Excel keeps for itself.
 */
const fitSheetName = (name: string): string =>
  name
    .slice(0, 31)
    .replace(/[\\/*?:[\]\p{Cc}\p{Cs}]|^'|'$/gu, '_')
    .replace(/^history$/i, '$&_')

/** A spreadsheet drops what lies below. */
const SHEET_ROWS = 1_048_576

type SheetOptions = Pick<
  ResultsExportRequest,
  'sheetName' | 'includeHeaders' | 'autoFitColumns' | 'freezeHeaderRow'
>

/** One sheet, each value of its own kind. */
export const writeXlsxFile = async (
  filePath: string,
  columns: readonly ExportColumn[],
  rows: RowValues[],
  { sheetName, includeHeaders, autoFitColumns, freezeHeaderRow }: SheetOptions,
): Promise<{ bytesWritten: number; shortenedCells?: number }> => {
  const hasHeader = includeHeaders !== false
  if (rows.length + Number(hasHeader) > SHEET_ROWS) {
    throw new Error(`A sheet holds at most ${formatCount(SHEET_ROWS)} rows. Choose another format.`)
  }
  const names = columns.map(({ name }) => name)
  const columnWidths =
    autoFitColumns !== false
      ? await fitColumnWidths(names, rows)
      : names.map((name) => (hasHeader ? clamp(name.length + 4, 12, 48) : 16))

  let shortenedCells = 0
  const listCells = function* () {
    if (hasHeader) yield names.map((value) => ({ value, style: { bold: true } }))
    const readers = columns.map(createCellReader)
    for (const row of rows) {
      yield readers.map((read) => {
        const value = read(row)
        if (typeof value === 'string' && value.length > MAX_EXCEL_CELL_LENGTH) shortenedCells += 1
        return value
      })
    }
  }
  const sheet = {
    name: fitSheetName(sheetName || 'QueryResults'),
    columnWidths,
    rows: listCells(),
    frozen: { rows: hasHeader && freezeHeaderRow !== false ? 1 : 0, columns: 0 },
  }
  const workbook = describeWorkbook([sheet], { creator: 'Vorlund', created: new Date().toISOString() })
  const bytesWritten = await replaceFile(filePath, (file) => writeZip(file, workbook))
  return { bytesWritten, ...(shortenedCells > 0 && { shortenedCells }) }
}
