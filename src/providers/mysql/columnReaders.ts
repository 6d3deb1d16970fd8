import { GEOMETRY_TYPES, readGeometry } from '@/providers/common/mysqlGeometry'
import { toIsoDateTime } from '@/providers/common/toIsoDateTime'

/** The server also keeps days like 2024-00-00, which stay its own text. */
const readDateTime = (value: unknown): unknown => (typeof value === 'string' ? toIsoDateTime(value) : value)

const readBits = (value: unknown): unknown =>
  Buffer.isBuffer(value) ? BigInt(`0x${value.toString('hex')}`) : value

/** By type name, for the values that the client leaves as the server sent them. */
export const COLUMN_READERS = new Map<string, (value: unknown) => unknown>([
  ['date', readDateTime],
  ['datetime', readDateTime],
  ['timestamp', readDateTime],
  ['bit', readBits],
  ...GEOMETRY_TYPES.map((name) => [name, readGeometry] as const),
])
