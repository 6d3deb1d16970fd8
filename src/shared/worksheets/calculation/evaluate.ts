/*
 * Computes what a parsed formula gives over the sheets of a workbook. The evaluator walks the
 * syntax tree recursively: operators reduce their operands to single values, while a function gets
 * its call node and the evaluator itself, and so decides which arguments to evaluate. Errors are
 * ordinary values that pass upwards through operators instead of being thrown. The sheet of the
 * formula is set at the start of an evaluation and read by references that name no sheet, so one
 * evaluator handles one formula at a time.
 */
import { HOLDS } from '@/shared/comparison'
import { normalizeRange } from '@/shared/worksheets/cellRange'
import { CellsDraft } from '@/shared/worksheets/cellRows'
import {
  booleanScalar,
  type CellScalar,
  makeError,
  numberScalar,
  textScalar,
} from '@/shared/worksheets/cellScalar'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'
import {
  autoCloseFormulaParens,
  type FormulaParseResult,
  parseFormula,
} from '@/shared/worksheets/formula/parse'
import type { BinaryNode, FormulaAstNode, ReferenceNode } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet, OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'
import { addNumbers, compareScalars, scalarToNumber } from './coercion'
import { dayOrNumber } from './functions/date'
import { callFunction, type EvalContext, singleValueOf } from './functions/formulaFunction'
import { FORMULA_FUNCTIONS } from './functions/library'
import { MAX_TEXT_LENGTH, TEXT_TOO_LONG } from './functions/text'
import { RangeMemory } from './rangeMemory'
import { type EvalValue, type RangeSource, RangeValue } from './rangeValue'

const NOT_FINITE = makeError('#NUM!', 'Arithmetic resulted in non-finite number')

/**
 * Overflow and impossible results such as (-8)^(1/3), which JavaScript gives as NaN, become an
 * error here. Without this they would reach comparisons and later sums as numbers.
 */
const finite = (scalar: CellScalar): CellScalar =>
  scalar.kind === 'number' && !Number.isFinite(scalar.value) ? NOT_FINITE : scalar

/**
 * Subtraction adds the negated number, so that it shares the cancelling of addNumbers:
 * SUM(10.1,20.2)-30.3 gives exactly 0. Only a negative power of zero is refused here, and 0^0
 * stays 1.
 */
const ARITHMETIC = {
  '+': (a, b) => numberScalar(addNumbers(a, b)),
  '-': (a, b) => numberScalar(addNumbers(a, -b)),
  '*': (a, b) => numberScalar(a * b),
  '/': (a, b) => (b === 0 ? makeError('#DIV/0!', 'Division by zero') : numberScalar(a / b)),
  '^': (a, b) =>
    a === 0 && b < 0 ? makeError('#DIV/0!', 'Zero raised to negative power') : numberScalar(a ** b),
} satisfies Record<string, (a: number, b: number) => CellScalar>

/** The places of the sheets by their names in lower case; of two with one name, the later counts. */
export const sheetIndexesByName = (sheets: readonly OpenSheet[]): ReadonlyMap<string, number> =>
  new Map(sheets.map(({ name }, index) => [name.toLowerCase(), index]))

/** A sheet's cells while results are written into them. */
class WorkingSheet extends CellsDraft implements RangeSource {
  private longestRow: number | undefined

  constructor(
    sheet: OpenSheet,
    readonly index: number,
  ) {
    super(sheet.cells)
  }

  get width(): number {
    // Rows differ in length, so the longest one counts, and a sheet without rows has width 0. The
    // pass over all rows is made at the first request only.
    this.longestRow ??= this.rows.reduce((most, row) => Math.max(most, row.length), 0)
    return this.longestRow
  }
}

/** Evaluates formulas over one state of a workbook. Other formulas count with the results that their cells hold. */
export class Evaluator implements EvalContext {
  readonly memory = new RangeMemory()
  readonly sheets: readonly WorkingSheet[]
  private readonly sheetIndexes: ReadonlyMap<string, number>
  /**
   * No sheet has the place -1, so a reference without a sheet name gives #REF! until evaluate sets
   * this, and also when the caller did not find its sheet.
   */
  private ownSheet = -1

  constructor(
    sheets: readonly OpenSheet[],
    readonly now: () => Date,
  ) {
    // A sheet keeps its place in the list, because sheetIndexes holds these same places.
    this.sheets = sheets.map((sheet, index) => new WorkingSheet(sheet, index))
    this.sheetIndexes = sheetIndexesByName(sheets)
  }

  evaluate({ ast, error }: FormulaParseResult, sheetIndex: number): CellScalar {
    if (!ast) return makeError('#VALUE!', error.message)
    // This has to come before the walk, which reads it at the first reference without a sheet
    // name.
    this.ownSheet = sheetIndex
    return finite(this.evalScalar(ast))
  }

  /**
   * A range may come back whole from here, for functions that take one; evalScalar is for places
   * that need a single value.
   */
  evalNode(node: FormulaAstNode): EvalValue {
    switch (node.kind) {
      case 'literal':
        // A literal can overflow too: 1e400 is read as infinity.
        return finite(node.value)
      case 'error':
        return makeError(node.code, node.detail)
      case 'cellRef':
      case 'rangeRef':
        return this.evalReference(node)
      case 'binary':
        return this.evaluateBinaryNode(node)
      case 'call': {
        // A lookup with get finds no inherited properties, so constructor(1) is an unknown
        // function like any other.
        const run = FORMULA_FUNCTIONS.get(node.name)
        return run
          ? finite(callFunction(run, node, this))
          : makeError('#NAME?', `Unknown function "${node.rawName}"`)
      }
      default: {
        // What remains is a sign or a percent, and even a plus sign converts its operand to a
        // number.
        const number = scalarToNumber(this.evalScalar(node.operand))
        if (typeof number !== 'number') return number
        return numberScalar(
          node.kind === 'postfixPercent' ? number / 100 : node.op === '-' ? -number : number,
        )
      }
    }
  }

  private evalScalar(node: FormulaAstNode): CellScalar {
    return singleValueOf(this.evalNode(node))
  }

  private evalReference(node: ReferenceNode): EvalValue {
    const { sheetName } = node
    // An unknown name leads to place -1 and not to the formula's own sheet, which would quietly
    // give values from the wrong cells.
    const sheet =
      this.sheets[sheetName ? (this.sheetIndexes.get(sheetName.toLowerCase()) ?? -1) : this.ownSheet]
    if (!sheet) return makeError('#REF!', sheetName ? `Unknown sheet "${sheetName}"` : 'Sheet not found')
    // A cell is read at once, but a range only remembers its sheet and corners, so naming a
    // million rows costs nothing by itself.
    return node.kind === 'cellRef'
      ? getCellDisplayScalar(sheet.at(node.row, node.col))
      : new RangeValue(sheet, normalizeRange(node.startRef, node.endRef))
  }

  private evaluateBinaryNode({ op, left, right }: BinaryNode): CellScalar {
    const a = this.evalScalar(left)
    // The left error wins, and the right side is then not evaluated at all.
    if (a.kind === 'error') return a
    const b = this.evalScalar(right)
    if (b.kind === 'error') return b
    switch (op) {
      case '&': {
        const text = formatCellScalar(a) + formatCellScalar(b)
        return text.length > MAX_TEXT_LENGTH ? TEXT_TOO_LONG : textScalar(text)
      }
      case '+':
      case '-':
      case '*':
      case '/':
      case '^': {
        const numberA = scalarToNumber(a)
        if (typeof numberA !== 'number') return numberA
        const numberB = scalarToNumber(b)
        if (typeof numberB !== 'number') return numberB
        const result = finite(ARITHMETIC[op](numberA, numberB))
        // A day moved by a number is a day again, so D5+30 is 2024-02-04. The distance between two
        // days, or a number less a day, is a plain number: D5-D5 is 0 and 1-D5 is -45295.
        const isDay =
          (a.kind === 'date') !== (b.kind === 'date') && (op === '+' || (op === '-' && a.kind === 'date'))
        return result.kind === 'number' ? dayOrNumber(result.value, isDay) : result
      }
      default:
        return booleanScalar(HOLDS[op](compareScalars(a, b)))
    }
  }
}

/** What a formula would give on that sheet. Nothing is stored, and nothing is checked for circles. */
export const evaluateFormulaPreview = (
  workbook: OpenWorkbook,
  sheetId: string,
  rawFormula: string,
): CellScalar =>
  new Evaluator(workbook.sheets, () => new Date()).evaluate(
    parseFormula(autoCloseFormulaParens(rawFormula.trim())),
    workbook.sheets.findIndex(({ id }) => id === sheetId),
  )
