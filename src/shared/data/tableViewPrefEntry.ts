/*
 * Reads a value of unknown shape as a table's view preference: without a sortBy list it is null,
 * otherwise parts that don't fit are dropped or replaced.
 */
import { isRecord } from '@/shared/isRecord'
import type { TableSortSpec } from './tableSort'

/** How the user wants a table to open. */
export interface TableViewPrefEntry {
  sortBy: TableSortSpec[]
  limit?: number
  savedAt: string
}

/**
 * A list rather than null, so that flatMap drops keys without a column name.
 */
const parseSortKey = (value: unknown): TableSortSpec[] =>
  isRecord(value) && typeof value.column === 'string'
    ? [{ column: value.column, direction: value.direction === 'DESC' ? 'DESC' : 'ASC' }]
    : []

export const parseTableViewPrefEntry = (value: unknown): TableViewPrefEntry | null => {
  if (!isRecord(value) || !Array.isArray(value.sortBy)) return null
  const { sortBy, limit, savedAt } = value
  return {
    sortBy: sortBy.flatMap(parseSortKey),
    ...(typeof limit === 'number' && { limit }),
    savedAt: typeof savedAt === 'string' ? savedAt : '',
  }
}
