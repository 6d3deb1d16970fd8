/** The system's wish for less motion, which style sheets follow by themselves. */
export const prefersStill = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches
