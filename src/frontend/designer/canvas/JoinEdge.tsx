/*
 * Draws one join as a line with an arrowhead and a pill that switches the join's type or removes
 * it. React Flow supplies the two ends, and the line's data says which join it is, which way the
 * arrow points and whether the line must take a detour. The pill edits the graph by join id, and
 * the changed join then comes back through the store as new data.
 */
import { BaseEdge, EdgeLabelRenderer, type EdgeProps, getBezierPath } from '@xyflow/react'
import { X } from 'lucide-react'
import { memo } from 'react'
import { editGraph } from '@/frontend/designer/visualQuery'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { cycleJoinType, removeJoin } from '@/shared/designer/graphEdits'
import type { QueryGraphJoin } from '@/shared/designer/queryGraphIr'
import type { Detour } from './canvasGeometry'
import type { JoinLine } from './flowRecords'

/**
 * How far the control points of a detour's curves reach sideways, in canvas units.
 */
const BEND = 48

/**
 * From a source at (100,200) with a lane from 300 to 500 at y 40, the curve's control points are
 * (148,200) and (252,40). The line runs level from 300 to 500, then bends to the target, and the
 * pill sits at (400,40).
 */
const getDetourPath = (
  { sourceX, sourceY, targetX, targetY }: Pick<EdgeProps, 'sourceX' | 'sourceY' | 'targetX' | 'targetY'>,
  { left, right, y }: Detour,
): [path: string, labelX: number, labelY: number] => [
  `M${sourceX},${sourceY} C${sourceX + BEND},${sourceY} ${left - BEND},${y} ${left},${y} H${right}` +
    ` C${right + BEND},${y} ${targetX - BEND},${targetY} ${targetX},${targetY}`,
  (left + right) / 2,
  y,
]

/** Most lines stay where they are while a card is dragged, and their pills need no drawing then. */
const JoinPill = memo(({ join, x, y }: { join: QueryGraphJoin; x: number; y: number }) => {
  const { id, joinType, cardinality = '1:∞' } = join
  return (
    <div
      className="nodrag nopan group/join -translate-1/2 pointer-events-auto absolute z-1001 flex h-5 items-center rounded-full border border-accent/50 bg-surface text-accent shadow-low"
      style={{ left: x, top: y }}
    >
      <Tooltip text={`Click to switch join type (${cardinality})`}>
        <button
          type="button"
          className="h-full rounded-full pr-px pl-1.5 font-semibold text-2xs"
          onClick={() => editGraph((ir) => cycleJoinType(ir, id))}
        >
          {joinType}
        </button>
      </Tooltip>
      <Tooltip text="Remove join">
        <button
          type="button"
          aria-label="Remove join"
          className="mr-0.5 grid size-3.5 place-items-center rounded-full opacity-45 transition hover:bg-rose hover:text-rose-fg focus-visible:opacity-100 group-hover/join:opacity-100"
          onClick={() => editGraph((ir) => removeJoin(ir, id))}
        >
          <X className="size-2.5 stroke-3" />
        </button>
      </Tooltip>
    </div>
  )
})

export const JoinEdge = ({ data, ...ends }: EdgeProps<JoinLine>) => {
  if (!data) return null
  // Both helpers put the path, label x and label y first and in that order, so one destructuring
  // serves either.
  const [path, x, y] = data.detour ? getDetourPath(ends, data.detour) : getBezierPath(ends)
  // LEFT keeps the rows of the table that the arrow leaves, wherever its card stands.
  const arrow = data.isReversed
    ? `M${ends.sourceX - 1},${ends.sourceY} l7,-4.5 v9 z`
    : `M${ends.targetX + 1},${ends.targetY} l-7,-4.5 v9 z`
  // The arrowhead is a triangle of its own, its tip one unit past the line's end: for a target at
  // x 300 the tip is at 301 and the base at 294. Reversed, it is mirrored at the source.
  return (
    <>
      <BaseEdge
        path={path}
        interactionWidth={0}
        strokeDasharray={data.join.joinType === 'CROSS' ? '4 4' : undefined}
      />
      <path d={arrow} className="fill-accent" />
      <EdgeLabelRenderer>
        <JoinPill join={data.join} x={x} y={y} />
      </EdgeLabelRenderer>
    </>
  )
}
