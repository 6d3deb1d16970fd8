import { isFormulaText } from '@/shared/worksheets/cellInput'
import { type CellRange, normalizeRange } from '@/shared/worksheets/cellRange'
import {
  MAX_EXCEL_COL,
  MAX_EXCEL_ROW,
  WORKSHEET_HARD_ROW_CAP,
  WORKSHEET_MAX_COL_COUNT,
} from '@/shared/worksheets/limits'
import { type A1Coord, formatCellRef, formatRangeRef, rangeRefBetween } from '@/shared/worksheets/references'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import { autoCloseFormulaParens, parseFormula } from './parse'
import {
  type CallNode,
  cornersOf,
  type FormulaAstNode,
  type ReferenceNode,
  referencesIn,
  type TextSpan,
  walkAst,
} from './syntaxTree'
import { tokenizeFormula } from './tokenize'

export interface FormulaRefSpan extends CellRange, TextSpan {
  sheetName?: string
  isRange: boolean
}

/** Rows or columns put into, or taken out of, the sheet of that name. */
export type GridEdit = { sheetName: string; count: number } & (
  | {
      kind: 'insert_rows'
      atRow: number
      /** The columns that are left as they are. */
      stayingCols?: ReadonlySet<number>
      /** Which of the ranges that end right above the new rows take them in: all, or those whose end has a "$". */
      expandTouchingRanges?: 'all' | 'absolute'
    }
  | { kind: 'delete_rows'; atRow: number; stayingCols?: ReadonlySet<number> }
  | { kind: 'insert_cols' | 'delete_cols'; atCol: number }
)

export type StructuralEdit = GridEdit | { kind: 'rename_sheet'; oldName: string; newName: string }

interface Replacement extends TextSpan {
  text: string
}

const BROKEN = '#REF!'

/** The spans come in the order of the text and do not overlap. */
const applyReplacements = (text: string, replacements: readonly Replacement[]): string =>
  replacements.reduceRight(
    (rest, { start, end, text }) => rest.slice(0, start) + text + rest.slice(end),
    text,
  )

/** Everything else stays as written, and so do references for which `rewrite` returns nothing. */
const rewriteReferences = (
  formula: string,
  rewrite: (node: ReferenceNode, at: number) => string | undefined,
): string => {
  const ast = isFormulaText(formula) && parseFormula(formula).ast
  if (!ast) return formula
  const replacements = referencesIn(ast).flatMap((node, at) => {
    const text = rewrite(node, at)
    return text === undefined ? [] : { start: node.start, end: node.end, text }
  })
  return applyReplacements(formula, replacements)
}

const writeReference = (node: ReferenceNode, start: A1Coord, end: A1Coord, sheetName = node.sheetName) =>
  node.kind === 'cellRef'
    ? formatCellRef({ ...start, sheetName })
    : formatRangeRef(rangeRefBetween(start, end, sheetName))

/** Works also while parentheses are still open; a span may then reach past the end of the text. */
export const extractFormulaRefSpans = (formula: string): FormulaRefSpan[] => {
  const { ast } = parseFormula(autoCloseFormulaParens(formula))
  if (!ast) return []
  return referencesIn(ast).map((node) => ({
    sheetName: node.sheetName,
    ...normalizeRange(...cornersOf(node)),
    start: node.start,
    end: node.end,
    isRange: node.kind === 'rangeRef',
  }))
}

/** The formula as it reads in a copy that many rows down and columns to the right. */
export const shiftFormulaRefs = (
  formula: string,
  rowDelta: number,
  colDelta: number,
  /** Whether the copy reads the same cells there. */
  isKept: (node: ReferenceNode, at: number) => boolean = () => false,
): string => {
  if (rowDelta === 0 && colDelta === 0) return formula
  // Absolute references may lie beyond the sheet: $A$1:$A$100000 stands for a whole column.
  const move = (index: number, delta: number, limit: number) =>
    delta === 0 || index + delta < limit ? index + delta : -1
  const moved = ({ row, col, absRow, absCol }: A1Coord): A1Coord => ({
    row: move(row, absRow ? 0 : rowDelta, WORKSHEET_HARD_ROW_CAP),
    col: move(col, absCol ? 0 : colDelta, WORKSHEET_MAX_COL_COUNT),
    absRow,
    absCol,
  })
  return rewriteReferences(formula, (node, at) => {
    const [start, end] = cornersOf(node)
    return isKept(node, at) ? undefined : writeReference(node, moved(start), moved(end))
  })
}

/** A1, $A$1, A$1, $A1 in turn, for the reference at the caret. The rest of the formula may be broken. */
export const cycleReferenceAbsolute = (
  formula: string,
  caret: number,
): { formula: string; cursorStart: number; cursorEnd: number } => {
  const token = tokenizeFormula(formula).tokens.find(
    ({ type, start, end }) => type === 'CELL_REF' && start <= caret && caret <= end,
  )
  if (token?.type !== 'CELL_REF') return { formula, cursorStart: caret, cursorEnd: caret }
  const { ref, start, end } = token
  const text = formatCellRef({ ...ref, absRow: ref.absRow === ref.absCol, absCol: !ref.absCol })
  return {
    formula: applyReplacements(formula, [{ start, end, text }]),
    cursorStart: start,
    cursorEnd: start + text.length,
  }
}

/** The lower and the higher row or column of a reference after the edit; nothing when all of it is deleted. */
const shiftAxis = (low: number, high: number, isHighAbsolute: boolean, edit: GridEdit) => {
  const { count } = edit
  const at = 'atRow' in edit ? edit.atRow : edit.atCol
  if (edit.kind === 'delete_rows' || edit.kind === 'delete_cols') {
    const newLow = low < at ? low : Math.max(at, low - count)
    const newHigh = high < at ? high : Math.max(at - 1, high - count)
    return newHigh < newLow ? undefined : { low: newLow, high: newHigh }
  }
  // Beyond this, the text would be no reference any more.
  const last = 'atRow' in edit ? MAX_EXCEL_ROW : MAX_EXCEL_COL
  const pushed = (index: number, isPushed: boolean) => (isPushed ? Math.min(last, index + count) : index)
  const expanding = edit.kind === 'insert_rows' && at === high + 1 && edit.expandTouchingRanges
  const isExpanded = expanding === 'all' || (expanding === 'absolute' && isHighAbsolute)
  return { low: pushed(low, at <= low), high: pushed(high, at <= high || isExpanded) }
}

const readsOnly = (cols: ReadonlySet<number>, { startCol, endCol }: CellRange): boolean => {
  let col = startCol
  while (col <= endCol && cols.has(col)) col++
  return col > endCol
}

const afterGridEdit = (node: ReferenceNode, edit: GridEdit): string | undefined => {
  const axis = 'atRow' in edit ? 'row' : 'col'
  const [start, end] = cornersOf(node)
  if ('atRow' in edit && edit.stayingCols && readsOnly(edit.stayingCols, normalizeRange(start, end)))
    return undefined
  const isReversed = start[axis] > end[axis]
  const [low, high] = isReversed ? [end, start] : [start, end]
  const shifted = shiftAxis(low[axis], high[axis], high.absRow, edit)
  if (!shifted) return BROKEN
  if (shifted.low === low[axis] && (shifted.high === high[axis] || node.kind === 'cellRef')) return undefined
  const newLow = { ...low, [axis]: shifted.low }
  const newHigh = { ...high, [axis]: shifted.high }
  return isReversed ? writeReference(node, newHigh, newLow) : writeReference(node, newLow, newHigh)
}

/** References follow their cells, with or without "$". */
export const rewriteFormulaForStructuralEdit = (
  formula: string,
  ownSheetName: string,
  edit: StructuralEdit,
): string =>
  rewriteReferences(formula, (node) => {
    if (edit.kind !== 'rename_sheet')
      return isSameSheetName(node.sheetName || ownSheetName, edit.sheetName)
        ? afterGridEdit(node, edit)
        : undefined
    return node.sheetName && isSameSheetName(node.sheetName, edit.oldName)
      ? writeReference(node, ...cornersOf(node), edit.newName)
      : undefined
  })

/** To which sheet cells were moved, and how far. */
export interface CellMove {
  sheetName: string
  rowDelta: number
  colDelta: number
  /** The start of the range stays. */
  isEndOnly?: boolean
}

/** What a formula reads: a cell or a range of the sheet of that name. */
export interface ReadCells extends CellRange {
  sheetName: string
  isRange: boolean
  /** "$" marks stand before its rows, so that a copy of the formula reads the same ones. */
  isRowFixed: boolean
  /** They stand before its first row only, as in a running total. */
  isStartFixed: boolean
}

/** References follow cells that were moved, the formula's own sheet being `from` before and `to` now. */
export const followMovedCells = (
  formula: string,
  { from, to }: { from: string; to: string },
  findMove: (read: ReadCells, at: number) => CellMove | undefined,
): string =>
  rewriteReferences(formula, (node, at) => {
    const [start, end] = cornersOf(node)
    const sheetName = node.sheetName || from
    const isRowFixed = start.absRow && end.absRow
    const isRange = node.kind === 'rangeRef'
    const isStartFixed = start.absRow && !end.absRow
    const read = { sheetName, isRange, isRowFixed, isStartFixed, ...normalizeRange(start, end) }
    const move = findMove(read, at)
    if (!move && (node.sheetName || isSameSheetName(from, to))) return undefined
    const { rowDelta = 0, colDelta = 0, sheetName: target = sheetName } = move ?? {}
    const moved = (corner: A1Coord) => ({
      ...corner,
      row: corner.row + rowDelta,
      col: corner.col + colDelta,
    })
    const newStart = move?.isEndOnly ? start : moved(start)
    return writeReference(node, newStart, moved(end), isSameSheetName(target, to) ? '' : target)
  })

/** Here, `Q1!A1` and `''!A1` (for the own sheet) can be typed, which other programs take for no formula at all. */
export const quoteSheetNames = (formula: string): string =>
  formula.includes('!')
    ? rewriteReferences(formula, (node) =>
        node.sheetName === undefined ? undefined : writeReference(node, ...cornersOf(node)),
      )
    : formula

/** Gives calls the names that `rename` has for them; a prefix "_xlfn." goes with the old name. */
export const renameCalls = (
  formula: string,
  ast: FormulaAstNode,
  rename: (call: CallNode) => string | undefined,
): string => {
  const replacements: Replacement[] = []
  walkAst(ast, (node) => {
    if (node.kind !== 'call') return
    const text = rename(node)
    if (text) replacements.push({ start: node.nameStart, end: node.nameEnd, text })
  })
  return applyReplacements(formula, replacements)
}

/** `fromUpper` is in capitals and without "_xlfn.". */
export const replaceFunctionNameInFormula = (formula: string, fromUpper: string, toName: string): string => {
  const { ast } = parseFormula(formula)
  return ast ? renameCalls(formula, ast, ({ name }) => (name === fromUpper ? toName : undefined)) : formula
}
