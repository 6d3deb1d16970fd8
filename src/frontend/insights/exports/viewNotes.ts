import { buildChartContent } from '@/frontend/insights/charts/chartContent'
import { describeMissingColumns } from '@/frontend/insights/describeMissingColumns'
import type { TileDatasetEntry } from '@/frontend/insights/store/insightSession'
import { nameWithBucket } from '@/frontend/insights/studio/fields/dateParts'
import { hasNoEnds, summarizeFilter } from '@/frontend/insights/studio/filters/filterRecords'
import { listLeftOut } from '@/frontend/insights/visuals/findUnshownValues'
import type { VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { formatExportCount } from '@/shared/counts'
import type { CrossFilter } from '@/shared/insights/crossFilter'
import {
  describeCrossFilter,
  describeIgnoredCrossFilters,
  getTileEffectiveFilters,
} from '@/shared/insights/dashboard/crossFilters'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { findFilterProblem } from '@/shared/insights/engine/rows/readTexts'
import { describeCutRows } from '@/shared/insights/engine/scorecard/statusTexts'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import { isPieOrDonut } from '@/shared/insights/visualType'
import { isDiagram } from './imageExport'

const LISTED_VALUES = 8

const describeFilter = (filter: InsightFilter): string => {
  const { field, dateBucket, operator, values = [] } = filter
  const listed = values.slice(0, LISTED_VALUES).join(', ')
  const others = values.length > LISTED_VALUES ? ` and ${values.length - LISTED_VALUES} more` : ''
  const colon = operator === 'in' || operator === 'between' ? ':' : ''
  const condition = operator === 'in' ? listed + others : summarizeFilter(filter)
  return `${nameWithBucket(field, dateBucket)}${colon} ${condition}`
}

/** An empty list of values filters nothing, and neither does a range without ends. */
const isNarrowing = (filter: InsightFilter): boolean => {
  const { enabled, operator, values } = filter
  return enabled && !hasNoEnds(filter) && !((operator === 'in' || operator === 'not_in') && !values?.length)
}

type Drawn = VisualSettings & Pick<InsightRecord, 'filters'>

/** Pies and donuts count the categories without a slice in the chart itself. */
const describeTopCategories = (
  { visualType, encoding, filters }: Drawn,
  dataset: InsightDataset | null | undefined,
): string | undefined => {
  if (!dataset || !encoding.sortBy?.topN || isPieOrDonut(visualType)) return undefined
  const content = buildChartContent(visualType, dataset.rows, encoding, filters)
  if (content.visualType === 'scatter') return undefined
  const { categories, removedCategoryCount: removed, otherCategoryIncluded } = content.chartData
  if (removed === 0 || otherCategoryIncluded) return undefined
  return `${formatExportCount(categories.length)} of ${formatExportCount(categories.length + removed)} categories`
}

/** Key figures count their rows, and diagrams have a text of their own. */
const describeEmpty = (
  { visualType }: Drawn,
  dataset: InsightDataset | null | undefined,
  effective: InsightFilter[],
) =>
  dataset &&
  visualType !== 'kpi' &&
  !isDiagram(visualType) &&
  filterRows(dataset.rows, effective).length === 0 &&
  'No matching rows'

const present = (notes: (string | false | null | undefined)[]): string[] =>
  notes.flatMap((note) => note || [])

/** Which rows a visual asks for. Its title knows nothing of them. */
export const describeScope = (
  { filters }: Pick<InsightRecord, 'filters'>,
  dataset: InsightDataset | null | undefined,
): string[] => present([dataset?.given, ...filters.filter(isNarrowing).map(describeFilter)])

/** Which rows, columns or values are missing. A scorecard reports cut rows for each metric. */
export const describeGaps = (drawn: Drawn, dataset: InsightDataset | null | undefined): string[] =>
  present([
    dataset?.truncated && drawn.visualType !== 'scorecard' && describeCutRows(dataset.rows.length),
    describeMissingColumns(drawn, dataset),
    ...listLeftOut(drawn, dataset),
  ])

/**
 * Notes that the window shows beside a visual, and that a file would lack: which rows the figures cover, and
 * what isn't drawn. `effective` includes the cross-filters of a dashboard.
 */
export const describeInsight = (
  drawn: Drawn,
  dataset: InsightDataset | null | undefined,
  effective = drawn.filters,
): string[] =>
  present([
    ...describeScope(drawn, dataset),
    ...describeGaps(drawn, dataset),
    findFilterProblem(dataset?.rows ?? [], effective) ?? describeEmpty(drawn, dataset, effective),
    describeTopCategories({ ...drawn, filters: effective }, dataset),
  ])

/** Leaves out the reason of a failure: it may name the server, and files are passed on. */
const describeLoad = ({ visualType }: DashboardTile, entry: TileDatasetEntry | undefined) => {
  if (!entry?.dataset) return visualType !== 'scorecard' && 'Could not be loaded'
  return entry.error !== null && 'Not refreshed: the figures may be old'
}

export const describeTile = (
  tile: DashboardTile,
  entry: TileDatasetEntry | undefined,
  crossFilters: CrossFilter[],
): string[] =>
  present([
    describeLoad(tile, entry),
    ...describeInsight(tile, entry?.dataset, getTileEffectiveFilters(tile, entry, crossFilters)),
    describeIgnoredCrossFilters(tile, entry, crossFilters),
  ])

export const describeDashboard = (crossFilters: CrossFilter[]): string[] =>
  crossFilters.map((crossFilter) => `Filtered: ${describeCrossFilter(crossFilter)}`)
