/*
 * Defines a workbook of two sheets: a data sheet filled from the Agents table and a model sheet
 * that sums it by region. The model applies the editable inputs in B2 to B5 to those sums, and its
 * summary reads the total row. Formulas are templates: `{r}` stands for the row, `{total}` for the
 * total row and a name in braces for a column of the data sheet. Other references are fixed
 * letters, so moving a column or an input row means changing the formulas too.
 */
import { averaged, currency, decimal, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { SHIELDPOINT_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The keys become the region rows of the model and must match `Agents.Region` exactly. Agents of a
 * region that is absent here are left out of the table and its totals.
 */
const CATASTROPHE_FACTORS: Record<string, number> = { South: 1.45, West: 0.85, Midwest: 1.1, Northeast: 0.85 }

/**
 * The total row uses this same formula, so the blended ratio comes from the summed dollars and is
 * not an average of the regional ratios. A projected premium of zero gives 0 instead of an error.
 */
const COMBINED_RATIO = '=IFERROR((E{r}+F{r})/D{r}, 0)'
/**
 * The comparison includes the target itself: with 0.95 in B5, a ratio of exactly 0.95 is still
 * "Profitable".
 */
const STATUS = '=IF(G{r}<=$B$5, "Profitable", "Re-Price")'

/**
 * Spread into the columns held in thousands of dollars, so that they share one format and one way
 * of totalling.
 */
const money = summed(currency(1))

/**
 * In the data sheet, G is `CommissionPct` in whole percent, hence the division by 100, and H is
 * `TargetPremiumK`. A premium of 1,000 at 12% gives a commission of 120, a net premium of 880 and
 * a reserve of 140.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(SHIELDPOINT_SLUG).worksheet('loss-reserve'),
  name: 'Loss Ratio & Actuarial Reserve Model',
  description:
    'Interactive 2-sheet actuarial underwriting worksheet combining agency book data with editable rate increase, catastrophe load, and combined ratio targets.',
  model: {
    id: 'sheet-actuarial-model',
    name: 'Actuarial Reserve Model',
    colWidths: [210, 112, 245, 156, 158, 162, 140, 158, 118],
    inputs: {
      headings: [
        'Actuarial Underwriting Inputs',
        'Input',
        'Edit Column B to model combined ratio & reserves',
      ],
      rows: [
        ['Planned Rate Increase %', 0.065, percent(1), 'Renewal premium rate adequacy adjustment'],
        ['Expected Base Loss Ratio %', 0.61, percent(1), 'Non-catastrophe attritional claims ratio'],
        ['Catastrophe Load %', 0.085, percent(1), 'Storm & hail actuarial catastrophe loading'],
        ['Target Combined Ratio %', 0.95, percent(1), 'Underwriting profitability threshold (< 100%)'],
      ],
    },
    summary: {
      headings: ['Actuarial Reserve Summary', 'Projected'],
      rows: [
        ['Projected Earned Prem ($K)', '=D{total}', currency(1)],
        ['Incurred Claims + CAT ($K)', '=E{total}', currency(1)],
        ['Combined Ratio %', '=G{total}', percent(1)],
        ['Underwriting Profit ($K)', '=H{total}', currency(1)],
      ],
    },
    table: {
      keyHeading: 'Region',
      keys: Object.keys(CATASTROPHE_FACTORS),
      totalLabel: 'Total / Blended',
      columns: {
        Agents: { formula: '=COUNTIF({Region}, A{r})', ...summed(INTEGER) },
        'Base Book ($K)': { formula: '=SUMIF({Region}, A{r}, {TargetPremiumK})', ...money },
        'Projected Prem ($K)': { formula: '=C{r}*(1+$B$2)', ...money },
        'Incurred Loss ($K)': {
          // The factor is written into the formula as a number and scales only the catastrophe
          // load. With the default inputs, a South book of 1,000 projects to 1,065 and loses 1,065
          // * (0.61 + 0.085 * 1.45), about 780.9.
          formula: (region) => `=D{r}*($B$3+$B$4*${CATASTROPHE_FACTORS[region]})`,
          ...money,
        },
        'Expense + Comm ($K)': { formula: '=SUMIF({Region}, A{r}, {Commission ($K)})+D{r}*0.11', ...money },
        'Combined Ratio %': { formula: COMBINED_RATIO, format: percent(1), total: COMBINED_RATIO },
        'Underwriting Profit': { formula: '=D{r}-E{r}-F{r}', ...money },
        'Target Status': { formula: STATUS, total: STATUS },
      },
    },
  },
  data: {
    id: 'sheet-agency-book',
    name: 'Agency Book',
    colWidths: [92, 150, 245, 110, 80, 145, 132, 145, 142, 162, 170],
    tableName: 'Agents',
    sourceColumns: {
      AgentID: { sqlType: 'INTEGER', format: INTEGER },
      AgentName: { sqlType: 'TEXT', total: '=COUNTA({above})&" Agents"' },
      AgencyName: { sqlType: 'TEXT' },
      Region: { sqlType: 'TEXT' },
      State: { sqlType: 'TEXT' },
      ChannelTier: { sqlType: 'TEXT' },
      CommissionPct: { sqlType: 'REAL', ...averaged(decimal(1)) },
      TargetPremiumK: { sqlType: 'REAL', ...money },
    },
    formulaColumns: {
      'Commission ($K)': { formula: '=H{r}*(G{r}/100)', ...money },
      'Net Earned Prem ($K)': { formula: '=H{r}-I{r}', ...money },
      'Base IBNR Reserve ($K)': { formula: '=H{r}*0.14', ...money },
    },
  },
}
