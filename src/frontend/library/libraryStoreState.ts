import type { StoreApi } from 'zustand'
import type { ExplorerFavoritesMap, FavoriteRef } from '@/shared/library/favoriteRef'
import type { LibraryAssignment, LibraryAssignmentUpdate } from '@/shared/library/libraryAssignment'
import type { LibraryCategory, LibraryViewCategory } from '@/shared/library/libraryCategory'
import type {
  LibraryGroup,
  LibraryGroupDeleteResult,
  LibraryGroupInput,
  LibraryGroupUpdate,
} from '@/shared/library/libraryGroup'
import type { SmartGroupPromotion, SmartGroupPromotionResult } from '@/shared/library/smartGroupPromotion'
import type { CategoryLibraryPrefs } from './categoryPrefs'
import type { LibraryPrefsMap } from './prefsMap'
import type { LibraryMruMap } from './recencyMap'

/** Asks the Library tab to open its new-group dialog. */
interface NewGroupRequest {
  connectionId: string
  category: LibraryCategory
  initialItemKeys?: string[]
  seq: number
}

export interface PromotedItemKey {
  connectionId: string
  category: LibraryCategory
  itemKey: string
  seq: number
}

/** What the last deleted group needs to come back. */
interface UndoDeleteToast {
  connectionId: string
  group: LibraryGroup
  formerAssignments: LibraryAssignment[]
}

export interface LibraryStoreState {
  activeCategory: LibraryViewCategory
  /** The Library tab takes it over into its search box once. */
  initialSearchQuery: string
  pendingNewGroupRequest: NewGroupRequest | null
  /** By connection id, as are the next four. A connection that was never loaded has no entry. */
  groupsByConnection: Record<string, LibraryGroup[]>
  assignmentsByConnection: Record<string, LibraryAssignment[]>
  mruByConnection: LibraryMruMap
  prefsByConnection: LibraryPrefsMap
  favoritesMap: ExplorerFavoritesMap
  /** In the order of selection. */
  selectedItemKeys: string[]
  /** The item that has just moved to the top of its recency list, for a moment. */
  lastPromotedKey: PromotedItemKey | null
  undoDeleteToast: UndoDeleteToast | null
}

/** Without a connection, the actions that take one do nothing. */
type ConnectionId = string | null

export interface RecencyActions {
  recordItemAccess: (connectionId: ConnectionId, category: LibraryCategory, itemKey: string) => void
  removeMruItem: (connectionId: ConnectionId, category: LibraryCategory, itemKey: string) => void
}

export interface CategoryActions {
  setActiveCategory: (
    category: LibraryViewCategory,
    options?: { initialSearch?: string; clearSelection?: boolean },
  ) => void
  consumeInitialSearchQuery: () => string
  requestOpenNewGroupModal: (connectionId: string, category: LibraryCategory, itemKeys?: string[]) => void
  clearPendingNewGroupRequest: () => void
  setCategoryPrefs: (
    connectionId: ConnectionId,
    category: LibraryViewCategory,
    patch: Partial<CategoryLibraryPrefs>,
  ) => void
  toggleGroupCollapsed: (connectionId: ConnectionId, category: LibraryViewCategory, sectionId: string) => void
  toggleItemSelected: (itemKey: string) => void
  setSelectedItemKeys: (itemKeys: string[]) => void
  clearSelection: () => void
}

/** A request that fails rejects, and the state stays as it was. Only loading fails without a word. */
export interface GroupActions {
  loadConnectionLibrary: (connectionId: ConnectionId) => Promise<void>
  /** For a connection that was deleted. Its favourites stay. */
  clearConnectionLibrary: (connectionId: ConnectionId) => void
  createGroup: (input: LibraryGroupInput) => Promise<LibraryGroup>
  updateGroup: (input: LibraryGroupUpdate) => Promise<LibraryGroup | null>
  deleteGroup: (connectionId: string, groupId: string) => Promise<LibraryGroupDeleteResult>
  restoreGroup: (group: LibraryGroup, assignments: LibraryAssignment[]) => Promise<boolean>
  dismissUndoDeleteToast: () => void
  reorderGroups: (
    connectionId: string,
    category: LibraryCategory,
    orderedGroupIds: string[],
  ) => Promise<LibraryGroup[]>
  assignItems: (input: LibraryAssignmentUpdate) => Promise<LibraryAssignment[]>
  promoteSmartGroups: (input: SmartGroupPromotion) => Promise<SmartGroupPromotionResult>
}

export interface FavoriteActions {
  /** True: the item is a favourite now. */
  toggleFavorite: (connectionId: ConnectionId, ref: FavoriteRef) => boolean
  /** In one write. Returns how many of them are new. */
  addFavorites: (connectionId: string, refs: readonly FavoriteRef[]) => number
  removeFavorite: (connectionId: ConnectionId, ref: FavoriteRef) => void
  clearConnectionFavorites: (connectionId: ConnectionId) => void
}

export type LibraryStore = LibraryStoreState &
  RecencyActions &
  CategoryActions &
  GroupActions &
  FavoriteActions

type Store = StoreApi<LibraryStore>

/** Actions that belong together, in a file of their own. Each reads the state when it runs. */
export type LibraryActionGroup<Actions> = (set: Store['setState'], get: Store['getState']) => Actions
