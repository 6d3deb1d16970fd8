import { MAX_EXCEL_CELL_LENGTH } from '@/shared/worksheets/limits'
import { colIndexToLetter, coordToA1 } from '@/shared/worksheets/references'
import type { CellStyle, StyleTable } from './cellStyles'
import { escapeXml } from './escapeXml'
import { MAIN, XML } from './xmlNames'

export type PlainValue = string | number | boolean

/** A date is its serial, under a style that shows it as one. */
export type SheetValue = PlainValue | { error: string }

export interface SheetCell {
  /** Beside a formula: its last result. */
  value?: SheetValue
  /** Without its "=". */
  formula?: string
  style?: CellStyle
}

export interface SheetContent {
  name: string
  /** In characters; a column without one has the default width. */
  columnWidths: readonly (number | undefined)[]
  /** Rows and cells may be missing. */
  rows: Iterable<readonly (PlainValue | SheetCell | undefined)[] | undefined>
  /** How many rows and columns stay in view. */
  frozen?: { rows: number; columns: number }
}

/** The sheet's part of the workbook, row by row. */
export function* describeSheet(sheet: SheetContent, styles: StyleTable): Generator<string> {
  yield `${XML}<worksheet xmlns="${MAIN}">`
  yield `<sheetViews><sheetView workbookViewId="0">${describePane(sheet.frozen)}</sheetView></sheetViews>`
  const columns = sheet.columnWidths.map(describeColumn).join('')
  if (columns) yield `<cols>${columns}</cols>`
  yield '<sheetData>'
  const letters: string[] = []
  let number = 0
  for (const cells of sheet.rows) {
    number += 1
    if (!cells) continue
    yield `<row r="${number}">`
    for (const [index, cell] of cells.entries()) {
      if (cell === undefined) continue
      letters[index] ??= colIndexToLetter(index)
      yield describeCell(
        typeof cell === 'object' ? cell : { value: cell },
        `${letters[index]}${number}`,
        styles,
      )
    }
    yield '</row>'
  }
  yield '</sheetData></worksheet>'
}

const describePane = ({ rows, columns } = { rows: 0, columns: 0 }): string => {
  if (rows <= 0 && columns <= 0) return ''
  const splits = (columns > 0 ? `xSplit="${columns}" ` : '') + (rows > 0 ? `ySplit="${rows}" ` : '')
  const pane = (rows > 0 ? 'bottom' : 'top') + (columns > 0 ? 'Right' : 'Left')
  return `<pane ${splits}topLeftCell="${coordToA1(rows, columns)}" activePane="${pane}" state="frozen"/>`
}

const describeColumn = (width: number | undefined, index: number): string =>
  width ? `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>` : ''

/** Spreadsheets take a file with a longer text for damaged. The cut falls between characters. */
const fitCellText = (text: string): string =>
  text.length > MAX_EXCEL_CELL_LENGTH
    ? `${text.slice(0, MAX_EXCEL_CELL_LENGTH - 1).replace(/\p{Cs}$/u, '')}…`
    : text

/** Without a format, spreadsheets write a barcode as 4.00638E+12. */
const fitStyle = ({ value, style }: SheetCell): CellStyle | undefined =>
  Number.isSafeInteger(value) && Math.abs(Number(value)) >= 1e11
    ? { ...style, numberFormat: style?.numberFormat ?? '0' }
    : style

const describeCell = (cell: SheetCell, address: string, styles: StyleTable): string => {
  const { value, formula } = cell
  const style = fitStyle(cell)
  const start = `<c r="${address}"${style ? ` s="${styles.indexOf(style)}"` : ''}`
  const f = formula === undefined ? '' : `<f>${escapeXml(formula)}</f>`
  if (value === undefined) return `${start}>${f}</c>`
  if (typeof value === 'number' && Number.isFinite(value)) return `${start}>${f}<v>${value}</v></c>`
  if (typeof value === 'boolean') return `${start} t="b">${f}<v>${Number(value)}</v></c>`
  if (typeof value === 'object') return `${start} t="e">${f}<v>${escapeXml(value.error)}</v></c>`
  const text = escapeXml(fitCellText(String(value)))
  return f
    ? `${start} t="str">${f}<v>${text}</v></c>`
    : `${start} t="inlineStr"><is><t xml:space="preserve">${text}</t></is></c>`
}
