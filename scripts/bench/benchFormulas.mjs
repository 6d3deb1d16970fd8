import { findShortest } from './findShortest.mjs'
import { importSource } from './importSource.mjs'

const ROWS = 10_000

/** @param {number | string} entry */
const cellOf = (entry) =>
  typeof entry === 'number'
    ? { value: { kind: 'number', value: entry } }
    : { formula: { raw: entry, cached: { kind: 'empty' } } }

/** @param {(row: number) => (number | string)[]} entriesOf Rows count from 1, as in formulas. */
const workbookOf = (entriesOf) => ({
  sheets: [{ name: 'Sheet1', cells: Array.from({ length: ROWS }, (_, at) => entriesOf(at + 1).map(cellOf)) }],
})

/** @param {() => unknown} work */
const timed = (work) =>
  findShortest(() => {
    const began = performance.now()
    work()
    return performance.now() - began
  })

/**
 * Milliseconds that the formula engine alone takes over sheets of 10,000 rows.
 * @param {string} folder
 */
export const benchFormulas = async (folder) => {
  const { createRecalculator } = await importSource(
    'src/shared/worksheets/calculation/recalculate.ts',
    folder,
  )
  /** @param {object} workbook */
  const firstCalculation = (workbook) => timed(() => createRecalculator()(workbook))
  /** @param {object} workbook @param {(turn: number) => number | string} entryOf What is typed into A1. */
  const edit = (workbook, entryOf) => {
    const recalculate = createRecalculator()
    let [sheet] = recalculate(workbook).sheets
    let turn = 1
    return timed(() => {
      const cells = sheet.cells.with(0, sheet.cells[0].with(0, cellOf(entryOf(++turn))))
      sheet = recalculate({ sheets: [{ ...sheet, cells }] }).sheets[0]
    })
  }

  const model = workbookOf((row) => [
    row,
    2,
    3,
    4,
    5,
    6,
    7,
    8,
    `=A${row}*B${row}`,
    `=IF(I${row}>100,I${row}-C${row},0)`,
  ])
  const runningTotal = workbookOf((row) => [row, `=SUM($A$1:A${row})`])
  const lookups = workbookOf((row) => [
    row,
    row * 2,
    ROWS + 1 - row,
    `=VLOOKUP(C${row},$A$1:$B$${ROWS},2,FALSE)`,
  ])
  const ranks = workbookOf((row) => [(row * 7919) % ROWS, `=COUNTIF($A$1:$A$${ROWS},">"&A${row})`])
  return {
    first: await firstCalculation(model),
    valueEdit: await edit(model, (turn) => turn),
    formulaEdit: await edit(model, (turn) => `=${turn}+1`),
    runningTotal: await edit(runningTotal, (turn) => turn),
    lookups: await firstCalculation(lookups),
    ranks: await firstCalculation(ranks),
  }
}
