/*
 * Checks and stores what the group editor submits, for an existing group or a new one. The name is
 * checked against the other groups, and both save functions then write through the library store
 * and confirm by toast. A failed save rejects instead of showing a toast, so the caller has to
 * handle the error.
 */
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { GroupScope } from '@/frontend/library/pipeline/useCategory'
import { showToast } from '@/frontend/shell/toasts'
import { countOf } from '@/shared/counts'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import { getLibraryCategoryLabel } from '@/shared/library/libraryCategoryMeta'
import type { LibraryGroup } from '@/shared/library/libraryGroup'

/** Opens the group editor: on a group, or for a new one that is offered these items. */
export type GroupRequest = { category: LibraryCategory } & (
  | { editingGroup: LibraryGroup; itemKeys?: undefined }
  | { editingGroup?: undefined; itemKeys: string[] }
)

/**
 * What the user can edit; the connection, the category and the items come separately.
 */
type GroupEditorSubmission = Pick<LibraryGroup, 'name' | 'colorToken' | 'icon'>

export const UNABLE_TO_SAVE = 'Unable to save group.'

/** The field itself keeps a name from being empty or too long. */
export const validateName = (name: string, others: readonly LibraryGroup[]): string | undefined => {
  // Case is ignored, but just the stored names are trimmed here, so pass a trimmed name. Leave the
  // group being edited out of the others, or its own unchanged name would count as taken.
  const taken = others.find((group) => group.name.trim().toLowerCase() === name.toLowerCase())
  return taken && `A group named "${name}" already exists in ${getLibraryCategoryLabel(taken.category)}.`
}

export const saveGroupChanges = async (
  { connectionId, id }: LibraryGroup,
  look: GroupEditorSubmission,
): Promise<void> => {
  const updated = await useLibraryStore.getState().updateGroup({ connectionId, groupId: id, ...look })
  if (!updated) throw new Error(UNABLE_TO_SAVE)
  showToast(`Updated group "${look.name}"`, 'success')
}

export const saveNewGroup = async (
  scope: GroupScope,
  look: GroupEditorSubmission,
  itemKeys: string[],
): Promise<void> => {
  const { createGroup, clearSelection } = useLibraryStore.getState()
  const hasItems = itemKeys.length > 0
  // The item keys are left out altogether when there are none. If creation rejects, the lines
  // below don't run and the selection survives.
  const { name } = await createGroup({ ...scope, ...look, ...(hasItems && { initialItemKeys: itemKeys }) })
  clearSelection()
  showToast(
    hasItems ? `Created "${name}" with ${countOf(itemKeys.length, 'item')}` : `Created group "${name}"`,
    'success',
  )
}
