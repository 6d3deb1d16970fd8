/*
 * Turns a stored metric, or nothing but the lists on offer, into the flat form that the drawer
 * edits. `newMetricForm` guesses a start from the columns, and `toMetricForm` lays the stored
 * parts over such a start. Both end in `applyEdits`, which recomputes the choices that follow
 * others, such as the name, dates and periods, and spares those that the user made. Edits are kept
 * apart from the starting form: `addEdits` collects them, and `applyEdits` combines the two.
 * Nothing here changes its input.
 */
import { type ColumnRole, describeColumn } from '@/shared/columns/describeColumn'
import { readNameWords } from '@/shared/columns/nameWords'
import { findSenses } from '@/shared/columns/vocabulary'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { Aggregation } from '@/shared/insights/aggregation'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { isCanonicalScorecardDataset } from '@/shared/insights/engine/scorecard/autoDetectScorecardBindings'
import { resolveScorecardThresholds } from '@/shared/insights/engine/scorecard/metricMath'
import { followCell } from '@/shared/insights/engine/scorecard/metricSources'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { tableNameOf } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { pickBestMeasure } from '@/shared/insights/recognition/pickBestFields'
import { sortMeasuresFirst } from '@/shared/insights/scorecard/columnOrders'
import { guessDateColumn, guessFigures, nameFigure } from '@/shared/insights/scorecard/guessFigures'
import type {
  ScorecardPriorBinding,
  ScorecardTargetBinding,
} from '@/shared/insights/scorecard/scorecardBindings'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import type { ScorecardDrillTarget } from '@/shared/insights/scorecard/scorecardDrillTarget'
import type { ScorecardMetric, ScorecardPolarity } from '@/shared/insights/scorecard/scorecardMetric'
import type {
  ScorecardCellRef,
  ScorecardMetricSource,
  ScorecardPrimarySource,
} from '@/shared/insights/scorecard/scorecardMetricSource'
import type {
  ComparisonPreset,
  ScorecardAnchorMode,
  ScorecardPeriodPreset,
} from '@/shared/insights/scorecard/scorecardPeriod'
import type { ScorecardThresholds } from '@/shared/insights/scorecard/scorecardThresholds'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import type { CellAnchor } from '@/shared/worksheets/cellAnchor'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { extractSqlColumnHints, roundFigure, suggestTarget } from './suggestions'

/** What the form's controls offer to choose from. */
export interface MetricContext {
  /**
   * Supplies the inherited thresholds and format, the perspectives, and the names that are already
   * in use.
   */
  config: ScorecardConfig
  fields: readonly ClassifiedField[]
  tables: readonly CatalogTable[]
  savedQueries: readonly Pick<SavedQuery, 'id' | 'name' | 'sql'>[]
  savedInsights: readonly Pick<InsightRecord, 'id' | 'name' | 'visualType'>[]
  worksheets: readonly Pick<WorksheetSummary, 'id' | 'name' | 'isDraft'>[]
}

/** The requested workbooks by id; null for one that can't be read. */
export type Workbooks = ReadonlyMap<string, WorkbookDocument | null>

export interface ColumnChoice {
  valueField: string
  aggregation: Aggregation
  dateField: string
  /**
   * 'all_time' is also what a source without a date window reads as.
   */
  preset: ScorecardPeriodPreset
  anchorMode: ScorecardAnchorMode
}

/** A stored reference has an anchor, and follows its cell. */
export interface CellChoice extends CellAnchor {
  /**
   * Empty while there is no worksheet to choose.
   */
  worksheetId: string
  /** Empty: the active sheet. */
  sheetId: string
  cellA1: string
}

/**
 * All that the drawer's controls hold. Every kind of source, target, prior and drill keeps its own members, so
 * that switching back finds them again. An empty text or a null is a choice not made.
 */
export interface MetricForm {
  name: string
  sourceKind: ScorecardMetricSource['kind']
  primary: ColumnChoice
  table: ColumnChoice & { fullName: string }
  query: ColumnChoice & { savedQueryId: string }
  actualCell: CellChoice
  trendEnabled: boolean
  trendDateField: string
  trendGranularity: DateBucket

  polarity: ScorecardPolarity
  targetKind: ScorecardTargetBinding['kind']
  staticTarget: number | null
  bandMin: number | null
  bandMax: number | null
  /**
   * Signed: -10 asks for a tenth less than the prior, which is the proposal where lower is better.
   */
  priorDeltaPct: number | null
  bandTolerancePct: number | null
  targetFieldName: string
  targetFieldAgg: Aggregation
  bandMinField: string
  bandMaxField: string
  targetCell: CellChoice
  /**
   * A reference on the sheet of `targetCell`. It has no worksheet or anchor of its own, so
   * `followCells` borrows both from there.
   */
  bandMinCellA1: string
  bandMaxCellA1: string

  priorKind: ScorecardPriorBinding['kind']
  staticPrior: number | null
  priorFieldName: string
  priorFieldAgg: Aggregation
  priorDateField: string
  priorPreset: ComparisonPreset
  priorCell: CellChoice

  formatStyle: NonNullable<ValueFormat['style']>
  formatDecimals: number | null
  unitSuffix: string
  useCustomThresholds: boolean
  /**
   * In percent, 110 for a stored ratio of 1.1. The margin further down stays a ratio.
   */
  threshExceededPct: number | null
  threshOnTrackPct: number | null
  threshAtRiskPct: number | null
  bandWarnMarginRatio: number

  perspectiveId: string
  weight: number
  owner: string
  note: string
  /**
   * 'default' stands for a metric that has no drill target stored.
   */
  drillKind: ScorecardDrillTarget['kind'] | 'default'
  drillInsightId: string
  drillSavedQueryId: string
  drillWorksheetId: string
  drillExplainByField: string
  drillDateField: string
}

/**
 * Takes the eight hex digits before the first hyphen of a UUID, as in metric_1f0c9a3e.
 */
export const makeId = (prefix: 'metric' | 'persp'): string => `${prefix}_${crypto.randomUUID().slice(0, 8)}`

/**
 * Undefined when the table is gone or the list has not come. Callers must cope with that, and not
 * switch to another table.
 */
export const findSelectedTable = (form: MetricForm, { tables }: MetricContext) =>
  tables.find(({ fullName }) => fullName === form.table.fullName)

export const findSelectedSavedQuery = (form: MetricForm, { savedQueries }: MetricContext) =>
  savedQueries.find(({ id }) => id === form.query.savedQueryId)

/** The columns that the actual's rows are known or thought to have. */
export const listSourceColumns = (form: MetricForm, context: MetricContext): string[] => {
  if (form.sourceKind === 'primary_dataset') return context.fields.map(({ name }) => name)
  // A table's columns come from the catalog, measures first. A query's columns are read from its
  // SQL text, so that list may be incomplete or empty.
  return form.sourceKind === 'table'
    ? sortMeasuresFirst(findSelectedTable(form, context)?.columns).map(({ name }) => name)
    : extractSqlColumnHints(findSelectedSavedQuery(form, context)?.sql)
}

export const guessTableColumns = (table: CatalogTable | undefined) => {
  // There may be no guess at all, for a missing table or unsuitable columns. The value column is
  // then empty and the aggregation SUM.
  const { valueColumn = '', aggregation = 'SUM' } = guessFigures(table?.columns)[0] ?? {}
  const dateField = guessDateColumn(table?.columns)
  return { fullName: table?.fullName ?? '', valueField: valueColumn, aggregation, dateField }
}

/** Guesses by names alone: the types of a query's columns aren't known. */
export const guessQueryColumns = (query: Pick<SavedQuery, 'id' | 'sql'> | undefined) => {
  const columns = extractSqlColumnHints(query?.sql).map((name) => ({ name, ...describeColumn({ name }) }))
  // Takes a measure only if its name makes it sure. Otherwise the column stays empty, which leaves
  // the choice to the user.
  const { name = '', adds = 'SUM' } = columns.find(({ role, isSure }) => role === 'measure' && isSure) ?? {}
  return { savedQueryId: query?.id ?? '', valueField: name, aggregation: adds }
}

/** A month is mostly written as its first day; beside a year it is a number. */
const guessDateName = (names: string[]): string => {
  const ofRole = (role: ColumnRole) => names.filter((name) => describeColumn({ name }).role === role)
  const [period = '', ...others] = ofRole('period')
  // Needs the month to be the only period column. For `month, amount` it is the date; for `year,
  // month, amount` there are two periods, so none is taken.
  const isMonth = others.length === 0 && findSenses(readNameWords(period)).includes('month')
  // A column that is recognised as a date goes before any period.
  return ofRole('date')[0] ?? (isMonth ? period : '')
}

/** The source's date column, for the trend, the prior and the drill. */
const guessPeriodField = (form: MetricForm, context: MetricContext): string => {
  if (form.sourceKind === 'primary_dataset') return form.primary.dateField
  if (form.sourceKind === 'table') return form.table.dateField
  // A single cell has no columns. Without this line the date would be guessed from whichever saved
  // query is selected.
  if (form.sourceKind === 'worksheet_cell') return ''
  // A date column chosen for the query wins over the guess from its names.
  return form.query.dateField || guessDateName(listSourceColumns(form, context))
}

/**
 * The column choice of the active source. A cell has none, and gets the empty choice so that
 * callers need no special case.
 */
export const getColumn = (form: MetricForm): ColumnChoice =>
  ({
    primary_dataset: form.primary,
    table: form.table,
    saved_query: form.query,
    worksheet_cell: NO_COLUMN,
  })[form.sourceKind] ?? NO_COLUMN

const proposeName = (form: MetricForm, context: MetricContext): string => {
  // A saved query already has a name that someone gave it, so that is used instead of one made
  // from its columns.
  if (form.sourceKind === 'saved_query') return findSelectedSavedQuery(form, context)?.name ?? ''
  const { valueField: valueColumn, aggregation, dateField, preset } = getColumn(form)
  // A target relative to the previous period is judged over the prior's period, so the name has to
  // tell that one: 'Total Amount YTD', even if the source itself covers all time.
  const isRelative = form.targetKind === 'prior_percent' && form.priorKind === 'previous_period'
  // A preset without a date column limits nothing, so the name must not mention it.
  const period = isRelative ? form.priorPreset : dateField ? preset : 'all_time'
  const name = nameFigure({ valueColumn, aggregation }, period)
  const table = form.sourceKind === 'table' ? findSelectedTable(form, context) : undefined
  if (!table) return name
  // Metrics on the same table are left out of the comparison. Otherwise a stored metric would find
  // its own name taken and be proposed a longer one.
  const isOfAnother = ({ actualSource }: ScorecardMetric) =>
    actualSource.kind !== 'table' || tableNameOf(actualSource) !== table.fullName
  const taken = context.config.metrics?.filter(isOfAnother).map((metric) => metric.name)
  const longer = [table.name, table.fullName].map((source) => `${name} (${source})`)
  // Tries the plain name, then the one with the table's name, then the one with its full name:
  // 'Avg Size', 'Avg Size (stores)', 'Avg Size (main.stores)'. If all three are taken, the plain
  // name is used again.
  return [name, ...longer].find((free) => !taken?.includes(free)) ?? name
}

/** The choices that follow others until the user makes them. */
const proposeChoices = (form: MetricForm, context: MetricContext) => {
  // Depends on nothing but the form and the context. `applyEdits` relies on that when it runs this
  // for the form before and after an edit and compares.
  const { preset, aggregation } = getColumn(form)
  const dateField = guessPeriodField(form, context)
  // Goals for a count are numbers to be added up.
  const goalAggregation = aggregation.startsWith('COUNT') ? 'SUM' : aggregation
  // All time has no earlier period to compare with, so the prior starts with the year to date.
  // Lower is better turns the usual 10 percent more into 10 percent less.
  return {
    trendDateField: dateField,
    priorDateField: dateField,
    drillDateField: dateField,
    priorPreset: preset === 'all_time' ? 'ytd' : preset,
    priorDeltaPct: form.polarity === 'lower_better' ? -10 : 10,
    targetFieldAgg: goalAggregation,
    priorFieldAgg: aggregation,
  } satisfies Partial<MetricForm>
}

/**
 * Compares the table and the query whichever kind is active. Cells are not compared, so pointing
 * to another cell leaves the source the same.
 */
const isSameSource = (a: MetricForm, b: MetricForm): boolean =>
  a.sourceKind === b.sourceKind &&
  a.table.fullName === b.table.fullName &&
  a.query.savedQueryId === b.query.savedQueryId

/**
 * Goes by the end of the key, so a new member whose name ends in `DateField` is reset with the
 * source as well. The `dateField` inside a column choice is no key of the form itself.
 */
const isDateField = (key: string): boolean => key.endsWith('DateField')

/** The form with the edits, and with what follows them. */
export const applyEdits = (
  start: MetricForm,
  edits: Partial<MetricForm>,
  context: MetricContext,
): MetricForm => {
  const edited = { ...start, ...edits }
  // What would have been proposed before the edits. A value that equals it is taken as not chosen
  // by the user, even if it was stored that way.
  const earlier = new Map<string, unknown>(Object.entries(proposeChoices(start, context)))
  const keepsSource = isSameSource(start, edited)
  // Picks the proposals that may replace what the form has. If the first period goes from
  // 'all_time' to 'mtd', a prior period of 'ytd' equals the earlier proposal and becomes 'mtd',
  // whereas a stored 'qtd' stays.
  const followed = Object.entries(proposeChoices(edited, context)).filter(([key]) => {
    // An edited value wins, even an empty one. Undefined counts as no edit.
    if (Reflect.get(edits, key) !== undefined) return false
    const chosen: unknown = Reflect.get(start, key)
    // An empty text is open to any proposal. Date columns are replaced after a change of source
    // even if they were chosen, since the new source need not have them.
    return chosen === '' || chosen === earlier.get(key) || (isDateField(key) && !keepsSource)
  })
  const form: MetricForm = { ...edited, ...Object.fromEntries(followed) }
  // The name is settled last, because its proposal uses the period that may just have followed. An
  // empty name counts as not chosen.
  const isOwnName = start.name !== '' && start.name !== proposeName(start, context)
  // Tests for undefined, so a name that the user has cleared stays empty while they type another.
  return isOwnName || edits.name !== undefined ? form : { ...form, name: proposeName(form, context) }
}

/** A column that was typed for one source means nothing in another. */
export const addEdits = (
  form: MetricForm,
  edits: Partial<MetricForm>,
  patch: Partial<MetricForm>,
): Partial<MetricForm> => {
  // `form` has to be the current form, with the earlier edits in it. The patch is then compared
  // with what the user sees.
  if (isSameSource(form, { ...form, ...patch })) return { ...edits, ...patch }
  // Takes the three dates out of the earlier edits. The patch is spread afterwards, so a date that
  // comes with the new source is kept.
  const { trendDateField, priorDateField, drillDateField, ...others } = edits
  return { ...others, ...patch }
}

/**
 * The thresholds of a metric that sets none itself: no third argument is passed for them.
 */
export const inheritedThresholds = ({ thresholdPreset, customThresholds }: ScorecardConfig) =>
  resolveScorecardThresholds(thresholdPreset, customThresholds)

/** Without the noise that 1.1 × 100 leaves. */
const toPercent = (ratio: number): number => Number((ratio * 100).toPrecision(12))

const readThresholds = (thresholds: ScorecardThresholds) => ({
  threshExceededPct: toPercent(thresholds.exceededRatio),
  threshOnTrackPct: toPercent(thresholds.onTrackRatio),
  threshAtRiskPct: toPercent(thresholds.atRiskRatio),
  bandWarnMarginRatio: thresholds.bandWarnMarginRatio,
})

/**
 * Null means that no number of decimals is set. A stored 0 is a real choice and is kept.
 */
const readFormat = (format: ValueFormat | undefined) => ({
  formatStyle: format?.style ?? 'auto',
  formatDecimals: format?.decimals ?? null,
})

/**
 * The date window's column goes before the plain `dateField`, which serves sources without a
 * window. Missing parts get the defaults that a new form shows.
 */
const readColumn = ({
  valueField,
  aggregation = 'SUM',
  dateField = '',
  dateWindow,
}: Omit<ScorecardPrimarySource, 'kind'>): ColumnChoice => ({
  valueField,
  aggregation,
  dateField: dateWindow?.dateField ?? dateField,
  preset: dateWindow?.preset ?? 'all_time',
  anchorMode: dateWindow?.anchorMode ?? 'latest_data',
})

/**
 * Runs while the module loads, so it must stay below `readColumn`, which is a constant and not
 * hoisted. `getColumn` may stand above because it reads this only when called.
 */
const NO_COLUMN = readColumn({ valueField: '' })

const readCell = (ref: ScorecardCellRef): CellChoice => {
  // Picks the reference and its anchor and nothing else, so a source's kind or a stored sheet name
  // doesn't get into the form. `totalsRow`, `sourceEnd` and `sourceRow` must come along, or the
  // cell could no longer be followed.
  const { worksheetId, sheetId = '', cellA1, totalsRow, sourceEnd, sourceRow } = ref
  return { worksheetId, sheetId, cellA1, totalsRow, sourceEnd, sourceRow }
}

/**
 * Works with empty lists too, as when the drawer opens before they have come: the affected ids and
 * columns are then empty, for `fillEmptyChoices` to fill later.
 */
export const newMetricForm = (context: MetricContext, initialField?: string): MetricForm => {
  const { config, fields, tables, savedQueries, savedInsights, worksheets } = context
  const measures = fields.filter(({ kind }) => kind === 'measure')
  // The rows of a finished scorecard hold unlike figures, which have no sum.
  const best = isCanonicalScorecardDataset([...fields]) ? undefined : pickBestMeasure(measures)
  // A field that the caller asks for goes before the guess, even in a finished scorecard.
  const valueField = initialField ?? best?.name ?? ''
  const [table] = tables
  const [query] = savedQueries
  const worksheetId = worksheets[0]?.id ?? ''
  const tableColumns = guessTableColumns(table)
  const queryColumns = guessQueryColumns(query)
  // Prefers the insight's own rows, then a table, then a query, and falls back to a cell. The
  // groups of the other kinds are filled as well, so switching finds a sensible start.
  const form: MetricForm = {
    name: '',
    sourceKind:
      fields.length > 0 ? 'primary_dataset' : table ? 'table' : query ? 'saved_query' : 'worksheet_cell',
    primary: readColumn({
      valueField,
      aggregation: fields.find(({ name }) => name === valueField)?.meaning.adds,
      dateField: fields.find(({ kind }) => kind === 'date')?.name,
    }),
    table: { ...readColumn(tableColumns), ...tableColumns },
    query: { ...readColumn(queryColumns), ...queryColumns },
    actualCell: readCell({ worksheetId, cellA1: 'B2' }),
    trendEnabled: false,
    trendDateField: '',
    trendGranularity: 'month',

    polarity: 'higher_better',
    targetKind: 'none',
    staticTarget: null,
    bandMin: null,
    bandMax: null,
    priorDeltaPct: 10,
    bandTolerancePct: 5,
    targetFieldName: '',
    targetFieldAgg: 'SUM',
    bandMinField: '',
    bandMaxField: '',
    targetCell: readCell({ worksheetId, cellA1: 'C2' }),
    bandMinCellA1: '',
    bandMaxCellA1: '',

    priorKind: 'none',
    staticPrior: null,
    priorFieldName: '',
    priorFieldAgg: 'SUM',
    priorDateField: '',
    priorPreset: 'ytd',
    priorCell: readCell({ worksheetId, cellA1: 'D2' }),

    ...readFormat(config.defaultFormat),
    unitSuffix: '',
    useCustomThresholds: false,
    ...readThresholds(inheritedThresholds(config)),

    perspectiveId: config.perspectives?.[0]?.id ?? '',
    weight: 1,
    owner: '',
    note: '',
    drillKind: 'default',
    drillInsightId: savedInsights[0]?.id ?? '',
    drillSavedQueryId: query?.id ?? '',
    drillWorksheetId: worksheetId,
    drillExplainByField: '',
    drillDateField: '',
  }
  // No edits, but the name and the dates are still empty above, and this fills them from the
  // chosen source.
  return applyEdits(form, {}, context)
}

/** Choices that the metric doesn't use start as in a new one. */
export const toMetricForm = (metric: ScorecardMetric, context: MetricContext): MetricForm => {
  const { name, polarity, weight, owner = '', note = '', unitSuffix = '', perspectiveId = '' } = metric
  const { actualSource, targetBinding, priorBinding, trendBinding, thresholds, drillTarget } = metric
  // Settles the source first, because the proposals below are worked out from it.
  const chosen: MetricForm = {
    ...newMetricForm(context),
    name,
    polarity,
    weight,
    owner,
    note,
    unitSuffix,
    perspectiveId,
    sourceKind: actualSource.kind,
    ...readSource(actualSource, context),
  }
  // The order matters: defaults, then proposals for this source, then the stored parts, which must
  // win. A part that returns undefined spreads to nothing and leaves the defaults. A trend over
  // period columns has no controls, so it shows as switched off.
  const form: MetricForm = {
    ...chosen,
    ...proposeChoices(chosen, context),
    ...(trendBinding?.kind === 'date_field' && {
      trendEnabled: true,
      trendDateField: trendBinding.dateField,
      trendGranularity: trendBinding.granularity ?? 'month',
    }),
    targetKind: targetBinding.kind,
    ...readTarget(metric),
    priorKind: priorBinding?.kind ?? 'none',
    ...readPrior(priorBinding),
    ...readFormat(metric.format),
    ...(thresholds && { useCustomThresholds: true, ...readThresholds(thresholds) }),
    drillKind: drillTarget?.kind ?? 'default',
    ...readDrill(drillTarget),
  }
  // Fills what the stored parts left empty, such as the date of a calendar drill without one. A
  // stored name that differs from the proposal stays.
  return applyEdits(form, {}, context)
}

/**
 * Undefined for a kind that has no values to read, such as 'none'. Spreading it changes nothing.
 */
type FormPart = Partial<MetricForm> | undefined

const readSource = (source: ScorecardMetricSource, { tables }: MetricContext): FormPart => {
  switch (source.kind) {
    case 'primary_dataset':
      return { primary: readColumn(source) }
    case 'table': {
      const { schema, tableName, fullName = `${schema}.${tableName}` } = source
      // Looked up by schema and name, since a stored source may lack the full name. A table that
      // is no longer listed keeps its stored or composed name, so that saving can refuse it.
      const listed = tables.find((table) => table.schema === schema && table.name === tableName)
      return { table: { ...readColumn(source), fullName: listed?.fullName ?? fullName } }
    }
    case 'saved_query':
      return { query: { ...readColumn(source), savedQueryId: source.savedQueryId } }
    case 'worksheet_cell':
      return { actualCell: readCell(source) }
  }
}

/**
 * Reads just the members of the stored kind. Those of the other kinds keep their defaults.
 */
const readTarget = ({ targetBinding: target, polarity }: ScorecardMetric): FormPart => {
  switch (target.kind) {
    case 'static':
      return {
        staticTarget: target.value,
        bandMin: target.bandMin ?? null,
        bandMax: target.bandMax ?? null,
      }
    case 'prior_percent':
      return {
        priorDeltaPct: target.deltaPercent,
        // A metric with a band shows the stored tolerance, even if none is stored.
        bandTolerancePct: target.bandTolerancePercent ?? (polarity === 'target_band' ? null : 5),
      }
    case 'query_field': {
      const { field, aggregation = 'SUM', bandMinField = '', bandMaxField = '' } = target
      return { targetFieldName: field, targetFieldAgg: aggregation, bandMinField, bandMaxField }
    }
    case 'worksheet_cell': {
      // The two band references are stored beside the target's own and share its worksheet.
      const { bandMinCellA1 = '', bandMaxCellA1 = '' } = target
      return { targetCell: readCell(target), bandMinCellA1, bandMaxCellA1 }
    }
  }
}

const readPrior = (prior: ScorecardPriorBinding | undefined): FormPart => {
  switch (prior?.kind) {
    case 'static':
      return { staticPrior: prior.value }
    case 'query_field':
      return { priorFieldName: prior.field, priorFieldAgg: prior.aggregation ?? 'SUM' }
    case 'previous_period':
      // The stored anchor mode has no member in the form. It has to be kept from the stored metric
      // when saving.
      return { priorDateField: prior.dateField, priorPreset: prior.preset }
    case 'worksheet_cell':
      return { priorCell: readCell(prior) }
  }
}

/**
 * An optional column that is missing becomes an empty text, the form's sign for a choice not made.
 */
const readDrill = (drill: ScorecardDrillTarget | undefined): FormPart => {
  switch (drill?.kind) {
    case 'decomp':
      return { drillExplainByField: drill.explainByField ?? '' }
    case 'calendar':
      return { drillDateField: drill.dateField ?? '' }
    case 'insight':
      return { drillInsightId: drill.insightId }
    case 'saved_query':
      return { drillSavedQueryId: drill.savedQueryId }
    case 'worksheet':
      return { drillWorksheetId: drill.worksheetId }
  }
}

/** Updates the stored references to where their cells are now. */
export const followCells = (
  { actualCell, targetCell, priorCell, bandMinCellA1, bandMaxCellA1 }: MetricForm,
  workbooks: Workbooks,
): Partial<MetricForm> => {
  const follow = (cell: CellChoice): CellChoice => {
    const workbook = workbooks.get(cell.worksheetId)
    // The reference stays as it is while its workbook has not come, can't be read, or offers no
    // new place for it.
    return (workbook && followCell(workbook, cell)) || cell
  }
  // Each band reference is followed as if it were the target's cell, with that cell's sheet and
  // anchor, and just the resulting address is kept. This uses the target as it was before the
  // move, since a moved one would already have the new anchor.
  return {
    actualCell: follow(actualCell),
    targetCell: follow(targetCell),
    priorCell: follow(priorCell),
    bandMinCellA1: follow({ ...targetCell, cellA1: bandMinCellA1 }).cellA1,
    bandMaxCellA1: follow({ ...targetCell, cellA1: bandMaxCellA1 }).cellA1,
  }
}

/** Fills only choices that were empty because their list came after the drawer had opened. */
export const fillEmptyChoices = (start: MetricForm, fresh: MetricForm): MetricForm => ({
  ...start,
  primary: (start.primary.valueField ? start : fresh).primary,
  table: (start.table.fullName ? start : fresh).table,
  query: (start.query.savedQueryId ? start : fresh).query,
  actualCell: (start.actualCell.worksheetId ? start : fresh).actualCell,
  targetCell: (start.targetCell.worksheetId ? start : fresh).targetCell,
  priorCell: (start.priorCell.worksheetId ? start : fresh).priorCell,
  drillInsightId: start.drillInsightId || fresh.drillInsightId,
  drillSavedQueryId: start.drillSavedQueryId || fresh.drillSavedQueryId,
  drillWorksheetId: start.drillWorksheetId || fresh.drillWorksheetId,
})

/** A target within reach, and a band around the actual. Undefined without an actual, or if rows were cut. */
export const suggestTargets = (
  { actual, cutAtRows }: Pick<ScorecardMetricResult, 'actual' | 'cutAtRows'>,
  polarity: ScorecardPolarity,
) => {
  // Zero is refused as well as null: a tenth of it is nothing, so the band would have no width.
  // Cut rows give an actual that is incomplete, and a target drawn from it would mislead.
  if (!actual || cutAtRows !== undefined) return undefined
  // Taken from the absolute value, so the lower end stays below the upper one for negative
  // figures: -250 has a reach of 25 and a band from -275 to -225.
  const reach = Math.abs(actual) / 10
  return {
    staticTarget: suggestTarget(actual, polarity === 'lower_better'),
    bandMin: roundFigure(actual - reach),
    bandMax: roundFigure(actual + reach),
  }
}
