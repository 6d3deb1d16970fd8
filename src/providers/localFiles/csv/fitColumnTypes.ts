import type { DuckDBConnection } from '@duckdb/node-api'
import { quoteIdent } from '@/shared/sql/quoting'

/** A way to read a column's texts. The functions take and return SQL. */
interface Reading {
  /** True only for a text whose value survives the reading. */
  fits(text: string): string
  read(text: string): string
  /** At least one value must pass this, because the others could mean something else. */
  proof?(text: string): string
  /** If two readings of one group fit the same column, it's unclear which of them is meant. */
  group?: string
}

const matches = (text: string, pattern: string): string => `regexp_full_match(${text}, '${pattern}')`

const cast = (type: string, pattern: string): Reading => ({
  fits: (text) => `${matches(text, pattern)} AND TRY_CAST(${text} AS ${type}) IS NOT NULL`,
  read: (text) => `CAST(${text} AS ${type})`,
})

const parseDate = (type: string, pattern: string, format: string, group?: string): Reading => ({
  fits: (text) => `${matches(text, pattern)} AND try_strptime(${text}, '${format}') IS NOT NULL`,
  read: (text) => `CAST(strptime(${text}, '${format}') AS ${type})`,
  group,
})

/** A zero or a plus in front belongs to a code or a phone number. */
const WHOLE = String.raw`-?(0|[1-9]\d*)`
const DECIMAL = String.raw`${WHOLE}(\.\d*)?|-?\.\d+`
const SCIENTIFIC = String.raw`-?\d(\.\d+)?[eE][+-]?[0-2]?\d?\d`
const DAY = String.raw`\d{4}-\d\d-\d\d`
const CLOCK = String.raw`([01]?\d|2[0-3]):\d\d`
const SECONDS = String.raw`:\d\d(\.\d{1,6}0*)?`
const MOMENT = `${DAY}[T ]${CLOCK}(${SECONDS})?`

const digitsOf = (text: string): string => `trim(regexp_replace(${text}, '[eE].*|[-.]', '', 'g'), '0')`

/** Up to fifteen digits always survive. More do only where they are a number's own shortest text. */
const DOUBLE: Reading = {
  fits: (text) => `CASE WHEN NOT ${matches(text, `${DECIMAL}|${SCIENTIFIC}|NaN|-?inf|-?Infinity`)} THEN false
    WHEN length(${text}) <= 15 THEN true
    WHEN ${matches(text, String.raw`-?\d{16,}`)} THEN false
    ELSE ${digitsOf(text)} = ${digitsOf(`CAST(TRY_CAST(${text} AS DOUBLE) AS VARCHAR)`)} END`,
  read: (text) => `CAST(${text} AS DOUBLE)`,
}

const exactDecimal = (scale: number): Reading =>
  cast(`DECIMAL(38, ${scale})`, String.raw`${WHOLE}(\.\d{0,${scale}})?`)

const withPoint = (text: string): string => `replace(replace(nullif(${text}, '-'), '.', ''), ',', '.')`

/** "1.234,50". A dash stands for no amount, and doesn't turn the column into texts that can't be added up. */
const DECIMAL_COMMA: Reading = {
  fits: (text) =>
    `${matches(text, String.raw`-|-?(\d+|\d{1,3}(\.\d{3})+)(,\d+)?`)} AND ${DOUBLE.fits(withPoint(text))}`,
  read: (text) => `CAST(${withPoint(text)} AS DOUBLE)`,
  // "1,234" alone may as well be a thousand.
  proof: (text) => `contains(${text}, ',') AND NOT ${matches(text, String.raw`-?\d{1,3}(,\d{3})+`)}`,
}

const TIMES_OF_DAY = [
  ['DATE', '', ''],
  ['TIMESTAMP', ` ${CLOCK}`, ' %H:%M'],
  ['TIMESTAMP', String.raw` ${CLOCK}:\d\d`, ' %H:%M:%S'],
  ['TIMESTAMP', String.raw` ${CLOCK}:\d\d [AP]M`, ' %I:%M:%S %p'],
] as const

/** With slashes or hyphens, only the values can tell whether the day or the month comes first. */
const LOCAL_DATES = TIMES_OF_DAY.flatMap(([type, time, timeFormat]) => [
  parseDate(type, String.raw`\d{4}/\d\d?/\d\d?${time}`, `%Y/%m/%d${timeFormat}`),
  parseDate(type, String.raw`\d\d?\.\d\d?\.\d{4}${time}`, `%d.%m.%Y${timeFormat}`),
  ...['/', '-'].flatMap((mark) =>
    [`%d${mark}%m`, `%m${mark}%d`].map((order) =>
      parseDate(
        type,
        String.raw`\d\d?${mark}\d\d?${mark}\d{4}${time}`,
        `${order}${mark}%Y${timeFormat}`,
        mark,
      ),
    ),
  ),
])

/** The first one that fits every value is taken. */
const READINGS: Reading[] = [
  cast('BOOLEAN', '(?i)true|false'),
  cast('BIGINT', WHOLE),
  DOUBLE,
  ...[0, 2, 4, 10, 20].map(exactDecimal),
  DECIMAL_COMMA,
  cast('DATE', DAY),
  cast('TIMESTAMP', `${DAY}|${MOMENT}`),
  cast('TIMESTAMPTZ', String.raw`${MOMENT}(Z|[+-]\d\d(:?\d\d)?)`),
  cast('TIME', CLOCK + SECONDS),
  ...LOCAL_DATES,
]

const SAMPLE_VALUES = 20_000

/** The readings that fit the first rows of each column. One query asks for all: a file may have thousands. */
const findCandidates = async (
  connection: DuckDBConnection,
  table: string,
  width: number,
): Promise<Map<number, Reading[]>> => {
  const answer = await connection.runAndReadAll(`
    SELECT place, ${READINGS.map(({ fits }) => `bool_and(${fits('text')})`).join(', ')}
    FROM (SELECT unnest(range(${width})) AS place, trim(unnest([*COLUMNS(*)])) AS text
          FROM (FROM ${table} LIMIT ${Math.min(200, Math.ceil(SAMPLE_VALUES / width))}))
    WHERE text IS NOT NULL GROUP BY place`)
  return new Map(
    answer.getRows().map(([place, ...fit]) => [Number(place), READINGS.filter((_, index) => fit[index])]),
  )
}

/** Gives the columns of a table of texts the types that hold all their values unchanged. */
export const fitColumnTypes = async (
  connection: DuckDBConnection,
  table: string,
  columnNames: readonly string[],
): Promise<void> => {
  const hasRow = async (condition: string) =>
    (await connection.runAndReadAll(`SELECT 1 FROM ${table} WHERE ${condition} LIMIT 1`)).currentRowCount > 0

  const fitsAll = async (text: string, { fits }: Reading) =>
    !(await hasRow(`NOT (${fits(text)}) AND ${text} IS NOT NULL`))

  const chooseReading = async (text: string, candidates: Reading[]): Promise<Reading | undefined> => {
    for (const [index, reading] of candidates.entries()) {
      if (!(await fitsAll(text, reading)) || (reading.proof && !(await hasRow(reading.proof(text))))) continue
      const rival = candidates.slice(index + 1).find(({ group }) => group && group === reading.group)
      return rival && (await fitsAll(text, rival)) ? undefined : reading
    }
    return undefined
  }

  const sampled = await findCandidates(connection, table, columnNames.length)
  const chosen: { column: string; text: string; candidates: Reading[]; reading?: Reading }[] = []
  for (const [place, name] of columnNames.entries()) {
    const column = quoteIdent(name, 'duckdb')
    const text = `trim(${column})`
    const candidates = sampled.get(place) ?? ((await hasRow(`${column} IS NOT NULL`)) ? READINGS : [])
    chosen.push({ column, text, candidates, reading: await chooseReading(text, candidates) })
  }
  // One column proves the format for the others: beside "7,25", the point in "1.234" is no decimal point.
  if (chosen.some(({ reading }) => reading === DECIMAL_COMMA)) {
    for (const one of chosen) {
      const isOpen = one.reading === undefined || one.reading === DOUBLE
      const mayFit = isOpen && one.candidates.includes(DECIMAL_COMMA)
      if (mayFit && (await fitsAll(one.text, DECIMAL_COMMA))) one.reading = DECIMAL_COMMA
    }
  }
  const columns = chosen.map(({ column, text, reading }) =>
    reading ? `${reading.read(text)} AS ${column}` : column,
  )
  await connection.run(`CREATE OR REPLACE TABLE ${table} AS SELECT ${columns.join(', ')} FROM ${table}`)
}
