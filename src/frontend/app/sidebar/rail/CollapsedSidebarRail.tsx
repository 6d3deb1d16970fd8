/*
 * Shows the collapsed sidebar as icon buttons: database categories while a workspace is open,
 * shortcuts otherwise, with the footer items below in both cases. One context object, gathered
 * from the stores, feeds the item lists and the flyouts. Hovering a button records its id and
 * element; from these a single bubble is drawn beside it, holding either a flyout or a plain
 * tooltip. The hover helper is shared by buttons and bubble, so the pointer can move from one to
 * the other.
 */
import { type ComponentProps, useEffect, useMemo, useRef, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useItemLists, useResolvedFavorites } from '@/frontend/state/items/useItemLists'
import { isWorkspaceOpen } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { getVisibleSidebarSections } from '@/shared/roles/roleVisibility'
import { RailBubble } from './RailBubble'
import { RailFlyout } from './RailFlyout'
import { createRailHover } from './railHover'
import {
  FOOTER_ITEMS,
  listCategoryItems,
  listShortcutItems,
  type RailContext,
  type RailItem,
  type RailJumps,
} from './railItems'

/**
 * Applies to items that aren't active; the active one takes the accent colour whatever its tint.
 */
const tints = { warm: 'text-warm', accent: 'text-accent', none: 'text-secondary' }

/**
 * The remaining props, such as the pointer and click handlers, go straight to the button element.
 */
const RailButton = ({
  item,
  isHovered,
  ...rest
}: { item: RailItem; isHovered: boolean } & ComponentProps<'button'>) => {
  // A count of zero is treated like none: no badge and no number in the name. The badge stops at
  // two digits, so 99 shows as "99" and 100 as "99+", while the accessible name keeps the exact
  // number unless the item brings its own ariaLabel.
  const { label, ariaLabel, richCategory, count, active, tint = 'none' } = item
  return (
    <button
      type="button"
      aria-label={ariaLabel ?? (count ? `${label} (${count})` : label)}
      aria-current={active}
      aria-haspopup={richCategory && 'menu'}
      aria-expanded={richCategory && isHovered}
      className={cx(
        'relative grid size-10 shrink-0 place-items-center rounded-xl -outline-offset-2 transition-colors',
        active
          ? 'bg-pick text-accent accent-bar'
          : cx(tints[tint], isHovered ? 'bg-hover' : 'hover:bg-hover'),
      )}
      {...rest}
    >
      <item.icon className="size-4.5" />
      {count ? (
        <span
          aria-hidden="true"
          className="absolute top-0 -right-0.5 h-3.5 min-w-3.5 rounded-full bg-surface px-1 font-semibold text-2xs text-secondary tabular-nums leading-3.5 ring-1 ring-hairline"
        >
          {count > 99 ? '99+' : count}
        </span>
      ) : null}
    </button>
  )
}

/**
 * With a label "Tables", a count of 12 and a hint "Browse", this reads "Tables (12) · Browse"; a
 * missing part takes its punctuation with it.
 */
const RailTooltip = ({ label, count, tooltipHint }: RailItem) => (
  <p className="whitespace-nowrap px-3 text-secondary text-sm leading-7.5">
    <strong className="font-semibold text-strong">{label}</strong>
    {count ? ` (${count})` : null}
    {tooltipHint && ` · ${tooltipHint}`}
  </p>
)

const useRailContext = ({ onJumpToSection, onJumpToConnections }: RailJumps): RailContext => {
  // The selector builds a new object at each run. The shallow comparison keeps the previous one
  // while its fields are the same; without it, each store change would look like a new place.
  const place = useWorkbenchStore(
    useShallow(
      ({
        activeView,
        selectedTable,
        selectedRoutine,
        activeWorksheetId,
        activeConnectionId,
        connections,
      }) => ({
        activeView,
        selectedTable,
        selectedRoutine,
        activeWorksheetId,
        activeConnectionId,
        connections,
      }),
    ),
  )
  const libraryCategory = useLibraryStore((state) => state.activeCategory)
  const lists = useItemLists()
  const favorites = useResolvedFavorites(lists)
  // The context stays the same object until one of its parts changes. A field added to it belongs
  // in the dependency list too, or the items would go on with an old value.
  return useMemo(
    () => ({ ...place, lists, favorites, libraryCategory, onJumpToSection, onJumpToConnections }),
    [place, lists, favorites, libraryCategory, onJumpToSection, onJumpToConnections],
  )
}

/** The sidebar's destinations as icons, while the sidebar itself is put away. */
export const CollapsedSidebarRail = (jumps: RailJumps) => {
  const context = useRailContext(jumps)
  const isExploring = useWorkbenchStore(isWorkspaceOpen)
  // Compared entry by entry, as the visible sections are worked out anew whenever the selector
  // runs.
  const sections = useRoleStore(
    useShallow(({ role, capabilities }) => getVisibleSidebarSections(role, capabilities)),
  )
  const items = isExploring ? listCategoryItems(sections, context) : listShortcutItems(context)

  const rail = useRef<HTMLElement>(null)
  // Holds the id instead of the item, because items are rebuilt on render and a stored one would
  // go stale.
  const [hovered, setHovered] = useState<{ id: string; button: Element }>()
  // The initialiser runs once, so all renders share one helper and whatever it has pending.
  const [hover] = useState(() => createRailHover(setHovered))
  // Nothing happens on mount: the returned function is the cleanup, called when the rail goes
  // away.
  useEffect(() => hover.stay, [hover])
  // Who is typing in a flyout's filter may move the pointer out of the way.
  const leave = () => hover.leave(() => Boolean(rail.current?.querySelector('input:focus')))
  // Looked up at each render, so an open bubble follows changed counts and disappears when its
  // item is no longer listed. The result is the very object from these lists, which lets buttonOf
  // compare by identity.
  const shown = [...items, ...FOOTER_ITEMS].find(({ id }) => id === hovered?.id)

  // Used for both groups, so category, shortcut and footer buttons share the same hover handling.
  const buttonOf = (item: RailItem) => (
    <RailButton
      key={item.id}
      item={item}
      isHovered={item === shown}
      onPointerEnter={({ currentTarget }) => hover.enter({ id: item.id, button: currentTarget })}
      onPointerLeave={leave}
      onClick={() => {
        // The bubble is closed first, before the action can change the view or unfold the sidebar.
        hover.dismiss()
        item.onClick()
      }}
    />
  )
  // Scrolling dismisses the bubble, since its button moves away from under it. The bubble is keyed
  // by item id, so going to another button mounts a new one and no flyout state, such as filter
  // text, carries over.
  return (
    <nav
      ref={rail}
      aria-label="Collapsed sidebar category rail"
      className="flex w-14 shrink-0 flex-col pb-2.5"
    >
      <fieldset
        aria-label={isExploring ? 'Database categories' : 'Workspace shortcuts'}
        onScroll={hover.dismiss}
        className="flex min-h-0 flex-1 flex-col items-center gap-1 overflow-y-auto pt-0.5 [scrollbar-width:none]"
      >
        {items.map(buttonOf)}
      </fieldset>
      <div className="mx-2 grid gap-1 border-hairline border-t pt-1.5">{FOOTER_ITEMS.map(buttonOf)}</div>
      {shown && hovered && (
        <RailBubble
          key={shown.id}
          role={shown.richCategory ? 'dialog' : 'tooltip'}
          aria-label={shown.label}
          button={hovered.button}
          onPointerEnter={hover.stay}
          onPointerLeave={leave}
          onDismiss={hover.dismiss}
        >
          {shown.richCategory ? (
            <RailFlyout
              category={shown.richCategory}
              title={shown.label}
              count={shown.count ?? 0}
              context={context}
              onDismiss={hover.dismiss}
            />
          ) : (
            <RailTooltip {...shown} />
          )}
        </RailBubble>
      )}
    </nav>
  )
}
