import { normalizeItemKeyMatch } from '@/shared/library/libraryItemKey'
import type { LibraryActionGroup, RecencyActions } from './libraryStoreState'
import { getCategoryMruEntries, recordLibraryMruAccess, removeLibraryMruItem } from './recencyMap'
import { scheduleMruFlush } from './recencyWriter'

const PROMOTED_PULSE_DURATION_MS = 400

export const createRecencyActions: LibraryActionGroup<RecencyActions> = (set, get) => {
  let promotedSeq = 0
  let pulse: ReturnType<typeof setTimeout> | undefined

  return {
    recordItemAccess: (connectionId, category, itemKey) => {
      const key = itemKey.trim()
      if (!connectionId || !key) return
      const [first] = getCategoryMruEntries(get().mruByConnection, connectionId, category)
      const wasFirst =
        first !== undefined &&
        normalizeItemKeyMatch(category, first.itemKey) === normalizeItemKeyMatch(category, key)

      const mruByConnection = recordLibraryMruAccess(get().mruByConnection, connectionId, category, key)
      scheduleMruFlush(mruByConnection)
      if (wasFirst) return set({ mruByConnection })

      const seq = ++promotedSeq
      clearTimeout(pulse)
      pulse = setTimeout(() => {
        if (get().lastPromotedKey?.seq === seq) set({ lastPromotedKey: null })
      }, PROMOTED_PULSE_DURATION_MS)
      set({ mruByConnection, lastPromotedKey: { connectionId, category, itemKey: key, seq } })
    },

    removeMruItem: (connectionId, category, itemKey) => {
      if (!connectionId || !itemKey) return
      const mruByConnection = removeLibraryMruItem(get().mruByConnection, connectionId, category, itemKey)
      if (mruByConnection === get().mruByConnection) return
      scheduleMruFlush(mruByConnection)
      set({ mruByConnection })
    },
  }
}
