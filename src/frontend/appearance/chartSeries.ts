/*
 * Builds a chart palette from a brand's two colours for a light or a dark ground. The primary
 * leads, the accent follows if its hue is far enough away, and the next five hues are found by
 * turning the base hue through fixed offsets. Each helper adds to the same lists of used hues and
 * colours, so the order of the calls decides the result. The closing grey is only checked for
 * being a repeat.
 */
import type { ThemeToken, ThemeTokens } from '@/shared/appearance/themeTokens'
import { clamp } from '@/shared/clamp'
import { hexToHsl, hslToHex, hueDistance, wrapHue } from './colorArithmetic'
import { DARK_INK_TARGET, ensureMinContrast, LIGHT_INK_TARGET } from './colors/readableColor'

export type ChartSeriesColors = [string, string, string, string, string, string, string, string]

interface Tone {
  saturation: number
  lightness: number
}

type Range = [min: number, max: number]

/**
 * The ranges bound each calibrated tone; `inkTarget` is what a colour moves towards when its
 * contrast with the ground is below `minContrast`.
 */
interface SeriesMode {
  saturation: Range
  lightness: Range
  inkTarget: string
  minContrast: number
  /**
   * Replaces the brand's own lightness: #173F70 has about 0.26 and starts at 0.4 in light mode.
   */
  primaryLightness: number
  accentLightness: number
  /** The tones that the hues after the first two take in turn. */
  tones: [Tone, ...Tone[]]
  spareTone: Tone
  /** Leads the series of a brand whose primary has no hue. */
  neutralLead: string
  /**
   * Used as it stands, without the contrast step that the hues go through.
   */
  lastLightness: number
  spareLast: string
}

const tone = (saturation: number, lightness: number): Tone => ({ saturation, lightness })

const LIGHT: SeriesMode = {
  saturation: [0.54, 0.8],
  lightness: [0.34, 0.48],
  inkTarget: DARK_INK_TARGET,
  minContrast: 3.2,
  primaryLightness: 0.4,
  accentLightness: 0.44,
  tones: [tone(0.68, 0.39), tone(0.72, 0.44), tone(0.74, 0.36), tone(0.66, 0.46), tone(0.7, 0.41)],
  spareTone: tone(0.65, 0.42),
  neutralLead: '#1E293B',
  lastLightness: 0.46,
  spareLast: '#64748B',
}

const DARK: SeriesMode = {
  saturation: [0.58, 0.84],
  lightness: [0.58, 0.72],
  inkTarget: LIGHT_INK_TARGET,
  minContrast: 4.2,
  primaryLightness: 0.64,
  accentLightness: 0.66,
  tones: [tone(0.68, 0.64), tone(0.72, 0.68), tone(0.74, 0.62), tone(0.66, 0.7), tone(0.7, 0.65)],
  spareTone: tone(0.65, 0.65),
  neutralLead: '#E2E8F0',
  lastLightness: 0.66,
  spareLast: '#94A3B8',
}

/** Far apart first, so that a chart of three series has three plainly different colours. */
const HUE_OFFSETS = [120, 210, 55, 290, 165, 330, 85, 250, 30, 195]

/**
 * Compared with HSL saturation. #7F8081 has a hue of 210 on paper but a saturation under 0.01, so
 * to the eye it is a grey.
 */
const MIN_CHROMA = 0.12
const NEUTRAL_HUE = 215

/** Eight colours for charts that go with a primary and an accent: seven hues, then a grey. */
export const buildChartSeries = (
  primaryHex: string,
  accentHex: string,
  dark: boolean,
  bgHex: string,
): ChartSeriesColors => {
  const mode = dark ? DARK : LIGHT
  const primary = hexToHsl(primaryHex)
  const accent = hexToHsl(accentHex)
  const isPrimaryChromatic = primary.s >= MIN_CHROMA
  const isAccentChromatic = accent.s >= MIN_CHROMA
  // The primary's hue, else the accent's, else a slate hue when both are greys.
  const baseHue = isPrimaryChromatic ? primary.h : isAccentChromatic ? accent.h : NEUTRAL_HUE
  const usedHues: number[] = []
  const colors: string[] = []

  // The contrast step comes last and may shift the colour, so two different hues can still end up
  // equal. That is why callers also compare finished colours.
  const calibrate = (hue: number, { saturation, lightness }: Tone): string => {
    const color = hslToHex(hue, clamp(saturation, ...mode.saturation), clamp(lightness, ...mode.lightness))
    return ensureMinContrast(color, bgHex, mode.inkTarget, mode.minContrast)
  }

  const add = (color: string): string => {
    colors.push(color)
    return color
  }

  const addFirst = (): string => {
    // No hue is recorded here, so the second colour is free to take the base hue itself.
    if (!isPrimaryChromatic) return add(mode.neutralLead)
    usedHues.push(primary.h)
    return add(calibrate(primary.h, tone(Math.max(primary.s, 0.62), mode.primaryLightness)))
  }

  const addSecond = (): string => {
    // Hues 240 and 236 are too close: the second colour then takes 240 + 150, which wraps to 30.
    const isAccentApart = !isPrimaryChromatic || hueDistance(accent.h, primary.h) >= 28
    const [hue, saturation] =
      isAccentChromatic && isAccentApart
        ? [accent.h, Math.max(accent.s, 0.64)]
        : [wrapHue(isPrimaryChromatic ? baseHue + 150 : baseHue), 0.72]
    usedHues.push(hue)
    return add(calibrate(hue, tone(saturation, mode.accentLightness)))
  }

  // Copied because `shift` empties it. All calls of `addNext` draw on this one list, so an offset
  // once passed over isn't tried again.
  const offsets = [...HUE_OFFSETS]
  let slot = 0
  let spareAngle = 15

  const addNext = (): string => {
    for (let offset = offsets.shift(); offset !== undefined; offset = offsets.shift()) {
      const hue = wrapHue(baseHue + offset)
      // For #173F70 with #F5A623 the hues are about 213 and 37. Offset 210 lands near 63, less
      // than 26 from the accent, and is skipped.
      if (usedHues.some((used) => hueDistance(used, hue) < 26)) continue
      usedHues.push(hue)
      const color = calibrate(hue, mode.tones[slot % mode.tones.length] ?? mode.tones[0])
      if (colors.includes(color)) continue
      // Counts added colours only, so skipped offsets don't use up a tone.
      slot++
      return add(color)
    }
    // Once the offsets run out, only equal colours are refused, not near hues. The angle persists
    // between calls, and as 37 and 360 share no factor, it passes 360 different hues before one
    // returns.
    for (;;) {
      const color = calibrate(baseHue + spareAngle, mode.spareTone)
      spareAngle += 37
      if (!colors.includes(color)) return add(color)
    }
  }

  const addGrey = (): string => {
    const grey = hslToHex(baseHue, 0.16, mode.lastLightness)
    return colors.includes(grey) ? mode.spareLast : grey
  }

  // Elements are evaluated from left to right, which the shared lists rely on.
  return [addFirst(), addSecond(), addNext(), addNext(), addNext(), addNext(), addNext(), addGrey()]
}

type SeriesTokens = Pick<ThemeTokens, Extract<ThemeToken, `chartSeries${number}`>>

export const toSeriesTokens = (colors: ChartSeriesColors): SeriesTokens => ({
  chartSeries1: colors[0],
  chartSeries2: colors[1],
  chartSeries3: colors[2],
  chartSeries4: colors[3],
  chartSeries5: colors[4],
  chartSeries6: colors[5],
  chartSeries7: colors[6],
  chartSeries8: colors[7],
})
