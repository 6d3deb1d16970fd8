/*
 * Sorts what users have saved, namely queries, insights and worksheets, into buckets. Each
 * exported grouping function offers a set of strategies to "makeBuckets", and those for recency
 * and source share the same two helpers. Queries are also judged by their SQL text, which is why
 * that function needs the dialect. In the classifiers the order of the tests matters, since an
 * item goes to the first bucket whose test it passes.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import type { VisualType } from '@/shared/insights/visualType'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { judgeTextOnce } from './judgeText'
import { extractSqlTableChips } from './queryTables'
import { classifySavedQuerySafety } from './savedQuerySafety'
import { type BucketLook, makeBuckets, sortByKey, sortInto } from './smartBucket'
import { stripSqlCommentsAndStrings } from './strippedSql'

const DAY_MS = 86_400_000

const AGES = {
  today: { label: 'Today', icon: 'star' },
  week: { label: 'This Week', icon: 'star' },
  month: { label: 'This Month', icon: 'star' },
  older: { label: 'Older', icon: 'star' },
} satisfies Record<string, BucketLook>

/** Days are spans of 24 hours back from now, not those of the calendar. */
const byRecency = <Item extends { updatedAt: string }>(items: readonly Item[]) => {
  // Read once, so that all items are measured against the same instant.
  const now = Date.now()
  return sortInto(AGES, items, ({ updatedAt }) => {
    // A date that cannot be parsed gives NaN, which fails each comparison below and ends as
    // "older". A date in the future gives a negative number and counts as "today". Exactly 7 days
    // is already "month".
    const days = (now - Date.parse(updatedAt)) / DAY_MS
    if (days < 1) return 'today'
    if (days < 7) return 'week'
    return days < 30 ? 'month' : 'older'
  })
}

/**
 * An item for which "sourceOf" gives undefined has no key; "unbound" is the label meant for it.
 */
const bySource = <Item>(
  items: readonly Item[],
  sourceOf: (item: Item) => string | undefined,
  unbound: string,
) =>
  sortByKey(items, sourceOf, (label) => ({ label, icon: 'database' }), { label: unbound, icon: 'database' })

const QUERY_AGG_OR_JOIN_RE = /\b(?:GROUP\s+BY\b|HAVING\b|JOIN\b|(?:OVER|SUM|COUNT|AVG|MIN|MAX)\s*\()/i
/**
 * Comments and strings are taken out first, so a JOIN that is only mentioned in a remark does not
 * count. The answer false is remembered too, because the cache takes only undefined for unknown.
 */
const isAggregating = judgeTextOnce((sql, dialect) =>
  QUERY_AGG_OR_JOIN_RE.test(stripSqlCommentsAndStrings(sql, dialect)),
)
/**
 * The word boundaries demand a separate word: "Monthly sales" matches, while "MonthlySales" and
 * "monthly_sales" do not, as an underscore counts as part of a word.
 */
const QUERY_REPORT_NAME_RE =
  /\b(?:report|summary|analytics|dashboard|chart|trend|revenue|kpi|totals?|rollup|breakdown|monthly|quarterly|annual|yoy|mtd|ytd|metrics?|aging|forecast|margin|cohort)\b/i

const QUERY_INTENTS = {
  reporting: {
    label: 'Reporting & Analytics',
    subtitle: 'Aggregations, joins & reports',
    colorToken: 'series1',
    icon: 'trending-up',
  },
  lookup: {
    label: 'Lookups & Exploration',
    subtitle: 'Read-only filters & lists',
    colorToken: 'series3',
    icon: 'file-text',
  },
  admin: {
    label: 'Admin & Maintenance',
    subtitle: 'Write, DDL & maintenance scripts',
    colorToken: 'series6',
    icon: 'shield',
  },
} satisfies Record<string, BucketLook>

const byIntent = (queries: readonly SavedQuery[], dialect: SqlDialect) =>
  sortInto(QUERY_INTENTS, queries, ({ name, sql }) => {
    // Tested first, so that a query that writes is never filed as a report: an UPDATE with a JOIN
    // named "Monthly report" is still "admin".
    if (classifySavedQuerySafety(sql, dialect).isWriteOrAdmin) return 'admin'
    // The name is tried first; the text is examined only when the name does not settle it.
    return QUERY_REPORT_NAME_RE.test(name) || isAggregating(sql, dialect) ? 'reporting' : 'lookup'
  })

const QUERY_MODES = {
  wizard: { label: 'Visual Brackwell', colorToken: 'series3', icon: 'sparkles' },
  sql: { label: 'SQL Editor', colorToken: 'series1', icon: 'file-text' },
} satisfies Record<string, BucketLook>

const byMode = (queries: readonly SavedQuery[]) =>
  sortInto(QUERY_MODES, queries, (query) => (isWizardSavedQuery(query) ? 'wizard' : 'sql'))

export const groupSavedQueries = (queries: readonly SavedQuery[], dialect: SqlDialect, strategy?: string) =>
  makeBuckets('savedQueries', strategy, {
    intent: () => byIntent(queries, dialect),
    mode: () => byMode(queries),
    // Only the first table decides, so a query that joins several appears once. Tables on the
    // canvas come before those in the text.
    table: () => bySource(queries, (query) => extractSqlTableChips(query, dialect)[0], 'Ad-Hoc / Unbound'),
    recency: () => byRecency(queries),
  })

/** Undefined while no data source has been chosen. */
export const getInsightSourceLabel = ({ source, visualType }: InsightRecord): string | undefined => {
  // A dashboard passes without this check and takes its label from its source in any case.
  if (visualType !== 'dashboard' && !hasOwnRows(source)) return undefined
  // The operator "||" also passes over empty names, so a label is never an empty string here or
  // below.
  if (source.kind === 'table') return source.fullName || source.tableName || 'Table'
  if (source.kind === 'saved_query') return source.nameSnapshot || 'Saved Query'
  // Reached by the remaining kinds of source; only the untitled ones need the distinction between
  // wizard and SQL.
  return source.title || (source.kind === 'wizard' ? 'Visual Query' : 'Custom SQL')
}

const FAMILIES = {
  dashboards_scorecards: { label: 'Dashboards & Scorecards', colorToken: 'series1', icon: 'briefcase' },
  trends_breakdowns: { label: 'Trends & Breakdowns', colorToken: 'series3', icon: 'trending-up' },
  kpis_pivots_composition: { label: 'KPIs, Pivots & Composition', colorToken: 'series2', icon: 'layers' },
  geographic_maps: { label: 'Geographic Maps', colorToken: 'series4', icon: 'landmark' },
} satisfies Record<string, BucketLook>

/** All others are trends and breakdowns. */
const VISUAL_TYPE_TO_FAMILY: Partial<Record<VisualType, keyof typeof FAMILIES>> = {
  dashboard: 'dashboards_scorecards',
  scorecard: 'dashboards_scorecards',
  kpi: 'kpis_pivots_composition',
  pivot_grid: 'kpis_pivots_composition',
  pie: 'kpis_pivots_composition',
  donut: 'kpis_pivots_composition',
  scatter: 'kpis_pivots_composition',
  geo_region: 'geographic_maps',
  geo_points: 'geographic_maps',
}

/**
 * A visual type without an entry in the table falls to trends and breakdowns, so a new type needs
 * an entry only if it belongs elsewhere.
 */
const byFamily = (insights: readonly InsightRecord[]) =>
  sortInto(FAMILIES, insights, ({ visualType }) => VISUAL_TYPE_TO_FAMILY[visualType] ?? 'trends_breakdowns')

export const groupInsights = (insights: readonly InsightRecord[], strategy?: string) =>
  makeBuckets('insights', strategy, {
    visual_family: () => byFamily(insights),
    source: () => bySource(insights, getInsightSourceLabel, 'No Data Source'),
    recency: () => byRecency(insights),
  })

const MODEL_TYPES = {
  live: {
    label: 'Live Data Models',
    subtitle: 'DB-bound with formulas',
    colorToken: 'series1',
    icon: 'trending-up',
  },
  snapshot: {
    label: 'Data Snapshots',
    subtitle: 'DB-bound snapshots',
    colorToken: 'series3',
    icon: 'database',
  },
  blank: {
    label: 'Ad-Hoc & Blank Models',
    subtitle: 'Standalone spreadsheets',
    colorToken: 'series4',
    icon: 'file-text',
  },
  draft: {
    label: 'Unsaved Drafts',
    subtitle: 'Auto-saved scratchpads',
    colorToken: 'series2',
    icon: 'sparkles',
  },
} satisfies Record<string, BucketLook>

const byModelType = (worksheets: readonly WorksheetSummary[]) =>
  sortInto(MODEL_TYPES, worksheets, ({ isDraft, sourceLabel, formulaCount }) => {
    // Comes before the source is looked at: a draft bound to a source and full of formulas is
    // still a draft.
    if (isDraft) return 'draft'
    if (!sourceLabel) return 'blank'
    // Only worksheets with a source get this far. One formula is enough for "live"; with none it
    // is a snapshot.
    return formulaCount > 0 ? 'live' : 'snapshot'
  })

export const groupWorksheets = (worksheets: readonly WorksheetSummary[], strategy?: string) =>
  makeBuckets('worksheets', strategy, {
    model_type: () => byModelType(worksheets),
    // A label of nothing but spaces becomes undefined, and so counts as having no source.
    source: () =>
      bySource(worksheets, ({ sourceLabel }) => sourceLabel?.trim() || undefined, 'Blank / Unbound'),
    recency: () => byRecency(worksheets),
  })
