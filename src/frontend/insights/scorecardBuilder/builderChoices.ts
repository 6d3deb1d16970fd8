/*
 * Defines the choices of the three builder templates and turns them into the state that a
 * scorecard stores, and back. Only the template on display is stored. On the way back, stored
 * values are laid over fresh guesses member by member, so the other two templates start from
 * guesses and an invalid value costs only itself.
 */
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { AGGREGATIONS } from '@/shared/insights/aggregation'
import type {
  JoinBuilderParams,
  PopBuilderParams,
  PopMetricRow,
  ScorecardBuilderState,
  ScorecardTemplateKind,
  UnionBuilderParams,
} from '@/shared/insights/scorecard/scorecardBuilderState'
import { COMPARISON_PRESETS } from '@/shared/insights/scorecard/scorecardPeriod'
import { DEFAULT_PERSPECTIVE } from '@/shared/insights/scorecardSql/sqlWriter'
import { isRecord } from '@/shared/isRecord'
import { oneOf, trimmed } from '@/shared/storedValues'

export type PopChoices = Omit<PopBuilderParams, 'title'>
export type UnionChoices = Omit<UnionBuilderParams, 'title'>
export type JoinChoices = Omit<JoinBuilderParams, 'title'>

/** Each template keeps its choices while another is shown. */
export interface BuilderChoices {
  templateKind: ScorecardTemplateKind
  title: string
  pop: PopChoices
  union: UnionChoices
  join: JoinChoices
}

export type Tables = readonly CatalogTable[]

export const findTable = (tables: Tables, fullName: string): CatalogTable | undefined =>
  tables.find((table) => table.fullName === fullName)

/**
 * Gives "row_" and the first 8 hex digits of a random UUID, 12 characters in all.
 */
const makeRowId = (): string => `row_${crypto.randomUUID().slice(0, 8)}`

/**
 * The given choices are spread last, so they win over the blanks, including the id.
 */
export const newPopRow = (choices: Partial<PopMetricRow>): PopMetricRow => ({
  id: makeRowId(),
  metricName: '',
  perspective: DEFAULT_PERSPECTIVE,
  valueColumn: '',
  aggregation: 'SUM',
  targetValueStr: '',
  ...choices,
})

type UnionRow = UnionChoices['metrics'][number]

export const newUnionRow = (choices: Partial<UnionRow>): UnionRow => ({
  ...newPopRow({}),
  tableFullName: '',
  priorValueStr: '',
  dateColumn: '',
  periodPreset: 'all_time',
  anchorMode: 'latest_data',
  ...choices,
})

/** What the scorecard keeps, so that the builder opens as it was left. */
export const toBuilderState = (choices: BuilderChoices): ScorecardBuilderState => {
  // Taking one template's part keeps templateKind and params matched, as the stored type requires.
  const { templateKind, pop, union, join } = choices
  const title = choices.title.trim() || 'Scorecard KPIs'
  switch (templateKind) {
    case 'period_over_period':
      return { templateKind, params: { title, ...pop } }
    case 'multi_metric_union':
      return { templateKind, params: { title, ...union } }
    case 'category_target_join':
      return { templateKind, params: { title, ...join } }
  }
}

/** Puts stored choices over the guesses. They may come from a project file, so each one is checked. */
export const restoreChoices = (guessed: BuilderChoices, stored: unknown): BuilderChoices => {
  if (!isRecord(stored)) return guessed
  const { templateKind } = stored
  const params = isRecord(stored.params) ? stored.params : {}
  const { pop, union, join } = guessed
  const title = trimmed(params.title) || guessed.title
  switch (templateKind) {
    case 'period_over_period': {
      // The checked rows have to come after readOver, which compares only the typeof and would let
      // any object pass as metrics.
      const metrics = readRows(params.metrics, () => newPopRow({})) ?? pop.metrics
      return { ...guessed, templateKind, title, pop: { ...readOver(pop, params), metrics } }
    }
    case 'multi_metric_union': {
      // A stored row without a valid table name gets the guessed table of the period template.
      const metrics = readRows(params.metrics, () => newUnionRow({ tableFullName: pop.tableFullName }))
      return { ...guessed, templateKind, title, union: metrics ? { metrics } : union }
    }
    case 'category_target_join':
      // The guessed date may belong to another table than the stored choices.
      return { ...guessed, templateKind, title, join: readOver(join, { targetDateColumn: '', ...params }) }
    default:
      return guessed
  }
}

/**
 * Looked up by member name alone, so an entry applies wherever that name occurs: periodPreset
 * serves both the join choices and the union rows.
 */
const ALLOWED_VALUES: Record<string, readonly unknown[]> = {
  aggregation: AGGREGATIONS,
  factAggregation: AGGREGATIONS,
  preset: COMPARISON_PRESETS,
  periodPreset: ['all_time', ...COMPARISON_PRESETS],
  anchorMode: ['latest_data', 'today'],
}

/** Takes over the stored values that are valid for their member. */
const readOver = <Choices extends object>(defaults: Choices, stored: Record<string, unknown>): Choices => {
  // Goes through the members of the defaults, so unknown stored members are dropped.
  const read = Object.entries(defaults).map(([key, fallback]) => {
    const allowed = ALLOWED_VALUES[key]
    if (allowed) return [key, oneOf(allowed, stored[key], fallback)]
    // A stored targetValueStr of 100 is a number where a string is expected, so the row keeps ''.
    return [key, typeof stored[key] === typeof fallback ? stored[key] : fallback]
  })
  return { ...defaults, ...Object.fromEntries(read) }
}

const readRows = <Row extends PopMetricRow>(stored: unknown, blank: () => Row): Row[] | undefined => {
  // Each row gets its own blank and so a fresh id, unless a stored one replaces it. Stored ids
  // "a", "a" and "" end up as "a" and two new ones.
  const rows = (Array.isArray(stored) ? stored : []).filter(isRecord).map((row) => readOver(blank(), row))
  // Tells the caller to keep its guessed rows, so an empty list or one without a single record
  // doesn't leave the form without metrics.
  if (rows.length === 0) return undefined
  // An edit finds its row by the id, so ids have to be unique.
  return rows.map((row, index) =>
    row.id && rows.findIndex(({ id }) => id === row.id) === index ? row : { ...row, id: makeRowId() },
  )
}
