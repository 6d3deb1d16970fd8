/*
 * Gives a card its place on the stage and its behaviour, while the caller supplies the look and
 * content. A click or an arrow key becomes an action on the scene, and focus then moves by finding
 * the target card in the DOM through its `data-node` id. The split button opens a menu anchored to
 * itself, and a resting pointer opens the tooltip. Focus can reach only a card that has been
 * drawn, so steps that draw new cards are flushed before focus moves.
 */
import { Plus } from 'lucide-react'
import {
  type ComponentProps,
  type CSSProperties,
  type KeyboardEvent,
  useEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import type { DecompScene } from '@/frontend/insights/visuals/decomp/decompScene'
import { cx } from '@/frontend/ui/cx'
import { useLayers } from '@/frontend/ui/overlay/layers'
import type { DecompRect } from '@/shared/insights/engine/decomp/computeDecompLayout'
import type { DecompLevel, DecompNode } from '@/shared/insights/engine/decomp/decompTree'
import { NodeTooltip } from './NodeTooltip'
import { SplitMenu } from './SplitMenu'

const TOOLTIP_DELAY_MS = 320

export const boxOf = ({ x, y, w, h }: DecompRect): CSSProperties => ({ left: x, top: y, width: w, height: h })

/** `from` is any element of the same stage. */
export const focusCard = (from: Element, { id }: DecompNode): void =>
  from
    .closest('.decomp-stage')
    ?.querySelector<HTMLElement>(`[data-node="${CSS.escape(id)}"]`)
    ?.focus()

/** The card on which the pointer has come to rest. */
const useRestingPointer = () => {
  // Serves both as the sign that the tooltip is open and as its anchor.
  const [card, setCard] = useState<Element>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Without this, a card removed during the delay would leave its timer running.
  useEffect(() => () => clearTimeout(timer.current), [])
  const end = () => {
    clearTimeout(timer.current)
    setCard(undefined)
  }
  // Ends any earlier wait first, so there is never more than one timer. When the topmost layer is
  // a floating one, no wait begins. This is checked on entering, not when the delay is over.
  const begin = (entered: Element) => {
    end()
    if (useLayers.getState().at(-1)?.kind === 'floating') return
    timer.current = setTimeout(() => setCard(entered), TOOLTIP_DELAY_MS)
  }
  return { card, begin, end }
}

/**
 * The remaining button props are spread after the built-in ones, so an `onClick` or
 * `onPointerEnter` passed here would replace the card's own handler. Use `onHover` to follow the
 * pointer.
 */
interface CardSlotProps extends ComponentProps<'button'> {
  scene: DecompScene
  /** Absent for the root. */
  level?: DecompLevel
  node: DecompNode
  rect: DecompRect
  /** When the split button shows. Absent: the card has none. */
  split?: 'shown' | 'onHover'
  slotStyle?: CSSProperties
  onHover?: (isHovered: boolean) => void
}

/** What all cards do: they are chosen, walked with the arrow keys, explained on hover, and split. */
export const CardSlot = ({
  scene,
  level,
  node,
  rect,
  split,
  slotStyle,
  onHover,
  className,
  ...card
}: CardSlotProps) => {
  const { tree, onAction } = scene
  // The root has no level and gets -1, so `position + 1` is 0 and leads from it to the first
  // level.
  const position = level ? tree.levels.indexOf(level) : -1
  const tooltip = useRestingPointer()
  const splitButton = useRef<HTMLButtonElement>(null)
  const [popoverAnchor, setPopoverAnchor] = useState<Element>()
  // Only cards on the active path are tab stops. The others are reached with the arrow keys.
  const tabIndex = node.isActive ? 0 : -1

  const handleNodeKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const { currentTarget } = event
    const focus = (target: DecompNode) => focusCard(currentTarget, target)
    // Moves by rank within the level, and a step past either end finds no card and does nothing.
    // The flush puts the newly selected card in the DOM before it is looked up. The "Other" card
    // takes the focus but isn't selected.
    const step = (by: number) => {
      const target = level?.nodes[node.rank + by]
      // Selecting a card also draws it, if it was out of view.
      if (target && !target.isOtherBucket) flushSync(() => onAction({ kind: 'select', node: target }))
      if (target) focus(target)
    }
    // The root has no siblings, so its up and down entries are undefined. The handler then returns
    // before `preventDefault`, and the browser keeps its usual scrolling.
    const keys: Record<string, (() => void) | undefined> = {
      ArrowUp: level && (() => step(-1)),
      ArrowDown: level && (() => step(1)),
      // The root has no parent and focuses itself.
      ArrowLeft: () => focus(level?.parent ?? node),
      ArrowRight: () => {
        // Goes to the active card of the next level, whichever card of this level has the focus.
        // If there is none, the split button is focused and clicked, which opens its menu. A card
        // without that button stays as it is.
        const child = tree.levels[position + 1]?.activeNode
        if (child) return focus(child)
        splitButton.current?.focus()
        splitButton.current?.click()
      },
    }
    const act = keys[event.key]
    if (!act) return
    event.preventDefault()
    tooltip.end()
    act()
  }

  return (
    <div className="group/card absolute" style={{ ...boxOf(rect), ...slotStyle }}>
      <button
        type="button"
        data-node={node.id}
        tabIndex={tabIndex}
        className={cx(
          'relative flex size-full flex-col justify-center overflow-hidden rounded-xl border text-left outline-offset-2 transition',
          className,
        )}
        onClick={({ currentTarget }) => {
          tooltip.end()
          if (!node.isOtherBucket) return onAction({ kind: 'select', node })
          // This card disappears. The first card that it stood for takes its place and the focus.
          const above = currentTarget.parentElement?.previousElementSibling
          // The neighbour is looked up before this call, because a removed card has no siblings
          // left to ask. The flush makes sure that the new cards exist when the next line searches
          // for them.
          flushSync(() => scene.onShowAllMembers(node.levelIndex, true))
          above?.nextElementSibling?.querySelector('button')?.focus({ preventScroll: true })
        }}
        onKeyDown={handleNodeKeyDown}
        onPointerEnter={({ currentTarget }) => {
          onHover?.(true)
          tooltip.begin(currentTarget)
        }}
        onPointerLeave={() => {
          onHover?.(false)
          tooltip.end()
        }}
        {...card}
      />
      {split && (
        <button
          ref={splitButton}
          type="button"
          aria-label={`Split ${node.label} by a dimension`}
          aria-haspopup="menu"
          aria-expanded={popoverAnchor !== undefined}
          title={`Split ${level ? `"${node.label}" ` : ''}by dimension or Smart Split`}
          tabIndex={tabIndex}
          className={cx(
            'absolute inset-y-0 -right-5 my-auto grid size-6 place-items-center rounded-full bg-accent text-accent-fg shadow-low ring-accent/14 transition',
            'hover:scale-109 hover:shadow-card hover:ring-3 focus-visible:scale-109',
            split === 'onHover' &&
              !popoverAnchor &&
              'opacity-0 focus-visible:opacity-100 group-hover/card:opacity-100',
          )}
          onClick={(event) => {
            event.stopPropagation()
            // An inactive card is selected first, so the menu opens for a card on the active path.
            if (!node.isActive) onAction({ kind: 'select', node })
            // The anchor is also the open flag: a second click clears it and closes the menu.
            setPopoverAnchor(popoverAnchor ? undefined : event.currentTarget)
          }}
          // After a split this button has the focus, and an arrow key leads to the new level.
          onKeyDown={handleNodeKeyDown}
        >
          <Plus strokeWidth={2.5} />
        </button>
      )}
      {split && popoverAnchor && (
        <SplitMenu
          scene={scene}
          node={node}
          anchor={popoverAnchor}
          onClose={() => setPopoverAnchor(undefined)}
        />
      )}
      {tooltip.card && <NodeTooltip tree={tree} level={level} node={node} anchor={tooltip.card} />}
    </div>
  )
}
