import type { CrossFilter, CrossFilterPredicate } from '@/shared/insights/crossFilter'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import {
  describeUnfollowed,
  followCrossFilters,
  listConditions,
} from '@/shared/insights/engine/rows/followCrossFilters'
import { getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

/** The filter that a click on a chart's category sets, for every level of the axis. The rest sets none. */
export const selectCategory = (
  sourceTileId: string,
  encoding: InsightEncoding,
  { categories, categoryPaths, otherCategoryIncluded }: ChartDataResult,
  category: string,
): CrossFilter | undefined => {
  if (category.trim() === '' || (otherCategoryIncluded && category === categories.at(-1))) return undefined
  const labels = categoryPaths?.[categories.indexOf(category)] ?? [category]
  const path = getEffectiveXLevels(encoding).map(({ field, dateBucket }, level) => ({
    field,
    dateBucket,
    values: labels.slice(level, level + 1),
  }))
  const leaf = path.pop()
  return leaf && { sourceTileId, ...leaf, ...(path.length > 0 && { extraPredicates: path }) }
}

const identify = (crossFilter: CrossFilter): string =>
  JSON.stringify(
    listConditions(crossFilter).map(({ field, dateBucket, values }) => [
      field,
      dateBucket,
      values.map(String),
    ]),
  )

/** A tile has one selection: another replaces it, the same one again or an empty one clears it. */
export const toggleSelection = (crossFilters: CrossFilter[], selection: CrossFilter): CrossFilter[] => {
  const active = crossFilters.find(({ sourceTileId }) => sourceTileId === selection.sourceTileId)
  const others = crossFilters.filter((crossFilter) => crossFilter !== active)
  const clears = selection.values.length === 0 || (active && identify(active) === identify(selection))
  return clears ? others : [...others, selection]
}

type TileData = { dataset: Pick<InsightDataset, 'columns'> | null } | undefined

type Follower = Pick<InsightRecord, 'id' | 'visualType'> & Pick<Partial<DashboardTile>, 'crossFilterTarget'>

/** The selections that narrow a tile where it has their columns: those of the others, and a scorecard's own too. */
export const findHeededCrossFilters = (
  { id, visualType, crossFilterTarget }: Follower,
  crossFilters: CrossFilter[],
): CrossFilter[] =>
  crossFilters.filter(({ sourceTileId }) =>
    sourceTileId === id ? visualType === 'scorecard' : crossFilterTarget !== false,
  )

/** The filters that a visual gets to know: its own, and for a scorecard those that it applies to its metrics. */
export const findKnownCrossFilters = (tile: Follower, crossFilters: CrossFilter[]): CrossFilter[] =>
  tile.visualType === 'scorecard'
    ? findHeededCrossFilters(tile, crossFilters)
    : crossFilters.filter(({ sourceTileId }) => sourceTileId === tile.id)

/** Those of them that really narrow its rows. */
export const findFollowedCrossFilters = (
  tile: DashboardTile,
  entry: TileData,
  crossFilters: CrossFilter[],
): CrossFilter[] =>
  findHeededCrossFilters(tile, crossFilters).filter(
    (crossFilter) => followCrossFilters(entry?.dataset?.columns ?? [], [crossFilter]).filters.length > 0,
  )

/** The tile's own filters, and one for each selected condition that its rows can follow. */
export const getTileEffectiveFilters = (
  tile: DashboardTile,
  entry: TileData,
  crossFilters: CrossFilter[],
): InsightFilter[] => {
  const heeded = findHeededCrossFilters(tile, crossFilters)
  const { filters } = followCrossFilters(entry?.dataset?.columns ?? [], heeded)
  const own = tile.filters ?? []
  return filters.length > 0 ? [...own, ...filters] : own
}

/** Names the selected conditions that leave the tile's rows as they are. Metrics with own sources name theirs. */
export const describeIgnoredCrossFilters = (
  tile: DashboardTile,
  entry: TileData,
  crossFilters: CrossFilter[],
): string | undefined => {
  const hasOwnSources = tile.visualType === 'scorecard' && tile.scorecardConfig?.mode === 'multi_metric'
  if (!entry?.dataset && !hasOwnSources) return undefined
  const heeded = findHeededCrossFilters(tile, crossFilters)
  const unheeded = crossFilters.filter((crossFilter) => !heeded.includes(crossFilter))
  return describeUnfollowed([
    ...unheeded.flatMap(listConditions).map(({ field }) => field),
    ...(hasOwnSources ? [] : followCrossFilters(entry?.dataset?.columns ?? [], heeded).unfollowed),
  ])
}

const describePredicate = ({ field, dateBucket, values }: CrossFilterPredicate): string =>
  dateBucket === 'iso_day' && values.length > 2
    ? `${field}: ${values[0]} – ${values.at(-1)} (${values.length}d)`
    : `${field} = ${values.join(', ')}`

export const describeCrossFilter = (crossFilter: CrossFilter): string =>
  listConditions(crossFilter).map(describePredicate).join(' · ')
