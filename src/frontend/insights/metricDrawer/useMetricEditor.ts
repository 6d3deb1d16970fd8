import { useEffect, useMemo, useState } from 'react'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { filterRowsByDateWindow } from '@/shared/insights/engine/scorecard/dateWindow'
import {
  aggregateColumn,
  applyScorecardPredicates,
  evaluateWorksheetCellScalar,
  type ReadNumber,
} from '@/shared/insights/engine/scorecard/metricSources'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { SaveContext } from './buildMetric'
import type { LiveValues } from './livePreview'
import {
  type CellChoice,
  fillEmptyChoices,
  followTotalsRows,
  type MetricContext,
  type MetricForm,
  newMetricForm,
  suggestTargets,
  toMetricForm,
} from './metricForm'

/** What the sections of the drawer work with. */
export interface MetricEditor {
  /** As it is stored; undefined for a new one. */
  metric: ScorecardMetric | undefined
  form: MetricForm
  context: SaveContext
  live: LiveValues
  change: (patch: Partial<MetricForm>) => void
  /** The properties of the control that holds one member. */
  bind: <Key extends keyof MetricForm>(
    key: Key,
  ) => { value: MetricForm[Key]; onChange: (value: MetricForm[Key]) => void }
}

/** The form is what it started with, then the suggested targets, then whatever the user has set. */
export const useMetricEditor = (metric?: ScorecardMetric, initialField?: string): MetricEditor => {
  const lists = useMetricContext()
  const fresh = useMemo(
    () => (metric ? toMetricForm(metric, lists) : newMetricForm(lists, initialField)),
    [metric, initialField, lists],
  )
  const [start, setStart] = useState(fresh)
  useEffect(() => setStart((earlier) => fillEmptyChoices(earlier, fresh)), [fresh])
  const [edits, setEdits] = useState<Partial<MetricForm>>({})
  const chosen = { ...start, ...edits }

  const workbooks = useWorkbooks(chosen, lists)
  const context = { ...lists, workbooks }
  const live = useLiveValues(chosen, context, metric)
  const form = {
    ...start,
    ...followTotalsRows(start, workbooks),
    ...(!metric && live.actual && suggestTargets(live.actual, chosen.polarity)),
    ...edits,
  }

  const change = (patch: Partial<MetricForm>) => {
    const { staticTarget, bandMin, bandMax } = form
    const targets = { staticTarget, bandMin, bandMax }
    // Once one of the three is typed, none follows the actual any more.
    const settled = Object.keys(targets).some((key) => key in patch) && targets
    setEdits((earlier) => ({ ...earlier, ...settled, ...patch }))
  }
  return {
    metric,
    form,
    context,
    live,
    change,
    bind: (key) => ({ value: form[key], onChange: (value) => change({ [key]: value }) }),
  }
}

const useMetricContext = (): MetricContext => {
  const stored = useInsightsStore(({ draft }) => draft?.scorecardConfig)
  const fields = useInsightsStore((state) => state.classifiedFields)
  const { tables, savedQueries, savedInsights } = useInsightScope()
  const worksheets = useWorkbenchStore((state) => state.savedWorksheets)
  return useMemo(
    () => ({
      config: normalizeScorecardConfig(stored),
      fields,
      tables,
      savedQueries,
      savedInsights,
      worksheets,
    }),
    [stored, fields, tables, savedQueries, savedInsights, worksheets],
  )
}

/** The workbooks whose cells are in use, each fetched once for each opening. */
const useWorkbooks = (form: MetricForm, { worksheets }: MetricContext): SaveContext['workbooks'] => {
  const [workbookCache, setWorkbookCache] = useState<SaveContext['workbooks']>(new Map())
  const [requested] = useState(new Set<string>())
  const [actual, target, prior] = Object.values(cellsInUse(form)).map((cell) => cell?.worksheetId)
  useEffect(() => {
    for (const id of [actual, target, prior]) {
      if (!id || requested.has(id)) continue
      requested.add(id)
      const receive = (workbook: WorkbookDocument | null) => {
        setWorkbookCache((earlier) => new Map(earlier).set(id, workbook))
        // So that choosing it again tries again.
        if (!workbook) requested.delete(id)
      }
      workbench.worksheets
        .get(id, worksheets.find((summary) => summary.id === id)?.isDraft ?? false)
        .then(receive, () => receive(null))
    }
  }, [actual, target, prior, worksheets, requested])
  return workbookCache
}

const cellsInUse = (form: MetricForm) => ({
  actual: form.sourceKind === 'worksheet_cell' ? form.actualCell : undefined,
  target: form.targetKind === 'worksheet_cell' ? form.targetCell : undefined,
  prior: form.priorKind === 'worksheet_cell' ? form.priorCell : undefined,
})

/** Undefined until the workbook has come, or has failed to, and there is a reference. */
export const readLiveCell = (
  cell: CellChoice | undefined,
  { workbooks }: SaveContext,
): ReadNumber | undefined => {
  const workbook = cell && workbooks.get(cell.worksheetId)
  const cellA1 = cell?.cellA1.trim().toUpperCase()
  return workbook !== undefined && cellA1
    ? evaluateWorksheetCellScalar(workbook, { ...cell, cellA1 })
    : undefined
}

/** The rows are those that the scorecard will take. They are gone through only when a choice of theirs changes. */
const useLiveValues = (form: MetricForm, context: SaveContext, metric?: ScorecardMetric): LiveValues => {
  const isPrimary = form.sourceKind === 'primary_dataset'
  const allRows = useInsightsStore(({ dataset }) => (isPrimary ? dataset?.rows : undefined))
  const filters = useInsightsStore(({ draft }) => draft?.filters)
  const ownFilters = metric?.actualSource.kind === 'primary_dataset' ? metric.actualSource.filters : undefined
  const { valueField, aggregation, dateField, preset, anchorMode } = form.primary
  const rows = useMemo(() => {
    if (!allRows) return undefined
    const filtered = applyScorecardPredicates(filterRows(allRows, filters), ownFilters)
    return dateField ? filterRowsByDateWindow(filtered, dateField, preset, anchorMode) : filtered
  }, [allRows, filters, ownFilters, dateField, preset, anchorMode])

  const computedPrimaryActual = useMemo(
    () => (rows && valueField ? aggregateColumn(rows, valueField, aggregation) : null),
    [rows, valueField, aggregation],
  )
  const { targetKind, targetFieldName, targetFieldAgg } = form
  const hasOwnSource = metric?.targetBinding.kind === 'query_field' && metric.targetBinding.sourceOverride
  const isInRows = targetKind === 'query_field' && targetFieldName !== '' && !hasOwnSource
  const columnTarget = useMemo(
    () => (rows && isInRows ? aggregateColumn(rows, targetFieldName, targetFieldAgg) : undefined),
    [rows, isInRows, targetFieldName, targetFieldAgg],
  )

  const cells = cellsInUse(form)
  const numberIn = (cell: CellChoice | undefined) => readLiveCell(cell, context)?.value ?? null
  return {
    actual: cells.actual ? numberIn(cells.actual) : computedPrimaryActual,
    target: cells.target ? numberIn(cells.target) : columnTarget,
    prior: numberIn(cells.prior),
  }
}
