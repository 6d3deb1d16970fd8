import { createRequire } from 'node:module'
import { toShortestReal } from '@/providers/common/toShortestReal'
import { writeDecimal } from '@/providers/common/writeDecimal'

type ValueParser = typeof import('tedious/lib/value-parser')

const MOST_EXACT_UNITS = 1e15
const MOST_EXACT_SCALE = 22
const MONEY_SCALE = 4

const isExact = (value: number, scale: number): boolean =>
  scale <= MOST_EXACT_SCALE && Math.abs(value) * 10 ** scale < MOST_EXACT_UNITS

/** The sign and the amount, the lowest byte first. */
const readDecimal = (bytes: Buffer): bigint => {
  const amount = BigInt(`0x${Buffer.from(bytes.subarray(1)).reverse().toString('hex')}`)
  return bytes[0] === 1 ? amount : -amount
}

const readMoney = (bytes: Buffer): bigint =>
  (BigInt(bytes.readInt32LE(0)) << 32n) | BigInt(bytes.readUInt32LE(4))

type ReadExactly = (value: number, bytes: Buffer, scale: number) => number | string

const readExactDecimal: ReadExactly = (value, bytes, scale) =>
  isExact(value, scale) ? value : writeDecimal(readDecimal(bytes.subarray(1)), scale)

const readExactMoney: ReadExactly = (value, bytes) =>
  isExact(value, MONEY_SCALE) ? value : writeDecimal(readMoney(bytes.subarray(-8)), MONEY_SCALE)

const readExactFloat: ReadExactly = (value, bytes) => (bytes.length < 8 ? toShortestReal(value) : value)

/** By the protocol's names of types. */
const READERS = new Map([
  ['DecimalN', readExactDecimal],
  ['NumericN', readExactDecimal],
  ['Money', readExactMoney],
  ['MoneyN', readExactMoney],
  ['Real', readExactFloat],
  ['FloatN', readExactFloat],
])

/**
 * The client rounds every decimal, and a rounded key finds another row or none. With this, a decimal that a
 * number can't hold becomes text, like the client's large integers.
 */
export const installExactNumbers = (): void => {
  const { resolve } = createRequire(import.meta.url)
  const parser: ValueParser = createRequire(resolve('mssql'))('tedious/lib/value-parser')
  const { readValue } = parser
  const readExactValue: typeof readValue = (buffer, offset, metadata, options) => {
    const result = readValue(buffer, offset, metadata, options)
    const read = READERS.get(metadata.type.name)
    if (!read || typeof result.value !== 'number') return result
    const bytes = buffer.subarray(offset, result.offset)
    return { offset: result.offset, value: read(result.value, bytes, metadata.scale ?? 0) }
  }
  Object.assign(parser, { readValue: readExactValue })
}
