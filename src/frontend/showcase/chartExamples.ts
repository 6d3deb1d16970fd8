/*
 * Holds sample charts and turns each into content that can be drawn. An example names a chart type
 * and an encoding, and takes its rows from the shared orders, from generated names with amounts,
 * or from ready scatter points. The numbers derive from a seeded function instead of Math.random,
 * so a chart looks the same each time and differences come from the drawing code. contentOf is the
 * way out: it passes scatter data on and builds the rest from rows.
 */
import { buildChartContent, type ChartContent } from '@/frontend/insights/charts/chartContent'
import type { RowValues } from '@/shared/data/cellValue'
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ChartVisualType } from '@/shared/insights/visualType'

/**
 * Either rows or scatterData feeds the chart; when both are given, contentOf uses scatterData.
 */
export interface ChartExample {
  title: string
  visualType: ChartVisualType
  encoding: InsightEncoding
  /** Absent: the orders. */
  rows?: RowValues[]
  /**
   * Points that are already computed, so the encoding beside them isn't used to build the content.
   */
  scatterData?: ScatterDataResult
}

/** The same numbers at every visit. */
const noise = (seed: number): number => {
  // The large factor makes neighbouring seeds land far apart once the whole part is dropped. Seed
  // 0 gives exactly 0.
  const value = Math.sin(seed * 12.9898) * 43758.5453
  // Floor rounds down for negative values too, so the result stays from 0 up to but not including
  // 1: -3.25 gives 0.75.
  return value - Math.floor(value)
}

const SEGMENTS = ['Enterprise', 'Mid-Market', 'SMB']
const REGIONS = ['North', 'South', 'East', 'West', 'Central', 'Islands']

/**
 * 36 months of three segments make 108 rows, from September 2023 to August 2026, as Date.UTC
 * carries months above 11 into later years. Regions rotate, so each segment meets each region six
 * times. The first row has noise 0 throughout: revenue 3 × 42,000 = 126,000, profit -0.4 × 20,000
 * = -8,000 and margin 0.1. Profit must fall below zero at times for the chart with negative bars.
 */
const orders: RowValues[] = Array.from({ length: 36 }, (_, month) =>
  SEGMENTS.map((segment, place) => ({
    date: new Date(Date.UTC(2023, 8 + month, 12)).toISOString(),
    segment,
    region: REGIONS[(month + place) % 6] ?? '',
    revenue: Math.round((3 - place) * (42_000 + month * 900 + 14_000 * noise(month * 7 + place))),
    profit: Math.round((noise(month * 3 + place) - 0.4) * 20_000),
    margin: 0.1 + 0.3 * noise(month + place * 50),
  })),
).flat()

/**
 * Amounts lie between 40 and 940 and depend on the index alone, so the ten long names carry the
 * same amounts as the first ten of the eighteen.
 */
const many = (count: number, name: (index: number) => string): RowValues[] =>
  Array.from({ length: count }, (_, index) => ({
    name: name(index),
    sold: Math.round(900 * noise(index + 3) + 40),
  }))

/**
 * The index keeps names distinct although the first word repeats after three: 4 gives "Refurbished
 * product number 4".
 */
const nameProduct = (index: number): string =>
  `${['Handmade', 'Refurbished', 'Organic'][index % 3]} product number ${index}`

/**
 * The "as const" keeps 'SUM' a literal type, which a plain object would widen to string.
 */
const revenue = { field: 'revenue', aggregation: 'SUM' } as const
const sold = { field: 'sold', aggregation: 'SUM' } as const
const byMonth = { field: 'date', dateBucket: 'iso_month' } as const

/**
 * Each group's y range starts 12 higher than the one before, with the first from -10 to 30. With
 * sizes on, each ninth point from index 0 has none, so 40 points leave five without a size. The
 * customer names hold characters that are special in HTML, and each fourth city is null, to try
 * the tooltip with both.
 */
const scatter = (count: number, groups: string[], hasSize: boolean): ScatterDataResult => ({
  series: groups.map((name, place) => ({
    name,
    points: Array.from({ length: count }, (_, index) => ({
      x: Math.round(2000 + 18_000 * noise(index + place * 999)),
      y: Math.round(40 * noise(index * 2 + place * 31) + place * 12 - 10),
      ...(hasSize && index % 9 !== 0 && { size: Math.round(400 * noise(index * 5 + place)) }),
      colorGroup: name,
      tooltipValues: new Map<string, unknown>([
        ['Customer', `Customer ${index} & <sons>`],
        ['City', index % 4 ? 'Lisbon' : null],
      ]),
    })),
  })),
  xLabel: 'Annual spend',
  yLabel: 'Growth',
  ...(hasSize && { sizeLabel: 'Orders', minSize: 0, maxSize: 400 }),
  pointCount: count * groups.length,
  filteredRowCount: count * groups.length,
})

/**
 * The examples vary one strain at a time: long names, 200 categories, a single point, negative
 * values, many series. "Thirty series" repeats the same 30 names for four years and replaces sold,
 * raising it by 90 a year, which gives 120 rows.
 */
export const chartExamples: ChartExample[] = [
  {
    title: 'Three years by month',
    visualType: 'line',
    encoding: { x: byMonth, y: [revenue], color: { field: 'segment' } },
  },
  {
    title: 'One area, smooth',
    visualType: 'area',
    encoding: { x: byMonth, y: [revenue], smoothLine: true },
  },
  {
    title: 'Regions',
    visualType: 'bar',
    encoding: { x: { field: 'region' }, y: [revenue], showDataLabels: true },
  },
  {
    title: 'Regions by segment',
    visualType: 'bar',
    encoding: { x: { field: 'region' }, y: [revenue], color: { field: 'segment' } },
  },
  {
    title: 'Stacked, with labels',
    visualType: 'stacked_bar',
    encoding: { x: { field: 'region' }, y: [revenue], color: { field: 'segment' }, showDataLabels: true },
  },
  {
    title: 'Stacked to percent',
    visualType: 'stacked_bar',
    encoding: { x: { field: 'region' }, y: [revenue], color: { field: 'segment' }, stackMode: 'percent' },
  },
  {
    title: 'Below zero, with labels',
    visualType: 'bar',
    encoding: {
      x: { field: 'date', dateBucket: 'month' },
      y: [{ field: 'profit', aggregation: 'SUM', format: { style: 'currency' } }],
      showDataLabels: true,
    },
  },
  {
    title: 'Years and quarters',
    visualType: 'bar',
    encoding: {
      xLevels: [
        { field: 'date', dateBucket: 'year' },
        { field: 'date', dateBucket: 'quarter' },
      ],
      y: [revenue],
    },
  },
  {
    title: 'Ten long names',
    visualType: 'bar',
    encoding: { x: { field: 'name' }, y: [sold] },
    rows: many(10, nameProduct),
  },
  {
    title: 'Eighteen long names',
    visualType: 'bar',
    encoding: { x: { field: 'name' }, y: [sold] },
    rows: many(18, nameProduct),
  },
  {
    title: 'Ranked, colour by category',
    visualType: 'horizontal_bar',
    encoding: {
      x: { field: 'name' },
      y: [sold],
      showDataLabels: true,
      colorConfig: { colorByCategory: true },
    },
    rows: many(11, nameProduct),
  },
  {
    title: '200 categories',
    visualType: 'bar',
    encoding: { x: { field: 'name' }, y: [sold], showDataLabels: true },
    rows: many(200, (index) => `Store ${index + 1}`),
  },
  {
    title: '200 ranked',
    visualType: 'horizontal_bar',
    encoding: { x: { field: 'name' }, y: [sold] },
    rows: many(200, (index) => `Store ${index + 1}`),
  },
  {
    title: 'One category',
    visualType: 'bar',
    encoding: { x: { field: 'name' }, y: [sold], showDataLabels: true },
    rows: many(1, () => 'Only one'),
  },
  {
    title: 'One point',
    visualType: 'line',
    encoding: { x: { field: 'name' }, y: [sold] },
    rows: many(1, () => '2024-03'),
  },
  {
    title: 'A rate, stacked areas',
    visualType: 'area',
    encoding: {
      x: byMonth,
      y: [{ field: 'margin', aggregation: 'AVG', format: { style: 'percent' } }],
      color: { field: 'segment' },
      stackMode: 'stacked',
    },
  },
  {
    title: 'Thirty series',
    visualType: 'line',
    encoding: { x: { field: 'year' }, y: [sold], color: { field: 'name' } },
    rows: ['2023', '2024', '2025', '2026'].flatMap((year, place) =>
      many(30, (index) => `Store ${index + 1}`).map((row, index) => ({
        ...row,
        year,
        sold: Math.round(500 * noise(index * 5 + place) + 90 * place),
      })),
    ),
  },
  {
    title: 'Donut',
    visualType: 'donut',
    encoding: { x: { field: 'region' }, y: [revenue], showDataLabels: true },
  },
  {
    title: 'Pie of many',
    visualType: 'pie',
    encoding: { x: { field: 'name' }, y: [sold], showDataLabels: true, showLegend: false },
    rows: many(30, (index) => `Product ${index + 1}`),
  },
  {
    title: 'Scatter',
    visualType: 'scatter',
    encoding: { y: [] },
    scatterData: scatter(80, ['SUM(Growth)'], false),
  },
  {
    title: 'Bubbles by segment',
    visualType: 'scatter',
    encoding: { y: [], color: { field: 'segment' } },
    scatterData: scatter(40, SEGMENTS, true),
  },
]

/**
 * The default applies when rows is undefined; an empty array stays empty. Scatter data is tested
 * first, because those examples have no y fields to build from.
 */
export const contentOf = ({
  rows = orders,
  encoding,
  visualType,
  scatterData,
}: ChartExample): ChartContent =>
  scatterData ? { visualType: 'scatter', scatterData } : buildChartContent(visualType, rows, encoding)
