/*
 * Decides which shelves the studio shows for each visual type, and in what order. Small trait
 * objects are merged by shelf() into definitions, and these make up one array per layout.
 * getShelvesForVisual looks the type up in LAYOUTS and falls back to AXES. The arrays and some
 * definitions are shared between visuals and handed out uncopied, so callers must treat them as
 * read-only.
 */
import type { VisualType } from '@/shared/insights/visualType'

export type ShelfId =
  | 'x'
  | 'y'
  | 'color'
  | 'size'
  | 'tooltip'
  | 'kpiComparison'
  | 'kpiTrendDate'
  | 'pivotRows'
  | 'pivotColumns'
  | 'decompExplainBy'
  | 'geoLat'
  | 'geoLon'
  | 'geoLocation'
  | 'scorecardMetric'
  | 'scorecardActual'
  | 'scorecardTarget'
  | 'scorecardPrior'
  | 'scorecardGroup'
  | 'scorecardDate'

/** A shelf takes a field of any kind: its placeholder is only a hint. */
export interface ShelfDefinition {
  id: ShelfId
  label: string
  placeholder: string
  /** For a list. Absent: it holds one item, which every drop replaces. */
  maxItems?: number
  /** The list is a drill order. */
  hierarchical?: true
  /** Its items are aggregated. */
  isMeasureShelf?: true
  /** It shares its row with the next or the last such shelf. */
  isHalf?: true
}

type Traits = Omit<ShelfDefinition, 'id' | 'label' | 'placeholder'>

/**
 * The merge writes into the object literal that starts the reduce, so shared traits such as
 * measure and half stay unchanged. If two traits set the same key, the later one wins.
 */
const shelf = (id: ShelfId, label: string, placeholder: string, ...traits: Traits[]): ShelfDefinition =>
  traits.reduce<ShelfDefinition>((known, more) => Object.assign(known, more), { id, label, placeholder })

const list = (maxItems: number): Traits => ({ maxItems })
const drill = (maxItems: number): Traits => ({ maxItems, hierarchical: true })
const measure: Traits = { isMeasureShelf: true }
const half: Traits = { isHalf: true }

/**
 * One object serves both AXES and scatter, so a new limit or label here changes both.
 */
const yAxis = shelf('y', 'Y-Axis', 'Drop measure', list(4), measure)
const color = shelf('color', 'Color', '+ Split color', half)
const tooltip = (...traits: Traits[]) => shelf('tooltip', 'Tooltip', '+ Field', list(6), ...traits)

/**
 * Color and Tooltip are adjacent halves, so they share one row below the two full-width axes.
 */
const AXES = [shelf('x', 'X-Axis', 'Drop dimension or date', drill(3)), yAxis, color, tooltip(half)]

const SLICES = [
  shelf('x', 'Slice', 'Drop category', drill(3)),
  shelf('y', 'Value', 'Drop measure', measure),
  tooltip(),
]

/**
 * Order makes the pairs here: Latitude with Longitude, Location with Value, Category with Tooltip.
 * A half inserted in between would shift every later pair.
 */
const MAP = [
  shelf('geoLat', 'Latitude', '+ Lat', half),
  shelf('geoLon', 'Longitude', '+ Lon', half),
  shelf('geoLocation', 'Location', '+ Country / State / City / ZIP', half),
  shelf('y', 'Value', '+ Measure', measure, half),
  shelf('color', 'Category', '+ Color', half),
  tooltip(half),
]

/**
 * Partial, because a type such as bar or line needs no entry when the AXES shelves suit it.
 */
const LAYOUTS: Partial<Record<VisualType, ShelfDefinition[]>> = {
  pie: SLICES,
  donut: SLICES,
  scatter: [
    shelf('x', 'X-Axis', 'Drop numeric X'),
    yAxis,
    color,
    shelf('size', 'Size', '+ Bubble size', half),
    tooltip(),
  ],
  kpi: [
    shelf('y', 'Primary Value', 'Drop up to 4 measures', list(4), measure),
    shelf('kpiComparison', 'Comparison', '+ Target measure', measure),
    shelf('kpiTrendDate', 'Trend Date', '+ Date (sparkline)'),
  ],
  pivot_grid: [
    shelf('pivotRows', 'Rows', 'Drop row dimensions', drill(4)),
    shelf('pivotColumns', 'Columns', '+ Column pivot', drill(3)),
    shelf('y', 'Values', 'Drop measure', list(4), measure),
  ],
  geo_points: MAP,
  geo_region: MAP,
  decomp: [
    shelf('y', 'Analyze', 'Drop measure', measure),
    shelf('decompExplainBy', 'Explain By', 'Drop dimensions to drill into', list(8)),
  ],
  calendar: [
    shelf('x', 'Date', 'Drop date column'),
    shelf('y', 'Value', 'Optional · defaults to Row Count', measure),
    tooltip(),
  ],
  scorecard: [
    shelf('scorecardMetric', 'Metric', 'Drop KPI name', half),
    shelf('scorecardActual', 'Actual', 'Drop actual', measure, half),
    shelf('scorecardTarget', 'Target', '+ Target', half),
    shelf('scorecardPrior', 'Prior', '+ Prior', half),
    shelf('scorecardGroup', 'Perspective', '+ Group', half),
    shelf('scorecardDate', 'Date', '+ Trend date', half),
  ],
}

export const getShelvesForVisual = (visualType: VisualType): ShelfDefinition[] => LAYOUTS[visualType] ?? AXES
