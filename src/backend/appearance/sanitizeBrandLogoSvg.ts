/*
 * Turns the text of an SVG file into new markup built only from listed elements and checked
 * attributes. The input is first refused or stripped of declarations and comments, then cut into
 * tokens one at a time, and each token goes to a writer that holds the open elements and the
 * output so far. Once the tokens run out, the writer closes what is still open, and the result
 * must pass three more checks before it is returned. Every refusal is a thrown error, so a
 * half-written result never gets out.
 */
import {
  byLowerCase,
  decodeCharacterData,
  removeClosed,
  SVG_NAMESPACE,
  sanitizeAttribute,
  sanitizeCss,
} from './svgValues'

const MAX_SVG_BYTES = 2 * 1024 * 1024

/** Every other element is dropped with all that is in it. */
const ALLOWED_ELEMENTS = byLowerCase(`svg g defs title desc symbol use path circle ellipse rect line polyline
  polygon text tspan linearGradient radialGradient stop clipPath mask pattern filter feGaussianBlur feOffset
  feBlend feColorMatrix feMerge feMergeNode feDropShadow style`)
/**
 * At least one of these must be written for the logo to count as a picture; groups, gradients and
 * definitions alone don't suffice.
 */
const GRAPHICS_ELEMENTS = byLowerCase('use path circle ellipse rect line polyline polygon text')
/**
 * Text is kept only when the innermost open element is one of these, or when it belongs to a
 * style.
 */
const TEXT_ELEMENTS = byLowerCase('text tspan title desc')

/** A second look at the result, should the rewriting have let something through. */
const FORBIDDEN = [
  /<(?:script|foreignobject|iframe|object|embed|audio|video|animate[a-z]*)\b/i,
  /\son[a-z]+\s*=/i,
  /javascript:|vbscript:|data:text\/html|@import\b/i,
  /<!\s*(?:doctype|entity)/i,
  /url\(\s*(?:['"]\s*)?(?:https?:|\/\/|data:)/i,
]

/**
 * Writes a logo anew from what is known to be harmless, or throws the reason why it can't. No XML parser is involved,
 * so nothing that the document names is ever read.
 */
export const sanitizeBrandLogoSvg = (input: string): string => {
  const writer = new SvgWriter()
  for (const token of scan(prepare(input))) writer.take(token)
  const output = writer.finish()
  // Markup after the root ends up after `</svg>` and fails here, as does a self-closing root,
  // which has no closing tag.
  if (!output.startsWith('<svg') || !output.endsWith('</svg>')) {
    throw new Error('SVG logo could not be sanitized into a valid <svg> document.')
  }
  if (!writer.hasGraphics) throw new Error('SVG logo contains no safe vector graphics after sanitization.')
  if (FORBIDDEN.some((pattern) => pattern.test(output))) {
    throw new Error('SVG logo failed post-sanitization security verification.')
  }
  return output
}

const prepare = (input: string): string => {
  if (!input) throw new Error('SVG logo file is empty.')
  // Counts UTF-8 bytes, which can be more than the string's length: an `é` counts as two.
  if (Buffer.byteLength(input) > MAX_SVG_BYTES)
    throw new Error('SVG logo exceeds the 2 MB maximum file size limit.')
  if (input.includes('\0')) throw new Error('SVG logo contains invalid binary null bytes.')
  // Tested before comments are removed, so a declaration inside a comment is refused too.
  if (/<!\s*(?:doctype|entity|element|attlist|notation)/i.test(input)) {
    throw new Error('SVG logo contains disallowed DOCTYPE/ENTITY declarations (blocked for XXE security).')
  }
  if (/<\?\s*xml-stylesheet/i.test(input)) {
    throw new Error('SVG logo contains disallowed xml-stylesheet processing instructions.')
  }
  // Comments must go before scanning, since the scanner would end one at its first `>` and read
  // the rest as content. Trimming also takes a byte-order mark, so the root must now come first.
  const text = removeClosed(removeClosed(input, /<\?xml.*?(\?>|$)/gis), /<!--.*?(-->|$)/gs).trim()
  if (!/^<svg\b/i.test(text))
    throw new Error('Logo file is not a valid SVG document (missing root <svg> element).')
  return text
}

type OpeningTag = { kind: 'open'; name: string; attributes: string; isSelfClosing: boolean }

/** Names are in lower case. */
type Token = { kind: 'text' | 'cdata'; text: string } | { kind: 'close'; name: string } | OpeningTag

function* scan(svg: string): Generator<Token> {
  let cursor = 0
  while (cursor < svg.length) {
    const start = svg.indexOf('<', cursor)
    if (start !== cursor) yield { kind: 'text', text: svg.slice(cursor, start < 0 ? undefined : start) }
    if (start < 0) return
    // Looked for before ordinary tags because such a section may hold `<` and `>` as plain text.
    if (svg.startsWith('<![CDATA[', start)) {
      const end = svg.indexOf(']]>', start)
      if (end < 0) throw new Error('Malformed CDATA section in SVG logo.')
      yield { kind: 'cdata', text: svg.slice(start + '<![CDATA['.length, end) }
      cursor = end + ']]>'.length
    } else {
      const end = findTagEnd(svg, start)
      const tag = parseTagChunk(svg.slice(start + 1, end).trim())
      if (tag) yield tag
      cursor = end + 1
    }
  }
}

const findTagEnd = (svg: string, start: number): number => {
  for (let at = start + 1; at < svg.length; at++) {
    const character = svg[at]
    if (character === '>') return at
    if (character === '"' || character === "'") at = svg.indexOf(character, at + 1)
    // Must come before the loop's increment, which would turn the -1 of a missing closing quote
    // into 0 and start the search over.
    if (at < 0) break
  }
  throw new Error('Malformed SVG logo: unclosed XML tag.')
}

const parseTagChunk = (chunk: string): Token | null => {
  const [head, slash, rawName] = /^(\/\s*)?([a-z_][\w.:-]*)/i.exec(chunk) ?? []
  // Leftovers such as `<!` or `<?` have no name and are skipped without a token.
  if (!head || !rawName) return null
  const name = rawName.toLowerCase()
  if (slash) return { kind: 'close', name }
  const isSelfClosing = chunk.endsWith('/')
  return {
    kind: 'open',
    name,
    attributes: chunk.slice(head.length, isSelfClosing ? -1 : undefined),
    isSelfClosing,
  }
}

/**
 * The value lands in the group for its kind of quoting, or in none for a bare name, which then
 * counts as empty.
 */
const ATTRIBUTE_RE = /([a-z_:][\w.:-]*)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'=<>`]+)))?/gi

/**
 * The ampersand goes first, or `<` would end up as `&amp;lt;`.
 */
const escapeXmlText = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

const escapeXmlAttr = (text: string): string => escapeXmlText(text).replaceAll('"', '&quot;')

const writeAttributes = ({ name, attributes }: OpeningTag): string => {
  if (!attributes && name !== 'svg') return ''
  const kept = new Map<string, string>()
  for (const [, rawName = '', double, single, bare] of attributes.matchAll(ATTRIBUTE_RE)) {
    const attribute = sanitizeAttribute(rawName, double ?? single ?? bare ?? '')
    // The first accepted value wins, whatever its case: `ID=a id="b"` gives `id="a"`. A dropped
    // value doesn't block a later one.
    if (attribute && !kept.has(attribute[0])) kept.set(...attribute)
  }
  const namespace = name === 'svg' && !kept.has('xmlns') ? ` xmlns="${SVG_NAMESPACE}"` : ''
  return namespace + Array.from(kept, ([key, value]) => ` ${key}="${escapeXmlAttr(value)}"`).join('')
}

/**
 * Builds the output from tokens in document order. `open` and `openCount` must change together,
 * because closing relies on the count to know that a name is on the stack.
 */
class SvgWriter {
  hasGraphics = false
  private hasRoot = false
  private output = ''
  private readonly open: string[] = []
  /** Spares a stray closing tag the search through all open elements. */
  private readonly openCount = new Map<string, number>()
  /**
   * How many elements deep the writer is inside a dropped one; zero means that tokens are being
   * written.
   */
  private dropDepth = 0
  /** The text of the style element that is being collected. */
  private style: string | null = null

  take(token: Token): void {
    // Names aren't compared here. For `<foreignObject><p><b/></p></foreignObject>` the depth goes
    // 1, 2, 2, 1, 0.
    if (this.dropDepth > 0) {
      if (token.kind === 'close') this.dropDepth--
      if (token.kind === 'open' && !token.isSelfClosing) this.dropDepth++
    } else if (token.kind === 'open') this.openElement(token)
    else if (token.kind === 'close') this.closeElement(token.name)
    else if (this.style !== null) this.style += token.text
    else if (token.kind === 'text' && TEXT_ELEMENTS.has(this.open.at(-1) ?? '')) {
      this.output += escapeXmlText(decodeCharacterData(token.text))
    }
  }

  finish(): string {
    while (this.open.length > 0) this.closeInnermost()
    return this.output
  }

  private openElement(tag: OpeningTag): void {
    const { name, isSelfClosing } = tag
    const written = ALLOWED_ELEMENTS.get(name)
    if (!written || (name === 'svg' && this.hasRoot)) {
      // A self-closing tag has no content to skip and no closing tag that would bring the depth
      // back to zero.
      if (!isSelfClosing) this.dropDepth = 1
      return
    }
    this.hasRoot ||= name === 'svg'
    this.hasGraphics ||= GRAPHICS_ELEMENTS.has(name)
    // A style is written only when its text is complete and cleaned, and its attributes are left
    // out.
    if (name !== 'style') this.output += `<${written}${writeAttributes(tag)}${isSelfClosing ? '/>' : '>'}`
    if (isSelfClosing) return
    if (name === 'style') this.style = ''
    this.open.push(name)
    this.count(name, 1)
  }

  /**
   * Closing an outer element closes everything inside it first, so `<g><style>a{}</g>` ends the
   * style and then the group. A name that isn't open is ignored; without that check the loop would
   * never meet it and never end. If another element was opened inside a style, only the collected
   * text is written and both stay open.
   */
  private closeElement(name: string): void {
    if (name === 'style' && this.style !== null && this.open.at(-1) !== 'style') this.finishStyle()
    else if (this.openCount.get(name)) while (this.closeInnermost() !== name);
  }

  private closeInnermost(): string {
    const name = this.open.pop() ?? ''
    this.count(name, -1)
    if (name === 'style') this.finishStyle()
    else this.output += `</${ALLOWED_ELEMENTS.get(name)}>`
    return name
  }

  /**
   * Does nothing more when the text was already written, since `style` is null by then. Escaping
   * keeps a `</style>` from a CDATA section as text instead of ending the element.
   */
  private finishStyle(): void {
    const css = this.style && sanitizeCss(this.style)
    if (css) this.output += `<style>${escapeXmlText(css)}</style>`
    this.style = null
  }

  private count(name: string, change: number): void {
    this.openCount.set(name, (this.openCount.get(name) ?? 0) + change)
  }
}
