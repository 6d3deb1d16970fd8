import type { Point, Size } from '@/frontend/ui/overlay/place'
import { clamp } from '@/shared/clamp'

export type Box = Point & Size

interface Viewport extends Point {
  zoom: number
}

export const CARD_WIDTH = 216
export const TABLE_ROW_HEIGHT_EST_PX = 25
export const MIN_ZOOM = 0.55
export const MAX_ZOOM = 1.25

const HEADER_HEIGHT = 36
const FOOTER_HEIGHT = 26
const COMPACT_SCROLL_MAX_PX = 160
const LEFT_PAN_LIMIT = -40

export const maxCardHeight = (paneHeight: number): number => Math.max(200, paneHeight - 24)

/** How high a tall card's scrolling list may be, and the whole card once it is expanded. */
export const listHeights = (pinnedRows: number, cardLimit: number) => {
  const pinned = pinnedRows > 0 ? pinnedRows * (TABLE_ROW_HEIGHT_EST_PX + 2) + 14 : 0
  const rest = HEADER_HEIGHT + pinned + FOOTER_HEIGHT + 8
  const expanded = Math.max(84, cardLimit - rest)
  const compact = Math.min(COMPACT_SCROLL_MAX_PX, expanded)
  return { compact, expanded, canExpand: expanded > compact + 20, expandedCard: rest + expanded }
}

/** The nearest place at which a card shows from top to bottom. */
export const keepInSight = (
  { x, y }: Point,
  viewport: Viewport,
  paneHeight: number,
  cardHeight = Math.min(260, maxCardHeight(paneHeight)),
): Point => {
  const top = Math.ceil((8 - viewport.y) / viewport.zoom)
  const bottom = Math.floor((paneHeight - 10 - viewport.y) / viewport.zoom - cardHeight)
  return { x: Math.max(12, Math.round(x)), y: clamp(Math.round(y), top, Math.max(top, bottom)) }
}

const boundsOf = (cards: Box[]) => ({
  left: Math.min(...cards.map(({ x }) => x)),
  top: Math.min(...cards.map(({ y }) => y)),
  right: Math.max(...cards.map(({ x, width }) => x + width)),
  bottom: Math.max(...cards.map(({ y, height }) => y + height)),
})

/**
 * Shows all cards, hung from the top of the pane and as near its middle as panning allows. Of too many it shows the
 * first, or enough to see `newest`.
 */
export const fitCards = (cards: Box[], pane: Size, newest?: Box): Viewport => {
  const { left, top, right, bottom } = boundsOf(cards)
  const room = Math.min(pane.width / (right - left), pane.height / (bottom - top)) / 1.12
  const zoom = clamp(room, MIN_ZOOM, 1)
  const margin = Math.max(12, (pane.width - (right - left) * zoom) / 2)
  const showingNewest = newest ? pane.width - 24 - (newest.x + newest.width) * zoom : Infinity
  return {
    x: Math.round(Math.min(margin - left * zoom, -LEFT_PAN_LIMIT * zoom, showingNewest)),
    y: Math.round(12 - top * zoom),
    zoom,
  }
}

/** How far the canvas can be panned: always far enough to reach every card. */
export const panExtent = (cards: Box[], pane: Size): [[number, number], [number, number]] => {
  const { top, right, bottom } = boundsOf(cards)
  return [
    [LEFT_PAN_LIMIT, Math.min(-16, top - 24)],
    [Math.max(3400, right + 200), Math.max(pane.height / MIN_ZOOM, bottom) + 64],
  ]
}

/** The stretch on which a line runs below other cards. */
export interface Detour {
  left: number
  right: number
  y: number
}

/** A line between two cards would vanish behind those that stand between them at their height. */
export const findDetour = (from: Box, to: Box, cards: Box[]): Detour | undefined => {
  const span = boundsOf([from, to])
  const between = cards.filter(
    ({ x, y, width, height }) =>
      x >= from.x + from.width && x + width <= to.x && y < span.bottom && y + height > span.top,
  )
  if (between.length === 0) return undefined
  const { left, right, bottom } = boundsOf(between)
  return { left, right, y: bottom + 14 }
}
