/*
 * Checks the requests that exports of insights and dashboards build, without drawing anything.
 * Stub draw functions return text that names the ground and width they were given, so a test can
 * read these from the request. Most tests share one dataset with uniform amounts, which keeps the
 * expected totals easy to work out by hand. The brand kit store is global, and the test that sets
 * it leaves its last state to the tests after it.
 */
import { describe, expect, test } from 'vitest'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { buildBriefcaseTilePayload } from '@/frontend/insights/briefcase/tilePayload'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { createEmptyInsight } from '@/frontend/insights/store/emptyInsight'
import type { InsightExportFormat } from '@/shared/exports/insightExport'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { recordOf, tileOf } from '@/shared/insights/testing/testTiles'
import { buildDashboardExportPayload } from './dashboardExport'
import type { DrawVisual, ExportScene } from './exportLook'
import { listShownTiles, showInsight } from './shownVisual'
import { buildDataExport, buildVisualExportPayload } from './studioExport'

const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')
const STYLE = { intensity: 'balanced', blur: false } as const
const PLAIN: ExportScene = { theme, background: { ...STYLE, active: false, source: 'none' } }
/**
 * The background counts as active although its image can't be found, so the choice of ground and
 * the photo in the request can be told apart.
 */
const ON_LOST_PHOTO: ExportScene = {
  theme,
  background: { ...STYLE, active: true, source: 'custom', customAssetId: 'gone' },
}

/** Each of 30 regions sells each of 10 products for 100, at a cost of 80. */
const dataset = {
  columns: ['region', 'product', 'sales', 'cost'].map((name) => ({ name, dataType: 'text' })),
  rows: Array.from({ length: 300 }, (_, index) => ({
    region: `R${10 + Math.floor(index / 10)}`,
    product: `P${index % 10}`,
    sales: 100,
    cost: 80,
  })),
  truncated: false,
  executionTimeMs: 0,
  loadedAt: '',
}
const [region, product, sales, cost] = [
  { field: 'region' },
  { field: 'product' },
  { field: 'sales' },
  { field: 'cost' },
]
/**
 * Gives 30 rows by 10 columns with 100 in each cell: 1,000 per region, 3,000 per product and
 * 30,000 in all.
 */
const PIVOT = {
  visualType: 'pivot_grid',
  encoding: { pivotRows: [region], pivotColumns: [product], y: [sales] },
} satisfies Partial<InsightRecord>

/**
 * Unlike any table built from the dataset, so a test can tell that a table came from the drawing.
 */
const TABLE = { headers: ['own'], rows: [['1']] }
const HANDLE = { getSvgMarkup: () => '<svg/>' }

/**
 * The address is no PNG, so a dashboard reads a height of 0 from it and keeps the measured one.
 */
const draw: DrawVisual = async (_, { ground, width }) => ({
  dataUrl: `picture on ${ground}, ${width} wide`,
  table: TABLE,
  notes: [],
})
const drawNothing: DrawVisual = async () => ({ notes: [] })

describe('an insight', () => {
  const shown = (parts: Partial<InsightRecord>) => {
    const draft = recordOf('Sales', parts)
    const visual = showInsight(draft, { ...createEmptyInsight(), dataset })
    return { draft, dataset, visual, handle: HANDLE }
  }
  const requestOf = (parts: Partial<InsightRecord>, format: InsightExportFormat = 'png', scene = PLAIN) =>
    buildVisualExportPayload(format, shown(parts), scene, draw)

  // The blank name falls back to a default, and the clipboard takes a PNG.
  test.each([
    ['Revenue & Margin', 'jpg', 'Revenue_Margin.jpg'],
    [' ', 'clipboard', 'Insight.png'],
  ] as const)('%j as %s is named %s', async (name, format, defaultFilename) => {
    expect(await requestOf({ name }, format)).toMatchObject({
      defaultFilename,
      subtitle: 'SQL: Query Result · 300 rows',
    })
  })

  // Each format loses its own source here: a PNG comes from the draw function, an SVG from the
  // markup of the handle. The second case passes a draw function that works, to show that it
  // doesn't help an SVG.
  test('with nothing drawn is no request', async () => {
    expect(await buildVisualExportPayload('png', shown({}), PLAIN, drawNothing)).toBeUndefined()
    const withoutDrawing = { ...shown({ visualType: 'calendar' }), handle: null }
    expect(await buildVisualExportPayload('svg', withoutDrawing, PLAIN, draw)).toBeUndefined()
  })

  test('as a chart has its first amounts beside it, also where it draws shares', async () => {
    const request = await requestOf({
      encoding: { x: region, y: [sales], color: product, stackMode: 'percent' },
      visualType: 'stacked_bar',
    })
    // 15 of the 30 regions and 6 of the 10 products fit. Each product is 10% of its region's
    // 1,000, yet the cells say 100, the amount.
    expect(request?.summaryTable?.rows).toHaveLength(15)
    expect(request?.summaryTable?.rows[0]).toEqual(['R10', ...Array(6).fill('100')])
  })

  // The title is drawn into the picture where the export is the bare diagram. A PDF has a page
  // with the title, and the unknown field profit causes a note, which needs a page as well.
  test.each([
    ['png', {}, 'Sales'],
    ['pdf', {}, undefined],
    ['png', { encoding: { y: [{ field: 'profit' }] } }, undefined],
  ] as const)('as %s with %j is drawn with its title where no page has it', async (format, parts, title) => {
    const titles: unknown[] = []
    const drawNamed: DrawVisual = async (visual, paper) => {
      titles.push(paper.title)
      return draw(visual, paper)
    }
    const insight = shown({ visualType: 'decomp', ...(parts as Partial<InsightRecord>) })
    await buildVisualExportPayload(format, insight, PLAIN, drawNamed)
    expect(titles).toEqual([title])
  })

  // The ground depends on the background being active, not on its image being readable. So the
  // chart is still drawn on transparent while the request has no background, and the diagram keeps
  // the colour of the workspace.
  test('as a chart lets the photo through, and goes without one that is gone', async () => {
    expect(await requestOf({}, 'png', ON_LOST_PHOTO)).toMatchObject({
      dataUrl: 'picture on transparent, 1212 wide',
      background: undefined,
    })
    expect((await requestOf({ visualType: 'decomp' }, 'png', ON_LOST_PHOTO))?.dataUrl).toBe(
      `picture on ${theme.workspaceBg}, 1212 wide`,
    )
  })

  test('says how many rows its filters leave, which these are, and what a limit has cut', async () => {
    // The first filter leaves two regions of ten rows each, hence 20 of 300. The second would
    // leave fewer, but it is disabled, so it is neither counted nor noted.
    const filters = [
      { id: 'a', field: 'region', operator: 'in' as const, values: ['R10', 'R11'], enabled: true },
      { id: 'b', field: 'product', operator: 'eq' as const, values: ['P1'], enabled: false },
    ]
    // Of the two regions that the filter leaves, topN keeps one, which gives the note on
    // categories.
    const encoding = {
      x: region,
      y: [sales],
      sortBy: { target: 'y', direction: 'desc', topN: 1, groupOther: false },
    } as const
    // The constant above is readonly throughout, so y is copied into an array that the record type
    // accepts.
    const draft = recordOf('Sales', { filters, encoding: { ...encoding, y: [...encoding.y] } })
    const cut = { ...createEmptyInsight(), dataset: { ...dataset, truncated: true, leftOut: 'a: cut' } }
    const insight = { draft, visual: showInsight(draft, cut), handle: null }
    expect(await buildVisualExportPayload('png', insight, PLAIN, draw)).toMatchObject({
      subtitle: 'SQL: Query Result · 20 of 300 rows',
      notes: [
        'region: R10, R11',
        'First 300 rows only: the figures may be incomplete',
        'a: cut',
        '1 of 2 categories',
      ],
    })
  })

  // The session is empty and has no dataset, so the subtitle must stay blank instead of naming a
  // query with no rows.
  test('counts no rows for a scorecard whose metrics have their own sources', async () => {
    const draft = recordOf('Goals', { visualType: 'scorecard', source: { kind: 'sql', sql: '' } })
    const visual = showInsight(draft, createEmptyInsight())
    const request = await buildVisualExportPayload('pdf', { draft, visual, handle: null }, PLAIN, draw)
    expect(request?.subtitle).toBe('')
  })

  test('names the columns that its source no longer has', async () => {
    const insight = shown({ encoding: { x: region, y: [{ field: 'profit' }] } })
    expect(await buildVisualExportPayload('png', insight, PLAIN, draw)).toMatchObject({
      notes: ['No longer among the columns: profit'],
    })
  })

  test('as key figures has four cards, and a change on the first', async () => {
    // Sales add up to 300 × 100 = 30,000 and cost to 300 × 80 = 24,000. The difference of 6,000 is
    // 25% of the cost.
    const request = await requestOf({
      visualType: 'kpi',
      encoding: { y: Array(5).fill(sales), kpiComparison: { ...cost, alias: 'Cost' } },
    })
    expect(request?.kpiCards?.map(({ delta }) => delta)).toEqual([
      '+25.0% vs Cost',
      undefined,
      undefined,
      undefined,
    ])
    expect(request?.kpiCards?.[0]).toMatchObject({ value: '30,000', subtitle: '300 records' })
  })

  test('as a pivot is cut in a report, with the totals of all, and whole as data', async () => {
    // The report stops at 25 regions and at product P7, but the total under P7 is still 30 × 100 =
    // 3,000 and the last one 30,000, so both include the regions and products that were cut.
    const table = (await requestOf(PIVOT))?.summaryTable
    expect([table?.rows.length, table?.headers.slice(-2), table?.totalsRow?.slice(-2)]).toEqual([
      25,
      ['P7', 'Row Total'],
      ['3,000', '30,000'],
    ])
    // As data there are all 30 regions and one row of totals, so 31 rows, and P9 is among the
    // columns.
    const data = buildDataExport(shown({ ...PIVOT, name: 'Q3 Sales Mix' }))
    expect(data).toMatchObject({ tableName: 'Q3_Sales_Mix', totalRowCount: 31 })
    expect(data?.rows.at(-1)).toMatchObject({ P9: 3000, 'Row Total': 30_000 })
  })

  test('as a pivot aligns its digits as in the window', async () => {
    const draft = recordOf('Sales', PIVOT)
    // One value needs a decimal and the other doesn't, so formatting each by itself would give
    // them different numbers of digits.
    const rows = [2.5, 1].map((sales, index) => ({ region: `R${index}`, product: 'P1', sales }))
    const loaded = { ...createEmptyInsight(), dataset: { ...dataset, rows } }
    const insight = { draft, visual: showInsight(draft, loaded), handle: null }
    expect((await buildVisualExportPayload('pdf', insight, PLAIN, draw))?.summaryTable?.rows).toEqual([
      ['R0', '2.50'],
      ['R1', '1.00'],
    ])
  })

  test('as a scorecard has a page for its table in a PDF alone', async () => {
    const scorecard = { visualType: 'scorecard' } as const
    expect(await requestOf(scorecard, 'pdf')).toMatchObject({
      summaryTable: TABLE,
      includeSummaryTablePage: true,
    })
    expect(await requestOf(scorecard, 'png')).toMatchObject({ includeSummaryTablePage: false })
  })

  test.each([
    [true, 'png', 'Acme'],
    [true, 'svg', undefined],
    [false, 'png', undefined],
  ] as const)('under a kit that stamps (%s) is stamped as %s by %s', async (stampExports, format, name) => {
    const kit = { id: 'k', name: 'Acme', logoAssetId: null, primaryHex: '#111111', accentHex: '#222222' }
    const rest = { showInPresentMode: false, hideTessarelWatermark: false, createdAt: '', updatedAt: '' }
    // This stays in the store after the test. The last case turns stamping off, so keep it last if
    // later tests are to run without a stamp.
    useBrandKitStore.setState({ profiles: [{ ...kit, ...rest, stampExports }], activeProfileId: 'k' })
    expect((await requestOf({ visualType: 'calendar' }, format))?.brandStamp?.name).toBe(name)
  })
})

describe('a dashboard', () => {
  const entry = {
    dataset,
    classifiedFields: [],
    hasLoaded: true,
    loading: false,
    error: null,
    demand: '',
    run: 1,
  }
  // Listed out of order on purpose. The place in the grid decides, not the order number: the
  // failed tile has the highest number but comes second, before the chart.
  const tiles = [
    tileOf('pivot', { ...PIVOT, layout: { order: 2 } }),
    tileOf('chart', { layout: { order: 1, colSpan: 8 } }),
    tileOf('figure', { visualType: 'kpi', encoding: { y: [sales, cost] } }),
    tileOf('failed', { visualType: 'kpi', layout: { order: 3 } }),
  ]
  const crossFilters = [{ sourceTileId: 'chart', field: 'region', values: ['R11'] }]
  // The failed tile has no entry here, and that is what marks it as unread.
  const tileDatasets = { pivot: entry, chart: entry, figure: entry }
  const loaded = { ...createEmptyInsight(), tileDatasets, crossFilters }
  const requestOf = (format: 'pdf' | 'png', scene = PLAIN) => {
    const shown = { name: ' ', databaseName: undefined, visuals: listShownTiles(tiles, loaded), crossFilters }
    return buildDashboardExportPayload(format, shown, scene, draw)
  }

  test('has its tiles in the order of the window, and says which selection narrows them', async () => {
    const request = await requestOf('png')
    expect(request).toMatchObject({
      defaultFilename: 'Dashboard.png',
      subtitle: '4 Tiles · Active Connection',
      notes: ['Filtered: region = R11'],
    })
    // The selection leaves the ten rows of R11: sales of 1,000, cost of 800 and a single row in
    // the pivot. The chart is the source of the selection, so it isn't narrowed and says so.
    expect(request.dashboardTiles).toMatchObject([
      { title: 'figure', notes: [], kpiCards: [{ value: '1,000' }, { value: '800' }] },
      { title: 'failed', notes: ['Could not be loaded'] },
      { title: 'chart', colSpan: 8, notes: ['Not filtered by region'] },
      { title: 'pivot', summaryTable: { rows: [['R11', ...Array(5).fill('100')]], leftOut: { columns: 5 } } },
    ])
    // It is a key figure too, but the check for unread tiles comes before cards are built.
    expect(request.dashboardTiles?.[1]).not.toHaveProperty('kpiCards')
  })

  test('says where a selection leaves no rows, instead of an empty table', async () => {
    // No region has this name, so the tiles have loaded rows of which none match. That differs
    // from a tile that failed to load.
    const nowhere = [{ sourceTileId: 'chart', field: 'region', values: ['R99'] }]
    const visuals = listShownTiles(tiles, { ...loaded, crossFilters: nowhere })
    const shown = { name: '', databaseName: undefined, visuals, crossFilters: nowhere }
    const { dashboardTiles } = await buildDashboardExportPayload('pdf', shown, PLAIN, draw)
    expect(dashboardTiles?.[3]).toMatchObject({ notes: ['No matching rows'], summaryTable: undefined })
    const [pivot] = visuals.filter(({ visualType }) => visualType === 'pivot_grid')
    const setting = { theme, isFilterable: true }
    // The briefcase builds its tile from the same visual and must leave out the empty pivot as
    // well.
    expect(pivot && buildBriefcaseTilePayload(pivot, setting)).not.toHaveProperty('pivot')
  })

  test('in a picture, a chart is as high as the tree beside it', async () => {
    const pair = [
      tileOf('chart', { layout: { order: 0, colSpan: 4 } }),
      tileOf('tree', { visualType: 'decomp', layout: { order: 1, colSpan: 8 } }),
    ]
    const datasets = { ...createEmptyInsight(), tileDatasets: { chart: entry, tree: entry } }
    // Just enough of a PNG to read its size from: width at byte 16, height at byte 20. The other
    // bytes may stay zero since nothing here checks them.
    const head = Buffer.alloc(24)
    head.writeUInt32BE(900, 16)
    head.writeUInt32BE(450, 20)
    const heightIn = async (format: 'png' | 'pptx') => {
      const heights = new Map<string, number>()
      const drawHalfAsHigh: DrawVisual = async ({ frame }, { width, height }) => {
        heights.set(frame.id, height / width)
        return { dataUrl: `data:image/png;base64,${head.toString('base64')}`, notes: [] }
      }
      const visuals = listShownTiles(pair, datasets)
      const shown = { name: 'Pair', databaseName: undefined, visuals, crossFilters: [] }
      await buildDashboardExportPayload(format, shown, PLAIN, drawHalfAsHigh)
      return heights.get('chart') ?? 0
    }
    // The tree is half as high as it is wide and spans twice the chart's columns. With the gap
    // between columns it is a bit more than twice as wide, so its height is slightly over one
    // chart width.
    expect(await heightIn('png')).toBeCloseTo(1.07, 1)
    // Slides don't match heights within a row, so the chart keeps its own shape, wider than high.
    expect(await heightIn('pptx')).toBeLessThan(1)
  })

  test('is light on paper, whatever the window', async () => {
    // Only the theme of the scene is dark. The PDF has to swap it for the light palette, while the
    // PNG keeps what the window shows.
    const dark = { ...PLAIN, theme: toChartTheme(DEFAULT_PALETTE.dark, 'dark') }
    expect((await requestOf('pdf', dark)).themeColors?.background).toBe(DEFAULT_PALETTE.light.workspaceBg)
    expect((await requestOf('png', dark)).themeColors?.background).toBe(DEFAULT_PALETTE.dark.workspaceBg)
  })
})
