/*
 * Turns the flat form into the nested metric record that is stored. `writeParts` writes every part
 * at once, and a required part that can't be written comes back as a message string in place of an
 * object. `buildMetric` stops at the first such message, whereas `buildUnfinishedMetric` gets by
 * with what is there. Both end in `toMetric`, which creates a new record or, for an existing one,
 * writes the stored metric's own form a second time and carries over only the differences. This
 * relies on both passes using the same writers and the same context.
 */
import { followCell } from '@/shared/insights/engine/scorecard/metricSources'
import type {
  ScorecardPriorBinding,
  ScorecardTargetBinding,
} from '@/shared/insights/scorecard/scorecardBindings'
import type { ScorecardDrillTarget } from '@/shared/insights/scorecard/scorecardDrillTarget'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { ScorecardMetricSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import type { ScorecardThresholds } from '@/shared/insights/scorecard/scorecardThresholds'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { isRecord } from '@/shared/isRecord'
import type { Failure } from '@/shared/outcome'
import { withoutAbsent } from '@/shared/storedValues'
import {
  type CellChoice,
  type ColumnChoice,
  findSelectedSavedQuery,
  findSelectedTable,
  getColumn,
  listSourceColumns,
  type MetricContext,
  type MetricForm,
  makeId,
  toMetricForm,
  type Workbooks,
} from './metricForm'

/**
 * `workbooks` is looked up by worksheet id. A worksheet may be missing from it; `writeCell` then
 * keeps the typed reference and leaves out the sheet's name.
 */
export interface SaveContext extends MetricContext {
  workbooks: Workbooks
}

/** Tells the user what is missing, in place of a part that can't be written. */
type Refusal = string

/** The metric that the form stands for, or the first thing that it lacks. */
export const buildMetric = (
  form: MetricForm,
  context: SaveContext,
  stored?: ScorecardMetric,
): { ok: true; metric: ScorecardMetric } | Failure => {
  // Only `actualSource` and `targetBinding` can be refusals, so they are split off here. The
  // `typeof` checks below narrow them to real bindings before `toMetric` takes them.
  const { actualSource, targetBinding, ...rest } = writeParts(form, context)
  // The order of the checks decides which message the user sees first. The name is already
  // trimmed, so one made of spaces counts as missing.
  if (!rest.name) return { ok: false, error: 'Please enter a metric name.' }
  if (typeof actualSource === 'string') return { ok: false, error: actualSource }
  if (typeof targetBinding === 'string') return { ok: false, error: targetBinding }
  // `writePrior` drops an incomplete prior without a message. This is where it surfaces, because a
  // percentage target can't be computed without a prior.
  if (targetBinding.kind === 'prior_percent' && !rest.priorBinding)
    return { ok: false, error: 'Choose a Prior Period that the target is measured by.' }
  return { ok: true, metric: toMetric({ ...rest, actualSource, targetBinding }, context, stored) }
}

/** The metric as far as the form is filled in. Undefined while the actual has no source. */
export const buildUnfinishedMetric = (
  form: MetricForm,
  context: SaveContext,
  stored?: ScorecardMetric,
): ScorecardMetric | undefined => {
  const { actualSource, targetBinding: written, ...rest } = writeParts(form, context)
  // Without an actual there is nothing to show, but an unfinished target merely becomes `none`.
  // The name isn't checked, so it may be empty here.
  if (typeof actualSource === 'string') return undefined
  const targetBinding = typeof written === 'string' ? ({ kind: 'none' } as const) : written
  return toMetric({ ...rest, actualSource, targetBinding }, context, stored)
}

const toMetric = (
  written: Omit<ScorecardMetric, 'id' | 'enabled'>,
  context: SaveContext,
  stored?: ScorecardMetric,
): ScorecardMetric =>
  withoutAbsent(
    stored
      ? applyChanges(stored, writeParts(toMetricForm(stored, context), context), written)
      : { id: makeId('metric'), enabled: true, ...written },
  )

/** If one of these changes, the part means something else: nothing of the stored part is kept. */
const IDENTITY = ['kind', 'schema', 'tableName', 'savedQueryId', 'worksheetId']

/**
 * Changes the stored record only where the user has changed the form. So members without a control stay, and
 * so do values that a control would only write differently.
 */
const applyChanges = <Stored extends object>(stored: Stored, before: object, after: object): Stored => {
  // Takes the keys of both written versions, so that a part the user has removed is noticed too.
  // Keys found only in `stored`, such as `id` and `enabled`, are not visited and survive through
  // the spread at the end.
  const changes = Object.keys({ ...before, ...after }).flatMap((key) => {
    const [own, was, now] = [stored, before, after].map((record): unknown => Reflect.get(record, key))
    // Compares by content, since both sides are freshly built objects. The comparison depends on
    // key order, which matches because the same writers made both. Snapshots follow from this as
    // well: if a worksheet was renamed since the last save, both versions hold the new name, no
    // difference is seen and the stored name stays until the user picks another worksheet.
    if (JSON.stringify(was) === JSON.stringify(now)) return []
    // A plain value, or a part that is added or removed, has nothing to merge and is replaced
    // outright. For a removed part `now` is undefined.
    if (!isRecord(own) || !isRecord(now)) return [[key, now]]
    // `was` may be a refusal string or absent when the stored part can't be written again from its
    // form; the stored part then stands in for it. Names missing on both sides compare as equal.
    // Example: moving a cell from B2 to B3 in the same worksheet keeps the kind and `worksheetId`,
    // so the parts are merged; choosing another worksheet replaces the whole part.
    const isSameThing = IDENTITY.every((name) => (isRecord(was) ? was : own)[name] === now[name])
    return [[key, isSameThing ? applyChanges(own, isRecord(was) ? was : {}, now) : now]]
  })
  return withoutAbsent({ ...stored, ...Object.fromEntries(changes) })
}

/**
 * Blank text counts as not filled in, so optional members are left out instead of being stored as
 * empty strings.
 */
const textOrAbsent = (text: string): string | undefined => text.trim() || undefined

const nameOf = (items: readonly { id: string; name: string }[], id: string): string | undefined =>
  items.find((item) => item.id === id)?.name

/** Typed names are trimmed, unless a column is spelled just so. */
type ReadName = (typed: string) => string | undefined

/**
 * Writes all parts without stopping at a missing one, which lets the two builders treat refusals
 * differently. It also runs on the form of the stored metric, so it must give the same result for
 * the same input. The constant `maxPoints` shows why: an existing trend with another value keeps
 * it, as both passes write 12 and `applyChanges` sees no change.
 */
const writeParts = (form: MetricForm, context: SaveContext) => {
  const columns = listSourceColumns(form, context)
  // If the source has a column named "Sales " with a trailing space, typing exactly that keeps the
  // space. When no column is spelled that way, it becomes "Sales".
  const column: ReadName = (typed) => (columns.includes(typed) ? typed : textOrAbsent(typed))
  const trendDateField = form.trendEnabled ? column(form.trendDateField) : undefined
  return {
    name: form.name.trim(),
    perspectiveId: form.perspectiveId || undefined,
    owner: textOrAbsent(form.owner),
    note: textOrAbsent(form.note),
    weight: form.weight,
    polarity: form.polarity,
    actualSource: writeSource(form, context),
    targetBinding: writeTarget(form, context, column),
    priorBinding: writePrior(form, context, column),
    trendBinding: trendDateField
      ? ({
          kind: 'date_field',
          dateField: trendDateField,
          granularity: form.trendGranularity,
          maxPoints: 12,
        } as const)
      : undefined,
    format: writeFormat(form),
    unitSuffix: textOrAbsent(form.unitSuffix),
    thresholds: writeThresholds(form),
    drillTarget: writeDrill(form, context, column),
  }
}

/**
 * Spreading an empty string or `false` adds no members, so a missing date column leaves out both
 * `dateField` and `dateWindow`. With "OrderDate" and `all_time` the date column is kept but no
 * window is written.
 */
const writeColumn = ({ valueField, aggregation, dateField, preset, anchorMode }: ColumnChoice) => ({
  valueField,
  aggregation,
  ...(dateField && { dateField }),
  ...(dateField && preset !== 'all_time' && { dateWindow: { dateField, preset, anchorMode } }),
})

const writeCell = (cell: CellChoice, { worksheets, workbooks }: SaveContext) => {
  const { worksheetId, sheetId } = cell
  const workbook = workbooks.get(worksheetId)
  // An anchor in the choice means that the cell comes from a stored metric and hasn't been picked
  // again, as the pickers clear the anchor on every change. Such a cell is written as it is. A
  // cell without one goes through `followCell`, provided that its workbook is available.
  const isStored = cell.totalsRow !== undefined || cell.sourceEnd !== undefined
  const chosenNow = isStored ? undefined : workbook && followCell(workbook, cell)
  const { cellA1, totalsRow, sourceEnd, sourceRow } = chosenNow ?? cell
  // Undefined when the worksheet or the reference is missing. The callers decide what that means:
  // a refusal for the actual and the target, no binding for the prior. The reference is normalised
  // here, so " b14 " is stored as "B14".
  return worksheetId && cellA1.trim()
    ? withoutAbsent({
        kind: 'worksheet_cell' as const,
        worksheetId,
        worksheetNameSnapshot: nameOf(worksheets, worksheetId),
        sheetId: sheetId || undefined,
        sheetName: nameOf(workbook?.sheets ?? [], sheetId),
        cellA1: cellA1.trim().toUpperCase(),
        totalsRow,
        sourceEnd,
        sourceRow,
      })
    : undefined
}

const writeSource = (form: MetricForm, context: SaveContext): ScorecardMetricSource | Refusal => {
  const { sourceKind: kind } = form
  switch (kind) {
    case 'primary_dataset':
      if (!form.primary.valueField) return 'Select a value column from the primary dataset.'
      return { kind, ...writeColumn(form.primary) }
    case 'table': {
      const table = findSelectedTable(form, context)
      if (!table || !form.table.valueField) return 'Select a table and measure column.'
      const { schema, name: tableName, fullName } = table
      return { kind, schema, tableName, fullName, ...writeColumn(form.table) }
    }
    // The measure's name is trimmed before the check, and the trimmed text overrides the one in
    // `form.query`. The query's name and SQL are copied into the source beside its id.
    case 'saved_query': {
      const query = findSelectedSavedQuery(form, context)
      const valueField = form.query.valueField.trim()
      if (!query) return 'Select a Saved Query.'
      if (!valueField) return 'Enter the measure column name returned by the Saved Query.'
      const { id: savedQueryId, name: nameSnapshot, sql: sqlSnapshot } = query
      return { kind, savedQueryId, nameSnapshot, sqlSnapshot, ...writeColumn({ ...form.query, valueField }) }
    }
    case 'worksheet_cell':
      return (
        writeCell(form.actualCell, context) ??
        'Select a Formula Worksheet and enter a cell reference (e.g. B14).'
      )
  }
}

const writeTarget = (
  form: MetricForm,
  context: SaveContext,
  column: ReadName,
): ScorecardTargetBinding | Refusal => {
  const { targetKind: kind, staticTarget, bandMin, bandMax, priorDeltaPct, bandTolerancePct } = form
  const isBand = form.polarity === 'target_band'
  // Spreading undefined adds nothing, so band values left in the form from an earlier polarity
  // don't reach the stored target.
  const ofBand = <Band extends object>(band: Band) => (isBand ? withoutAbsent(band) : undefined)
  switch (kind) {
    case 'none':
      return { kind }
    case 'static':
      // The tests are against null because 0 is a valid target or limit. For a band entered as 60
      // and 40, the result is `bandMin` 40, `bandMax` 60 and a `value` of 50, the middle.
      if (!isBand)
        return staticTarget === null ? 'Enter a numeric target value.' : { kind, value: staticTarget }
      if (bandMin === null || bandMax === null) return 'Enter both Min and Max values for Target Band.'
      return {
        kind,
        value: (bandMin + bandMax) / 2,
        bandMin: Math.min(bandMin, bandMax),
        bandMax: Math.max(bandMin, bandMax),
      }
    // The change keeps its sign, since -5 means a target below the prior. The tolerance reaches to
    // both sides, so its sign is dropped: -3 is stored as 3.
    case 'prior_percent': {
      if (priorDeltaPct === null) return 'Enter a percentage change vs Prior Period.'
      const bandTolerancePercent = bandTolerancePct === null ? undefined : Math.abs(bandTolerancePct)
      return { kind, deltaPercent: priorDeltaPct, ...ofBand({ bandTolerancePercent }) }
    }
    case 'query_field': {
      const field = column(form.targetFieldName)
      if (!field) return 'Enter or select a target column name.'
      const band = { bandMinField: column(form.bandMinField), bandMaxField: column(form.bandMaxField) }
      return { kind, field, aggregation: form.targetFieldAgg, ...ofBand(band) }
    }
    // The band references are capitalised like the target cell's own, but they aren't passed
    // through `followCell`.
    case 'worksheet_cell': {
      const cell = writeCell(form.targetCell, context)
      if (!cell) return 'Select a Worksheet and cell reference for the Target.'
      const band = {
        bandMinCellA1: textOrAbsent(form.bandMinCellA1.toUpperCase()),
        bandMaxCellA1: textOrAbsent(form.bandMaxCellA1.toUpperCase()),
      }
      return { ...cell, ...ofBand(band) }
    }
  }
}

/** Leaves out an incomplete choice. */
const writePrior = (
  form: MetricForm,
  context: SaveContext,
  column: ReadName,
): ScorecardPriorBinding | undefined => {
  const { priorKind: kind, staticPrior } = form
  switch (kind) {
    case 'static':
      return staticPrior === null ? undefined : { kind, value: staticPrior }
    case 'query_field': {
      const field = column(form.priorFieldName)
      return field ? { kind, field, aggregation: form.priorFieldAgg } : undefined
    }
    // The prior's own date column goes first; if it is blank, the date column of the actual's
    // source is used. With neither there is no way to find the earlier period, and no binding is
    // written.
    case 'previous_period': {
      const dateField = column(form.priorDateField) ?? getColumn(form).dateField
      return dateField ? { kind, dateField, preset: form.priorPreset, anchorMode: 'latest_data' } : undefined
    }
    case 'worksheet_cell':
      return writeCell(form.priorCell, context)
  }
}

const writeDrill = (
  form: MetricForm,
  { savedInsights, savedQueries, worksheets }: SaveContext,
  column: ReadName,
): ScorecardDrillTarget | undefined => {
  // `decomp` and `calendar` are written even without a column. The other kinds need the id of what
  // they open, and without it the function falls through to undefined, so the metric gets no drill
  // target.
  const { drillKind: kind, drillInsightId: insightId } = form
  const { drillSavedQueryId: savedQueryId, drillWorksheetId: worksheetId } = form
  if (kind === 'decomp') return withoutAbsent({ kind, explainByField: column(form.drillExplainByField) })
  if (kind === 'calendar') return withoutAbsent({ kind, dateField: column(form.drillDateField) })
  if (kind === 'insight' && insightId)
    return withoutAbsent({ kind, insightId, insightNameSnapshot: nameOf(savedInsights, insightId) })
  if (kind === 'saved_query' && savedQueryId)
    return withoutAbsent({ kind, savedQueryId, queryNameSnapshot: nameOf(savedQueries, savedQueryId) })
  if (kind === 'worksheet' && worksheetId)
    return withoutAbsent({ kind, worksheetId, worksheetNameSnapshot: nameOf(worksheets, worksheetId) })
}

/** Undefined: the scorecard chooses the format. */
export const writeFormat = ({
  formatStyle: style,
  formatDecimals: decimals,
}: MetricForm): ValueFormat | undefined => {
  // Tested against null so that 0 decimals counts as a choice. `auto` with 2 decimals therefore
  // gives a format, while `auto` alone gives none, and `CellValue` then falls back to the
  // scorecard's default format.
  if (decimals !== null) return { style, decimals }
  return style === 'auto' ? undefined : { style }
}

/** Undefined: the scorecard's own thresholds apply. It also brings thresholds into order. */
const writeThresholds = (form: MetricForm): ScorecardThresholds | undefined =>
  form.useCustomThresholds
    ? {
        exceededRatio: (form.threshExceededPct ?? 105) / 100,
        onTrackRatio: (form.threshOnTrackPct ?? 95) / 100,
        atRiskRatio: (form.threshAtRiskPct ?? 80) / 100,
        bandWarnMarginRatio: form.bandWarnMarginRatio,
      }
    : undefined
