/*
 * Defines a two-sheet valuation model whose formulas point at each other by position. The data
 * sheet works out rent, NOI and value for each property from the four inputs on the model sheet,
 * and the model sheet sums these by property type and in total. The scorecard then reads the NOI
 * from the summary. Moving an input row, reordering columns or renaming the first sheet therefore
 * breaks formulas that nothing checks.
 */
import { averaged, currency, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { PROP_SLUG } from '@/backend/samples/packs/slugs'
import { PROP_TYPES } from './properties'

/**
 * Divides projected NOI in column E by cost basis in column D, and gives 0 when the cost is 0. The
 * total row uses the same ratio, since adding up the percentages of the types would be
 * meaningless.
 */
const YIELD = '=IFERROR(E{r}/D{r}, 0)'

/**
 * Shared by the amount columns that may be added up. AvgMarketRent is averaged instead, as a sum
 * of rents per unit says nothing.
 */
const money = summed(currency())
const count = summed(INTEGER)

/**
 * Inputs B2 to B5 are the cap rate, escalation, expense ratio and vacancy. Property 1, with 18
 * units at 2,335, has 504,360 a year; times 1.035 and 0.94 that is about 490,692 of gross rent,
 * times 0.66 about 323,857 of NOI, and divided by 0.0575 a value of about 5.63 million.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(PROP_SLUG).worksheet('noi-cap-rate'),
  name: 'Portfolio NOI & Cap Rate Valuation',
  description:
    'Interactive 2-sheet real estate valuation workbook bound to Crestline Properties with editable cap rate, rent escalation, and OpEx assumptions.',
  model: {
    id: 'sheet-cap-rate-valuation',
    name: 'Cap Rate Valuation',
    colWidths: [198, 112, 240, 156, 156, 164, 156, 120],
    inputs: {
      headings: ['NOI & Cap Rate Assumptions', 'Input', 'Edit Column B for valuation sensitivity'],
      rows: [
        ['Market Exit Cap Rate %', 0.0575, percent(2), 'Blended market capitalization rate'],
        ['Annual Rent Escalation %', 0.035, percent(1), 'Projected renewal & mark-to-market lift'],
        ['Operating Expense Ratio %', 0.34, percent(1), 'Maintenance, property tax & insurance load'],
        ['Vacancy Reserve %', 0.06, percent(1), 'Structural vacancy & turnover allowance'],
      ],
    },
    summary: {
      headings: ['Portfolio Valuation Summary', 'Modeled'],
      rows: [
        ['Projected Annual NOI', '=E{total}', currency()],
        ['Implied Asset Value', '=F{total}', currency()],
        ['Unrealized Equity Gain', '=G{total}', currency()],
      ],
    },
    table: {
      keyHeading: 'Property Type',
      keys: PROP_TYPES.map(({ name }) => name),
      totalLabel: 'Portfolio Total',
      columns: {
        Properties: { formula: '=COUNTIF({PropertyType}, A{r})', ...count },
        'Total Units': { formula: '=SUMIF({PropertyType}, A{r}, {TotalUnits})', ...count },
        'Cost Basis': { formula: '=SUMIF({PropertyType}, A{r}, {PurchasePrice})', ...money },
        'Projected NOI': { formula: '=SUMIF({PropertyType}, A{r}, {Projected Annual NOI})', ...money },
        'Implied Value': { formula: '=SUMIF({PropertyType}, A{r}, {Implied Valuation})', ...money },
        'Value Creation': { formula: '=F{r}-D{r}', ...money },
        'Yield on Cost': { formula: YIELD, format: percent(2), total: YIELD },
      },
    },
  },
  data: {
    id: 'sheet-properties-data',
    name: 'Properties Data',
    colWidths: [88, 108, 235, 132, 156, 102, 132, 146, 166, 162, 164],
    tableName: 'Properties',
    sourceColumns: {
      PropertyID: { sqlType: 'INTEGER', format: INTEGER },
      PropertyCode: { sqlType: 'TEXT', total: '=COUNTA({above})&" Assets"' },
      PropertyName: { sqlType: 'TEXT' },
      PropertyType: { sqlType: 'TEXT' },
      Metro: { sqlType: 'TEXT' },
      TotalUnits: { sqlType: 'INTEGER', ...count },
      AvgMarketRent: { sqlType: 'REAL', ...averaged(currency()) },
      PurchasePrice: { sqlType: 'REAL', ...money },
    },
    formulaColumns: {
      'Est Annual Gross Rent': {
        formula: "=F{r}*G{r}*12*(1+'Cap Rate Valuation'!$B$3)*(1-'Cap Rate Valuation'!$B$5)",
        ...money,
      },
      'Projected Annual NOI': { formula: "=I{r}*(1-'Cap Rate Valuation'!$B$4)", ...money },
      'Implied Valuation': { formula: "=IFERROR(J{r}/'Cap Rate Valuation'!$B$2, 0)", ...money },
    },
  },
}
