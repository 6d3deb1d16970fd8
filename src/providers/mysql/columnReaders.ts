import type { PoolConnection } from 'mysql2'
import { GEOMETRY_TYPES, readGeometry } from '@/providers/common/mysqlGeometry'
import { toIsoDateTime } from '@/providers/common/toIsoDateTime'
import { distanceFromUtc } from './sessionClock'

type ColumnReader = (value: unknown, client: PoolConnection) => unknown

/** The server also keeps days like 2024-00-00, which stay its own text. */
const readDateTime: ColumnReader = (value) => (typeof value === 'string' ? toIsoDateTime(value) : value)

/** Where the session's clock isn't known, its local time is shown without a claim to be UTC. */
const readTimestamp: ColumnReader = (value, client) => {
  const distance = typeof value === 'string' ? distanceFromUtc(client, value) : undefined
  return typeof value === 'string' && distance !== undefined ? toIsoDateTime(value, distance) : value
}

const readBits: ColumnReader = (value) =>
  Buffer.isBuffer(value) ? BigInt(`0x${value.toString('hex')}`) : value

/** By type name, for the values that the client leaves as the server sent them. */
export const COLUMN_READERS = new Map<string, ColumnReader>([
  ['datetime', readDateTime],
  ['timestamp', readTimestamp],
  ['bit', readBits],
  ...GEOMETRY_TYPES.map((name) => [name, readGeometry] as const),
])
