import { controlTowerBands, makeDashboardInsight } from '@/backend/samples/kit/dashboards'
import {
  asDollars,
  asNumber,
  asPercent,
  averageOf,
  eachOf,
  makeCalendarInsight,
  makeChartInsight,
  makeDecompInsight,
  makeGeoInsight,
  makeKpiInsight,
  rowCountOf,
  savedQuerySource,
  shelfOf,
  sumOf,
  tableSource,
  US_STATE_CHOROPLETH,
} from '@/backend/samples/kit/insights'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import { fromRows, fromTable, IN_PERCENT, makeScorecardInsight } from '@/backend/samples/kit/scorecards'
import { LOG_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'

const id = itemIdsOf(LOG_SLUG).insight

const shipments = tableSource('Shipments')

const kpi = makeKpiInsight({
  id: id('kpi-otd'),
  name: 'On-Time Delivery Rate',
  description: 'The share of shipments delivered on or before their SLA target.',
  source: shipments,
  measure: averageOf('OnTimePct', 'On-Time Rate', asPercent()),
  trendDateField: 'DispatchDate',
})

const tree = makeDecompInsight({
  id: id('decomp-delay'),
  name: 'Freight Cost & Delay Root-Cause',
  description:
    'Two-level smart-split tree that explains delayed freight spend by carrier, delay reason, mode and origin region.',
  source: savedQuerySource(queries['delay-decomp']),
  measure: sumOf('FreightCost', 'Impacted Freight Spend', asDollars()),
  explainByFields: ['CarrierName', 'Mode', 'OriginRegion', 'DelayReason'],
  smartSplitField: 'DelayReason',
})

const calendar = makeCalendarInsight({
  id: id('calendar-shipments'),
  name: 'Daily Shipments Dispatched',
  description:
    'Daily dispatch intensity across the 24 hubs, with the weekday rhythm and the fourth-quarter peaks.',
  source: shipments,
  dateField: 'DispatchDate',
  measure: rowCountOf('ShipmentID', 'Shipments Dispatched'),
})

const hubMap = makeGeoInsight({
  id: id('hub-bubble-map'),
  name: 'Hub Volume & Delay Bubbles',
  description: 'Hubs sized by shipment volume, with their on-time rates and exception counts.',
  visualType: 'geo_points',
  source: savedQuerySource(queries['hub-map']),
  encoding: {
    y: [sumOf('Shipments', 'Shipments', asNumber())],
    tooltip: shelfOf('WarehouseName', 'City', 'OnTimeRatePct', 'DelayEvents'),
  },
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

const stateMap = makeGeoInsight({
  id: id('state-freight-map'),
  name: 'Freight Spend by Destination State',
  description: 'Destination freight spend and cost per mile across 29 states.',
  visualType: 'geo_region',
  source: savedQuerySource(queries['state-freight']),
  encoding: { x: { field: 'State' }, y: [sumOf('FreightSpend', 'Freight Spend', asDollars())] },
  mapConfig: US_STATE_CHOROPLETH,
})

const laneCosts = makeChartInsight({
  id: id('distance-scatter'),
  name: 'Distance vs. Freight Cost by Carrier',
  description:
    'Lane distance against freight cost across truckload, less-than-truckload, air, rail and parcel carriers.',
  visualType: 'scatter',
  source: savedQuerySource(queries['distance-cost']),
  encoding: {
    x: { field: 'DistanceMiles' },
    y: [eachOf('FreightCost', 'Freight Cost', asDollars())],
    color: { field: 'Mode' },
    tooltip: shelfOf('CarrierName'),
    showLegend: true,
  },
})

const scorecard = makeScorecardInsight({
  id: id('scorecard'),
  name: 'Supply Chain & Fleet Scorecard',
  description:
    'Executive scorecard of on-time delivery, delay hours, cost per mile, freight spend, hub load and transit time across the 24 hubs.',
  source: savedQuerySource(queries['lane-economics']),
  periodLabel: 'US Fleet Network · FY 2024–2026',
  perspectives: [
    {
      id: 'persp-log-sla',
      name: 'Service & SLA Reliability',
      description: 'On-time delivery and containment of exception delays',
      weight: 2,
      accentSlot: 0,
      metrics: [
        {
          id: 'sc-log-otd',
          name: 'On-Time Delivery Rate',
          owner: 'Marisol Trent',
          note: 'Strategic truckload and air carriers lead on their SLA, while Midwest winters weigh on LTL.',
          weight: 2,
          actual: fromRows('OnTimePct', 'AVG', 'DispatchDate'),
          target: 84,
          ...IN_PERCENT,
          drillTo: calendar,
        },
        {
          id: 'sc-log-delay-hours',
          name: 'Avg Delay Hours',
          owner: 'Curtis Oyelaran',
          note: 'Lower is better — weather reroutes and hub congestion cause over half of the delay hours.',
          weight: 1.5,
          polarity: 'lower_better',
          actual: fromTable('DeliveryEvents', 'DelayHours', 'AVG', 'EventDate'),
          target: 21,
          format: asNumber(1),
          unitSuffix: 'hrs',
          drillTo: tree,
        },
      ],
    },
    {
      id: 'persp-log-cost',
      name: 'Freight Economics & Spend',
      description: 'Lane rate efficiency and total spend discipline',
      weight: 2,
      accentSlot: 3,
      metrics: [
        {
          id: 'sc-log-cost-per-mile',
          name: 'Freight Cost per Mile',
          owner: 'Helen Brandvold',
          note: 'Lower is better — fourth-quarter spot surcharges on truckloads weigh most, while the share of rail stays at 17%.',
          weight: 2,
          polarity: 'lower_better',
          actual: fromRows('CostPerMile', 'AVG', 'DispatchDate'),
          target: 3.5,
          format: asDollars(2),
          unitSuffix: '/mi',
          drillTo: laneCosts,
        },
        {
          id: 'sc-log-total-spend',
          name: 'Total Freight Spend',
          owner: 'Rafael Cordero',
          note: 'Lower is better — spend is held against the three-year freight budget.',
          weight: 1.5,
          polarity: 'lower_better',
          actual: fromRows('FreightCost', 'SUM', 'DispatchDate'),
          target: 14_500_000,
          format: asDollars(),
          drillTo: stateMap,
        },
      ],
    },
    {
      id: 'persp-log-network',
      name: 'Hub Capacity & Velocity',
      description: 'Hub load within its target band, and door-to-door transit speed',
      weight: 1.5,
      accentSlot: 2,
      metrics: [
        {
          id: 'sc-log-hub-utilization',
          name: 'Hub Load Utilization',
          owner: 'Denise Fairbanks',
          note: 'The 74% to 86% band gives the densest loads without dock congestion.',
          weight: 1.5,
          actual: fromRows('HubLoadUtilizationPct', 'AVG', 'DispatchDate'),
          target: { value: 80, bandMin: 74, bandMax: 86 },
          ...IN_PERCENT,
          drillTo: hubMap,
        },
        {
          id: 'sc-log-transit-days',
          name: 'Avg Transit Time',
          owner: 'Owen Takeda',
          note: 'Lower is better — cross-dock pre-staging shortens the cycle time of interstate lanes.',
          weight: 1,
          polarity: 'lower_better',
          actual: fromRows('TransitDays', 'AVG', 'DispatchDate'),
          target: 3.2,
          format: asNumber(1),
          unitSuffix: 'days',
          drillTo: tree,
        },
      ],
    },
  ],
})

const dashboard = makeDashboardInsight({
  id: id('dashboard'),
  name: 'FreightPulse Supply Chain Control Tower',
  description:
    'Executive control tower: the scorecard, the on-time card with its sparkline, the lane cost scatter, the hub bubbles, the state choropleth, the daily dispatch calendar and the two-level delay tree.',
  bands: controlTowerBands({ scorecard, kpi, chart: laneCosts, pair: [hubMap, stateMap], calendar, tree }),
})

export const FREIGHTPULSE_INSIGHTS = [kpi, tree, calendar, hubMap, stateMap, laneCosts, scorecard, dashboard]
