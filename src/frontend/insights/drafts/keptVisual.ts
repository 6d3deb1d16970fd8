import type { VisualType } from '@/shared/insights/visualType'

/** A user who works with one of these goes on with it when another source is opened. */
const SUFFIXES = { pivot_grid: 'Pivot', decomp: 'Decomp', calendar: 'Activity', scorecard: 'Scorecard' }

export type KeptVisual = keyof typeof SUFFIXES

export const findKeptVisual = (visualType: VisualType | undefined): KeptVisual | undefined =>
  visualType && isKeptVisual(visualType) ? visualType : undefined

const isKeptVisual = (visualType: VisualType): visualType is KeptVisual => visualType in SUFFIXES

export const nameAfterSource = (sourceName: string, kept: KeptVisual): string =>
  `${sourceName} ${SUFFIXES[kept]}`
