import { type CellCoord, type CellRange, normalizeRange } from '@/shared/worksheets/cellRange'
import { type FormulaParseResult, parseFormula } from '@/shared/worksheets/formula/parse'
import { cornersOf, walkAst } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { countWhile } from './countWhile'
import { sheetIndexesByName } from './evaluate'
import { VOLATILE_FUNCTIONS } from './functions/library'

/** Cells that a formula names, whether or not its evaluation gets to them. */
export interface Read {
  /** In lower case; absent for the formula's own sheet. */
  sheetName: string | undefined
  range: CellRange
}

export interface CompiledFormula {
  parsed: FormulaParseResult
  reads: Read[]
  isVolatile: boolean
}

export interface FormulaEntry extends CellCoord {
  sheet: number
  compiled: CompiledFormula
}

/** Valid as long as the sheets keep their names and places, and the formulas their texts and cells. */
export interface CalculationPlan {
  /** Each formula comes after all that it reads. */
  order: FormulaEntry[]
  /** Formulas in a circle of references, or that depend on one. */
  circular: FormulaEntry[]
  /** The place of the sheet that a formula reads; -1 when no sheet has that name. */
  sheetOf: (formula: FormulaEntry, read: Read) => number
}

export const compileFormula = (raw: string): CompiledFormula => {
  const compiled: CompiledFormula = { parsed: parseFormula(raw), reads: [], isVolatile: false }
  if (compiled.parsed.ast)
    walkAst(compiled.parsed.ast, (node) => {
      if (node.kind === 'call') compiled.isVolatile ||= VOLATILE_FUNCTIONS.has(node.name)
      else if (node.kind === 'cellRef' || node.kind === 'rangeRef')
        compiled.reads.push({
          sheetName: node.sheetName?.toLowerCase() || undefined,
          range: normalizeRange(...cornersOf(node)),
        })
    })
  return compiled
}

interface Visit extends FormulaEntry {
  state: 'new' | 'waiting' | 'ordered' | 'circular'
  /** The first of its reads that may still contain an unordered formula. */
  readIndex: number
  /** Once it is ordered: an index further down its column, with only ordered formulas in between. */
  skipTo: number
}

/** The formulas of one column, from the top. */
type Column = Visit[]

/**
 * The first formula in these rows that has no place in the order yet. Runs of ordered ones are jumped over,
 * or a running total would cost as many steps as it has rows, in every row.
 */
const firstUnordered = (column: Column, { startRow, endRow }: CellRange): Visit | undefined => {
  let visit = column[countWhile(column, ({ row }) => row < startRow)]
  while (visit?.state === 'ordered' && visit.row < endRow) {
    const next = column[visit.skipTo]
    if (next?.state === 'ordered') visit.skipTo = next.skipTo
    visit = next
  }
  return visit && visit.row <= endRow && visit.state !== 'ordered' ? visit : undefined
}

const formulaColumns = (formulas: readonly FormulaEntry[]): Column[] => {
  const columns: Column[] = []
  for (const { sheet, row, col, compiled } of formulas) {
    while (columns.length <= col) columns.push([])
    const column = columns[col]
    column?.push({ sheet, row, col, compiled, state: 'new', readIndex: 0, skipTo: column.length + 1 })
  }
  return columns
}

/**
 * Orders formulas by a depth-first walk. It keeps its own stack, for a chain may be 50,000 cells long.
 * The formulas are those of each sheet, in reading order; any that are left out count as done.
 */
export function* getCalculationOrder(
  sheets: readonly OpenSheet[],
  formulas: readonly FormulaEntry[][],
): Generator<undefined, CalculationPlan> {
  const sheetIndexes = sheetIndexesByName(sheets)
  const plan: CalculationPlan = {
    order: [],
    circular: [],
    sheetOf: ({ sheet }, { sheetName }) => (sheetName ? (sheetIndexes.get(sheetName) ?? -1) : sheet),
  }
  const columnsBySheet = formulas.map(formulaColumns)

  const awaitedBy = (visit: Visit): Visit | undefined => {
    const { reads } = visit.compiled
    for (let read = reads[visit.readIndex]; read; read = reads[++visit.readIndex]) {
      const columns = columnsBySheet[plan.sheetOf(visit, read)] ?? []
      for (let col = read.range.startCol; col <= read.range.endCol && col < columns.length; col++) {
        const awaited = firstUnordered(columns[col] ?? [], read.range)
        if (awaited) return awaited
      }
    }
    return undefined
  }

  const stack: Visit[] = []
  const walkFrom = (root: Visit) => {
    for (let visit: Visit | undefined = root; visit; visit = stack.pop()) {
      const awaited = awaitedBy(visit)
      if (awaited?.state === 'new') {
        visit.state = 'waiting'
        stack.push(visit, awaited)
      } else {
        visit.state = awaited ? 'circular' : 'ordered'
        plan[awaited ? 'circular' : 'order'].push(visit)
      }
    }
  }
  for (const visit of columnsBySheet.flat(2)) {
    if (visit.state === 'new') walkFrom(visit)
    yield
  }
  return plan
}
