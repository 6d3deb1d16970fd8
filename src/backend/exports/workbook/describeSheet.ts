import type { CellValue } from '@/shared/data/cellValue'
import { plainCellText } from '@/shared/grid/rows/cellText'
import { escapeXml } from './escapeXml'
import { MAIN, XML } from './xmlNames'

export interface SheetContent {
  name: string
  /** In characters. */
  columnWidths: readonly number[]
  rows: Iterable<readonly (CellValue | undefined)[]>
  /** The first row is bold. */
  hasBoldHeader?: boolean
  /** The first row stays in view. */
  isHeaderFrozen?: boolean
}

/** The sheet's part of the workbook, row by row. */
export function* describeSheet(sheet: SheetContent): Generator<string> {
  const { columnWidths, rows, hasBoldHeader, isHeaderFrozen } = sheet
  yield `${XML}<worksheet xmlns="${MAIN}">`
  const pane = isHeaderFrozen ? FROZEN_HEADER : ''
  yield `<sheetViews><sheetView workbookViewId="0">${pane}</sheetView></sheetViews>`
  if (columnWidths.length) yield `<cols>${columnWidths.map(describeColumn).join('')}</cols>`
  yield '<sheetData>'
  const letters = columnWidths.map((_, index) => columnLetters(index))
  let number = 0
  for (const cells of rows) {
    number += 1
    const style = hasBoldHeader && number === 1 ? ' s="1"' : ''
    yield `<row r="${number}"${style && `${style} customFormat="1"`}>`
    for (const [index, cell] of cells.entries()) {
      if (cell !== null && cell !== undefined)
        yield describeCell(cell, `r="${letters[index]}${number}"${style}`)
    }
    yield '</row>'
  }
  yield '</sheetData></worksheet>'
}

const FROZEN_HEADER = '<pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/>'

const describeColumn = (width: number, index: number): string =>
  `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>`

const describeCell = (cell: NonNullable<CellValue>, place: string): string => {
  if (typeof cell === 'number' && Number.isFinite(cell)) return `<c ${place}><v>${cell}</v></c>`
  if (typeof cell === 'boolean') return `<c ${place} t="b"><v>${Number(cell)}</v></c>`
  const text = escapeXml(plainCellText(cell))
  return `<c ${place} t="inlineStr"><is><t xml:space="preserve">${text}</t></is></c>`
}

/** A to Z, then AA. */
const columnLetters = (index: number): string =>
  (index < 26 ? '' : columnLetters(Math.floor(index / 26) - 1)) + String.fromCharCode(65 + (index % 26))
