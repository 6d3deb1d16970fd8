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
  /** So many of the old rows, from the first on, stand where they were fetched; the others lie elsewhere. */
  inPlace: number
  /** Where fewer rows are left of several that are all the same, these stay. */
  isImportant: (row: number) => boolean
}

/** What each row is known by; an empty text for a row without any value. */
type Identities = Record<Side, string[]>

const SEPARATOR = '\u0000'
const SAMPLED_ROWS = 200

/** The same for a value whose column has changed its type. */
const textOf = (scalar: CellScalar): string => {
  if (scalar.kind === 'date') return scalar.iso
  return 'value' in scalar ? String(scalar.value) : ''
}

const identityBy = (columns: readonly ComparedColumn[], side: Side, row: number): string => {
  const texts = columns.map((column) => textOf(column[side](row)))
  return texts.some(Boolean) ? texts.join(SEPARATOR) : ''
}

/** An old row without a name does no harm: it is not found again. */
const tellsRowsApart = ({ before, after }: Identities): boolean =>
  [before.filter(Boolean), after].every((texts) => new Set(texts).size === texts.length)

/**
 * The rows of a query have no key, but mostly a name: its first columns that are no mere figures. They count only if
 * they tell all rows apart, before and after; else two rows are the same when all their values are.
 */
const identifyRows = ({ columns, key, ...counts }: ComparedRows): Identities => {
  const identities = (identify: (side: Side, row: number) => string): Identities => ({
    before: Array.from({ length: counts.before }, (_, row) => identify('before', row)),
    after: Array.from({ length: counts.after }, (_, row) => identify('after', row)),
  })
  const by = (chosen: readonly ComparedColumn[]) => identities((side, row) => identityBy(chosen, side, row))

  const keyColumns = columns.filter(({ name }) => key.includes(name))
  if (key.length > 0 && keyColumns.length === key.length)
    return identities((side, row) => identityBy(keyColumns, side, row) || identityBy(columns, side, row))

  const samples = Array.from({ length: Math.min(counts.after, SAMPLED_ROWS) }, (_, row) => row)
  const names = columns.filter(
    ({ name, after }) => !isMeasureColumn(name, '', samples.map(after).map(textOf), Number.NaN),
  )
  const isOneRow = counts.before === 1 && counts.after === 1
  if (names.length === 0) return by(isOneRow ? [] : columns)
  if (!tellsRowsApart(by(names))) return by(columns)
  const last = names.findIndex((_, index) => tellsRowsApart(by(names.slice(0, index + 1))))
  return by(names.slice(0, last + 1))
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
  // A workbook shared without its data has only places to go by.
  const taken = new Set(matches)
  for (let row = 0; row < Math.min(rows.inPlace, after.length); row++)
    if (!before[row] && !taken.has(row)) matches[row] = row
  return matches
}
