import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, EMPTY_ROW, eachCell } from '@/shared/worksheets/cellRows'
import { type CellScalar, isSameScalar, makeError } from '@/shared/worksheets/cellScalar'
import { mapSheets, type OpenSheet, type OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import {
  type CalculationPlan,
  type CompiledFormula,
  compileFormula,
  type FormulaEntry,
  getCalculationOrder,
} from './calculationPlan'
import { Evaluator } from './evaluate'

const CIRCULAR = makeError('#CIRC!', 'Circular reference detected')

/** The cells of one sheet that are not what they were after the last recalculation. */
class ChangedCells {
  /** A formula came, went or has another text. */
  touchesFormulas = false
  private readonly columns: ({ rows: Set<number>; top: number; bottom: number } | undefined)[] = []

  constructor(before: CellRows, after: CellRows) {
    for (let row = before === after ? -1 : Math.max(before.length, after.length) - 1; row >= 0; row--) {
      const was = before[row] ?? EMPTY_ROW
      const is = after[row] ?? EMPTY_ROW
      for (let col = was === is ? -1 : Math.max(was.length, is.length) - 1; col >= 0; col--) {
        if (was[col]?.formula !== is[col]?.formula || was[col]?.value !== is[col]?.value) this.add(row, col)
        this.touchesFormulas ||= was[col]?.formula?.raw !== is[col]?.formula?.raw
      }
    }
  }

  add(row: number, col: number): void {
    this.columns[col] ??= { rows: new Set(), top: row, bottom: row }
    const column = this.columns[col]
    column.rows.add(row)
    column.top = Math.min(column.top, row)
    column.bottom = Math.max(column.bottom, row)
  }

  has(row: number, col: number): boolean {
    const column = this.columns[col]
    return column !== undefined && row >= column.top && row <= column.bottom && column.rows.has(row)
  }

  /** Errs towards yes for a range that lies between two changes of a column. */
  mayReach({ startRow, endRow, startCol, endCol }: CellRange): boolean {
    if (startRow === endRow && startCol === endCol) return this.has(startRow, startCol)
    for (let col = startCol; col <= endCol && col < this.columns.length; col++) {
      const column = this.columns[col]
      if (column && column.top <= endRow && column.bottom >= startRow) return true
    }
    return false
  }
}

/** Nothing when sheets came, went, moved or were renamed: any reference may mean other cells then. */
const changesBetween = (
  before: readonly OpenSheet[],
  after: readonly OpenSheet[],
): ChangedCells[] | undefined => {
  const changes = after.flatMap((sheet, index) => {
    const old = before[index]
    return old?.name === sheet.name ? new ChangedCells(old.cells, sheet.cells) : []
  })
  return changes.length === before.length && changes.length === after.length ? changes : undefined
}

const isReached = (
  formula: FormulaEntry,
  plan: CalculationPlan,
  changes: readonly ChangedCells[],
): boolean => {
  if (changes[formula.sheet]?.has(formula.row, formula.col)) return true
  for (const read of formula.compiled.reads)
    if (changes[plan.sheetOf(formula, read)]?.mayReach(read.range)) return true
  return false
}

/**
 * Adds to the changes all that depends on them, and all circles, which they may have broken. Answers the
 * other formulas: they read none of these, and keep their order.
 */
const spreadChanges = (plan: CalculationPlan, changes: readonly ChangedCells[]): FormulaEntry[] => {
  const add = ({ sheet, row, col }: FormulaEntry) => changes[sheet]?.add(row, col)
  const untouched: FormulaEntry[] = []
  for (const formula of plan.order) {
    if (isReached(formula, plan, changes)) add(formula)
    else untouched.push(formula)
  }
  plan.circular.forEach(add)
  return untouched
}

/** Without `changes`, every formula is evaluated. A cell whose result is the same keeps its record. */
const runRecalc = (
  workbook: OpenWorkbook,
  plan: CalculationPlan,
  changes: readonly ChangedCells[] | undefined,
  now: () => Date,
): OpenWorkbook => {
  const evaluator = new Evaluator(workbook.sheets, now)
  const cellOf = ({ sheet, row, col }: FormulaEntry) => evaluator.sheets[sheet]?.at(row, col)
  const store = (formula: FormulaEntry, cached: CellScalar) => {
    const cell = cellOf(formula)
    if (!cell?.formula || isSameScalar(cell.formula.cached, cached)) return
    const { sheet, row, col } = formula
    evaluator.sheets[sheet]?.set(row, col, { ...cell, formula: { raw: cell.formula.raw, cached } })
    changes?.[sheet]?.add(row, col)
  }
  for (const formula of plan.circular) store(formula, CIRCULAR)
  for (const formula of plan.order)
    if (!changes || formula.compiled.isVolatile || isReached(formula, plan, changes))
      store(formula, evaluator.evaluate(formula.compiled.parsed, formula.sheet))

  return mapSheets(workbook, (sheet, index) => {
    const cells = evaluator.sheets[index]?.rows ?? sheet.cells
    return cells === sheet.cells ? sheet : { ...sheet, cells }
  })
}

/** Gives the workbook with the current result in every formula; the same object when none differs. */
export type Recalculator = (workbook: OpenWorkbook) => OpenWorkbook

/**
 * For the states of one workbook, in any order. It compares each with the last one that it gave, and
 * evaluates only what depends on the difference or on the clock.
 */
export const createRecalculator = (now = () => new Date()): Recalculator => {
  let last: { sheets: readonly OpenSheet[]; plan: CalculationPlan } | undefined
  const compiledByText = new Map<string, CompiledFormula>()

  const compile = (raw: string): CompiledFormula => {
    const known = compiledByText.get(raw)
    if (known) return known
    const compiled = compileFormula(raw)
    compiledByText.set(raw, compiled)
    return compiled
  }

  const replan = (sheets: readonly OpenSheet[], changes: ChangedCells[] | undefined): CalculationPlan => {
    const untouched = last && changes ? spreadChanges(last.plan, changes) : []
    const plan = getCalculationOrder(sheets, ({ cells }, sheet) => {
      const formulas: FormulaEntry[] = []
      eachCell(cells, ({ formula }, row, col) => {
        if (formula && (!changes || changes[sheet]?.has(row, col)))
          formulas.push({ sheet, row, col, compiled: compile(formula.raw) })
      })
      return formulas
    })
    const order = untouched.concat(plan.order)
    const isMostlyOutdated = compiledByText.size > 3 * (order.length + plan.circular.length) + 1000
    if (isMostlyOutdated) compiledByText.clear()
    return { ...plan, order }
  }

  return (workbook) => {
    const changes = last && changesBetween(last.sheets, workbook.sheets)
    const areFormulasSame = changes?.every(({ touchesFormulas }) => !touchesFormulas)
    const plan = last && areFormulasSame ? last.plan : replan(workbook.sheets, changes)
    const result = runRecalc(workbook, plan, changes, now)
    last = { sheets: result.sheets, plan }
    return result
  }
}

export const recalculateWorkbook = (workbook: OpenWorkbook, now?: () => Date): OpenWorkbook =>
  createRecalculator(now)(workbook)
