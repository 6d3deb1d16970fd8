/*
 * Runs the source of an insight and puts the rows into its session, in front or in the background.
 * loadDataset starts the query, while receiveDataset accepts any promise of rows, numbers the run
 * and applies the result only if no later run has begun. withClassifier joins the rows with the
 * classifier, which is loaded on demand, so that rows and classified fields arrive in one update.
 * If the insight still waits for its first rows, takeRows also shapes its drafts, and the
 * resulting visual is then saved.
 */
import { createBreaks } from '@/frontend/common/createBreaks'
import { shapeByFirstRows } from '@/frontend/insights/drafts/shapeByFirstRows'
import {
  INSIGHT_TEXTS,
  runReadOnlySourceQuery,
  type SourceQueryOutcome,
} from '@/frontend/insights/source/runReadOnlySourceQuery'
import { isMultiMetricScorecard } from '@/frontend/insights/visuals/scorecard/scorecardType'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { getInsightDialect } from '@/shared/insights/source/getInsightDialect'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import type { Failure } from '@/shared/outcome'
import type { GetInsights, SetInsights } from './actionGroup'
import type { InsightSession } from './insightSession'
import { loadRecognition } from './loadRecognition'
import { changeHome, findHome } from './sessions'

/** Runs the source of an insight: the working one, unless another is named. */
export const loadDataset = async (
  set: SetInsights,
  get: GetInsights,
  activeDialect?: SqlDialect,
  homeId = get().homeId,
): Promise<void> => {
  const draft = findHome(get(), homeId)?.draft
  if (!draft) return
  const { connectionId, source } = draft
  const dialect = getInsightDialect(connectionId, activeDialect)
  await receiveDataset(set, get, runReadOnlySourceQuery(connectionId, source, dialect), homeId)
}

/** Waits for the rows of an insight. The earlier rows stay in view until the new ones are there. */
export const receiveDataset = async (
  set: SetInsights,
  get: GetInsights,
  arrival: Promise<SourceQueryOutcome>,
  homeId = get().homeId,
): Promise<void> => {
  const datasetRun = (findHome(get(), homeId)?.datasetRun ?? 0) + 1
  set((state) => changeHome(state, homeId, () => ({ datasetRun, datasetLoading: true, datasetError: null })))
  const arrived = await withClassifier(arrival)

  const { streetBasemapEnabled } = get()
  const receive = (session: InsightSession): Partial<InsightSession> => {
    // If run 1 is still waiting when run 2 starts, `datasetRun` is 2 and the result of run 1 is
    // dropped whole. It doesn't clear `datasetLoading` either, which now belongs to run 2.
    if (session.datasetRun !== datasetRun) return {}
    // A scorecard whose metrics have their own sources may need no rows itself.
    const isNeeded = !isMultiMetricScorecard(session.draft) || hasOwnRows(session.draft.source)
    const change = arrived.ok
      ? takeRows(session, arrived, streetBasemapEnabled)
      : { datasetError: isNeeded ? arrived.error || INSIGHT_TEXTS.failed : null }
    return { ...change, datasetLoading: false }
  }
  // Has to be read before the update, because takeRows sets `openedDraft` to null. If it is still
  // there afterwards, the load failed or was out of date, and there is no first visual to save.
  const isFirst = findHome(get(), homeId)?.openedDraft
  set((state) => changeHome(state, homeId, receive))
  if (isFirst && !findHome(get(), homeId)?.openedDraft) await get().saveFirstVisual(homeId)
}

interface Rows {
  dataset: InsightDataset
  classify: (fieldOverrides: InsightSession['draft']['fieldOverrides']) => ClassifiedField[]
}

/**
 * Turns a rejected query or a failed import into a Failure, so callers handle one kind of error.
 * The overrides are passed only when `classify` is called: they may change during the wait, and
 * tiles that share rows may have different ones.
 */
export const withClassifier = async (
  arrival: Promise<SourceQueryOutcome>,
): Promise<({ ok: true } & Rows) | Failure> => {
  const takeBreak = createBreaks()
  try {
    const [outcome, { classifyFields }] = await Promise.all([arrival, loadRecognition()])
    if (!outcome.ok) return outcome
    await takeBreak()
    const { columns, rows } = outcome.dataset
    return { ...outcome, classify: (fieldOverrides) => classifyFields(columns, rows, fieldOverrides) }
  } catch (error) {
    return { ok: false, error: extractErrorMessage(error) }
  }
}

/** The visual comes with the rows, which is no edit of the user's. */
const takeRows = (
  { draft, untouched, sent, openedDraft }: InsightSession,
  { dataset, classify }: Rows,
  streetBasemapEnabled: boolean,
): Partial<InsightSession> => {
  const classifiedFields = classify(draft.fieldOverrides)
  if (!openedDraft) return { dataset, classifiedFields }
  const context = { classifiedFields, streetBasemapEnabled }
  // Shapes each copy of the draft separately, so that edits found only in `draft` don't slip into
  // `untouched` or `sent`.
  const shape = (draft: InsightRecord) => shapeByFirstRows(draft, openedDraft, dataset.rows, context)
  return {
    dataset,
    classifiedFields,
    ...shape(draft),
    untouched: untouched && { ...untouched, draft: shape(untouched.draft).draft },
    sent: sent && shape(sent).draft,
    openedDraft: null,
  }
}
