import type { LibraryStore } from '@/backend/library/libraryStore'
import type { RequestTable } from '@/bridge/requestTable'
import type { InsightStore } from './insightStore'

export const registerInsightHandlers = (
  requests: RequestTable,
  insights: InsightStore,
  library: LibraryStore,
): void =>
  requests.handle('insights', {
    list: (connectionId) => insights.list(connectionId),
    save: (input) => insights.save(input),
    rename: (id, name) => insights.rename(id, name),
    duplicate: (id) => insights.duplicate(id),
    delete: (id) => {
      const insight = insights.get(id)
      const ok = insights.delete(id)
      if (ok) library.forgetItems(insight?.connectionId ?? null, 'insights', [id])
      return { ok }
    },
  })
