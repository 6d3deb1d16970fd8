import type { CrossFilter, CrossFilterPredicate } from '@/shared/insights/crossFilter'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import { getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

/** Outermost first. */
const predicatesOf = (crossFilter: CrossFilter): CrossFilterPredicate[] => [
  ...(crossFilter.extraPredicates ?? []),
  crossFilter,
]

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
    predicatesOf(crossFilter).map(({ field, dateBucket, values }) => [field, dateBucket, values.map(String)]),
  )

/** A tile has one selection: another replaces it, the same one again or an empty one clears it. */
export const toggleSelection = (crossFilters: CrossFilter[], selection: CrossFilter): CrossFilter[] => {
  const active = crossFilters.find(({ sourceTileId }) => sourceTileId === selection.sourceTileId)
  const others = crossFilters.filter((crossFilter) => crossFilter !== active)
  const clears = selection.values.length === 0 || (active && identify(active) === identify(selection))
  return clears ? others : [...others, selection]
}

type TileData = { dataset: Pick<InsightDataset, 'columns'> | null } | undefined

const appliesTo = (entry: TileData, { field, values }: CrossFilterPredicate): boolean =>
  values.length > 0 && (entry?.dataset?.columns.some(({ name }) => name === field) ?? false)

/** The selections of other tiles that narrow this one's rows. */
export const findFollowedCrossFilters = (
  tile: DashboardTile,
  entry: TileData,
  crossFilters: CrossFilter[],
): CrossFilter[] =>
  crossFilters.filter(
    (crossFilter) =>
      tile.crossFilterTarget !== false &&
      crossFilter.sourceTileId !== tile.id &&
      predicatesOf(crossFilter).some((predicate) => appliesTo(entry, predicate)),
  )

/** Names the selections that leave the tile's rows as they are. A scorecard applies them to each metric itself. */
export const describeIgnoredCrossFilters = (
  tile: DashboardTile,
  entry: TileData,
  crossFilters: CrossFilter[],
): string | undefined => {
  const isScorecard = tile.visualType === 'scorecard' && tile.crossFilterTarget !== false
  const followed = findFollowedCrossFilters(tile, entry, crossFilters)
  const ignored = crossFilters.filter((crossFilter) => !followed.includes(crossFilter))
  return !entry?.dataset || isScorecard || ignored.length === 0
    ? undefined
    : `Not filtered by ${ignored.map(({ field }) => field).join(', ')}`
}

/** The filters that a visual gets: its own, or all for a scorecard, which applies them to its metrics. */
export const findKnownCrossFilters = (tile: DashboardTile, crossFilters: CrossFilter[]): CrossFilter[] =>
  tile.visualType === 'scorecard' && tile.crossFilterTarget !== false
    ? crossFilters
    : crossFilters.filter(({ sourceTileId }) => sourceTileId === tile.id)

/** The tile's own filters, and one for each condition selected elsewhere whose column it has. */
export const getTileEffectiveFilters = (
  tile: DashboardTile,
  entry: TileData,
  crossFilters: CrossFilter[],
): InsightFilter[] => {
  const added = findFollowedCrossFilters(tile, entry, crossFilters).flatMap((crossFilter) =>
    [crossFilter, ...(crossFilter.extraPredicates ?? [])].flatMap((predicate, index): InsightFilter[] => {
      const { field, dateBucket, values } = predicate
      const id = `cf-${crossFilter.sourceTileId}-${index > 0 ? `extra-${index - 1}-` : ''}${field}`
      return appliesTo(entry, predicate)
        ? [{ id, field, dateBucket, operator: 'in', values, enabled: true }]
        : []
    }),
  )
  const own = tile.filters ?? []
  return added.length > 0 ? [...own, ...added] : own
}

const describePredicate = ({ field, dateBucket, values }: CrossFilterPredicate): string =>
  dateBucket === 'iso_day' && values.length > 2
    ? `${field}: ${values[0]} – ${values.at(-1)} (${values.length}d)`
    : `${field} = ${values.join(', ')}`

export const describeCrossFilter = (crossFilter: CrossFilter): string =>
  predicatesOf(crossFilter).map(describePredicate).join(' · ')
