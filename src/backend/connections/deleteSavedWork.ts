import type { Services } from '@/backend/services'

/** All that the user saved with a connection or in a sandbox. What was never saved is still offered. */
export const deleteSavedWork = (
  { savedQueryStore, insightStore, worksheetStore, libraryStore }: Services,
  connectionId: string,
): void => {
  savedQueryStore.deleteByConnection(connectionId)
  insightStore.deleteByConnection(connectionId)
  worksheetStore.deleteByConnection(connectionId)
  libraryStore.deleteByConnection(connectionId)
}
