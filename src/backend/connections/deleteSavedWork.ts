import type { Services } from '@/backend/services'

/** All that the user saved with a connection or in a sandbox. What was never saved is still offered. */
export const deleteSavedWork = async (
  { savedQueryStore, insightStore, worksheetStore, libraryStore }: Services,
  connectionId: string,
): Promise<void> => {
  await savedQueryStore.deleteByConnection(connectionId)
  await insightStore.deleteByConnection(connectionId)
  await worksheetStore.deleteByConnection(connectionId)
  libraryStore.deleteByConnection(connectionId)
}
