import { describe, expect, test } from 'vitest'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import type { InsightExportFormat } from '@/shared/exports/insightExport'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { recordOf, tileOf } from '@/shared/insights/testing/testTiles'
import { buildDashboardExportPayload } from './dashboardExport'
import type { ExportScene } from './exportLook'
import { buildDataExport, buildVisualExportPayload } from './studioExport'

const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')
const STYLE = { intensity: 'balanced', blur: false } as const
const PLAIN: ExportScene = { theme, background: { ...STYLE, active: false, source: 'none' } }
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
const PIVOT = {
  visualType: 'pivot_grid',
  encoding: { pivotRows: [region], pivotColumns: [product], y: [sales] },
} satisfies Partial<InsightRecord>

const TABLE = { headers: ['own'], rows: [['1']] }
const HANDLE: VisualExportHandle = {
  getDataURL: (ground) => `picture on ${ground}`,
  getSvgMarkup: () => '<svg/>',
  getSummaryTable: () => TABLE,
}

describe('an insight', () => {
  const shown = (parts: Partial<InsightRecord>, handle = HANDLE) => ({
    draft: recordOf('Sales', parts),
    dataset,
    handle,
  })
  const requestOf = (parts: Partial<InsightRecord>, format: InsightExportFormat = 'png', scene = PLAIN) =>
    buildVisualExportPayload(format, shown(parts), scene)

  test.each([
    ['Revenue & Margin', 'jpg', 'Revenue_Margin.jpg'],
    [' ', 'clipboard', 'Insight.png'],
  ] as const)('%j as %s is named %s', async (name, format, defaultFilename) => {
    expect(await requestOf({ name }, format)).toMatchObject({
      defaultFilename,
      subtitle: 'SQL: Query Result · 300 rows',
    })
  })

  test('with nothing drawn is no request', async () => {
    expect(await buildVisualExportPayload('png', shown({}, {}), PLAIN)).toBeUndefined()
    expect(
      await buildVisualExportPayload('svg', shown({ visualType: 'calendar' }, {}), PLAIN),
    ).toBeUndefined()
  })

  test('as a chart has its first amounts beside it, also where it draws shares', async () => {
    const request = await requestOf({
      encoding: { x: region, y: [sales], color: product, stackMode: 'percent' },
      visualType: 'stacked_bar',
    })
    expect(request?.summaryTable?.rows).toHaveLength(15)
    expect(request?.summaryTable?.rows[0]).toEqual(['R10', ...Array(6).fill('100')])
  })

  test('as a chart lets the photo through, and goes without one that is gone', async () => {
    expect(await requestOf({}, 'png', ON_LOST_PHOTO)).toMatchObject({
      dataUrl: 'picture on transparent',
      background: undefined,
    })
    expect((await requestOf({ visualType: 'decomp' }, 'png', ON_LOST_PHOTO))?.dataUrl).toBe(
      `picture on ${theme.workspaceBg}`,
    )
  })

  test('as key figures has four cards, and a change on the first', async () => {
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
    const table = (await requestOf(PIVOT))?.summaryTable
    expect([table?.rows.length, table?.headers.slice(-2), table?.totalsRow?.slice(-2)]).toEqual([
      25,
      ['P7', 'Row Total'],
      ['3,000', '30,000'],
    ])
    const data = buildDataExport(shown({ ...PIVOT, name: 'Q3 Sales Mix' }))
    expect(data).toMatchObject({ tableName: 'Q3_Sales_Mix', totalRowCount: 31 })
    expect(data?.rows.at(-1)).toMatchObject({ P9: 3000, 'Row Total': 30_000 })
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
    useBrandKitStore.setState({ profiles: [{ ...kit, ...rest, stampExports }], activeProfileId: 'k' })
    expect((await requestOf({ visualType: 'calendar' }, format))?.brandStamp?.name).toBe(name)
  })
})

test('a dashboard has its tiles in their order, as the selection narrows them', async () => {
  const entry = {
    dataset,
    classifiedFields: [],
    hasLoaded: true,
    loading: false,
    error: null,
    demand: '',
    run: 1,
  }
  const tiles = [
    tileOf('pivot', { ...PIVOT, layout: { order: 2 } }),
    tileOf('chart', { layout: { order: 1, colSpan: 8 } }),
    tileOf('figure', { visualType: 'kpi' }),
    tileOf('unloaded', { visualType: 'kpi', layout: { order: 3 } }),
  ]
  const dashboard = {
    name: ' ',
    databaseName: undefined,
    tiles,
    tileDatasets: { pivot: entry, chart: entry, figure: entry },
    crossFilters: [{ sourceTileId: 'chart', field: 'region', values: ['R11'] }],
    handles: new Map([['chart', HANDLE]]),
  }
  const request = await buildDashboardExportPayload('pdf', dashboard, PLAIN)
  expect(request).toMatchObject({ defaultFilename: 'Dashboard.pdf', subtitle: '4 Tiles · Active Connection' })
  expect(request.dashboardTiles).toEqual([
    { title: 'figure', colSpan: 6, kpiCards: [expect.objectContaining({ value: '1,000' })] },
    { title: 'chart', colSpan: 8, dataUrl: `picture on ${theme.workspaceSubtle}` },
    {
      title: 'pivot',
      colSpan: 6,
      summaryTable: expect.objectContaining({ rows: [['R11', ...Array(5).fill('100')]] }),
    },
    { title: 'unloaded', colSpan: 6 },
  ])
})
