export interface XmlHandler {
  /** Names come without their prefix. An element that is empty is closed at once. */
  open?(name: string, attributes: string): void
  close?(name: string): void
  text?(text: string): void
}

const ENTITIES = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
])

const decodeEntity = (entity: string, name: string): string => {
  if (!name.startsWith('#')) return ENTITIES.get(name) ?? entity
  return String.fromCodePoint(Number(name.replace('#', '0')))
}

const decodeXml = (text: string): string =>
  text.includes('&') ? text.replace(/&(#?\w+);/g, decodeEntity) : text

/** A line break is one character, however it was written. A return that belongs to the text comes escaped. */
const evenLineEnds = (text: string): string => text.replaceAll('\r\n', '\n')

const patterns = new Map<string, RegExp>()

/** The value of an attribute, with or without a prefix. */
export const readAttribute = (attributes: string, name: string): string | undefined => {
  let pattern = patterns.get(name)
  if (!pattern) {
    pattern = new RegExp(`(?:^|[\\s:])${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)')`)
    patterns.set(name, pattern)
  }
  const match = pattern.exec(attributes)
  return match ? decodeXml(match[1] ?? match[2] ?? '') : undefined
}

/**
 * A value in quotes may hold the character that ends the tag. The name must match as a whole: otherwise a
 * long name without an end would be tried at every length.
 */
const TAG = /<(\/?)(?:[^\s:"'/>]*:)?([^\s:"'/>]+)(?![^\s:"'/>])([^"'>]*(?:"[^"]*"[^"'>]*|'[^']*'[^"'>]*)*)>/y

const COMMENT = '<!--'
const CDATA = '<![CDATA['
const LONGEST_PIECE = 1_000_000

/** Takes a text in any parts and tells the handler what stands in it. */
export const createXmlScanner = ({ open, close, text }: XmlHandler): ((part: string) => void) => {
  let rest = ''

  /** Returns where the next piece begins, or -1 if the rest of this one is still to come. */
  const readPiece = (source: string, start: number): number => {
    if (source.startsWith(COMMENT, start)) return findAfter(source, '-->', start)
    if (source.startsWith(CDATA, start)) {
      const end = findAfter(source, ']]>', start)
      if (end >= 0) text?.(source.slice(start + CDATA.length, end - 3))
      return end
    }
    if (source.startsWith('<?', start) || source.startsWith('<!', start)) return findAfter(source, '>', start)
    TAG.lastIndex = start
    const match = TAG.exec(source)
    if (!match) return -1
    const [, slash, name = '', attributes = ''] = match
    if (slash) close?.(name)
    else {
      open?.(name, attributes)
      if (attributes.endsWith('/')) close?.(name)
    }
    return TAG.lastIndex
  }

  return (part) => {
    const source = rest + part
    let position = 0
    for (;;) {
      const start = source.indexOf('<', position)
      if (start < 0) break
      if (start > position) text?.(decodeXml(evenLineEnds(source.slice(position, start))))
      position = start
      const end = readPiece(source, start)
      if (end < 0) break
      position = end
    }
    rest = source.slice(position)
    if (rest.length > LONGEST_PIECE) throw new Error('The file holds a tag without an end')
  }
}

const findAfter = (source: string, mark: string, start: number): number => {
  const position = source.indexOf(mark, start)
  return position < 0 ? -1 : position + mark.length
}
