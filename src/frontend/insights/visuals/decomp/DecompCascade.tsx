/*
 * Shows a decomposition tree as a single list: a card for the root, one button for the active node
 * of each level, and a footer with the extent of the tree. It keeps no state. The tree and the
 * colours come in with the scene, and a pressed node goes out through `onPick`, so it is up to the
 * parent to change the path.
 */
import { ArrowUpRight, Sparkles } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import type { DecompNode } from '@/shared/insights/engine/decomp/decompTree'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import { writeNumber } from '@/shared/typedValues'
import { type DecompScene, describeExtent, describeShare } from './decompScene'
import { labelLook, NodeBar, NodeValue } from './NodeParts'
import { resolveNodeBarColors } from './nodeColors'

/**
 * The share comes in as finished text because its source differs: the root is fixed at 100%, while
 * the members get theirs from `describeShare`. The least width of the text lets bars end at the
 * same place beside short and long shares.
 */
const BarLine = ({ node, background, share }: { node: DecompNode; background: string; share: string }) => (
  <span className="flex items-center gap-2">
    <NodeBar node={node} background={background} leastPercent={4} isThin />
    <span className="min-w-10 text-right text-2xs text-secondary tabular-nums">{share}</span>
  </span>
)

interface DecompCascadeProps {
  scene: DecompScene
  /**
   * Gets the active node of the level that was pressed. The root is not a button and is never
   * passed.
   */
  onPick: (node: DecompNode) => void
  /**
   * Without it the footer shows the extent alone, with no button for the full tree.
   */
  onRequestExpand?: () => void
}

/** For a tile too narrow for columns: the active path alone, each member under the one before. */
export const DecompCascade = ({ scene: { tree, colors }, onPick, onRequestExpand }: DecompCascadeProps) => {
  const { root, levels } = tree
  // A level without an active node renders nothing. Each level is set in 10 pixels further than
  // the one before, up to 40: position 0 gives 10, position 3 gives 40, and deeper ones stay there
  // so that names keep some room in a narrow tile. A member whose share is not known shows the
  // sign for a missing number instead.
  return (
    <>
      <div className="flex min-h-0 flex-1 flex-col gap-1.5 overflow-y-auto @max-[240px]:px-2 px-4 py-2">
        <div className="rounded-lg border border-accent/35 bg-surface-hover px-2.5 py-1.5">
          <div className="flex items-baseline justify-between gap-2">
            <Truncate className="font-semibold text-secondary text-sm">{root.label}</Truncate>
            <NodeValue node={root} tree={tree} className="text-lg" />
          </div>
          <BarLine
            node={root}
            background={root.isNegative ? colors.theme.roseFg : colors.primaryCss}
            share={formatPercentage(100)}
          />
        </div>
        {levels.map(
          ({ label, activeNode: node }, position) =>
            node && (
              <button
                key={node.id}
                type="button"
                title={`${label}: ${node.label}`}
                onClick={() => onPick(node)}
                className="rounded-lg border border-line bg-surface px-2.5 pt-1.5 pb-1 text-left text-sm transition-colors hover:border-hairline hover:bg-surface-hover"
                style={{ marginLeft: Math.min(position + 1, 4) * 10 }}
              >
                <span className="flex items-center gap-1.5">
                  <span aria-hidden="true" className="text-muted">
                    ↳
                  </span>
                  <span className={cx('truncate font-medium', labelLook(node))}>{node.label}</span>
                  {node.smartDirection && <Sparkles className="size-3 text-warm" />}
                  <NodeValue node={node} tree={tree} className="ml-auto" />
                </span>
                <BarLine
                  node={node}
                  background={resolveNodeBarColors(node, colors).barBackground}
                  share={writeNumber(describeShare(node, tree) ?? MISSING_NUMBER)}
                />
              </button>
            ),
        )}
      </div>
      <footer className="flex h-10 shrink-0 items-center justify-between gap-2 border-line border-t pr-2 pl-4 text-muted text-xs">
        <Truncate className="@max-[240px]:hidden">{describeExtent(tree)}</Truncate>
        {onRequestExpand && (
          <Button
            variant="soft"
            size="small"
            className="ml-auto"
            icon={ArrowUpRight}
            onClick={onRequestExpand}
          >
            Explore full tree
          </Button>
        )}
      </footer>
    </>
  )
}
