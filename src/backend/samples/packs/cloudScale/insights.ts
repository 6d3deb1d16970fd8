/*
 * Defines the KPIs, charts, scorecard and dashboards shown for the SaaS tables. Some read a table
 * directly and must filter by status themselves, while others read a saved query whose SQL has
 * done so already. The scorecard links its metrics to the charts and the workbook for drilling
 * down, and the dashboards arrange the finished items in bands. Items refer to one another as
 * constants, so an item has to be declared above those that use it.
 */
import { band, executiveBands, rootCauseBands } from '@/backend/samples/kit/dashboards'
import { filterOn, wholeQuarters } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, asPercent, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { SAAS_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { workbook } from './workbook'

const make = insightsOf(SAAS_SLUG)

/**
 * The measure adds up AnnualARR without looking at the status. It is active revenue just because
 * the items using it read the arr-breakdown query, which keeps active subscriptions; over the
 * Subscriptions table it would count churned ones too.
 */
const activeArr = sumOf('AnnualARR', 'Active ARR', asDollars())

/**
 * The name becomes part of the filter's id, so callers pass a different one for each item, even
 * where the status is the same.
 */
const onlyStatus = (status: string, name: string) => [
  filterOn(`flt-saas-subscriptions-${name}`, 'Status', 'eq', status),
]

/**
 * The first KPI needs no filter because its query holds active subscriptions alone. The other two
 * read whole tables and narrow them to paid invoices and active subscriptions.
 */
const kpis = [
  make.kpi('kpi-arr', {
    name: 'Active ARR',
    description: 'Total active Annual Recurring Revenue across all live customer subscriptions.',
    source: queries['arr-breakdown'],
    measure: activeArr,
  }),
  make.kpi('kpi-mrr', {
    name: 'Billed Revenue',
    description:
      'Cumulative paid subscription invoice revenue across renewals, new business, and seat expansions.',
    source: 'Invoices',
    filters: onlyStatus('Paid', 'kpi-paid-invoices'),
    measure: sumOf('Amount', 'Billed Revenue', asDollars()),
    trendDateField: 'InvoiceDate',
  }),
  make.kpi('kpi-subs', {
    name: 'Active Subscriptions',
    description: 'Active paying SaaS subscriptions across Starter, Growth, Scale, and Enterprise tiers.',
    source: 'Subscriptions',
    filters: onlyStatus('Active', 'kpi-active-subs'),
    measure: rowCountOf('SubscriptionID', 'Active Subs'),
  }),
]

/**
 * The fields to explain by are column names of the arr-breakdown query, so renaming an alias there
 * means renaming it here.
 */
const tree = make.tree('decomp-arr', {
  name: 'ARR Breakdown Root-Cause',
  description:
    '2-level Smart-Split Decomposition Tree exploring Active ARR across Plan, Segment, Region, AcquisitionChannel, and Industry.',
  source: queries['arr-breakdown'],
  measure: activeArr,
  explainByFields: ['Plan', 'Segment', 'Region', 'AcquisitionChannel', 'Industry'],
  smartSplitField: 'Segment',
  // The largest plans have customers of a single segment.
  choosesSplit: true,
})

/**
 * This reads the Invoices table rather than a query, so open and void invoices have to be filtered
 * out here. It needs single days, which the monthly and quarterly queries no longer have.
 */
const calendar = make.calendar('calendar-invoices', {
  name: 'Daily New Subscriptions & Invoices',
  description: 'Daily paid invoice billing intensity highlighting quarter-end closes and expansion waves.',
  source: 'Invoices',
  filters: onlyStatus('Paid', 'paid-invoices'),
  dateField: 'InvoiceDate',
  measure: sumOf('Amount', 'Billed Revenue', asDollars()),
})

/**
 * The query returns one row a month, already limited to paid invoices, so the sum passes that
 * month's total through unchanged.
 */
const trend = make.chart('line-mrr', {
  name: 'Monthly Billed Revenue',
  description: 'Paid subscription invoices by month from 2024 to 2026.',
  visualType: 'line',
  source: queries['mrr-trend'],
  x: 'Month',
  y: [sumOf('MonthlyMRR', 'Monthly Billed Revenue', asDollars())],
})

/**
 * The rows arrive grouped by quarter and plan, which gives one bar segment per row. The filter
 * works on the Quarter alias of the query.
 */
const plansByQuarter = make.chart('stacked-quarter', {
  name: 'Revenue by Plan × Quarter',
  description: 'Quarterly billed SaaS revenue stacked by subscription Plan tier.',
  visualType: 'stacked_bar',
  source: queries['plan-quarter'],
  filters: wholeQuarters('flt-saas-whole-quarters', 'Quarter'),
  x: 'Quarter',
  color: 'Plan',
  y: [sumOf('Revenue', 'Quarterly Revenue', asDollars())],
})

const tierShares = make.chart('donut-tier', {
  name: 'ARR Share by Tier',
  description: 'Active ARR distribution across Starter, Growth, Scale, Enterprise, and Enterprise+ plans.',
  visualType: 'donut',
  source: queries['arr-breakdown'],
  x: 'Plan',
  y: [activeArr],
})

/**
 * The query has one row per quarter, so the average within a quarter is that quarter's own figure.
 * Across several quarters it is a plain mean that ignores their size: 10% of a small quarter and
 * 20% of a large one give 15%.
 */
const quarterlyPercent = (field: string) => ({
  actual: fromOther(queries['scorecard-kpis'], field, 'AVG', 'QuarterDate'),
  trendBy: 'quarter' as const,
  ...IN_PERCENT,
})

/**
 * The scorecard as a whole reads Subscriptions, so ticket figures have to name their own table and
 * date column.
 */
const ofTickets = (field: string) => fromOther('SupportTickets', field, 'AVG', 'CreatedDate')

/**
 * Metrics get their actual value in three ways: from rows of the scorecard's own source, from
 * another table or query, or from a workbook cell. Active ARR filters by status itself because
 * Subscriptions also holds churned and trial rows. Cell F4 is the third row under the heading of
 * the workbook's summary, the implied retention, so adding a row above it there would point this
 * metric at another figure. With the workbook's initial inputs it is 1 + 0.24 - 0.085 = 1.155,
 * against a target of 1.12.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'SaaS Growth & Retention Scorecard',
  description:
    'Executive Balanced Scorecard uniting Active ARR, NRR Cohort Worksheet, Logo Churn, Enterprise Mix Band, Support SLA Resolution, and CSAT with 1-click drilldowns.',
  source: 'Subscriptions',
  periodLabel: 'Global SaaS · FY 2024–2026',
  perspectives: {
    'persp-saas-arr': {
      name: 'ARR & Net Retention',
      description: 'Active recurring revenue scale and modeled net dollar retention',
      weight: 2,
      metrics: {
        'sc-saas-active-arr': {
          name: 'Active ARR',
          owner: 'Elena Vance',
          note: 'Enterprise+ seat expansions and annual Scale upgrades exceed plan.',
          weight: 2,
          actual: {
            ...fromRows('AnnualARR', 'SUM'),
            filters: [{ column: 'Status', operator: 'eq', value: 'Active' }],
          },
          target: 15_200_000,
          format: asDollars(),
          drillTo: tree,
        },
        'sc-saas-nrr': {
          name: 'Net Revenue Retention (NRR)',
          owner: 'Marcus Chen',
          note: 'Linked live to NRR Cohort Model cell F4 — adjust churn & seat expansion inputs.',
          weight: 2,
          actual: fromCell(workbook, 'F4'),
          target: 1.12,
          format: asPercent(),
          drillTo: workbook,
        },
      },
    },
    'persp-saas-mix': {
      name: 'Churn & Segment Mix',
      description: 'Logo retention discipline and Enterprise vs. PLG portfolio balance',
      weight: 1.5,
      accentSlot: 2,
      metrics: {
        'sc-saas-logo-churn': {
          name: 'Logo Churn Rate',
          owner: 'Hannah Brooks',
          note: 'Lower is better — SMB pricing sensitivity lifted churn above 11.5% goal.',
          weight: 1.5,
          ...quarterlyPercent('LogoChurnPct'),
          target: { atMost: 11.5 },
          drillTo: tree,
        },
        'sc-saas-enterprise-mix': {
          name: 'Enterprise ARR Mix (Target Band)',
          owner: 'Kenji Takahashi',
          note: 'Target band 55%–70% balances Enterprise ACV stability with Mid-Market velocity.',
          ...quarterlyPercent('EnterpriseArrMixPct'),
          target: { value: 62.5, bandMin: 55, bandMax: 70 },
          drillTo: tierShares,
        },
      },
    },
    'persp-saas-support': {
      name: 'Support SLA & Experience',
      description: 'Ticket resolution speed and customer satisfaction health',
      weight: 1.5,
      accentSlot: 3,
      metrics: {
        'sc-saas-support-resolution': {
          name: 'Avg Support Resolution Time',
          owner: 'Priya Patel',
          note: 'Lower is better — API rate-limit & Performance tickets pushing SLA near 20h.',
          weight: 1.5,
          actual: ofTickets('ResolutionHours'),
          target: { atMost: 18 },
          ...measuredIn('hrs', asNumber(1)),
          drillTo: calendar,
        },
        'sc-saas-support-csat': {
          name: 'Support CSAT Score',
          owner: 'Sofia Lindqvist',
          note: 'High satisfaction across P2–P4 onboarding and SSO technical requests.',
          actual: ofTickets('CSATScore'),
          target: 4.3,
          ...measuredIn('/ 5', asNumber(2)),
          drillTo: trend,
        },
      },
    },
  },
})

/**
 * The calendar and the trend shown here are also where scorecard metrics drill to, so those two
 * targets sit on the same board as the scorecard.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'CloudScale SaaS Executive Dashboard',
  description:
    'Animated SaaS command center pairing ARR and revenue KPIs, 6-metric Retention Scorecard, Tier Mix Donut, 52-week Billing Calendar, and the monthly billed revenue.',
  bands: executiveBands(kpis, [scorecard, tierShares], calendar, trend),
})

/**
 * This reuses the scorecard and trend objects of the first dashboard, so a change to either shows
 * on both boards.
 */
const deepDive = make.dashboard('deepdive-dashboard', {
  name: 'CloudScale ARR Root-Cause & Plan Mix',
  description:
    'Analytical SaaS board featuring full-width 2-level Smart-Split ARR Decomp Tree, Quarterly Plan Revenue Stack, Hero Retention Scorecard, and the monthly billed revenue.',
  bands: [...rootCauseBands(tree, plansByQuarter, scorecard), band(276, trend)],
})

/**
 * An item has to be listed here to be part of the pack, even when a dashboard already holds it.
 * Three KPIs and eight other items make the 11 that the pack states as insightCount.
 */
export const insights = [
  ...kpis,
  tree,
  calendar,
  trend,
  plansByQuarter,
  tierShares,
  scorecard,
  dashboard,
  deepDive,
]
