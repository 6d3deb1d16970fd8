export interface Spot {
  x: number
  y: number
}

/** Where the points of a trend lie in a box of that size; equal values at half its height. */
export const placeSparkline = (
  points: { value: number }[],
  width: number,
  height: number,
  [padX, padY]: [number, number] = [3, 3],
): Spot[] => {
  const min = points.reduce((least, { value }) => Math.min(least, value), Number.POSITIVE_INFINITY)
  const max = points.reduce((most, { value }) => Math.max(most, value), Number.NEGATIVE_INFINITY)
  return points.map(({ value }, index) => ({
    x: padX + (index / (points.length - 1)) * (width - 2 * padX),
    y: padY + (max === min ? 0.5 : (max - value) / (max - min)) * (height - 2 * padY),
  }))
}

export const writePoints = (spots: Spot[]): string =>
  spots.map(({ x, y }) => `${x.toFixed(2)},${y.toFixed(2)}`).join(' ')
