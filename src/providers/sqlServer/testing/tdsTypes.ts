import { sized, uint8, uint16, uint32, uint64 } from './tdsBytes'

/** How a column of the type is announced and how its values are written. */
interface TdsType {
  info: Buffer
  write(value: unknown): Buffer
}

const COLLATION = Buffer.from([0x09, 0x04, 0xd0, 0x00, 0x34])
const NULL_TEXT = uint16(0xffff)

const number = (info: number[], write: (value: bigint) => Buffer): TdsType => ({
  info: Buffer.from(info),
  write: (value) => (value === null ? uint8(0) : sized(write(BigInt(String(value))))),
})

const bytes = (info: number[]): TdsType => ({
  info: Buffer.from(info),
  write: (value) => sized(Buffer.isBuffer(value) ? value : Buffer.alloc(0)),
})

export const TDS_TYPES = {
  int: number([0x26, 4], (value) => uint32(Number(BigInt.asUintN(32, value)))),
  bigint: number([0x26, 8], uint64),
  bit: number([0x68, 1], (value) => uint8(Number(value))),
  nvarchar: {
    info: Buffer.concat([uint8(0xe7), uint16(8000), COLLATION]),
    write: (value: unknown) => {
      if (value === null) return NULL_TEXT
      const text = Buffer.from(String(value), 'utf16le')
      return Buffer.concat([uint16(text.length), text])
    },
  },
  /** Of 38 digits, 4 of them behind the point; the value counts the last of these. */
  decimal: number([0x6a, 17, 38, 4], (value) => {
    const amount = value < 0n ? -value : value
    return Buffer.concat([uint8(value < 0n ? 0 : 1), uint64(amount), uint64(amount >> 64n)])
  }),
  /** The value counts ten-thousandths. */
  money: number([0x6e, 8], (value) =>
    Buffer.concat([
      uint32(Number(BigInt.asUintN(32, value >> 32n))),
      uint32(Number(BigInt.asUintN(32, value))),
    ]),
  ),
  /** These take the bytes of the protocol. */
  real: bytes([0x6d, 4]),
  float: bytes([0x6d, 8]),
  date: bytes([0x28]),
  time: bytes([0x29, 7]),
  datetime: bytes([0x6f, 8]),
  datetime2: bytes([0x2a, 7]),
  datetimeoffset: bytes([0x2b, 7]),
  uniqueidentifier: bytes([0x24, 16]),
} satisfies Record<string, TdsType>
