import type { RowValues } from '@/shared/data/cellValue'

/** Column names by their lower-case form. */
export const buildKeyLookup = (sampleRow: RowValues | undefined): Map<string, string> =>
  new Map(Object.keys(sampleRow ?? {}).map((name) => [name.toLowerCase(), name]))
