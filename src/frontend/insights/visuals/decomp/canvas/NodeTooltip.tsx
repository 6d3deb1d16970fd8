/*
 * Draws the hover card for one node of the decomposition tree, anchored to the element passed in.
 * The heading names the level and the member. The measure value, the shares and the record count
 * follow as separate facts, each formatted from numbers already held by the node, so nothing is
 * calculated here.
 */
import { Caption } from '@/frontend/ui/Caption'
import { HoverCard, HoverFact } from '@/frontend/ui/overlay/HoverCard'
import { formatCount } from '@/shared/counts'
import type { DecompLevel, DecompNode, DecompTreeResult } from '@/shared/insights/engine/decomp/decompTree'
import { formatDecompNumber } from '@/shared/insights/engine/decomp/formatDecompNumber'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { writeNumber } from '@/shared/typedValues'

interface NodeTooltipProps {
  tree: DecompTreeResult
  /** Absent for the root. */
  level?: DecompLevel
  node: DecompNode
  anchor: Element
}

/**
 * Without a level the heading falls back to “Total” and both share rows drop out. They also drop
 * out for a non-additive measure, whose members needn't sum to their parent. The “vs Parent” row
 * depends only on its own null check, so a delta of 0 still shows.
 */
export const NodeTooltip = ({ tree, level, node, anchor }: NodeTooltipProps) => (
  <HoverCard anchor={anchor} className="min-w-45 max-w-80">
    <div className="border-line border-b pb-1.5">
      <Caption>
        <span className="truncate">{level?.label ?? 'Total'}</span>
      </Caption>
      <p className="wrap-anywhere line-clamp-4 font-semibold text-base">{node.label}</p>
    </div>
    <HoverFact label={tree.measureLabel}>
      <b className={node.isNegative ? 'text-rose-fg' : undefined}>
        {writeNumber(formatDecompNumber(node.value, tree))}
      </b>
    </HoverFact>
    {level && !tree.isNonAdditive && (
      <>
        <HoverFact label="% of Parent">{formatPercentage(node.percentOfParent)}</HoverFact>
        <HoverFact label="% of Total">{formatPercentage(node.percentOfTotal)}</HoverFact>
      </>
    )}
    {node.vsParentDeltaPercent !== null && (
      <HoverFact label="vs Parent">{formatPercentage(node.vsParentDeltaPercent, true)}</HoverFact>
    )}
    <HoverFact label="Records">{formatCount(node.recordCount)}</HoverFact>
  </HoverCard>
)
