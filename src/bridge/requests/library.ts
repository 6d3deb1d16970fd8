/*
 * Declares the requests that read and change the groups of a connection's library and the
 * assignments of items to them. `restoreGroup` takes the whole group and its assignments rather
 * than an id, so a caller that wants to undo a deletion must still have both.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type {
  LibraryAssignment,
  LibraryAssignmentUpdate,
  LibraryPruneResult,
} from '@/shared/library/libraryAssignment'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type {
  LibraryGroup,
  LibraryGroupDeleteResult,
  LibraryGroupInput,
  LibraryGroupUpdate,
  LibraryRestoreResult,
} from '@/shared/library/libraryGroup'
import type { LibraryState } from '@/shared/library/libraryState'
import type { SmartGroupPromotion, SmartGroupPromotionResult } from '@/shared/library/smartGroupPromotion'

/**
 * A list counts as one argument however long it is: `reorderGroups` with ten group ids still sends
 * 3. Both it and `pruneStale` are limited to one category of one connection, so the list has to
 * hold ids or keys of that category. `updateGroup` may answer null, unlike `createGroup`.
 */
export const library = {
  getState: request<(connectionId: string) => LibraryState>(IPC_CHANNELS.LIBRARY_GET_STATE, 1),
  createGroup: request<(input: LibraryGroupInput) => LibraryGroup>(IPC_CHANNELS.LIBRARY_CREATE_GROUP, 1),
  updateGroup: request<(input: LibraryGroupUpdate) => LibraryGroup | null>(
    IPC_CHANNELS.LIBRARY_UPDATE_GROUP,
    1,
  ),
  deleteGroup: request<(connectionId: string, groupId: string) => LibraryGroupDeleteResult>(
    IPC_CHANNELS.LIBRARY_DELETE_GROUP,
    2,
  ),
  restoreGroup: request<(group: LibraryGroup, assignments: LibraryAssignment[]) => LibraryRestoreResult>(
    IPC_CHANNELS.LIBRARY_RESTORE_GROUP,
    2,
  ),
  reorderGroups: request<
    (connectionId: string, category: LibraryCategory, orderedGroupIds: string[]) => LibraryGroup[]
  >(IPC_CHANNELS.LIBRARY_REORDER_GROUPS, 3),
  setAssignments: request<(input: LibraryAssignmentUpdate) => LibraryAssignment[]>(
    IPC_CHANNELS.LIBRARY_SET_ASSIGNMENTS,
    1,
  ),
  promoteSmartGroups: request<(input: SmartGroupPromotion) => SmartGroupPromotionResult>(
    IPC_CHANNELS.LIBRARY_PROMOTE_SMART_GROUPS,
    1,
  ),
  pruneStale: request<
    (connectionId: string, category: LibraryCategory, validItemKeys: string[]) => LibraryPruneResult
  >(IPC_CHANNELS.LIBRARY_PRUNE_STALE, 3),
}
