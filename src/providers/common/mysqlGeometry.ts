/** The type names of columns that hold shapes. */
export const GEOMETRY_TYPES = [
  'geometry',
  'point',
  'linestring',
  'polygon',
  'multipoint',
  'multilinestring',
  'multipolygon',
  'geometrycollection',
]

/**
 * The general type is left out, as it names no shape. A shape's code is its place here plus one,
 * for both reading and writing, so the order of the list must stay.
 */
const [, ...SHAPES] = GEOMETRY_TYPES
/**
 * The codes 5 and 6 need no name: both directions treat them in their last branch, together with
 * 4.
 */
const [POINT, LINE, POLYGON, MULTIPOINT, COLLECTION] = [1, 2, 3, 4, 7]

/**
 * All readers below share `offset` and move it on, so they must be called in the order in which
 * the bytes lie. Bytes that end too early make the buffer throw, and `readGeometry` then gives the
 * value back as it came.
 */
const describeShape = (bytes: Buffer): string => {
  let offset = 0
  const readInteger = () => {
    offset += 4
    return bytes.readUInt32LE(offset - 4)
  }
  const readNumber = () => {
    offset += 8
    return bytes.readDoubleLE(offset - 8)
  }
  const readKind = () => {
    // Skips the mark of the byte order, which is always the same here.
    offset += 1
    return readInteger()
  }
  const readPosition = () => `${readNumber()} ${readNumber()}`
  // The count stands before the items and is read first, as `length` is evaluated before the first
  // `readItem`.
  const readList = (readItem: () => string): string => {
    const items = Array.from({ length: readInteger() }, readItem)
    return items.length ? `(${items.join(',')})` : ' EMPTY'
  }
  const readContent = (kind: number): string => {
    if (kind === POINT) return `(${readPosition()})`
    if (kind === LINE) return readList(readPosition)
    if (kind === POLYGON) return readList(() => readList(readPosition))
    if (kind === COLLECTION) return readList(readShape)
    // Each part of a multi-shape carries its own byte order mark and kind. They must be read even
    // for a MULTIPOINT, which doesn't use the kind, or the position would start five bytes early.
    return readList(() => {
      const part = readKind()
      return kind === MULTIPOINT ? readPosition() : readContent(part)
    })
  }
  const readShape = (): string => {
    const kind = readKind()
    return `${SHAPES[kind - 1]?.toUpperCase()}${readContent(kind)}`
  }

  // Four bytes with the SRID precede the shape; 0 is not written out.
  const system = readInteger()
  return system ? `SRID=${system};${readShape()}` : readShape()
}

/** A shape as the server stores it, in the text form that people and other programs know. */
export const readGeometry = (value: unknown): unknown => {
  if (!Buffer.isBuffer(value)) return value
  try {
    return describeShape(value)
  } catch {
    return value
  }
}

const encode = (size: number, write: (bytes: Buffer) => void): string => {
  const bytes = Buffer.alloc(size)
  write(bytes)
  return bytes.toString('hex')
}
const encodeInteger = (value: number) => encode(4, (bytes) => bytes.writeUInt32LE(value))
const encodeKind = (kind: number) => `01${encodeInteger(kind)}`

/** Throws where the text is no shape. */
const encodeShape = (text: string): string => {
  // Splits into words, numbers and single signs: `POINT(1 -2)` gives `POINT`, `(`, `1`, `-2`, `)`.
  const marks = text.match(/[a-z]+|[-+]?[\d.]+(?:e[-+]?\d+)?|\S/gi) ?? []
  let place = 0
  const next = () => marks[place++]?.toUpperCase() ?? ''
  const isNext = (mark: string) => marks[place]?.toUpperCase() === mark
  const take = (mark: string) => {
    if (next() !== mark) throw new Error(`No ${mark} in the shape`)
  }
  const encodeNumber = (): string => {
    // At the end of the text `next` gives an empty string, which `Number` would turn into 0; hence
    // the NaN.
    const value = Number(next() || Number.NaN)
    if (!Number.isFinite(value)) throw new Error('No number in the shape')
    return encode(8, (bytes) => bytes.writeDoubleLE(value))
  }
  const encodePosition = () => encodeNumber() + encodeNumber()
  const inParentheses = (encodeInside: () => string): string => {
    take('(')
    const inside = encodeInside()
    take(')')
    return inside
  }
  const encodeList = (encodeItem: () => string): string => {
    if (isNext('EMPTY')) {
      next()
      return encodeInteger(0)
    }
    return inParentheses(() => {
      const items = [encodeItem()]
      while (isNext(',')) {
        next()
        items.push(encodeItem())
      }
      return encodeInteger(items.length) + items.join('')
    })
  }
  const encodeContent = (kind: number): string => {
    if (kind === POINT) return inParentheses(encodePosition)
    if (kind === LINE) return encodeList(encodePosition)
    if (kind === POLYGON) return encodeList(() => encodeList(encodePosition))
    if (kind === COLLECTION) return encodeList(encodeWhole)
    // The multi-shapes stand three places behind their parts: 4 holds 1, 5 holds 2, 6 holds 3.
    const part = kind - MULTIPOINT + 1
    return encodeList(() => {
      // Takes both spellings, `MULTIPOINT(1 2)` and `MULTIPOINT((1 2))`.
      const content = kind === MULTIPOINT && !isNext('(') ? encodePosition() : encodeContent(part)
      return encodeKind(part) + content
    })
  }
  const encodeWhole = (): string => {
    // An unknown word is found at -1 and so becomes 0, which is no code.
    const kind = SHAPES.indexOf(next().toLowerCase()) + 1
    if (!kind) throw new Error('Not the name of a shape')
    return encodeKind(kind) + encodeContent(kind)
  }

  const shape = encodeWhole()
  if (place < marks.length) throw new Error('More than one shape')
  return shape
}

/** The shape as bytes, because the servers take no text for one. Undefined if the text describes no shape. */
export const writeGeometry = (text: string): string | undefined => {
  // Nine digits at most, so that the number fits into four bytes.
  const [, system = '0', shape = ''] = /^\s*(?:SRID=(\d{1,9});)?(.*)$/is.exec(text) ?? []
  try {
    // `POINT(1 2)` becomes 25 bytes: four for the SRID, one for the byte order, four for the kind
    // and sixteen for the two numbers.
    return `x'${encodeInteger(Number(system))}${encodeShape(shape)}'`
  } catch {
    return undefined
  }
}
