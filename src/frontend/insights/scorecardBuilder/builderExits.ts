/*
 * Takes a finished builder statement to one of three places: the current insight draft, the saved
 * queries, or a new SQL tab. All three exits share one payload and read the stores when they are
 * called, so the draft that is open then supplies the connection. Applying rewrites the draft
 * first and runs it afterwards.
 */
import { keepWithinReach, useFederationStore } from '@/frontend/federation/federationStore'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { findHome } from '@/frontend/insights/store/sessions'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { extractFederationSessionId, federationIdOf } from '@/shared/federation/federationConnectionId'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardBuilderState } from '@/shared/insights/scorecard/scorecardBuilderState'
import { CANONICAL_COLUMNS } from '@/shared/insights/scorecardSql/sqlWriter'

export interface ScorecardBuilderPayload {
  sql: string
  title: string
  builderState: ScorecardBuilderState
}

/**
 * Filters on other fields are dropped on apply: one on `region` goes, one on `Perspective` stays.
 */
const COLUMN_NAMES: string[] = Object.values(CANONICAL_COLUMNS)

/**
 * A draft with one of these names, ignoring outer spaces, takes the statement's title; any other
 * name is kept.
 */
const UNNAMED = ['', 'Untitled Insight', 'Untitled Scorecard']

/** The columns are known in advance, so the draft is complete before the statement runs. */
export const applyBuilderSql = async ({
  sql,
  title,
  builderState,
}: ScorecardBuilderPayload): Promise<void> => {
  // `homeId` is read before the run, because another insight may be open by the time it ends. The
  // outcome is then looked up where the run began.
  const { draft, homeId, updateDraft, refreshActiveDataset } = useInsightsStore.getState()
  if (!draft) return
  updateDraft({
    name: UNNAMED.includes(draft.name.trim()) ? title : draft.name,
    visualType: 'scorecard',
    source: { kind: 'sql', sql, title },
    // A filter on a column that the new rows lack would hide them all.
    filters: draft.filters.filter(({ field }) => COLUMN_NAMES.includes(field)),
    scorecardConfig: normalizeScorecardConfig({
      ...draft.scorecardConfig,
      mode: 'single_query',
      singleQueryBindings: {
        ...CANONICAL_COLUMNS,
        actualAggregation: 'SUM',
        periodRollup: 'latest_period',
        sparklineGranularity: 'month',
      },
      queryBuilderState: builderState,
    }),
  })
  // Otherwise an insight still waiting for its first rows would let these choose its visual.
  useInsightsStore.setState({ openedDraft: null })
  await refreshActiveDataset(useWorkbenchStore.getState().catalog?.dialect)
  // A failed run shows in the studio.
  const home = findHome(useInsightsStore.getState(), homeId)
  if (home && !home.datasetLoading && home.datasetError === null)
    showToast(`Applied "${title}" to Scorecard`, 'success')
}

/** Rejects when the query can't be stored. */
export const saveBuilderSql = async ({ sql, title }: ScorecardBuilderPayload): Promise<void> => {
  // Without a connection nothing is stored, and the promise resolves without a toast.
  const connectionId = useInsightsStore.getState().draft?.connectionId
  if (!connectionId) return
  const query = { connectionId, name: title, kind: 'sql', preferredMode: 'sql', sql } as const
  // Awaited before the save, so a rejection here leaves nothing stored.
  await keepWithinReach(connectionId)
  const { name } = await workbench.savedQueries.save(query)
  // The id decides which list is refreshed: that of its federation session, or that of the
  // connection.
  const sessionId = extractFederationSessionId(connectionId)
  if (sessionId) await useFederationStore.getState().refreshSandboxArtifacts(sessionId)
  else await useWorkbenchStore.getState().refreshSavedQueries(connectionId)
  showToast(`Saved query "${name}"`, 'success')
}

export const openBuilderSql = ({ sql, title }: ScorecardBuilderPayload): void => {
  const { draft } = useInsightsStore.getState()
  useWorkbenchStore.getState().createSqlTab(title, sql, { connectionId: federationIdOf(draft?.connectionId) })
}
