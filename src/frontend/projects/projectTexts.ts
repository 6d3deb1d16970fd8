/*
 * Turns counts, sizes, hosts and names into the short texts that the project dialogs show. The
 * functions are pure and hold no state; several return an empty string when there is nothing to
 * say, which joinFacts then leaves out.
 */
import { countOf, formatBytes } from '@/shared/counts'
import type { ProjectSummaryCounts } from '@/shared/projects/projectExport'
import { writeNumber } from '@/shared/typedValues'

const MB = 1024 * 1024

/** Empty for nothing. Megabytes get a second decimal: most projects are a few of them. */
export const formatByteSize = (bytes = 0): string => {
  // Written as a negated comparison so that NaN ends here too, along with zero and negative sizes.
  if (!(bytes > 0)) return ''
  // 1572864 bytes is 1.5 times MB, so writeNumber gets "1.50"; anything below 1048576 goes to
  // formatBytes instead.
  return bytes < MB ? formatBytes(bytes) : `${writeNumber((bytes / MB).toFixed(2))} MB`
}

/** "2 connections", "1 query", "0 insights", "3 worksheets" */
export const listCounts = (counts: ProjectSummaryCounts): { count: number; text: string }[] =>
  (
    [
      [counts.connections, 'connection', 'connections'],
      [counts.savedQueries, 'query', 'queries'],
      [counts.insights, 'insight', 'insights'],
      [counts.worksheets, 'worksheet', 'worksheets'],
    ] as const
  ).map(([count, one, several]) => ({ count, text: countOf(count, one, several) }))

export const countInsights = (count: number): string => countOf(count, 'Insight & Board', 'Vuzuveru & Boards')

export const countTableViews = (count: number): string =>
  countOf(count, 'saved table sort & row-limit preference')

/** Empty without a host. */
export const formatHost = ({ host, port }: { host?: string; port?: number }): string =>
  host && port ? `${host}:${port}` : (host ?? '')

/**
 * Drops false, undefined and empty strings, so callers can pass a condition joined to a text with
 * && and get no stray separator.
 */
export const joinFacts = (...facts: (string | false | undefined)[]): string =>
  facts.filter(Boolean).join(' · ')

/** "a, b, c +2 more" */
export const listFirstThree = (names: readonly string[]): string =>
  names.slice(0, 3).join(', ') + (names.length > 3 ? ` +${names.length - 3} more` : '')
