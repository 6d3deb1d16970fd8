/*
 * Writes real files through `exportResults` and reads them back, as text or with ExcelJS. Small
 * helpers fill in the parts of a request that a test doesn't care about. The tests cover how each
 * format writes awkward values, what happens with no rows or with texts that are too long, and how
 * a run behaves when it fails or is large.
 */
import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import ExcelJS from 'exceljs'
import { expect, test } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultsExportFormat, ResultsExportRequest } from '@/shared/exports/resultsExport'
import { exportResults } from './exportResults'

isolateStorage()

/**
 * The request is spread last, so a test can override any default. No source is passed, so there is
 * neither a dialect nor a way to run the query again.
 */
const exportTo = async (
  name: string,
  format: ResultsExportFormat,
  request: Partial<ResultsExportRequest>,
) => {
  const filePath = join(getStorageDir(), name)
  const result = await exportResults({
    connectionId: 'c',
    scope: 'current_page',
    format,
    filePath,
    ...request,
  })
  return { filePath, result }
}

/**
 * The folders don't exist beforehand, so every call also checks that they are made, and that the
 * reported size is the size on disk.
 */
const exportText = async (format: ResultsExportFormat, request: Partial<ResultsExportRequest>) => {
  const { filePath, result } = await exportTo(`new/folder/out.${format}`, format, request)
  expect(result).toMatchObject({ ok: true, bytesWritten: statSync(filePath).size })
  return readFileSync(filePath, 'utf8')
}

const exportSheet = async (request: Partial<ResultsExportRequest>) => {
  const { filePath, result } = await exportTo('out.xlsx', 'xlsx', request)
  expect(result).toMatchObject({ ok: true, bytesWritten: statSync(filePath).size })
  const workbook = await new ExcelJS.Workbook().xlsx.readFile(filePath)
  const sheet = workbook.worksheets[0]
  if (!sheet) throw new Error('The workbook has no sheet.')
  return { workbook, sheet }
}

const named = (...names: string[]) => names.map((name) => ({ name, dataType: 'TEXT' }))

/**
 * '2024' would move to the front of an ordinary object, and the second row lacks 'constructor', a
 * name that every object inherits. Reading it must give nothing, not the inherited function.
 */
const ROWS: RowValues[] = [
  { name: 'O\'Brien, "Bo"', '2024': 1e21, constructor: true, more: { a: [1, 'x\ny'] } },
  { name: ' Zoë\\', '2024': 0.1 + 0.2, more: null },
]
const COLUMNS = named('name', '2024', 'constructor', 'more')

// A comma, a quote or a line break calls for quotes, and inner quotes are doubled. The leading
// space and the backslash of the second name don't, so it stays bare.
test('a CSV file quotes only what needs it', async () => {
  expect(await exportText('csv', { rows: ROWS, columns: COLUMNS })).toBe(
    'name,2024,constructor,more\r\n' +
      '"O\'Brien, ""Bo""",1e+21,true,"{""a"":[1,""x\\ny""]}"\r\n' +
      ' Zoë\\,0.30000000000000004,,\r\n',
  )
  expect(await exportText('csv', { rows: [{ a: '=1+1', b: '' }], includeHeaders: false })).toBe('=1+1,\r\n')
})

// The text is compared and not parsed, because parsing would lose the order of the names. The
// missing 'constructor' is written as null, so each row has the same members.
test('a JSON file keeps the order of the columns, numbers as names included', async () => {
  const text = await exportText('json', { rows: ROWS, columns: COLUMNS })
  expect(text).toBe(`[
  {
    "name": "O'Brien, \\"Bo\\"",
    "2024": 1e+21,
    "constructor": true,
    "more": {
      "a": [
        1,
        "x\\ny"
      ]
    }
  },
  {
    "name": " Zoë\\\\",
    "2024": 0.30000000000000004,
    "constructor": null,
    "more": null
  }
]
`)
})

// A table name without a schema is one identifier: its dot doesn't split it, and its quotes are
// doubled. Without a table name the script falls back to "ExportedData".
test('an SQL script holds one INSERT for each row', async () => {
  const request = { rows: ROWS, columns: COLUMNS, tableName: 'sales."x"' }
  const start = 'INSERT INTO "sales.""x""" ("name", "2024", "constructor", "more") VALUES ('
  expect(await exportText('sql', request)).toBe(
    `${start}'O''Brien, "Bo"', 1e+21, TRUE, '{"a":[1,"x\\ny"]}');\n` +
      `${start}' Zoë\\', 0.30000000000000004, NULL, NULL);\n`,
  )
  expect(await exportText('sql', { rows: [{ a: 1 }] })).toBe('INSERT INTO "ExportedData" ("a") VALUES (1);\n')
})

// Only PostgreSQL gets the schema here, and also the clause that lets an identity column take
// given values. The computed column is left out of the names and the values, since a server
// refuses to store one.
test.each([
  ['postgres', '"public"."a.b" ("id") OVERRIDING SYSTEM VALUE'],
  ['mysql', '`a.b` (`id`)'],
  ['sqlite', '"a.b" ("id")'],
] as const)("an SQL script of a table's rows runs in its own %s database", async (dialect, target) => {
  const filePath = join(getStorageDir(), 'table.sql')
  const table = {
    tableSchema: 'public',
    tableName: 'a.b',
    computedColumns: ['double'],
    hasAlwaysIdentity: dialect === 'postgres',
  }
  const rows = [{ id: 1, double: 2 }]
  await exportResults(
    { connectionId: 'c', format: 'sql', scope: 'current_page', filePath, rows, ...table },
    { dialect },
  )
  expect(readFileSync(filePath, 'utf8')).toContain(`INSERT INTO ${target} VALUES (1);\n`)
})

// The cell holds the same text in all three cases; the dialect and the column's type decide.
// SQLite has no word for infinity but reads a number that overflows, such as -9e999, as one, while
// a TEXT column must keep the text.
test.each([
  ['sqlite', 'REAL', '-9e999'],
  ['sqlite', 'TEXT', "'-Infinity'"],
  ['postgres', 'double precision', "'-Infinity'"],
] as const)('an SQL script from %s writes a %s infinity as %s', async (dialect, dataType, written) => {
  const filePath = join(getStorageDir(), 'infinity.sql')
  const [rows, columns] = [[{ a: '-Infinity' }], [{ name: 'a', dataType }]]
  await exportResults(
    { connectionId: 'c', format: 'sql', scope: 'current_page', filePath, rows, columns },
    { dialect },
  )
  expect(readFileSync(filePath, 'utf8')).toBe(`INSERT INTO "ExportedData" ("a") VALUES (${written});\n`)
})

// Guarding puts an apostrophe in front and applies to the header as well. '-12.50' begins with a
// sign that could start a formula, but it reads as a number, so it is left alone.
test('a CSV file keeps texts that a spreadsheet would run, unless it is asked to guard them', async () => {
  const rows = [{ '=a': "=cmd|' /C calc'!A0", b: '-12.50', c: -1 }]
  expect(await exportText('csv', { rows })).toBe("=a,b,c\r\n=cmd|' /C calc'!A0,-12.50,-1\r\n")
  expect(await exportText('csv', { rows, sanitizeCsvFormulas: true })).toBe(
    "'=a,b,c\r\n'=cmd|' /C calc'!A0,-12.50,-1\r\n",
  )
})

// The file is written even when there is nothing to put in it: CSV still has its header, JSON an
// empty array, and SQL no bytes at all.
test.each([
  ['csv', 'a\r\n'],
  ['json', '[\n]\n'],
  ['sql', ''],
] as const)('without rows a %s file is %j', async (format, text) => {
  expect(await exportText(format, { columns: named('a') })).toBe(text)
})

// A sheet's name has at most 31 characters, can't begin or end with an apostrophe, and can't be
// 'history'. The second name is 32 long, and the cut leaves an apostrophe at the end, which is
// replaced. In the third the cut falls inside the emoji, which takes two units, and the half left
// over is replaced.
test.each([
  ["'Q3'", '_Q3_'],
  [`${'a'.repeat(30)}'s`, `${'a'.repeat(30)}_`],
  [`${'a'.repeat(30)}😀`, `${'a'.repeat(30)}_`],
  ["Ann's\tlist", "Ann's_list"],
  ['history', 'history_'],
])('the sheet %j is named %j', async (sheetName, name) => {
  expect((await exportSheet({ rows: [{ a: 1 }], sheetName })).sheet.name).toBe(name)
})

// A cell holds 32,767 characters. The first text fits exactly; the second keeps 32,766 and gets an
// ellipsis. In the third that cut would split an emoji, so one unit more is dropped.
test('texts that no cell can hold are cut, and counted', async () => {
  const rows = [{ a: 'x'.repeat(32_767) }, { a: 'x'.repeat(40_000) }, { a: `x${'😀'.repeat(20_000)}` }]
  const { sheet } = await exportSheet({ rows, includeHeaders: false })
  expect([1, 2, 3].map((row) => sheet.getCell(row, 1).text.slice(32_763))).toEqual(['xxxx', 'xxx…', '😀…'])
  expect((await exportTo('long.xlsx', 'xlsx', { rows })).result).toMatchObject({
    ok: true,
    shortenedCells: 2,
  })
})

// The columns are of type TEXT, so '007', '=1+1' and the long number must stay texts. Thirty
// columns reach past Z to AD, and the last row has a value only there, which tests cells that
// follow a gap.
test('a workbook gives back every value as it was', async () => {
  const values = [' a\r\nb\t<&>"é ', 0.1 + 0.2, 1e21, true, '007', '=1+1', '9007199254740993']
  const names = Array.from({ length: 30 }, (_, index) => `c${index}`)
  const row = Object.fromEntries(values.map((value, index) => [`c${index}`, value]))
  const { workbook, sheet } = await exportSheet({
    rows: [row, { c29: { a: 1 } }],
    columns: named(...names),
    sheetName: 'a/b: [the sheet with a very long name]',
  })
  expect(workbook.creator).toBe('Vorlund')
  expect(sheet.name).toBe('a_b_ _the sheet with a very lon')
  expect(sheet.views).toMatchObject([{ state: 'frozen', ySplit: 1 }])
  // ExcelJS counts columns from 1, so the array has an empty place at its front.
  expect(sheet.getRow(1).values).toEqual([undefined, ...names])
  expect(sheet.getCell('AD1').font.bold).toBe(true)
  expect(sheet.getCell('A2').font?.bold).toBeFalsy()
  expect(sheet.getRow(2).values).toEqual([undefined, ...values])
  expect(sheet.getCell('AD3').value).toBe('{"a":1}')
})

// A workbook can't hold a day before 1900 or an infinite moment as a date, so these stay texts.
// The last moment loses its microseconds by cutting, as rounding up would carry it into the year
// 10000. The note looks like a date but has the type TEXT, so it remains a text.
test('dates are dates in a workbook, and days in a CSV file', async () => {
  const rows = [
    { day: '2024-01-15', moment: '2024-01-15T10:30:00.500Z', note: '2024-01-15' },
    { day: '1815-06-18', moment: 'infinity', note: null },
    { day: null, moment: '9999-12-31T23:59:59.999999Z', note: null },
  ]
  const columns = [
    { name: 'day', dataType: 'date' },
    { name: 'moment', dataType: 'timestamp with time zone' },
    ...named('note'),
  ]
  const { sheet } = await exportSheet({ rows, columns, includeHeaders: false })
  expect(sheet.getRow(1).values).toEqual([
    undefined,
    new Date('2024-01-15'),
    new Date('2024-01-15T10:30:00.500Z'),
    '2024-01-15',
  ])
  expect(sheet.getCell('A1').numFmt).toBe('yyyy-mm-dd')
  expect(sheet.getRow(2).values).toEqual([undefined, '1815-06-18', 'infinity'])
  expect(sheet.getCell('B3').value).toEqual(new Date('9999-12-31T23:59:59.999Z'))
  expect(await exportText('csv', { rows: rows.slice(0, 1), columns, includeHeaders: false })).toBe(
    '2024-01-15,2024-01-15T10:30:00.500Z,2024-01-15\r\n',
  )
})

// The fourth value has 16 digits, more than a workbook's number keeps, so it stays a text; the
// third has 15 and becomes a number. Trailing zeros don't count, as '0.10000000000000000000'
// shows.
test('decimals are numbers in a workbook, where a number holds them', async () => {
  const values = ['-12.50', '0.10000000000000000000', '123456789012345', '1234567890123.456', 'NaN']
  const { sheet } = await exportSheet({
    rows: values.map((value) => ({ price: value, code: '12.50' })),
    columns: [{ name: 'price', dataType: 'numeric' }, ...named('code')],
    includeHeaders: false,
  })
  expect(sheet.getColumn(1).values).toEqual([
    undefined,
    -12.5,
    0.1,
    123456789012345,
    '1234567890123.456',
    'NaN',
  ])
  expect(sheet.getCell('B1').value).toBe('12.50')
  // Unformatted, a spreadsheet would show 1.23457E+14.
  expect([1, 3].map((row) => sheet.getCell(row, 1).numFmt)).toEqual([undefined, '0'])
})

// The first two cells hold placeholders that stand for bytes, so NULL is written for them. '<b>'
// resembles them but is an ordinary text and is kept.
test('an SQL script stores no text in place of binary content', async () => {
  const rows = [{ a: '<BLOB 4 bytes>', b: '<binary 1 bytes>', c: '<b>' }]
  expect(await exportText('sql', { rows })).toContain("VALUES (NULL, NULL, '<b>');")
})

/**
 * The text of 99 characters is capped at 60, and the name of 50 characters gets 53.
 */
const FITTED = [60, 53]
/**
 * Without fitting, the widths follow the names alone: the long text under 'text' leaves its column
 * at 12. Without a header row there is nothing to freeze, so the view is normal although freezing
 * wasn't turned off.
 */
const SHEETS: [Partial<ResultsExportRequest>, widths: number[], state: string][] = [
  [{}, FITTED, 'frozen'],
  [{ freezeHeaderRow: false }, FITTED, 'normal'],
  [{ autoFitColumns: false }, [12, 48], 'frozen'],
  [{ autoFitColumns: false, includeHeaders: false }, [16, 16], 'normal'],
]
test.each(SHEETS)('with %j the columns are %j wide and the view is %s', async (options, widths, state) => {
  const { sheet } = await exportSheet({ rows: [{ text: 'x'.repeat(99), ['n'.repeat(50)]: 1 }], ...options })
  expect([1, 2].map((column) => sheet.getColumn(column).width)).toEqual(widths)
  expect(sheet.views).toMatchObject([{ state }])
  expect(sheet.rowCount).toBe(options.includeHeaders === false ? 1 : 2)
})

// The second request has the same scope but no SQL, so the query can't run and the one row at hand
// is written.
test('all rows of the query are written where it can run again, and else those at hand', async () => {
  const filePath = join(getStorageDir(), 'full.csv')
  const request: ResultsExportRequest = {
    connectionId: 'c',
    scope: 'full_query',
    format: 'csv',
    rows: [{ a: 1 }],
    filePath,
  }
  const columns = [{ name: 'b', dataType: 'INT', nullable: true }]
  const runFullQuery = async () => ({ columns, rows: [{ b: 1 }, { b: 2 }], truncated: true })
  expect(await exportResults({ ...request, sql: 'SELECT' }, { runFullQuery })).toMatchObject({
    rowsExported: 2,
    isIncomplete: true,
  })
  expect(readFileSync(filePath, 'utf8')).toBe('b\r\n1\r\n2\r\n')
  expect(await exportResults(request, { runFullQuery })).toMatchObject({ rowsExported: 1 })
})

test('a failed export leaves the old file as it was, and nothing beside it', async () => {
  mkdirSync(getStorageDir(), { recursive: true })
  const rows: RowValues[] = [{ a: 1 }]
  // Reading the second row throws, which stands for a failure in the midst of an export.
  Object.defineProperty(rows, 1, {
    get: () => {
      throw new Error('lost')
    },
    enumerable: true,
  })
  for (const format of ['csv', 'xlsx'] as const) {
    writeFileSync(join(getStorageDir(), 'old'), 'old')
    const { filePath, result } = await exportTo('old', format, { rows, autoFitColumns: false })
    expect(result).toEqual({ ok: false, filePath, rowsExported: 0, bytesWritten: 0, error: 'lost' })
    expect(readFileSync(filePath, 'utf8')).toBe('old')
    // The folder 'unfinished' may remain; beside it only the old file is allowed.
    expect(readdirSync(getStorageDir()).filter((name) => name !== 'unfinished')).toEqual(['old'])
  }
})

// The timer measures the longest wait between two ticks. An export that held the thread in one
// stretch would make that wait nearly as long as the whole run.
test.each(['csv', 'xlsx'] as const)('a large %s export lets other requests be answered', async (format) => {
  const rows = Array.from({ length: 200_000 }, (_, id) => ({ id, text: `row ${id}`, half: id / 2 }))
  const start = performance.now()
  let longest = 0
  let last = start
  const timer = setInterval(() => {
    longest = Math.max(longest, performance.now() - last)
    last = performance.now()
  }, 1)
  const { filePath, result } = await exportTo(`large.${format}`, format, { rows })
  clearInterval(timer)
  expect(longest).toBeLessThan((performance.now() - start) / 2)
  expect(result).toMatchObject({ rowsExported: 200_000, bytesWritten: statSync(filePath).size })
})
