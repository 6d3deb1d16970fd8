/*
 * Offers the ways to split a node further, in a floating menu beside its card: two smart splits,
 * the free Explain By dimensions, and further dataset fields behind a toggle. Every choice ends in
 * `handleCommitSplit`, which closes the menu and sends one `split` action with the node's level.
 * Highlighting is plain DOM focus: the arrow keys and the pointer both move focus between elements
 * with the `menuitem` role, so at most one row is lit and Enter acts on that same row.
 */
import {
  ArrowDownRight,
  ArrowUpRight,
  Calendar,
  ChevronDown,
  ChevronUp,
  GitFork,
  Globe,
  Hash,
  Sparkles,
  Type,
  X,
} from 'lucide-react'
import { type KeyboardEvent, type PointerEvent, useMemo, useState } from 'react'
import type { DecompScene } from '@/frontend/insights/visuals/decomp/decompScene'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import type { Icon } from '@/frontend/ui/icon'
import { Floating } from '@/frontend/ui/overlay/Floating'
import { pressOn } from '@/frontend/ui/overlay/layers'
import { MenuItem } from '@/frontend/ui/overlay/MenuItem'
import { formatCount } from '@/shared/counts'
import type { DecompDimension, DecompSplitMode } from '@/shared/insights/decompConfig'
import { countMembers, keyOf, toDimensionOption } from '@/shared/insights/engine/decomp/decompDimensions'
import type { DecompDimensionOption, DecompNode } from '@/shared/insights/engine/decomp/decompTree'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'

const POPOVER_MAX_HEIGHT = 360

/**
 * `as const` keeps each direction as the literal 'high' or 'low', so it can be passed on directly
 * as a split mode.
 */
const SMART_SPLITS = [
  { direction: 'high', label: 'High Value', note: 'Auto-pick highest driver', Arrow: ArrowUpRight },
  { direction: 'low', label: 'Low Value', note: 'Auto-pick lowest driver', Arrow: ArrowDownRight },
] as const

const resolveFieldKindIcon = (
  { field, dateBucket = 'raw' }: DecompDimension,
  fields: ClassifiedField[],
): Icon => {
  // A field that isn't among the classified ones yields an empty object here, so it ends up with
  // the text icon unless its dimension has a date bucket.
  const { kind, geoRole = 'none' } = fields.find(({ name }) => name === field) ?? {}
  // The order of these checks matters. A date bucket wins over whatever kind the field has, and a
  // geo role wins over `measure`, so a numeric field with such a role gets the globe and not the
  // hash.
  if (dateBucket !== 'raw' || kind === 'date') return Calendar
  if (kind === 'geo' || geoRole !== 'none') return Globe
  return kind === 'measure' ? Hash : Type
}

const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
  // Read from the DOM at each key press, so rows revealed by the “More Fields” toggle join the
  // order without any registration.
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=menuitem]')]
  const at = items.findIndex((item) => item.matches(':focus'))
  // Movement wraps at both ends. With five items, ArrowDown on index 4 gives 5 % 5 = 0, and
  // ArrowUp on index 0 gives -1, which `at` reads as the last item. With no item focused `at` is
  // -1, so ArrowDown starts at the first item and ArrowUp at the last.
  const to = { ArrowDown: (at + 1) % items.length, ArrowUp: Math.max(at, 0) - 1, Home: 0, End: -1 }[event.key]
  // Other keys keep their default behaviour, so Enter and Space still press the focused button.
  // For the four handled keys the default is prevented, or the menu would scroll as well.
  if (to === undefined) return
  event.preventDefault()
  items.at(to)?.focus()
}

/**
 * Moves focus to the item under the pointer, so hover and keyboard share one highlight.
 * `preventScroll` keeps a half-visible row from jumping away beneath the pointer.
 */
const followPointer = ({ target }: PointerEvent) => {
  if (target instanceof Element)
    target.closest<HTMLElement>('[role=menuitem]')?.focus({ preventScroll: true })
}

interface SplitMenuProps {
  scene: DecompScene
  node: DecompNode
  anchor: Element
  onClose: () => void
}

/** How to go on from a card. The levels after it would be replaced, so their dimensions are offered again. */
export const SplitMenu = ({ scene, node, anchor, onClose }: SplitMenuProps) => {
  const { tree, config, classifiedFields } = scene
  const { levelIndex } = node
  const [showMoreFieldsInPopover, setShowMoreFieldsInPopover] = useState(false)
  // Memoised because counting members goes through the leaf rows. The extra dataset fields are
  // counted only once their section is open.
  const { available, more } = useMemo(() => {
    const levelOf = (dimension: DecompDimension) =>
      tree.levels.find((level) => keyOf(level) === keyOf(dimension))
    // A dimension that already forms a level reuses that level's count, and only the others are
    // counted from the leaf rows.
    const counted = (option: DecompDimensionOption) => ({
      ...option,
      distinctCount: levelOf(option)?.totalDistinctCount ?? countMembers(tree.leafRows, option),
    })
    // A dimension not yet used counts as level Infinity and is therefore free. For a card on level
    // 1, the dimensions of levels 2 and 3 are offered again, while those of levels 0 and 1 are
    // held back.
    const isFree = (dimension: DecompDimension) => (levelOf(dimension)?.levelIndex ?? Infinity) > levelIndex
    return {
      available: config.explainByFields.filter(isFree).map(toDimensionOption).map(counted),
      more: showMoreFieldsInPopover ? tree.moreDatasetDimensions.map(counted) : [],
    }
  }, [tree, config, levelIndex, showMoreFieldsInPopover])
  // Undefined when no Explain By dimension is free. The smart splits then do nothing and the
  // Explain By section is left out, even if dataset fields remain. Those buttons use
  // `aria-disabled` rather than `disabled`, so they can still take focus.
  const [candidate] = available

  // Rows from both lists pass 'manual', and the smart buttons pass their direction together with
  // the first free dimension. The level sent is that of the card being split, not of the level to
  // come.
  const handleCommitSplit = (dimension: DecompDimension, splitMode: DecompSplitMode) => {
    onClose()
    scene.onAction({ kind: 'split', levelIndex, dimension, splitMode })
  }
  const listItem = (option: (typeof available)[number]) => {
    const onSelect = () => handleCommitSplit(option, 'manual')
    const icon = resolveFieldKindIcon(option, classifiedFields)
    // A count of 0 shows no tag, rather than a bare zero.
    const tag = option.distinctCount > 0 ? formatCount(option.distinctCount) : undefined
    return (
      <MenuItem
        key={keyOf(option)}
        indented
        entry={{ label: option.label, icon, tag, onSelect }}
        onClick={onSelect}
      />
    )
  }

  return (
    <Floating
      anchor={anchor}
      side="right"
      gap={10}
      maxHeight={POPOVER_MAX_HEIGHT}
      className="w-64"
      onKeyDown={onKeyDown}
      onPointerMove={followPointer}
      onBlur={(event) => event.relatedTarget && pressOn(event.relatedTarget)}
      onDismiss={onClose}
    >
      <header className="sticky top-0 z-10 flex h-8 items-center gap-2 border-line border-b bg-subtle pr-1 pl-3">
        <Caption className="min-w-0 flex-1">
          <span className="truncate text-secondary">Split “{node.label}” By</span>
        </Caption>
        <IconButton size="small" icon={X} label="Close split menu" onClick={onClose} />
      </header>
      <div role="menu" aria-label={`Split ${node.label} by`}>
        <div className="flex flex-col gap-1 p-1.5">
          <Caption className="px-1.5 py-0.5">
            <GitFork className="size-3 -rotate-90 text-warm" />
            Smart Split · 100% Local
          </Caption>
          {SMART_SPLITS.map(({ direction, label, note, Arrow }) => (
            <button
              key={direction}
              type="button"
              role="menuitem"
              tabIndex={-1}
              data-autofocus={direction === 'high' ? '' : undefined}
              aria-disabled={!candidate}
              title={
                candidate
                  ? 'Evaluates all remaining Explain By dimensions locally (<10ms) to find the top driver'
                  : 'Add more dimensions to Explain By to enable Smart Splits'
              }
              className={cx(
                'flex items-center gap-2 rounded-lg border border-line px-2 py-1 text-left outline-none transition-colors focus:border-warm/55',
                candidate ? 'focus:bg-pick' : 'cursor-not-allowed opacity-45',
              )}
              onClick={() => candidate && handleCommitSplit(candidate, direction)}
            >
              <Sparkles className="text-warm" />
              <span className="flex-1">
                <span className="block font-medium text-sm">{label}</span>
                <span className="block text-muted text-xs">{note}</span>
              </span>
              <Arrow className="text-warm" />
            </button>
          ))}
        </div>
        {candidate && (
          <div className="border-line border-t p-1">
            <Caption className="px-2 py-1">Explain By Dimensions</Caption>
            {available.map(listItem)}
          </div>
        )}
        {tree.moreDatasetDimensions.length > 0 && (
          <div className="border-line border-t p-1">
            <button
              type="button"
              role="menuitem"
              tabIndex={-1}
              aria-expanded={showMoreFieldsInPopover}
              className="flex h-6.5 w-full items-center justify-between rounded-md px-2 text-muted outline-none focus:bg-pick"
              onClick={() => setShowMoreFieldsInPopover(!showMoreFieldsInPopover)}
            >
              <Caption>+ More Fields From Dataset ({tree.moreDatasetDimensions.length})</Caption>
              {showMoreFieldsInPopover ? <ChevronUp /> : <ChevronDown />}
            </button>
            {more.map(listItem)}
          </div>
        )}
      </div>
    </Floating>
  )
}
