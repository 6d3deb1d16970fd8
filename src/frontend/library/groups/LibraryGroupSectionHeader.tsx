/*
 * Draws the header row of a section: a button that folds it, with its mark, name and count,
 * followed by the tools for its kind. Smart sections can be saved as a custom group, custom ones
 * have a menu for editing, moving and deleting, and the ungrouped one shows a hint about dragging.
 * What concerns the section comes with the row, whereas the connection, the category and the way
 * to the editor come from `useControls`. Folding is recorded in the library store and not in the
 * header itself.
 */
import {
  ArrowDown,
  ArrowUp,
  ChevronRight,
  Ellipsis,
  FolderPlus,
  Pencil,
  ShieldAlert,
  Sparkles,
  Trash2,
} from 'lucide-react'
import { memo } from 'react'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useControls } from '@/frontend/library/list/controls'
import type { LibraryVirtualRow } from '@/frontend/library/pipeline/rows'
import type { LibrarySection } from '@/frontend/library/pipeline/sections'
import { getItemLabel } from '@/frontend/state/items/explorerItem'
import { Button } from '@/frontend/ui/Button'
import { Count } from '@/frontend/ui/Count'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { GroupRing, GroupTile } from './GroupMarks'
import { handleDeleteCustomGroup, handlePromoteSmartBucket, handleReorderCustomGroup } from './groupCommands'

/**
 * Narrows the union of rows to headers, so the section and its flags can be read without checking
 * the kind again.
 */
type HeaderRow = Extract<LibraryVirtualRow, { kind: 'section-header' }>

const PREVIEW_NAMES = 4

/**
 * Six items give four names and "+2 more"; with four or fewer, all are named and nothing is added.
 */
const previewOf = ({ items }: LibrarySection): string => {
  const names = items.slice(0, PREVIEW_NAMES).map(getItemLabel).join(', ')
  return items.length > PREVIEW_NAMES ? `${names} +${items.length - PREVIEW_NAMES} more` : names
}

const SectionTools = ({ row }: { row: HeaderRow }) => {
  const { scope, editGroup } = useControls()
  const { section, isCollapsed, canMoveUp, canMoveDown } = row
  // Saving a bucket needs the scope, which can be missing. A smart section without one passes the
  // other branches and ends up with no tools.
  if (section.kind === 'smart' && scope) {
    return (
      <>
        {section.items.some((item) => item.kind === 'savedQuery' && item.safety.badge) && (
          <Tag tone="amber" icon={ShieldAlert} writing="words">
            Guardrails Active
          </Tag>
        )}
        <Tag icon={Sparkles} writing="words">
          Smart
        </Tag>
        <Tooltip text="Save this smart bucket as a custom editable group">
          <Button
            size="small"
            variant="muted"
            icon={FolderPlus}
            iconWhen="compact"
            onClick={() => void handlePromoteSmartBucket(scope, section)}
          >
            Save as Custom Group
          </Button>
        </Tooltip>
      </>
    )
  }
  if (section.kind === 'custom') {
    const { group } = section
    return (
      <Menu
        align="end"
        trigger={<IconButton icon={Ellipsis} label={`Manage group ${group.name}`} size="small" />}
        entries={[
          {
            icon: Pencil,
            label: 'Edit Group…',
            // Passing the group along is what makes the editor change it instead of creating
            // another.
            onSelect: () => editGroup({ category: group.category, editingGroup: group }),
          },
          {
            icon: ArrowUp,
            label: 'Move Up',
            disabled: !canMoveUp,
            // A step relative to the present place: -1 is one up and 1 is one down. The row's
            // flags disable the entry where there is no place to move to.
            onSelect: () => void handleReorderCustomGroup(group, -1),
          },
          {
            icon: ArrowDown,
            label: 'Move Down',
            disabled: !canMoveDown,
            onSelect: () => void handleReorderCustomGroup(group, 1),
          },
          { kind: 'separator' },
          {
            icon: Trash2,
            label: 'Delete Group',
            danger: true,
            onSelect: () => void handleDeleteCustomGroup(group),
          },
        ]}
      />
    )
  }
  // For other kinds this comes to false, which React draws as nothing. The hint is also dropped
  // while the section is folded, when the items it speaks of are out of sight.
  return (
    section.kind === 'ungrouped' &&
    !isCollapsed && (
      <span className="@max-[720px]:hidden text-muted text-sm">
        Drag items to a group pill above or right-click → Move to Group
      </span>
    )
  )
}

/**
 * Memoised, so a header is drawn again when its row object or the drag flag changes. A row must
 * therefore be replaced and not changed in place, or the header would keep showing the old state.
 * The fold action is fetched from the store at the click, which spares the header a subscription.
 */
export const LibraryGroupSectionHeader = memo(
  ({ row, isUnderDrag }: { row: HeaderRow; isUnderDrag: boolean }) => {
    const { connectionId, category } = useControls()
    const { section, isCollapsed } = row
    // False or empty for other kinds and for smart sections without a subtitle, so no note is
    // drawn for them when open.
    const subtitle = section.kind === 'smart' && section.subtitle && `· ${section.subtitle}`
    // A folded section names its first items in place of the list that is hidden. While items are
    // dragged over it, the note gives way to what a drop would do.
    const note = isCollapsed ? previewOf(section) : subtitle
    return (
      <div className="flex h-10 items-center gap-1.5">
        <h2 className="min-w-0 flex-1">
          <button
            type="button"
            aria-expanded={!isCollapsed}
            onClick={() =>
              useLibraryStore.getState().toggleGroupCollapsed(connectionId, category, section.id)
            }
            className="flex h-8 w-full items-center gap-2 rounded-lg px-1 text-left transition-colors hover:bg-hover"
          >
            <ChevronRight className={cx('text-muted transition-transform', !isCollapsed && 'rotate-90')} />
            {section.kind === 'ungrouped' ? (
              <span className="grid size-6 shrink-0 place-items-center rounded-md bg-track">
                <GroupRing />
              </span>
            ) : (
              <GroupTile colorToken={section.colorToken} icon={section.icon} />
            )}
            <Truncate className="font-semibold">{section.label}</Truncate>
            <Count value={section.items.length} />
            {isUnderDrag ? (
              <Tag tone="accent">{section.kind === 'custom' ? 'Drop to move here' : 'Drop to unassign'}</Tag>
            ) : (
              note && <Truncate className="@max-[520px]:hidden flex-1 text-muted text-sm">{note}</Truncate>
            )}
          </button>
        </h2>
        <SectionTools row={row} />
      </div>
    )
  },
)
