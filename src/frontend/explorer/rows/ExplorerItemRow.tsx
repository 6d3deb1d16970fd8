import type { DragEvent } from 'react'
import { dragSavedQuery, dragTable } from '@/frontend/common/dragData'
import { useExplorerStore } from '@/frontend/explorer/explorerStore'
import { itemMenu } from '@/frontend/explorer/menus/itemMenu'
import { openExplorerMenu } from '@/frontend/explorer/openExplorerMenu'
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
import { openItem } from '@/frontend/state/items/openItem'
import { cx } from '@/frontend/ui/cx'
import { ListRow } from '@/frontend/ui/ListRow'
import { Spinner } from '@/frontend/ui/Spinner'
import { Truncate } from '@/frontend/ui/Truncate'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import type { ItemRow } from './explorerRow'
import { ItemBadge } from './ItemBadge'
import { getItemHint } from './itemHint'
import { formatRelativeAccessHint } from './recencyHint'
import { useItemState } from './useItemState'
import { WorksheetRowActions } from './WorksheetRowActions'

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

const startDrag = (event: DragEvent, item: ExplorerItem) => {
  const category = getItemCategory(item)
  const { connectionId } = currentSource()
  if (category) useLibraryStore.getState().recordItemAccess(connectionId, category, getItemId(item))
  if (item.kind === 'table') dragTable(event, item.table)
  if (item.kind === 'view') dragTable(event, item.view)
  if (item.kind === 'savedQuery') dragSavedQuery(event, item.query)
}

export const ExplorerItemRow = ({ row }: { row: ItemRow & { key: string } }) => {
  const { key, item, inFavorites, isTopSlot, showTypeBadge, query } = row
  const { isShown, isLoading, isSelected, isPromoted, group, lastAccess } = useItemState(item, key)
  const label = getItemLabel(item)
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
        if (item.kind === 'worksheet') openItem(item)
      }}
      onDoubleClick={() => item.kind !== 'worksheet' && openItem(item)}
      onContextMenu={(event) => {
        select()
        openExplorerMenu(event, label, itemMenu(item))
      }}
      onDragStart={(event) => startDrag(event, item)}
    >
      {label}
    </ListRow>
  )
}
