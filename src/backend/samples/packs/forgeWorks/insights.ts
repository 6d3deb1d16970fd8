/*
 * Builds the eight insights of one manufacturing pack and exports them as a list. A factory bound
 * to the pack's slug makes each item from a table name or a saved query, plus measures that name
 * columns of that source. The single visuals come first, because the scorecard's metrics hold them
 * as drill targets and the dashboard then lays out both the visuals and the scorecard. Since these
 * are module-level constants, moving the scorecard above a visual it drills to would fail when the
 * module loads. The workbook is a drill target as well, but it stays outside the exported list.
 */
import { controlTowerBands } from '@/backend/samples/kit/dashboards'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asCompact, asDollars, asNumber, asPercent, averageOf, sumOf } from '@/backend/samples/kit/measures'
import { fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { MFG_SLUG } from '@/backend/samples/packs/slugs'
import { MFG_INSPECTORS as owners } from './plants'
import { queries } from './queries'
import { workbook } from './workbook'

/**
 * Binding the slug once keeps every item below in the same pack. Short ids such as 'scorecard' and
 * 'dashboard' occur in other packs too, so the slug is what sets them apart.
 */
const make = insightsOf(MFG_SLUG)

/**
 * Shared by the calendar and the plant map, which works because ProductionRuns has a UnitsProduced
 * column and the global-plants query gives its total that same alias. Renaming either one breaks
 * the visual that reads it.
 */
const unitsProduced = sumOf('UnitsProduced', 'Units Produced', asCompact())

/**
 * Averages over run rows, not over plants, so a plant with more runs weighs more in the result.
 */
const kpi = make.kpi('kpi-oee', {
  name: 'Average Plant OEE %',
  description: 'Fleet-wide overall equipment effectiveness across all 16 plants.',
  source: 'ProductionRuns',
  measure: averageOf('OeePct', 'Average OEE %', asPercent()),
  trendDateField: 'RunDate',
})

/**
 * The measure adds the scrap cost of inspections, one source row per inspection, so runs that were
 * never inspected add nothing here. The explain-by names must match columns selected by
 * scrap-decomp, and the split field is one of them.
 */
const tree = make.tree('decomp-scrap', {
  name: 'Scrap Cost & Defect Root-Cause',
  description:
    'Two-level smart-split tree of inspection scrap cost across plant, defect category, line, shift and supplier.',
  source: queries['scrap-decomp'],
  measure: sumOf('ScrapCost', 'Inspection Scrap Cost', asDollars()),
  explainByFields: ['PlantName', 'LineName', 'Shift', 'DefectCategory', 'SupplierName'],
  smartSplitField: 'DefectCategory',
})

const calendar = make.calendar('calendar-runs', {
  name: 'Daily Production Run Output',
  description:
    'Daily units over the three shifts, with the weekday cadence and the third-quarter maintenance dips.',
  source: 'ProductionRuns',
  dateField: 'RunDate',
  measure: unitsProduced,
})

/**
 * The query returns one row per plant, so summing the units again leaves each plant's total
 * unchanged. City names repeat around the world, London for example, which is why Country is given
 * to settle which city is meant. The tooltip fields are the query's output aliases, not table
 * columns.
 */
const plantMap = make.map('world-plant-map', {
  name: 'Global Plant Output & Defect Bubbles',
  description: 'The worldwide manufacturing footprint: bubbles sized by output, with OEE and defects.',
  source: queries['global-plants'],
  y: [unitsProduced],
  tooltip: ['PlantName', 'Country', 'AvgOeePct', 'TotalDefects'],
  mapConfig: {
    scope: 'world',
    mode: 'bubbles',
    basemap: 'offline_vector',
    latField: 'Latitude',
    lonField: 'Longitude',
    locationField: 'City',
    locationRole: 'city',
    disambiguateCountryField: 'Country',
    showBubbleLabels: false,
    showRegionLabels: false,
  },
})

/**
 * Each month and region is a single row in the query, so averaging AvgOeePct for a point gives
 * back that row's value, already rounded to one decimal. Dropping the Region colour would turn
 * each point into an unweighted average of regional averages.
 */
const oeeTrend = make.chart('monthly-oee-line', {
  name: 'Monthly OEE % Trend',
  description: 'The monthly OEE of each region over three years.',
  visualType: 'line',
  source: queries['monthly-oee'],
  x: 'Month',
  color: 'Region',
  y: [averageOf('AvgOeePct', 'Avg OEE %', asPercent())],
})

/**
 * The query already groups by plant and shift, so each cell takes one row: 16 plants by three
 * shifts make 48 cells at most.
 */
const pivot = make.pivot('plant-shift-pivot', {
  name: 'Plant × Shift Scrap & Downtime',
  description: 'Scrap cost over the 16 plants and the three shifts.',
  source: queries['plant-shift'],
  measure: sumOf('ScrapCost', 'Scrap Cost', asDollars()),
  rowFields: ['PlantName'],
  columnFields: ['Shift'],
})

/**
 * Metrics read columns of ProductionRuns directly and use RunDate as their date. Targets take
 * three forms: a plain number for OEE and units, atMost where lower is better, and a value with a
 * band where both extremes are bad. The figures hang together: 1,500,000 units over the pack's
 * 2,400 runs is 625 a run, inside the 560 to 720 band, so moving one target calls for a look at
 * the other. Owners are picked by position from the inspector list, so reordering that list
 * reassigns the metrics.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Manufacturing Excellence Scorecard',
  description:
    'Four-pillar balanced scorecard of OEE, output, scrap cost, downtime, the utilization band and unit cost across the 16 plants.',
  source: 'ProductionRuns',
  periodLabel: 'Global Fleet · FY 2024–2026',
  perspectives: {
    'persp-mfg-efficiency': {
      name: 'Operational Efficiency',
      description: 'Equipment effectiveness and throughput across the 48 lines',
      weight: 2,
      metrics: {
        'sc-mfg-oee': {
          name: 'Fleet Average OEE %',
          owner: owners[3],
          note: 'Tokyo and Munich lead the fleet; Detroit and Monterrey have a retrofit scheduled for Q1.',
          weight: 2,
          actual: fromRows('OeePct', 'AVG', 'RunDate'),
          target: 88,
          ...IN_PERCENT,
          drillTo: oeeTrend,
        },
        'sc-mfg-units-produced': {
          name: 'Total Units Produced',
          owner: owners[0],
          note: 'Output tracks the annual capacity plan.',
          actual: fromRows('UnitsProduced', 'SUM', 'RunDate'),
          target: 1_500_000,
          format: asCompact(),
          drillTo: calendar,
        },
      },
    },
    'persp-mfg-quality': {
      name: 'Quality & Zero-Defect',
      description: 'Containing scrap cost and reducing unplanned downtime',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-mfg-scrap-cost': {
          name: 'Total Scrap Cost',
          owner: owners[1],
          note: 'Lower is better — Tolerance Drift on the Night shift causes most of the variance. Counted by run: the tree adds up the inspections instead.',
          weight: 2,
          actual: fromRows('ScrapCost', 'SUM', 'RunDate'),
          target: { atMost: 3_200_000 },
          format: asDollars(),
          drillTo: tree,
        },
        'sc-mfg-downtime': {
          name: 'Avg Run Downtime',
          owner: owners[5],
          note: 'Lower is better — predictive spindle alerts are being rolled out to the Midwest plants.',
          weight: 1.5,
          actual: fromRows('DowntimeMinutes', 'AVG', 'RunDate'),
          target: { atMost: 55 },
          ...measuredIn('min', asNumber(1)),
          drillTo: pivot,
        },
      },
    },
    'persp-mfg-capacity': {
      name: 'Capacity & Utilization',
      description: 'Batch sizes inside a target band: neither under-used nor worn by heat',
      metrics: {
        'sc-mfg-batch-utilization': {
          name: 'Avg Batch Size (Target Band)',
          owner: owners[2],
          note: 'The band of 560 to 720 units a run balances OEE against die overheating.',
          actual: fromRows('UnitsProduced', 'AVG', 'RunDate'),
          target: { value: 640, bandMin: 560, bandMax: 720 },
          ...measuredIn('units', asNumber()),
          drillTo: plantMap,
        },
      },
    },
    'persp-mfg-cost': {
      name: 'Cost & Margin',
      description: 'Unit manufacturing cost, tied to the financial reduction model',
      weight: 1.5,
      accentSlot: 1,
      metrics: {
        'sc-mfg-unit-cost': {
          name: 'Average Unit Cost',
          owner: owners[4],
          note: 'Lower is better — renegotiated alloy prices keep unit cost near its target.',
          weight: 1.5,
          actual: fromRows('UnitCost', 'AVG', 'RunDate'),
          target: { atMost: 48 },
          format: asDollars(2),
          drillTo: workbook,
        },
      },
    },
  },
})

/**
 * The two spans add up to 12, so widening one of the pair means narrowing the other by as much.
 * The scorecard passed here is the same object that is exported below, as are the visuals.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'ForgeWorks Manufacturing & Quality Board',
  description:
    'Executive plant-operations board: the scorecard, the OEE card with its sparkline, the plant bubble map, the monthly OEE trend, the shift scrap pivot, the daily production calendar and the two-level defect tree.',
  bands: controlTowerBands({
    scorecard,
    kpi,
    chart: oeeTrend,
    // The plants' names need room.
    pair: [
      { insight: plantMap, colSpan: 5 },
      { insight: pivot, colSpan: 7 },
    ],
    calendar,
    tree,
  }),
})

/**
 * The length of this list has to agree with the insightCount of 8 declared in the pack's
 * definition.
 */
export const insights = [kpi, tree, calendar, plantMap, oeeTrend, pivot, scorecard, dashboard]
