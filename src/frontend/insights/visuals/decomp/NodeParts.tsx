/*
 * Small pieces for drawing a node: the look of its label, its formatted value and its bar. They
 * hold no state and take what they show from the node, with the tree needed only to format the
 * number.
 */
import type { CSSProperties } from 'react'
import { cx } from '@/frontend/ui/cx'
import type { DecompNode, DecompTreeResult } from '@/shared/insights/engine/decomp/decompTree'
import { formatDecompNumber } from '@/shared/insights/engine/decomp/formatDecompNumber'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import { writeNumber } from '@/shared/typedValues'

export const labelLook = ({ rawValue, isOtherBucket }: DecompNode): string =>
  cx(
    rawValue === BLANK_LABEL && 'pr-px italic',
    (rawValue === BLANK_LABEL || isOtherBucket) && 'text-secondary',
  )

interface NodeValueProps {
  node: DecompNode
  tree: DecompTreeResult
  className?: string
}

export const NodeValue = ({ node, tree, className }: NodeValueProps) => (
  <span className={cx('shrink-0 font-bold tabular-nums', className)}>
    <span className={cx(node.isNegative && 'text-rose-fg')}>
      {writeNumber(formatDecompNumber(node.value, tree, true))}
    </span>
  </span>
)

interface NodeBarProps {
  node: DecompNode
  background: string
  /** Its level has values of both signs. */
  isCentred?: boolean
  /** The least width of a bar that isn't zero. */
  leastPercent?: number
  isThin?: boolean
  /**
   * Spread last, so it can replace the computed position, width and background.
   */
  fillStyle?: CSSProperties
}

export const NodeBar = ({
  node,
  background,
  isCentred,
  leastPercent = 2,
  isThin,
  fillStyle,
}: NodeBarProps) => {
  const { barFraction, isNegative } = node
  // On a centred track each sign has half the width, so a fraction of 0.4 gives 20%. On a plain
  // one it gives 40%. The lower limit keeps a tiny value visible, and `leastPercent` counts only
  // on the plain track. A fraction of zero draws no bar at all.
  const width = isCentred ? Math.max(1.5, 50 * barFraction) : Math.max(leastPercent, 100 * barFraction)
  // Negative bars start left of the middle and grow towards it: 0.4 starts at 30% and ends at 50%.
  // Positive ones start at 50%.
  const left = isCentred ? 50 - (isNegative ? 50 * barFraction : 0) : 0
  return (
    <span className={cx('relative block min-w-0 flex-1 rounded-full bg-rail/70', isThin ? 'h-1' : 'h-1.25')}>
      {barFraction > 0 && (
        <span
          className="absolute inset-y-0 origin-left rounded-full opacity-(--presence) transition-[left,width,opacity] duration-200"
          style={{ left: `${left}%`, width: `${width}%`, background, ...fillStyle }}
        />
      )}
      {isCentred && <span className="absolute -inset-y-px left-1/2 w-px bg-muted" />}
    </span>
  )
}
