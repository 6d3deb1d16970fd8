/*
 * Builds the eight insights of the freight pack and exports them as a list. A factory bound to the
 * pack's slug makes six visuals from tables or saved queries, then a scorecard whose metrics drill
 * into those visuals, then a dashboard that arranges them all. The order of the constants matters,
 * because the scorecard and dashboard hold the earlier objects themselves rather than their ids.
 * Field names given to measures, tooltips and axes have to match columns of the source named
 * beside them.
 */
import { controlTowerBands } from '@/backend/samples/kit/dashboards'
import { US_STATE_CHOROPLETH } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import {
  asDollars,
  asNumber,
  asPercent,
  averageOf,
  eachOf,
  rowCountOf,
  sumOf,
} from '@/backend/samples/kit/measures'
import { fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { LOG_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'

/**
 * Every item goes through this bound factory, so the ids below only need to differ from one
 * another within the pack.
 */
const make = insightsOf(LOG_SLUG)

/**
 * The seeded OnTimePct is 100 for a shipment on time and 0 for a late one, so its average is the
 * on-time rate: 84 on time in every 100 gives 84%. Trend points follow the dispatch date, so a
 * late shipment counts in the period it left, not the one it arrived in.
 */
const kpi = make.kpi('kpi-otd', {
  name: 'On-Time Delivery Rate',
  description: 'The share of shipments delivered on or before their SLA target.',
  source: 'Shipments',
  measure: averageOf('OnTimePct', 'On-Time Rate', asPercent()),
  trendDateField: 'DispatchDate',
})

/**
 * The split field also appears among the explain-by fields, so renaming DelayReason in the query
 * means changing both places.
 */
const tree = make.tree('decomp-delay', {
  name: 'Freight Cost & Delay Root-Cause',
  description:
    'Two-level smart-split tree that explains delayed freight spend by carrier, delay reason, mode and origin region.',
  source: queries['delay-decomp'],
  measure: sumOf('FreightCost', 'Impacted Freight Spend', asDollars()),
  explainByFields: ['CarrierName', 'Mode', 'OriginRegion', 'DelayReason'],
  smartSplitField: 'DelayReason',
})

/**
 * Counts shipments instead of adding up a quantity, so a day's shade does not depend on weight or
 * cost.
 */
const calendar = make.calendar('calendar-shipments', {
  name: 'Daily Shipments Dispatched',
  description:
    'Daily dispatch intensity across the 24 hubs, with the weekday rhythm and the fourth-quarter peaks.',
  source: 'Shipments',
  dateField: 'DispatchDate',
  measure: rowCountOf('ShipmentID', 'Shipments Dispatched'),
})

/**
 * The shared map settings are spread first so that the bubble mode set after them wins; placing
 * the spread last would let its own values replace these. State is given alongside City because
 * American city names repeat from state to state, as Columbus or Portland do.
 */
const hubMap = make.map('hub-bubble-map', {
  name: 'Hub Volume & Delay Bubbles',
  description: 'Hubs sized by shipment volume, with their on-time rates and exception counts.',
  source: queries['hub-map'],
  y: [sumOf('Shipments', 'Shipments', asNumber())],
  tooltip: ['WarehouseName', 'City', 'OnTimeRatePct', 'DelayEvents'],
  mapConfig: {
    ...US_STATE_CHOROPLETH,
    mode: 'bubbles',
    latField: 'Latitude',
    lonField: 'Longitude',
    locationField: 'City',
    locationRole: 'city',
    disambiguateStateField: 'State',
    showBubbleLabels: false,
  },
})

/**
 * Uses the shared state settings unchanged, so an edit to that constant affects this map and the
 * hub map together.
 */
const stateMap = make.map('state-freight-map', {
  name: 'Freight Spend by Destination State',
  description: 'Destination freight spend and cost per mile across 29 states.',
  source: queries['state-freight'],
  y: [sumOf('FreightSpend', 'Freight Spend', asDollars())],
  mapConfig: US_STATE_CHOROPLETH,
})

/**
 * Uses eachOf where the other visuals sum or average, since a scatter needs separate points to
 * show how cost spreads at a given distance. Colour follows the mode, and the carrier's name
 * appears only in the tooltip.
 */
const laneCosts = make.chart('distance-scatter', {
  name: 'Distance vs. Freight Cost by Carrier',
  description:
    'Lane distance against freight cost across truckload, less-than-truckload, air, rail and parcel carriers.',
  visualType: 'scatter',
  source: queries['distance-cost'],
  x: 'DistanceMiles',
  y: [eachOf('FreightCost', 'Freight Cost', asDollars())],
  color: 'Mode',
  tooltip: ['CarrierName'],
})

/**
 * The metrics built with fromRows read the lane-economics query, so CostPerMile,
 * HubLoadUtilizationPct and DispatchDate must all be among its columns. Delay hours are the
 * exception: they come from DeliveryEvents with EventDate as their date, so a delay can fall in a
 * later period than its shipment. Cost per mile averages the row values and does not divide total
 * spend by total miles: rows of $4 and $2 average $3, however long each lane is. The spend ceiling
 * of 14,500,000 over 2,850 seeded shipments allows about 5,090 each.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Supply Chain & Fleet Scorecard',
  description:
    'Executive scorecard of on-time delivery, delay hours, cost per mile, freight spend, hub load and transit time across the 24 hubs.',
  source: queries['lane-economics'],
  periodLabel: 'US Fleet Network · FY 2024–2026',
  perspectives: {
    'persp-log-sla': {
      name: 'Service & SLA Reliability',
      description: 'On-time delivery and containment of exception delays',
      weight: 2,
      metrics: {
        'sc-log-otd': {
          name: 'On-Time Delivery Rate',
          owner: 'Marisol Trent',
          note: 'Strategic truckload and air carriers lead on their SLA, while Midwest winters weigh on LTL.',
          weight: 2,
          actual: fromRows('OnTimePct', 'AVG', 'DispatchDate'),
          target: 84,
          ...IN_PERCENT,
          drillTo: calendar,
        },
        'sc-log-delay-hours': {
          name: 'Avg Delay Hours',
          owner: 'Curtis Oyelaran',
          note: 'Lower is better — weather reroutes and hub congestion cause over half of the delay hours.',
          weight: 1.5,
          actual: fromOther('DeliveryEvents', 'DelayHours', 'AVG', 'EventDate'),
          target: { atMost: 21 },
          ...measuredIn('hrs', asNumber(1)),
          drillTo: tree,
        },
      },
    },
    'persp-log-cost': {
      name: 'Freight Economics & Spend',
      description: 'Lane rate efficiency and total spend discipline',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-log-cost-per-mile': {
          name: 'Freight Cost per Mile',
          owner: 'Helen Brandvold',
          note: 'Lower is better — fourth-quarter spot surcharges on truckloads weigh most, while the share of rail stays at 17%.',
          weight: 2,
          actual: fromRows('CostPerMile', 'AVG', 'DispatchDate'),
          target: { atMost: 3.5 },
          ...measuredIn('/mi', asDollars(2)),
          drillTo: laneCosts,
        },
        'sc-log-total-spend': {
          name: 'Total Freight Spend',
          owner: 'Rafael Cordero',
          note: 'Lower is better — spend is held against the three-year freight budget.',
          weight: 1.5,
          actual: fromRows('FreightCost', 'SUM', 'DispatchDate'),
          target: { atMost: 14_500_000 },
          format: asDollars(),
          drillTo: stateMap,
        },
      },
    },
    'persp-log-network': {
      name: 'Hub Capacity & Velocity',
      description: 'Hub load within its target band, and door-to-door transit speed',
      weight: 1.5,
      metrics: {
        'sc-log-hub-utilization': {
          name: 'Hub Load Utilization',
          owner: 'Denise Fairbanks',
          note: 'The 74% to 86% band gives the densest loads without dock congestion.',
          weight: 1.5,
          actual: fromRows('HubLoadUtilizationPct', 'AVG', 'DispatchDate'),
          target: { value: 80, bandMin: 74, bandMax: 86 },
          ...IN_PERCENT,
          drillTo: hubMap,
        },
        'sc-log-transit-days': {
          name: 'Avg Transit Time',
          owner: 'Owen Takeda',
          note: 'Lower is better — cross-dock pre-staging shortens the cycle time of interstate lanes.',
          actual: fromRows('TransitDays', 'AVG', 'DispatchDate'),
          target: { atMost: 3.2 },
          ...measuredIn('days', asNumber(1)),
          drillTo: tree,
        },
      },
    },
  },
})

/**
 * The two maps are passed without column spans, so their widths are left to the layout helper. The
 * lane cost scatter takes the chart slot, and the remaining visuals fill the slots of their own
 * names.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'FreightPulse Supply Chain Control Tower',
  description:
    'Executive control tower: the scorecard, the on-time card with its sparkline, the lane cost scatter, the hub bubbles, the state choropleth, the daily dispatch calendar and the two-level delay tree.',
  bands: controlTowerBands({ scorecard, kpi, chart: laneCosts, pair: [hubMap, stateMap], calendar, tree }),
})

/**
 * Includes the scorecard and dashboard together with the visuals they point to, so each object
 * they hold is also in the list. A new visual has to be added here as well as to the layout above.
 */
export const insights = [kpi, tree, calendar, hubMap, stateMap, laneCosts, scorecard, dashboard]
