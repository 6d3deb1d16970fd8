/*
 * Connects the "savedQueries" requests to the query store and keeps the library in step when
 * queries are deleted.
 */
import type { LibraryStore } from '@/backend/library/libraryStore'
import type { ItemStoreAccess } from '@/backend/stores/itemStoreAccess'
import { writtenList } from '@/backend/worksheets/readWritten'
import type { RequestTable } from '@/bridge/requestTable'
import type { SavedQueryStore } from './savedQueryStore'

export const registerSavedQueryHandlers = (
  requests: RequestTable,
  queries: ItemStoreAccess<SavedQueryStore>,
  library: LibraryStore,
): void =>
  requests.handle('savedQueries', {
    list: async (connectionId) => writtenList(await queries.listWritten([connectionId])),
    save: (input) => queries.save(input),
    rename: (id, name) => queries.rename(id, name),
    delete: async (given) => {
      // One id or a list may come in: "q" becomes ["q"], and ["a", "b"] stays as it is.
      const ids = [given].flat()
      const ok = await queries.delete(...ids)
      // A delete that fails leaves the assignments untouched.
      if (ok) library.forgetItems(null, 'savedQueries', ids)
      return { ok }
    },
  })
