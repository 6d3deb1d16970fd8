import { DuckDBConnection, DuckDBDateValue, DuckDBDecimalValue, DuckDBTimestampValue } from '@duckdb/node-api'
import { afterAll, describe, expect, test, vi } from 'vitest'
import { inferDuckDbType, mapSourceTypeToDuckDbType } from './columnTypes'
import { type LoadOptions, loadRowsIntoDuckDbTable, type SourceRow } from './loadRowsIntoDuckDbTable'

const connection = await DuckDBConnection.create()
afterAll(() => connection.closeSync())

const isExactValue = (value: unknown) =>
  [DuckDBDateValue, DuckDBDecimalValue, DuckDBTimestampValue].some((kind) => value instanceof kind)

const describeColumns = (columns: { name: string; dataType: string }[]) =>
  columns.map(({ name, dataType }) => `${name} ${dataType}`)

test.each<[string, unknown[], string | undefined, string, unknown[]]>([
  ['money in dollars', ['$1,234.50', '-$2.00'], 'money', 'DECIMAL(22,2)', ['1234.50', '-2.00']],
  ['whole numbers', [1, null, 3], undefined, 'BIGINT', [1n, null, 3n]],
  ['fractions', [1, 2.5], undefined, 'DOUBLE', [1, 2.5]],
  ['amounts of a sheet', [0.1 + 0.2, 7, 1.25], 'DOUBLE', 'DECIMAL(22,2)', ['0.30', '7.00', '1.25']],
  ['rates', ['1.084312', '0.86'], 'numeric(12,6)', 'DECIMAL(26,6)', ['1.084312', '0.860000']],
  ['measurements', [0.12345, 7], 'DOUBLE', 'DOUBLE', [0.12345, 7]],
  ['numbers and texts', [1, 'x', 1e21], undefined, 'VARCHAR', ['1', 'x', '1e+21']],
  ['yes and no', [true, false], undefined, 'BOOLEAN', [true, false]],
  ['yes and a number', [true, 1], undefined, 'VARCHAR', ['true', '1']],
  ['nothing', [null, ''], 'int', 'BIGINT', [null, null]],
  ['empty texts', ['', 'a'], undefined, 'VARCHAR', ['', 'a']],
  ['no numbers', [Number.NaN, 1, Number.POSITIVE_INFINITY], undefined, 'BIGINT', [null, 1n, null]],
  ['the largest integer', [2n ** 63n - 1n], undefined, 'BIGINT', [2n ** 63n - 1n]],
  ['one more', [2n ** 63n], undefined, 'VARCHAR', ['9223372036854775808']],
  ['declared integers', ['12', ' -3 '], 'int4', 'BIGINT', [12n, -3n]],
  ['whole decimals', ['12.00', '3'], 'numeric(10,2)', 'DECIMAL(22,2)', ['12.00', '3.00']],
  ['decimals filled with zeros', ['1.5000000000'], 'numeric(20,10)', 'DECIMAL(22,2)', ['1.50']],
  ['more decimals than money has', ['0.1234567', '7.5'], 'numeric', 'DOUBLE', [0.1234567, 7.5]],
  [
    'long keys',
    ['9007199254740992', '9007199254740993.00'],
    'numeric',
    'DECIMAL(22,2)',
    ['9007199254740992.00', '9007199254740993.00'],
  ],
  [
    'amounts beyond any money',
    [`${'7'.repeat(32)}.25`],
    'numeric',
    'DECIMAL(38,6)',
    [`${'7'.repeat(32)}.250000`],
  ],
  ['a key beyond 64 bits', ['18446744073709551615', 1], 'bigint', 'VARCHAR', ['18446744073709551615', '1']],
  [
    'a long key and a fraction',
    ['9007199254740993', 0.5],
    'NUMBER',
    'DECIMAL(22,2)',
    ['9007199254740993.00', '0.50'],
  ],
  ['keys without fractions', ['9007199254740993', '7', 8], 'numeric(20)', 'BIGINT', [2n ** 53n + 1n, 7n, 8n]],
  ['a key of 20 digits', ['18446744073709551615'], 'decimal', 'HUGEINT', [2n ** 64n - 1n]],
  ['an average', [`0.${'3'.repeat(40)}`, '', null], 'NUMBER', 'DOUBLE', [1 / 3, null, null]],
  ['decimals with an exponent', ['12.50', '1e3', 7n], 'numeric(10,2)', 'DOUBLE', [12.5, 1000, 7]],
  [
    'many digits and a letter',
    [`${'0'.repeat(1_000_000)}x`],
    'float',
    'VARCHAR',
    [`${'0'.repeat(1_000_000)}x`],
  ],
  ['no number among numbers', ['NaN', 1, '-Infinity'], 'real', 'DOUBLE', [Number.NaN, 1, -Infinity]],
  ['a plus sign', ['+5'], 'int', 'VARCHAR', ['+5']],
  ['undeclared digits', ['12'], undefined, 'VARCHAR', ['12']],
  [
    'dates',
    [new Date(Date.UTC(2024, 0, 15)), new Date('')],
    undefined,
    'VARCHAR',
    ['2024-01-15T00:00:00.000Z', null],
  ],
  ['declared days', ['2024-01-15', '', null], 'date', 'DATE', ['2024-01-15', null, null]],
  [
    'days and moments',
    ['2024-01-15', '2024-01-15T10:00:00.123456Z', '2024-01-15 10:00'],
    'datetime2',
    'TIMESTAMP',
    ['2024-01-15 00:00:00', '2024-01-15 10:00:00.123456', '2024-01-15 10:00:00'],
  ],
  [
    'a day that no calendar has',
    ['2024-01-15', '2024-02-30'],
    'date',
    'VARCHAR',
    ['2024-01-15', '2024-02-30'],
  ],
  ['durations', ['120:30:00', '', '-01:30:00'], 'time', 'VARCHAR', ['120:30:00', '', '-01:30:00']],
  ['days in seconds', [1705276800], 'date', 'BIGINT', [1705276800n]],
  ['texts of a fixed length', ['DE ', ' A ', null], 'character(3)', 'VARCHAR', ['DE', ' A', null]],
  ['texts of any length', ['DE '], 'character varying(3)', 'VARCHAR', ['DE ']],
  ['bytes', [new Uint8Array(16)], undefined, 'VARCHAR', ['<binary 16 bytes>']],
  ['formulas', [{ formula: 'A1', result: { formula: 'B1', result: 42 } }], undefined, 'BIGINT', [42n]],
  [
    'links and runs',
    [{ text: 'Home' }, { richText: [{ text: 'a' }, {}, { text: 'b' }] }],
    undefined,
    'VARCHAR',
    ['Home', 'ab'],
  ],
  [
    'error cells',
    [{ error: '#DIV/0!' }, { formula: 'A1/0', result: { error: '#N/A' } }, 2],
    undefined,
    'BIGINT',
    [null, null, 2n],
  ],
  [
    'other structures',
    [{ a: [1n] }, { error: 'late' }],
    undefined,
    'VARCHAR',
    ['{"a":["1"]}', '{"error":"late"}'],
  ],
  ["a document's members", [{ text: 'hi', by: [7] }], undefined, 'VARCHAR', ['{"text":"hi","by":[7]}']],
])(
  '%s get their type, and both ways of writing store the same',
  async (_what, values, dataType, type, stored) => {
    const rows = values.map((value) => ({ v: value }))
    const options = { sourceColumns: [{ dataType }] }
    const read = async () =>
      (await connection.runAndReadAll('SELECT v FROM "it\'s"'))
        .getColumns()[0]
        ?.map((value) => (isExactValue(value) ? String(value) : value))

    const table = await loadRowsIntoDuckDbTable(connection, "it's", ['v'], rows, options)
    expect(table).toEqual({ columns: [{ name: 'v', dataType: type }], rowCount: values.length })
    expect(await read()).toEqual(stored)

    await loadRowsIntoDuckDbTable({ run: (sql) => connection.run(sql) }, "it's", ['v'], rows, options)
    expect(await read()).toEqual(stored)
  },
)

test.each([
  ['TINYINT(1)', 'BIGINT'],
  ['BIT', 'BOOLEAN'],
  ['double precision', 'DOUBLE'],
  ['NUMBER(10,0)', 'DOUBLE'],
  ['float8', 'VARCHAR'],
  ['INTERVAL', 'VARCHAR'],
  [' ', 'VARCHAR'],
])('a column declared as %s becomes %s when it is empty', (declared, type) => {
  expect([mapSourceTypeToDuckDbType(declared), inferDuckDbType([], declared)]).toEqual([type, type])
})

describe('column names', () => {
  test.each<[string[], SourceRow, string[], unknown[]]>([
    [
      ['', ' Amount ', 'Amount'],
      { '': 1, ' Amount ': 2, Amount_2: 3 },
      ['Column_1', 'Amount', 'Amount_2'],
      [1n, 2n, 3n],
    ],
    [['Total', 'total'], { Total: 1, total: 2 }, ['Total', 'total_2'], [1n, 2n]],
    [['n', 'n'], { n: 1, n_2: 2 }, ['n', 'n_2'], [1n, 2n]],
    [['n ', 'n'], { 'n ': 1, n: 2 }, ['n', 'n_2'], [1n, 2n]],
    [['n', 'N', 'N_2'], { n: 1, N: 2, N_2: 3 }, ['n', 'N_2', 'N_2_2'], [1n, 2n, 3n]],
    [['say "hi"', '__proto__'], { 'say "hi"': 1 }, ['say "hi"', '__proto__'], [1n, null]],
  ])('%j', async (names, row, expected, values) => {
    const { columns } = await loadRowsIntoDuckDbTable(connection, 't', names, [row])
    expect(columns.map(({ name }) => name)).toEqual(expected)
    expect((await connection.runAndReadAll('FROM t')).getRows()).toEqual([values])
  })

  test('none at all are refused before anything is created', async () => {
    const run = vi.fn()
    await expect(loadRowsIntoDuckDbTable({ run }, 't', [], [])).rejects.toThrow(
      'Cannot load table "t" into DuckDB: at least one column is required.',
    )
    expect(run).not.toHaveBeenCalled()
  })
})

const makeRows = (count: number) => Array.from({ length: count }, (_, id) => ({ id }))

const recordAppender = (failsAt = Number.POSITIVE_INFINITY) => {
  const calls: string[] = []
  let rows = 0
  const appender = {
    appendNull: () => {},
    appendBigInt: () => {},
    appendDouble: () => {},
    appendBoolean: () => {},
    appendVarchar: () => {},
    endRow: () => {
      rows += 1
      if (rows === failsAt) throw new Error('Disk full')
    },
    flushSync: () => calls.push(`flush ${rows}`),
    closeSync: () => {
      calls.push('close')
      if (rows >= failsAt) throw new Error('Nothing to flush')
    },
  }
  return { calls, connection: { run: vi.fn(), createAppender: vi.fn(async () => appender) } }
}

describe('writing', () => {
  const load = (
    connection: Parameters<typeof loadRowsIntoDuckDbTable>[0],
    count: number,
    options?: LoadOptions,
  ) => loadRowsIntoDuckDbTable(connection, 't', ['id'], makeRows(count), options)

  test('an appender is flushed every 10,000 rows and at the end', async () => {
    const { calls, connection } = recordAppender()
    await load(connection, 25_000)
    expect(calls).toEqual(['flush 10000', 'flush 20000', 'flush 25000', 'close'])
    expect(connection.createAppender).toHaveBeenCalledWith('t', 'main')
  })

  test('an appender that fails is closed, and its own error is told', async () => {
    const { calls, connection } = recordAppender(3)
    await expect(load(connection, 5)).rejects.toThrow('Disk full')
    expect(calls).toEqual(['close'])
  })

  test('statements hold 200 rows', async () => {
    const run = vi.fn<(sql: string) => Promise<void>>()
    await load({ run }, 450)
    const rowCounts = run.mock.calls.map(([sql]) => sql.match(/\(\d+\)/g)?.length ?? 0)
    expect(rowCounts).toEqual([0, 200, 200, 50])
  })

  test('a table without rows has its columns', async () => {
    const table = await load(connection, 0, { sourceColumns: [{ dataType: 'money' }] })
    expect([describeColumns(table.columns), table.rowCount]).toEqual([['id DOUBLE'], 0])
    expect((await connection.runAndReadAll('FROM t')).columnNames()).toEqual(['id'])
  })
})
