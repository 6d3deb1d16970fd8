/*
 * Answers the `preferences` requests from one store, made at registration and shared by the three
 * handlers.
 */
import type { RequestTable } from '@/bridge/requestTable'
import { PreferenceStore } from './preferenceStore'

export const registerPreferenceHandlers = (requests: RequestTable): void => {
  const store = new PreferenceStore()
  requests.handle('preferences', {
    read: () => store.read(),
    adopt: (storageId) => store.adopt(storageId),
    change: (storageId, changes) => store.change(storageId, changes),
  })
}
