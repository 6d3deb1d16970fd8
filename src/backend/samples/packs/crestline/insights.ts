/*
 * Builds the pack's charts, cards and boards from two kinds of source: tables named by a string,
 * such as 'Leases', and the saved queries of queries.ts. Control runs once, from top to bottom,
 * when the module loads. The scorecard takes the finished map, charts, tree and calendar as its
 * drill targets, and the dashboard takes them all, so each constant has to stand above the ones
 * that use it. The figures on running leases agree only because the filters here and the WHERE
 * clauses of the queries name the same statuses.
 */
import { controlTowerBands } from '@/backend/samples/kit/dashboards'
import { PIN_CLUSTERS, US_STATE_CHOROPLETH } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { PROP_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { workbook } from './workbook'

const make = insightsOf(PROP_SLUG)

/**
 * The SQL of 'metro-rent' and 'portfolio-map' spells out the same two statuses by hand. Change
 * this list alone and the card and the scorecard would no longer match the map and the metro
 * chart.
 */
const RUNNING = ['Active', 'Renewed']

/**
 * Adds up a column that the queries have already summed and filtered by status, so the insights
 * that use it set no filter of their own. The field must match the SQL alias MonthlyRentRoll.
 */
const rentRoll = sumOf('MonthlyRentRoll', 'Monthly Rent Roll', asDollars())
const maintenanceSpend = sumOf('RepairCost', 'Maintenance Spend', asDollars())

/**
 * Works on raw lease rows, so it sums MonthlyRent and has to filter by status itself, where
 * rentRoll leaves both to the query.
 */
const kpi = make.kpi('kpi-rent-roll', {
  name: 'Monthly Portfolio Rent Roll',
  description: 'The monthly rent of all leases that run.',
  source: 'Leases',
  filters: [{ id: 'flt-active-leases', field: 'Status', operator: 'in', values: RUNNING, enabled: true }],
  measure: sumOf('MonthlyRent', 'Monthly Rent Roll', asDollars()),
})

/**
 * The query yields one row per maintenance request, as each request joins exactly one property.
 * RepairCost is therefore counted once on whichever field the tree splits, and every field listed
 * here must be a column of that query.
 */
const tree = make.tree('decomp-maint', {
  name: 'Maintenance Spend Root-Cause',
  description:
    'Two-level smart-split tree of repair cost across property type, category, metro and property.',
  source: queries['maint-decomp'],
  measure: maintenanceSpend,
  explainByFields: ['PropertyType', 'Metro', 'PropertyName', 'Category'],
  smartSplitField: 'Category',
})

const calendar = make.calendar('calendar-activity', {
  name: 'Daily Maintenance Activity',
  description:
    'Daily maintenance spend from 2024 to 2026, with the winter peaks of heating and plumbing work.',
  source: 'MaintenanceRequests',
  dateField: 'OpenedDate',
  measure: maintenanceSpend,
})

/**
 * The radius comes after both spreads so that 38 wins over a value either preset may hold. The
 * query returns one row per property, so summing rentRoll for a property just gives that row's
 * figure.
 */
const propertyMap = make.map('cluster-map', {
  name: 'Property Portfolio Locations',
  description: 'All 48 properties on a clustered, interactive map of the US.',
  source: queries['portfolio-map'],
  y: [rentRoll],
  x: 'PropertyName',
  tooltip: ['PropertyName', 'PropertyType', 'Metro', 'OccupancyPct'],
  mapConfig: { ...US_STATE_CHOROPLETH, ...PIN_CLUSTERS, clusterRadiusPx: 38 },
})

/**
 * A metro has one query row for each property type found there, and the measure adds these up
 * before the ranking. A metro with rows of 40,000 and 25,000 is ranked by 65,000.
 */
const metros = make.chart('metro-column', {
  name: 'Rent Roll by Metro',
  description:
    'The ten largest metro markets by the monthly rent of their active leases, and all others together.',
  visualType: 'bar',
  source: queries['metro-rent'],
  x: 'Metro',
  y: [rentRoll],
  sortBy: { target: 'y', direction: 'desc', topN: 10 },
})

/**
 * Months come from the lease's start date, and the query has no status filter, so leases that have
 * ended count too. Its total is thus not comparable with the scorecard's collected rent, which
 * covers running leases only.
 */
const collections = make.chart('rent-area', {
  name: 'Rent of New Leases by Month',
  description:
    'The monthly rent collected from the leases that began in each month, with the summer leasing season standing out.',
  visualType: 'area',
  source: queries['monthly-rent'],
  x: 'Month',
  y: [sumOf('CollectedRent', 'Collected Rent', asDollars())],
})

/**
 * Sums one column of the scorecard's own source, Leases. The filters follow the spread so that
 * they replace any that fromRows may set, and 'as const' keeps the operator the literal 'in'
 * instead of a plain string. These filters name a 'column', while those of the rent-roll card name
 * a 'field' and carry an id, so the two shapes can't be swapped.
 */
const sumOverRunningLeases = (field: string) => ({
  ...fromRows(field, 'SUM'),
  filters: [{ column: 'Status', operator: 'in' as const, values: RUNNING }],
})

/**
 * Metrics read Leases unless fromOther or fromCell names another source. Goals take three forms: a
 * bare number for rents and NOI, a band for occupancy, and 'atMost' where less is better.
 * Occupancy averages one percentage per property, whatever its size: 10 units at 100% and 20 at
 * 50% give 75%, not the 66.7% of all units. The NOI metric is tied to the address F2, so a layout
 * change that moves that figure in the workbook must be followed here and in the note.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Portfolio & Property Performance Scorecard',
  description:
    'Executive scorecard joining rent roll, collected rent, the occupancy target band, maintenance spend, the resolution service level and the NOI read live from the workbook.',
  source: 'Leases',
  periodLabel: 'US Property Portfolio · FY 2024–2026',
  perspectives: {
    'persp-prop-revenue': {
      name: 'Leasing & Rent Roll',
      description: 'Recurring rent of the active leases, and its collection, over all 48 properties',
      weight: 2,
      metrics: {
        'sc-prop-rent-roll': {
          name: 'Monthly Rent Roll',
          owner: 'Vivian Ashford',
          note: 'Rents on active and renewed leases are led by the Sunbelt and industrial markets.',
          weight: 2,
          actual: sumOverRunningLeases('MonthlyRent'),
          target: 2_400_000,
          format: asDollars(),
          drillTo: metros,
        },
        'sc-prop-collected-rent': {
          name: 'Monthly Collected Rent',
          owner: 'Desmond Okoro',
          note: 'Collections run close to 98% of billed rent, carried by Tier A tenants.',
          weight: 1.5,
          actual: sumOverRunningLeases('CollectedRent'),
          target: 2_350_000,
          format: asDollars(),
          drillTo: collections,
        },
      },
    },
    'persp-prop-ops': {
      name: 'Occupancy & Maintenance Ops',
      description: 'Occupancy inside its target range, repair costs held down, tickets closed on time',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-prop-occupancy': {
          name: 'Portfolio Occupancy Rate',
          owner: 'Noelle Carrasco',
          note: 'The 89% to 95% band trades steady cash flow against units taken out for renovation.',
          weight: 2,
          actual: fromOther(queries['portfolio-map'], 'OccupancyPct', 'AVG'),
          target: { value: 92, bandMin: 89, bandMax: 95 },
          priorBinding: { kind: 'static', value: 89.4 },
          ...IN_PERCENT,
          drillTo: propertyMap,
        },
        'sc-prop-maint-spend': {
          name: 'Total Maintenance Spend',
          owner: 'Grant Halvorsen',
          note: 'Lower is better — buildings older than 1995 cost the most in winter heating and roofing work.',
          weight: 2,
          actual: fromOther('MaintenanceRequests', 'RepairCost', 'SUM', 'OpenedDate'),
          target: { atMost: 1_900_000 },
          format: asDollars(),
          drillTo: tree,
        },
        'sc-prop-resolution-days': {
          name: 'Ticket Resolution Days',
          owner: 'Sana Qureshi',
          note: 'Lower is better — emergencies close in a little over two days, routine work in about four and a half.',
          weight: 1.5,
          actual: fromOther('MaintenanceRequests', 'ResolutionDays', 'AVG', 'OpenedDate'),
          target: { atMost: 4 },
          ...measuredIn('days', asNumber(1)),
          drillTo: calendar,
        },
      },
    },
    'persp-prop-valuation': {
      name: 'NOI & Asset Valuation',
      description: 'Net operating income, computed live by the cap-rate valuation workbook',
      weight: 1.5,
      accentSlot: 1,
      metrics: {
        'sc-prop-noi': {
          name: 'Projected Annual NOI',
          owner: 'Theodore Lindgren',
          note: "Read live from the workbook's cell F2, the 3.5% rent escalation included.",
          weight: 2,
          actual: fromCell(workbook, 'F2'),
          target: 19_000_000,
          priorBinding: { kind: 'static', value: 18_850_000 },
          format: asDollars(),
          drillTo: workbook,
        },
      },
    },
  },
})

/**
 * Takes every insight declared above, the metro chart as the map's partner in 'pair' and the
 * new-lease rents as the single chart.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'Crestline Real Estate Portfolio Board',
  description:
    'Executive board: the scorecard, the rent-roll card, the rent of new leases, the clustered property map, the largest metros, the maintenance calendar and the two-level root-cause tree.',
  bands: controlTowerBands({
    scorecard,
    kpi,
    chart: collections,
    pair: [propertyMap, metros],
    calendar,
    tree,
  }),
})

/**
 * Eight entries, the number that insightCount in pack.ts repeats by hand.
 */
export const insights = [kpi, tree, calendar, propertyMap, metros, collections, scorecard, dashboard]
