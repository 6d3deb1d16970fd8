import { truncateText } from './truncateText'

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
}

/** With the flag `u` the range of surrogates matches only halves that stand alone. */
const SPECIAL = /[&<>"']|[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

/** What XML forbids, such as a control character in a cell, becomes the replacement character. */
export const escapeXml = (text: string): string => text.replace(SPECIAL, (char) => ENTITIES[char] ?? '\uFFFD')

/** By their names in SVG. Numbers are written with at most two decimals; what is undefined is left out. */
export type SvgAttributes = Record<string, string | number | undefined>

/** Elements as this file writes them. They may be left out in place: `isShown && svgElement(…)`. */
export type SvgChildren = readonly (string | false | undefined)[]

const writeAttributes = (attributes: SvgAttributes): string =>
  Object.entries(attributes)
    .map(([name, value]) => {
      if (value === undefined) return ''
      return ` ${name}="${typeof value === 'number' ? Number(value.toFixed(2)) : escapeXml(value)}"`
    })
    .join('')

export const svgElement = (name: string, attributes: SvgAttributes, children?: SvgChildren): string =>
  children
    ? `<${name}${writeAttributes(attributes)}>${children.filter(Boolean).join('')}</${name}>`
    : `<${name}${writeAttributes(attributes)}/>`

const SVG_FONT_FAMILY =
  "-apple-system, BlinkMacSystemFont, 'Segoe UI', Inter, Roboto, Helvetica, Arial, sans-serif"

export interface SvgTextStyle {
  size: number
  fill: string
  weight?: number
  anchor?: 'middle' | 'end'
  /** The text is cut where it would take more. */
  room?: number
}

/** `more` holds any further attributes, and may name another font. */
export const svgText = (
  text: string,
  x: number,
  y: number,
  { anchor, size, weight, fill, room = Number.POSITIVE_INFINITY }: SvgTextStyle,
  more?: SvgAttributes,
): string =>
  svgElement(
    'text',
    {
      x,
      y,
      'text-anchor': anchor,
      'font-family': SVG_FONT_FAMILY,
      'font-size': size,
      'font-weight': weight,
      fill,
      ...more,
    },
    [escapeXml(fitSvgText(text, size, room))],
  )

/** In ems, and rather too wide than too narrow: the font depends on the machine that opens the picture. */
const estimateEms = (text: string): number =>
  [...text].reduce((sum, char) => {
    if (char >= '\u2E80' || /[MWmw@%…]/.test(char)) return sum + 0.98
    return sum + (/[\sijlI.,:;'|!()]/.test(char) ? 0.34 : /[a-z]/.test(char) ? 0.6 : 0.7)
  }, 0)

export const estimateSvgTextWidth = (text: string, size: number): number => estimateEms(text) * size

/** The text, cut where it would take more room than it has. */
export const fitSvgText = (text: string, size: number, room: number): string => {
  let fitted = text
  for (let length = Math.min(text.length, Math.ceil(room / size / 0.34)); length > 0; length--) {
    if (estimateSvgTextWidth(fitted, size) <= room) break
    fitted = truncateText(text, length)
  }
  return fitted
}

/** A whole document, and its size in pixels. */
export interface SvgPicture {
  svgMarkup: string
  width: number
  height: number
}

export const svgDocument = (width: number, height: number, lines: SvgChildren): SvgPicture => {
  const root = { xmlns: 'http://www.w3.org/2000/svg', width, height, viewBox: `0 0 ${width} ${height}` }
  const all = ['<?xml version="1.0" encoding="UTF-8"?>', `<svg${writeAttributes(root)}>`, ...lines, '</svg>']
  return { svgMarkup: all.filter(Boolean).join('\n'), width, height }
}
