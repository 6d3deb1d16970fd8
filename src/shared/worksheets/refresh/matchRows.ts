import { toDayText } from '@/shared/data/dateText'
import { groupBy } from '@/shared/groupBy'
import { isMeasureColumn } from '@/shared/insights/recognition/isMeasureColumn'
import type { CellScalar } from '@/shared/worksheets/cellScalar'

type Side = 'before' | 'after'

/** A column of a source as the sheet holds it and as it was fetched, by row. */
export interface ComparedColumn extends Record<Side, (row: number) => CellScalar> {
  name: string
}

export interface ComparedRows extends Record<Side, number> {
  columns: readonly ComparedColumn[]
  /** The columns of the source's key; none when it has no key. */
  key: readonly string[]
  /** How many of the old rows, from the first on, are still in place; the others lie elsewhere. */
  inPlace: number
  /** When the source has fewer of several identical rows now, the important ones are kept. */
  isImportant: (row: number) => boolean
}

const SEPARATOR = '\u0000'
const SAMPLED_ROWS = 200

/** Gives a value the same text after its column has changed its type. */
const textOf = (scalar: CellScalar): string => {
  if (scalar.kind === 'date') return scalar.iso
  return 'value' in scalar ? toDayText(String(scalar.value)) : ''
}

/** The row's texts in these columns, joined; empty when all of them are. */
export const identityBy = (columns: readonly ComparedColumn[], side: Side, row: number): string => {
  const texts = columns.map((column) => textOf(column[side](row)))
  return texts.some(Boolean) ? texts.join(SEPARATOR) : ''
}

type Identities = Record<Side, string[]>

const identify = (
  { before, after }: Record<Side, number>,
  identityOf: (side: Side, row: number) => string,
): Identities => ({
  before: Array.from({ length: before }, (_, row) => identityOf('before', row)),
  after: Array.from({ length: after }, (_, row) => identityOf('after', row)),
})

/** Old rows without a name don't matter: they just aren't found again. */
const tellsRowsApart = ({ before, after }: Identities): boolean =>
  [before.filter(Boolean), after].every((texts) => new Set(texts).size === texts.length)

/**
 * The rows of a query have no key, but their first columns without figures mostly name them. Nothing when
 * these columns don't tell all rows apart, before and after the refresh.
 */
export const nameRows = (
  rows: Pick<ComparedRows, Side | 'columns'>,
): readonly ComparedColumn[] | undefined => {
  const samples = Array.from({ length: Math.min(rows.after, SAMPLED_ROWS) }, (_, row) => row)
  const names = rows.columns.filter(
    ({ name, after }) => !isMeasureColumn(name, '', samples.map(after).map(textOf), Number.NaN),
  )
  const isEnough = (count: number) =>
    tellsRowsApart(identify(rows, (side, row) => identityBy(names.slice(0, count), side, row)))
  if (names.length === 0) return rows.before === 1 && rows.after === 1 ? [] : undefined
  return isEnough(names.length)
    ? names.slice(0, 1 + names.findIndex((_, index) => isEnough(index + 1)))
    : undefined
}

/** Without a key or a name, two rows are the same when all their values are. */
const identifyRows = (rows: ComparedRows): Identities => {
  const { columns, key } = rows
  const keyColumns = columns.filter(({ name }) => key.includes(name))
  const hasKey = key.length > 0 && keyColumns.length === key.length
  const known = hasKey ? keyColumns : (nameRows(rows) ?? columns)
  return identify(
    rows,
    (side, row) => identityBy(known, side, row) || (hasKey ? identityBy(columns, side, row) : ''),
  )
}

/** Where each of the old rows stands among the new ones; nothing for a row that is gone. */
export const matchRows = (rows: ComparedRows): (number | undefined)[] => {
  const { before, after } = identifyRows(rows)
  const matches = before.map((): number | undefined => undefined)
  const placesOf = groupBy([...after.keys()], (row) => after[row] ?? '')
  for (const [identity, group] of groupBy([...before.keys()], (row) => before[row] ?? '')) {
    const places = (identity && placesOf.get(identity)) || []
    const isShort = places.length > 0 && places.length < group.length
    const kept = isShort
      ? group.toSorted((a, b) => Number(rows.isImportant(b)) - Number(rows.isImportant(a)))
      : group
    const staying = kept.slice(0, places.length).sort((a, b) => a - b)
    staying.forEach((row, at) => {
      matches[row] = places[at]
    })
  }
  // In a workbook shared without its data, rows can be matched only by position.
  const taken = new Set(matches)
  for (let row = 0; row < Math.min(rows.inPlace, after.length); row++)
    if (!before[row] && !taken.has(row)) matches[row] = row
  return matches
}
