import { shapeByFirstRows } from '@/frontend/insights/drafts/shapeByFirstRows'
import { runReadOnlySourceQuery } from '@/frontend/insights/source/runReadOnlySourceQuery'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { classifyFields } from '@/shared/insights/recognition/classifyFields'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import { getInsightDialect } from '@/shared/insights/source/insightDialect'
import type { GetInsights, SetInsights } from './actionGroup'
import type { InsightSession } from './insightSession'
import { changeHome } from './sessions'

/** Runs the source of the working insight. What it had before stays in view until the new rows are there. */
export const loadDataset = async (
  set: SetInsights,
  get: GetInsights,
  activeDialect?: SqlDialect,
): Promise<void> => {
  const { homeId, draft, datasetRun: lastRun } = get()
  if (!draft) return
  const datasetRun = lastRun + 1
  set({ datasetRun, datasetLoading: true, datasetError: null })
  const { connectionId, source } = draft
  const dialect = getInsightDialect(connectionId, activeDialect)
  const outcome = await runReadOnlySourceQuery(connectionId, source, dialect)

  const { streetBasemapEnabled } = get()
  const receive = (session: InsightSession): Partial<InsightSession> => {
    if (session.datasetRun !== datasetRun) return {}
    const arrived = outcome.ok
      ? takeRows(session, outcome.dataset, streetBasemapEnabled)
      : { datasetError: hasMetricsOfItsOwn(session) ? null : outcome.error }
    return { ...arrived, datasetLoading: false }
  }
  set((state) => changeHome(state, homeId, receive))
}

/** The sources of such a scorecard report their own errors. */
const hasMetricsOfItsOwn = ({ draft: { visualType, scorecardConfig } }: InsightSession): boolean =>
  visualType === 'scorecard' && scorecardConfig?.mode === 'multi_metric'

const takeRows = (
  { draft, openedDraft }: InsightSession,
  dataset: InsightDataset,
  streetBasemapEnabled: boolean,
): Partial<InsightSession> => {
  const { columns, rows } = dataset
  const classifiedFields = classifyFields(columns, rows, draft.fieldOverrides)
  if (!openedDraft) return { dataset, classifiedFields }
  const shaped = shapeByFirstRows(draft, openedDraft, rows, { classifiedFields, streetBasemapEnabled })
  return { dataset, classifiedFields, draft: shaped, dirty: true, openedDraft: null }
}
