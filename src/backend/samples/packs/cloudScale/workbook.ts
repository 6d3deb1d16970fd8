/*
 * Describes a two-sheet workbook that projects retention and revenue per plan. The data sheet
 * takes its rows from the Plans table and adds live subscription counts and revenue by SQL. The
 * model sheet looks these up by plan name and applies the four inputs in B2 to B5. Formulas name
 * columns by letter, so moving or inserting a column means changing the letters as well.
 */
import { averaged, currency, INTEGER, percent, summed } from '@/backend/samples/kit/cellFormats'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import type { ModelWorkbook } from '@/backend/samples/kit/modelWorkbook'
import { SAAS_SLUG } from '@/backend/samples/packs/slugs'

/**
 * Both subqueries continue from this text, one counting rows and one adding up revenue.
 * Plans.PlanID belongs to the outer row, which ties the result to one plan. For a plan without
 * active subscriptions the count is 0 but the sum is null.
 */
const RUNNING = "FROM Subscriptions WHERE PlanID = Plans.PlanID AND Status = 'Active'"
/**
 * Starting revenue plus expansion less churn, as a share of the starting revenue: 100,000 + 24,000
 * - 8,500 gives 1.155. IFERROR turns the division by zero of an empty plan into 0. The row is left
 * as {r}, so the same text serves plan rows, the total row and the summary.
 */
const RETENTION = '=IFERROR((D{r}+E{r}-F{r})/D{r}, 0)'
/**
 * Column H is the retention and B5 the benchmark input. A plan exactly on the benchmark counts as
 * healthy.
 */
const HEALTH = '=IF(H{r}>=$B$5, "Healthy", "Watch")'

/**
 * Ending Cohort ARR also adds 35% of the new accounts growth, which NRR leaves out: with the
 * initial inputs, 115,500 * (1 + 0.28 * 0.35) = 126,819. In the catalog, Starter with 20 more
 * seats comes to 199 + 20 * 18 = 559 a month in column J, and the next column multiplies that by
 * 12.
 */
export const workbook: ModelWorkbook = {
  id: itemIdsOf(SAAS_SLUG).worksheet('arr-cohort'),
  name: 'SaaS ARR & NRR Cohort Model',
  description: '2-sheet SaaS cohort retention & expansion forecast bound to CloudScale Plans.',
  model: {
    id: 'sheet-nrr-cohort-model',
    name: 'NRR Cohort Model',
    colWidths: [192, 124, 248, 156, 176, 152, 162, 108, 116],
    inputs: {
      headings: ['SaaS Growth & Retention Inputs', 'Input', 'Edit Column B to stress-test NRR & ARR'],
      rows: [
        ['Annual Gross Churn %', 0.085, percent(1), 'Expected annual logo & contraction churn'],
        ['Annual Seat Expansion %', 0.24, percent(1), 'Upsell & seat expansion across existing cohorts'],
        ['New Accounts Growth %', 0.28, percent(1), 'Target new-logo acquisition growth rate'],
        ['Target NRR Benchmark %', 1.12, percent(1), 'Best-in-class B2B SaaS Net Dollar Retention bar'],
      ],
    },
    summary: {
      headings: ['12-Month Cohort Outlook', 'Projected'],
      rows: [
        ['Starting Cohort ARR', '=D{total}', currency()],
        ['Ending Projected ARR', '=G{total}', currency()],
        ['Implied Net Dollar Retention', RETENTION.replaceAll('{r}', '{total}'), percent(1)],
      ],
    },
    table: {
      keyHeading: 'Plan Tier',
      // These names land in column A, where the SUMIF formulas match them against the PlanName
      // column of the catalog.
      keys: (plans) => plans.map(({ PlanName }) => String(PlanName ?? '')),
      totalLabel: 'Total / Blended',
      columns: {
        'Active Subs': { formula: '=SUMIF({PlanName}, A{r}, {ActiveSubs})', ...summed(INTEGER) },
        'Avg Annual ARR': {
          formula: '=IFERROR(D{r}/B{r}, 0)',
          format: currency(),
          total: '=IFERROR(D{r}/B{r}, 0)',
        },
        'Starting ARR': { formula: '=SUMIF({PlanName}, A{r}, {ActiveARR})', ...summed(currency()) },
        'Expansion ARR': { formula: '=ROUND(D{r}*$B$3, 2)', ...summed(currency()) },
        'Churned ARR': { formula: '=ROUND(D{r}*$B$2, 2)', ...summed(currency()) },
        'Ending Cohort ARR': { formula: '=ROUND((D{r}+E{r}-F{r})*(1+$B$4*0.35), 2)', ...summed(currency()) },
        'NRR %': { formula: RETENTION, format: percent(1), total: RETENTION },
        'Health Check': { formula: HEALTH, total: HEALTH },
      },
    },
  },
  data: {
    id: 'sheet-plans-catalog',
    name: 'Plans Catalog',
    colWidths: [88, 138, 120, 120, 116, 132, 112, 146, 146, 138, 146],
    tableName: 'Plans',
    sourceColumns: {
      PlanID: { sqlType: 'INTEGER', format: INTEGER, total: 'Summary' },
      PlanName: { sqlType: 'TEXT', total: '=COUNTA({above})&" Tiers"' },
      BillingCycle: { sqlType: 'TEXT' },
      BaseMRR: { sqlType: 'REAL', ...averaged(currency()) },
      SeatPrice: { sqlType: 'REAL', ...averaged(currency()) },
      IncludedSeats: { sqlType: 'INTEGER', ...summed(INTEGER) },
      ActiveSubs: { sql: `SELECT COUNT(*) ${RUNNING}`, sqlType: 'INTEGER', ...summed(INTEGER) },
      ActiveARR: { sql: `SELECT SUM(AnnualARR) ${RUNNING}`, sqlType: 'REAL', ...summed(currency()) },
    },
    formulaColumns: {
      'Base Annual ARR': { formula: '=D{r}*12', ...averaged(currency()) },
      '+20 Seat MRR': { formula: '=D{r}+(20*E{r})', ...averaged(currency()) },
      '+20 Seat ARR': { formula: '=J{r}*12', ...averaged(currency()) },
    },
  },
}
