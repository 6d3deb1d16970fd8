/*
 * Connects the insight requests of the page to the insight store. Most are passed straight on, but
 * a delete also has to reach the library.
 */
import type { LibraryStore } from '@/backend/library/libraryStore'
import type { ItemStoreAccess } from '@/backend/stores/itemStoreAccess'
import { writtenList } from '@/backend/worksheets/readWritten'
import type { RequestTable } from '@/bridge/requestTable'
import type { InsightStore } from './insightStore'

export const registerInsightHandlers = (
  requests: RequestTable,
  insights: ItemStoreAccess<InsightStore>,
  library: LibraryStore,
): void =>
  requests.handle('insights', {
    list: async (connectionId) => writtenList(await insights.listWritten([connectionId])),
    save: (input) => insights.save(input),
    rename: (id, name) => insights.rename(id, name),
    duplicate: (id) => insights.duplicate(id),
    delete: async (id) => {
      const ok = await insights.delete(id)
      // The library forgets the item just when a record was really removed; an unknown id leaves
      // it untouched and answers ok: false.
      if (ok) library.forgetItems(null, 'insights', [id])
      return { ok }
    },
  })
