import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { describeProfile, makeFolder } from '@/providers/sqlite/testing/testDatabase'
import { AccessProvider, classifyAccessError } from './accessProvider'
import { type AccessTable, makeAccessFile } from './testing/makeAccessFile'

const makeFile = (content: string | Uint8Array) => {
  const path = join(makeFolder(), 'shop.mdb')
  writeFileSync(path, content)
  return path
}

const ORDERS: AccessTable = {
  name: 'Order Details',
  columns: {
    ID: 'long',
    id: 'text',
    Price: 'currency',
    Paid: 'yesNo',
    At: 'dateTime',
    Scan: 'binary',
    Tax: 'single',
  },
  rows: [
    [1, 'Жук', -123400n, true, new Date(Date.UTC(2024, 0, 15)), new Uint8Array(16), 0.1],
    [2, null, 5n, false, null, null, null],
  ],
}

const KEPT: AccessTable[] = [
  { name: 'Own', kind: 'system', columns: { a: 'long' }, rows: [[1]] },
  { name: 'Elsewhere', kind: 'linked', columns: { a: 'long' }, rows: [[1]] },
]

test('the normal tables of a file are copied with their values', async () => {
  const path = makeFile(
    makeAccessFile([
      ...KEPT,
      ORDERS,
      {
        name: 'Order-Details',
        columns: { Budget: 'currency' },
        rows: [[9_223_372_036_854_775_807n], [10_000n]],
      },
      { name: 'Bare', columns: {}, rows: [] },
    ]),
  )
  const provider = new AccessProvider()
  await provider.connect(describeProfile(path))
  onTestFinished(() => provider.disconnect('test'))
  const { databaseName, tables } = await provider.getCatalog('test')
  expect([databaseName, ...tables.map(({ name }) => name)]).toEqual([
    'Test',
    'Order_Details',
    'Order_Details_2',
  ])
  expect(tables[0]?.columns.map(({ name, dataType }) => `${name} ${dataType}`)).toEqual([
    'ID BIGINT',
    'id_2 VARCHAR',
    'Price DOUBLE',
    'Paid BOOLEAN',
    'At DATE',
    'Scan VARCHAR',
    'Tax DOUBLE',
  ])
  const readRows = async (sql: string) =>
    (await provider.executeQuery({ connectionId: 'test', sql })).resultSets[0]?.rows
  expect(await readRows('FROM Order_Details')).toEqual([
    {
      ID: 1,
      id_2: 'Жук',
      Price: -12.34,
      Paid: true,
      At: '2024-01-15',
      Scan: '<binary 16 bytes>',
      Tax: 0.1,
    },
    { ID: 2, id_2: null, Price: 0.0005, Paid: false, At: null, Scan: null, Tax: null },
  ])
  // A number that JavaScript can't hold exactly stays a text.
  expect(await readRows('FROM Order_Details_2')).toEqual([
    { Budget: '922337203685477.5807' },
    { Budget: '1' },
  ])
})

const readRows = async (table: Omit<AccessTable, 'name'>) => {
  const provider = new AccessProvider()
  await provider.connect(describeProfile(makeFile(makeAccessFile([{ name: 't', ...table }]))))
  onTestFinished(() => provider.disconnect('test'))
  return (await provider.executeQuery({ connectionId: 'test', sql: 'FROM t' })).resultSets[0]?.rows
}

test.each([
  ['money', 5, '55a8ab3100000000', 83333.3333],
  ['a decimal', 16, '0e0003800000000095c4000000000000', -50.325],
  ['a yes', 1, 'ff', true],
  ['a packed text', 10, 'fffe4100160400e9', 'AЖé'],
  ['an early date', 8, '000000000000f4bf', '1899-12-29T06:00:00.000Z'],
  ['nothing', 5, '', null],
  ['something else', 4, '01', '<binary 1 bytes>'],
])('a calculated field holds %s', async (_what, type, bytes, value) => {
  const rows = [[1, Buffer.from(bytes, 'hex')]]
  const columns = { id: 'long', result: 'calculated' } as const
  expect(await readRows({ columns, rows, resultTypes: { result: type } })).toEqual([{ id: 1, result: value }])
})

test('the time of an early day counts forwards, and a new year begins in every time zone', async () => {
  const newYear = `${'738885'.padStart(19, '0')}:${'1234567'.padStart(19, '0')}:7\0`
  const rows = [[-49_141.53125, Buffer.from(newYear)]]
  expect(await readRows({ columns: { early: 'dateTime', exact: 'extendedDateTime' }, rows })).toEqual([
    { early: '1765-06-14T12:45:00.000Z', exact: '2024-01-01T00:00:00.1234567Z' },
  ])
})

test('columns that can not be read leave the others readable', async () => {
  const columns = { tags: 'multiValue', odd: 'unknown', name: 'text' } as const
  expect(await readRows({ columns, rows: [[Buffer.of(1, 0, 0, 0), Buffer.of(1, 2), 'Ann']] })).toEqual([
    { tags: '<multi-value>', odd: '<binary 2 bytes>', name: 'Ann' },
  ])
})

test.each([
  [[], 'MS Access Read-Only (0 tables)'],
  [[...KEPT, ORDERS], 'MS Access Read-Only (1 table)'],
])('a test counts the normal tables', async (tables, serverVersion) => {
  const provider = new AccessProvider()
  const filePath = makeFile(makeAccessFile(tables))
  expect(await provider.testConnection({ name: 'Test', type: 'access', filePath })).toMatchObject({
    ok: true,
    serverVersion,
  })
})

const PROTECTED =
  'This Microsoft Access database is password-protected or encrypted. Export an unencrypted copy or convert it to SQLite/CSV to query it read-only.'
const UNREADABLE =
  'Unable to read Microsoft Access file: it may be corrupted, encrypted, or not a valid .accdb/.mdb database. '

test.each([
  ['with a password', makeAccessFile([ORDERS], 'secret'), PROTECTED],
  ['of another kind', 'Not a database', `${UNREADABLE}(Wrong page type. Expected 0 but received 78.)`],
  ['that is cut off', makeAccessFile([ORDERS]).subarray(0, 8200), UNREADABLE],
  ['that is empty', '', 'Microsoft Access read error: The file is empty.'],
])('a file %s is refused', async (_what, content, message) => {
  const filePath = makeFile(content)
  const provider = new AccessProvider()
  const result = await provider.testConnection({ name: 'Test', type: 'access', filePath })
  expect(result).toMatchObject({ ok: false, error: expect.stringContaining(message) })
  await expect(provider.connect(describeProfile(filePath))).rejects.toThrow(message)
  expect(provider.connections.size).toBe(0)
})

test('a file whose pages lead in a circle does not hold up the program', async () => {
  const file = makeAccessFile([ORDERS])
  // The page that describes the first table names itself as the next one.
  file.writeUInt32LE(2, 2 * 4096 + 4)
  const input = { name: 'Test', type: 'access' as const, filePath: makeFile(file) }
  expect(await new AccessProvider().testConnection(input)).toMatchObject({
    ok: false,
    error: expect.stringContaining('reading it does not end'),
  })
})

test('a path is required, and a file behind it', async () => {
  const provider = new AccessProvider()
  const runTest = async (filePath: string) => {
    const result = await provider.testConnection({ name: 'Test', type: 'access', filePath })
    return result.ok ? '' : result.error
  }
  expect(await runTest(' ')).toBe('Microsoft Access file path (.accdb or .mdb) is required.')
  expect(await runTest('/gone.mdb')).toBe('Access file not found: /gone.mdb')
  await expect(provider.connect(describeProfile(''))).rejects.toThrow(
    'Microsoft Access connection requires a filePath.',
  )
  await expect(provider.connect(describeProfile('/gone.mdb'))).rejects.toThrow(
    'Microsoft Access file not found: /gone.mdb',
  )
  expect(() => provider.getActive('x')).toThrow('Microsoft Access connection "x" is not connected.')
})

test.each([
  ['Unsupported ENCRYPTION provider', PROTECTED],
  ['No information', `${UNREADABLE}(No information)`],
  ['Disk failure', 'Microsoft Access read error: Disk failure'],
])('the reader says "%s"', (text, message) => {
  expect(classifyAccessError(new Error(text))).toBe(message)
})
