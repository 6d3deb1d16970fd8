/*
 * Supplies the pieces that item views are put together from: the icon and tone, the mouse
 * gestures, the small buttons and the tags. The gestures and buttons take their handlers from
 * `useControls`, so selection, dragging and the context menu are managed outside these parts. Its
 * `scope` is the switch for working with several items: without it there is no select box, no
 * dragging and no selecting by click. The buttons rely on the gestures to ignore clicks that come
 * from inside a button.
 */
import { ChartColumn, Check, Ellipsis, Shield, Star } from 'lucide-react'
import type { DragEvent, MouseEvent } from 'react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { placeMenu } from '@/frontend/common/explorerMenu'
import { getInsightVisualBadge, getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { FilledStar, LIBRARY_CATEGORY_ICONS } from '@/frontend/library/categoryIcons'
import { endLibraryDrag, writeLibraryDragPayload } from '@/frontend/library/groups/itemDrag'
import { useControls } from '@/frontend/library/list/controls'
import type { ItemOf, LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { getItemCategory, getItemLabel } from '@/frontend/state/items/explorerItem'
import { handleToggleItemFavorite } from '@/frontend/state/items/favoriteActions'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import type { Icon } from '@/frontend/ui/icon'
import { Tag } from '@/frontend/ui/Tag'
import type { Tone } from '@/frontend/ui/tone'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { LibraryGroup } from '@/shared/library/libraryGroup'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import { openLibraryItem } from './itemActions'

/** What a card and a compact row are drawn from. */
export interface LibraryItemViewInputs {
  item: LibraryItem
  isFavorite: boolean
  isSelected: boolean
  /** Something is selected: every checkbox shows. */
  selectionActive: boolean
  /** Only set in a list without sections, where nothing else shows the item's group. */
  assignedGroup: LibraryGroup | undefined
}

/**
 * Kinds that are missing here get the `accent` tone in `getItemSign`.
 */
const TONES: Partial<Record<LibraryItem['kind'], Tone>> = { worksheet: 'mint', table: 'sky', view: 'warm' }

/**
 * Insights take icon and tone from their visual type, with a chart column and `accent` where that
 * type has none. Local files take the icon of their connection type. The other kinds go by
 * category for the icon and by `TONES` for the tone.
 */
export const getItemSign = (item: LibraryItem): { icon: Icon; tone: Tone } => {
  if (item.kind === 'insight') {
    const { visualType } = item.insight
    return {
      icon: getInsightVisualIcon(visualType) ?? ChartColumn,
      tone: getInsightVisualBadge(visualType)?.tone ?? 'accent',
    }
  }
  if (item.kind === 'localFile') return { icon: getEngineIcon(item.fileConn.type), tone: 'accent' }
  return { icon: LIBRARY_CATEGORY_ICONS[getItemCategory(item)], tone: TONES[item.kind] ?? 'accent' }
}

/** The properties that make an element open, select, drag and show the menu of an item. */
export const useItemGestures = (item: LibraryItem) => {
  const { scope, handleSelectItemWithModifiers, getDragItemKeys, handleOpenItemContextMenu } = useControls()
  return {
    'aria-label': getItemLabel(item),
    draggable: scope !== undefined,
    onClick: (event: MouseEvent) => {
      // Clicks on the star, the select box or a command bubble up to the item. Without this
      // return, marking a favorite would also open it. `closest` covers clicks that land on an
      // icon within the button.
      if (event.target instanceof Element && event.target.closest('button')) return
      // Without a scope there is nothing to select in, so a click with a modifier key opens the
      // item like a plain one.
      if (scope && (event.metaKey || event.ctrlKey || event.shiftKey))
        handleSelectItemWithModifiers(item, event.shiftKey)
      else openLibraryItem(item)
    },
    onContextMenu: (event: MouseEvent<HTMLElement>) => handleOpenItemContextMenu(item, placeMenu(event)),
    onDragStart: (event: DragEvent) => {
      // The keys come from `getDragItemKeys`, so one drag can carry several items. The category
      // travels with them.
      if (scope) writeLibraryDragPayload(event, { category: scope.category, itemKeys: getDragItemKeys(item) })
    },
    onDragEnd: endLibraryDrag,
  }
}

/**
 * Draws nothing without a scope. While nothing is selected the box is transparent but not removed:
 * it keeps its room, so the row doesn't jump, and can still be reached by keyboard. Showing it on
 * hover depends on an ancestor with the class `group/item`.
 */
export const SelectBox = ({ item, isSelected, selectionActive }: LibraryItemViewInputs) => {
  const { scope, handleSelectItemWithModifiers } = useControls()
  return (
    scope && (
      <button
        type="button"
        aria-label={isSelected ? 'Deselect item' : 'Select item'}
        aria-pressed={isSelected}
        onClick={({ shiftKey }) => handleSelectItemWithModifiers(item, shiftKey)}
        className={cx(
          'group/box grid size-6 shrink-0 place-items-center rounded-sm transition-opacity',
          !selectionActive && 'opacity-0 focus-visible:opacity-100 group-hover/item:opacity-100',
        )}
      >
        <span
          className={cx(
            'grid size-4 place-items-center rounded-sm border text-accent-fg transition-colors group-hover/box:border-accent',
            isSelected ? 'border-accent bg-accent' : 'border-edge bg-surface',
          )}
        >
          {isSelected && <Check className="size-3 stroke-3" />}
        </span>
      </button>
    )
  )
}

/**
 * An unmarked star is faint until it is hovered or focused, so that the favorites stand out in a
 * list.
 */
export const StarButton = ({ item, isFavorite }: LibraryItemViewInputs) => (
  <IconButton
    icon={isFavorite ? FilledStar : Star}
    label={isFavorite ? 'Remove from Favorites' : 'Add to Favorites'}
    size="small"
    className={cx(!isFavorite && 'opacity-55 hover:opacity-100 focus-visible:opacity-100')}
    onClick={() => handleToggleItemFavorite(item)}
  />
)

export const MoreButton = ({ item }: { item: LibraryItem }) => {
  const { handleOpenItemContextMenu } = useControls()
  return (
    <IconButton
      icon={Ellipsis}
      label="More actions"
      aria-haspopup="menu"
      size="small"
      onClick={({ currentTarget, detail }) => {
        // The menu opens 4 pixels below the button, lined up with its left edge: a button with
        // `left` 300 and `bottom` 120 gives the point 300, 124. A click made with the keyboard has
        // a `detail` of 0, which is how the two ways of opening are told apart.
        const { left, bottom } = currentTarget.getBoundingClientRect()
        handleOpenItemContextMenu(item, { x: left, y: bottom + 4, byKeyboard: detail === 0 })
      }}
    />
  )
}

export const QueryModeTag = ({ item }: { item: ItemOf<'savedQuery'> }) =>
  isWizardSavedQuery(item.query) ? <Tag tone="warm">WIZARD</Tag> : <Tag tone="sky">SQL</Tag>

export const SafetyTag = ({
  item,
  destructiveLabel,
}: {
  item: ItemOf<'savedQuery'>
  destructiveLabel: string
}) => {
  // Without a badge nothing is drawn. Any badge other than `DESTRUCTIVE` reads "Writes Data", and
  // the caller's label is used for the destructive one alone.
  const { badge } = item.safety
  return (
    badge && (
      <Tag tone={badge === 'DESTRUCTIVE' ? 'rose' : 'amber'} icon={Shield} writing="words">
        {badge === 'DESTRUCTIVE' ? destructiveLabel : 'Writes Data'}
      </Tag>
    )
  )
}

/**
 * A primary key made of several columns still gives one tag, as `some` just asks whether there is
 * any. Foreign keys are counted, so three entries read "3 FK". The comparison with 0 matters,
 * because React would print a bare 0.
 */
export const KeyTags = ({ table }: { table: CatalogTable }) => (
  <>
    {table.columns.some(({ isPrimaryKey }) => isPrimaryKey) && <Tag tone="mint">PK</Tag>}
    {table.foreignKeys.length > 0 && <Tag tone="sky">{table.foreignKeys.length} FK</Tag>}
  </>
)

/**
 * The table name is held to 22% of the container's width, and the `title` keeps the full name
 * readable. Either tag is left out when the trigger lacks its value.
 */
export const TriggerTags = ({ item }: { item: ItemOf<'trigger'> }) => (
  <>
    {item.targetTable && (
      <span title={item.targetTable} className="flex max-w-[22cqw]">
        <Tag writing="code">ON {item.targetTable}</Tag>
      </span>
    )}
    {item.timing && <Tag tone="amber">{item.timing}</Tag>}
  </>
)
