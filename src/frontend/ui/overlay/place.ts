/*
 * Pure geometry for floating parts: the caller measures anchor, part and window in one unit and
 * applies the result itself. The room on each side decides the side first, that side limits the
 * height, and only then is a position computed and clamped to the window.
 */
import { clamp } from '@/shared/clamp'

export interface Point {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

export type Side = 'top' | 'bottom' | 'left' | 'right'
export type Align = 'start' | 'center' | 'end'

export interface Placement {
  side: Side
  align: Align
  /** Distance to the anchor. */
  gap: number
}

const margin = 10

const opposite: Record<Side, Side> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' }

/**
 * With `end` or `center` a part longer than its anchor starts before it: anchor 500, length 80,
 * size 200 give 380 or 440.
 */
const aligned = (align: Align, start: number, length: number, size: number) =>
  align === 'start' ? start : align === 'end' ? start + length - size : start + (length - size) / 2

/**
 * Where a floating part goes: beside its anchor, on the other side when only that has the room, and always inside
 * the window. What is higher than `maxHeight` has to scroll.
 */
export const place = (anchor: Point & Size, size: Size, room: Size, { side, align, gap }: Placement) => {
  // Can be negative when the anchor lies near or beyond an edge.
  const free: Record<Side, number> = {
    top: anchor.y - gap - margin,
    bottom: room.height - anchor.y - anchor.height - gap - margin,
    left: anchor.x - gap - margin,
    right: room.width - anchor.x - anchor.width - gap - margin,
  }
  const vertical = side === 'top' || side === 'bottom'
  const needed = vertical ? size.height : size.width
  // Where neither side has the room the larger wins; a tie keeps the wanted side.
  const chosen = needed > free[side] && free[opposite[side]] > free[side] ? opposite[side] : side
  const maxHeight = vertical ? free[chosen] : room.height - 2 * margin
  const height = Math.min(size.height, maxHeight)
  // `top` needs the limited height, or a scrolling part would end up away from its anchor.
  const beside: Record<Side, number> = {
    top: anchor.y - gap - height,
    bottom: anchor.y + anchor.height + gap,
    left: anchor.x - gap - size.width,
    right: anchor.x + anchor.width + gap,
  }
  const x = vertical ? aligned(align, anchor.x, anchor.width, size.width) : beside[chosen]
  const y = vertical ? beside[chosen] : aligned(align, anchor.y, anchor.height, height)
  // The inner `Math.max` keeps the limits in order when the part is wider than the window, so its
  // start stays in sight.
  return {
    side: chosen,
    x: Math.round(clamp(x, margin, Math.max(margin, room.width - size.width - margin))),
    y: Math.round(clamp(y, margin, Math.max(margin, room.height - height - margin))),
    maxHeight,
  }
}
