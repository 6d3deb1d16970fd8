import { band, executiveBands, makeDashboardInsight, rootCauseBands } from '@/backend/samples/kit/dashboards'
import {
  asDollars,
  asNumber,
  asPercent,
  filterOn,
  makeCalendarInsight,
  makeChartInsight,
  makeDecompInsight,
  makeKpiInsight,
  rowCountOf,
  savedQuerySource,
  sumOf,
  tableSource,
  wholeQuarters,
} from '@/backend/samples/kit/insights'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import {
  fromCell,
  fromQuery,
  fromRows,
  fromTable,
  IN_PERCENT,
  makeScorecardInsight,
} from '@/backend/samples/kit/scorecards'
import { SAAS_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { SAAS_WORKBOOK } from './workbook'

const id = itemIdsOf(SAAS_SLUG).insight

const invoices = tableSource('Invoices')
const subscriptions = tableSource('Subscriptions')
const activeSubscriptions = savedQuerySource(queries['arr-breakdown'])
const activeArr = sumOf('AnnualARR', 'Active ARR', asDollars())

const onlyStatus = (status: string, name: string) => [
  filterOn(`flt-saas-subscriptions-${name}`, 'Status', 'eq', status),
]

const kpis = [
  makeKpiInsight({
    id: id('kpi-arr'),
    name: 'Active ARR',
    description: 'Total active Annual Recurring Revenue across all live customer subscriptions.',
    source: activeSubscriptions,
    measure: activeArr,
  }),
  makeKpiInsight({
    id: id('kpi-mrr'),
    name: 'Billed Revenue',
    description:
      'Cumulative paid subscription invoice revenue across renewals, new business, and seat expansions.',
    source: invoices,
    filters: onlyStatus('Paid', 'kpi-paid-invoices'),
    measure: sumOf('Amount', 'Billed Revenue', asDollars()),
    trendDateField: 'InvoiceDate',
  }),
  makeKpiInsight({
    id: id('kpi-subs'),
    name: 'Active Subscriptions',
    description: 'Active paying SaaS subscriptions across Starter, Growth, Scale, and Enterprise tiers.',
    source: subscriptions,
    filters: onlyStatus('Active', 'kpi-active-subs'),
    measure: rowCountOf('SubscriptionID', 'Active Subs'),
  }),
]

const tree = makeDecompInsight({
  id: id('decomp-arr'),
  name: 'ARR Breakdown Root-Cause',
  description:
    '2-level Smart-Split Decomposition Tree exploring Active ARR across Plan, Segment, Region, AcquisitionChannel, and Industry.',
  source: activeSubscriptions,
  measure: activeArr,
  explainByFields: ['Plan', 'Segment', 'Region', 'AcquisitionChannel', 'Industry'],
  smartSplitField: 'Segment',
  // The largest plans have customers of a single segment.
  choosesSplit: true,
})

const calendar = makeCalendarInsight({
  id: id('calendar-invoices'),
  name: 'Daily New Subscriptions & Invoices',
  description: 'Daily paid invoice billing intensity highlighting quarter-end closes and expansion waves.',
  source: invoices,
  filters: onlyStatus('Paid', 'paid-invoices'),
  dateField: 'InvoiceDate',
  measure: sumOf('Amount', 'Billed Revenue', asDollars()),
})

const trend = makeChartInsight({
  id: id('line-mrr'),
  name: 'Monthly Billed Revenue',
  description: 'Paid subscription invoices by month from 2024 to 2026.',
  visualType: 'line',
  source: savedQuerySource(queries['mrr-trend']),
  encoding: {
    x: { field: 'Month' },
    y: [sumOf('MonthlyMRR', 'Monthly Billed Revenue', asDollars())],
    showLegend: false,
    smoothLine: true,
  },
})

const plansByQuarter = makeChartInsight({
  id: id('stacked-quarter'),
  name: 'Revenue by Plan × Quarter',
  description: 'Quarterly billed SaaS revenue stacked by subscription Plan tier.',
  visualType: 'stacked_bar',
  source: savedQuerySource(queries['plan-quarter']),
  filters: wholeQuarters('flt-saas-whole-quarters', 'Quarter'),
  encoding: {
    x: { field: 'Quarter' },
    color: { field: 'Plan' },
    y: [sumOf('Revenue', 'Quarterly Revenue', asDollars())],
    stackMode: 'stacked',
    showLegend: true,
  },
})

const tierShares = makeChartInsight({
  id: id('donut-tier'),
  name: 'ARR Share by Tier',
  description: 'Active ARR distribution across Starter, Growth, Scale, Enterprise, and Enterprise+ plans.',
  visualType: 'donut',
  source: activeSubscriptions,
  encoding: { x: { field: 'Plan' }, y: [activeArr], showLegend: true },
})

const quarterlyPercent = (field: string) => ({
  actual: fromQuery(queries['scorecard-kpis'], field, 'AVG', 'QuarterDate'),
  trendBy: 'quarter' as const,
  ...IN_PERCENT,
})

const ofTickets = (field: string) => fromTable('SupportTickets', field, 'AVG', 'CreatedDate')

const scorecard = makeScorecardInsight({
  id: id('scorecard'),
  name: 'SaaS Growth & Retention Scorecard',
  description:
    'Executive Balanced Scorecard uniting Active ARR, NRR Cohort Worksheet, Logo Churn, Enterprise Mix Band, Support SLA Resolution, and CSAT with 1-click drilldowns.',
  source: subscriptions,
  periodLabel: 'Global SaaS · FY 2024–2026',
  perspectives: [
    {
      id: 'persp-saas-arr',
      name: 'ARR & Net Retention',
      description: 'Active recurring revenue scale and modeled net dollar retention',
      weight: 2,
      accentSlot: 0,
      metrics: [
        {
          id: 'sc-saas-active-arr',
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
        {
          id: 'sc-saas-nrr',
          name: 'Net Revenue Retention (NRR)',
          owner: 'Marcus Chen',
          note: 'Linked live to NRR Cohort Model cell F4 — adjust churn & seat expansion inputs.',
          weight: 2,
          actual: fromCell(SAAS_WORKBOOK, 'F4'),
          target: 1.12,
          format: asPercent(),
          drillTo: SAAS_WORKBOOK,
        },
      ],
    },
    {
      id: 'persp-saas-mix',
      name: 'Churn & Segment Mix',
      description: 'Logo retention discipline and Enterprise vs. PLG portfolio balance',
      weight: 1.5,
      accentSlot: 2,
      metrics: [
        {
          id: 'sc-saas-logo-churn',
          name: 'Logo Churn Rate',
          owner: 'Hannah Brooks',
          note: 'Lower is better — SMB pricing sensitivity lifted churn above 11.5% goal.',
          weight: 1.5,
          polarity: 'lower_better',
          ...quarterlyPercent('LogoChurnPct'),
          target: 11.5,
          drillTo: tree,
        },
        {
          id: 'sc-saas-enterprise-mix',
          name: 'Enterprise ARR Mix (Target Band)',
          owner: 'Kenji Takahashi',
          note: 'Target band 55%–70% balances Enterprise ACV stability with Mid-Market velocity.',
          weight: 1,
          ...quarterlyPercent('EnterpriseArrMixPct'),
          target: { value: 62.5, bandMin: 55, bandMax: 70 },
          drillTo: tierShares,
        },
      ],
    },
    {
      id: 'persp-saas-support',
      name: 'Support SLA & Experience',
      description: 'Ticket resolution speed and customer satisfaction health',
      weight: 1.5,
      accentSlot: 3,
      metrics: [
        {
          id: 'sc-saas-support-resolution',
          name: 'Avg Support Resolution Time',
          owner: 'Priya Patel',
          note: 'Lower is better — API rate-limit & Performance tickets pushing SLA near 20h.',
          weight: 1.5,
          polarity: 'lower_better',
          actual: ofTickets('ResolutionHours'),
          target: 18,
          format: asNumber(1),
          unitSuffix: 'hrs',
          drillTo: calendar,
        },
        {
          id: 'sc-saas-support-csat',
          name: 'Support CSAT Score',
          owner: 'Sofia Lindqvist',
          note: 'High satisfaction across P2–P4 onboarding and SSO technical requests.',
          weight: 1,
          actual: ofTickets('CSATScore'),
          target: 4.3,
          format: asNumber(2),
          unitSuffix: '/ 5',
          drillTo: trend,
        },
      ],
    },
  ],
})

const dashboard = makeDashboardInsight({
  id: id('dashboard'),
  name: 'CloudScale SaaS Executive Dashboard',
  description:
    'Animated SaaS command center pairing ARR and revenue KPIs, 6-metric Retention Scorecard, Tier Mix Donut, 52-week Billing Calendar, and the monthly billed revenue.',
  bands: executiveBands(kpis, [scorecard, tierShares], calendar, trend),
})

const deepDive = makeDashboardInsight({
  id: id('deepdive-dashboard'),
  name: 'CloudScale ARR Root-Cause & Plan Mix',
  description:
    'Analytical SaaS board featuring full-width 2-level Smart-Split ARR Decomp Tree, Quarterly Plan Revenue Stack, Hero Retention Scorecard, and the monthly billed revenue.',
  bands: [...rootCauseBands(tree, plansByQuarter, scorecard), band(276, trend)],
})

export const SAAS_INSIGHTS = [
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
