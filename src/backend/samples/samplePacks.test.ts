/*
 * Checks the sample packs against their own descriptions and against the app's query, insight and
 * worksheet code. A first group runs for each pack in the library: its data, saved queries,
 * insights and workbook must agree with one another. The tests after it pin known figures, compare
 * planned numbers with the rows, and check what a reset or a second opening does to edited items.
 * Most go through openPack, which opens a pack on a new test page and hands back its content with
 * a function to run SQL.
 */
import { describe, expect, test } from 'vitest'
import { InsightStore } from '@/backend/insights/insightStore'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import { emitSqlFromIr } from '@/shared/designer/emit/emitSqlFromIr'
import { buildScorecardResult } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { InsightSource } from '@/shared/insights/insightSource'
import { classifyFields } from '@/shared/insights/recognition/classifyFields'
import { guessDateColumn, guessFigures } from '@/shared/insights/scorecard/guessFigures'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { ScorecardTableSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import { generateScorecardSql } from '@/shared/insights/scorecardSql/generateScorecardSql'
import { buildStarterScorecardConfig } from '@/shared/insights/starters/buildStarterScorecardConfig'
import { metricOf } from '@/shared/insights/testing/testMetrics'
import { makeCellKey } from '@/shared/worksheets/cellRange'
import { parseQualifiedCellRef } from '@/shared/worksheets/references'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { getCellDisplayScalar, getCellDisplayText } from '@/shared/worksheets/worksheetCell'
import { getAllSamplePacks } from './samplePacks'

isolateStorage()

/**
 * Opens a pack as a user would and collects what came with it. The queries, insights and workbook
 * are snapshots from just after opening; findInsight reads the list again, so use that one to see
 * later changes. The workbook is null for a pack without a worksheet.
 */
const openPack = async (packId: string) => {
  const { workbench, services } = createTestPage()
  const { profile, catalog } = await workbench.samples.open(packId)
  const [sheet] = await workbench.worksheets.list(profile.id)
  // Fails the test at once on a query error, with the SQL as the message. Only the first result
  // set is returned, and a statement that yields none gives empty columns and rows.
  const run = async (sql: string) => {
    const { error, resultSets } = await workbench.query.execute({ connectionId: profile.id, sql, maxRows: 0 })
    expect(error, sql).toBeUndefined()
    return { columns: resultSets[0]?.columns.map(({ name }) => name) ?? [], rows: resultSets[0]?.rows ?? [] }
  }
  return {
    workbench,
    catalog,
    run,
    findInsight: async (id: string) =>
      (await workbench.insights.list(profile.id)).find((insight) => insight.id === id),
    queries: await workbench.savedQueries.list(profile.id),
    insights: await workbench.insights.list(profile.id),
    workbook: sheet ? await services.worksheetStore.get(sheet.id) : null,
  }
}

/** Every column that some settings name, however deep. */
const fieldsIn = (settings: unknown): string[] =>
  typeof settings === 'object' && settings !== null
    ? Object.entries(settings).flatMap(([key, value]) =>
        typeof value === 'string' && /^(field|column|\w+Field)$/.test(key) ? [value] : fieldsIn(value),
      )
    : []

/**
 * Gives SQL that yields the columns of a source, whichever kind it is: a table is selected whole,
 * a saved query uses the snapshot held in the source, and the remaining kind carries its own SQL.
 */
const sqlOf = (source: InsightSource | ScorecardTableSource): string =>
  source.kind === 'table'
    ? `SELECT * FROM ${source.tableName}`
    : source.kind === 'saved_query'
      ? source.sqlSnapshot
      : source.sql

/**
 * Finds a cell by a reference such as 'Products Data'!B52. A reference without a sheet name, such
 * as F4, is looked up in the first sheet. An unknown sheet or an empty cell gives undefined, while
 * a reference that can't be parsed throws.
 */
const cellOf = (workbook: WorkbookDocument | null, reference: string) => {
  const { sheetName, row, col } = parseQualifiedCellRef(reference)!
  const sheet = sheetName ? workbook?.sheets.find(({ name }) => name === sheetName) : workbook?.sheets[0]
  return sheet?.cells[makeCellKey(row, col)]
}

describe.each(getAllSamplePacks())('$name', (pack) => {
  test('each canvas returns the rows of its query', async () => {
    const { run, queries } = await openPack(pack.id)
    // Rows are compared as sorted JSON, so the order of the rows doesn't matter, but the order of
    // the columns within a row does.
    const read = async (sql: string) => (await run(sql)).rows.map((row) => JSON.stringify(row)).sort()
    for (const { name, sql, queryGraphIr } of queries)
      if (queryGraphIr) expect(await read(emitSqlFromIr(queryGraphIr)), name).toEqual(await read(sql))
  })

  test('holds what its card says, and every query of it answers', async () => {
    const { catalog, run, queries, insights, workbook } = await openPack(pack.id)
    // Both lists are sorted, so the pack may name its tables in any order, but one too many or too
    // few fails.
    expect(catalog.tables.map(({ name }) => name).sort()).toEqual(pack.tableNames.toSorted())
    expect([catalog.views.length, queries.length, insights.length, workbook !== null]).toEqual([
      pack.viewCount,
      pack.queryCount,
      pack.insightCount,
      pack.hasWorksheet,
    ])
    // The default insight must come first in the list and be a dashboard.
    expect(insights[0]).toMatchObject({ id: pack.defaultInsightId, visualType: 'dashboard' })
    // SQLite returns one row here for each row whose foreign key points at nothing, so an empty
    // result means that the references hold.
    expect((await run('SELECT * FROM pragma_foreign_key_check')).rows).toEqual([])
    for (const sql of [
      ...queries.map(({ sql }) => sql),
      ...catalog.views.map(({ name }) => `SELECT * FROM ${name}`),
    ]) {
      // Saved queries and views must both pass the check for read-only statements and return at
      // least one row, so no sample opens on an empty result.
      expect(isReadOnlySelectSql(sql, 'sqlite'), sql).toEqual({ ok: true })
      expect((await run(sql)).rows.length, sql).toBeGreaterThan(0)
    }
  })

  test('its saved work names only columns, cells and items that exist', async () => {
    const { run, insights, workbook } = await openPack(pack.id)
    // Runs the source and expects its columns to include each one that the settings name. Settings
    // like { valueField: 'Amount', dateWindow: { dateField: 'OrderDate', preset: 'ytd' } } ask for
    // Amount and OrderDate; the preset is passed over because its key isn't that of a field.
    const expectColumns = async (source: InsightSource | ScorecardTableSource, settings: unknown) =>
      expect((await run(sqlOf(source))).columns).toEqual(expect.arrayContaining(fieldsIn(settings)))

    // A metric on a worksheet cell needs a number in that cell. One on the primary dataset is
    // checked against the source of its insight, any other against its own source. Drill targets
    // must lead to an insight or worksheet of the same pack.
    const checkMetric = async (metric: ScorecardMetric, { source }: InsightDefinition) => {
      const { actualSource: actual, drillTarget: target } = metric
      if (actual.kind === 'worksheet_cell')
        expect(getCellDisplayScalar(cellOf(workbook, actual.cellA1)).kind).toBe('number')
      else await expectColumns(actual.kind === 'primary_dataset' ? source : actual, metric)
      if (target?.kind === 'insight') expect(insights.map(({ id }) => id)).toContain(target.insightId)
      if (target?.kind === 'worksheet') expect(target.worksheetId).toBe(workbook?.id)
    }

    // The scorecard and the tiles are taken out before the rest is checked, because a metric may
    // read from another source than its insight does, and its columns would then be sought in the
    // wrong result.
    for (const { scorecardConfig, tiles = [], ...insight } of insights) {
      await expectColumns(insight.source, insight)
      for (const metric of scorecardConfig?.metrics ?? []) await checkMetric(metric, insight)
      for (const tile of tiles) expect(insights.map(({ id }) => id)).toContain(tile.sourceInsightId)
    }
    // Without a workbook the list is empty and the check passes.
    const cells = workbook?.sheets.flatMap((sheet) => Object.values(sheet.cells)) ?? []
    expect(cells.filter((cell) => getCellDisplayScalar(cell).kind === 'error')).toEqual([])
  })

  test('no scorecard sets a total of all years against last year', async () => {
    // Seeds the stores directly without opening the pack, since this test needs the insights but
    // no database rows.
    const { services } = createTestPage()
    const stores = {
      queries: services.savedQueryStore,
      insights: services.insightStore,
      worksheets: services.worksheetStore,
      brandKits: services.brandKitStore,
      sandboxes: services.savedSandboxStore,
    }
    await pack.seedFactoryItems(stores, { resetFactoryItems: true })
    // Read through a new store instead of the one that was seeded, so the count covers what
    // another store instance can see.
    const seeded = new InsightStore().list(pack.connectionId)
    expect(seeded).toHaveLength(pack.insightCount)
    for (const metric of seeded.flatMap(({ scorecardConfig }) => scorecardConfig?.metrics ?? [])) {
      const { name, actualSource: actual, priorBinding } = metric
      // A worksheet cell holds a finished number and has no aggregation to check. Metrics with
      // another kind of prior value, or none, are passed over as well.
      if (priorBinding?.kind !== 'previous_period' || actual.kind === 'worksheet_cell') continue
      // A sum over all rows grows with the years while the previous period covers just one. With
      // 100 in each of three years, a sum would set 300 against 100; an average stays on the same
      // scale.
      expect(actual.aggregation, name).toBe('AVG')
    }
  })

  test('what is proposed for its tables is no key, and the builder and the scorecard agree on it', async () => {
    const { catalog, run } = await openPack(pack.id)
    for (const { name: tableName, columns } of [...catalog.tables, ...catalog.views]) {
      const { rows } = await run(`SELECT * FROM ${tableName}`)
      // Two sets of proposals are gathered for each table and view: the starter scorecard's
      // bindings, which also look at the rows, and the guessed figures, which go by the columns
      // alone.
      const { singleQueryBindings: bindings } = buildStarterScorecardConfig(classifyFields(columns, rows))
      const dateField = guessDateColumn(columns)
      const figures = guessFigures(columns)
      const keys = columns.filter(({ isPrimaryKey, isForeignKey }) => isPrimaryKey || isForeignKey)
      // A count may use a key, because counting keys is sensible where adding or averaging them is
      // not.
      const added = figures.filter(({ aggregation }) => aggregation !== 'COUNT')
      const proposed = [...added.map(({ valueColumn }) => valueColumn), ...Object.values(bindings ?? {})]
      expect(keys.map(({ name }) => name).filter((name) => proposed.includes(name))).toEqual([])
      // The comparison below needs a date column and at least one figure. Tables without them have
      // been checked for keys by now, so nothing is lost by going on.
      if (!dateField || figures.length === 0) continue

      const dateWindow = { dateField, preset: 'ytd' } as const
      // The metric takes its column's name, so that MetricName in the SQL result can be matched
      // with the name on the scorecard side.
      const metrics = figures.map((figure) => ({ ...figure, metricName: figure.valueColumn }))
      const params = { tableName, dateColumn: dateField, preset: 'ytd', metrics } as const
      // The same figures are worked out twice over the same year-to-date window: here by generated
      // SQL in the database, below by the scorecard engine from the rows in memory.
      const built = await run(generateScorecardSql('sqlite', { templateKind: 'period_over_period', params }))
      const defined = figures.map(({ valueColumn: valueField, aggregation }) => {
        const source = { kind: 'primary_dataset', valueField, aggregation, dateWindow } as const
        // The prior value uses the same date field and preset as the actual one, so both sides
        // compare like periods.
        return metricOf(valueField, source, { priorBinding: { kind: 'previous_period', ...dateWindow } })
      })
      const { flatMetrics } = buildScorecardResult({
        rows,
        config: { mode: 'multi_metric', metrics: defined },
      })
      // Rounds to whole cents, so that floating-point noise between the two ways doesn't count:
      // 12.3400001 and 12.34 both become 1234. A value that isn't a number becomes false, so an
      // empty result on one side must be empty on the other.
      const inCents = (value: unknown) => typeof value === 'number' && Math.round(value * 100)
      expect(flatMetrics.map(({ name, actual, prior }) => [name, inCents(actual), inCents(prior)])).toEqual(
        built.rows.map((row) => [row.MetricName, inCents(row.ActualValue), inCents(row.PriorValue)]),
      )
    }
  })
})

test('a generated company comes out the same each time, and a reset takes back what was edited', async () => {
  const { workbench, run, insights, findInsight } = await openPack('financial-banking')
  // Kept from before the edit. After the reset the generated rows must equal these, which holds
  // only if generation gives the same values on each run.
  const loans = await run('SELECT * FROM Loans')
  await run('UPDATE Loans SET PrincipalAmount = 0')
  await workbench.insights.rename(insights[0]!.id, 'Mine')
  // Undoes both edits, as it rewrites the database file and seeds the items with resetFactoryItems
  // on.
  await workbench.samples.reset('financial-banking')
  expect(await run('SELECT * FROM Loans')).toEqual(loans)
  expect(await findInsight(insights[0]!.id)).toMatchObject({ name: insights[0]!.name })
})

// Each entry pairs a pack with cells and the exact text they show, so a change in a formula, an
// input or a number format is caught. Cells without a sheet name belong to the first sheet.
test.each<[string, Record<string, string>]>([
  ['zozorud', { B13: '48', F4: '59.0%', I13: 'On Target', "'Products Data'!B52": '50 SKUs' }],
  [
    'retail-ecommerce',
    {
      B8: '22',
      B12: '16',
      B13: '90',
      I11: 'Watch',
      "'Products Catalog'!B92": '90 SKUs',
      "'Products Catalog'!C91": 'RidgeLine Gear 35L Alpine Daypack Edition 3',
    },
  ],
  ['saas-subscriptions', { B13: '358', F4: '115.5%', "'Plans Catalog'!K7": '$44,707.20' }],
  [
    'marketing-adtech',
    { B14: '100.0%', F4: '4.85', H9: 'Optimize', "'Channel Benchmarks'!I5": 'Scale Test' },
  ],
  ['hospitality-travel', { B8: '6', F4: '$502.85', I10: 'Optimize', "'Properties Data'!B27": '25 Hotels' }],
  ['financial-banking', { F5: '1.69%', I8: 'Above Hurdle', I14: 'Watch' }],
  ['hr-workforce', { F2: '572', F5: '$253,966', I9: 'Core Scale', "'Department Budgets'!G2": '34.8%' }],
  ['manufacturing-quality', { F4: '$1,044,746.48', H8: 'High Impact', D12: '87.3' }],
  ['real-estate-property', { C13: '676', D13: '$321,998,863.00', F2: '$20,029,872.95', H13: '6.22%' }],
  ['insurance-claims', { B8: '11', B9: '12', F4: '93.1%', "'Agency Book'!B38": '36 Agents' }],
])('the model of %s calculates its known figures', async (packId, figures) => {
  const { workbook } = await openPack(packId)
  for (const [cell, text] of Object.entries(figures))
    expect(getCellDisplayText(cellOf(workbook, cell)), cell).toBe(text)
})

/**
 * Starts with the bare word Status so that it fits two schemas: the retail case puts Order in
 * front and gets OrderStatus, while zozorud uses it as it stands. A change to the start of this
 * text must suit both.
 */
const FOURTH_QUARTER = "Status <> 'Cancelled' AND OrderDate BETWEEN '2025-10-01' AND '2025-12-31'"

/** The last column is how far a plan may be from what the rows tell. */
test.each<[packId: string, cell: string, figure: string, tolerance?: number]>([
  ['zozorud', 'F2', `SUM(Subtotal) FROM Orders WHERE ${FOURTH_QUARTER}`, 0.1],
  ['retail-ecommerce', 'F2', `SUM(TotalAmount) FROM Orders WHERE Order${FOURTH_QUARTER}`, 0.1],
  ['saas-subscriptions', 'F2', "SUM(AnnualARR) FROM Subscriptions WHERE Status = 'Active'"],
  [
    'saas-subscriptions',
    'F2',
    "SUM(Amount) FROM Invoices WHERE Status = 'Paid' AND InvoiceDate >= '2025-12-01'",
    0.1,
  ],
  [
    'marketing-adtech',
    'F2',
    "SUM(Spend) FROM DailyPerformance WHERE PerfDate BETWEEN '2026-07-01' AND '2026-09-30'",
  ],
  [
    'hospitality-travel',
    "'Properties Data'!H27",
    "SUM(RoomRevenue) FROM Bookings WHERE CheckInDate >= '2025-12-01'",
  ],
  ['hospitality-travel', 'F2', "SUM(RoomRevenue) FROM Bookings WHERE CheckInDate >= '2025-12-01'", 0.15],
  ['financial-banking', 'F2', 'SUM(PrincipalAmount) / 1e6 FROM Loans'],
  ['hr-workforce', 'B18', "SUM(BaseSalary) FROM Employees WHERE EmploymentStatus = 'Active'"],
  ['hr-workforce', 'C18', "COUNT(*) FROM Employees WHERE EmploymentStatus = 'Active'"],
  ['manufacturing-quality', 'C12', "SUM(UnitsProduced) FROM ProductionRuns WHERE RunDate >= '2025-12-01'"],
  [
    'manufacturing-quality',
    "'Plants Capacity'!H18",
    "SUM(ScrapCost) FROM ProductionRuns WHERE RunDate >= '2025-12-01'",
  ],
  [
    'real-estate-property',
    "'Properties Data'!I50",
    "12 * SUM(MonthlyRent) FROM Leases WHERE EndDate > '2026-11-30'",
    0.05,
  ],
  ['insurance-claims', 'C12', 'SUM(AnnualPremium) / 1000 FROM Policies'],
])('%s plans in its worksheet (%s) with %s', async (packId, cell, figure, tolerance = 0.001) => {
  // The figures are scaled in SQL to the unit of their cell, such as a division by 1e6 for the
  // loans or 12 times the monthly rent for a yearly plan.
  const { workbook, run } = await openPack(packId)
  // Names the result by putting an alias before the first FROM: SUM(Spend) FROM DailyPerformance
  // becomes SELECT SUM(Spend) AS told FROM DailyPerformance.
  const { rows } = await run(`SELECT ${figure.replace(' FROM', ' AS told FROM')}`)
  const planned = getCellDisplayScalar(cellOf(workbook, cell))
  // Measures the relative gap: a plan of 105 against 100 in the rows is off by 0.05 and passes a
  // tolerance of 0.1, but not the default of 0.001. A cell without a number gives false, which the
  // matcher rejects, and a query without a result gives NaN or Infinity, which isn't below the
  // limit.
  expect(planned.kind === 'number' && Math.abs(planned.value / Number(rows[0]?.told) - 1)).toBeLessThan(
    tolerance,
  )
})

test('ZozorUD keeps a dashboard that was rearranged, and renews one of an earlier version', async () => {
  const { workbench, insights, findInsight } = await openPack('zozorud')
  const dashboard = insights.find(({ id }) => id === 'sample-ins-executive-dashboard')!
  // Saves the dashboard with other tiles, opens the pack again, which seeds without a reset, and
  // returns the tiles found afterwards.
  const tilesAfter = async (tiles: typeof dashboard.tiles) => {
    await workbench.insights.save({ ...dashboard, tiles })
    await workbench.samples.open('zozorud')
    return (await findInsight(dashboard.id))?.tiles
  }
  // The first two tiles are dropped and the others turned round. Five must remain after reopening,
  // so seeding hasn't put back what was taken away.
  expect(await tilesAfter(dashboard.tiles!.slice(2).reverse())).toHaveLength(5)
  // A dashboard holding a tile with this id is the one to be renewed: its single tile gives way to
  // the full set.
  expect(await tilesAfter([{ ...dashboard.tiles![0]!, id: 'sample-tile-pie' }])).toEqual(dashboard.tiles)
  // The pack has been opened three times by now, and there must still be exactly one brand kit.
  expect(await workbench.brandKit.list()).toMatchObject([{ name: 'Northstar Software (Sample)' }])
})
