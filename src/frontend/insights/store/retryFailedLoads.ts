/*
 * Loads again, for every session of a connection, what failed or never arrived. Dashboards are
 * handled by tile, other insights by their rows and scorecard sources.
 */
import { hasOwnRows } from '@/frontend/insights/drafts/hasOwnRows'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { GetInsights, SetInsights } from './actionGroup'
import { loadDataset } from './loadDataset'
import { loadTiles } from './loadTiles'
import { loadScorecardSources } from './scorecardSourceActions'
import { listHomes } from './sessions'

export const retryFailedLoads = async (
  set: SetInsights,
  get: GetInsights,
  connectionId: string,
  dialect: SqlDialect,
): Promise<void> => {
  const homes = listHomes(get()).filter(({ draft }) => draft.connectionId === connectionId)
  const loads = homes.flatMap(({ homeId, draft, dataset, datasetError, tileDatasets }) => {
    if (draft.visualType === 'dashboard') {
      // A tile with an error is retried even if it still has an earlier dataset.
      const tiles = (draft.tiles ?? []).filter(
        ({ id }) => tileDatasets[id]?.error || !tileDatasets[id]?.dataset,
      )
      return [loadTiles(set, get, { homeId, tiles, dialect })]
    }
    const lacksRows = hasOwnRows(draft.source) && (datasetError !== null || !dataset)
    return [
      lacksRows && loadDataset(set, get, dialect, homeId),
      loadScorecardSources(set, get, { homeId, settings: draft, dialect }),
    ]
  })
  await Promise.all(loads)
}
