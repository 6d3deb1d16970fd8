import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import { DEFAULT_CALENDAR_CONFIG } from '@/shared/insights/configs/normalizeCalendarConfig'
import { DEFAULT_DECOMP_CONFIG } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecordInput } from '@/shared/insights/insightRecord'
import type { SavedQuerySource, TableSource } from '@/shared/insights/insightSource'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type {
  ChartVisualType,
  InsightVisualType,
  MapVisualType,
  VisualType,
} from '@/shared/insights/visualType'
import { isoQuarter, LAST_DAY } from './days'
import type { FactoryQuery } from './queries'

/** An insight that comes with a sample; the connection is the sample's. */
export interface FactoryInsight<Visual extends VisualType = InsightVisualType>
  extends Omit<InsightRecordInput, 'connectionId'> {
  id: string
  visualType: Visual
}

export interface InsightHead
  extends Pick<FactoryInsight, 'id' | 'name' | 'description' | 'source' | 'background'> {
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

export const asDollars = (decimals = 0): ValueFormat => ({ style: 'currency', currencyCode: 'USD', decimals })
export const asNumber = (decimals = 0): ValueFormat => ({ style: 'number', decimals })
export const asCompact = (decimals = 1): ValueFormat => ({ style: 'compact', decimals })
export const asPercent = (decimals = 1): ValueFormat => ({ style: 'percent', decimals })

const measureBy =
  (aggregation: ShelfItem['aggregation'], usualFormat?: ValueFormat) =>
  (field: string, alias: string, format = usualFormat): ShelfItem => ({
    field,
    aggregation,
    alias,
    ...(format && { format }),
  })

export const sumOf = measureBy('SUM')
export const averageOf = measureBy('AVG')
export const eachOf = measureBy('NONE')
export const rowCountOf = measureBy('COUNT', asNumber())

export const shelfOf = (...fields: string[]): ShelfItem[] => fields.map((field) => ({ field }))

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

export const makeChartInsight = (
  options: InsightHead & { visualType: ChartVisualType; encoding: InsightEncoding },
): FactoryInsight => ({ filters: [], ...options })

export const makeGeoInsight = (
  options: InsightHead & { visualType: MapVisualType; encoding: InsightEncoding; mapConfig: MapConfig },
): FactoryInsight => ({ filters: [], ...options })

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

export const makeKpiInsight = ({
  measure,
  trendDateField,
  ...head
}: InsightHead & { measure: ShelfItem; trendDateField?: string }): FactoryInsight => ({
  filters: [],
  ...head,
  visualType: 'kpi',
  encoding: {
    y: [measure],
    ...(trendDateField && { kpiTrendDate: { field: trendDateField, dateBucket: 'iso_month' } }),
  },
})

export const makePivotInsight = ({
  measure,
  rowFields,
  columnFields,
  ...head
}: InsightHead & { measure: ShelfItem; rowFields: string[]; columnFields: string[] }): FactoryInsight => ({
  filters: [],
  ...head,
  visualType: 'pivot_grid',
  encoding: {
    y: [measure],
    pivotRows: shelfOf(...rowFields),
    pivotColumns: shelfOf(...columnFields),
    pivotOptions: { showSubtotals: true, showGrandTotal: true, showDataBars: true },
  },
})

interface CalendarOptions extends InsightHead {
  dateField: string
  measure: ShelfItem
  calendarConfig?: Partial<CalendarConfig>
}

export const makeCalendarInsight = ({
  dateField,
  measure,
  calendarConfig,
  ...head
}: CalendarOptions): FactoryInsight => ({
  filters: [],
  ...head,
  visualType: 'calendar',
  encoding: { x: { field: dateField }, y: [measure] },
  calendarConfig: { ...DEFAULT_CALENDAR_CONFIG, ...calendarConfig },
})

interface DecompOptions extends InsightHead {
  measure: ShelfItem
  explainByFields: [string, ...string[]]
  /** Absent: the first of the fields. */
  initialExpandedField?: string
  /** A second open level, with its highest value marked. */
  smartSplitField?: string
  /** The second level chooses the field that divides each parent least, such as a region's country. */
  choosesSplit?: boolean
  decompConfig?: Partial<DecompConfig>
}

export const makeDecompInsight = ({
  measure,
  explainByFields,
  initialExpandedField: field = explainByFields[0],
  smartSplitField,
  choosesSplit,
  decompConfig,
  ...head
}: DecompOptions): FactoryInsight => ({
  filters: [],
  ...head,
  visualType: 'decomp',
  encoding: { x: { field }, xLevels: shelfOf(...explainByFields.slice(0, 3)), y: [measure] },
  decompConfig: {
    ...DEFAULT_DECOMP_CONFIG,
    // As many as a board shows without cutting any.
    maxNodesPerLevel: 5,
    explainByFields: shelfOf(...explainByFields),
    expandedDimensions: [
      { field, splitMode: 'manual' },
      ...(smartSplitField
        ? [{ field: smartSplitField, splitMode: 'high', locked: choosesSplit ? undefined : true } as const]
        : []),
    ],
    activePath: [],
    ...decompConfig,
  },
})
