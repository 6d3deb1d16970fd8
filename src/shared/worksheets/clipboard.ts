/*
 * Writes a range of cells as the HTML and TSV of a clipboard and reads pasted TSV back into typed
 * cells. A copy settles its range, cuts it to whole rows within the limits and then writes the
 * same cells twice: HTML gets the displayed text with any formula in an attribute, TSV the formula
 * itself or the exact number. A paste evens out the line ends, splits the text into fields and
 * sorts each into formula or value. Both directions ask `isFormulaText`, so a text that a paste
 * would take for a formula leaves with an apostrophe.
 */
import { clamp } from '@/shared/clamp'
import { localForms } from '@/shared/localForms'
import { writeNumber } from '@/shared/typedValues'
import type { CellFormat } from './cellFormat'
import { isFormulaText, type ParsedCellInput, parseRawInputToScalar } from './cellInput'
import { type CellRange, orderedRange } from './cellRange'
import { cellAt } from './cellRows'
import type { CellScalar } from './cellScalar'
import { formatCellScalar } from './formatCellScalar'
import { WORKSHEET_CLIPBOARD_MAX_CELLS, WORKSHEET_CLIPBOARD_MAX_ROWS } from './limits'
import { getSheetPopulatedBounds, type OpenSheet } from './openWorkbook'
import { getCellDisplayScalar, type WorksheetCell } from './worksheetCell'

/** A range of cells in the two forms that other spreadsheet programs read. */
export interface WorksheetClipboardPayload {
  html: string
  tsv: string
  rowCount: number
  colCount: number
  /** Rows at the end were left out to keep the payload small. */
  truncated: boolean
}

export type ParsedClipboardCell =
  { raw: string; isFormula: true } | ({ raw: string; isFormula: false } & ParsedCellInput)

/**
 * Width and height both come to 0, since -1 - 0 + 1 = 0.
 */
const NO_RANGE: CellRange = { startRow: 0, startCol: 0, endRow: -1, endCol: -1 }

/** An apostrophe keeps a spreadsheet from running a text as a formula (CWE-1236). */
export const guardAgainstFormula = (text: string): string => (/^[=+\-@\t\r]/.test(text) ? `'${text}` : text)

/**
 * The ampersand goes first; otherwise the one in `&lt;` would be escaped again to `&amp;lt;`.
 */
const escapeHtmlText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

const escapeHtmlAttr = (text: string): string => escapeHtmlText(text).replaceAll('"', '&quot;')

/**
 * `a"b` becomes `"a""b"`, which `splitFields` undoes.
 */
const escapeTsvField = (text: string): string =>
  /[\t\r\n"]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text

/** Thousands signs differ even within a language, and only who writes numbers as in English knows dollars. */
const numberText = (scalar: CellScalar, format: CellFormat = {}): string => {
  const { group, decimal } = localForms()
  // A comma for thousands keeps the format whole, so 1234.5 as currency gives $1,234.50. With
  // other signs currency turns into a plain number without grouping, such as 1234,50 in German.
  if (group === ',') return formatCellScalar(scalar, format)
  const numberFormat = format.numberFormat === 'currency' ? 'number' : format.numberFormat
  return formatCellScalar(scalar, { ...format, numberFormat }, { group: '', decimal })
}

const copiedText = (cell: WorksheetCell | undefined): string => {
  const scalar = getCellDisplayScalar(cell)
  // Only texts get an apostrophe; the number -1 keeps its bare minus sign and stays a number.
  if (scalar.kind !== 'string') return numberText(scalar, cell?.format)
  const text = scalar.value
  // A paste finds a formula behind leading blanks too.
  return isFormulaText(text) ? `'${text}` : guardAgainstFormula(text)
}

const tsvField = (cell: WorksheetCell | undefined): string => {
  // A formula goes out without an apostrophe, so that a paste reads it as a formula again.
  if (cell?.formula) return escapeTsvField(cell.formula.raw.trim())
  // A number without a number format skips the display rounding: 0.1 + 0.2 leaves as
  // 0.30000000000000004, not as 0.3.
  if (cell?.value?.kind === 'number' && !cell.format?.numberFormat) return writeNumber(cell.value.value)
  return escapeTsvField(copiedText(cell))
}

const htmlCell = (cell: WorksheetCell | undefined): string => {
  const attribute = cell?.formula ? ` data-sheets-formula="${escapeHtmlAttr(cell.formula.raw.trim())}"` : ''
  return `<td${attribute}>${escapeHtmlText(copiedText(cell))}</td>`
}

/** Without a range: all that the sheet holds. */
export const serializeRangeForClipboard = (
  sheet: OpenSheet,
  range?: CellRange,
): WorksheetClipboardPayload => {
  const { startRow, startCol, endRow, endCol } = range
    ? orderedRange(range)
    : (getSheetPopulatedBounds(sheet) ?? NO_RANGE)
  const colCount = endCol - startCol + 1
  const height = endRow - startRow + 1
  // A range wider than the cell limit gives 0 here and is raised to one row. No columns at all
  // give Infinity, which is brought down to the row limit.
  const rowLimit = clamp(
    Math.floor(WORKSHEET_CLIPBOARD_MAX_CELLS / colCount),
    1,
    WORKSHEET_CLIPBOARD_MAX_ROWS,
  )
  const rows = Array.from({ length: Math.min(height, rowLimit) }, (_, row) =>
    Array.from({ length: colCount }, (_, col) => cellAt(sheet.cells, startRow + row, startCol + col)),
  )
  const htmlRows = rows.map((cells) => `<tr>${cells.map(htmlCell).join('')}</tr>`)
  return {
    html: `<table><tbody>${htmlRows.join('')}</tbody></table>`,
    tsv: rows.map((cells) => cells.map(tsvField).join('\t')).join('\n'),
    rowCount: rows.length,
    colCount,
    truncated: height > rowLimit,
  }
}

/**
 * Expects `\n` as the only line end. A quote opens a quoted stretch only while the field is empty,
 * so `d"e` stays as it is; inside the stretch two quotes stand for one, and tabs and line breaks
 * are text.
 */
const splitFields = (text: string): string[][] => {
  const rows: string[][] = []
  let fields: string[] = []
  let field = ''
  let isQuoted = false
  // Runs one step past the end, where `char` is undefined, so that the last field and row are
  // stored too, even if a quote is still open.
  for (let at = 0; at <= text.length; at++) {
    const char = text[at]
    if (char === undefined || (!isQuoted && (char === '\t' || char === '\n'))) {
      fields.push(field)
      field = ''
      if (char === '\t') continue
      rows.push(fields)
      fields = []
    } else if (char !== '"' || (!isQuoted && field !== '')) field += char
    else if (isQuoted && text[at + 1] === '"') field += text[++at]
    else isQuoted = !isQuoted
  }
  return rows
}

const parseField = (field: string): ParsedClipboardCell => {
  const trimmed = field.trim()
  // A lone `=` remains text. A formula loses the blanks around it, while any other field keeps
  // them in `raw`.
  return isFormulaText(trimmed) && trimmed.length > 1
    ? { raw: trimmed, isFormula: true }
    : { raw: field, isFormula: false, ...parseRawInputToScalar(field) }
}

/** The rows may differ in length. */
export const parseTsvClipboard = (text: string): ParsedClipboardCell[][] => {
  // Dropping one final line break avoids an extra row, and a text that is then empty gives no rows
  // instead of one with an empty field.
  const lines = text.replace(/\r\n?/g, '\n').replace(/\n$/, '')
  return lines ? splitFields(lines).map((fields) => fields.map(parseField)) : []
}
