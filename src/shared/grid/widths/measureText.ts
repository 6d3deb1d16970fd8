/** `headerType` is the line with the column's type, `mono` the face of numbers and NULL. */
export type GridFont = 'header' | 'headerType' | 'body' | 'mono'

/** The width of a text in whole pixels. */
export type MeasureText = (text: string, font: GridFont) => number

const FALLBACK_CHAR_WIDTHS: Record<GridFont, number> = {
  header: 6.45,
  headerType: 5.9,
  body: 6.15,
  mono: 7.2,
}

/** An estimate for where there is no canvas to measure with. */
export const estimateTextPx: MeasureText = (text, font) => Math.ceil(text.length * FALLBACK_CHAR_WIDTHS[font])
