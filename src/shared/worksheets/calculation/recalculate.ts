import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, EMPTY_ROW } from '@/shared/worksheets/cellRows'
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

/** The cells of one sheet whose values or formulas differ between two states. */
export class ChangedCells {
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

  /** May wrongly return true for a range that lies between two changes of a column. */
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
 * Adds to the changes all formulas that depend on them, and all circular ones, whose circle may be broken
 * now. Returns the other formulas: they read none of these, and keep their order.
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

/** The caller may pause the recalculation at every `yield`. */
type Recalculation = Generator<undefined, OpenWorkbook>

/** Without `changes`, every formula is evaluated. A cell whose result is the same keeps its record. */
function* runRecalc(
  workbook: OpenWorkbook,
  plan: CalculationPlan,
  changes: readonly ChangedCells[] | undefined,
  now: () => Date,
): Recalculation {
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
  for (const formula of plan.order) {
    if (!changes || formula.compiled.isVolatile || isReached(formula, plan, changes))
      store(formula, evaluator.evaluate(formula.compiled.parsed, formula.sheet))
    yield
  }

  return mapSheets(workbook, (sheet, index) => {
    const cells = evaluator.sheets[index]?.rows ?? sheet.cells
    return cells === sheet.cells ? sheet : { ...sheet, cells }
  })
}

/** Gives the workbook with the current result in every formula; the same object when none differs. */
export interface Recalculator {
  (workbook: OpenWorkbook): OpenWorkbook
  inSteps: (workbook: OpenWorkbook) => Recalculation
}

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

  const findFormulas = function* ({ cells }: OpenSheet, sheet: number, changes: ChangedCells | undefined) {
    const formulas: FormulaEntry[] = []
    for (const [row, cellsOfRow] of cells.entries()) {
      cellsOfRow.forEach((cell, col) => {
        if (cell?.formula && (!changes || changes.has(row, col)))
          formulas.push({ sheet, row, col, compiled: compile(cell.formula.raw) })
      })
      yield
    }
    return formulas
  }

  const replan = function* (sheets: readonly OpenSheet[], changes: ChangedCells[] | undefined) {
    const untouched = last && changes ? spreadChanges(last.plan, changes) : []
    const formulas: FormulaEntry[][] = []
    for (const [index, sheet] of sheets.entries())
      formulas.push(yield* findFormulas(sheet, index, changes?.[index]))
    const plan = yield* getCalculationOrder(sheets, formulas)
    const order = untouched.concat(plan.order)
    const isMostlyOutdated = compiledByText.size > 3 * (order.length + plan.circular.length) + 1000
    if (isMostlyOutdated) compiledByText.clear()
    return { ...plan, order }
  }

  const inSteps = function* (workbook: OpenWorkbook): Recalculation {
    const changes = last && changesBetween(last.sheets, workbook.sheets)
    const areFormulasSame = changes?.every(({ touchesFormulas }) => !touchesFormulas)
    const plan = last && areFormulasSame ? last.plan : yield* replan(workbook.sheets, changes)
    const result = yield* runRecalc(workbook, plan, changes, now)
    last = { sheets: result.sheets, plan }
    return result
  }

  const atOnce = (workbook: OpenWorkbook): OpenWorkbook => {
    const steps = inSteps(workbook)
    for (;;) {
      const step = steps.next()
      if (step.done) return step.value
    }
  }
  return Object.assign(atOnce, { inSteps })
}

export const recalculateWorkbook = (workbook: OpenWorkbook, now?: () => Date): OpenWorkbook =>
  createRecalculator(now)(workbook)
