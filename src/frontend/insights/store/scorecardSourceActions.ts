/*
 * Runs the queries behind a scorecard's metrics and stores each result by its job key in the
 * session that asked. A load has two rounds: first the sources themselves, then the summaries,
 * which can be planned only once the rows of the first are in the store. Jobs under way are shared
 * through a map outside the store, so overlapping requests wait for the same run. The actions at
 * the end merely pick the settings, from the open insight or from one of its tiles.
 */
import { createScorecardRun } from '@/frontend/insights/source/createScorecardRun'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { getOrMake } from '@/shared/getOrMake'
import { findHeededCrossFilters } from '@/shared/insights/dashboard/crossFilters'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { buildScorecardExecutionPlan, type ScorecardJob } from '@/shared/insights/engine/scorecard/sourcePlan'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { getInsightDialect } from '@/shared/insights/source/getInsightDialect'
import type { GetInsights, InsightActionGroup, SetInsights } from './actionGroup'
import type { InsightSession } from './insightSession'
import type { ScorecardSourceActions, SourcesOptions } from './insightsActions'
import { changeHome, findHome } from './sessions'

interface SourcesLoad extends SourcesOptions {
  homeId: string
  /** The insight, or one of its tiles. */
  settings: InsightRecord | DashboardTile | null | undefined
  dialect: SqlDialect | undefined
  /** For another selection: the sources themselves stay as they are. */
  onlySummaries?: boolean
}

/** Running jobs by insight and job key. A second request waits for the first, so results stay in order. */
const underWay = new Map<string, Map<string, Promise<void>>>()

/** Fetches what a scorecard's metrics read, for the session that asks, whether it is still in front or not. */
export const loadScorecardSources = async (
  set: SetInsights,
  get: GetInsights,
  load: SourcesLoad,
): Promise<void> => {
  const { homeId, settings, force, preserveOnError } = load
  const home = findHome(get(), homeId)
  // The session may be closed by now, and a tile that wasn't found gives undefined settings; both
  // end here.
  if (!home || settings?.visualType !== 'scorecard') return
  const change = (how: (session: InsightSession) => Partial<InsightSession>) =>
    set((state) => changeHome(state, homeId, how))
  // Taken from the session's draft, so a tile runs on the connection of its dashboard.
  const { connectionId } = home.draft
  const execute = createScorecardRun(connectionId, getInsightDialect(connectionId, load.dialect))

  const run = async (plan: ScorecardJob[]) => {
    const loaded = findHome(get(), homeId)?.scorecardSources
    // Without force, only sources with no good result are due: those that failed and those that
    // never ran.
    const due = plan.filter(({ jobKey }) => force || !loaded?.[jobKey]?.ok)
    if (!loaded || due.length === 0) return
    const jobs = getOrMake(underWay, homeId, () => new Map<string, Promise<void>>())
    const deliver = async (job: ScorecardJob) => {
      const result = await execute(job)
      // The job leaves the map before the state is set, so the last one to finish finds it empty
      // and turns the loading flag off.
      jobs.delete(job.jobKey)
      if (jobs.size === 0) underWay.delete(homeId)
      change(({ scorecardSources }) => {
        const earlier = preserveOnError ? scorecardSources[job.jobKey] : undefined
        // With preserveOnError, a failed refresh keeps the earlier good result and adds the error
        // to it. If there was no good one, the failure is shown itself.
        const shown = !result.ok && earlier?.ok ? { ...earlier, refreshError: result.error } : result
        return {
          scorecardSources: { ...scorecardSources, [job.jobKey]: shown },
          scorecardSourcesLoading: jobs.size > 0,
        }
      })
    }
    // Even a forced request joins a job that is already running.
    for (const job of due) if (!jobs.has(job.jobKey)) jobs.set(job.jobKey, deliver(job))
    // No job can deliver before this line, as each one awaits its query first. The flag therefore
    // can't be set after the last job has cleared it.
    change(() => ({ scorecardSourcesLoading: true }))
    await Promise.all(due.map(({ jobKey }) => jobs.get(jobKey)))
  }
  const { scorecardConfig } = settings
  if (!load.onlySummaries) await run(buildScorecardExecutionPlan(scorecardConfig))
  // Only the loaded rows show that a table is too large and needs a summary.
  const { scorecardSources, crossFilters = [] } = findHome(get(), homeId) ?? {}
  // For a tile, the selections made elsewhere on the dashboard shape its summaries.
  const heeded = findHeededCrossFilters(settings, crossFilters)
  await run(
    buildScorecardExecutionPlan(scorecardConfig, scorecardSources, heeded).filter(({ summary }) => summary),
  )
}

export const createScorecardSourceActions: InsightActionGroup<ScorecardSourceActions> = (set, get) => ({
  refreshScorecardSources: (dialect, options) => {
    const { homeId, draft } = get()
    return loadScorecardSources(set, get, { homeId, settings: draft, dialect, ...options })
  },
  refreshTileScorecardSources: (tileId, dialect, options) => {
    const { homeId, draft } = get()
    const settings = draft?.tiles?.find(({ id }) => id === tileId)
    return loadScorecardSources(set, get, { homeId, settings, dialect, ...options })
  },
})
