/*
 * Draws the connectors of one column into a single SVG that lies behind the cards and ignores the
 * pointer. The connector style picks a set of looks, and a node's state picks one of them. SVG
 * paints in document order, so the plain connectors come first, then the hovered one, then the
 * active one. The delays come from the same motion that the column gives its cards.
 */
import type { CSSProperties } from 'react'
import { play } from '@/frontend/insights/motion/entrance'
import type { DecompScene } from '@/frontend/insights/visuals/decomp/decompScene'
import { type DecompColors, resolveNodeBarColors } from '@/frontend/insights/visuals/decomp/nodeColors'
import {
  type DecompColumn,
  type DecompEdge,
  edgeTo,
} from '@/shared/insights/engine/decomp/computeDecompLayout'
import type { DecompNode } from '@/shared/insights/engine/decomp/decompTree'
import type { CardMotion } from './cards'

/** The opacity of the band, and the width and opacity of the curve. */
interface EdgeLook {
  band?: number
  curve?: [width: number, opacity: number]
}

/**
 * The line style has curves only. In the ribbon style a plain edge is just a band, and a hovered
 * or active edge gets a fainter band with a curve on it. `satisfies` checks the shapes but keeps
 * the exact keys, so a style can be looked up by name.
 */
const LOOKS = {
  line: { plain: { curve: [1.3, 0.65] }, hovered: { curve: [1.85, 0.72] }, active: { curve: [2.5, 0.96] } },
  ribbon: {
    plain: { band: 0.6 },
    hovered: { band: 0.28, curve: [1.4, 0.65] },
    active: { band: 0.24, curve: [2.2, 0.96] },
  },
} satisfies Record<string, Record<string, EdgeLook>>

/**
 * The warm accent needs all three: a direction from a smart split, a value that isn't negative,
 * and the active path colour mode. Otherwise the edge matches the node's bar.
 */
const activeColor = (node: DecompNode, colors: DecompColors): string =>
  node.smartDirection && !node.isNegative && colors.colorMode === 'active_path'
    ? colors.theme.warmAccent
    : resolveNodeBarColors(node, colors).accentCss

interface ConnectorProps {
  edge: DecompEdge
  look: EdgeLook
  color: string
  haloColor?: string
  /** Absent: the connector appears at once. */
  delayMs?: number
}

const Connector = ({ edge, look: { band, curve }, color, haloColor, delayMs }: ConnectorProps) => {
  // A delay of 0 still animates. Only an undefined delay leaves the animation out.
  const playing = (keyframes: string): CSSProperties | undefined =>
    delayMs === undefined ? undefined : play(keyframes, 220, delayMs)
  // A `pathLength` of 1 makes dash lengths count as fractions of the curve, so the same keyframes
  // fit short and long edges.
  const line = (stroke: string, width: number, opacity: number) => (
    <path
      d={edge.linePath}
      pathLength={1}
      stroke={stroke}
      strokeWidth={width}
      strokeOpacity={opacity}
      style={playing('decomp-edge-draw')}
    />
  )
  // The halo depends on a band, so the line style never shows one. It is drawn between band and
  // curve, and its width of 4.5 shows on both sides of the thinner curve.
  return (
    <>
      {band && <path d={edge.ribbonPath} fill={color} fillOpacity={band} style={playing('entrance-fade')} />}
      {band && haloColor && line(haloColor, 4.5, 0.22)}
      {curve && line(color, ...curve)}
    </>
  )
}

interface ConnectorsProps {
  scene: DecompScene
  column: DecompColumn
  nodes: DecompNode[]
  hoveredNodeId: string | undefined
  moves: boolean
  motion: CardMotion | undefined
}

/** Lines from the parent to each card. Those to the hovered and the active card are drawn on top. */
export const Connectors = ({
  scene: { config, colors },
  column,
  nodes,
  hoveredNodeId,
  moves,
  motion,
}: ConnectorsProps) => {
  const looks = LOOKS[config.connectorStyle]
  const { activeNode } = column.level
  // The active card is left out because it has its own look. The hovered card keeps its plain
  // connector underneath.
  const hovered = nodes.find(({ id, isActive }) => id === hoveredNodeId && !isActive)
  // The key on the active connector remounts it when another card becomes active, and so its
  // drawing animation runs again. While `moves` is set it animates even after the column's arrival
  // is over, then with no delay.
  return (
    <svg
      aria-hidden="true"
      fill="none"
      strokeLinecap="round"
      className="pointer-events-none absolute -z-10 size-px overflow-visible"
    >
      {nodes.map(
        (node) =>
          !node.isActive && (
            <Connector
              key={node.id}
              edge={edgeTo(column, node)}
              look={looks.plain}
              color={colors.theme.borderHairline}
              delayMs={motion?.delayMs}
            />
          ),
      )}
      {hovered && <Connector edge={edgeTo(column, hovered)} look={looks.hovered} color={colors.primaryCss} />}
      {activeNode && (
        <Connector
          key={activeNode.id}
          edge={edgeTo(column, activeNode)}
          look={looks.active}
          color={activeColor(activeNode, colors)}
          haloColor={activeNode.smartDirection && colors.theme.warmAccent}
          delayMs={moves ? (motion?.delayMs ?? 0) : undefined}
        />
      )}
    </svg>
  )
}
