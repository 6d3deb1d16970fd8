/*
 * Builds the insights of the HR pack: KPI cards, charts, an attrition tree, an activity calendar,
 * a scorecard and two dashboards. Data comes from three places: table names, entries of queries,
 * and one cell of the payroll workbook. The single insights are made first, because the scorecard
 * takes them as drill targets and the dashboards lay them out in bands. Those references are the
 * constants themselves, so an insight has to be declared above whatever points to it.
 */
import { band, executiveBands, rootCauseBands } from '@/backend/samples/kit/dashboards'
import { filterOn } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, averageOf, eachOf, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT } from '@/backend/samples/kit/scorecards'
import { HR_SLUG } from '@/backend/samples/packs/slugs'
import type { ScorecardSourceFilter } from '@/shared/insights/scorecard/scorecardMetricSource'
import { queries } from './queries'
import { workbook } from './workbook'

/**
 * Binds the builders to this pack's slug, so the ids passed below can stay short and carry no pack
 * prefix.
 */
const make = insightsOf(HR_SLUG)

/**
 * Takes the filter's id from the caller because two KPI cards use the same condition, and each
 * gives its copy an id of its own.
 */
const activeOnly = (id: string) => [filterOn(id, 'EmploymentStatus', 'eq', 'Active')]

/**
 * Kept as one array because it is used twice: executiveBands lays the cards out on the first
 * dashboard, and the exported list spreads them. The first two cards read the Employees table and
 * must filter out people who left; the cost card reads a query that already keeps exits only.
 */
const kpis = [
  make.kpi('kpi-headcount', {
    name: 'Active Headcount',
    description: 'All currently active full-time employees across the global locations.',
    source: 'Employees',
    filters: activeOnly('hr-flt-active-only'),
    measure: rowCountOf('EmployeeID', 'Active Headcount'),
  }),
  make.kpi('kpi-avg-salary', {
    name: 'Avg Base Compensation',
    description: 'Mean annual base salary of active full-time employees.',
    source: 'Employees',
    filters: activeOnly('hr-flt-salary-active-only'),
    measure: averageOf('BaseSalary', 'Avg Base Salary', asDollars()),
  }),
  make.kpi('kpi-attrition-cost', {
    name: 'Attrition Replacement Cost',
    description: 'Cumulative recruiting and onboarding cost of replacing employees who left.',
    source: queries['attrition-decomp'],
    measure: sumOf('ReplacementCost', 'Replacement Cost', asDollars()),
    trendDateField: 'EventDate',
  }),
]

/**
 * Uses the same query and the same measure as the replacement cost card, so the tree starts from
 * the figure that card shows; a filter added to one of them would break that match. The explain
 * fields are column names of attrition-decomp, and smartSplitField is one of them.
 */
const tree = make.tree('decomp-attrition', {
  name: 'Attrition Cost Root-Cause Explorer',
  description: 'Breaks replacement cost down by department, location, level, exit reason and work mode.',
  source: queries['attrition-decomp'],
  measure: sumOf('ReplacementCost', 'Replacement Cost', asDollars()),
  explainByFields: ['DepartmentName', 'LocationName', 'Level', 'ExitReason', 'WorkMode'],
  smartSplitField: 'ExitReason',
})

/**
 * Reads AttritionEvents directly and without a filter, so hires and promotions count as well as
 * exits. The attrition query would not do here, because it keeps only rows with IsAttrition = 1.
 */
const calendar = make.calendar('calendar-activity', {
  name: 'Daily Hiring & HR Activity',
  description: 'Daily recruiting, promotion, transfer and attrition events from 2024 to 2026.',
  source: 'AttritionEvents',
  dateField: 'EventDate',
  measure: rowCountOf('EventID', 'HR Events'),
})

/**
 * Plots salaries one by one instead of aggregating them, since tenure-comp returns one row per
 * active employee. The status condition sits in that query, so none is set here. Color and tooltip
 * name further columns of the same query, which must go on selecting them.
 */
const payEquity = make.chart('scatter-comp', {
  name: 'Tenure vs. Compensation by Level',
  description: 'Pay equity: years of tenure against base salary, colored by job level.',
  visualType: 'scatter',
  source: queries['tenure-comp'],
  x: 'TenureYears',
  y: [eachOf('BaseSalary', 'Base Salary', asDollars())],
  color: 'Level',
  tooltip: ['FullName', 'DepartmentName'],
})

/**
 * The query has already counted employees per department, so each sum covers a single row and
 * merely carries the count through. Counting rows here would give 1 for every bar. The sort's
 * measureIndex 0 points at the first entry of y.
 */
const departments = make.chart('bar-dept', {
  name: 'Headcount by Department',
  description: 'Active headcount of the functional departments, largest first.',
  visualType: 'horizontal_bar',
  source: queries['dept-headcount'],
  x: 'DepartmentName',
  y: [sumOf('ActiveHeadcount', 'Active Headcount', asNumber())],
  sortBy: { target: 'y', measureIndex: 0, direction: 'desc' },
})

/**
 * Shares tenure-comp with the scatter. Counting rows equals counting people there, because the
 * query joins departments and locations on their primary keys and so never repeats an employee.
 */
const workModes = make.chart('donut-mode', {
  name: 'Workforce by Work Mode',
  description: 'How active employees divide among remote, hybrid and onsite work.',
  visualType: 'donut',
  source: queries['tenure-comp'],
  x: 'WorkMode',
  y: [rowCountOf('EmployeeID', 'Employees')],
})

/**
 * Returns an object with a filters key, meant to be spread next to fromRows or fromOther inside a
 * metric's actual. Spreading it over a source that already has filters would replace them, not add
 * to them.
 */
const where = (column: string, value: string): { filters: ScorecardSourceFilter[] } => ({
  filters: [{ column, operator: 'eq', value }],
})

/**
 * The scorecard query returns one row for the whole workforce, so AVG over it is just that row's
 * value: a share of 27.4 comes out as 27.4. If the query were ever grouped, the result would turn
 * into an unweighted mean of the groups. The percent settings come along in the same object, so a
 * metric spreads this instead of setting actual itself.
 */
const shareOfWorkforce = (field: string) => ({
  actual: fromOther(queries['workforce-scorecard'], field, 'AVG'),
  ...IN_PERCENT,
})

/**
 * Targets take three forms. A plain number such as 520 is a level to reach, atMost is a ceiling,
 * and a band has a centre with limits: an Engineering share of 30 lies inside 24 to 32, while 33
 * lies outside. The attrition ceiling of 12.5 means at most one exited employee in eight. The
 * headcount and pay metrics filter on Active themselves because the Employees table also holds
 * people who left. The payroll metric reads cell F4, so moving the planner's summary rows means
 * changing that address too.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Workforce & Talent Health Scorecard',
  description:
    "Executive people-analytics scorecard: active headcount, attrition, accepted offers, average base pay, the Engineering share's target band and the fully-loaded payroll plan.",
  source: 'Employees',
  periodLabel: 'Global Workforce · FY 2024–2026',
  perspectives: {
    'persp-hr-scale': {
      name: 'Workforce Scale & Mix',
      description: "Active global headcount and the Engineering share's target band",
      weight: 2,
      metrics: {
        'sc-hr-active-headcount': {
          name: 'Active Headcount',
          owner: 'Renee Gallagher',
          note: 'The workforce grows steadily across the San Francisco, New York and Austin hubs.',
          weight: 2,
          actual: { ...fromRows('EmployeeID', 'COUNT'), ...where('EmploymentStatus', 'Active') },
          target: 520,
          format: asNumber(),
          drillTo: departments,
        },
        'sc-hr-eng-share': {
          name: 'Engineering Workforce Share',
          owner: 'Isaac Yoon',
          note: 'The 24% to 32% band keeps engineering capacity in step with sales and customer success.',
          weight: 1.5,
          ...shareOfWorkforce('EngineeringSharePct'),
          target: { value: 28, bandMin: 24, bandMax: 32 },
          drillTo: workModes,
        },
      },
    },
    'persp-hr-retention': {
      name: 'Retention & Recruiting',
      description: 'Containing voluntary attrition, and the pace of accepted offers',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-hr-attrition-rate': {
          name: 'Employee Attrition Rate',
          owner: 'Imani Bishop',
          note: 'Lower is better — compensation gaps and return-to-office friction lead the Engineering and Sales exits.',
          weight: 2,
          ...shareOfWorkforce('AttritionRatePct'),
          target: { atMost: 12.5 },
          drillTo: tree,
        },
        'sc-hr-offers-accepted': {
          name: 'Offers Accepted (Hires)',
          owner: 'Oscar Kaplan',
          note: 'Recruiting peaks in the first quarter and sustains headcount.',
          weight: 1.5,
          actual: {
            ...fromOther('AttritionEvents', 'EventID', 'COUNT', 'EventDate'),
            ...where('EventCategory', 'Offer Accepted'),
          },
          target: 340,
          format: asNumber(),
          drillTo: calendar,
        },
      },
    },
    'persp-hr-comp': {
      name: 'Compensation & Payroll Plan',
      description: "Market-competitive base pay, and discipline on the year's fully-loaded budget",
      weight: 1.5,
      metrics: {
        'sc-hr-avg-comp': {
          name: 'Avg Base Compensation',
          owner: 'Lucia Ramsey',
          note: 'The IC3 and IC4 bands of Engineering and Product are benchmarked against the most expensive metros.',
          weight: 1.5,
          actual: { ...fromRows('BaseSalary', 'AVG'), ...where('EmploymentStatus', 'Active') },
          target: 185_000,
          format: asDollars(),
          drillTo: payEquity,
        },
        'sc-hr-payroll-plan': {
          name: 'FY Fully-Loaded Payroll Plan',
          owner: 'Emmett Vaughn',
          note: "Lower is better — linked live to the planner's cell F4; edit its merit and growth inputs to change it.",
          weight: 1.5,
          actual: fromCell(workbook, 'F4'),
          target: { atMost: 140_000_000 },
          format: asDollars(),
          drillTo: workbook,
        },
      },
    },
  },
})

/**
 * The pack's main board. The last band puts two charts side by side, and their column spans, 5 and
 * 7, add up to 12; widening one means narrowing the other.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'PeopleGrid Workforce & Retention Board',
  description:
    'Flagship people-analytics board: KPI cards, the scorecard, the department ranking, the daily HR activity calendar and the work-mode mix.',
  bands: [
    ...executiveBands(kpis, [scorecard, departments], calendar),
    band(276, { insight: workModes, colSpan: 5 }, { insight: payEquity, colSpan: 7 }),
  ],
})

/**
 * Reuses insights that also stand on the first board, so editing a shared chart or the scorecard
 * changes both dashboards. Here the wider place in the last band goes to the department ranking.
 */
const attritionDashboard = make.dashboard('attrition-dashboard', {
  name: 'PeopleGrid Attrition & Pay Equity Deep-Dive',
  description:
    "Retention board pairing a two-level smart-split decomposition of attrition cost with the pay-equity scatter, the scorecard's health ring and department headcount.",
  bands: [
    ...rootCauseBands(tree, payEquity, scorecard),
    band(276, { insight: departments, colSpan: 7 }, { insight: workModes, colSpan: 5 }),
  ],
})

/**
 * The KPI array is spread to keep this list flat. It holds eleven entries, the number that pack.ts
 * states as insightCount, so adding or removing one means changing that count as well.
 */
export const insights = [
  ...kpis,
  scorecard,
  tree,
  calendar,
  payEquity,
  departments,
  workModes,
  dashboard,
  attritionDashboard,
]
