import { TYPES } from './storedValues'

const PAGE_BYTES = 4096
const DEFINITION_PAGE = 2
/** The length of the header of each further page, which isn't part of the definition. */
const PAGE_HEAD_BYTES = 8
const VERSION_AT = 0x14

const ENTRY_BYTES = 25
const CALCULATED = 0xc0

const KNOWN_TYPES = new Set<number>(Object.values(TYPES))

export interface DeclaredColumn {
  type: number
  isCalculated: boolean
}

/** The reader refuses tables with such columns, or reads wrong values from them. */
const isMisread = ({ type, isCalculated }: DeclaredColumn): boolean =>
  isCalculated || !KNOWN_TYPES.has(type) || type === TYPES.multiValue || type === TYPES.extendedDateTime

/** The parts of the file that hold a table's definition. None if the pages are encoded or too old. */
const findDefinition = (content: Buffer, firstPage: number): Buffer[] => {
  const parts: Buffer[] = []
  let number = content[VERSION_AT] === 0 ? 0 : firstPage
  const seen = new Set([0])
  while (!seen.has(number)) {
    seen.add(number)
    const page = content.subarray(number * PAGE_BYTES, (number + 1) * PAGE_BYTES)
    if (page[0] !== DEFINITION_PAGE || page[1] !== 1) return []
    parts.push(page.subarray(parts.length ? PAGE_HEAD_BYTES : 0))
    number = page.readUInt32LE(4)
  }
  return parts
}

/**
 * Declares the columns that the reader would misread as binary, in the file's copy in memory, so that it
 * returns their bytes. Returns how each changed column was declared before, and undefined for the others.
 */
export const declareMisreadAsBinary = (
  content: Buffer,
  firstPage: number,
): (DeclaredColumn | undefined)[] => {
  const parts = findDefinition(content, firstPage)
  if (parts.length === 0) return []
  const definition = Buffer.concat(parts)
  const entriesAt = 63 + 12 * definition.readUInt32LE(51)
  const entries = Array.from({ length: definition.readUInt16LE(45) }, (_, index) =>
    definition.subarray(entriesAt + index * ENTRY_BYTES, entriesAt + (index + 1) * ENTRY_BYTES),
  )
  const columns = entries
    .sort((a, b) => a.readUInt16LE(5) - b.readUInt16LE(5))
    .map((entry) => {
      const column = {
        type: entry.readUInt8(0),
        isCalculated: (entry.readUInt8(16) & CALCULATED) === CALCULATED,
      }
      if (!isMisread(column)) return undefined
      // A long value has no size of its own, and may lie on other pages.
      const isLong = column.isCalculated && (column.type === TYPES.memo || entry.readUInt16LE(23) === 0)
      entry.writeUInt8(isLong ? TYPES.longBinary : TYPES.binary)
      return column
    })

  let at = 0
  for (const part of parts) at += definition.copy(part, 0, at)
  return columns
}

const NAME_LIST = 0x80

/** Pieces that begin with their own length, in so many bytes. */
function* readPieces(data: Buffer, lengthBytes: number): Generator<Buffer> {
  for (let at = 0; at + lengthBytes <= data.length; ) {
    const length = data.readUIntLE(at, lengthBytes)
    if (length < lengthBytes) return
    yield data.subarray(at + lengthBytes, at + length)
    at += length
  }
}

/** The value types of calculated columns, by column name. Their declared types are wider. */
export const readResultTypes = (properties: Buffer): Map<string, number> => {
  const types = new Map<string, number>()
  const names: string[] = []
  for (const block of readPieces(properties.subarray(4), 4)) {
    const body = block.subarray(2)
    if (block[0] === NAME_LIST) {
      for (let at = 0; at + 2 <= body.length; at += 2 + body.readUInt16LE(at)) {
        names.push(body.toString('utf16le', at + 2, at + 2 + body.readUInt16LE(at)))
      }
    } else if (body.length > 6) {
      const valuesAt = body.readUInt32LE()
      for (const value of readPieces(body.subarray(valuesAt), 2)) {
        if (value.length > 6 && names[value.readUInt16LE(2)] === 'ResultType') {
          types.set(body.toString('utf16le', 6, valuesAt), value.readUInt8(6))
        }
      }
    }
  }
  return types
}
