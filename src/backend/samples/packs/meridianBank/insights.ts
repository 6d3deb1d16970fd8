/*
 * Assembles the reporting items of the loan sample: KPI tiles, a decomposition tree, charts, a
 * map, a calendar, a scorecard and two dashboards. Each measure reads the Loans table, one of the
 * saved queries or a workbook cell, and names its columns as plain strings, so renaming a column
 * or an SQL alias means changing it here too. Items refer to one another as objects rather than by
 * id. That fixes the order of declaration: the leaf items come first, then the scorecard that
 * drills into them, then the dashboards that lay them out.
 */
import { band, executiveBands, rootCauseBands } from '@/backend/samples/kit/dashboards'
import { US_STATE_CHOROPLETH, wholeQuarters } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asPercent, averageOf, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { MERIDIAN_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { workbook } from './workbook'

/**
 * Binds the slug once, so that the items below pass only their own short key, such as
 * 'kpi-portfolio'.
 */
const make = insightsOf(MERIDIAN_SLUG)

/**
 * Kept as an array because it is used twice: handed whole to the executive dashboard and spread
 * into the export. The loan count names OriginationDate as its trend date, while the two dollar
 * totals set none.
 */
const kpis = [
  make.kpi('kpi-portfolio', {
    name: 'Total Loan Portfolio',
    description: 'Total funded principal across consumer and commercial loans.',
    source: 'Loans',
    measure: sumOf('PrincipalAmount', 'Total Loan Portfolio', asDollars()),
  }),
  make.kpi('kpi-outstanding', {
    name: 'Outstanding Balance',
    description: 'Principal still outstanding on open facilities.',
    source: 'Loans',
    measure: sumOf('OutstandingBalance', 'Outstanding Balance', asDollars()),
  }),
  make.kpi('kpi-loan-count', {
    name: 'Total Loans Funded',
    description: "All loans originated across the bank's 36 branches.",
    source: 'Loans',
    measure: rowCountOf('LoanID', 'Loans Funded'),
    trendDateField: 'OriginationDate',
  }),
]

/**
 * The source must be the joined query, since Loans alone has no LoanType, CreditTier, State,
 * BranchType or RiskBand column. State here is the state of the branch that made the loan, not the
 * borrower's. The smart-split field is also one of the explain-by fields.
 */
const tree = make.tree('decomp-volume', {
  name: 'Funded Volume & Risk Root-Cause',
  description: 'Traces funded volume across loan type, credit tier, state, branch type and risk band.',
  source: queries['portfolio-decomp'],
  measure: sumOf('PrincipalAmount', 'Funded Volume', asDollars()),
  explainByFields: ['LoanType', 'CreditTier', 'State', 'BranchType', 'RiskBand'],
  smartSplitField: 'CreditTier',
})

/**
 * Reads Loans directly because it needs only a date and an amount from each row, and both are
 * columns of that table.
 */
const calendar = make.calendar('calendar-orig', {
  name: 'Daily Loan Originations',
  description: 'Daily origination volume from 2024 to 2026, with its quarter-end closing surges.',
  source: 'Loans',
  dateField: 'OriginationDate',
  measure: sumOf('PrincipalAmount', 'Originations', asDollars()),
})

/**
 * The query has already grouped loans by state and region, so the sum adds one row for a state
 * that lies in a single region. The tooltip fields are columns of that same query.
 */
const stateMap = make.map('map-state', {
  name: 'Loan Portfolio by US State',
  description: 'Lending concentration across the 29 states with a branch.',
  source: queries['state-portfolio'],
  y: [sumOf('TotalPortfolio', 'Loan Portfolio', asDollars())],
  tooltip: ['LoanCount', 'DefaultRatePct'],
  mapConfig: US_STATE_CHOROPLETH,
})

/**
 * The query returns one row for each pair of quarter and tier, so summing FundedVolume leaves each
 * bar segment's value unchanged. The quarter field is named twice, in the filter and on the x
 * axis, and the two must stay the same.
 */
const tiersByQuarter = make.chart('stacked-tier', {
  name: 'Loans by Credit Tier × Quarter',
  description: 'Quarterly origination volume, stacked by credit tier.',
  visualType: 'stacked_bar',
  source: queries['credit-quarter'],
  filters: wholeQuarters('flt-meridian-whole-quarters', 'OriginationQuarter'),
  x: 'OriginationQuarter',
  color: 'CreditTier',
  y: [sumOf('FundedVolume', 'Funded Volume', asDollars())],
})

/**
 * The query yields one row per LoanType, so the average is simply that row's rate. Averaging rows
 * at a finer grain would give a small product the same say as a large one. The sort refers to the
 * measure by its position, so index 0 must remain the default rate.
 */
const defaultRates = make.chart('bar-default', {
  name: 'Default Rate by Loan Product',
  description: 'Default rate of each product category, highest first.',
  visualType: 'horizontal_bar',
  source: queries['product-defaults'],
  x: 'LoanType',
  y: [averageOf('DefaultRatePct', 'Default Rate %', asPercent())],
  sortBy: { target: 'y', measureIndex: 0, direction: 'desc' },
})

/**
 * Builds the part shared by the three metrics that are read from the monthly KPI query: the
 * averaged field, dated by MonthDate, and the percent settings. The caller spreads the result and
 * adds its own target. The rows are monthly percentages, so an average across months counts months
 * equally: 10% of 10 loans and 0% of 90 loans average to 5%, not 1%.
 */
const monthlyPercent = (field: string) => ({
  actual: fromOther(queries['credit-health-kpis'], field, 'AVG', 'MonthDate'),
  ...IN_PERCENT,
})

/**
 * Targets come in three forms: a plain number, a ceiling (atMost) where lower is better, and a
 * band with a central value, such as 69 within 62 to 76. Units follow the source: the APR target
 * 8.25 is in percent points, like InterestRatePct, whereas the stressed margin target 0.0175 is a
 * fraction, because the worksheet holds 1.75% that way. That margin is read by cell address, so
 * moving the model's summary block would point F5 at something else.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Credit & Portfolio Health Scorecard',
  description:
    'Executive lending scorecard: funded volume, yield, default and delinquency control, the prime-mix target band, and the stressed risk-adjusted margin from the worksheet model.',
  source: 'Loans',
  periodLabel: 'Lending Portfolio · FY 2024–2026',
  perspectives: {
    'persp-meridian-growth': {
      name: 'Portfolio Growth & Yield',
      description: 'Funded origination scale and gross lending yield across 12 products',
      weight: 2,
      metrics: {
        'sc-meridian-funded-portfolio': {
          name: 'Total Funded Portfolio',
          owner: 'Camille Prescott',
          note: 'Mortgage and Commercial Term facilities carry the multi-year book plan.',
          weight: 2,
          actual: fromRows('PrincipalAmount', 'SUM'),
          target: 440_000_000,
          format: asDollars(),
          drillTo: tree,
        },
        'sc-meridian-avg-apr': {
          name: 'Average Interest Rate (APR)',
          owner: 'Julian Mehta',
          note: 'Commercial Term and SBA pricing keeps yield above the funding curve.',
          weight: 1.5,
          actual: fromRows('InterestRatePct', 'AVG', 'OriginationDate'),
          target: 8.25,
          ...measuredIn('%', asPercent(2)),
          drillTo: tiersByQuarter,
        },
      },
    },
    'persp-meridian-risk': {
      name: 'Credit Risk & Delinquency',
      description: 'Default containment and discipline on delinquency of 30 days and more',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-meridian-default-rate': {
          name: 'Portfolio Default Rate',
          owner: 'Nadia Whitaker',
          note: 'Lower is better — unsecured personal and subprime cohorts are the main loss focus.',
          weight: 2,
          ...monthlyPercent('DefaultRatePct'),
          target: { atMost: 4.5 },
          drillTo: defaultRates,
        },
        'sc-meridian-delinquency': {
          name: 'Delinquency Ratio (30+ DPD)',
          owner: 'Hector Lambert',
          note: 'Lower is better — early collections outreach was widened across regional branches.',
          weight: 1.5,
          ...monthlyPercent('DelinquencyRatioPct'),
          target: { atMost: 7.5 },
          drillTo: calendar,
        },
      },
    },
    'persp-meridian-mix': {
      name: 'Credit Mix & Stressed Margin',
      description: 'The prime share within its target band, and the stressed margin after reserves',
      weight: 1.5,
      metrics: {
        'sc-meridian-prime-mix': {
          name: 'Prime & Commercial Credit Mix',
          owner: 'Keiko Dalton',
          note: 'The 62% to 76% band balances credit quality with risk-adjusted spread.',
          weight: 1.5,
          ...monthlyPercent('PrimeCreditMixPct'),
          target: { value: 69, bandMin: 62, bandMax: 76 },
          drillTo: stateMap,
        },
        'sc-meridian-stressed-nim': {
          name: 'Stressed Risk-Adj NIM %',
          owner: 'Simon Okafor',
          note: 'Linked live to cell F5 of the model sheet — edit the rate shock or the reserve multiplier to stress-test it.',
          weight: 1.5,
          actual: fromCell(workbook, 'F5'),
          target: 0.0175,
          format: asPercent(2),
          drillTo: workbook,
        },
      },
    },
  },
})

const dashboard = make.dashboard('dashboard', {
  name: 'Meridian Bank Executive Dashboard',
  description:
    'Flagship lending command center: KPI cards, the scorecard, the state choropleth, the daily origination calendar and the quarterly credit tier mix.',
  bands: executiveBands(kpis, [scorecard, stateMap], calendar, tiersByQuarter),
})

/**
 * The root-cause helper returns several bands, so they are spread and the quarterly tier chart is
 * appended as the last one.
 */
const riskDashboard = make.dashboard('risk-dashboard', {
  name: 'Meridian Bank Risk & Root-Cause Board',
  description:
    'Interactive lending forensics: a two-level smart-split decomposition of funded volume, default rates by product, the credit health ring and the quarterly tier mix.',
  bands: [...rootCauseBands(tree, defaultRates, scorecard), band(276, tiersByQuarter)],
})

/**
 * An item must be listed here to be part of the pack, even if a dashboard already shows it. The
 * three KPIs and eight other items make the 11 that the pack declares as its insightCount.
 */
export const insights = [
  ...kpis,
  scorecard,
  tree,
  calendar,
  stateMap,
  tiersByQuarter,
  defaultRates,
  dashboard,
  riskDashboard,
]
