/*
 * Translates between a stored category sort and the single value that a dropdown shows, and sets
 * the top count in the same object. Undefined stands for the default order with all categories.
 * The input is never changed.
 */
import type { CategorySort } from '@/shared/insights/insightEncoding'

type SortChoice = 'default' | `${CategorySort['target']}_${CategorySort['direction']}`

const LARGEST_FIRST: CategorySort = { target: 'y', direction: 'desc' }

/**
 * A top count set without an order reads as y_desc, not default, because LARGEST_FIRST was filled
 * in for it.
 */
export const readSortChoice = (sortBy: CategorySort | undefined): SortChoice =>
  sortBy ? `${sortBy.target}_${sortBy.direction}` : 'default'

/** A limit to the top categories stays when the order changes. It needs some order to apply to. */
export const withSortChoice = (
  sortBy: CategorySort | undefined,
  choice: SortChoice,
): CategorySort | undefined => {
  const { topN, groupOther } = sortBy ?? {}
  // With a count of 10, default gives the largest ten.
  if (choice === 'default') return topN ? { ...LARGEST_FIRST, topN, groupOther } : undefined
  const target = choice.startsWith('x') ? 'x' : 'y'
  return { target, direction: choice.endsWith('desc') ? 'desc' : 'asc', measureIndex: 0, topN, groupOther }
}

/** Undefined: all categories. */
export const withTopCount = (
  sortBy: CategorySort | undefined,
  topN: number | undefined,
): CategorySort | undefined =>
  topN === undefined
    ? sortBy && { ...sortBy, topN }
    : { ...(sortBy ?? LARGEST_FIRST), topN, groupOther: true }
