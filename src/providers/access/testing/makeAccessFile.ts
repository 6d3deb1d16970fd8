const PAGE_BYTES = 4096
const DAYS_TO_1970 = 25_569
const MS_PER_DAY = 86_400_000

/** Texts and bytes have no fixed length. A yes or no takes no place of its own. */
const COLUMN_KINDS = {
  yesNo: { code: 1, bytes: 0 },
  long: { code: 4, bytes: 4 },
  /** In ten-thousandths. */
  currency: { code: 5, bytes: 8 },
  single: { code: 6, bytes: 4 },
  double: { code: 7, bytes: 8 },
  dateTime: { code: 8, bytes: 8 },
  binary: { code: 9, bytes: null },
  text: { code: 10, bytes: null },
  multiValue: { code: 18, bytes: 4 },
  extendedDateTime: { code: 20, bytes: 42 },
  unknown: { code: 70, bytes: null },
  /** Declared as a double; its values are the bytes of the result. */
  calculated: { code: 7, bytes: null },
} as const

type ColumnKind = keyof typeof COLUMN_KINDS
type Value = null | boolean | number | bigint | string | Date | Uint8Array

export interface AccessTable {
  name: string
  columns: Record<string, ColumnKind>
  rows: Value[][]
  /** Tables that the program keeps for itself, and those that lie in another file. */
  kind?: 'system' | 'linked'
  /** The type codes of the calculated columns. */
  resultTypes?: Record<string, number>
}

const encode = (kind: ColumnKind, value: Value): Buffer => {
  if (typeof value === 'string') return Buffer.from(value, 'utf16le')
  if (value instanceof Uint8Array && kind === 'calculated') {
    return Buffer.concat([Buffer.alloc(16), toLong(value.length), value, Buffer.alloc(3)])
  }
  if (value instanceof Uint8Array) return Buffer.from(value)
  const buffer = Buffer.alloc(COLUMN_KINDS[kind].bytes ?? 0)
  if (value instanceof Date) buffer.writeDoubleLE(value.getTime() / MS_PER_DAY + DAYS_TO_1970)
  else if (typeof value === 'bigint') buffer.writeBigInt64LE(value)
  else if (typeof value === 'number' && kind === 'long') buffer.writeInt32LE(value)
  else if (typeof value === 'number' && kind === 'single') buffer.writeFloatLE(value)
  else if (typeof value === 'number') buffer.writeDoubleLE(value)
  return buffer
}

const toShort = (value: number): Buffer => {
  const buffer = Buffer.alloc(2)
  buffer.writeUInt16LE(value)
  return buffer
}

const toLong = (value: number): Buffer => Buffer.concat([toShort(value), toShort(0)])

/** A list of the names of properties, then for each column its name and its values. */
const encodeProperties = (resultTypes: Record<string, number>): Buffer => {
  const toName = (name: string) => Buffer.concat([toShort(name.length * 2), Buffer.from(name, 'utf16le')])
  const toBlock = (...parts: Buffer[]) => Buffer.concat([toLong(Buffer.concat(parts).length + 4), ...parts])
  const columns = Object.entries(resultTypes).map(([name, type]) =>
    toBlock(toShort(1), toBlock(toName(name)), Buffer.of(9, 0, 1, 2, 1, 0, 1, 0, type)),
  )
  const names = toBlock(toShort(0x80), toName('Expression'), toName('ResultType'))
  return Buffer.concat([Buffer.from('MR2\0'), names, ...columns])
}

/** Fixed-length fields, the others, the offsets of those from last to first, and the fields with a value. */
const encodeRow = (kinds: readonly ColumnKind[], row: readonly Value[]): Buffer => {
  const cells = kinds.map((kind, index) => ({ kind, value: row[index] ?? null }))
  const isFixed = ({ kind }: { kind: ColumnKind }) => COLUMN_KINDS[kind].bytes !== null
  const write = ({ kind, value }: { kind: ColumnKind; value: Value }) => encode(kind, value)
  const fixed = [toShort(kinds.length), ...cells.filter(isFixed).map(write)]
  const variable = cells.filter((cell) => !isFixed(cell)).map(write)
  let offset = Buffer.concat(fixed).length
  const offsets = [offset, ...variable.map((part) => (offset += part.length))].map(toShort)

  const mask = Buffer.alloc(Math.ceil(kinds.length / 8))
  cells.forEach(({ value }, index) => {
    if (value !== null && value !== false) mask[index >> 3] = (mask[index >> 3] ?? 0) | (1 << (index & 7))
  })
  return Buffer.concat([...fixed, ...variable, ...offsets.reverse(), toShort(variable.length), mask])
}

/** Rows fill a page from its end; the list of where they begin grows from the front. */
const makeDataPage = (definitionPage: number, rows: readonly Buffer[]): Buffer => {
  const page = Buffer.alloc(PAGE_BYTES)
  page.writeUInt16LE(0x0101, 0)
  page.writeUInt32LE(definitionPage, 4)
  page.writeUInt16LE(rows.length, 12)
  let start = PAGE_BYTES
  rows.forEach((row, index) => {
    start -= row.length
    row.copy(page, start)
    page.writeUInt16LE(start, 14 + index * 2)
  })
  return page
}

const makeDefinitionPage = ({ columns, rows }: AccessTable, mapPage: number): Buffer => {
  const kinds = Object.values(columns)
  const page = Buffer.alloc(PAGE_BYTES)
  page.writeUInt16LE(0x0102, 0)
  page.writeUInt32LE(rows.length, 16)
  page.write('N', 40)
  page.writeUInt16LE(kinds.length, 41)
  page.writeUInt16LE(kinds.filter((kind) => COLUMN_KINDS[kind].bytes === null).length, 43)
  page.writeUInt16LE(kinds.length, 45)
  // Where to find the pages with rows, and the pages with room for more.
  page.writeUInt32LE(mapPage << 8, 55)
  page.writeUInt32LE(mapPage << 8, 59)

  let position = 63
  let variableIndex = 0
  let fixedStart = 0
  kinds.forEach((kind, index) => {
    const { code, bytes } = COLUMN_KINDS[kind]
    page.writeUInt8(code, position)
    page.writeUInt16LE(index, position + 5)
    page.writeUInt16LE(variableIndex, position + 7)
    page.writeUInt16LE(index, position + 9)
    page.writeUInt8(bytes === null ? 2 : 3, position + 15)
    if (kind === 'calculated') page.writeUInt8(0xc0, position + 16)
    page.writeUInt16LE(fixedStart, position + 21)
    page.writeUInt16LE(bytes ?? 510, position + 23)
    if (bytes === null) variableIndex += 1
    fixedStart += bytes ?? 0
    position += 25
  })
  for (const name of Object.keys(columns).map((column) => Buffer.from(column, 'utf16le'))) {
    page.writeUInt16LE(name.length, position)
    name.copy(page, position + 2)
    position += 2 + name.length
  }
  return page
}

/** Names the one page that holds a table's rows. */
const makeMapPage = (dataPage: number): Buffer => {
  const map = Buffer.alloc(69)
  map.writeUInt32LE(dataPage, 1)
  map[5] = 1
  return makeDataPage(0, [map])
}

/** The format hides part of its first page behind this cipher, always with the same key. */
const hideHeader = (page: Buffer): void => {
  const key = [0xc7, 0xda, 0x39, 0x6b]
  const state = Array.from({ length: 256 }, (_, index) => index)
  const read = (index: number) => state[index & 255] ?? 0
  const swap = (a: number, b: number) => {
    ;[state[a], state[b]] = [read(b), read(a)]
  }
  for (let i = 0, j = 0; i < 256; i += 1) {
    j = (j + read(i) + (key[i % 4] ?? 0)) & 255
    swap(i, j)
  }
  for (let i = 1, j = 0; i <= 128; i += 1) {
    j = (j + read(i)) & 255
    swap(i, j)
    const place = 0x18 + i - 1
    page[place] = (page[place] ?? 0) ^ read(read(i) + read(j))
  }
}

const makeFirstPage = (password: string): Buffer => {
  const page = Buffer.alloc(PAGE_BYTES)
  page.write('\0\x01\0\0Standard Jet DB\0\x01', 'latin1')
  page.writeUInt16LE(1252, 0x3c)
  page.write(password, 0x42, 'utf16le')
  hideHeader(page)
  return page
}

/**
 * A database file of the older format, so that tests read a real one. It holds what a reader needs: one page
 * of rows for each table, and no indexes.
 */
export const makeAccessFile = (tables: readonly AccessTable[], password = ''): Buffer => {
  const getFirstPage = (index: number) => 2 + index * 3
  const list: AccessTable = {
    name: 'MSysObjects',
    columns: { Id: 'long', Name: 'text', Type: 'long', Flags: 'long', LvProp: 'binary' },
    rows: tables.map(({ name, kind, resultTypes }, index) => [
      getFirstPage(index + 1),
      name,
      kind === 'linked' ? 6 : 1,
      kind === 'system' ? -0x80000000 : 0,
      resultTypes ? encodeProperties(resultTypes) : null,
    ]),
  }
  list.rows.push([getFirstPage(0), list.name, 1, -0x80000000])
  const pages = [list, ...tables].flatMap((table, index) => {
    const first = getFirstPage(index)
    const rows = table.rows.map((row) => encodeRow(Object.values(table.columns), row))
    return [makeDefinitionPage(table, first + 1), makeMapPage(first + 2), makeDataPage(first, rows)]
  })
  return Buffer.concat([makeFirstPage(password), Buffer.alloc(PAGE_BYTES), ...pages])
}
