/*
 * Builds the GridNova charts, scorecard and dashboards over the saved queries and the
 * DailyGeneration table. Single insights are declared first because the scorecard's drillTo fields
 * hold the objects themselves, and the dashboards then arrange those same objects in bands. Moving
 * a dashboard or the scorecard above something it uses would fail when the module loads. Field
 * names are plain strings that must match the columns or aliases of the chosen source.
 */
import { band, executiveBands, rootCauseBands, TREE_PX } from '@/backend/samples/kit/dashboards'
import { US_STATE_CHOROPLETH, wholeQuarters } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asCompact, asDollars, asNumber, asPercent, averageOf, sumOf } from '@/backend/samples/kit/measures'
import { fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { GRIDNOVA_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'

/**
 * One factory bound to the pack's slug makes every insight below, so the ids passed to it are
 * short local names.
 */
const make = insightsOf(GRIDNOVA_SLUG)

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

/**
 * The capacity KPI reads the raw table because gen-decomp doesn't select CapacityFactorPct. It is
 * a mean over rows, so a small plant's day counts as much as a large one's.
 */
const kpis = [
  make.kpi('kpi-generation', {
    name: 'Total Grid Generation (MWh)',
    description: 'Total electricity generated across the solar, wind, hydro, gas and nuclear plants.',
    source: queries['gen-decomp'],
    measure: sumOf('OutputMWh', 'Total MWh Generated', asCompact()),
    trendDateField: 'GenDate',
  }),
  make.kpi('kpi-gen-revenue', {
    name: 'Wholesale Generation Revenue',
    description: 'Total wholesale market revenue of all dispatched plants, with its monthly trend.',
    source: queries['gen-decomp'],
    measure: sumOf('GenerationRevenue', 'Generation Revenue', asDollars()),
    trendDateField: 'GenDate',
  }),
  make.kpi('kpi-capacity-factor', {
    name: 'Avg Fleet Capacity Factor %',
    description: 'Mean fleet-wide capacity factor across renewable and thermal units.',
    source: 'DailyGeneration',
    measure: averageOf('CapacityFactorPct', 'Avg Capacity Factor %', asPercent()),
    trendDateField: 'GenDate',
  }),
]

/**
 * All four fields are columns of gen-decomp, and the smart split must be one of them. That query
 * has one row per generation record, so sums at each level count a record once.
 */
const tree = make.tree('decomp-generation', {
  name: 'Generation MWh Root-Cause Explorer',
  description: 'Breaks generation down by energy source, grid zone, plant and dispatch status.',
  source: queries['gen-decomp'],
  measure: sumOf('OutputMWh', 'Generation MWh', asCompact()),
  explainByFields: ['EnergySource', 'GridZoneName', 'PlantName', 'DispatchStatus'],
  smartSplitField: 'GridZoneName',
})

/**
 * Date and output are both in DailyGeneration, so no join is needed; several plants may report on
 * one day, hence the sum.
 */
const calendar = make.calendar('calendar-generation', {
  name: 'Daily Grid Generation (MWh)',
  description: 'Daily output, with the summer cooling peaks and the winter heating surges.',
  source: 'DailyGeneration',
  dateField: 'GenDate',
  measure: sumOf('OutputMWh', 'MWh', asCompact()),
})

/**
 * The query already returns one row per plant, so the sum leaves TotalMWh as it is. In mapConfig
 * the spread comes first so that mode: 'points' wins over a mode in the shared settings.
 */
const plantMap = make.map('plant-pin-map', {
  name: 'Power Plant Fleet Locations',
  description: 'The solar, wind, hydro, gas and nuclear plants on a map of the US.',
  source: queries['plant-map'],
  y: [sumOf('TotalMWh', 'Total MWh', asCompact())],
  color: 'EnergySource',
  x: 'PlantName',
  tooltip: ['PlantName', 'EnergySource', 'GridZoneName', 'State', 'NameplateMW'],
  colorConfig: SOURCE_COLORS,
  mapConfig: { ...US_STATE_CHOROPLETH, mode: 'points', latField: 'Latitude', lonField: 'Longitude' },
})

/**
 * Hydro counts as renewable through its IsRenewable flag and nuclear doesn't. The query has one
 * row per month, so the sum changes nothing.
 */
const renewables = make.chart('area-renewable', {
  name: 'Monthly Renewable Output Trend',
  description: 'Monthly clean-energy output of solar, wind and hydro from 2024 to 2026.',
  visualType: 'area',
  source: queries['monthly-renewable'],
  x: 'Month',
  y: [sumOf('RenewableMWh', 'Renewable MWh', asCompact())],
})

/**
 * The filter works on the same Quarter column as the x axis. The color keys must equal the
 * EnergySource names written by the seeder, or a source no longer matches its color.
 */
const sourceMix = make.chart('stacked-mix', {
  name: 'Generation Mix by Source × Quarter',
  description: 'Quarterly generation, stacked by the five energy sources.',
  visualType: 'stacked_bar',
  source: queries['source-quarter'],
  filters: wholeQuarters('flt-gridnova-whole-quarters', 'Quarter'),
  x: 'Quarter',
  y: [sumOf('TotalMWh', 'Generation MWh', asCompact())],
  color: 'EnergySource',
  colorConfig: SOURCE_COLORS,
})

/**
 * Averages the monthly rows with equal weight: shares of 40% and 50% give 45%, whatever each
 * month's output. It suits rates; totals use SUM instead.
 */
const monthly = (field: string) => fromRows(field, 'AVG', 'MonthDate')

/**
 * Weights are set on two levels, for perspectives and for the metrics in them. Targets take three
 * forms: a plain number, atMost as a ceiling where lower is better, such as 780 outages, and a
 * value with a band, such as 48 within 42 to 54. Most metrics read the monthly rows of
 * grid-scorecard, but the capacity factor goes to DailyGeneration through fromOther, so it
 * averages single records and not months. Each drillTo names an insight declared above.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Grid Reliability & Clean Energy Scorecard',
  description:
    'Utility scorecard of generation, renewable share, outage frequency, restoration time, the capacity-factor band and wholesale revenue.',
  source: queries['grid-scorecard'],
  periodLabel: '8 US Grid Zones · FY 2024–2026',
  perspectives: {
    'persp-gn-clean': {
      name: 'Generation & Clean Energy',
      description: 'Dispatch volume and the zero-carbon share',
      weight: 2,
      metrics: {
        'sc-gn-mwh': {
          name: 'Total Generation MWh',
          owner: 'Annika Solberg',
          note: 'Summer peak dispatch in the Texas and western zones drives cumulative output.',
          weight: 1.5,
          actual: fromRows('TotalMWh', 'SUM', 'MonthDate'),
          target: 13_500_000,
          ...measuredIn('MWh', asCompact()),
          drillTo: tree,
        },
        'sc-gn-renewable-share': {
          name: 'Renewable Energy Share',
          owner: 'Tobias Mwangi',
          note: 'Solar and wind additions of 2025 and 2026 raised the renewable mix each summer.',
          weight: 2,
          actual: monthly('RenewableSharePct'),
          target: 42,
          ...IN_PERCENT,
          drillTo: renewables,
        },
      },
    },
    'persp-gn-reliability': {
      name: 'Grid Reliability & Resilience',
      description: 'Containing outages and restoring substations fast',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-gn-outages': {
          name: 'Outage Incidents',
          owner: 'Carla Benavides',
          note: 'Lower is better — storm hardening is under way at Gulf and Midwest substations.',
          weight: 2,
          actual: fromRows('OutageIncidents', 'SUM', 'MonthDate'),
          target: { atMost: 780 },
          format: asNumber(),
          drillTo: calendar,
        },
        'sc-gn-outage-dur': {
          name: 'Avg Outage Duration',
          owner: 'Russell Imamura',
          note: 'Lower is better — automated reclosers aim at a mean restoration under 180 minutes.',
          weight: 1.5,
          actual: monthly('AvgOutageMinutes'),
          target: { atMost: 185 },
          ...measuredIn('min', asNumber(1)),
          drillTo: plantMap,
        },
      },
    },
    'persp-gn-fleet': {
      name: 'Fleet Capacity & Revenue',
      description: 'The capacity-factor corridor and market revenue',
      weight: 1.5,
      metrics: {
        'sc-gn-capacity-factor': {
          name: 'Grid Capacity Factor',
          owner: 'Leonie Marchetti',
          note: 'The 42% to 54% band balances baseload stability with renewable curtailment.',
          weight: 1.5,
          actual: fromOther('DailyGeneration', 'CapacityFactorPct', 'AVG', 'GenDate'),
          target: { value: 48, bandMin: 42, bandMax: 54 },
          ...IN_PERCENT,
          drillTo: sourceMix,
        },
        'sc-gn-revenue': {
          name: 'Wholesale Grid Revenue',
          owner: 'Warren Adeyemi',
          note: 'Summer peak pricing gave strong margins at gas and hydro peakers.',
          weight: 1.5,
          actual: fromRows('TotalRevenue', 'SUM', 'MonthDate'),
          target: 750_000_000,
          format: asDollars(),
          drillTo: tree,
        },
      },
    },
  },
})

/**
 * executiveBands returns several bands, which are spread so that the tree's own band can follow
 * them in the same flat list.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'GridNova Generation & Reliability Board',
  description:
    'Executive board: generation KPI cards with sparklines, the scorecard, the renewable trend, the daily calendar and the two-level generation tree.',
  bands: [...executiveBands(kpis, [scorecard, renewables], calendar), band(TREE_PX, tree)],
})

/**
 * The tree and the scorecard are the same objects as on the executive board, so a change to either
 * shows on both.
 */
const fleetMixDashboard = make.dashboard('fleet-mix-dashboard', {
  name: 'GridNova Fleet Map & Source Mix Deep-Dive',
  description:
    "Fleet operations board: the two-level decomposition, the plant pin map, the scorecard's health ring and the quarterly source mix.",
  bands: [...rootCauseBands(tree, plantMap, scorecard), band(320, sourceMix)],
})

/**
 * Three KPIs, six other insights and two dashboards make 11, the insightCount stated in the pack;
 * adding one here means raising that number. The dashboards come after everything they contain.
 */
export const insights = [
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
