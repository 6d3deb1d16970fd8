import { mixHex } from '@/shared/appearance/color'
import { getContrastingTextColor, getContrastRatio } from '@/shared/appearance/contrast'

/** Colours are pushed toward one of these to be readable on light or on dark ground. */
export const DARK_INK_TARGET = '#0A0E17'
export const LIGHT_INK_TARGET = '#F8FAFC'

export const PURE_WHITE = '#FFFFFF'
const PURE_BLACK = '#000000'

const pureTextOn = (bgHex: string): string => getContrastingTextColor(bgHex, PURE_BLACK, PURE_WHITE)

/** The colour of text on a filled accent. */
export const resolveAccessibleFg = (bgHex: string): string => {
  const ink = getContrastingTextColor(bgHex, DARK_INK_TARGET, PURE_WHITE)
  return getContrastRatio(ink, bgHex) >= 4.5 ? ink : pureTextOn(bgHex)
}

const HALVINGS = 16

/** Of the colours between two ends, the one nearest to `from` that passes; the far end is taken to pass. */
export const findNearestPassing = (
  from: number,
  to: number,
  colorAt: (position: number) => string,
  passes: (color: string) => boolean,
): string => {
  let [failing, passing] = [from, to]
  let best = colorAt(to)
  for (let step = 0; step < HALVINGS; step++) {
    const middle = (failing + passing) / 2
    const color = colorAt(middle)
    if (passes(color)) {
      best = color
      passing = middle
    } else {
      failing = middle
    }
  }
  return best
}

/** The foreground, moved toward the target just as far as the contrast with the background asks. */
export const ensureMinContrast = (
  fgHex: string,
  bgHex: string,
  targetHex: string,
  minRatio: number,
): string => {
  const passes = (color: string): boolean => getContrastRatio(color, bgHex) >= minRatio
  if (passes(fgHex)) return fgHex
  const best = findNearestPassing(0, 1, (share) => mixHex(fgHex, targetHex, share), passes)
  return passes(best) ? best : pureTextOn(bgHex)
}
