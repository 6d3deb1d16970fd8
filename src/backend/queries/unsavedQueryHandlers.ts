import type { RequestTable } from '@/bridge/requestTable'
import { askingClient } from '@/desktop/server/askingClient'
import type { UnsavedQueryStore } from './unsavedQueryStore'

export const registerUnsavedQueryHandlers = (requests: RequestTable, queries: UnsavedQueryStore): void =>
  requests.handle('unsavedQueries', {
    keep: (windowId, kept) => queries.keep(windowId, kept, askingClient()),
    listLeft: () => queries.listLeft(),
    forget: (ids) => queries.forget(ids),
  })
