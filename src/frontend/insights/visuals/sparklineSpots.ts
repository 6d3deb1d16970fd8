import type { ScorecardSparklinePoint } from '@/shared/insights/engine/scorecard/buildSparklineFromDateRows'

const INSET = 3

/** Where the points lie in a box of that size; equal values at half its height. */
export const placeSparkline = (points: ScorecardSparklinePoint[], width: number, height: number) => {
  const values = points.map(({ value }) => value)
  const [min, max] = [Math.min(...values), Math.max(...values)]
  return values.map((value, index) => ({
    x: INSET + (index / (values.length - 1)) * (width - 2 * INSET),
    y: INSET + (max === min ? 0.5 : (max - value) / (max - min)) * (height - 2 * INSET),
  }))
}

export const writePoints = (spots: { x: number; y: number }[]): string =>
  spots.map(({ x, y }) => `${x.toFixed(2)},${y.toFixed(2)}`).join(' ')
