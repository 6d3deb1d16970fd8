/** The protocol's numbers are small-endian, its texts have two bytes a character. */
export const uint8 = (value: number): Buffer => Buffer.from([value])

export const uint16 = (value: number): Buffer => {
  const bytes = Buffer.alloc(2)
  bytes.writeUInt16LE(value)
  return bytes
}

export const uint32 = (value: number): Buffer => {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32LE(value)
  return bytes
}

export const uint64 = (value: bigint | number): Buffer => {
  const bytes = Buffer.alloc(8)
  bytes.writeBigUInt64LE(BigInt.asUintN(64, BigInt(value)))
  return bytes
}

/** A text after the number of its characters, in one byte or two. */
export const shortText = (text: string): Buffer =>
  Buffer.concat([uint8(text.length), Buffer.from(text, 'utf16le')])

export const longText = (text: string): Buffer =>
  Buffer.concat([uint16(text.length), Buffer.from(text, 'utf16le')])

/** Bytes after their number, in one byte. */
export const sized = (bytes: Buffer): Buffer => Buffer.concat([uint8(bytes.length), bytes])
