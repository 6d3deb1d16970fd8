import type { MeasureText } from './optionParts'

/** In pixels: most letters in a chart's labels, and the dots after a cut name. */
const LETTER = 7
const DOTS = 12

const same = (name: string) => name

/** The library cuts a name that fills the width to the last pixel. */
export const fitsInto = (width: number, measure: MeasureText) => (name: string) => measure(name) <= width - 1

/**
 * Charts cut off the end of labels that are longer than `width`. Where different names would then look alike,
 * the returned function takes out their middle instead.
 */
export const tellApart = (
  names: readonly string[],
  width: number,
  measure: MeasureText,
): ((name: string) => string) => {
  const shown = new Set(names.map((name) => name.slice(0, (width - DOTS) / LETTER)))
  if (shown.size === new Set(names).size) return same
  const fits = fitsInto(width, measure)
  return (name) => {
    if (fits(name)) return name
    const letters = [...name]
    const shorten = (kept: number) =>
      `${letters.slice(0, Math.floor(kept / 2)).join('')}…${letters.slice(-Math.ceil(kept / 2)).join('')}`
    let kept = Math.min(letters.length - 1, Math.floor(width / 3))
    while (kept > 2 && !fits(shorten(kept))) kept--
    return shorten(kept)
  }
}
