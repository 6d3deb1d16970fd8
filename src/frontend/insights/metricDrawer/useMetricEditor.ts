import { useEffect, useMemo, useState } from 'react'
import { type Bind, bindTo } from '@/frontend/insights/bindTo'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { readWorkbook } from '@/frontend/worksheets/readWorkbook'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import {
  evaluateWorksheetCellScalar,
  type ReadNumber,
} from '@/shared/insights/engine/scorecard/metricSources'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { buildUnfinishedMetric, type SaveContext } from './buildMetric'
import { type LiveData, previewMetric, withWorkbooks } from './livePreview'
import {
  addEdits,
  applyEdits,
  type CellChoice,
  fillEmptyChoices,
  followCells,
  type MetricContext,
  type MetricForm,
  newMetricForm,
  suggestTargets,
  toMetricForm,
} from './metricForm'

/** What the sections of the drawer work with. */
export interface MetricEditor {
  /** The stored metric; undefined for a new one. */
  metric: ScorecardMetric | undefined
  form: MetricForm
  context: SaveContext
  /** The metric as the scorecard will show it; undefined while its actual has no source. */
  preview: ScorecardMetricResult | undefined
  /** A worksheet that the form names hasn't arrived: its cell isn't tied to its row yet. */
  isLoading: boolean
  change: (patch: Partial<MetricForm>) => void
  bind: Bind<MetricForm>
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

  const workbooks = useWorkbooks({ ...start, ...edits }, lists)
  const context = { ...lists, workbooks }
  const opened = { ...start, ...followCells(start, workbooks) }
  const chosen = applyEdits(opened, edits, context)
  const data = useLiveData(workbooks)
  const plain = usePreview({ ...chosen, targetKind: 'none', priorKind: 'none' }, context, data, metric)
  const suggested = !metric && plain ? suggestTargets(plain, chosen.polarity) : undefined
  const form = applyEdits({ ...opened, ...suggested }, edits, context)

  const change = (patch: Partial<MetricForm>) => {
    const { staticTarget, bandMin, bandMax } = form
    const targets = { staticTarget, bandMin, bandMax }
    // Once the user types one of the three, none is suggested from the actual any more.
    const settled = Object.keys(targets).some((key) => key in patch) && targets
    setEdits((earlier) => addEdits(form, earlier, { ...settled, ...patch }))
  }
  return {
    metric,
    form,
    context,
    preview: usePreview(form, context, data, metric),
    isLoading: Object.values(cellsInUse(form)).some(
      (cell) => cell?.worksheetId && !workbooks.has(cell.worksheetId),
    ),
    change,
    bind: bindTo(form, change),
  }
}

/** The scorecard's data, and the worksheets that only the drawer has requested. */
const useLiveData = (workbooks: SaveContext['workbooks']): LiveData => {
  const dataset = useInsightsStore((state) => state.dataset)
  const filters = useInsightsStore(({ draft }) => draft?.filters)
  const sources = useInsightsStore((state) => state.scorecardSources)
  const rows = useMemo(() => filterRows(dataset?.rows ?? [], filters), [dataset, filters])
  return useMemo(
    () => ({ rows, rowsTruncated: dataset?.truncated, sources: withWorkbooks(sources, workbooks) }),
    [rows, dataset, sources, workbooks],
  )
}

/** Undefined while the actual has no source. Computed anew only when a choice changes the figures. */
const usePreview = (
  form: MetricForm,
  context: SaveContext,
  data: LiveData,
  stored: ScorecardMetric | undefined,
): ScorecardMetricResult | undefined => {
  const written = buildUnfinishedMetric({ ...form, name: '', owner: '', note: '' }, context, stored)
  const choices = JSON.stringify(written && { ...written, id: 'preview' })
  const { config } = context
  return useMemo(
    () => (choices ? previewMetric(JSON.parse(choices), config, data) : undefined),
    [choices, config, data],
  )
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

/** The workbooks whose cells are in use. Each is fetched once while the drawer is open. */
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
        // Choosing the worksheet again then repeats the request.
        if (!workbook) requested.delete(id)
      }
      const isDraft = worksheets.find((summary) => summary.id === id)?.isDraft ?? false
      readWorkbook(id, isDraft).then(receive, () => receive(null))
    }
  }, [actual, target, prior, worksheets, requested])
  return workbookCache
}

const cellsInUse = (form: MetricForm) => ({
  actual: form.sourceKind === 'worksheet_cell' ? form.actualCell : undefined,
  target: form.targetKind === 'worksheet_cell' ? form.targetCell : undefined,
  prior: form.priorKind === 'worksheet_cell' ? form.priorCell : undefined,
})

/** Undefined without a reference, and until the workbook has loaded or failed. */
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
