/*
 * Turns worksheet sheets into the plain sheet descriptions from which a workbook file is written.
 * `toXlsxSheets` first settles the file's sheet names, because a formula may stay a formula only
 * if the sheets it refers to are in the file under the names it uses. Each sheet is then walked
 * cell by cell: a formula is kept, replaced by its cached result or left as text, and other cells
 * become literals. Styles and column widths are gathered in the same walk. The target program
 * decides how functions are named and how very early dates are written.
 */
import type { CellStyle } from '@/backend/exports/workbook/cellStyles'
import type { SheetCell, SheetContent, SheetValue } from '@/backend/exports/workbook/describeSheet'
import { clamp } from '@/shared/clamp'
import { FORMULA_FUNCTIONS } from '@/shared/worksheets/calculation/functions/library'
import type { CellFormat, FillToken } from '@/shared/worksheets/cellFormat'
import { isCoordInRange } from '@/shared/worksheets/cellRange'
import { cellsFromKeyed, eachCell } from '@/shared/worksheets/cellRows'
import { type CellScalar, isErrorCode } from '@/shared/worksheets/cellScalar'
import { clampDecimals, DEFAULT_DECIMALS } from '@/shared/worksheets/formatCellScalar'
import { parseFormula } from '@/shared/worksheets/formula/parse'
import { quoteSheetNames, renameCalls } from '@/shared/worksheets/formula/rewrite'
import {
  type CallNode,
  childrenOf,
  cornersOf,
  type FormulaAstNode,
  referencesIn,
} from '@/shared/worksheets/formula/syntaxTree'
import { MAX_EXCEL_FORMULA_LENGTH, MAX_EXCEL_FORMULA_TEXT_LENGTH } from '@/shared/worksheets/limits'
import { isSameSheetName, sanitizeSheetName } from '@/shared/worksheets/sheetNames'
import type { WorksheetSheet } from '@/shared/worksheets/workbookDocument'
import {
  type CellFormula,
  getCellDisplayScalar,
  getCellDisplayText,
  isPopulated,
  type WorksheetCell,
} from '@/shared/worksheets/worksheetCell'
import type { WorksheetExportTarget } from '@/shared/worksheets/worksheetExport'

/** Excel reads these only behind "_xlfn."; we evaluate the first four. */
const PREFIXED_IN_EXCEL = new Set(['XLOOKUP', 'IFS', 'CONCAT', 'TEXTJOIN', 'MAXIFS', 'MINIFS'])

/**
 * A token that is missing here, such as `none`, gives no colour of its own.
 */
const FILL_TOKEN_TO_ARGB: Partial<Record<FillToken, string>> = {
  subtle: 'FFF3F6FA',
  'accent-soft': 'FFE8F0FA',
  mint: 'FFE6F7EE',
  sky: 'FFE5F3FD',
  amber: 'FFFEF4E2',
  rose: 'FFFDE8EC',
}
const SOURCE_HEADER_FILL_ARGB = 'FFEDF2F7'
const SOURCE_HEADER_BORDER_ARGB = 'FFCBD5E1'

const ISO_DATE_CODE = 'yyyy-mm-dd'
const PIXELS_PER_CHARACTER = 7.5

/**
 * 120 pixels become 16 characters. 30 pixels would be 4 and are raised to 8, while 600 would be 80
 * and are cut to 60.
 */
const pxToExcelColWidth = (pixels: number): number => clamp(Math.round(pixels / PIXELS_PER_CHARACTER), 8, 60)

const getExcelNumFmt = ({ customNumFmt, numberFormat, decimals }: CellFormat): string | undefined => {
  // A custom format wins over the number format and its decimals.
  if (customNumFmt) return customNumFmt
  switch (numberFormat) {
    case 'integer':
    case 'number':
    case 'currency':
    case 'percent': {
      const count = clampDecimals(decimals, DEFAULT_DECIMALS[numberFormat])
      // `digits` brings the last zero of the pattern. Two decimals give `0.00`, so a currency
      // becomes `$#,##0.00` and a percentage `0.00%`; with no decimals a number becomes `#,##0`.
      const digits = count === 0 ? '0' : `0.${'0'.repeat(count)}`
      return numberFormat === 'percent'
        ? `${digits}%`
        : `${numberFormat === 'currency' ? '$' : ''}#,##${digits}`
    }
    case 'date_short':
      return ISO_DATE_CODE
    case 'date_medium':
      return 'mmm d, yyyy'
    case 'text':
      return '@'
    default:
      return undefined
  }
}

/** Nothing for a cell that looks like any other. */
const styleOf = (cell: WorksheetCell, isSourceHeader: boolean): CellStyle | undefined => {
  const { format = {} } = cell
  // The cell's own format comes before the look of a source header, so `bold: false` keeps a
  // header cell plain. A fill of `none` doesn't do the same: it has no colour in the table, and
  // the header's fill takes its place.
  const style: CellStyle = {
    numberFormat:
      getExcelNumFmt(format) ?? (getCellDisplayScalar(cell).kind === 'date' ? ISO_DATE_CODE : undefined),
    bold: format.bold ?? isSourceHeader,
    italic: format.italic,
    align: format.align,
    fill:
      FILL_TOKEN_TO_ARGB[format.fillToken ?? 'none'] ??
      (isSourceHeader ? SOURCE_HEADER_FILL_ARGB : undefined),
    bottomBorder: isSourceHeader ? SOURCE_HEADER_BORDER_ARGB : undefined,
  }
  // `false` counts as nothing here, just like an absent value.
  return Object.values(style).some(Boolean) ? style : undefined
}

/**
 * Dates go out as serial numbers and get their look from the number format. Excel has no error
 * named `#CIRC!`, so that one is written as ordinary text, while other codes become real error
 * values.
 */
const toExcelLiteralValue = (scalar: CellScalar): SheetValue | undefined => {
  switch (scalar.kind) {
    case 'empty':
      return undefined
    case 'date':
      return scalar.serial
    case 'error':
      return scalar.code === '#CIRC!' ? scalar.code : { error: scalar.code }
    default:
      return scalar.value
  }
}

/**
 * Undefined leaves the call as it was written. For Excel, `IFS` becomes `_xlfn.IFS`. For the other
 * target, a raw name that is longer than the plain one is cut back to it.
 */
const nameForTarget = ({ name, rawName }: CallNode, target: WorksheetExportTarget): string | undefined => {
  if (target === 'excel') return PREFIXED_IN_EXCEL.has(name) ? `_xlfn.${name}` : undefined
  return rawName.length > name.length ? name : undefined
}

/** What the target program and the file can do with a formula. */
interface FormulaTarget {
  profile: WorksheetExportTarget
  hasSheet: (name: string) => boolean
}

/** A call with too few or too many arguments makes Excel treat the whole file as damaged. */
const hasSoundArguments = ({ name, args }: CallNode): boolean => {
  // An unknown function passes, as there is nothing to check it against. A known one without a
  // rule of its own needs at least one argument.
  const run = FORMULA_FUNCTIONS.get(name)
  return !run || (run.accepts?.(args.length) ?? args.length > 0)
}

/**
 * Judges this node alone; `worksIn` goes through its children. A reference without a sheet name
 * stays on its own sheet and so can't miss its target.
 */
const isSoundIn = ({ hasSheet }: FormulaTarget, node: FormulaAstNode): boolean => {
  switch (node.kind) {
    case 'error':
      return node.code !== '#CIRC!'
    case 'cellRef':
    case 'rangeRef':
      return !node.sheetName || hasSheet(node.sheetName)
    case 'call':
      return hasSoundArguments(node)
    case 'literal':
      return node.value.kind !== 'string' || node.value.value.length <= MAX_EXCEL_FORMULA_TEXT_LENGTH
    default:
      return true
  }
}

/**
 * One unsound node anywhere in the tree is enough to give up the whole formula.
 */
const worksIn = (target: FormulaTarget, node: FormulaAstNode): boolean =>
  isSoundIn(target, node) && childrenOf(node).every((child) => worksIn(target, child))

/** An unreadable formula stays text, or another program might run it. An unsupported one becomes a result. */
const formulaContent = ({ raw, cached }: CellFormula, target: FormulaTarget): SheetCell => {
  const { ast } = parseFormula(raw)
  if (!ast) return { value: raw }
  const renamed = renameCalls(raw, ast, (call) => nameForTarget(call, target.profile))
  // The file holds formulas without their leading equals sign.
  const formula = quoteSheetNames(renamed).replace(/^\s*=/, '')
  // The length is taken after renaming and quoting, since both can add characters: each `_xlfn.`
  // adds six.
  if (formula.length > MAX_EXCEL_FORMULA_LENGTH || !worksIn(target, ast))
    return { value: toExcelLiteralValue(cached) }
  // A circular result is left out, so that the formula is written without a cached value.
  return {
    formula,
    value: isErrorCode(cached, '#CIRC!') ? undefined : toExcelLiteralValue(cached),
  }
}

/** Whether a formula of these sheets reads from a column. Few workbooks ask, so the formulas are read on demand. */
const findReadColumns = (sheets: readonly WorksheetSheet[]) => {
  const listSpans = () => {
    const spans = new Map<string, { sheetName: string; first: number; last: number }>()
    for (const { name, cells } of sheets)
      for (const { formula } of Object.values(cells)) {
        const ast = formula && parseFormula(formula.raw).ast
        for (const reference of ast ? referencesIn(ast) : []) {
          // A reference that names no sheet means the sheet its formula is on.
          const { sheetName = name } = reference
          const cols = cornersOf(reference).map(({ col }) => col)
          // The key merges references to the same columns of the same sheet, whatever their rows.
          // Corners can come in either order: columns 4 and 2 give a span from 2 to 4.
          spans.set(`${cols}!${sheetName}`, { sheetName, first: Math.min(...cols), last: Math.max(...cols) })
        }
      }
    return [...spans.values()]
  }
  let spans: ReturnType<typeof listSpans> | undefined
  return (sheet: WorksheetSheet, col: number): boolean => {
    // Parsed once, at the first question, and then kept for all sheets of this export.
    spans ??= listSpans()
    return spans.some(
      ({ sheetName, first, last }) => col >= first && col <= last && isSameSheetName(sheetName, sheet.name),
    )
  }
}

const toXlsxSheet = (
  sheet: WorksheetSheet,
  name: string,
  target: FormulaTarget,
  isReadByFormula: (sheet: WorksheetSheet, col: number) => boolean,
) => {
  /** For a date before 1900, Excel shows "####", but only its serial can be used in formulas. */
  const literalOf = (scalar: CellScalar, col: number) =>
    scalar.kind === 'date' && scalar.serial < 1 && target.profile === 'excel' && !isReadByFormula(sheet, col)
      ? scalar.iso
      : toExcelLiteralValue(scalar)

  const { sourceBinding: binding, colWidths } = sheet
  // The source range cut down to its first row, or a falsy value if there is no binding or no
  // header row.
  const header = binding?.hasHeaderRow && { ...binding, endRow: binding.startRow }
  const rows: SheetCell[][] = []
  const fittedWidths: number[] = []
  let formulaCount = 0
  eachCell(cellsFromKeyed(sheet.cells), (cell, row, col) => {
    // The header look is left out of this test, so an empty header cell without a format of its
    // own isn't written.
    if (!isPopulated(cell) && !styleOf(cell, false)) return
    const content = cell.formula
      ? formulaContent(cell.formula, target)
      : { value: literalOf(getCellDisplayScalar(cell), col) }
    // Rows and cells keep their positions and leave gaps. If only index 5 is filled, `rows.length`
    // is 6, and that is what `rowCount` reports.
    rows[row] ??= []
    rows[row][col] = {
      ...content,
      style: styleOf(cell, header ? isCoordInRange({ row, col }, header) : false),
    }
    // Counts only what is still a formula in the file, not those that became text or a result.
    if (content.formula !== undefined) formulaCount++
    // Only columns without a width set by hand are fitted, to their longest text plus 3.
    if (!colWidths[col])
      fittedWidths[col] = Math.max(fittedWidths[col] ?? 0, getCellDisplayText(cell).length + 3)
  })

  // A longest text of 7 characters gives 10, which leaves the column at its default width. One of
  // 20 gives 23, and one of 70 is held at 60.
  const columnWidths = fittedWidths.map((width) => (width > 10 ? Math.min(60, width) : undefined))
  // These come last and replace whatever was fitted. They are in pixels, unlike the fitted widths,
  // which are in characters.
  for (const [col, pixels] of Object.entries(colWidths)) columnWidths[Number(col)] = pxToExcelColWidth(pixels)
  const frozen = { rows: sheet.frozenRows, columns: sheet.frozenCols }
  return {
    content: { name, columnWidths, rows, frozen } satisfies SheetContent,
    rowCount: rows.length,
    formulaCount,
  }
}

/** `chosen` are those of `all` that go into the file. */
export const toXlsxSheets = (
  all: readonly WorksheetSheet[],
  chosen: readonly WorksheetSheet[],
  profile: WorksheetExportTarget,
): { sheets: SheetContent[]; rowCount: number; formulaCount: number } => {
  const names = new Map<WorksheetSheet, string>()
  // Each name is made with the earlier ones at hand, so the order of `chosen` can affect the
  // result.
  for (const sheet of chosen) names.set(sheet, sanitizeSheetName(sheet.name, [...names.values()]))
  const hasSheet = (name: string) => {
    // If several sheets share a name, the last one is meant. It must be in the file with its name
    // unchanged: formulas aren't rewritten to a sanitized name, so a reference to a renamed sheet
    // turns its formula into a result.
    const meant = all.findLast((sheet) => isSameSheetName(sheet.name, name))
    return meant !== undefined && names.get(meant) === meant.name
  }
  // Only the chosen sheets count, since formulas of the others don't go into the file.
  const isReadByFormula = findReadColumns(chosen)
  const converted = [...names].map(([sheet, name]) =>
    toXlsxSheet(sheet, name, { profile, hasSheet }, isReadByFormula),
  )
  return {
    sheets: converted.map(({ content }) => content),
    rowCount: converted.reduce((sum, { rowCount }) => sum + rowCount, 0),
    formulaCount: converted.reduce((sum, { formulaCount }) => sum + formulaCount, 0),
  }
}
