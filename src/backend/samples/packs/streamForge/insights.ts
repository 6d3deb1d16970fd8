/*
 * Defines the dashboard's insights over the pack's saved queries and one raw table. Most visuals
 * share a single watch-hours measure, so their sources have to offer a WatchHours column. The
 * scorecard reads monthly figures and links its metrics to the visuals for drilling down, and the
 * dashboard then lays them all out. Definitions refer to one another as constants, so the visuals
 * have to come before the scorecard, and the scorecard before the dashboard.
 */
import { allInOneBands } from '@/backend/samples/kit/dashboards'
import { wholeQuarters } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asCompact, asDollars, asNumber, sumOf } from '@/backend/samples/kit/measures'
import { fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { MEDIA_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'

const make = insightsOf(MEDIA_SLUG)

/**
 * Works on raw sessions and on grouped queries alike, since sums of hours can be summed again. An
 * average could not be reused this way.
 */
const watchHours = sumOf('WatchHours', 'Watch Hours', asCompact())

/**
 * The alias after the spread replaces the shared one for this tile and leaves `watchHours` itself
 * unchanged.
 */
const kpi = make.kpi('kpi-hours', {
  name: 'Total Watch Hours',
  description: 'Total streamed viewing hours across all global subscribers and platforms.',
  source: queries['watch-decomp'],
  measure: { ...watchHours, alias: 'Total Watch Hours' },
  trendDateField: 'SessionDate',
})

/**
 * The fields to explain by, and the one to split on first, have to be columns that the
 * watch-decomp query selects; a field renamed there has to be renamed here.
 */
const tree = make.tree('decomp', {
  name: 'Watch Hours Root-Cause Explorer',
  description: 'Break down Watch Hours by Genre, Region, DeviceType, and SubscriptionTier.',
  source: queries['watch-decomp'],
  measure: watchHours,
  explainByFields: ['Genre', 'Region', 'DeviceType', 'SubscriptionTier'],
  smartSplitField: 'Region',
})

/**
 * Reads the WatchSessions table directly instead of a saved query. A day's value is its sum of
 * hours, not its number of sessions, and it has a number format of its own instead of the compact
 * one.
 */
const calendar = make.calendar('calendar', {
  name: 'Daily Streaming Sessions',
  description: 'Daily watch-hour activity highlighting Friday premiere drops and weekend binges.',
  source: 'WatchSessions',
  dateField: 'SessionDate',
  measure: sumOf('WatchHours', 'Watch Hours', asNumber(1)),
})

/**
 * Places are matched by the country names stored in Subscribers, such as 'South Korea', not by
 * codes. The query starts from sessions, so a country whose subscribers watched nothing would have
 * no value.
 */
const map = make.map('world-map', {
  name: 'Watch Hours by Country',
  description: 'World choropleth of total streaming watch hours across 22 countries.',
  source: queries['country-map'],
  y: [watchHours],
  mapConfig: {
    scope: 'world',
    mode: 'choropleth',
    basemap: 'offline_vector',
    locationField: 'Country',
    locationRole: 'country',
    showRegionLabels: false,
  },
})

/**
 * Both the filter and the x axis name `Quarter`, the alias that the query gives to QuarterLabel,
 * not the table's column.
 */
const trend = make.chart('stacked-genre', {
  name: 'Viewing Hours by Genre × Quarter',
  description: 'Quarterly streaming growth stacked by genre.',
  visualType: 'stacked_bar',
  source: queries['genre-quarter'],
  filters: wholeQuarters('flt-media-whole-quarters', 'Quarter'),
  x: 'Quarter',
  color: 'Genre',
  y: [watchHours],
})

/**
 * The query returns a row per device and plan tier, so a slice adds up as many as three rows, one
 * for each tier.
 */
const share = make.chart('device-pie', {
  name: 'Watch Share by Device',
  description: 'Distribution of streamed hours across Smart TV, Mobile, Game Console, Web, and Tablet.',
  visualType: 'pie',
  source: queries['device-share'],
  x: 'DeviceType',
  y: [watchHours],
})

/**
 * Averages the monthly rows, so a month counts the same however many sessions it had: months of 10
 * and 20 give 15.
 */
const monthly = (field: string) => fromRows(field, 'AVG', 'PeriodDate')

/**
 * Gives a metric its value and its percent format together; the metric that spreads it adds its
 * own target.
 */
const monthlyPercent = (field: string) => ({ actual: monthly(field), ...IN_PERCENT })

/**
 * Hours and ad revenue are summed over the months, while lengths, rates and mixes are averaged.
 * Targets come in three shapes: a plain number to reach, `atMost` for churn, where lower is
 * better, and a band for the premium mix, where 40 lies inside 33 to 43 and 45 lies outside. The
 * `drillTo` values are the insight objects themselves, so those constants have to be initialised
 * above this one.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'StreamForge Audience & Retention Scorecard',
  description:
    'Multi-perspective streaming scorecard tracking Total Watch Hours, Avg Session Length, Completion Rate, Subscriber Churn Rate, Premium 4K Plan Mix, and Ad-Supported Revenue.',
  source: queries['monthly-kpis'],
  periodLabel: '22 Global Markets · FY 2024–2026',
  perspectives: {
    'persp-media-engagement': {
      name: 'Audience Engagement',
      description: 'Total viewing depth, session stickiness, and title completion performance',
      weight: 2,
      metrics: {
        'sc-media-watch-hours': {
          name: 'Total Watch Hours',
          owner: 'Elena Vance',
          note: 'Sci-Fi & Thriller premieres lifted cumulative watch hours to within 2% of plan.',
          weight: 2,
          actual: fromRows('WatchHours', 'SUM', 'PeriodDate'),
          target: 5650,
          ...measuredIn('hrs', asCompact()),
          drillTo: tree,
        },
        'sc-media-session-len': {
          name: 'Avg Session Length',
          owner: 'Kenji Takahashi',
          note: 'Smart TV and Game Console weekend binges sustain long sessions.',
          weight: 1.5,
          actual: monthly('AvgSessionHours'),
          target: 1.85,
          ...measuredIn('hrs', asNumber(2)),
          drillTo: calendar,
        },
        'sc-media-completion': {
          name: 'Content Completion Rate',
          owner: 'Priya Patel',
          note: 'Smart TV completion outpaces Mobile by about 9 percentage points.',
          weight: 1.5,
          ...monthlyPercent('AvgCompletionPct'),
          target: 86,
          drillTo: trend,
        },
      },
    },
    'persp-media-retention': {
      name: 'Retention & Plan Mix',
      description: 'Churn containment and balanced Premium 4K tier penetration',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-media-churn': {
          name: 'Subscriber Churn Rate',
          owner: 'Nadia Haddad',
          note: 'Lower is better — post-finale cancellations spike in off-season months.',
          weight: 2,
          ...monthlyPercent('ChurnRatePct'),
          target: { atMost: 12 },
          drillTo: map,
        },
        'sc-media-premium-mix': {
          name: 'Premium 4K Plan Mix (Band)',
          owner: 'Liam OConnor',
          note: 'Target corridor 33%–43% balances ARPU expansion with ad-tier funnel growth.',
          weight: 1.5,
          ...monthlyPercent('PremiumMixPct'),
          target: { value: 38, bandMin: 33, bandMax: 43 },
          drillTo: share,
        },
      },
    },
    'persp-media-monetization': {
      name: 'Ad-Tier Monetization',
      description: 'Incremental ad revenue from Ad-Supported viewing hours',
      accentSlot: 1,
      metrics: {
        'sc-media-ad-revenue': {
          name: 'Ad-Supported Revenue',
          owner: 'Sofia Lindqvist',
          note: 'Ad-tier CPM monetization tracking cleanly on live sports & weekend traffic.',
          actual: fromRows('AdRevenue', 'SUM', 'PeriodDate'),
          target: 500,
          format: asDollars(),
          drillTo: trend,
        },
      },
    },
  },
})

/**
 * The visuals are handed over by name, so the keys here have to remain the ones that
 * `allInOneBands` expects.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'StreamForge Executive Dashboard',
  description:
    'Audience & Retention Scorecard, global streaming choropleth, quarterly genre mix, device share, daily viewing calendar, and 2-level watch-hour decomposition tree.',
  bands: allInOneBands({ scorecard, kpi, share, map, trend, calendar, tree }),
})

/**
 * The pack's content takes its insights from this list, so one that is defined above but left out
 * here would not reach it. The eight entries include the dashboard and agree with the pack's
 * `insightCount`.
 */
export const insights = [scorecard, kpi, tree, calendar, map, trend, share, dashboard]
