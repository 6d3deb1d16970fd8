import { useLayoutEffect, useRef, useState } from 'react'
import { startAnimatedNumberLoop } from './animatedNumber'

interface AnimatedNumberOptions {
  enabled: boolean
  durationMs?: number
  delayMs?: number
  /** A new number counts from zero again. */
  epoch?: number
}

/** The duration of a change to a new target within an epoch. */
const GLIDE_MS = 340

/** The number to show now. Returns the target itself if it isn't finite, or if counting is off. */
export const useAnimatedNumber = (
  target: number | null,
  { enabled, durationMs = 620, delayMs = 0, epoch = 0 }: AnimatedNumberOptions,
): number | null => {
  const isCounted = enabled && Number.isFinite(target)
  const [shown, setShown] = useState(isCounted ? 0 : target)
  const last = useRef<{ epoch: number; value: number | null }>(null)

  useLayoutEffect(() => {
    const show = (value: number | null) => {
      last.current = { epoch, value }
      setShown(value)
    }
    if (!isCounted || target === null) return show(target)
    const before = last.current?.epoch === epoch ? last.current : undefined
    const from = before?.value && Number.isFinite(before.value) ? before.value : 0
    if (from === target) return show(target)
    show(from)
    return startAnimatedNumberLoop({
      from,
      to: target,
      durationMs: before ? Math.min(durationMs, GLIDE_MS) : durationMs,
      delayMs: before ? 0 : delayMs,
      snapInteger: Number.isInteger(from) && Number.isInteger(target),
      onUpdate: show,
    })
  }, [target, isCounted, durationMs, delayMs, epoch])

  return isCounted ? shown : target
}
