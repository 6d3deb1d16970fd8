/*
 * Renders the active path as a scrolling row of chips, root first, with the tree's extent and the
 * reset and expand buttons beside it. Levels without an active node are skipped, so the chips
 * follow the selection rather than the number of columns. Root, trim and reset go through the
 * scene's `onAction`, while a level chip only asks the parent to show its column and leaves the
 * selection alone. The tile mode sets the bar's height and decides which buttons carry text.
 */
import { ChevronRight, House, Maximize2, RotateCcw, Sparkles, X } from 'lucide-react'
import {
  type DecompScene,
  describeExtent,
  describeShare,
} from '@/frontend/insights/visuals/decomp/decompScene'
import { NodeValue } from '@/frontend/insights/visuals/decomp/NodeParts'
import type { SizeTier } from '@/frontend/insights/visuals/useSizeTier'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { writeNumber } from '@/shared/typedValues'

const RESET_HINT = 'Reset unlocked levels & zoom'
const EXPAND_HINT = 'Expand full decomposition tree'

/**
 * Both states draw a border, transparent when the chip isn't current, so a change of selection
 * never alters a chip's size. The focus outline is pulled inward because the scrolling row would
 * clip one drawn outside.
 */
const chipLook = (isCurrent: boolean) =>
  cx(
    'flex h-6 items-center gap-1.5 rounded-md border px-2 text-sm -outline-offset-2 transition-colors',
    isCurrent ? 'border-accent bg-pick' : 'border-transparent hover:bg-hover',
  )

interface PathBarProps {
  scene: DecompScene
  tileMode: SizeTier
  /**
   * Even when true, the last level gets no trim button, since no level follows it.
   */
  canTrim: boolean
  /** Gets the level's place among the columns. */
  onShowLevel: (position: number) => void
  /**
   * When absent, the expand button isn't rendered at all. When present, only the “wide” mode
   * spells it out, and the other modes show the icon alone.
   */
  onRequestExpand?: () => void
}

/** The active path in one line, above the stage. */
export const PathBar = ({
  scene: { tree, onAction },
  tileMode,
  canTrim,
  onShowLevel,
  onRequestExpand,
}: PathBarProps) => {
  // The path's length decides which chip is current. An empty path marks the root, and otherwise
  // the chip at `length - 1` is marked: with two resolved steps, that is position 1, the second
  // level.
  const { root, levels, resolvedActivePath } = tree
  const handleResetUnlockedLevels = () => onAction({ kind: 'reset' })
  return (
    <div
      className={cx(
        'flex shrink-0 items-center gap-1 border-line border-b px-1.5',
        tileMode === 'full' ? 'h-9' : 'h-8',
      )}
    >
      <nav
        aria-label="Decomposition active path"
        className="flex h-full min-w-0 flex-1 items-center overflow-x-auto pr-4 [mask-image:linear-gradient(to_left,transparent,black_16px)] [scrollbar-width:none]"
      >
        <button
          type="button"
          title="Focus Root total and clear selection"
          // The root's name also stands below, so this chip shrinks to leave room for the members.
          className={cx(chipLook(resolvedActivePath.length === 0), 'min-w-28')}
          onClick={() => onAction({ kind: 'select', node: root })}
        >
          <House className="size-3 text-muted" />
          <span className="max-w-35 truncate font-medium">{root.label}</span>
          <NodeValue node={root} tree={tree} className="text-accent" />
        </button>
        {levels.map(
          ({ levelIndex, label, activeNode: node }, position) =>
            node && (
              <span key={levelIndex} className="group relative flex shrink-0 items-center">
                <ChevronRight className="mx-0.5 size-3 text-muted" />
                <button
                  type="button"
                  title={`${label}: ${node.label}`}
                  className={chipLook(position === resolvedActivePath.length - 1)}
                  onClick={() => onShowLevel(position)}
                >
                  {node.smartDirection && <Sparkles className="size-3 text-warm" />}
                  <span className="max-w-30 truncate font-medium">{node.label}</span>
                  <span className="text-muted text-xs tabular-nums empty:hidden">
                    {writeNumber(describeShare(node, tree) ?? '')}
                  </span>
                </button>
                {canTrim && position < levels.length - 1 && (
                  // Lies over the next chevron, so that nothing moves when the button appears.
                  <span className="absolute -right-4.5 z-10 flex rounded-sm bg-surface opacity-0 transition-opacity group-hover:opacity-100 has-focus-visible:opacity-100">
                    <IconButton
                      icon={X}
                      size="narrow"
                      label={`Trim levels after ${node.label}`}
                      tooltip="Trim levels after this step"
                      onClick={({ currentTarget }) => {
                        // Focus goes to the chip, the first button in this group, before the
                        // levels close. Trimming can make this level the last one, which removes
                        // the trim button, and keyboard focus would be lost with it. The action
                        // then closes from `levelIndex + 1`, so trimming at level 1 keeps level 1
                        // and starts closing at level 2.
                        currentTarget.closest('.group')?.querySelector('button')?.focus()
                        onAction({ kind: 'close', levelIndex: levelIndex + 1 })
                      }}
                    />
                  </span>
                )}
              </span>
            ),
        )}
      </nav>
      {tileMode !== 'medium' && (
        <span className="@max-3xl:hidden shrink-0 px-1 text-muted text-xs tabular-nums">
          {describeExtent(tree)}
        </span>
      )}
      {tileMode === 'full' ? (
        <Button
          variant="muted"
          size="small"
          icon={RotateCcw}
          title={RESET_HINT}
          onClick={handleResetUnlockedLevels}
        >
          Reset
        </Button>
      ) : (
        <IconButton size="small" icon={RotateCcw} label={RESET_HINT} onClick={handleResetUnlockedLevels} />
      )}
      {onRequestExpand &&
        (tileMode === 'wide' ? (
          <Button variant="soft" size="small" icon={Maximize2} title={EXPAND_HINT} onClick={onRequestExpand}>
            Expand
          </Button>
        ) : (
          <IconButton
            variant="accent"
            size="small"
            icon={Maximize2}
            label={EXPAND_HINT}
            onClick={onRequestExpand}
          />
        ))}
    </div>
  )
}
