/** `headerType` is the line with the column's type, `mono` the face of numbers and NULL. */
export type GridFont = 'header' | 'headerType' | 'body' | 'mono'

/** The width of a text in whole pixels, or `atLeast` where it needs no more: that is mostly quicker to tell. */
export type MeasureText = (text: string, font: GridFont, atLeast?: number) => number

const FALLBACK_CHAR_WIDTHS: Record<GridFont, number> = {
  header: 6.45,
  headerType: 5.9,
  body: 6.15,
  mono: 7.2,
}

/** An estimate for where there is no canvas to measure with. */
export const estimateTextPx: MeasureText = (text, font, atLeast = 0) =>
  Math.max(atLeast, Math.ceil(text.length * FALLBACK_CHAR_WIDTHS[font]))
