/*
 * Connects the "unsavedQueries" requests to their store.
 */
import type { RequestTable } from '@/bridge/requestTable'
import { askingClient } from '@/desktop/server/askingClient'
import type { UnsavedQueryStore } from './unsavedQueryStore'

export const registerUnsavedQueryHandlers = (requests: RequestTable, queries: UnsavedQueryStore): void =>
  requests.handle('unsavedQueries', {
    // The asking client goes along as the window's page, by which the store later tells whether
    // the window is still open.
    keep: (windowId, changed, gone) => queries.keep(windowId, changed, gone, askingClient()),
    listLeft: () => queries.listLeft(),
    forget: (ids) => queries.forget(ids),
  })
