/*
 * Draws a decomposition tree as a standalone SVG picture. `buildDecompSvgMarkup` takes the
 * geometry from `computeDecompLayout`, puts title, path and a rule into a band at the top, and
 * shifts the tree below it. The other functions each return markup for one piece, and all read
 * tree, config and colours from one `Drawing`. SVG paints in document order, so the order in which
 * the pieces are joined decides what covers what.
 */
import { describeCardShare } from '@/frontend/insights/visuals/decomp/decompScene'
import { colorOfLevel, type DecompColors } from '@/frontend/insights/visuals/decomp/nodeColors'
import { line, stroked } from '@/frontend/insights/visuals/pictureParts'
import { formatExportCount } from '@/shared/counts'
import type { DecompConfig } from '@/shared/insights/decompConfig'
import {
  cardRect,
  computeDecompLayout,
  type DecompColumn,
  type DecompRect,
  edgeTo,
} from '@/shared/insights/engine/decomp/computeDecompLayout'
import type { DecompNode, DecompTreeResult } from '@/shared/insights/engine/decomp/decompTree'
import { formatDecompNumber } from '@/shared/insights/engine/decomp/formatDecompNumber'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import { formatExportPercentage } from '@/shared/insights/numbers/formatExportNumber'
import {
  estimateSvgTextWidth,
  fitSvgText,
  type SvgAttributes,
  type SvgPicture,
  type SvgTextStyle,
  svgDocument,
  svgElement,
  svgText,
} from '@/shared/svgMarkup'

const FONT = "-apple-system, BlinkMacSystemFont, 'Inter', 'Segoe UI', Roboto, Helvetica, Arial, sans-serif"
/**
 * Must hold the title (baseline 24), the path (baseline 42) and the rule (52 to 54), because the
 * tree starts right below it.
 */
const HEADER_BAND = 56
const MARGIN = 24

interface Drawing extends DecompColors {
  tree: DecompTreeResult
  config: DecompConfig
}

/**
 * Translates the layout's `w` and `h` into SVG attributes. `look` is spread last, so it could
 * override the geometry.
 */
const rect = ({ x, y, w, h }: DecompRect, rx: number, look: SvgAttributes): string =>
  svgElement('rect', { x, y, width: w, height: h, rx, ...look })

/** Cut to its room, so that it neither leaves its box nor runs into its neighbour. */
const text = (
  content: string,
  x: number,
  y: number,
  style: SvgTextStyle & { room: number },
  more?: SvgAttributes,
): string => svgText(content, x, y, style, { 'font-family': FONT, ...more })

/**
 * Levels without an active node add no step. A node without a share of its parent, as in a tree of
 * averages, is written as its bare label.
 */
const buildBreadcrumbText = (tree: DecompTreeResult): string => {
  const steps = tree.levels.flatMap(({ activeNode: node }) => {
    if (!node) return []
    return node.percentOfParent === null
      ? node.label
      : `${node.label} (${formatExportPercentage(node.percentOfParent)})`
  })
  return [`${tree.root.label} (${formatDecompNumber(tree.root.value, tree, true)})`, ...steps].join('  ›  ')
}

/**
 * The sign comes first, then the "other" bucket, and only after these does the colour mode count.
 * A negative node is therefore rose in every mode.
 */
const resolveNodeAccentColor = (node: DecompNode, { colorMode, theme, primaryCss }: DecompColors): string => {
  if (node.isNegative) return theme.roseFg
  if (node.isOtherBucket) return theme.textMuted
  return {
    by_level: colorOfLevel(node, theme.series) ?? primaryCss,
    semantic: theme.mintFg,
    heat_intensity: node.barFraction >= 0.6 ? primaryCss : theme.warmAccent,
    active_path: node.isActive ? primaryCss : theme.textMuted,
  }[colorMode]
}

const drawColumnHeader = ({ header, level }: DecompColumn, { theme }: Drawing): string[] => {
  const badges = [
    { manual: '', high: ' · ★ High', low: ' · ★ Low' }[level.splitMode],
    level.locked ? ' · Locked' : '',
  ].join('')
  // The badges are measured first and the label is cut to what they leave, so a long field name
  // never pushes "Locked" out of the header. The 20 is the padding of 10 on both sides.
  const label = fitSvgText(level.label, 11, header.w - 20 - estimateSvgTextWidth(badges, 11))
  return [
    rect(header, 8, { fill: theme.workspaceSubtle, ...stroked(theme.borderSubtle, 1) }),
    text(label + badges, header.x + 10, header.y + 19, {
      size: 11,
      weight: 600,
      fill: theme.textPrimary,
      room: header.w,
    }),
  ]
}

const drawConnector = (
  column: DecompColumn,
  node: DecompNode,
  { config, theme, primaryCss }: Drawing,
): string[] => {
  const { isActive, isNegative, smartDirection } = node
  const { linePath, ribbonPath } = edgeTo(column, node)
  // Used for active connectors only. A negative value outranks a smart split, which outranks the
  // primary colour.
  const activeColor = isNegative ? theme.roseFg : smartDirection ? theme.warmAccent : primaryCss
  const color = isActive ? activeColor : theme.borderHairline
  const curve = (width: number, opacity?: number) =>
    svgElement('path', {
      d: linePath,
      fill: 'none',
      ...stroked(color, width, opacity),
      'stroke-linecap': 'round',
    })
  // In the line style the active edge differs only by width and opacity. In the ribbon style it
  // gets a curve on top of its band, while the others have just the band.
  if (config.connectorStyle === 'line') return [isActive ? curve(2.5, 0.95) : curve(1.4, 0.6)]
  const band = svgElement('path', { d: ribbonPath, fill: color, 'fill-opacity': isActive ? 0.26 : 0.32 })
  return isActive ? [band, curve(2)] : [band]
}

const drawRoot = (box: DecompRect, { tree, theme, primaryCss }: Drawing): string[] => {
  const { root } = tree
  const { y, w, h } = box
  const [x, room] = [box.x + 12, w - 24]
  // Below a height of 80 the baselines move closer together: 20 and 42 from the top instead of 24
  // and 50, and 10 from the bottom instead of 12.
  const isCompact = h < 80
  const valueFill = root.isNegative ? theme.roseFg : theme.textPrimary
  return [
    rect(box, 12, { fill: theme.workspaceSubtle, ...stroked(primaryCss, 2) }),
    rect({ x, y: y + 1, w: room, h: 3 }, 1.5, { fill: theme.warmAccent }),
    text(root.label, x, y + (isCompact ? 20 : 24), {
      size: 11,
      weight: 600,
      fill: theme.textSecondary,
      room,
    }),
    text(formatDecompNumber(root.value, tree, true), x, y + (isCompact ? 42 : 50), {
      size: 20,
      weight: 700,
      fill: valueFill,
      room,
    }),
    text(`${formatExportCount(root.recordCount)} rows`, x, y + h - (isCompact ? 10 : 12), {
      size: 10,
      weight: 500,
      fill: theme.textMuted,
      room,
    }),
  ]
}

/**
 * A bar grows from the left or, in a level with mixed signs, from the middle to either side. The
 * ground is drawn first so that the bar lies on it.
 */
const drawBar = (track: DecompRect, node: DecompNode, isCentred: boolean, drawing: Drawing): string[] => {
  const { theme } = drawing
  const fill = resolveNodeAccentColor(node, drawing)
  const ground = rect(track, 2.5, { fill: theme.borderSubtle, 'fill-opacity': 0.7 })
  const length = track.w * node.barFraction
  // A tiny value still gets a bar 2 wide, while zero shows the bare ground.
  if (!isCentred) {
    const look = { fill, 'fill-opacity': node.isActive ? 1 : 0.68 }
    return length > 0 ? [ground, rect({ ...track, w: Math.max(2, length) }, 2.5, look)] : [ground]
  }
  // Each sign has half the track. On a track of 160, a fraction of 0.5 gives a length of 80, so
  // the bar covers 40 to the left or right of the middle. The middle line comes last and stands
  // out by 1 above and below.
  const middle = track.x + track.w / 2
  return [
    ground,
    rect({ ...track, x: node.isNegative ? middle - length / 2 : middle, w: Math.max(1, length / 2) }, 2, {
      fill,
    }),
    line([middle, track.y - 1], [middle, track.y + track.h + 1], stroked(theme.textMuted, 1)),
  ]
}

const drawCard = (column: DecompColumn, node: DecompNode, drawing: Drawing): string[] => {
  const { tree, config, theme, primaryCss } = drawing
  const { isActive, isOtherBucket, percentOfTotal } = node
  const box = cardRect(column, node.rank)
  // A low card has smaller type and tighter baselines, so that label, share and bar still fit.
  const isCompact = box.h <= 48
  const [left, right, room] = [box.x + 10, box.x + box.w - 10, box.w - 20]
  const [firstLine, size] = isCompact ? [box.y + 16, 11] : [box.y + 20, 12]
  // Formatted before the label is drawn, because the label gets only the room that the value
  // leaves, less a gap of 6.
  const value = formatDecompNumber(node.value, tree, true)
  const ofTotal =
    config.showPercentOfTotal && percentOfTotal !== null && `${formatExportPercentage(percentOfTotal)} tot`
  // Parts that are switched off or have no percentage drop out here, so the dot only stands
  // between two real parts. If both are gone, no share line is drawn.
  const meta = [describeCardShare(node, tree, config), ofTotal].filter(Boolean).join(' · ')
  // Placed from the bottom edge: in a card 48 high the bar runs from 38 to 42.
  const track = { x: left, y: box.y + box.h - (isCompact ? 10 : 12), w: room, h: isCompact ? 4 : 5 }
  return [
    rect(box, 10, {
      fill: isActive ? theme.workspaceBg : theme.workspaceSubtle,
      stroke: isActive ? (node.smartDirection ? theme.warmAccent : primaryCss) : theme.borderSubtle,
      'stroke-width': isActive ? 1.75 : 1,
      'stroke-dasharray': isOtherBucket ? '4 3' : undefined,
    }),
    text(
      node.label,
      left,
      firstLine,
      {
        size,
        weight: isActive ? 700 : 500,
        fill: isOtherBucket ? theme.textSecondary : theme.textPrimary,
        room: room - estimateSvgTextWidth(value, size) - 6,
      },
      { 'font-style': node.rawValue === BLANK_LABEL ? 'italic' : undefined },
    ),
    text(value, right, firstLine, {
      anchor: 'end',
      size,
      weight: 700,
      fill: node.isNegative ? theme.roseFg : theme.textPrimary,
      room,
    }),
    meta &&
      text(meta, right, box.y + (isCompact ? 29 : 35), {
        anchor: 'end',
        size: 10,
        weight: 500,
        fill: theme.textSecondary,
        room,
      }),
    ...drawBar(track, node, column.level.hasMixedSigns, drawing),
  ]
}

/** The whole tree under its title and its path, whatever of it the screen shows. */
export const buildDecompSvgMarkup = (
  tree: DecompTreeResult,
  config: DecompConfig,
  colors: DecompColors,
  /** Absent where the title stands above the picture. */
  title: string | undefined,
): SvgPicture => {
  const drawing = { ...colors, tree, config }
  const { theme } = colors
  const {
    totalWidth: width,
    totalHeight,
    rootRect,
    columns,
  } = computeDecompLayout(tree, { density: config.density })
  // Rounded up, so a fractional layout height does not cut off the lowest edge.
  const height = Math.ceil(totalHeight + HEADER_BAND)
  const room = width - 2 * MARGIN
  const cards = columns.flatMap((column) => column.level.nodes.map((node) => ({ column, node })))
  // Inactive connectors go first, so the active path is painted over them where they cross.
  // `toSorted` returns a copy, and the cards keep their own order.
  const activeLast = cards.toSorted((a, b) => Number(a.node.isActive) - Number(b.node.isActive))
  // Connectors come before root and cards, which then cover their ends. Without a title the band
  // keeps its height, so the tree stays where it is.
  return svgDocument(width, height, [
    rect({ x: 0, y: 0, w: width, h: height }, 12, { fill: theme.workspaceBg }),
    title !== undefined &&
      text(title || `${tree.measureLabel} Decomposition`, MARGIN, 24, {
        size: 14,
        weight: 700,
        fill: theme.textPrimary,
        room,
      }),
    text(buildBreadcrumbText(tree), MARGIN, 42, { size: 11, weight: 500, fill: theme.textSecondary, room }),
    rect({ x: MARGIN, y: 52, w: room, h: 2 }, 1, { fill: theme.warmAccent }),
    svgElement('g', { transform: `translate(0, ${HEADER_BAND})` }, [
      ...columns.flatMap((column) => drawColumnHeader(column, drawing)),
      ...activeLast.flatMap(({ column, node }) => drawConnector(column, node, drawing)),
      ...drawRoot(rootRect, drawing),
      ...cards.flatMap(({ column, node }) => drawCard(column, node, drawing)),
    ]),
  ])
}
