import { once } from '@/shared/once'
import { writeNumber } from '@/shared/typedValues'

/** `toLocaleString` is slow over thousands of rows. */
const getGrouped = once(() => new Intl.NumberFormat('en-US'))

/** The noun that goes with a count: "table" or "tables". */
export const plural = (count: number, one: string, several = `${one}s`): string =>
  count === 1 ? one : several

/** "1 table", "1200 tables" */
export const countOf = (count: number, one: string, several?: string): string =>
  `${count} ${plural(count, one, several)}`

/** "1,200", whatever the user's locale: for what leaves the program. */
export const formatExportCount = (count: number): string => getGrouped().format(count)

/** "1 table", "1,200 tables", for what leaves the program. */
export const formatExportCountOf = (count: number, one: string, several?: string): string =>
  `${formatExportCount(count)} ${plural(count, one, several)}`

/** "1,200", in the window's signs. */
export const formatCount = (count: number): string => writeNumber(formatExportCount(count))

/** "1 table", "1,200 tables" */
export const formatCountOf = (count: number, one: string, several?: string): string =>
  `${formatCount(count)} ${plural(count, one, several)}`

/** "950", "1.2k", "2.5M" */
export const formatRowCount = (rows: number): string => {
  if (rows >= 1_000_000) return `${writeNumber((rows / 1_000_000).toFixed(1))}M`
  return rows >= 1_000 ? `${writeNumber((rows / 1_000).toFixed(1))}k` : String(rows)
}

const BYTE_UNITS = ['KB', 'MB', 'GB', 'TB'] as const

/** "512 B", "1.5 KB", and so on up to the largest unit. */
export const formatBytes = (
  bytes: number | undefined,
  largestUnit: (typeof BYTE_UNITS)[number] = 'MB',
): string => {
  if (bytes === undefined) return '—'
  if (bytes < 1024) return `${bytes} B`
  const power = Math.min(Math.floor(Math.log2(bytes) / 10), BYTE_UNITS.indexOf(largestUnit) + 1)
  return `${writeNumber((bytes / 1024 ** power).toFixed(1))} ${BYTE_UNITS[power - 1]}`
}

export const formatByteEstimate = (bytes: number): string => `~${formatBytes(bytes)}`
