import { type CSSProperties, useEffect, useState } from 'react'
import { usePrefersReducedMotion } from '@/frontend/ui/prefersStill'
import './entrance.css'

/** How a host times the entrance of its visuals. */
export interface VisualMotion {
  animate: boolean
  delayMs: number
  /** A new number plays the entrance again. */
  epoch: number
  /** False until the visual is revealed. */
  revealReady: boolean
}

/** For a visual whose host doesn't time its entrance. */
export const OWN_MOTION: VisualMotion = {
  animate: true,
  delayMs: 0,
  epoch: 0,
  revealReady: true,
}

/** An entrance to play. Elements that use its epoch as their key play again in the next epoch. */
export type Entrance = Pick<VisualMotion, 'delayMs' | 'epoch'>

/** Undefined if the host asks for no entrance, or if the user prefers less motion. */
export const useEntrance = (motion: VisualMotion | undefined): Entrance | undefined => {
  const prefersReducedMotion = usePrefersReducedMotion()
  return motion?.animate && !prefersReducedMotion ? motion : undefined
}

/** Undefined once the entrance has ended: elements that are scrolled to later appear at once. */
export const useWhileEntering = (
  entrance: Entrance | undefined,
  durationMs: number,
): Entrance | undefined => {
  const [endedEpoch, setEndedEpoch] = useState<number>()
  const { epoch, delayMs = 0 } = entrance ?? {}
  useEffect(() => {
    if (epoch === undefined) return setEndedEpoch(undefined)
    const timer = setTimeout(() => setEndedEpoch(epoch), delayMs + durationMs)
    return () => clearTimeout(timer)
  }, [epoch, delayMs, durationMs])
  return epoch === endedEpoch ? undefined : entrance
}

export const ENTRANCE_CURVE = 'cubic-bezier(0.22, 1, 0.36, 1)'

/** The style that plays a visual's own keyframes. */
export const play = (keyframes: string, durationMs: number, delayMs = 0): CSSProperties => ({
  animation: `${keyframes} ${durationMs}ms ${ENTRANCE_CURVE} ${delayMs}ms backwards`,
})

/** The style with which an element comes in, `afterMs` into the entrance. */
export const enter = (
  entrance: Entrance | undefined,
  movement: 'fade' | 'pop' | 'lift' | 'grow' | 'wipe' | 'rise' | 'drop' | 'settle' | 'sweep' | 'pulse',
  durationMs: number,
  afterMs = 0,
  curve = ENTRANCE_CURVE,
): CSSProperties | undefined =>
  entrance && {
    animation: `entrance-${movement} ${durationMs}ms ${curve} ${entrance.delayMs + afterMs}ms backwards`,
  }
