import { wordsOf } from '@/shared/wordsOf'

export const SVG_NAMESPACE = 'http://www.w3.org/2000/svg'

const NAMESPACES: ReadonlyMap<string, string> = new Map([
  ['xmlns', SVG_NAMESPACE],
  ['xmlns:xlink', 'http://www.w3.org/1999/xlink'],
])

/** Names as they are written, found by their lower-case form. */
export const byLowerCase = (names: string): ReadonlyMap<string, string> =>
  new Map(wordsOf(names).map((name) => [name.toLowerCase(), name]))

const ALLOWED_ATTRIBUTES = byLowerCase(`xmlns xmlns:xlink version id class role aria-label aria-hidden viewBox
  preserveAspectRatio width height x y x1 y1 x2 y2 cx cy r rx ry dx dy d points transform fill fill-opacity
  fill-rule stroke stroke-width stroke-linecap stroke-linejoin stroke-miterlimit stroke-dasharray
  stroke-dashoffset stroke-opacity opacity color stop-color stop-opacity offset gradientUnits gradientTransform
  spreadMethod fx fy fr clip-path clip-rule clipPathUnits mask maskUnits maskContentUnits patternUnits
  patternContentUnits patternTransform filter filterUnits stdDeviation in in2 result mode type values
  flood-color flood-opacity font-family font-size font-weight font-style letter-spacing text-anchor
  dominant-baseline alignment-baseline display visibility vector-effect shape-rendering paint-order style href
  xlink:href`)

const LOCAL_FRAGMENT_RE = /^#[a-z_][\w.:-]*$/i
const SAFE_LOCAL_URL_RE = /^url\(\s*['"]?(#[a-z_][\w.:-]*)['"]?\s*\)$/i
const DANGEROUS_PROTOCOL_RE =
  /javascript|vbscript|livescript|mocha|data\s*:\s*(text\/html|application|image\/svg)/i
const EXTERNAL_URL_RE = /https?:|ftp:|file:|\/\//i
/** An escape can spell any word past these checks, and an image set names addresses without `url(`. */
const HIDDEN_REFERENCE_RE = /\\|image-set\(/i

const ENTITIES = new Map([
  ['&amp;', '&'],
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&quot;', '"'],
  ['&apos;', "'"],
])

const decodeReference = (reference: string): string => {
  if (reference[1] !== '#') return ENTITIES.get(reference.toLowerCase()) ?? reference
  if (reference[2] === 'X') return reference
  const code =
    reference[2] === 'x' ? Number.parseInt(reference.slice(3), 16) : Number.parseInt(reference.slice(2), 10)
  return code >= 1 && code <= 0x10ffff ? String.fromCodePoint(code) : ''
}

/** Decodes each reference once, as an XML parser does: the result isn't decoded again. */
export const decodeCharacterData = (text: string): string =>
  text.replace(/&(?:#x[\da-f]+;?|#\d+;?|(?:amp|lt|gt|quot|apos);)/gi, decodeReference)

/** Decodes one kind of reference after the other, so that the checks also see text that was escaped twice. */
const decodeXmlEntities = (text: string): string =>
  text.includes('&')
    ? [/&#x[\da-f]+;?/gi, /&#\d+;?/g, /&amp;/gi, /&(?:lt|gt|quot|apos);/gi].reduce(
        (decoded, kind) => decoded.replace(kind, decodeReference),
        text,
      )
    : text

/**
 * Removes the matches that have a closing sign, which is the pattern's group. The pattern must also match up
 * to the end of the text: if it failed there, it would search again from every opening sign, for minutes.
 */
export const removeClosed = (text: string, pattern: RegExp): string =>
  text.replace(pattern, (whole, ...closings) => (closings.slice(0, -2).some(Boolean) ? '' : whole))

const toLocalUrl = (_: string, content: string): string => {
  const target = content
    .trim()
    .replace(/^['"]|['"]$/g, '')
    .trim()
  return LOCAL_FRAGMENT_RE.test(target) ? `url(${target})` : 'none'
}

/** Style text that runs nothing and loads nothing; empty when none is left. */
export const sanitizeCss = (raw: string): string => {
  let css = removeClosed(decodeXmlEntities(raw), /\/\*.*?(\*\/|$)/gs)
  css = removeClosed(css, /@(?:import|charset|namespace)[^;{}]*(?:\{[^}]*(\})?|[^;]*(;)?)/gi)
  css = removeClosed(css, /expression\s*\([^)]*(\))?/gi)
  css = css.replace(/(?:-moz-binding|behavior)\s*:[^;{}]*;?/gi, '')
  // An address ends with a bracket or with the text.
  css = css.replace(/url\s*\(([^)]*)\)?/gi, toLocalUrl)
  if (DANGEROUS_PROTOCOL_RE.test(css) || /https?:\/\//i.test(css)) {
    css = css
      .replace(/(?:java|vb)script:[^;{}]*/gi, '')
      .replace(/https?:\/\/[^\s;{}'"]*/gi, '')
      .replace(/data\s*:[^;{}]*/gi, '')
  }
  return HIDDEN_REFERENCE_RE.test(css) ? '' : css.trim()
}

const sanitizeValue = (name: string, raw: string): string | undefined => {
  // A line break separates two numbers as a space does.
  const value = decodeXmlEntities(raw)
    .replace(/\p{Cc}/gu, (control) => ('\t\n\r'.includes(control) ? ' ' : ''))
    .trim()
  const compact = value.replace(/\s+/g, '')
  if (DANGEROUS_PROTOCOL_RE.test(compact)) return undefined
  if (NAMESPACES.has(name)) return NAMESPACES.get(name)
  if (name.endsWith('href')) return LOCAL_FRAGMENT_RE.test(value) ? value : undefined
  if (name === 'style') return sanitizeCss(value) || undefined
  if (/url\s*\(/i.test(value)) {
    const fragment = SAFE_LOCAL_URL_RE.exec(value)?.[1]
    return fragment && `url(${fragment})`
  }
  return EXTERNAL_URL_RE.test(compact) || HIDDEN_REFERENCE_RE.test(compact) ? undefined : value
}

/** The name and value to write; null for an attribute that is dropped. */
export const sanitizeAttribute = (
  rawName: string,
  rawValue: string,
): [name: string, value: string] | null => {
  const name = ALLOWED_ATTRIBUTES.get(rawName.toLowerCase())
  const value = name && sanitizeValue(name, rawValue)
  return name && value !== undefined ? [name, value] : null
}
