/*
 * Renders one explorer item as a ListRow with its icon, hint, badge, group mark and, for
 * worksheets, buttons. The item's kind decides most of this, including which gestures work:
 * worksheets open on a click, the other kinds on a double-click, and three kinds can be dragged.
 * useItemState supplies the row's current state by item and key, while clicks and right-clicks
 * write that key to the explorer store as the selection. The hint texts restate these gestures by
 * hand, so a change to a handler needs a matching change in usesOf.
 */
import { Copy, Pencil, Trash2 } from 'lucide-react'
import type { DragEvent } from 'react'
import { dragSavedQuery, dragTable } from '@/frontend/common/dragData'
import { startRename, useExplorerStore } from '@/frontend/explorer/explorerStore'
import { itemMenu } from '@/frontend/explorer/menus/itemMenu'
import { openExplorerMenu } from '@/frontend/explorer/openExplorerMenu'
import { VisualBadge } from '@/frontend/insights/VisualBadge'
import { getLibraryColorSwatch } from '@/frontend/library/groupColors'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { currentSource } from '@/frontend/state/items/currentSource'
import {
  type ExplorerItem,
  getItemCategory,
  getItemId,
  getItemLabel,
} from '@/frontend/state/items/explorerItem'
import { getItemIcon } from '@/frontend/state/items/itemIcon'
import { mayDelete } from '@/frontend/state/items/mayDelete'
import { openItem } from '@/frontend/state/items/openItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { ListRow } from '@/frontend/ui/ListRow'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf, formatRowCount } from '@/shared/counts'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import type { ItemRow } from './explorerRow'
import { formatRelativeAccessHint } from './recencyHint'
import { useItemState } from './useItemState'

const WorksheetRowActions = ({ worksheet }: { worksheet: WorksheetSummary }) => {
  const { id, name, isDraft } = worksheet
  // Read through getState, so that the row doesn't subscribe to the workbench store for actions
  // alone.
  const { duplicateSavedWorksheet, deleteSavedWorksheet } = useWorkbenchStore.getState()
  const handleDelete = async () => {
    // Nothing is deleted until mayDelete has resolved, and a falsy answer leaves the worksheet as
    // it is.
    if (await mayDelete({ kind: 'worksheet', worksheet })) await deleteSavedWorksheet(id, isDraft)
  }
  return (
    <>
      <IconButton
        icon={Pencil}
        label={`Rename ${name}`}
        size="small"
        onClick={() => startRename('worksheet', worksheet)}
      />
      <IconButton
        icon={Copy}
        label={`Duplicate ${name}`}
        size="small"
        data-once
        onClick={() => void duplicateSavedWorksheet(id)}
      />
      <IconButton
        icon={Trash2}
        label={`Delete ${name}`}
        size="small"
        variant="danger"
        onClick={() => void handleDelete()}
      />
    </>
  )
}

/**
 * Keyed by the kinds that reach the default branch of ItemBadge. A new kind needs either a case of
 * its own there or an entry here.
 */
const typeLabels = { table: 'Table', view: 'View', procedure: 'Proc', function: 'Fn', trigger: 'Trig' }

const Quiet = ({ children }: { children: string }) => (
  <span className="font-medium text-2xs uppercase tracking-[0.04em]">{children}</span>
)

/** A word or a figure at the end of an item's row. */
const ItemBadge = ({ item, showType }: { item: ExplorerItem; showType: boolean }) => {
  switch (item.kind) {
    case 'insight':
      return <VisualBadge visualType={item.insight.visualType} />
    case 'worksheet': {
      const { isDraft, sheetCount } = item.worksheet
      // The tag takes the place of the sheet count, so a draft doesn't show how many sheets it
      // has.
      if (isDraft) return <Tag tone="amber">Draft</Tag>
      return countOf(sheetCount, 'sheet')
    }
    case 'savedQuery':
      return <Quiet>{isWizardSavedQuery(item.query) ? 'Wizard' : 'SQL'}</Quiet>
    case 'localFile':
      return <Quiet>{item.fileConn.type}</Quiet>
    default:
      // The type wins over the row estimate: with showType on, a table reads "Table" and its
      // estimate isn't shown. Without it, an estimate of 0 still counts as known, since only
      // undefined is ruled out, and the other kinds get no badge.
      if (showType) return <Quiet>{typeLabels[item.kind]}</Quiet>
      return item.kind === 'table' && item.table.rowCountEstimate !== undefined
        ? formatRowCount(item.table.rowCountEstimate)
        : null
  }
}

const actions = 'Right-click for actions'

/** What the mouse can do with a row. */
const usesOf = (item: ExplorerItem): (string | false | undefined)[] => {
  switch (item.kind) {
    case 'worksheet':
      return [item.worksheet.name, item.worksheet.sourceLabel, 'Click to open', actions]
    case 'savedQuery':
      // The hint for wizard queries names another editor and leaves out the drag onto Vuzuveru,
      // though canDrag looks at the kind alone and lets both sorts be dragged.
      return isWizardSavedQuery(item.query)
        ? ['Double-click to open in Brackwell', 'Right-click for SQL Editor or actions']
        : ['Double-click to open in SQL Editor', 'Drag onto Vuzuveru', actions]
    case 'table':
    case 'view':
      return ['Double-click or press Enter to open', 'Drag icon onto Brackwell', actions]
    case 'procedure':
    case 'function':
    case 'trigger':
      return ['Double-click to inspect', actions]
    default:
      return ['Double-click to open', actions]
  }
}

/**
 * Empty parts are dropped before joining, so a missing recency or source label leaves no stray
 * dot. A trigger with an empty recency gives "Double-click to inspect · Right-click for actions".
 */
const getItemHint = (item: ExplorerItem, recency: string): string =>
  [recency, ...usesOf(item)].filter(Boolean).join(' · ')

interface GroupMarkProps {
  group: LibraryGroup
  /** The filter found the item by its group. */
  isNamed: boolean
}

/** The user's own group that an item lies in. */
const GroupMark = ({ group: { name, colorToken }, isNamed }: GroupMarkProps) => (
  <span title={`In the group "${name}"`} className="flex items-center gap-1">
    <span
      className="size-1.75 shrink-0 rounded-full"
      style={{ background: getLibraryColorSwatch(colorToken).color }}
    />
    {isNamed && <Truncate className="max-w-20">{name}</Truncate>}
  </span>
)

/** Only canvases take them. */
const canDrag = ({ kind }: ExplorerItem) => kind === 'table' || kind === 'view' || kind === 'savedQuery'

/**
 * The start of a drag counts as an access in the library, whether or not the item is dropped
 * anywhere. Items without a category aren't recorded. The kinds handled below must match canDrag:
 * one allowed there but missing here would drag without any data set by this code.
 */
const startDrag = (event: DragEvent, item: ExplorerItem) => {
  const category = getItemCategory(item)
  const { connectionId } = currentSource()
  if (category) useLibraryStore.getState().recordItemAccess(connectionId, category, getItemId(item))
  if (item.kind === 'table') dragTable(event, item.table)
  if (item.kind === 'view') dragTable(event, item.view)
  if (item.kind === 'savedQuery') dragSavedQuery(event, item.query)
}

export const ExplorerItemRow = ({ row }: { row: ItemRow & { key: string } }) => {
  // The key travels inside the row because React doesn't hand a component its own key prop. It is
  // what useItemState and the selection go by.
  const { key, item, inFavorites, isTopSlot, showTypeBadge, query } = row
  // isShown outranks isSelected in the styling, so the hover background is left off a row already
  // marked as shown. The promoted style needs three things at once: isPromoted, a top slot, and a
  // row outside favorites.
  const { isShown, isLoading, isSelected, isPromoted, group, lastAccess } = useItemState(item, key)
  const label = getItemLabel(item)
  // An item can be listed for its group's name alone. With the query "sales" and the label
  // "Orders" this is false, and GroupMark then spells the group out to explain the match. An empty
  // query is part of every label, so an unfiltered list shows just the colored dot.
  const isFoundByName = label.toLowerCase().includes(query.toLowerCase())
  const select = () => useExplorerStore.setState({ selectedItemKey: key })
  return (
    <ListRow
      icon={isLoading ? Spinner : getItemIcon(item)}
      dragHint={item.kind === 'table' || item.kind === 'view' ? 'Drag onto Brackwell or Vuzuveru' : undefined}
      selected={isShown}
      title={getItemHint(item, formatRelativeAccessHint(lastAccess))}
      found={query}
      trailing={group && <GroupMark group={group} isNamed={!isFoundByName} />}
      badge={<ItemBadge item={item} showType={showTypeBadge} />}
      actions={item.kind === 'worksheet' && <WorksheetRowActions worksheet={item.worksheet} />}
      draggable={canDrag(item)}
      className={cx(
        isShown && 'explorer-shown',
        isSelected && !isShown && 'bg-hover',
        isPromoted && isTopSlot && !inFavorites && 'explorer-promoted',
      )}
      onClick={() => {
        select()
        // Only worksheets open on a click. The double-click handler passes them over, since the
        // click has already opened them.
        if (item.kind === 'worksheet') openItem(item)
      }}
      onDoubleClick={() => item.kind !== 'worksheet' && openItem(item)}
      onContextMenu={(event) => {
        // Selecting first makes the highlighted row the one that the menu acts on.
        select()
        openExplorerMenu(event, label, itemMenu(item))
      }}
      onDragStart={(event) => startDrag(event, item)}
    >
      {label}
    </ListRow>
  )
}
