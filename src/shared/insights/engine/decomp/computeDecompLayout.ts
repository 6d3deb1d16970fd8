/*
 * Works out where the cards of a breakdown go, and the SVG paths between them.
 * `computeDecompLayout` goes through the levels from left to right and stores for each column just
 * its first card and the distance between cards. `cardRect` and `edgeTo` derive the rest from such
 * a column when a card is drawn. Each column also keeps the rectangle of the card it hangs from,
 * which is the active card of an earlier column or the root.
 */
import { clamp } from '@/shared/clamp'
import type { Density } from '@/shared/insights/density'
import type { DecompLevel, DecompNode, DecompTreeResult } from './decompTree'

type DecompDensity = Density | 'tileMedium'

interface DecompDensityMetrics {
  columnWidth: number
  connectorGap: number
  rootCardHeight: number
  cardHeight: number
  cardGap: number
  headerHeight: number
  paddingX: number
  paddingY: number
}

// biome-ignore format: a table
const DECOMP_METRICS: Record<DecompDensity, DecompDensityMetrics> = {
  comfortable: { columnWidth: 224, connectorGap: 72, rootCardHeight: 84, cardHeight: 60, cardGap: 10, headerHeight: 44, paddingX: 24, paddingY: 20 },
  compact:     { columnWidth: 196, connectorGap: 52, rootCardHeight: 68, cardHeight: 46, cardGap: 8,  headerHeight: 38, paddingX: 18, paddingY: 16 },
  tileMedium:  { columnWidth: 176, connectorGap: 42, rootCardHeight: 60, cardHeight: 46, cardGap: 6,  headerHeight: 34, paddingX: 12, paddingY: 12 },
}

/** Behind the last column, for its split buttons. */
const TRAILING_ROOM = 48
const HEADER_BOX_HEIGHT = 30

/**
 * `x` and `y` are the top left corner.
 */
export interface DecompRect {
  x: number
  y: number
  w: number
  h: number
}

/** A level may have many thousand cards: `cardRect` and `edgeTo` place those that are drawn. */
export interface DecompColumn {
  level: DecompLevel
  header: DecompRect
  parentRect: DecompRect
  firstCard: DecompRect
  /** From the top of one card to the next. */
  pitch: number
}

export interface DecompLayoutResult {
  totalWidth: number
  totalHeight: number
  rootRect: DecompRect
  rootHeader: DecompRect
  columns: DecompColumn[]
}

interface LayoutOptions {
  density?: DecompDensity
  viewportHeight?: number
  /**
   * For a view that scrolls. Centred beside a very tall column, the other columns would be out of sight. So
   * they stay in the first view, or beside their parent where that lies further down.
   */
  keepsPathInView?: boolean
}

const round2 = (value: number): number => Math.round(value * 100) / 100

export const cardRect = ({ firstCard, pitch }: DecompColumn, rank: number): DecompRect => ({
  ...firstCard,
  y: round2(firstCard.y + rank * pitch),
})

export const computeDecompLayout = (
  { levels }: DecompTreeResult,
  { density = 'comfortable', viewportHeight = 420, keepsPathInView = false }: LayoutOptions = {},
): DecompLayoutResult => {
  const {
    columnWidth: w,
    connectorGap,
    rootCardHeight,
    cardHeight,
    cardGap,
    headerHeight,
    paddingX,
    paddingY,
  } = DECOMP_METRICS[density]
  const pitch = cardHeight + cardGap
  // There is no gap after the last card: three comfortable cards take 3 * 70 - 10 = 200. An empty
  // level would come out as minus one gap without the lower bound.
  const stackHeight = ({ nodes }: DecompLevel) => Math.max(0, nodes.length * pitch - cardGap)
  const top = headerHeight + paddingY
  // At least the root card's height, even if the viewport is smaller than the header and padding.
  const viewHeight = Math.max(rootCardHeight, viewportHeight - top - paddingY)
  const contentHeight = Math.max(viewHeight, ...levels.map(stackHeight))
  // A viewport of 420 with comfortable metrics has a view of 420 - 64 - 20 = 336 and its middle at
  // 64 + 168 = 232.
  const middle = top + (keepsPathInView ? viewHeight : contentHeight) / 2
  // `contentHeight` is no smaller than the root card or any stack, so the upper bound cannot fall
  // below `top`. A stack of 200 around 232 starts at 132; one that is taller than the view is
  // pushed down to `top`.
  const startAround = (centre: number, height: number) =>
    round2(clamp(centre - height / 2, top, top + contentHeight - height))
  const headerAt = (x: number) => ({ x, y: paddingY / 2, w, h: HEADER_BOX_HEIGHT })

  const rootRect = { x: paddingX, y: startAround(middle, rootCardHeight), w, h: rootCardHeight }
  let parentRect = rootRect
  const columns = levels.map((level, position): DecompColumn => {
    const x = paddingX + (position + 1) * (w + connectorGap)
    const parentCentre = parentRect.y + parentRect.h / 2
    // Follows the parent only once its centre lies below the first view.
    const centre = keepsPathInView && parentCentre > top + viewHeight ? parentCentre : middle
    const firstCard = { x, y: startAround(centre, stackHeight(level)), w, h: cardHeight }
    const column = { level, header: headerAt(x), parentRect, firstCard, pitch }
    // Must come after `column` is made, which needs the old parent. Without an active card the
    // next column hangs from the same parent as this one.
    if (level.activeNode) parentRect = cardRect(column, level.activeNode.rank)
    return column
  })
  return {
    totalWidth: 2 * paddingX + w + levels.length * (w + connectorGap) + TRAILING_ROOM,
    totalHeight: top + contentHeight + paddingY,
    rootRect,
    rootHeader: headerAt(paddingX),
    columns,
  }
}

/** Two SVG paths from a parent to a card: a curve, and a band that is as thick as the card's bar is long. */
export interface DecompEdge {
  linePath: string
  ribbonPath: string
}

export const edgeTo = (column: DecompColumn, { rank, barFraction }: DecompNode): DecompEdge => {
  const { parentRect: parent, level } = column
  const card = cardRect(column, rank)
  const lastRank = level.nodes.length - 1
  // Spreads the starts of the lines along the parent's edge, by at most 12 up and down. Three
  // cards start at -4, 0 and 4 from its centre. A single card starts at the centre, which also
  // avoids dividing by zero.
  const fan = lastRank > 0 ? Math.min(12, 2 * lastRank) * ((2 * rank) / lastRank - 1) : 0
  const [x1, y1] = [parent.x + parent.w, round2(parent.y + parent.h / 2 + fan)]
  const [x2, y2] = [card.x, round2(card.y + card.h / 2)]
  // The control points lie slightly past each other: across a gap of 72, each is 37.44 from its
  // own end.
  const [bend1, bend2] = [x1 + 0.52 * (x2 - x1), x2 - 0.52 * (x2 - x1)]
  // A bar fraction from 0 to 1 gives a thickness from 2.5 to 16.
  const targetThickness = round2(2.5 + 13.5 * barFraction)
  // Half thicknesses, to be laid off on both sides of the line. The band is narrower at the
  // parent: 16 at the card becomes 10.4, capped at 10.
  const [h1, h2] = [round2(clamp(0.65 * targetThickness, 2, 10)) / 2, targetThickness / 2]

  const at = (x: number, y: number) => `${round2(x)},${round2(y)}`
  const forth = (from: number, to: number) =>
    `M ${at(x1, from)} C ${at(bend1, from)} ${at(bend2, to)} ${at(x2, to)}`
  // Starts with a line instead of a move, so that it continues the path of `forth` and the two
  // close into one outline.
  const back = (from: number, to: number) =>
    `L ${at(x2, from)} C ${at(bend2, from)} ${at(bend1, to)} ${at(x1, to)}`
  // The upper edge runs to the card and the lower edge back to the parent.
  return { linePath: forth(y1, y2), ribbonPath: `${forth(y1 - h1, y2 - h2)} ${back(y2 + h2, y1 + h1)} Z` }
}
