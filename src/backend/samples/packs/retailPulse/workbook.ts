/*
 * Models a holiday forecast in two linked sheets: a product catalogue taken from the Products
 * table and a table by category that sums it up. The user's four inputs in column B drive the
 * category formulas, whose total row feeds the summary. Formulas address columns by letter, so the
 * order of the inputs and columns is part of the model. The category keys come from the product
 * generator, which keeps them equal to the Category values that the formulas look up.
 */
import { averaged, currency, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { RETAIL_SLUG } from '@/backend/samples/packs/slugs'
import { RETAIL_CATEGORIES } from './products'

/**
 * Compares the margin in column G with the target in B5. The total row uses it too, so the blended
 * margin is judged by the same goal.
 */
const STATUS = '=IF(G{r}>=$B$5, "On Target", "Watch")'

/**
 * The inputs fill B2 to B5 in the order listed. With the given values, a category with 100,000 of
 * stock value in D earns 100,000 * 0.68 * 0.88 * 0.915 = 54,753.60 in F. An average margin of 60%
 * becomes 0.6 * 0.88 = 52.8% in G, which is on target, and H shows 28,909.90. The total margin
 * divides H by F, so large categories weigh more. In the catalogue F, G and H are price, cost and
 * stock; a column put before them would break its formulas.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(RETAIL_SLUG).worksheet('margin-forecast'),
  name: 'Retail Margin & Holiday Forecast',
  description: '2-sheet interactive Q4 holiday margin & markdown model powered by RetailPulse Products.',
  model: {
    id: 'sheet-holiday-forecast',
    name: 'Holiday Forecast',
    colWidths: [196, 112, 240, 152, 184, 162, 132, 168, 116],
    inputs: {
      headings: ['Holiday Margin Assumptions', 'Input', 'Edit Column B for Q4 what-if modeling'],
      rows: [
        ['Holiday Sell-Through %', 0.68, percent(1), 'Share of on-hand inventory sold during Q4 peak'],
        ['Planned Markdown %', 0.12, percent(1), 'Average Black Friday / Cyber Monday promo discount'],
        ['Expected Return Rate %', 0.085, percent(1), 'Estimated post-holiday return leakage rate'],
        ['Target Net Margin %', 0.42, percent(1), 'Minimum acceptable category net margin goal'],
      ],
    },
    summary: {
      headings: ['Holiday Forecast Summary', 'Projected'],
      rows: [
        ['Projected Net Revenue', '=F{total}', currency()],
        ['Projected Gross Profit', '=H{total}', currency()],
        ['Blended Net Margin %', '=G{total}', percent(1)],
      ],
    },
    table: {
      keyHeading: 'Category',
      keys: RETAIL_CATEGORIES.map(({ name }) => name),
      totalLabel: 'Total / Blended',
      columns: {
        'SKU Count': { formula: '=COUNTIF({Category}, A{r})', ...summed(INTEGER) },
        'Units On Hand': { formula: '=SUMIF({Category}, A{r}, {StockOnHand})', ...summed(INTEGER) },
        'Retail Stock Value': {
          formula: '=SUMIF({Category}, A{r}, {Retail Stock Value})',
          ...summed(currency()),
        },
        'Forecast Units': { formula: '=ROUND(C{r}*$B$2, 0)', ...summed(INTEGER) },
        'Net Holiday Revenue': { formula: '=D{r}*$B$2*(1-$B$3)*(1-$B$4)', ...summed(currency()) },
        'Category Margin %': {
          formula: '=IFERROR(AVERAGEIF({Category}, A{r}, {Margin %})*(1-$B$3), 0)',
          format: percent(1),
          total: '=IFERROR(H{r}/F{r}, 0)',
        },
        'Projected Gross Profit': { formula: '=F{r}*G{r}', ...summed(currency()) },
        'Margin Goal': { formula: STATUS, total: STATUS },
      },
    },
  },
  data: {
    id: 'sheet-products-catalog',
    name: 'Products Catalog',
    colWidths: [92, 128, 224, 124, 140, 112, 112, 118, 124, 108, 148],
    tableName: 'Products',
    sourceColumns: {
      ProductID: { sqlType: 'INTEGER', format: INTEGER },
      SKU: { sqlType: 'TEXT', total: '=COUNTA({above})&" SKUs"' },
      ProductName: { sqlType: 'TEXT' },
      Category: { sqlType: 'TEXT' },
      Brand: { sqlType: 'TEXT' },
      UnitPrice: { sqlType: 'REAL', ...averaged(currency()) },
      UnitCost: { sqlType: 'REAL', ...averaged(currency()) },
      StockOnHand: { sqlType: 'INTEGER', ...summed(INTEGER) },
    },
    formulaColumns: {
      'Unit Margin $': { formula: '=F{r}-G{r}', ...averaged(currency()) },
      'Margin %': {
        formula: '=IFERROR((F{r}-G{r})/F{r}, 0)',
        format: percent(1),
        total: '=IFERROR((SUM(F2:F{last})-SUM(G2:G{last}))/SUM(F2:F{last}), 0)',
      },
      'Retail Stock Value': { formula: '=F{r}*H{r}', ...summed(currency()) },
    },
  },
}
