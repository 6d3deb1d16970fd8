/*
 * Carries out the group actions of the library: assigning items, promoting smart buckets, and
 * reordering, deleting and restoring groups. The handlers change data through the library store or
 * moveToGroup and report by toast; all but the assignment run inside attempt, which is given the
 * text for a failure. Promoting one bucket, all buckets or the starter departments takes the same
 * path, promote, with different buckets and a different success text.
 */
import { getCategoryGroups } from '@/frontend/library/categoryGroups'
import { moveToGroup } from '@/frontend/library/groupMenu'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import type { GroupScope } from '@/frontend/library/pipeline/useCategory'
import { attempt, showToast } from '@/frontend/shell/toasts'
import { countOf, plural } from '@/shared/counts'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import type { SmartBucket } from '@/shared/library/smart/smartBucket'
import type { PromotionBucket } from '@/shared/library/smartGroupPromotion'

/**
 * Called anew at each use, so a handler works on the store's current state and not on what it was
 * before an await.
 */
const library = useLibraryStore.getState

const describeMove = (count: number, group?: LibraryGroup): string =>
  group
    ? `Moved ${countOf(count, 'item')} to "${group.name}"`
    : `Removed ${countOf(count, 'item')} from group`

/** Without a group, the items leave theirs. If the move fails, they stay selected for another try. */
export const handleAssignItemsToGroup = async (
  scope: GroupScope,
  itemKeys: string[],
  group?: LibraryGroup,
  message = describeMove(itemKeys.length, group),
): Promise<void> => {
  if (await moveToGroup({ ...scope, itemKeys, groupId: group?.id }, message)) library().clearSelection()
}

/**
 * The describe callback gets the number of groups the store reports as created, which is not
 * assumed to equal the number of buckets sent.
 */
const promote = (scope: GroupScope, buckets: PromotionBucket[], describe: (created: number) => string) =>
  attempt('Failed to create groups', async () => {
    const { createdGroups, keptItemCount: kept } = await library().promoteSmartGroups({ ...scope, buckets })
    const saved = describe(createdGroups.length)
    const stay = `${countOf(kept, 'item')} ${plural(kept, 'stays', 'stay')} in the groups you made`
    // A key listed in two buckets counts once: buckets [a, b] and [b, c] hold 3 distinct items, so
    // if 3 were kept, nothing moved and a neutral toast says so. Without the Set the total would
    // be 4 and the case would be missed. Buckets without items keep 0 and therefore get the
    // success toast.
    const isNothingNew = kept > 0 && kept === new Set(buckets.flatMap(({ itemKeys }) => itemKeys)).size
    if (isNothingNew) showToast(stay)
    else showToast(kept > 0 ? `${saved}\n${stay}` : saved, 'success')
  })

const toPromotion = ({ label, colorToken, icon, items }: SmartBucket<LibraryItem>): PromotionBucket => ({
  name: label,
  colorToken,
  icon,
  itemKeys: items.map(({ itemKey }) => itemKey),
})

export const handlePromoteSmartBucket = (scope: GroupScope, bucket: SmartBucket<LibraryItem>) =>
  promote(scope, [toPromotion(bucket)], () => `Saved "${bucket.label}" as a custom group`)

export const handlePromoteAllSmartBuckets = (
  scope: GroupScope,
  buckets: readonly SmartBucket<LibraryItem>[],
) =>
  promote(
    scope,
    buckets.map(toPromotion),
    (created) => `Saved ${created} smart ${plural(created, 'group')} as custom groups`,
  )

/**
 * The groups start without items, so promoting them moves nothing out of other groups.
 */
const STARTER_INSIGHT_DEPARTMENT_GROUPS: PromotionBucket[] = [
  { name: 'Executive', colorToken: 'series1', icon: 'briefcase', itemKeys: [] },
  { name: 'Sales & Revenue', colorToken: 'series2', icon: 'trending-up', itemKeys: [] },
  { name: 'Operations', colorToken: 'series3', icon: 'cog', itemKeys: [] },
  { name: 'Marketing', colorToken: 'series6', icon: 'megaphone', itemKeys: [] },
]

export const handleCreateStarterDepartmentGroups = (scope: GroupScope) =>
  promote(
    scope,
    STARTER_INSIGHT_DEPARTMENT_GROUPS,
    () => 'Created starter department groups (Executive, Sales, Operations, Marketing)',
  )

/** Moves the group by one place, counting groups that a search hides. */
export const handleReorderCustomGroup = ({ id, connectionId, category }: LibraryGroup, step: -1 | 1) =>
  attempt('Failed to move group', async () => {
    const ids = getCategoryGroups(library().groupsByConnection, connectionId, category).map(
      (group) => group.id,
    )
    const from = ids.indexOf(id)
    // Stops when the group is no longer in the category, or when the step would lead past either
    // end, where the index is -1 or the length of the list.
    if (from < 0 || ids[from + step] === undefined) return
    // The target index is the same after the removal: in [a, b, c], moving b by 1 leaves [a, c]
    // and inserts at 2, giving [a, c, b]; moving it by -1 inserts at 0, giving [b, a, c].
    await library().reorderGroups(
      connectionId,
      category,
      ids.toSpliced(from, 1).toSpliced(from + step, 0, id),
    )
  })

export const handleDeleteCustomGroup = ({ id, connectionId, name }: LibraryGroup) => {
  const refusal = `Unable to delete group "${name}"`
  return attempt(refusal, async () => {
    const { ok } = await library().deleteGroup(connectionId, id)
    // The store can refuse without throwing, so this case needs its own toast; the same text
    // serves both. Success shows nothing here.
    if (!ok) showToast(refusal, 'error')
  })
}

export const restoreCustomGroup = (group: LibraryGroup, assignments: LibraryAssignment[]) => {
  const refusal = `Unable to restore group "${group.name}"`
  return attempt(refusal, async () => {
    if (await library().restoreGroup(group, assignments))
      showToast(`Restored group "${group.name}"`, 'success')
    else showToast(refusal, 'error')
  })
}
