/*
 * Sorts magnitudes into four levels by three thresholds, and records which values landed in each
 * level.
 */
import type { CalendarScaleMethod } from '@/shared/insights/calendarConfig'

/** The smallest and largest value that fell into a level. */
export interface CalendarLevelBound {
  level: number
  min: number
  max: number
}

interface IntensityClassifier {
  /** 1 to 4. */
  classify: (value: number) => number
  bounds: CalendarLevelBound[]
}

const QUARTERS = [0.25, 0.5, 0.75]

/**
 * Picks values that occur, without interpolating: for 1 to 9 the positions 2, 4 and 6 give 3, 5
 * and 7.
 */
const quartiles = (sorted: number[]): number[] =>
  QUARTERS.map((share) => sorted[Math.floor(share * (sorted.length - 1))] ?? 0)

/** Where many days have the same value, quartiles coincide and levels would go unused. */
const findThresholds = (sorted: number[], scaleMethod: CalendarScaleMethod): number[] => {
  if (scaleMethod === 'quantile') {
    const thresholds = quartiles(sorted)
    if (new Set(thresholds).size === QUARTERS.length) return thresholds
    const distinct = [...new Set(sorted)]
    // Four distinct values are the fewest that give three different quartiles.
    if (distinct.length > QUARTERS.length) return quartiles(distinct)
  }
  // Equal steps between the extremes, also for quantiles with too few distinct values.
  const [min = 0, max = 0] = [sorted[0], sorted.at(-1)]
  return QUARTERS.map((share) => min + share * (max - min))
}

export const buildPositiveClassifier = (
  values: number[],
  scaleMethod: CalendarScaleMethod,
): IntensityClassifier => {
  const sorted = values.toSorted((a, b) => a - b)
  const thresholds = findThresholds(sorted, scaleMethod)
  // A single distinct value has no spread to rank by and gets level 3.
  const classify =
    sorted[0] === sorted.at(-1)
      ? () => 3
      : (value: number) => 1 + thresholds.filter((threshold) => value > threshold).length
  const bounds: CalendarLevelBound[] = []
  // Ascending values never lower the level, so each level forms one run and its last value is its
  // maximum.
  for (const value of sorted) {
    const level = classify(value)
    const last = bounds.at(-1)
    if (last?.level === level) last.max = value
    else bounds.push({ level, min: value, max: value })
  }
  return { classify, bounds }
}
