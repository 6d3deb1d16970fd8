/*
 * Tests the path from a chosen template and a cell address to the finished formula, along with the
 * catalog, the searches and the fill-down count. Most cases run through one helper, which opens a
 * builder on a small shared sheet as the picker does, then lays changes over it.
 */
import { expect, test, vi } from 'vitest'
import { localForms } from '@/shared/localForms'
import { UNIVERSAL_FUNCTION_NAMES } from '@/shared/worksheets/calculation/functions/library'
import { a1ToCoord } from '@/shared/worksheets/references'
import { sheetOf } from '@/shared/worksheets/testing/workbooks'
import { availableFillRows, builtFormula, type FormulaBuilder, openBuilder } from './formulaBuilder'
import { FORMULA_CATALOG, searchCatalog } from './formulaCatalog'
import { MODELING_RECIPES, searchRecipes } from './modelingRecipes'

// With `spy` the real function keeps working, and a single test can still replace what it returns.
vi.mock(import('@/shared/localForms'), { spy: true })

const sheet = sheetOf({
  A1: 'Item',
  B1: 'Unit cost',
  C1: 'Net Revenue',
  B2: 1,
  C2: 2,
  B3: 3,
  C3: 4,
  A4: 'Totals',
})

/**
 * A change to `texts` replaces all the proposed texts, not single fields.
 */
const build = (name: string, address: string, changes: Partial<FormulaBuilder> = {}, on = sheet) => {
  const template = [...FORMULA_CATALOG, ...MODELING_RECIPES].find((other) => other.name === name)!
  return builtFormula({ ...openBuilder(template, on, a1ToCoord(address)!), ...changes })
}

test('the catalog describes every function of the language', () => {
  expect(FORMULA_CATALOG.map(({ name }) => name).sort()).toEqual([...UNIVERSAL_FUNCTION_NAMES].sort())
})

test.each([
  ['ifna', ['IFERROR']],
  ['total revenue by region', ['SUM', 'SUMIF']],
  ['margin', ['Gross Margin %']],
])('a search for "%s" finds %j', (query, names) => {
  expect([...searchCatalog(query), ...searchRecipes(query)].map(({ name }) => name)).toEqual(names)
})

// For SUM in C4, the number above in C3 selects column C from the first filled row. For E2 there
// is no number above and none in row 1, so the column to the left is proposed over all filled
// rows.
test.each<[string, string, string, Partial<FormulaBuilder>?]>([
  ['SUM', 'C4', '=SUM(C1:C3)'],
  ['SUM', 'E2', '=SUM(D1:D4)'],
  ['ROUND', 'D2', '=ROUND(C2)'],
  ['IF', 'A3', '=IF(A3)'],
  ['IF', 'A3', '=IF(A1, , C1)', { texts: [' A1', ' ', 'C1'] }],
  ['IF', 'A3', '=IF(A1>=1000, 1500, 2.75)', { texts: ['A1>=1000', '1,500', '2.75'] }],
  ['IF', 'A3', '=IF(A1, 0.125, DATE(2024, 4, 3))', { texts: ['A1', '12.5 %', '4/3/2024'] }],
  ['TODAY', 'A3', '=TODAY()'],
  ['% Change', 'D2', '=IFERROR((B2-C2)/C2, 0)'],
  ['Gross Margin %', 'F3', '=IFERROR((C3-B3)/C3, 0)'],
  ['Running Total', 'D2', '=SUM($C$2:C2)'],
  ['Running Total', 'D2', '=SUM($F$3:F$3)', { texts: ['F$3', ''] }],
  ['Running Total', 'D2', '=SUM(Data!F3:F9)', { texts: ['Data!F3', 'F9'] }],
  ['Variance vs Target', 'D2', '=IFERROR((E2-G2)/G2, 0)', { texts: ['', ''], asPercent: true }],
])('%s for %s builds %s', (name, address, formula, changes) => {
  expect(build(name, address, changes)).toBe(formula)
})

test('where C$2 can be money, it is still a cell', () => {
  // Fetched before the mock is set, so these are the real German forms. The reset afterwards keeps
  // them out of later tests.
  const german = localForms('de')
  vi.mocked(localForms).mockReturnValue(german)
  expect(build('SUM', 'D9', { texts: ['C$2', '1.234,5'] })).toBe('=SUM(C$2, 1234.5)')
  vi.mocked(localForms).mockReset()
})

test('a running total adds up one column also where none is called revenue', () => {
  // No header holds "revenue", so the last number in the cell's own row decides. That is B2, as C2
  // is text.
  const orders = sheetOf({ A1: 'price', B1: 'paid', C1: 'region', A2: 5, B2: 3, C2: 'North' })
  expect(build('Running Total', 'D2', {}, orders)).toBe('=SUM($B$2:B2)')
})

test('empty fields build a recipe’s example, and an empty sheet has a range to propose', () => {
  for (const { buildFormula, exampleFormula } of MODELING_RECIPES)
    expect(buildFormula([], false)).toBe(exampleFormula)
  expect(build('SUM', 'C4', {}, sheetOf({}))).toBe('=SUM(A2:A10)')
})

test('filling down stops above the totals row', () => {
  // Rows count from 0, so row 3 is the one with "Totals". From row 1 there are 3 − 1 = 2 rows
  // below. With row 3 marked as totals, the data ends at row 2 and one is left. On or below the
  // end the count stops at 0.
  const rowsBelow = (row: number, totalsRowIndex?: number) =>
    availableFillRows({ ...sheet, totalsRowIndex }, { row, col: 3 })
  expect([rowsBelow(1), rowsBelow(1, 3), rowsBelow(3, 3), rowsBelow(9)]).toEqual([2, 1, 0, 0])
})
