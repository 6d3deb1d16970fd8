/*
 * Goes through the open insights of one connection and starts the loads they need, all at the same
 * time. A dashboard loads its tiles; another insight loads its own rows and the sources of its
 * scorecard metrics.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import type { GetInsights, SetInsights } from './actionGroup'
import { loadDataset } from './loadDataset'
import { loadTiles } from './loadTiles'
import { loadScorecardSources } from './scorecardSourceActions'
import { listHomes } from './sessions'

interface OpenInsightsLoad {
  connectionId: string
  dialect: SqlDialect
  /** Skips insights and tiles that have their rows. */
  onlyMissing: boolean
}

/** Fetches the rows of a connection's open insights, in front and in the background. */
export const loadOpenInsights = async (
  set: SetInsights,
  get: GetInsights,
  { connectionId, dialect, onlyMissing }: OpenInsightsLoad,
): Promise<void> => {
  const homes = listHomes(get()).filter(({ draft }) => draft.connectionId === connectionId)
  const loads = homes.flatMap(({ homeId, draft, dataset, datasetError, tileDatasets }) => {
    if (draft.visualType === 'dashboard') {
      const tiles = (draft.tiles ?? []).filter(
        ({ id }) => !onlyMissing || tileDatasets[id]?.error || !tileDatasets[id]?.dataset,
      )
      return [loadTiles(set, get, { homeId, tiles, dialect })]
    }
    // A failed reload keeps the earlier dataset, so the error has to be checked as well as the
    // rows.
    const needsRows = !onlyMissing || datasetError !== null || !dataset
    // Scorecard sources are requested even if the insight has its rows, since they can be missing
    // on their own.
    return [
      needsRows && hasOwnRows(draft.source) && loadDataset(set, get, dialect, homeId),
      loadScorecardSources(set, get, { homeId, settings: draft, dialect, force: !onlyMissing }),
    ]
  })
  await Promise.all(loads)
}
