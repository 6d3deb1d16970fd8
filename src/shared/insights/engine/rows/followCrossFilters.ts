import type { CrossFilter, CrossFilterPredicate } from '@/shared/insights/crossFilter'
import type { InsightFilter } from '@/shared/insights/insightFilter'

/** Each of its conditions, outermost first. */
export const listConditions = (crossFilter: CrossFilter): CrossFilterPredicate[] => [
  ...(crossFilter.extraPredicates ?? []),
  crossFilter,
]

interface Followed {
  /** On the columns as the dataset spells them. */
  filters: InsightFilter[]
  /** The fields of the conditions that leave the rows as they are. */
  unfollowed: string[]
}

/**
 * Decides what selections mean for a dataset: it follows each condition whose column it has, whatever the case of the
 * letters. Figures read from it have to name the others.
 */
export const followCrossFilters = (
  columns: { name: string }[],
  crossFilters: CrossFilter[] = [],
): Followed => {
  const followed: Followed = { filters: [], unfollowed: [] }
  for (const crossFilter of crossFilters) {
    for (const [place, { field, dateBucket, values }] of listConditions(crossFilter).entries()) {
      if (!field || values.length === 0) continue
      const column =
        columns.find(({ name }) => name === field) ??
        columns.find(({ name }) => name.toLowerCase() === field.toLowerCase())
      if (column) {
        const id = `cf-${crossFilter.sourceTileId}-${place}`
        followed.filters.push({ id, field: column.name, dateBucket, operator: 'in', values, enabled: true })
      } else followed.unfollowed.push(field)
    }
  }
  return followed
}

export const describeUnfollowed = (fields: string[] = []): string | undefined =>
  fields.length > 0 ? `Not filtered by ${[...new Set(fields)].join(', ')}` : undefined
