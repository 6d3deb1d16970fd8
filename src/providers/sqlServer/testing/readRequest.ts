/** A text that the server is to run. */
export interface ServerRequest {
  sql: string
  parameters: Record<string, unknown>
}

/** The headers before each request begin with their own length. */
const skipHeaders = (content: Buffer): Buffer => content.subarray(content.readUInt32LE(0))

export const readBatch = (content: Buffer): ServerRequest => ({
  sql: skipHeaders(content).toString('utf16le'),
  parameters: {},
})

const LARGE = 0xffff

/** Reads the call of the procedure that runs a text with parameters. */
export const readCall = (content: Buffer): ServerRequest => {
  const bytes = skipHeaders(content)
  let at = 6
  const take = (length: number) => {
    at += length
    return bytes.subarray(at - length, at)
  }
  const takeNumber = (length: number) => take(length).readUIntLE(0, length)

  const readText = (): string | null => {
    const isLarge = takeNumber(2) === LARGE
    take(5)
    if (!isLarge) {
      const length = takeNumber(2)
      return length === LARGE ? null : take(length).toString('utf16le')
    }
    take(8)
    const parts: Buffer[] = []
    for (let length = takeNumber(4); length > 0; length = takeNumber(4)) parts.push(take(length))
    return Buffer.concat(parts).toString('utf16le')
  }

  const readValue = (): unknown => {
    const type = takeNumber(1)
    if (type === 0xe7) return readText()
    take(1)
    const value = take(takeNumber(1))
    if (!value.length) return null
    if (type === 0x68) return value[0] === 1
    if (type === 0x6d) return value.readDoubleLE()
    return value.length === 8 ? value.readBigInt64LE() : value.readInt32LE()
  }

  const values: [string, unknown][] = []
  while (at < bytes.length) {
    const name = take(takeNumber(1) * 2).toString('utf16le')
    take(1)
    values.push([name.replace('@', ''), readValue()])
  }
  const [sql, , ...parameters] = values
  return { sql: String(sql?.[1]), parameters: Object.fromEntries(parameters) }
}

export interface SignIn {
  username: string
  password: string
  database: string
}

/** Texts are found by their place and length; the password has its half bytes swapped and some bits turned. */
export const readSignIn = (content: Buffer): SignIn => {
  const readField = (at: number): Buffer => {
    const start = content.readUInt16LE(at)
    return content.subarray(start, start + content.readUInt16LE(at + 2) * 2)
  }
  const reveal = (byte: number): number => {
    const turned = byte ^ 0xa5
    return ((turned << 4) | (turned >> 4)) & 0xff
  }
  return {
    username: readField(40).toString('utf16le'),
    password: Buffer.from(readField(44).map(reveal)).toString('utf16le'),
    database: readField(68).toString('utf16le'),
  }
}
