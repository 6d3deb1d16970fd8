/*
 * Describes a workbook of two sheets as data: a forecast for each category, and the product rows
 * it is calculated from. The formulas refer to cells by position, so the order of inputs and
 * columns is part of the logic. The planned sell-through is also what the database seeding divides
 * last year's fourth-quarter sales by. If 20 units were sold, the stock becomes 20 / 0.65, rounded
 * to 31, and the forecast of 31 * 0.65 rounds back to 20.
 */
import { averaged, currency, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import type { SeedRow } from '@/backend/samples/kit/sqliteFile'
import { CATEGORIES } from './vocabulary'

const listCategories = (products: readonly SeedRow[]): readonly string[] => {
  // A set keeps the order of first appearance, so the forecast lists categories as the products
  // bring them up. Null and empty ones are left out.
  const categories = new Set(products.map(({ Category }) => String(Category ?? '')).filter(Boolean))
  // Without a single category the fixed list steps in, so the table never lacks rows.
  return categories.size > 0 ? [...categories] : CATEGORIES
}

/** Of what is in stock, in a quarter. */
export const PLANNED_SELL_THROUGH = 0.65

/**
 * Pairs of range and criterion for COUNTIFS and SUMIFS: the category equals the key in column A,
 * and the product isn't discontinued.
 */
const ACTIVE_IN_CATEGORY = '{Category}, A{r}, {Discontinued}, 0'
/**
 * G is the margin column and B5 the target margin. The total row uses the same formula on its own
 * blended margin.
 */
const STATUS = '=IF(G{r}>=$B$5, "On Target", "Review")'

/**
 * With the headings in row 1, the inputs sit in B2 to B5: price change, sell-through, discount,
 * target margin. Moving an input row or a table column means changing the formulas too. A stock
 * value of 10,000 gives a net revenue of 10,000 * 0.65 * 1.05 * 0.92 = 6,279.
 */
export const PRODUCT_FORECAST: ModelWorkbook = {
  id: 'sample-ws-product-revenue-forecast',
  name: 'Product Revenue Forecast',
  description:
    'Interactive 2-sheet Q4 revenue & gross profit forecast powered by ZozorUD Products with editable scenario assumptions.',
  model: {
    id: 'sheet-q4-forecast',
    name: 'Q4 Forecast',
    colWidths: [192, 118, 230, 152, 194, 168, 124, 168, 120],
    inputs: {
      headings: ['Scenario Assumptions', 'Input', 'Edit Column B for what-if scenarios'],
      rows: [
        ['Price Change %', 0.05, percent(1), 'Planned Q4 list price adjustment'],
        ['Expected Sell-Through %', PLANNED_SELL_THROUGH, percent(1), 'Share of active inventory sold in Q4'],
        ['Promo Discount %', 0.08, percent(1), 'Average seasonal promotional discount'],
        ['Target Margin %', 0.55, percent(1), 'Minimum category gross margin goal'],
      ],
    },
    summary: {
      headings: ['Q4 Forecast Summary', 'Projected'],
      rows: [
        ['Total Forecast Revenue', '=F{total}', currency()],
        ['Total Forecast Gross Profit', '=H{total}', currency()],
        ['Blended Margin %', '=G{total}', percent(1)],
      ],
    },
    table: {
      keyHeading: 'Category',
      keys: listCategories,
      totalLabel: 'Total / Blended',
      columns: {
        'Active SKUs': { formula: `=COUNTIFS(${ACTIVE_IN_CATEGORY})`, ...summed(INTEGER) },
        'Units in Stock': {
          formula: `=SUMIFS({InStock}, ${ACTIVE_IN_CATEGORY})`,
          ...summed(INTEGER),
        },
        'Stock Retail Value': {
          formula: `=SUMIFS({Inventory Value}, ${ACTIVE_IN_CATEGORY})`,
          ...summed(currency()),
        },
        'Forecast Units': { formula: '=ROUND(C{r}*$B$3, 0)', ...summed(INTEGER) },
        'Forecast Net Revenue': { formula: '=D{r}*$B$3*(1+$B$2)*(1-$B$4)', ...summed(currency()) },
        'Avg Margin %': {
          formula: '=IFERROR(AVERAGEIF({Category}, A{r}, {Margin %}), 0)',
          format: percent(1),
          total: '=IFERROR(H{r}/F{r}, 0)',
        },
        'Forecast Gross Profit': { formula: '=F{r}*G{r}', ...summed(currency()) },
        'Target Status': { formula: STATUS, total: STATUS },
      },
    },
  },
  data: {
    id: 'sheet-products-data',
    name: 'Products Data',
    colWidths: [96, 132, 196, 148, 116, 116, 104, 114, 132, 112, 146],
    tableName: 'Products',
    bindingId: 'sample-binding-products',
    sourceColumns: {
      ProductID: { sqlType: 'INTEGER', format: INTEGER },
      SKU: { sqlType: 'TEXT', total: '=COUNTA({above})&" SKUs"' },
      ProductName: { sqlType: 'TEXT' },
      Category: { sqlType: 'TEXT' },
      UnitPrice: { sqlType: 'REAL', ...averaged(currency()) },
      CostPrice: { sqlType: 'REAL', ...averaged(currency()) },
      InStock: { sqlType: 'INTEGER', ...summed(INTEGER) },
      Discontinued: { sqlType: 'INTEGER', format: INTEGER },
    },
    formulaColumns: {
      'Unit Margin $': { formula: '=E{r}-F{r}', ...averaged(currency()) },
      'Margin %': {
        formula: '=IFERROR((E{r}-F{r})/E{r}, 0)',
        format: percent(1),
        total: '=IFERROR((SUM(E2:E{last})-SUM(F2:F{last}))/SUM(E2:E{last}), 0)',
      },
      'Inventory Value': { formula: '=E{r}*G{r}', ...summed(currency()) },
    },
  },
}
