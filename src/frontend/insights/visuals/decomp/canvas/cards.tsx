/*
 * Draws the two kinds of card on the stage, one for the root and one for a member of a level. Both
 * place their content in a `CardSlot`, and tell it whether to offer a split at once, on hover or
 * not at all. `MemberCard` takes its frame from `lookOf`, its colours from `resolveNodeBarColors`,
 * and its animation from the `motion` it is given, so it holds no state itself. Compact cards drop
 * the small print, and a member's share then moves beside its bar.
 */
import { Sparkles } from 'lucide-react'
import { play } from '@/frontend/insights/motion/entrance'
import { type DecompScene, describeCardShare } from '@/frontend/insights/visuals/decomp/decompScene'
import { labelLook, NodeBar, NodeValue } from '@/frontend/insights/visuals/decomp/NodeParts'
import { resolveNodeBarColors } from '@/frontend/insights/visuals/decomp/nodeColors'
import { cx } from '@/frontend/ui/cx'
import { Tag } from '@/frontend/ui/Tag'
import { formatCount } from '@/shared/counts'
import type { DecompRect } from '@/shared/insights/engine/decomp/computeDecompLayout'
import type { DecompLevel, DecompNode } from '@/shared/insights/engine/decomp/decompTree'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { writeNumber } from '@/shared/typedValues'
import { CardSlot } from './CardSlot'

/**
 * The ring is painted as a shadow, so marking a card active doesn't change its size.
 */
const ACTIVE = 'border-accent ring-3 ring-accent/14'
/**
 * Pills don't shrink, so in a narrow card the row count beside them is truncated first.
 */
const PILL = 'shrink-0 rounded-sm px-1 font-medium text-2xs/3.5 tabular-nums'

interface CardProps {
  scene: DecompScene
  rect: DecompRect
}

export const RootCard = ({ scene, rect }: CardProps) => {
  const { tree, config, colors, isCompactCard } = scene
  const { root, levels } = tree
  const color = root.isNegative ? colors.theme.roseFg : colors.primaryCss
  // A split from the root is possible while a level can be added, or when existing levels can be
  // replaced and at least one Explain By field is configured. With no levels yet the split control
  // stays visible, and afterwards it waits for hover.
  const canSplit = tree.canAddLevel || (levels.length > 0 && config.explainByFields.length > 0)
  return (
    <CardSlot
      scene={scene}
      node={root}
      rect={rect}
      split={canSplit ? (levels.length === 0 ? 'shown' : 'onHover') : undefined}
      aria-pressed={tree.resolvedActivePath.length === 0}
      className="gap-1 border-accent bg-linear-135 bg-surface from-accent/9 to-transparent pr-3 pl-3.5 shadow-low hover:shadow-card hover:ring-3 hover:ring-accent/14"
    >
      <span className="absolute inset-y-0 left-0 w-1" style={{ background: color }} />
      <span
        title={root.label}
        className="truncate font-semibold text-2xs/3 text-secondary uppercase tracking-[0.05em]"
      >
        {root.label}
      </span>
      <NodeValue
        node={root}
        tree={tree}
        className={cx('tracking-tight', isCompactCard ? 'text-[16px]/4.5' : 'text-[19px]/5.5')}
      />
      <span className="flex">
        <NodeBar node={root} background={color} isThin />
      </span>
      {!isCompactCard && (
        <span className="flex justify-between text-2xs/3 text-muted tabular-nums">
          <span>{formatPercentage(100)}</span>
          <span>{formatCount(root.recordCount)} records</span>
        </span>
      )}
    </CardSlot>
  )
}

/** Cards `enter` with a new level, and `shift` when they come to stand under another parent. */
export interface CardMotion {
  kind: 'enter' | 'shift'
  /**
   * Used for `enter` only. A `shift` plays without a delay, so cards that change parent move
   * together.
   */
  delayMs: number
}

/**
 * The bucket is tested before the active state, so a bucket card keeps its dashed look even when
 * active. Only the last, inactive look sets `--presence`. Where it is unset, the opacity that
 * reads it falls back to 1.
 */
const lookOf = ({ isOtherBucket, isActive }: DecompNode, isLeaf: boolean): string => {
  if (isOtherBucket)
    return 'border-hairline border-dashed bg-subtle/80 hover:border-accent hover:bg-surface focus-visible:border-accent focus-visible:bg-surface'
  // An active card on the last level gets an extra inner ring, which tells the end of the path
  // from the steps leading to it.
  if (isActive) return cx(ACTIVE, isLeaf ? 'inset-ring inset-ring-accent bg-surface' : 'bg-surface-hover')
  // Fades only the first line and the bar: the card stays opaque, and its small print legible.
  return 'border-line bg-surface shadow-low [--presence:0.74] hover:border-hairline hover:shadow-card hover:[--presence:1] focus-visible:[--presence:1]'
}

/**
 * Rendered only for nodes with a smart direction, so anything but 'low' can be labelled “Highest”.
 * Compact cards have no room for the words and show just the icon.
 */
const WinnerMark = ({ node, isCompactCard }: { node: DecompNode; isCompactCard: boolean }) =>
  isCompactCard ? (
    <Sparkles className="size-3 text-warm" />
  ) : (
    <span className="flex shrink-0" style={play('decomp-badge-pop', 220, 200)}>
      <Tag tone="amber" icon={Sparkles}>
        {node.smartDirection === 'low' ? 'Lowest' : 'Highest'}
      </Tag>
    </span>
  )

interface MemberCardProps extends CardProps {
  level: DecompLevel
  node: DecompNode
  /**
   * Undefined means the card is drawn in place, with no animation on its slot, frame or bar.
   */
  motion: CardMotion | undefined
  onHover: (isHovered: boolean) => void
}

export const MemberCard = ({ scene, level, node, rect, motion, onHover }: MemberCardProps) => {
  const { tree, config, colors, isCompactCard } = scene
  const { isActive, isOtherBucket, isNegative, smartDirection, percentOfTotal } = node
  // `accentCss` colours the strip on the left edge of an active card. A smart pick that isn't
  // negative takes the theme's warm accent there instead.
  const { barBackground, accentCss } = resolveNodeBarColors(node, colors)
  // Looked up by identity, so `level` must be the very object held in `tree.levels`. A copy would
  // give -1, and both the leaf test and the split test below would go wrong.
  const position = tree.levels.indexOf(level)
  const isLeaf = position === tree.levels.length - 1
  // A bucket can't be split, as it stands for several members. Other cards can if a level may be
  // added, or if they aren't on the last level and enough fields are configured to replace what
  // follows. At position 1 that takes more than 2 Explain By fields: 3 > 2 passes, 2 > 2 doesn't.
  const canSplit =
    !isOtherBucket && (tree.canAddLevel || (!isLeaf && config.explainByFields.length > position + 1))
  // When empty, neither the pill nor the compact text is drawn. Otherwise exactly one of them is,
  // depending on the card size.
  const share = describeCardShare(node, tree, config)
  // Gates the entrance, the spotlight on an active smart pick, and the growth of the bar. Bars in
  // a level with mixed signs are centred and appear without growing.
  const isEntering = motion?.kind === 'enter'
  // Cards enter one after another by rank, on top of the column's own delay. Rank 3 in a column
  // delayed by 90 ms starts at 90 + 96 = 186 ms. The share from rank is capped at 240 ms, reached
  // at rank 8, so long columns don't keep the reader waiting. The bar follows 80 ms after the
  // card, and the spotlight 160 ms after.
  const delayMs = (motion?.delayMs ?? 0) + Math.min(32 * node.rank, 240)
  return (
    <CardSlot
      scene={scene}
      level={level}
      node={node}
      rect={rect}
      split={canSplit ? (isActive && isLeaf ? 'shown' : 'onHover') : undefined}
      slotStyle={
        motion &&
        (isEntering ? play('decomp-node-enter', 260, delayMs) : play('decomp-downstream-shift', 220))
      }
      style={
        isEntering && isActive && smartDirection
          ? play('decomp-smart-spotlight', 460, delayMs + 160)
          : undefined
      }
      onHover={onHover}
      aria-pressed={isActive}
      className={cx(
        'px-2.5',
        isCompactCard ? 'gap-0.5 text-[11.5px]/4' : 'gap-0.75 text-[12.5px]/4',
        lookOf(node, isLeaf),
      )}
    >
      {isActive && (
        <span
          className="absolute inset-y-0 left-0 w-0.75"
          style={{ background: smartDirection && !isNegative ? colors.theme.warmAccent : accentCss }}
        />
      )}
      <span className="flex items-center gap-1.5 opacity-(--presence) transition-opacity">
        <span className={cx('truncate', isActive ? 'font-semibold' : 'font-medium', labelLook(node))}>
          {node.label}
        </span>
        {smartDirection && <WinnerMark node={node} isCompactCard={isCompactCard} />}
        <NodeValue node={node} tree={tree} className="ml-auto" />
      </span>
      {!isCompactCard && (
        <span className="flex h-3.5 items-center gap-1">
          <span className="mr-auto truncate text-2xs text-muted tabular-nums">
            {isOtherBucket ? 'Click to expand inline' : `${formatCount(node.recordCount)} rows`}
          </span>
          {share && (
            <span
              className={cx(
                PILL,
                isNegative
                  ? 'bg-rose text-rose-fg'
                  : isActive
                    ? 'bg-pick text-accent'
                    : 'bg-subtle text-secondary',
              )}
            >
              {writeNumber(share)}
            </span>
          )}
          {config.showPercentOfTotal && percentOfTotal !== null && (
            <span className={cx(PILL, 'bg-subtle text-muted')}>{formatPercentage(percentOfTotal)} total</span>
          )}
        </span>
      )}
      <span className={cx('flex items-center gap-2', isCompactCard && 'h-3.5')}>
        <NodeBar
          node={node}
          background={barBackground}
          isCentred={level.hasMixedSigns}
          isThin={isCompactCard}
          fillStyle={
            isEntering && !level.hasMixedSigns ? play('entrance-grow', 280, delayMs + 80) : undefined
          }
        />
        {isCompactCard && share && (
          // The same width on every card: otherwise the bars of a level would have different scales.
          <span
            className={cx(
              'text-right text-2xs tabular-nums',
              tree.isNonAdditive ? 'min-w-22' : 'min-w-9',
              isNegative ? 'text-rose-fg' : 'text-secondary',
            )}
          >
            {share}
          </span>
        )}
      </span>
    </CardSlot>
  )
}
