import { FolderInput, FolderPlus, Trash2, X } from 'lucide-react'
import { useState } from 'react'
import { FilledStar } from '@/frontend/library/categoryIcons'
import { dotOf } from '@/frontend/library/groupMenu'
import { GroupRing } from '@/frontend/library/groups/GroupMarks'
import { handleAssignItemsToGroup } from '@/frontend/library/groups/groupCommands'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import type { LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import type { GroupScope } from '@/frontend/library/pipeline/useCategory'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { surface } from '@/frontend/ui/overlay/surface'
import { liftCorner } from '@/frontend/ui/overlay/Toasts'
import { ToolbarDivider } from '@/frontend/ui/Toolbar'
import { countOf } from '@/shared/counts'
import { isArtifactCategory } from '@/shared/library/libraryCategoryMeta'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { handleBulkDelete, handleBulkStar } from './selection'

interface BulkAssignFloatingBarProps {
  scope: GroupScope
  selected: readonly LibraryItem[]
  groups: readonly LibraryGroup[]
  onNewGroup: () => void
}

/** Mounted while something is selected. */
export const BulkAssignFloatingBar = ({
  scope,
  selected,
  groups,
  onNewGroup,
}: BulkAssignFloatingBarProps) => {
  const [confirmDelete, setConfirmDelete] = useState(false)
  const itemKeys = selected.map(({ itemKey }) => itemKey)
  const assignTo = (group?: LibraryGroup) => () => void handleAssignItemsToGroup(scope, itemKeys, group)
  return (
    <section
      ref={liftCorner}
      aria-label="Bulk selection actions"
      className={cx(
        surface,
        'absolute inset-x-0 bottom-4 mx-auto flex w-fit items-center gap-1 rounded-xl p-1.5',
        // Centred in a narrow view, it would reach under the quickstart.
        '@max-4xl:ml-4 max-w-[calc(100%-2rem)] flex-wrap',
        'transition-[opacity,translate] duration-160 starting:translate-y-2 starting:opacity-0',
      )}
    >
      <output className="mr-1 rounded-md bg-accent px-2.5 py-1 font-medium text-accent-fg tabular-nums">
        {selected.length} selected
      </output>
      <Menu
        side="top"
        trigger={
          <Button variant="quiet" icon={FolderInput} menu onClick={() => setConfirmDelete(false)}>
            Move to Group
          </Button>
        }
        entries={[
          { kind: 'heading', label: `Assign ${countOf(selected.length, 'item')}` },
          ...groups.map((group) => ({ icon: dotOf(group), label: group.name, onSelect: assignTo(group) })),
          groups.length > 0 && { kind: 'separator' },
          { icon: GroupRing, label: 'Ungrouped (Remove from Group)', onSelect: assignTo() },
          { icon: FolderPlus, label: 'New Group…', onSelect: onNewGroup },
        ]}
      />
      <Button
        variant="quiet"
        icon={FilledStar}
        iconWhen="tiny"
        onClick={() => handleBulkStar(scope.connectionId, selected)}
      >
        Star
      </Button>
      {confirmDelete && (
        <Button
          variant="danger"
          icon={Trash2}
          onClick={({ detail }) => {
            // It appears under the pointer: the second press of a double click confirms nothing.
            if (detail < 2) void handleBulkDelete(selected)
          }}
        >
          Confirm Delete ({selected.length})
        </Button>
      )}
      {/* One button for both, so that the focus stays and a second Enter deletes nothing. */}
      {isArtifactCategory(scope.category) && (
        <Button
          variant={confirmDelete ? 'quiet' : 'quietDanger'}
          icon={confirmDelete ? undefined : Trash2}
          onClick={() => setConfirmDelete(!confirmDelete)}
        >
          {confirmDelete ? 'Cancel' : 'Delete'}
        </Button>
      )}
      <ToolbarDivider />
      <Button
        variant="muted"
        icon={X}
        iconWhen="tiny"
        onClick={() => useLibraryStore.getState().clearSelection()}
      >
        Clear (Esc)
      </Button>
    </section>
  )
}
