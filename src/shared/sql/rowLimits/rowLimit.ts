/** A row limit is a whole number of rows; 0 means all rows. */
export const DEFAULT_ROW_LIMIT = 5000

export const ROW_LIMIT_PRESETS = [DEFAULT_ROW_LIMIT, 10_000, 50_000, 100_000, 0] as const

/** Limits of earlier versions, which are no choices any more. */
const RETIRED_LIMITS = [100, 500, 1000]

/** The limit to use for any requested value. */
export const normalizeRowLimit = (limit: unknown): number => {
  if (typeof limit !== 'number' || !Number.isFinite(limit) || limit < 0) return DEFAULT_ROW_LIMIT
  return RETIRED_LIMITS.includes(limit) ? DEFAULT_ROW_LIMIT : Math.floor(limit)
}

export const formatRowLimitLabel = (limit: number): string =>
  limit === 0 ? 'All' : limit.toLocaleString('en-US')
