import {
  band,
  executiveBands,
  makeDashboardInsight,
  rootCauseBands,
  TREE_PX,
} from '@/backend/samples/kit/dashboards'
import {
  asCompact,
  asDollars,
  asNumber,
  asPercent,
  averageOf,
  makeCalendarInsight,
  makeChartInsight,
  makeDecompInsight,
  makeGeoInsight,
  makeKpiInsight,
  savedQuerySource,
  shelfOf,
  sumOf,
  tableSource,
  US_STATE_CHOROPLETH,
  wholeQuarters,
} from '@/backend/samples/kit/insights'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import { fromRows, fromTable, IN_PERCENT, makeScorecardInsight } from '@/backend/samples/kit/scorecards'
import { GRIDNOVA_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'

const id = itemIdsOf(GRIDNOVA_SLUG).insight

/** The same on the map as in the chart beside it. */
const SOURCE_COLORS = {
  seriesColors: {
    Solar: '#F59E0B',
    Wind: '#14B8A6',
    'Natural Gas': '#F43F5E',
    Hydro: '#3B82F6',
    Nuclear: '#8B5CF6',
  },
}

const generation = savedQuerySource(queries['gen-decomp'])
const dailyGeneration = tableSource('DailyGeneration')

const kpis = [
  makeKpiInsight({
    id: id('kpi-generation'),
    name: 'Total Grid Generation (MWh)',
    description: 'Total electricity generated across the solar, wind, hydro, gas and nuclear plants.',
    source: generation,
    measure: sumOf('OutputMWh', 'Total MWh Generated', asCompact()),
    trendDateField: 'GenDate',
  }),
  makeKpiInsight({
    id: id('kpi-gen-revenue'),
    name: 'Wholesale Generation Revenue',
    description: 'Total wholesale market revenue of all dispatched plants, with its monthly trend.',
    source: generation,
    measure: sumOf('GenerationRevenue', 'Generation Revenue', asDollars()),
    trendDateField: 'GenDate',
  }),
  makeKpiInsight({
    id: id('kpi-capacity-factor'),
    name: 'Avg Fleet Capacity Factor %',
    description: 'Mean fleet-wide capacity factor across renewable and thermal units.',
    source: dailyGeneration,
    measure: averageOf('CapacityFactorPct', 'Avg Capacity Factor %', asPercent()),
    trendDateField: 'GenDate',
  }),
]

const tree = makeDecompInsight({
  id: id('decomp-generation'),
  name: 'Generation MWh Root-Cause Explorer',
  description: 'Breaks generation down by energy source, grid zone, plant and dispatch status.',
  source: generation,
  measure: sumOf('OutputMWh', 'Generation MWh', asCompact()),
  explainByFields: ['EnergySource', 'GridZoneName', 'PlantName', 'DispatchStatus'],
  smartSplitField: 'GridZoneName',
})

const calendar = makeCalendarInsight({
  id: id('calendar-generation'),
  name: 'Daily Grid Generation (MWh)',
  description: 'Daily output, with the summer cooling peaks and the winter heating surges.',
  source: dailyGeneration,
  dateField: 'GenDate',
  measure: sumOf('OutputMWh', 'MWh', asCompact()),
})

const plantMap = makeGeoInsight({
  id: id('plant-pin-map'),
  name: 'Power Plant Fleet Locations',
  description: 'The solar, wind, hydro, gas and nuclear plants on a map of the US.',
  visualType: 'geo_points',
  source: savedQuerySource(queries['plant-map']),
  encoding: {
    y: [sumOf('TotalMWh', 'Total MWh', asCompact())],
    color: { field: 'EnergySource' },
    tooltip: shelfOf('PlantName', 'EnergySource', 'GridZoneName', 'State', 'NameplateMW'),
    showLegend: true,
    colorConfig: SOURCE_COLORS,
  },
  mapConfig: { ...US_STATE_CHOROPLETH, mode: 'points', latField: 'Latitude', lonField: 'Longitude' },
})

const renewables = makeChartInsight({
  id: id('area-renewable'),
  name: 'Monthly Renewable Output Trend',
  description: 'Monthly clean-energy output of solar, wind and hydro from 2024 to 2026.',
  visualType: 'area',
  source: savedQuerySource(queries['monthly-renewable']),
  encoding: {
    x: { field: 'Month' },
    y: [sumOf('RenewableMWh', 'Renewable MWh', asCompact())],
    smoothLine: true,
    showLegend: false,
  },
})

const sourceMix = makeChartInsight({
  id: id('stacked-mix'),
  name: 'Generation Mix by Source × Quarter',
  description: 'Quarterly generation, stacked by the five energy sources.',
  visualType: 'stacked_bar',
  source: savedQuerySource(queries['source-quarter']),
  filters: wholeQuarters('flt-gridnova-whole-quarters', 'Quarter'),
  encoding: {
    x: { field: 'Quarter' },
    y: [sumOf('TotalMWh', 'Generation MWh', asCompact())],
    color: { field: 'EnergySource' },
    stackMode: 'stacked',
    showLegend: true,
    colorConfig: SOURCE_COLORS,
  },
})

const monthly = (field: string) => fromRows(field, 'AVG', 'MonthDate')

const scorecard = makeScorecardInsight({
  id: id('scorecard'),
  name: 'Grid Reliability & Clean Energy Scorecard',
  description:
    'Utility scorecard of generation, renewable share, outage frequency, restoration time, the capacity-factor band and wholesale revenue.',
  source: savedQuerySource(queries['grid-scorecard']),
  periodLabel: '8 US Grid Zones · FY 2024–2026',
  perspectives: [
    {
      id: 'persp-gn-clean',
      name: 'Generation & Clean Energy',
      description: 'Dispatch volume and the zero-carbon share',
      weight: 2,
      accentSlot: 0,
      metrics: [
        {
          id: 'sc-gn-mwh',
          name: 'Total Generation MWh',
          owner: 'Annika Solberg',
          note: 'Summer peak dispatch in the Texas and western zones drives cumulative output.',
          weight: 1.5,
          actual: fromRows('TotalMWh', 'SUM', 'MonthDate'),
          target: 13_500_000,
          format: asCompact(),
          unitSuffix: 'MWh',
          drillTo: tree,
        },
        {
          id: 'sc-gn-renewable-share',
          name: 'Renewable Energy Share',
          owner: 'Tobias Mwangi',
          note: 'Solar and wind additions of 2025 and 2026 raised the renewable mix each summer.',
          weight: 2,
          actual: monthly('RenewableSharePct'),
          target: 42,
          ...IN_PERCENT,
          drillTo: renewables,
        },
      ],
    },
    {
      id: 'persp-gn-reliability',
      name: 'Grid Reliability & Resilience',
      description: 'Containing outages and restoring substations fast',
      weight: 2,
      accentSlot: 3,
      metrics: [
        {
          id: 'sc-gn-outages',
          name: 'Outage Incidents',
          owner: 'Carla Benavides',
          note: 'Lower is better — storm hardening is under way at Gulf and Midwest substations.',
          weight: 2,
          polarity: 'lower_better',
          actual: fromRows('OutageIncidents', 'SUM', 'MonthDate'),
          target: 780,
          format: asNumber(),
          drillTo: calendar,
        },
        {
          id: 'sc-gn-outage-dur',
          name: 'Avg Outage Duration',
          owner: 'Russell Imamura',
          note: 'Lower is better — automated reclosers aim at a mean restoration under 180 minutes.',
          weight: 1.5,
          polarity: 'lower_better',
          actual: monthly('AvgOutageMinutes'),
          target: 185,
          format: asNumber(1),
          unitSuffix: 'min',
          drillTo: plantMap,
        },
      ],
    },
    {
      id: 'persp-gn-fleet',
      name: 'Fleet Capacity & Revenue',
      description: 'The capacity-factor corridor and market revenue',
      weight: 1.5,
      accentSlot: 2,
      metrics: [
        {
          id: 'sc-gn-capacity-factor',
          name: 'Grid Capacity Factor',
          owner: 'Leonie Marchetti',
          note: 'The 42% to 54% band balances baseload stability with renewable curtailment.',
          weight: 1.5,
          actual: fromTable('DailyGeneration', 'CapacityFactorPct', 'AVG', 'GenDate'),
          target: { value: 48, bandMin: 42, bandMax: 54 },
          ...IN_PERCENT,
          drillTo: sourceMix,
        },
        {
          id: 'sc-gn-revenue',
          name: 'Wholesale Grid Revenue',
          owner: 'Warren Adeyemi',
          note: 'Summer peak pricing gave strong margins at gas and hydro peakers.',
          weight: 1.5,
          actual: fromRows('TotalRevenue', 'SUM', 'MonthDate'),
          target: 750_000_000,
          format: asDollars(),
          drillTo: tree,
        },
      ],
    },
  ],
})

const dashboard = makeDashboardInsight({
  id: id('dashboard'),
  name: 'GridNova Generation & Reliability Board',
  description:
    'Executive board: generation KPI cards with sparklines, the scorecard, the renewable trend, the daily calendar and the two-level generation tree.',
  bands: [...executiveBands(kpis, [scorecard, renewables], calendar), band(TREE_PX, tree)],
})

const fleetMixDashboard = makeDashboardInsight({
  id: id('fleet-mix-dashboard'),
  name: 'GridNova Fleet Map & Source Mix Deep-Dive',
  description:
    "Fleet operations board: the two-level decomposition, the plant pin map, the scorecard's health ring and the quarterly source mix.",
  bands: [...rootCauseBands(tree, plantMap, scorecard), band(320, sourceMix)],
})

export const GRIDNOVA_INSIGHTS = [
  ...kpis,
  scorecard,
  tree,
  calendar,
  plantMap,
  renewables,
  sourceMix,
  dashboard,
  fleetMixDashboard,
]
