/*
 * Counts from one number to another, fast at first and slower towards the end. The loop requests
 * one frame at a time, turns the time since the delay into a progress, and has
 * `interpolateAnimatedNumber` ease it into a value. It ends at progress 1 or when cancelled.
 */
import { clamp } from '@/shared/clamp'

const SHORTEST_MS = 16

const easeOutCubic = (t: number): number => 1 - (1 - clamp(t, 0, 1)) ** 3

export const interpolateAnimatedNumber = (
  from: number,
  to: number,
  rawProgress: number,
  snapInteger: boolean,
): number => {
  const eased = easeOutCubic(rawProgress)
  // Comes before the rounding, so a fractional target is reached exactly even with `snapInteger`.
  if (eased >= 1) return to
  const value = from + (to - from) * eased
  return snapInteger ? Math.round(value) : value
}

interface LoopRequest {
  from: number
  to: number
  durationMs: number
  delayMs: number
  snapInteger: boolean
  onUpdate: (value: number) => void
  requestFrame?: (callback: () => void) => number
  cancelFrame?: (frame: number) => void
  getNow?: () => number
}

/** Reports a value in each frame after the delay, the last exactly `to`. Returns what cancels it. */
export const startAnimatedNumberLoop = ({
  from,
  to,
  durationMs,
  delayMs,
  snapInteger,
  onUpdate,
  requestFrame = requestAnimationFrame,
  cancelFrame = cancelAnimationFrame,
  getNow = () => performance.now(),
}: LoopRequest): (() => void) => {
  const start = getNow() + Math.max(0, delayMs)
  let isCancelled = false
  const step = () => {
    if (isCancelled) return
    // Negative during the delay, when frames go on without a report. The minimum avoids dividing
    // by zero.
    const progress = (getNow() - start) / Math.max(SHORTEST_MS, durationMs)
    if (progress >= 0) onUpdate(interpolateAnimatedNumber(from, to, progress, snapInteger))
    if (progress < 1) frame = requestFrame(step)
  }
  // `requestFrame` must return before it calls `step`, which may assign `frame`.
  let frame = requestFrame(step)
  return () => {
    isCancelled = true
    cancelFrame(frame)
  }
}
