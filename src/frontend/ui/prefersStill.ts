import { useSyncExternalStore } from 'react'

const REDUCED_MOTION_QUERY = '(prefers-reduced-motion: reduce)'

/** The system's wish for less motion, which style sheets follow by themselves. */
export const prefersStill = (): boolean => matchMedia(REDUCED_MOTION_QUERY).matches

const watch = (onChange: () => void) => {
  const query = matchMedia(REDUCED_MOTION_QUERY)
  query.addEventListener('change', onChange)
  return () => query.removeEventListener('change', onChange)
}

/** The same, for a view that follows it while it is open. */
export const usePrefersReducedMotion = (): boolean => useSyncExternalStore(watch, prefersStill)
