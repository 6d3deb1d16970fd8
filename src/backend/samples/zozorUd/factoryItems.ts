import type { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import { buildSampleSavedQueries, SAMPLE_SAVED_QUERY_IDS } from './sampleSavedQueries'

/** Saves the items that the connection lacks. What the user has made of the others stays. */
export const seedSampleSalesArtifacts = (queries: SavedQueryStore, connectionId: string): void => {
  const stored = new Set(queries.list(connectionId).map(({ id }) => id))
  for (const query of buildSampleSavedQueries(connectionId)) {
    if (!stored.has(query.id)) queries.save(query)
  }
}

export const deleteSampleSalesArtifacts = (queries: SavedQueryStore): void => {
  for (const id of Object.values(SAMPLE_SAVED_QUERY_IDS)) queries.delete(id)
}
