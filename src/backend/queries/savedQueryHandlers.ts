import type { LibraryStore } from '@/backend/library/libraryStore'
import type { RequestTable } from '@/bridge/requestTable'
import type { SavedQueryStore } from './savedQueryStore'

export const registerSavedQueryHandlers = (
  requests: RequestTable,
  queries: SavedQueryStore,
  library: LibraryStore,
): void =>
  requests.handle('savedQueries', {
    list: (connectionId) => queries.list(connectionId),
    save: (input) => queries.save(input),
    rename: (id, name) => queries.rename(id, name),
    delete: (given) => {
      const ids = [given].flat()
      const ok = queries.delete(...ids)
      if (ok) library.forgetItems(null, 'savedQueries', ids)
      return { ok }
    },
  })
