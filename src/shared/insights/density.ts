/**
 * Lists the densities once, for runtime checks and the derived type.
 */
export const VALID_DENSITIES = ['comfortable', 'compact'] as const

export type Density = (typeof VALID_DENSITIES)[number]
