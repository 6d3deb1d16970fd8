import type { FieldPacket, PoolConnection, QueryOptions, ResultSetHeader } from 'mysql2'
import { GEOMETRY_TYPES, readGeometry } from '@/providers/common/mysqlGeometry'
import { toIsoDateTime } from '@/providers/common/toIsoDateTime'
import { distanceFromUtc, followZone } from './sessionClock'
import { nameType } from './typeNames'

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
const COLUMN_READERS = new Map<string, ColumnReader>([
  ['datetime', readDateTime],
  ['timestamp', readTimestamp],
  ['bit', readBits],
  ...GEOMETRY_TYPES.map((name) => [name, readGeometry] as const),
])

type Values = readonly unknown[]

/** Takes the answers to the statements of a text as they come. */
interface AnswerReceiver {
  /** For a statement with rows. Returns the function that takes each row, and reads it only if needed. */
  onFields(fields: FieldPacket[]): (readValues: () => Values) => void
  onRowsEnd?(): void
  onChange(change: ResultSetHeader): void
}

/** From this number on, MariaDB's errors differ from MySQL's, but the client gives them MySQL's names. */
const FIRST_OWN_ERROR = 1900

const showOwnNumber = (error: Error): Error =>
  'errno' in error && typeof error.errno === 'number' && error.errno >= FIRST_OWN_ERROR
    ? Object.assign(error, { code: String(error.errno) })
    : error

const createReader = (fields: FieldPacket[], client: PoolConnection): ((values: Values) => Values) => {
  const readers = fields.map((field) => COLUMN_READERS.get(nameType(field)))
  return (values) => values.map((value, index) => readers[index]?.(value, client) ?? value)
}

/** Sends the text as one request. */
export const streamSql = async (
  client: PoolConnection,
  options: Pick<QueryOptions, 'sql' | 'values'>,
  { onFields, onRowsEnd, onChange }: AnswerReceiver,
): Promise<void> => {
  let fail: (error: Error) => void = () => {}
  try {
    await new Promise<void>((resolve, reject) => {
      fail = (error) => reject(showOwnNumber(error))
      // The client reports a broken connection only with this event.
      client.on('error', fail)
      let onRow = (_values: Values): void => {}
      let answers = 0
      let isInRows = false
      const endRows = () => {
        if (isInRows) onRowsEnd?.()
        isInRows = false
      }
      const query = client.query({ ...options, rowsAsArray: true })
      query
        .on('error', (error) => {
          // It's the open query's own unless the client, whose types leave this out, has counted that as ended.
          if (Reflect.get(query, '_resultIndex') !== answers) isInRows = false
          fail(error)
        })
        .on('fields', (fields?: FieldPacket[]) => {
          endRows()
          answers += 1
          if (!fields) return
          isInRows = true
          const addRow = onFields(fields)
          const readValues = createReader(fields, client)
          onRow = (values) => addRow(() => readValues(values))
        })
        .on('result', (answer: unknown[] | ResultSetHeader) => {
          if (Array.isArray(answer)) return onRow(answer)
          followZone(client, answer)
          onChange(answer)
        })
        .on('end', () => {
          endRows()
          resolve()
        })
    })
  } finally {
    client.off('error', fail)
  }
}
