/*
 * Draws one level: a header, the cards in sight with their connectors, and a button that folds an
 * opened level back. The level itself stays mounted when another parent is chosen, but its members
 * are keyed by the parent and start afresh. That is how the first appearance and a later change of
 * parent get different motions. Buttons that vanish with their own action hand the focus to a card
 * first, since focus would otherwise be lost with them.
 */
import { ChevronUp, Lock, LockOpen, Sparkles, X } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { play, useWhileEntering } from '@/frontend/insights/motion/entrance'
import type { DecompScene } from '@/frontend/insights/visuals/decomp/decompScene'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tag } from '@/frontend/ui/Tag'
import { tinted } from '@/frontend/ui/tinted'
import { cardRect, type DecompColumn } from '@/shared/insights/engine/decomp/computeDecompLayout'
import type { DecompNode } from '@/shared/insights/engine/decomp/decompTree'
import { boxOf, focusCard } from './CardSlot'
import { Connectors } from './Connectors'
import { type CardMotion, MemberCard } from './cards'

/**
 * How long a column counts as arriving, for both the level and its members.
 */
const ENTRANCE_MS = 700
const WarmLock = tinted(Lock, 'text-amber-fg')

interface ColumnProps {
  scene: DecompScene
  column: DecompColumn
}

const LevelHeader = ({ scene: { onAction }, column, style }: ColumnProps & { style?: CSSProperties }) => {
  const { levelIndex, label, splitMode, locked, totalDistinctCount } = column.level
  // Set by a click and cleared when the animation ends, so the lock doesn't pop on the first
  // render and can pop again on the next click.
  const [isPopping, setIsPopping] = useState(false)
  // A manual split gives "Low" here too, but the tag that shows it isn't drawn for manual levels.
  const direction = splitMode === 'high' ? 'High' : 'Low'
  return (
    <div
      className={cx(
        'absolute flex items-center gap-1.5 rounded-lg border pr-0.5 pl-2.5 transition-colors',
        locked ? 'border-warm/55 bg-warm-soft' : 'border-hairline bg-subtle',
      )}
      style={{ ...boxOf(column.header), ...style }}
    >
      {splitMode !== 'manual' && (
        <span className="-ml-1 flex" title={`Dynamic Smart Split: ${direction} Value`}>
          <Tag tone="amber" icon={Sparkles}>
            {direction}
          </Tag>
        </span>
      )}
      <span
        className="flex-1 truncate font-semibold text-sm"
        title={`${label} (${totalDistinctCount} distinct)`}
      >
        {label}
      </span>
      <span className="flex">
        <IconButton
          size="narrow"
          icon={locked ? WarmLock : LockOpen}
          label={`${locked ? 'Unlock' : 'Lock'} ${label}`}
          tooltip={locked ? 'Unlock level (allow Smart Split / reset)' : 'Lock level (pin this dimension)'}
          aria-pressed={locked}
          style={isPopping ? play('decomp-lock-pop', 180) : undefined}
          onAnimationEnd={() => setIsPopping(false)}
          onClick={() => {
            setIsPopping(true)
            onAction({ kind: 'toggleLock', levelIndex })
          }}
        />
        <IconButton
          size="narrow"
          icon={X}
          label={`Remove ${label} level`}
          onClick={({ currentTarget }) => {
            // Must come before the action, while this button and the parent's card are both still
            // there.
            focusCard(currentTarget, column.level.parent)
            onAction({ kind: 'close', levelIndex })
          }}
        />
      </span>
    </div>
  )
}

/**
 * The visible span, in the same coordinates as the cards of the column.
 */
interface Sight {
  top: number
  bottom: number
}

/** The cards in view, and the two that keys can reach from anywhere: the active one and the last. */
const pickDrawn = ({ level, firstCard, pitch }: DecompColumn, { top, bottom }: Sight): DecompNode[] => {
  // Gives the first rank whose card starts at or below `y`. With the first card at 50 and a pitch
  // of 40, a sight from 100 to 200 gives 2 and 4, so ranks 2 and 3 are drawn. The limit at 0
  // matters because `slice` would count a negative rank from the end.
  const rankAt = (y: number) => Math.max(0, Math.ceil((y - firstCard.y) / pitch))
  const always = [level.activeNode, level.nodes.at(-1)].flatMap((node) => node ?? [])
  // The set removes a card that is both in sight and always drawn. Sorting puts the DOM in rank
  // order, on which the "Other" card relies when it looks for the sibling above it.
  return [...new Set([...level.nodes.slice(rankAt(top), rankAt(bottom)), ...always])].sort(
    (a, b) => a.rank - b.rank,
  )
}

interface MembersProps extends ColumnProps {
  sight: Sight
  /** Used only on the first render. */
  arrival: CardMotion | undefined
}

/** The cards under one parent. */
const Members = ({ scene, column, sight, arrival }: MembersProps) => {
  const { level } = column
  const [hoveredNodeId, setHoveredNodeId] = useState<string>()
  // `arrival` is a new object on each render and can turn from an entrance into a shift. Keeping
  // the first one holds the motion steady until it has finished.
  const [firstArrival] = useState(arrival)
  const isArriving = useWhileEntering(
    firstArrival && { epoch: 0, delayMs: firstArrival.delayMs },
    ENTRANCE_MS,
  )
  // Undefined once the arrival is over, so cards that scroll into sight later appear without an
  // entrance.
  const motion = arrival && isArriving && firstArrival
  const nodes = pickDrawn(column, sight)
  return (
    <>
      <Connectors
        scene={scene}
        column={column}
        nodes={nodes}
        hoveredNodeId={hoveredNodeId}
        moves={arrival !== undefined}
        motion={motion}
      />
      {nodes.map((node) => (
        <MemberCard
          key={node.id}
          scene={scene}
          level={level}
          node={node}
          rect={cardRect(column, node.rank)}
          motion={motion}
          onHover={(isHovered) => setHoveredNodeId(isHovered ? node.id : undefined)}
        />
      ))}
    </>
  )
}

interface LevelColumnProps extends ColumnProps {
  sight: Sight
  moves: boolean
  /** The delay before the column appears. Used only on the first render. */
  delayMs: number
}

/** One level. It comes in when it is first drawn, and shifts whenever another parent is chosen. */
export const LevelColumn = ({ scene, column, sight, moves, delayMs }: LevelColumnProps) => {
  const { level } = column
  const { maxNodesPerLevel } = scene.config
  // The delay and parent of the first render, kept for as long as the level is mounted. A later
  // parent is compared with this one.
  const [first] = useState({ delayMs, parentId: level.parent.id })
  const entering = useWhileEntering(moves ? { epoch: 0, delayMs: first.delayMs } : undefined, ENTRANCE_MS)
  // An entrance needs both the first parent and the time window. If another parent is chosen while
  // the column is still coming in, the new cards shift at once and don't wait for the old delay.
  const arrival: CardMotion =
    entering && level.parent.id === first.parentId
      ? { kind: 'enter', delayMs: first.delayMs }
      : { kind: 'shift', delayMs: 0 }
  // Places the fold button 8 units under the last card. The button needs an opened level, a limit
  // above 0, since 0 means no limit, and more members than that limit: with a limit of 10, a level
  // of 10 has nothing to fold.
  const last = cardRect(column, level.nodes.length - 1)
  return (
    <>
      <LevelHeader
        scene={scene}
        column={column}
        style={entering && play('decomp-header-enter', 220, first.delayMs)}
      />
      <Members
        key={level.parent.id}
        scene={scene}
        column={column}
        sight={sight}
        arrival={moves ? arrival : undefined}
      />
      {level.isOtherExpanded && maxNodesPerLevel > 0 && level.totalDistinctCount > maxNodesPerLevel && (
        <div
          className="absolute grid rounded-md bg-surface"
          style={{ left: last.x, top: last.y + last.h + 8, width: last.w }}
        >
          <Button
            variant="dashed"
            icon={ChevronUp}
            onClick={({ currentTarget }) => {
              // The focus moves before the fold removes this button. The active card is a sure
              // target because it is drawn even when out of sight, and without one the parent
              // takes the focus.
              focusCard(currentTarget, level.activeNode ?? level.parent)
              scene.onShowAllMembers(level.levelIndex, false)
            }}
          >
            Show top {maxNodesPerLevel} only
          </Button>
        </div>
      )}
    </>
  )
}
