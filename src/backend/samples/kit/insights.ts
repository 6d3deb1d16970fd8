import { DEFAULT_CALENDAR_CONFIG } from '@/shared/insights/configs/normalizeCalendarConfig'
import { DEFAULT_DECOMP_CONFIG } from '@/shared/insights/configs/normalizeDecompConfig'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecordInput } from '@/shared/insights/insightRecord'
import type { SavedQuerySource, TableSource } from '@/shared/insights/insightSource'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import {
  type ChartVisualType,
  type InsightVisualType,
  isPieOrDonut,
  type VisualType,
} from '@/shared/insights/visualType'
import { isoQuarter, LAST_DAY } from './days'
import type { FactoryQuery } from './queries'

/** An insight that comes with a sample; the connection is the sample's. */
export interface FactoryInsight<Visual extends VisualType = InsightVisualType>
  extends Omit<InsightRecordInput, 'connectionId'> {
  id: string
  visualType: Visual
}

export interface InsightHead extends Pick<FactoryInsight, 'name' | 'description' | 'background'> {
  /** A table's name, or a query. */
  source: string | FactoryQuery
  filters?: InsightFilter[]
}

export const tableSource = (tableName: string): TableSource => ({
  kind: 'table',
  schema: 'main',
  tableName,
  fullName: `main.${tableName}`,
})

export const savedQuerySource = ({ id, name, sql }: FactoryQuery): SavedQuerySource => ({
  kind: 'saved_query',
  savedQueryId: id,
  nameSnapshot: name,
  sqlSnapshot: sql,
})

export const describeInsight = (id: string, { source, filters = [], ...head }: InsightHead) => ({
  id,
  ...head,
  source: typeof source === 'string' ? tableSource(source) : savedQuerySource(source),
  filters,
})

const shelfOf = (fields: string[]): ShelfItem[] => fields.map((field) => ({ field }))

export const filterOn = (
  id: string,
  field: string,
  operator: 'eq' | 'neq',
  value: string,
): InsightFilter => ({
  id,
  field,
  operator,
  values: [value],
  enabled: true,
})

/** Leaves out the last quarter, which has only two months and would look like a plunge. */
export const wholeQuarters = (id: string, field: string): InsightFilter[] => [
  filterOn(id, field, 'neq', isoQuarter(LAST_DAY)),
]

interface MarkOptions
  extends InsightHead,
    Pick<InsightEncoding, 'y' | 'size' | 'sortBy' | 'showDataLabels' | 'colorConfig'> {
  color?: string
  tooltip?: string[]
}

/** Splits what the marks show from the rest. Colours need a legend. */
const readMarks = ({ name, description, source, filters, color, tooltip, ...marks }: MarkOptions) => ({
  head: { name, description, source, filters },
  encoding: {
    ...marks,
    ...(color && { color: { field: color }, showLegend: true }),
    ...(tooltip && { tooltip: shelfOf(tooltip) }),
  },
})

interface ChartOptions extends MarkOptions {
  visualType: ChartVisualType
  x: string | ShelfItem
}

export const makeChart = (id: string, { visualType, x, ...options }: ChartOptions): FactoryInsight => {
  const { head, encoding } = readMarks(options)
  return {
    ...describeInsight(id, head),
    visualType,
    encoding: {
      x: typeof x === 'string' ? { field: x } : x,
      // A single measure needs none.
      ...(options.y.length === 1 && { showLegend: isPieOrDonut(visualType) }),
      ...((visualType === 'line' || visualType === 'area') && { smoothLine: true }),
      ...(visualType === 'stacked_bar' && { stackMode: 'stacked' }),
      ...encoding,
    },
  }
}

/** Regions in their shades, or marks at their places. */
export const makeMap = (
  id: string,
  { mapConfig, ...options }: MarkOptions & { mapConfig: MapConfig },
): FactoryInsight => {
  const { head, encoding } = readMarks(options)
  const { mode, locationField: field } = mapConfig
  return {
    ...describeInsight(id, head),
    ...(mode === 'choropleth' && field
      ? { visualType: 'geo_region', encoding: { x: { field }, ...encoding } }
      : { visualType: 'geo_points', encoding }),
    mapConfig,
  }
}

/** The states of a column "State", each in its shade. */
export const US_STATE_CHOROPLETH: MapConfig = {
  scope: 'us',
  mode: 'choropleth',
  basemap: 'offline_vector',
  locationField: 'State',
  locationRole: 'state',
  showRegionLabels: false,
}

/** Pins at the columns "Latitude" and "Longitude", gathered where they crowd. */
export const PIN_CLUSTERS: MapConfig = {
  mode: 'clusters',
  basemap: 'offline_vector',
  latField: 'Latitude',
  lonField: 'Longitude',
  clusterRadiusPx: 36,
  showRegionLabels: false,
}

interface MeasureOptions extends InsightHead {
  measure: ShelfItem
}

export const makeKpi = (
  id: string,
  { measure, trendDateField: field, ...head }: MeasureOptions & { trendDateField?: string },
): FactoryInsight => ({
  ...describeInsight(id, head),
  visualType: 'kpi',
  encoding: { y: [measure], ...(field && { kpiTrendDate: { field, dateBucket: 'iso_month' } }) },
})

export const makePivot = (
  id: string,
  {
    measure,
    rowFields,
    columnFields,
    ...head
  }: MeasureOptions & Record<'rowFields' | 'columnFields', string[]>,
): FactoryInsight => ({
  ...describeInsight(id, head),
  visualType: 'pivot_grid',
  encoding: {
    y: [measure],
    pivotRows: shelfOf(rowFields),
    pivotColumns: shelfOf(columnFields),
    pivotOptions: { showSubtotals: true, showGrandTotal: true, showDataBars: true },
  },
})

export const makeCalendar = (
  id: string,
  { measure, dateField, ...head }: MeasureOptions & { dateField: string },
): FactoryInsight => ({
  ...describeInsight(id, head),
  visualType: 'calendar',
  encoding: { x: { field: dateField }, y: [measure] },
  calendarConfig: DEFAULT_CALENDAR_CONFIG,
})

interface TreeOptions extends MeasureOptions {
  /** The first one's level is open. */
  explainByFields: [string, ...string[]]
  /** The second open level, with its highest value marked. */
  smartSplitField: string
  /** The second level chooses the field that divides each parent least, such as a region's country. */
  choosesSplit?: boolean
}

export const makeTree = (
  id: string,
  { measure, explainByFields, smartSplitField, choosesSplit, ...head }: TreeOptions,
): FactoryInsight => ({
  ...describeInsight(id, head),
  visualType: 'decomp',
  encoding: {
    x: { field: explainByFields[0] },
    xLevels: shelfOf(explainByFields.slice(0, 3)),
    y: [measure],
  },
  decompConfig: {
    ...DEFAULT_DECOMP_CONFIG,
    // As many as a board shows without cutting any.
    maxNodesPerLevel: 5,
    explainByFields: shelfOf(explainByFields),
    expandedDimensions: [
      { field: explainByFields[0], splitMode: 'manual' },
      { field: smartSplitField, splitMode: 'high', locked: choosesSplit ? undefined : true },
    ],
    activePath: [],
  },
})
