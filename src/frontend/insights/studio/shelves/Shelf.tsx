/*
 * Renders one shelf as a row of draggable pills followed by a field picker, and turns drops, picks
 * and removals into edits of the store. The pills are read from the settings on each render;
 * component state holds just the marked gap, the dragged pill and the open menu. While a field or
 * pill hovers, the shelf accepts it and marks a gap. The drop handler works the gap out again,
 * reads the payload and hands a gesture to `changeShelves`, which runs it on the store's current
 * draft instead of this render's props.
 */
import { ChevronRight, Plus } from 'lucide-react'
import { type DragEvent, Fragment, useRef, useState } from 'react'
import { isLeaving } from '@/frontend/common/dragData'
import { hasParseableDates } from '@/frontend/insights/studio/fields/dateParts'
import { FieldPicker } from '@/frontend/insights/studio/fields/FieldPicker'
import { isFieldDrag, readDroppedField } from '@/frontend/insights/studio/fields/fieldDrag'
import { getFieldLook } from '@/frontend/insights/studio/fields/fieldLooks'
import { cx } from '@/frontend/ui/cx'
import { PopoverPanel } from '@/frontend/ui/overlay/Popover'
import { Pill } from '@/frontend/ui/Pill'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { PillMenu, takesLabel } from './PillMenu'
import { dragPill, isPillDrag, readDroppedPill } from './pillDrag'
import { changeShelves } from './shelfActions'
import { findField, getItemsForShelf, type ShelfContext } from './shelfBindings'
import { dropField, formatPillCaption, movePill, removePill } from './shelfGestures'
import type { ShelfDefinition } from './shelfLayouts'

/** The gap beside the pill under the pointer; elsewhere on the shelf, its end. */
const findPosition = ({ target, clientX }: DragEvent, itemCount: number): number => {
  // An event target can be a node that is not an element and has no `closest`; that counts as free
  // room too.
  const pill = target instanceof Element && target.closest<HTMLElement>('[data-position]')
  if (!pill) return itemCount
  const { left, width } = pill.getBoundingClientRect()
  // Gaps run from 0 to the item count. Over the left half of pill 1 the result is 1, the gap
  // before it; over the right half it is 1 + 1 = 2.
  return Number(pill.dataset.position) + (clientX > left + width / 2 ? 1 : 0)
}

const INSERT_BAR = 'before:absolute before:inset-y-0 before:w-0.5 before:rounded-full before:bg-accent'

interface ShelfProps extends ShelfContext {
  shelf: ShelfDefinition
  shelves: ShelfDefinition[]
}

/** A place for fields, which lie on it as pills. */
export const Shelf = ({ shelf, shelves, settings, fields }: ShelfProps) => {
  const items = getItemsForShelf(shelf.id, settings)
  // The picker's button, which takes the focus when a pill is removed.
  const freeRoom = useRef<HTMLButtonElement>(null)
  // The gap a drop would fill, or undefined while nothing hovers. It also drives the highlight of
  // the shelf.
  const [dropPosition, setDropPosition] = useState<number>()
  const [draggingPill, setDraggingPill] = useState<number>()
  const [menu, setMenu] = useState<{ index: number; anchor: Element }>()
  const closeMenu = () => setMenu(undefined)

  const hover = (event: DragEvent) => {
    // Other drags are not cancelled, so this shelf does not offer itself as a target for them.
    if (!isFieldDrag(event) && !isPillDrag(event)) return
    // The browser fires `drop` only where the drag events before it were cancelled.
    event.preventDefault()
    // `dragPill` allows only a move, so offering a copy would make the browser refuse the pill.
    event.dataTransfer.dropEffect = isPillDrag(event) ? 'move' : 'copy'
    setDropPosition(findPosition(event, items.length))
  }
  const handleDropOnShelf = (event: DragEvent) => {
    // A drop is not followed by `dragleave`, so the highlight has to be cleared here, even if the
    // payload turns out to be unreadable.
    setDropPosition(undefined)
    const target = { shelf, position: findPosition(event, items.length) }
    const pill = readDroppedPill(event)
    const field = readDroppedField(event)
    if (pill) changeShelves((context) => movePill(pill, target, context))
    else if (field) changeShelves((context) => dropField(field, target, context))
    if (pill || field) event.preventDefault()
  }

  const drawPill = (item: ShelfItem, index: number) => {
    // A pill is known by its index in the list that `getItemsForShelf` returns, which is the same
    // list the gestures edit.
    const place = { sourceShelf: shelf.id, sourceIndex: index }
    const field = findField(fields, item.field)
    const caption = formatPillCaption(item, field, shelf.isMeasureShelf)
    const isDated = hasParseableDates(field)
    const hasMenu = shelf.isMeasureShelf || isDated || takesLabel(shelf)
    const isOpen = menu?.index === index
    // The menu is tied to an index, so if it stayed open it would pass to the pill that moves up.
    // The focus goes to the picker because the focused pill or menu is about to disappear.
    const remove = () => {
      closeMenu()
      freeRoom.current?.focus()
      changeShelves((context) => removePill(place, context))
    }
    // Only shelves with `maxItems` draw an insert bar, because a drop on the others replaces their
    // item. With three pills, gaps 0 to 2 show as a bar before a pill, and gap 3 as a bar after
    // the last one.
    return (
      <Fragment key={index}>
        <span
          data-position={index}
          className={cx(
            'relative flex min-w-0 items-center px-0.5',
            shelf.maxItems !== undefined && dropPosition === index && cx(INSERT_BAR, 'before:-left-px'),
            shelf.maxItems !== undefined &&
              dropPosition === items.length &&
              index === items.length - 1 &&
              cx(INSERT_BAR, 'before:-right-px'),
          )}
        >
          <Pill
            {...getFieldLook(field)}
            draggable
            iconsWhenRoomy
            title={
              shelf.maxItems
                ? 'Drag left/right to reorder, or drop another field before/after'
                : 'Drag to another shelf'
            }
            dimmed={draggingPill === index}
            onDragStart={(event) => {
              // The payload has to be written during `dragstart`; afterwards the browser makes the
              // drag data read-only.
              dragPill(event, place, item)
              setDraggingPill(index)
              closeMenu()
              // A pill that moves to another shelf is removed before its `dragend` event.
              window.addEventListener('drop', () => setDraggingPill(undefined), { once: true, capture: true })
            }}
            onDragEnd={() => setDraggingPill(undefined)}
            {...(hasMenu && {
              menu: true,
              expanded: isOpen,
              // A click on the pill whose menu is open closes it; on another pill it moves the
              // menu there, so one menu is open at most.
              onClick: ({ currentTarget }) => setMenu(isOpen ? undefined : { index, anchor: currentTarget }),
            })}
            removeHint="Remove from shelf"
            onRemove={remove}
          >
            <TruncateMiddle>{caption}</TruncateMiddle>
          </Pill>
          {shelf.hierarchical && index < items.length - 1 && (
            <ChevronRight className="-mr-0.5 ml-0.5 size-3 text-muted" />
          )}
        </span>
        {isOpen && (
          <PopoverPanel label={caption} anchor={menu.anchor} className="w-66 p-3" onClose={closeMenu}>
            <PillMenu
              {...{ item, index, isDated, shelf, shelves }}
              itemCount={items.length}
              onRemove={remove}
              onClose={closeMenu}
            />
          </PopoverPanel>
        )}
      </Fragment>
    )
  }

  // The drag handlers sit on the whole row, so a drop on the label counts as one at the end.
  // `dragleave` also bubbles up from children, hence the `isLeaving` test before the mark is
  // cleared. A pick from the menu passes no position, which puts the field after the last pill.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset takes no part in the grid around it
    <div
      role="group"
      aria-label={shelf.label}
      onDragEnter={hover}
      onDragOver={hover}
      onDragLeave={(event) => isLeaving(event) && setDropPosition(undefined)}
      onDrop={handleDropOnShelf}
      className={cx('grid grid-cols-subgrid items-start', shelf.isHalf ? 'col-span-2' : 'col-span-4')}
    >
      <span className="font-medium text-muted text-xs leading-7.5">{shelf.label}</span>
      <div
        className={cx(
          'group/shelf col-[2/-1] flex min-h-7.5 min-w-0 gap-y-0.5 rounded-lg border py-0.5 transition-colors',
          shelf.maxItems !== undefined && items.length > 1 && 'flex-wrap',
          dropPosition === undefined ? 'border-line bg-subtle' : 'border-warm bg-warm-soft',
        )}
      >
        {items.map(drawPill)}
        <FieldPicker
          title={`Choose Field for ${shelf.label}`}
          fields={fields}
          onPick={(field) => changeShelves((context) => dropField(field, { shelf }, context))}
          trigger={
            <button
              ref={freeRoom}
              type="button"
              disabled={fields.length === 0}
              aria-label={`${items.length === 0 ? `${shelf.placeholder}: ` : ''}Choose field for ${shelf.label}`}
              className="-ml-0.5 mr-0.5 flex h-6 w-0 flex-1 items-center overflow-hidden rounded-md text-muted text-sm -outline-offset-2 transition-colors focus-visible:min-w-6 enabled:hover:text-strong"
            >
              {items.length === 0 ? (
                <span className="truncate px-2">{shelf.placeholder}</span>
              ) : (
                <Plus className="ml-1.25 opacity-0 transition-opacity group-focus-within/shelf:opacity-100 group-hover/shelf:opacity-100" />
              )}
            </button>
          }
        />
      </div>
    </div>
  )
}
