/*
 * Describes a two-sheet margin model as data: labels, formats and formula templates, with {r},
 * {total} and column names in braces as placeholders. The product sheet supplies rates and
 * volumes, the model sheet groups them by loan type and applies the stress inputs, and the summary
 * picks up the total row. Formulas mix named columns with fixed letters, so the order of columns
 * and input rows matters.
 */
import { averaged, currency, decimal, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { MERIDIAN_SLUG } from '@/backend/samples/packs/slugs'
import { PRINCIPAL_BY_TYPE } from './products'

/**
 * Post-reserve income over loan book, used for both the rows and the total, so the total is a
 * ratio of sums rather than an average of margins. An empty book gives 0 instead of a division
 * error.
 */
const MARGIN = '=IFERROR(G{r}/C{r}, 0)'
/**
 * The hurdle is the fourth input, in B5, and a margin exactly equal to it passes.
 */
const STATUS = '=IF(H{r}>=$B$5, "Above Hurdle", "Watch")'

/**
 * For Mortgage, the two products have spreads of 2.5% and 2.25%, averaging 2.375%. Adding the 0.5%
 * shock and taking off the 0.25% cost shift gives 2.625%, which on a book of 70.5 earns about
 * 1.85. The average loss rate of 0.40%, times 1.25, reserves about 0.35, leaving about 1.50, or
 * 2.125%, above the 1.75% hurdle. Loss rates are divided by 100 because the table stores percent
 * points, while the spread column is already a fraction.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(MERIDIAN_SLUG).worksheet('nim-reserve'),
  name: 'Net Interest Margin & Loss Reserve Model',
  description:
    'Interactive 2-sheet banking stress test modeling rate shocks, deposit beta, and credit loss reserves across Meridian Bank loan products.',
  model: {
    id: 'sheet-nim-model',
    name: 'NIM & Reserve Model',
    colWidths: [210, 118, 240, 146, 175, 158, 162, 138, 126],
    inputs: {
      headings: ['Rate & Credit Stress Inputs', 'Assumption', 'Edit Column B to stress-test NIM & reserves'],
      rows: [
        ['Rate Shock (pct pts)', 0.005, percent(2), '+50 bps parallel asset yield shock'],
        ['Deposit Beta (Cost Shift)', 0.0025, percent(2), '+25 bps funding cost pass-through'],
        ['Loss Reserve Stress Mult.', 1.25, decimal(2), '1.25× recession loss severity factor'],
        ['Target Risk-Adj NIM %', 0.0175, percent(2), 'Minimum acceptable post-reserve margin'],
      ],
    },
    summary: {
      headings: ['Portfolio Stress Summary', 'Projected'],
      rows: [
        ['Total Loan Book ($M)', '=C{total}', currency(1)],
        ['Stressed Net Interest Inc. ($M)', '=E{total}', currency(2)],
        ['Required Loss Reserve ($M)', '=F{total}', currency(2)],
        ['Net Risk-Adjusted Margin %', '=H{total}', percent(2)],
      ],
    },
    table: {
      keyHeading: 'Loan Type',
      keys: Object.keys(PRINCIPAL_BY_TYPE),
      totalLabel: 'Total / Portfolio',
      columns: {
        Products: { formula: '=COUNTIF({LoanType}, A{r})', ...summed(INTEGER) },
        'Target Book ($M)': { formula: '=SUMIF({LoanType}, A{r}, {TargetVolumeM})', ...summed(currency(1)) },
        'Stressed Spread %': {
          formula: '=IFERROR(AVERAGEIF({LoanType}, A{r}, {Gross Spread %}), 0)+$B$2-$B$3',
          format: percent(2),
          total: '=IFERROR(E{r}/C{r}, 0)',
        },
        'Stressed NII ($M)': { formula: '=C{r}*D{r}', ...summed(currency(2)) },
        'Loss Reserve ($M)': {
          formula: '=C{r}*(IFERROR(AVERAGEIF({LoanType}, A{r}, {DefaultLossRatePct}), 0)/100)*$B$4',
          ...summed(currency(2)),
        },
        'Post-Reserve NII ($M)': { formula: '=E{r}-F{r}', ...summed(currency(2)) },
        'Risk-Adj NIM %': { formula: MARGIN, format: percent(2), total: MARGIN },
        'Hurdle Status': { formula: STATUS, total: STATUS },
      },
    },
  },
  data: {
    id: 'sheet-loan-products',
    name: 'Loan Products',
    colWidths: [96, 110, 230, 145, 112, 128, 144, 110, 124, 134, 132, 154, 140],
    tableName: 'LoanProducts',
    sourceColumns: {
      ProductID: { sqlType: 'INTEGER', format: INTEGER },
      ProductCode: { sqlType: 'TEXT', total: '=COUNTA({above})&" Products"' },
      ProductName: { sqlType: 'TEXT' },
      LoanType: { sqlType: 'TEXT' },
      BaseAprPct: { sqlType: 'REAL', ...averaged(decimal(2)) },
      CostOfFundsPct: { sqlType: 'REAL', ...averaged(decimal(2)) },
      DefaultLossRatePct: { sqlType: 'REAL', ...averaged(decimal(2)) },
      TermMonths: { sqlType: 'INTEGER', format: INTEGER },
      MinCreditScore: { sqlType: 'INTEGER', format: INTEGER },
      TargetVolumeM: { sqlType: 'REAL', ...summed(currency(1)) },
    },
    formulaColumns: {
      'Gross Spread %': { formula: '=(E{r}-F{r})/100', ...averaged(percent(2)) },
      'Net Risk-Adj Yield %': { formula: '=(E{r}-F{r}-G{r})/100', ...averaged(percent(2)) },
      'Target NII ($M)': { formula: '=J{r}*K{r}', ...summed(currency(2)) },
    },
  },
}
