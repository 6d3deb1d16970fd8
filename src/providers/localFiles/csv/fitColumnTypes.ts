import type { DuckDBConnection } from '@duckdb/node-api'
import type { OddWord } from '@/providers/duckdb/sourceTable'
import { type ColumnFormat, DIGITS, MINUS, type NumberFormat } from '@/shared/columns/columnFormat'
import type { ColumnShape } from '@/shared/columns/columnShape'
import { decideFormats, findShape } from '@/shared/columns/judgeColumns'
import { NO_VALUE, WHOLE_NUMBERS } from '@/shared/columns/numberShapes'
import { groupBy } from '@/shared/groupBy'
import { formatSqlStringLiteral } from '@/shared/sql/literals'
import { quoteIdent } from '@/shared/sql/quoting'

interface TextColumn {
  /** Quoted. */
  name: string
  /** The first texts, and those from further down that contradict them. */
  texts: string[]
  /** Undefined for nothing but texts. */
  shape?: ColumnShape
  /** Of the longest text. */
  length: number
}

const literal = (text: string): string => formatSqlStringLiteral(text, 'duckdb')

const matches = (text: string, pattern: string): string => `regexp_full_match(${text}, ${literal(pattern)})`

const readDay = (text: string, format: ColumnFormat & { type: 'date' }): string => {
  // The engine knows no blank before "+0100".
  if (format.clock === 'zoned') return `TRY_CAST(regexp_replace(${text}, ' ([-+])', '\\1') AS TIMESTAMPTZ)`
  const type = format.clock ? 'TIMESTAMP' : 'DATE'
  return `TRY_CAST(${format.layout ? `try_strptime(${text}, ${literal(format.layout)})` : text} AS ${type})`
}

/** Long texts are rare, and looked at only where the pattern doesn't match: the engine tries both parts of an OR. */
const contradicts = (text: string, { pattern, formats: [format] }: ColumnShape): string =>
  `CASE WHEN ${matches(text, pattern)} THEN ${format.type === 'date' ? `${readDay(text, format)} IS NULL` : 'false'}
        ELSE ${text} <> '' AND NOT ${matches(text, NO_VALUE)} END`

/** The number in a text, as the engine writes it. */
const toPlain = (text: string, { decimal, isDressed }: NumberFormat): string => {
  const digits = isDressed ? `regexp_extract(${text}, ${literal(DIGITS)})` : text
  const plain =
    decimal === '.' ? `replace(${digits}, ',', '')` : `replace(replace(${digits}, '.', ''), ',', '.')`
  const sign = `CASE WHEN regexp_matches(${text}, ${literal(MINUS)}) THEN '-' ELSE '' END`
  return isDressed ? `${sign} || ${plain}` : plain
}

export const castNumber = (column: string, format: NumberFormat, type: string): string => {
  const cast = (text: string) => `TRY_CAST(${text} AS ${type})`
  const plain = toPlain(`trim(${column})`, format)
  // Thousands of columns take their time. Blanks and apostrophes between thousands are rare, and slow to remove.
  const number = format.isPlain
    ? cast(column)
    : `coalesce(${cast(plain)}, ${cast(`regexp_replace(${plain}, '[^-+.eE0-9]', '', 'g')`)})`
  return type === 'DOUBLE' ? `nullif(${number}, 'NaN')` : number
}

const digitsOf = (text: string): string => `trim(regexp_replace(${text}, '[eE].*|[^0-9]', '', 'g'), '0')`

/** Up to fifteen digits always survive in a DOUBLE. More do only where they are a number's own shortest text. */
const DOUBLE_LENGTH = 15
const BIGINT_LENGTH = 18

/** A long whole number is a key, and must stay exact. */
const isNoKey = (plain: string): string => `NOT ${matches(plain, String.raw`-?\d{16,}`)}`

/** The first type that holds all of a column's long numbers is taken. */
const LONG_NUMBERS: [type: string, holds: (plain: string) => string][] = [
  ['BIGINT', (plain) => `${matches(plain, String.raw`-?\d+`)} AND TRY_CAST(${plain} AS BIGINT) IS NOT NULL`],
  [
    'DOUBLE',
    (plain) =>
      `${isNoKey(plain)} AND ${digitsOf(plain)} = ${digitsOf(`CAST(TRY_CAST(${plain} AS DOUBLE) AS VARCHAR)`)}`,
  ],
  ...[0, 2, 4, 10, 20].map((scale): [string, (plain: string) => string] => [
    `DECIMAL(38, ${scale})`,
    (plain) =>
      `${matches(plain, String.raw`-?\d*(\.\d{0,${scale}})?`)} AND TRY_CAST(${plain} AS DECIMAL(38, ${scale})) IS NOT NULL`,
  ]),
  // Nobody measures more digits.
  ['DOUBLE', isNoKey],
]

const SAMPLE_VALUES = 20_000

/** The texts of the first rows, by column. */
export const readFirstTexts = async (
  connection: DuckDBConnection,
  table: string,
  { length }: readonly string[],
): Promise<string[][]> => {
  const rows = Math.min(200, Math.ceil(SAMPLE_VALUES / length))
  // With LIMIT the engine would read two thousand rows of each column.
  const sample = await connection.runAndReadAll(`FROM ${table} WHERE rowid < ${rows}`)
  return sample.getColumns().map((texts) => texts.map((text) => String(text ?? '').trim()))
}

/** The word that makes a text of a column that would hold numbers or days. */
const findOddWord = (texts: string[]): string | undefined => {
  const others = texts.filter((text) => /\d/.test(text))
  // "-" and the like have the shape of no value.
  const words = texts.filter((text) => !/\d/.test(text) && !findShape([text]))
  return others.length > words.length && findShape(others) ? words[0] : undefined
}

/** Gives the columns of a table of texts the types that hold all their values unchanged. Returns what prevents it. */
export const fitColumnTypes = async (
  connection: DuckDBConnection,
  table: string,
  columnNames: readonly string[],
  separator: string,
): Promise<OddWord[]> => {
  /** Rows of a place and what is selected, for each column with a value. */
  const ask = async (asked: TextColumn[], selected: string): Promise<[TextColumn, unknown[]][]> => {
    if (asked.length === 0) return []
    // One column below the other: a file may have thousands, too many for a query or a term each.
    const answer = await connection.runAndReadAll(`
      SELECT place, ${selected} FROM (
        SELECT unnest(range(${asked.length})) AS place, trim(unnest([${asked.map(({ name }) => name).join(', ')}])) AS text
        FROM ${table}) WHERE text IS NOT NULL GROUP BY place`)
    return answer.getRows().flatMap(([place, ...values]) => {
      const column = asked[Number(place)]
      return column ? [[column, values]] : []
    })
  }

  const sample = await readFirstTexts(connection, table, columnNames)
  const columns = columnNames.map((name, place): TextColumn => {
    const texts = sample[place] ?? []
    return { name: quoteIdent(name, 'duckdb'), texts, shape: findShape(texts), length: 0 }
  })

  const check = async (checked: TextColumn[], shape: ColumnShape): Promise<TextColumn[]> => {
    const misfit = `any_value(CASE WHEN ${contradicts('text', shape)} THEN text END)`
    const corrected: TextColumn[] = []
    for (const [column, [text, length]] of await ask(checked, `${misfit}, max(length(text))`)) {
      column.length = Number(length)
      if (typeof text !== 'string') continue
      column.texts.push(text)
      const next = findShape(column.texts)
      column.shape = next?.pattern === shape.pattern ? undefined : next
      corrected.push(column)
    }
    return corrected
  }

  for (let open = columns; open.length > 0; ) {
    const groups = [...groupBy(open, ({ shape }) => shape?.pattern).values()]
    open = []
    for (const group of groups) {
      const [{ shape } = {}] = group
      if (shape) open.push(...(await check(group, shape)))
    }
  }

  const findNumberType = async (column: TextColumn, format: NumberFormat): Promise<string | undefined> => {
    if (column.shape === WHOLE_NUMBERS && column.length <= BIGINT_LENGTH) return 'BIGINT'
    if (column.length <= DOUBLE_LENGTH) return 'DOUBLE'
    const plain = toPlain('text', format)
    const conditions = LONG_NUMBERS.map(
      ([, holds]) =>
        `bool_and(CASE WHEN ${matches('text', NO_VALUE)} OR text = '' THEN true ELSE ${holds(plain)} END)`,
    )
    const [[, holds] = []] = await ask([column], conditions.join())
    return LONG_NUMBERS.find((_, place) => holds?.[place])?.[0]
  }

  const readColumn = async (column: TextColumn, format: ColumnFormat): Promise<string> => {
    const text = `trim(${column.name})`
    switch (format.type) {
      case 'text':
        return column.name
      case 'date':
        return readDay(text, format)
      case 'number': {
        const type = await findNumberType(column, format)
        return type ? castNumber(column.name, format, type) : column.name
      }
      default:
        return `TRY_CAST(${text} AS ${format.type})`
    }
  }

  const formats = decideFormats(
    columns.map(({ shape }) => shape),
    separator,
  )
  const typed: string[] = []
  for (const [place, column] of columns.entries())
    typed.push(`${await readColumn(column, formats[place] ?? { type: 'text' })} AS ${column.name}`)
  await connection.run(`CREATE OR REPLACE TABLE ${table} AS SELECT ${typed.join(', ')} FROM ${table}`)
  return columns.flatMap(({ shape, texts }, place) => {
    const word = shape ? undefined : findOddWord(texts)
    return word === undefined ? [] : { column: columnNames[place] ?? '', word }
  })
}
