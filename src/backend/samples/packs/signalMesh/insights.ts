/*
 * Defines the visuals of the telecom sample and gathers them in a scorecard and a dashboard. Each
 * visual reads either a saved query or a table by name. The scorecard's metrics drill through to
 * the visuals, and the dashboard arranges these together with the scorecard. That fixes the order
 * of the declarations: a constant used before its own line has run would throw.
 */
import { allInOneBands } from '@/backend/samples/kit/dashboards'
import { PIN_CLUSTERS } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asCompact, asNumber, asPercent, averageOf, sumOf } from '@/backend/samples/kit/measures'
import { fromOther, fromRows, measuredIn } from '@/backend/samples/kit/scorecards'
import { TELCO_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'

const make = insightsOf(TELCO_SLUG)

/**
 * Shared by the tree, calendar, map and bar chart, so each of their sources must offer a
 * `DowntimeMinutes` column. Two of those queries have already summed it, but they return one row
 * per tower or cause, so summing again does not count anything twice.
 */
const downtime = sumOf('DowntimeMinutes', 'Downtime (min)', asNumber())

/**
 * Averages the raw readings, one per tower and month, so each reading has the same weight whatever
 * the tower's capacity.
 */
const kpi = make.kpi('kpi-uptime', {
  name: 'Network Uptime %',
  description: 'Fleet-wide average network availability across all 48 US cell towers and fiber PoPs.',
  source: 'UsageMetrics',
  measure: averageOf('UptimePct', 'Network Uptime %', asPercent(2)),
  trendDateField: 'MetricDate',
})

/**
 * Needs the joined query because incidents store neither `Region` nor `PlanTier`; these come from
 * the tower and the plan.
 */
const tree = make.tree('decomp', {
  name: 'Incident Downtime Root-Cause Explorer',
  description: 'Decompose Incident Downtime by Region, CauseCategory, Severity, and PlanTier.',
  source: queries['incident-decomp'],
  measure: downtime,
  explainByFields: ['Region', 'CauseCategory', 'Severity', 'PlanTier'],
  smartSplitField: 'CauseCategory',
})

const calendar = make.calendar('calendar', {
  name: 'Daily Network Incidents',
  description: 'Daily downtime minutes across US towers highlighting weather events and maintenance spikes.',
  source: 'NetworkIncidents',
  dateField: 'IncidentDate',
  measure: { ...downtime, alias: 'Downtime (min)' },
})

/**
 * Pins are located by `State`, and the query's coordinates are not named here. The shared settings
 * are spread first, so the keys after them win.
 */
const map = make.map('us-map', {
  name: 'Cell Tower & Incident Hotspots',
  description: 'US cluster map of 5G macro towers, fiber PoPs, and cumulative incident downtime.',
  source: queries['tower-hotspots'],
  y: [downtime],
  x: 'TowerName',
  tooltip: ['TowerName', 'City', 'State', 'IncidentCount'],
  mapConfig: { ...PIN_CLUSTERS, scope: 'us', locationField: 'State', locationRole: 'state' },
})

/**
 * The latency here is that measured during incidents, not the regular telemetry used by the
 * scorecard. The query returns one row per month, so averaging or summing within a month leaves
 * its value unchanged.
 */
const trend = make.chart('monthly-latency', {
  name: 'Monthly Latency & Incident Trend',
  description: 'The mean latency during the incidents of each month from 2024 to 2026, with their number.',
  visualType: 'line',
  source: queries['monthly-latency'],
  x: 'Month',
  y: [
    averageOf('AvgLatencyMs', 'Latency during Incidents (ms)', asNumber(1)),
    sumOf('IncidentCount', 'Incidents', asNumber()),
  ],
})

/**
 * The sort is set here as well as in the query, so the ranking does not depend on the order in
 * which rows arrive.
 */
const share = make.chart('cause-bar', {
  name: 'Downtime Minutes by Root Cause',
  description: 'Total outage minutes ranked across Fiber Cut, Power Outage, Hardware Fault, and more.',
  visualType: 'horizontal_bar',
  source: queries['cause-downtime'],
  x: 'CauseCategory',
  y: [downtime],
  sortBy: { target: 'y', direction: 'desc' },
})

/**
 * Averages the monthly rows of `noc-kpis`, giving each month equal weight. For repair time this is
 * a mean of monthly means: 10 incidents at 100 minutes and 30 at 200 give 150, not the 175 of a
 * mean over incidents.
 */
const monthly = (field: string) => fromRows(field, 'AVG', 'PeriodDate')

/**
 * Actuals come from the monthly rows of `noc-kpis` through `fromRows`, or straight from another
 * table through `fromOther`. Downtime is summed over the months, so its limit of 240,000 covers
 * the whole period and must grow if more months are added. Targets take three forms: a plain
 * number, `atMost` where lower is better, and a band with both limits. The filter on `Status`
 * matters, since without it the count would include At Risk and Suspended accounts.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'SignalMesh NOC Reliability Scorecard',
  description:
    'Executive NOC Balanced Scorecard tracking Network Uptime %, Avg Latency, Total Incident Downtime, MTTR, Active Subscribers, and Monthly Backbone Traffic Band across 48 US towers.',
  source: queries['noc-kpis'],
  periodLabel: '48 US Towers · FY 2024–2026',
  perspectives: {
    'persp-telco-availability': {
      name: 'Availability & Telemetry',
      description: 'Fleet-wide 5G/Fiber uptime and edge latency SLA adherence',
      weight: 2,
      metrics: {
        'sc-telco-uptime': {
          name: 'Network Uptime %',
          owner: 'Devon Reynolds',
          note: 'Redundant fiber rings keeping fleet availability within 0.02 pts of 99.80% SLA.',
          weight: 2,
          actual: fromOther('UsageMetrics', 'UptimePct', 'AVG', 'MetricDate'),
          target: 99.8,
          ...measuredIn('%', asPercent(2)),
          drillTo: map,
        },
        'sc-telco-latency': {
          name: 'Avg Telemetry Latency',
          owner: 'Mei Sato',
          note: 'Lower is better — 5G standalone upgrades reduced mean latency 13% since 2024.',
          weight: 1.5,
          actual: monthly('AvgLatencyMs'),
          target: { atMost: 21.5 },
          ...measuredIn('ms', asNumber(1)),
          drillTo: trend,
        },
      },
    },
    'persp-telco-incidents': {
      name: 'Incident Response & MTTR',
      description: 'Outage minute containment and field dispatch recovery speed',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-telco-downtime': {
          name: 'Total Incident Downtime',
          owner: 'Marcus Chen',
          note: 'Lower is better — Fiber Cut & Power Outage in South region account for top variance.',
          weight: 2,
          actual: fromRows('IncidentDowntimeMin', 'SUM', 'PeriodDate'),
          target: { atMost: 240_000 },
          ...measuredIn('min', asCompact()),
          drillTo: tree,
        },
        'sc-telco-mttr': {
          name: 'Mean Time to Repair (MTTR)',
          owner: 'Owen Carter',
          note: 'Lower is better — automated failover scripts trimming P1 field dispatch minutes.',
          weight: 1.5,
          actual: monthly('AvgMttrMinutes'),
          target: { atMost: 155 },
          ...measuredIn('min', asNumber(1)),
          drillTo: share,
        },
      },
    },
    'persp-telco-capacity': {
      name: 'Subscribers & Backbone Load',
      description: 'Active enterprise/consumer accounts and target-band traffic headroom',
      metrics: {
        'sc-telco-active-subs': {
          name: 'Active Subscribers',
          owner: 'Grace Foster',
          note: 'Enterprise SD-WAN & Dedicated Fiber renewals driving net active account retention.',
          weight: 1.5,
          actual: {
            ...fromOther('Subscribers', 'SubscriberID', 'COUNT'),
            filters: [{ column: 'Status', operator: 'eq', value: 'Active' }],
          },
          target: 430,
          format: asNumber(),
          drillTo: calendar,
        },
        'sc-telco-traffic-band': {
          name: 'Monthly Backbone Traffic (Band)',
          owner: 'Rohan Patel',
          note: 'Target corridor 2,750–3,450 TB/mo keeps core routers utilized without congestion.',
          actual: monthly('DataTrafficTB'),
          target: { value: 3100, bandMin: 2750, bandMax: 3450 },
          ...measuredIn('TB', asNumber()),
          drillTo: map,
        },
      },
    },
  },
})

/**
 * Built last because it takes the seven finished visuals, each passed under the name of its slot.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'SignalMesh NOC Executive Dashboard',
  description:
    'NOC Reliability Scorecard, US cell tower cluster map, latency & incident trend, root-cause downtime bar, daily incident calendar, and 2-level outage decomposition tree.',
  bands: allInOneBands({ scorecard, kpi, share, map, trend, calendar, tree }),
})

/**
 * A new visual must be added to this list to be exported, and `insightCount` in pack.ts has to
 * follow; the dashboard counts as one of the eight.
 */
export const insights = [scorecard, kpi, tree, calendar, map, trend, share, dashboard]
