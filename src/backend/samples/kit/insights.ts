/*
 * Builds the insights that come with a sample, one function for each kind of visual. Each takes an
 * id and options, gets the common part from describeInsight, and adds the visual type, the
 * encoding and any configuration of its own. Charts and maps also share encodeMarks for measures,
 * colour and tooltip. Nothing is read or run here: the results are plain records, in which fields
 * are named by their column.
 */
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

/**
 * "main" is SQLite's name for the primary database of a connection.
 */
const tableSource = (tableName: string): TableSource => ({
  kind: 'table',
  schema: 'main',
  tableName,
  fullName: `main.${tableName}`,
})

/**
 * Carries the name and the SQL beside the id, so the insight holds the query's text as it was when
 * built.
 */
const savedQuerySource = ({ id, name, sql }: FactoryQuery): SavedQuerySource => ({
  kind: 'saved_query',
  savedQueryId: id,
  nameSnapshot: name,
  sqlSnapshot: sql,
})

export const sourceOf = (source: InsightHead['source']): TableSource | SavedQuerySource =>
  typeof source === 'string' ? tableSource(source) : savedQuerySource(source)

/**
 * Picks out the common fields one by one, so that callers can pass their whole options without the
 * others, such as `measure`, ending up in the record.
 */
export const describeInsight = (
  id: string,
  { name, description, background, source, filters = [] }: InsightHead,
) => ({ id, name, description, background, source: sourceOf(source), filters })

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

/**
 * A colour field turns the legend on. Without one `showLegend` is left out, not set to undefined,
 * so the caller's own choice survives the spread.
 */
const encodeMarks = ({ color, tooltip, y, size, sortBy, showDataLabels, colorConfig }: MarkOptions) => ({
  y,
  size,
  sortBy,
  showDataLabels,
  colorConfig,
  tooltip: tooltip && shelfOf(tooltip),
  ...(color && { color: { field: color }, showLegend: true }),
})

interface ChartOptions extends MarkOptions {
  visualType: ChartVisualType
  x: string | ShelfItem
}

/**
 * encodeMarks is spread last, so its legend wins. A bar chart with one measure has no legend, but
 * gets one with a colour field; a pie with one measure has it either way. With several measures
 * and no colour, the legend is left unset.
 */
export const makeChartInsight = (id: string, options: ChartOptions): FactoryInsight => {
  const { visualType, x, y } = options
  return {
    ...describeInsight(id, options),
    visualType,
    encoding: {
      x: typeof x === 'string' ? { field: x } : x,
      smoothLine: visualType === 'line' || visualType === 'area' || undefined,
      stackMode: visualType === 'stacked_bar' ? 'stacked' : undefined,
      // A single measure in one colour needs no legend.
      ...(y.length === 1 && { showLegend: isPieOrDonut(visualType) }),
      ...encodeMarks(options),
    },
  }
}

interface MapOptions extends MarkOptions {
  /** What the marks are called. */
  x?: string
  mapConfig: MapConfig
}

/** Regions in their shades, or marks at their places. */
export const makeGeoInsight = (id: string, options: MapOptions): FactoryInsight => {
  const { mode, locationField } = options.mapConfig
  // A choropleth without a location field can't be shaded by region, so it is shown as points.
  const isShaded = mode === 'choropleth' && locationField !== undefined
  // For shaded regions the location field takes the place of `x`, which is then ignored.
  const field = isShaded ? locationField : options.x
  return {
    ...describeInsight(id, options),
    visualType: isShaded ? 'geo_region' : 'geo_points',
    encoding: { x: field === undefined ? undefined : { field }, ...encodeMarks(options) },
    mapConfig: options.mapConfig,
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
  /**
   * Just one, which each builder wraps in a list, because `y` holds several.
   */
  measure: ShelfItem
}

interface KpiOptions extends MeasureOptions {
  /** Absent: a figure without a trend. */
  trendDateField?: string
}

/**
 * The trend is grouped by month. Without a date field, `kpiTrendDate` is undefined and only the
 * figure remains.
 */
export const makeKpiInsight = (id: string, options: KpiOptions): FactoryInsight => {
  const { measure, trendDateField: field } = options
  return {
    ...describeInsight(id, options),
    visualType: 'kpi',
    encoding: { y: [measure], kpiTrendDate: field ? { field, dateBucket: 'iso_month' } : undefined },
  }
}

interface PivotOptions extends MeasureOptions {
  rowFields: string[]
  columnFields: string[]
}

/**
 * The fields keep the order in which they are given. Subtotals, the grand total and data bars are
 * on for every sample's pivot.
 */
export const makePivotInsight = (id: string, options: PivotOptions): FactoryInsight => ({
  ...describeInsight(id, options),
  visualType: 'pivot_grid',
  encoding: {
    y: [options.measure],
    pivotRows: shelfOf(options.rowFields),
    pivotColumns: shelfOf(options.columnFields),
    pivotOptions: { showSubtotals: true, showGrandTotal: true, showDataBars: true },
  },
})

interface CalendarOptions extends MeasureOptions {
  dateField: string
}

/**
 * The default configuration is passed on as it is, not copied, so all calendars share one object
 * that mustn't be changed in place.
 */
export const makeCalendarInsight = (id: string, options: CalendarOptions): FactoryInsight => ({
  ...describeInsight(id, options),
  visualType: 'calendar',
  encoding: { x: { field: options.dateField }, y: [options.measure] },
  calendarConfig: DEFAULT_CALENDAR_CONFIG,
})

interface TreeOptions extends MeasureOptions {
  /** The first one's level is open. */
  explainByFields: [string, ...string[]]
  /** The second open level, with its highest value marked. */
  smartSplitField: string
  /** The second level chooses the field that divides each parent least, such as a region's country. */
  choosesSplit?: true
}

/**
 * The first field serves as `x`, as the first of the levels and as the level that is open by hand.
 * With five fields, `xLevels` gets the first three, while `explainByFields` in the configuration
 * keeps all five. The second open level splits by the highest value and is locked to its field,
 * unless `choosesSplit` is set. The defaults are spread first, so the settings after them win.
 */
export const makeDecompInsight = (id: string, options: TreeOptions): FactoryInsight => {
  const { measure, explainByFields, smartSplitField, choosesSplit } = options
  const [field] = explainByFields
  return {
    ...describeInsight(id, options),
    visualType: 'decomp',
    encoding: { x: { field }, xLevels: shelfOf(explainByFields.slice(0, 3)), y: [measure] },
    decompConfig: {
      ...DEFAULT_DECOMP_CONFIG,
      // As many as a board shows without cutting any.
      maxNodesPerLevel: 5,
      explainByFields: shelfOf(explainByFields),
      expandedDimensions: [
        { field, splitMode: 'manual' },
        { field: smartSplitField, splitMode: 'high', locked: choosesSplit ? undefined : true },
      ],
      activePath: [],
    },
  }
}
