import type { ServerQueries } from './serverQueries'
import type { SessionSlots } from './sessionSlots'

interface QueryPlaces {
  userSession: { cancel(queryId: string): boolean }
  slots: SessionSlots
  running: ServerQueries
}

/** The query may wait for the user's session or for a free one, or the server may be at work on it. */
export const cancelServerQuery = async (
  connection: QueryPlaces | undefined,
  queryId: string,
): Promise<boolean> => {
  if (!connection) return false
  const { userSession, slots, running } = connection
  return userSession.cancel(queryId) || slots.cancel(queryId) || running.cancel(queryId)
}
