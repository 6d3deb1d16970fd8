import { readItemKey } from '@/shared/library/libraryItemKey'
import type { LibraryActionGroup, RecencyActions } from './libraryStoreState'
import {
  getCategoryMruEntries,
  recordLibraryMruAccess,
  removeLibraryMruItem,
  scheduleMruFlush,
} from './recencyMap'

const PROMOTED_PULSE_DURATION_MS = 400

export const createRecencyActions: LibraryActionGroup<RecencyActions> = (set, get) => {
  let promotedSeq = 0
  let pulse: ReturnType<typeof setTimeout> | undefined

  return {
    recordItemAccess: (connectionId, category, itemKey) => {
      if (!connectionId || !readItemKey(itemKey)) return
      const [first] = getCategoryMruEntries(get().mruByConnection, connectionId, category)
      const mruByConnection = recordLibraryMruAccess(get().mruByConnection, connectionId, category, itemKey)
      scheduleMruFlush(mruByConnection)
      if (first?.itemKey === itemKey) return set({ mruByConnection })

      const seq = ++promotedSeq
      clearTimeout(pulse)
      pulse = setTimeout(() => {
        if (get().lastPromotedKey?.seq === seq) set({ lastPromotedKey: null })
      }, PROMOTED_PULSE_DURATION_MS)
      set({ mruByConnection, lastPromotedKey: { connectionId, category, itemKey, seq } })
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
