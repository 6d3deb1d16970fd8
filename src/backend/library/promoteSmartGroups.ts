/*
 * Works through the buckets in order and gathers new groups and assignments aside. An item that
 * has an assignment stays where it is and is counted, while a free one goes to the group of its
 * bucket's name, found in the scope or made on the spot. Both collections are then merged into a
 * new library, which is returned with a summary for the connection.
 */
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import { isLibraryCategory } from '@/shared/library/libraryCategory'
import { LIBRARY_GROUP_MAX_NAME_LENGTH, type LibraryGroup } from '@/shared/library/libraryGroup'
import type { SmartGroupPromotion, SmartGroupPromotionResult } from '@/shared/library/smartGroupPromotion'
import { sortGroups } from '@/shared/library/sortGroups'
import { trimmed } from '@/shared/storedValues'
import { collapseWhiteSpace, findGroupNamed } from './groupName'
import type { LibraryChange, LibraryStoreFile } from './libraryFile'
import { distinctItems, identityOf, isIn, placeItems } from './libraryScope'
import { newGroup } from './newGroup'

/**
 * Makes computed groups the user's own, of the items that are in no group yet. One without items is made as well:
 * that is how starter groups begin.
 */
export const promoteSmartGroups = (
  library: LibraryStoreFile,
  { connectionId, category, buckets }: SmartGroupPromotion,
  now: string,
): LibraryChange<SmartGroupPromotionResult> => {
  const scope = { connectionId: trimmed(connectionId), category }
  if (!scope.connectionId || !isLibraryCategory(category))
    throw new Error('Valid connectionId and category are required to promote smart groups.')

  const existing = library.groups.filter(isIn(scope))
  const createdGroups: LibraryGroup[] = []
  const placed = new Map<string, LibraryAssignment>()
  // Holds what was assigned before the loop and isn't extended in it. An item listed in two
  // buckets is free in both, and the later bucket's entry in `placed` wins.
  const grouped = new Set(library.assignments.map(identityOf))
  const kept = new Set<string>()

  for (const bucket of buckets ?? []) {
    const name = collapseWhiteSpace(bucket.name).slice(0, LIBRARY_GROUP_MAX_NAME_LENGTH)
    if (!name) continue
    const items = distinctItems(scope, bucket.itemKeys)
    const free = items.filter((item) => !grouped.has(identityOf(item)))
    for (const item of items) if (!free.includes(item)) kept.add(identityOf(item))
    // With three items that are all grouped the bucket is passed over. With one of them free it
    // goes on for that one, and with no items at all it goes on too.
    if (items.length > 0 && free.length === 0) continue
    // Includes the groups made so far, so that two buckets of one name share a group. It also
    // moves the colour on: after two groups the next takes palette index 2, the one after it 3.
    const scopeGroups = [...existing, ...createdGroups]
    let group = findGroupNamed(scopeGroups, name)
    if (!group) {
      group = newGroup(scope, scopeGroups, { ...bucket, name }, now)
      createdGroups.push(group)
    }
    for (const item of free) placed.set(identityOf(item), { ...item, groupId: group.id, assignedAt: now })
  }

  const promoted =
    createdGroups.length || placed.size
      ? {
          ...library,
          groups: [...library.groups, ...createdGroups],
          assignments: placeItems(library.assignments, [...placed.values()]),
        }
      : library
  // The summary spans all categories of the connection, not just the promoted one.
  const isOfConnection = (record: { connectionId: string }) => record.connectionId === scope.connectionId
  return [
    promoted,
    {
      createdGroups,
      keptItemCount: kept.size,
      groups: sortGroups(promoted.groups.filter(isOfConnection)),
      assignments: promoted.assignments.filter(isOfConnection),
    },
  ]
}
