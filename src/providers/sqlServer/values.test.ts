/*
 * Checks how values of SQL Server's types come out of a query, from their stored form to what the
 * results show. The helpers build the bytes of types that the scripted server takes in raw form,
 * and both tests share one connection, each scripting its own answer before it runs a statement.
 */
import { expect, test } from 'vitest'
import type { TDS_TYPES } from './testing/tdsTypes'
import { connectProvider } from './testing/testProvider'

const { server, run } = await connectProvider()

const writeNumber = (value: number, length: number): Buffer => {
  const bytes = Buffer.alloc(length)
  bytes.writeUIntLE(value, 0, length)
  return bytes
}
/**
 * Days since 0001-01-01 in three bytes, lowest first: 2024-01-15 is 738,899, and the first day
 * itself is 0.
 */
const writeDay = (day: string) => writeNumber((Date.parse(day) - Date.parse('0001-01-01')) / 86_400_000, 3)
/**
 * Counts steps of 100 nanoseconds, so a `rest` of 1,230,000 adds 0.123 seconds. The last step of a
 * day, 863,999,999,999, still fits into five bytes.
 */
const writeTime = (seconds: number, rest = 0) => writeNumber(seconds * 1e7 + rest, 5)
const writeReal = (value: number) => Buffer.from(Float32Array.of(value).buffer)

const day = writeDay('2024-01-15')

// Decimals and money are given as whole numbers with four decimal places: 15000 is 1.5. Those with
// more digits than a JavaScript number keeps are expected as text. A `datetime` counts days from
// 1900 and then 300ths of a second, so one tick shows as .003. The first three groups of a
// `uniqueidentifier` are stored with their bytes reversed.
test.each<[keyof typeof TDS_TYPES, unknown, unknown]>([
  ['int', -7, -7],
  ['bigint', 42, 42],
  ['bigint', 9223372036854775807n, '9223372036854775807'],
  ['bit', 1, true],
  ['nvarchar', 'Größe 😀', 'Größe 😀'],
  ['decimal', 15000, 1.5],
  ['decimal', -1234567890123456789n, '-123456789012345.6789'],
  ['decimal', 99999999999999999999999999999999999999n, '9999999999999999999999999999999999.9999'],
  ['money', -15000, -1.5],
  ['money', 9223372036854775807n, '922337203685477.5807'],
  ['money', -9223372036854775808n, '-922337203685477.5808'],
  ['real', writeReal(0.1), 0.1],
  ['real', writeReal(1 / 3), 0.33333334],
  ['float', Buffer.from(Float64Array.of(0.1).buffer), 0.1],
  ['date', day, '2024-01-15'],
  ['date', writeDay('0001-01-01'), '0001-01-01'],
  ['time', writeTime(45_000), '12:30:00'],
  ['time', writeTime(45_000, 1_230_000), '12:30:00.123'],
  ['time', writeTime(86_399, 9_999_999), '23:59:59.9999999'],
  ['datetime', Buffer.concat([writeNumber(45_304, 4), writeNumber(1, 4)]), '2024-01-15T00:00:00.003Z'],
  ['datetime2', Buffer.concat([writeTime(3600), day]), '2024-01-15T01:00:00.000Z'],
  ['datetime2', Buffer.concat([writeTime(3600, 1_234_560), day]), '2024-01-15T01:00:00.123456Z'],
  [
    'datetimeoffset',
    Buffer.concat([writeTime(3600, 7), day, Buffer.alloc(2)]),
    '2024-01-15T01:00:00.0000007Z',
  ],
  [
    'uniqueidentifier',
    Buffer.from('33221100554477668899aabbccddeeff', 'hex'),
    '00112233-4455-6677-8899-AABBCCDDEEFF',
  ],
])('a value of type %s arrives as it is stored', async (type, stored, shown) => {
  // The second row checks that null stays null in every type listed.
  server.answerWith(() => [{ kind: 'rows', columns: [{ name: 'a', type }], rows: [[stored], [null]] }])
  expect((await run('SELECT')).resultSets).toMatchObject([
    { columns: [{ dataType: type }], rows: [{ a: shown }, { a: null }] },
  ])
})

test('an answer in JSON is one text, however many pieces it comes in', async () => {
  // The server gives this column name to the result of FOR JSON and splits long text over several
  // rows. Here two rows must become one, under the same name.
  const name = 'JSON_F52E2B61-18A1-11d1-B105-00805F49916B'
  server.answerWith(() => [
    { kind: 'rows', columns: [{ name, type: 'nvarchar' }], rows: [['[{"a"'], [':1}]']] },
  ])
  expect((await run('SELECT')).resultSets).toMatchObject([{ rows: [{ [name]: '[{"a":1}]' }] }])
})
