import type { Services } from '@/backend/services'

/** All that the user saved with a connection or in a sandbox. */
export const deleteSavedWork = (
  { savedQueryStore, unsavedQueryStore, insightStore, worksheetStore, libraryStore }: Services,
  connectionId: string,
): void => {
  savedQueryStore.deleteByConnection(connectionId)
  unsavedQueryStore.deleteByConnection(connectionId)
  insightStore.deleteByConnection(connectionId)
  worksheetStore.deleteByConnection(connectionId)
  libraryStore.deleteByConnection(connectionId)
}
