import { clamp } from '@/shared/clamp'

export interface PaneLimits {
  min: number
  max: number
}

/** Which side of the splitter the sized pane lies on. */
export type PaneSide = 'before' | 'after'

/** The pane's size once the splitter has moved by so many pixels to the right or down. */
export const movedPane = (size: number, moved: number, side: PaneSide, limits: PaneLimits) =>
  clamp(Math.round(side === 'before' ? size + moved : size - moved), limits.min, limits.max)

const moves: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 }

/** The pane's size after a key, or nothing where the key means nothing to a splitter. */
export const keyedPane = (key: string, size: number, side: PaneSide, limits: PaneLimits) => {
  if (key === 'Home') return limits.min
  if (key === 'End') return limits.max
  const move = moves[key]
  return move === undefined ? undefined : movedPane(size, move * 16, side, limits)
}
