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

/** `value` is tried only where the pattern matches: with AND the engine tries it on every text, which is slow. */
const matchesAs = (text: string, pattern: string, value: string): string =>
  `CASE WHEN ${matches(text, pattern)} THEN ${value} IS NOT NULL ELSE false END`

const cast = (type: string, pattern: string): Reading => ({
  fits: (text) => matchesAs(text, pattern, `TRY_CAST(${text} AS ${type})`),
  read: (text) => `CAST(${text} AS ${type})`,
})

const parseDate = (type: string, pattern: string, format: string, group?: string): Reading => ({
  fits: (text) => matchesAs(text, pattern, `try_strptime(${text}, '${format}')`),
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

/** A dash stands for no amount, and doesn't turn the column into texts that can't be added up. */
const readSeparated = (thousands: string, decimals: string): Pick<Reading, 'fits' | 'read'> => {
  const plain = (text: string) =>
    `replace(replace(nullif(${text}, '-'), '${thousands}', ''), '${decimals}', '.')`
  const pattern = String.raw`-|-?(\d+|\d{1,3}([${thousands}]\d{3})+)([${decimals}]\d+)?`
  return {
    fits: (text) => `${matches(text, pattern)} AND ${DOUBLE.fits(plain(text))}`,
    read: (text) => `CAST(${plain(text)} AS DOUBLE)`,
  }
}

/** "1.234,50" */
const DECIMAL_COMMA: Reading = {
  ...readSeparated('.', ','),
  // "1,234" alone may as well be a thousand.
  proof: (text) => `contains(${text}, ',') AND NOT ${matches(text, String.raw`-?\d{1,3}(,\d{3})+`)}`,
}

/** "1,234.50" */
const THOUSANDS_COMMA: Reading = {
  ...readSeparated(',', '.'),
  // "101,102" may as well be a list.
  proof: (text) => matches(text, String.raw`.*,\d{3}\.\d+`),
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
  THOUSANDS_COMMA,
  cast('DATE', DAY),
  cast('TIMESTAMP', `${DAY}|${MOMENT}`),
  cast('TIMESTAMPTZ', String.raw`${MOMENT}(Z|[+-]\d\d(:?\d\d)?)`),
  cast('TIME', CLOCK + SECONDS),
  ...LOCAL_DATES,
]

interface TextColumn {
  /** Quoted. */
  name: string
  /** The readings that fit a sample of its values. Absent while no value is known. */
  candidates?: Reading[]
  /** The first reading that fits every value, and the others of its group that do so. */
  fitting: Reading[]
}

const SAMPLE_VALUES = 20_000

/** Gives the columns of a table of texts the types that hold all their values unchanged. */
export const fitColumnTypes = async (
  connection: DuckDBConnection,
  table: string,
  columnNames: readonly string[],
): Promise<void> => {
  const columns = columnNames.map((name): TextColumn => ({ name: quoteIdent(name, 'duckdb'), fitting: [] }))

  /** The values one below the other. A file may have thousands of columns, too many for a query or a term each. */
  const listTexts = (listed: TextColumn[], source = table): string =>
    `(SELECT unnest(range(${listed.length})) AS place,
             trim(unnest([${listed.map(({ name }) => name).join(', ')}])) AS text FROM ${source})`

  const findCandidates = async (sampled: TextColumn[], texts: string) => {
    const answer = await connection.runAndReadAll(`
      SELECT place, ${READINGS.map(({ fits }) => `bool_and(${fits('text')})`).join(', ')}
      FROM ${texts} WHERE text IS NOT NULL GROUP BY place`)
    for (const [place, ...fit] of answer.getRows()) {
      const column = sampled[Number(place)]
      // Of amounts a dash says nothing: the answer is null.
      if (column) column.candidates = READINGS.filter((_, index) => fit[index] !== false)
    }
  }

  /** Those of the columns whose values together meet the condition. */
  const select = async (asked: TextColumn[], condition: string): Promise<TextColumn[]> => {
    if (asked.length === 0) return []
    const answer = await connection.runAndReadAll(`
      SELECT place FROM ${listTexts(asked)} WHERE text IS NOT NULL GROUP BY place HAVING ${condition}`)
    const places = new Set(answer.getRows().map(([place]) => Number(place)))
    return asked.filter((_, place) => places.has(place))
  }

  const selectFitting = (asked: TextColumn[], { fits }: Reading) => select(asked, `bool_and(${fits('text')})`)

  const firstRows = Math.min(200, Math.ceil(SAMPLE_VALUES / columns.length))
  await findCandidates(columns, listTexts(columns, `(FROM ${table} LIMIT ${firstRows})`))
  const beginLater = columns.filter(({ candidates }) => !candidates)
  if (beginLater.length > 0) {
    const firstTexts = `(SELECT place, any_value(text) AS text FROM ${listTexts(beginLater)} GROUP BY place)`
    await findCandidates(beginLater, firstTexts)
  }

  for (const reading of READINGS) {
    const mayFit = ({ candidates, fitting: [first] }: TextColumn) =>
      candidates?.includes(reading) && (!first || (first.group && first.group === reading.group))
    const fitting = await selectFitting(columns.filter(mayFit), reading)
    const proven = reading.proof ? await select(fitting, `bool_or(${reading.proof('text')})`) : fitting
    for (const column of proven) column.fitting.push(reading)
  }
  // One column proves the format for the others: beside "7,25", the point in "1.234" is no decimal point.
  const [proven, contradiction] = [DECIMAL_COMMA, THOUSANDS_COMMA].filter((reading) =>
    columns.some(({ fitting }) => fitting.includes(reading)),
  )
  if (proven && !contradiction) {
    const open = columns.filter(
      ({ candidates, fitting: [first] }) => (!first || first === DOUBLE) && candidates?.includes(proven),
    )
    for (const column of await selectFitting(open, proven)) column.fitting = [proven]
  }

  const typed = columns.map(({ name, fitting: [reading, rival] }) =>
    reading && !rival ? `${reading.read(`trim(${name})`)} AS ${name}` : name,
  )
  await connection.run(`CREATE OR REPLACE TABLE ${table} AS SELECT ${typed.join(', ')} FROM ${table}`)
}
