import { clamp } from '@/shared/clamp'
import { keysOf } from '@/shared/keysOf'

/** The nearest number with so many decimals; half a step goes away from zero. */
export const roundTo = (value: number, decimals: number): number => Number(value.toFixed(decimals))

export const round2 = (value: number): number => roundTo(value, 2)

/** Picks the entries one after the other, and starts again after the last. */
export const pickInTurn = <T>(list: readonly T[], count: number): T => {
  const entry = list[count % list.length]
  if (entry === undefined) throw new Error('There is nothing to pick from.')
  return entry
}

/** Items to draw from by chance, with the running sums of their weights. */
export interface Weighted<T> {
  items: readonly T[]
  sums: readonly number[]
}

export const weighBy = <T>(items: readonly T[], weightOf: (item: T, at: number) => number): Weighted<T> => {
  let total = 0
  const sums = items.map((item, at) => {
    total += weightOf(item, at)
    return total
  })
  return { items, sums }
}

export const byWeight = <T extends { weight: number }>(items: readonly T[]): Weighted<T> =>
  weighBy(items, ({ weight }) => weight)

/** `weighted({ ACH: 52, Wire: 13 })` */
export const weighted = <Name extends string>(weights: Record<Name, number>): Weighted<Name> =>
  weighBy(keysOf(weights), (name) => weights[name])

const hashText = (text: string): number => {
  let hash = 0x811c9dc5
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193)
  return hash
}

export type Prng = ReturnType<typeof createPrng>

/**
 * Chance that a seed fixes on every machine: only integer arithmetic and square roots are used, which engines
 * may not round differently. Any change here changes the rows of every sample.
 */
export const createPrng = (seed: string) => {
  let state = hashText(seed)

  /** From 0 up to, but not including, 1. */
  const next = (): number => {
    state = (state + 0x6d2b79f5) | 0
    let bits = Math.imul(state ^ (state >>> 15), state | 1)
    bits ^= bits + Math.imul(bits ^ (bits >>> 7), bits | 61)
    return ((bits ^ (bits >>> 14)) >>> 0) / 2 ** 32
  }

  /** Both bounds are included. */
  const int = (min: number, max: number): number => min + Math.floor(next() * (max - min + 1))

  return {
    next,
    int,
    chance: (probability: number): boolean => next() < probability,
    pick: <T>(list: readonly T[]): T => pickInTurn(list, int(0, list.length - 1)),

    float: (min: number, max: number, decimals?: number): number => {
      const value = min + next() * (max - min)
      return decimals === undefined ? value : roundTo(value, decimals)
    },

    pickWeighted: <T>({ items, sums }: Weighted<T>): T => {
      const target = next() * (sums.at(-1) ?? 0)
      let low = 0
      let high = sums.length - 1
      while (low < high) {
        const middle = (low + high) >> 1
        if (pickInTurn(sums, middle) < target) low = middle + 1
        else high = middle
      }
      return pickInTurn(items, low)
    },

    /** A mode outside the bounds is moved to the nearer bound. */
    triangular: (min: number, mode: number, max: number): number => {
      const peak = clamp(mode, min, max)
      const draw = next()
      return draw * (max - min) < peak - min
        ? min + Math.sqrt(draw * (max - min) * (peak - min))
        : max - Math.sqrt((1 - draw) * (max - min) * (max - peak))
    },
  }
}

/** Somewhere near a latitude or longitude. */
export const jitterCoord = (rng: Prng, coord: number, amplitude = 0.08): number =>
  roundTo(coord + (rng.next() * 2 - 1) * amplitude, 4)
