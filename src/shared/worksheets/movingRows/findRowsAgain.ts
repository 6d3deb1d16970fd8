import { describeColumn } from '@/shared/columns/describeColumn'
import { readNameWords } from '@/shared/columns/nameWords'
import { findSenses } from '@/shared/columns/vocabulary'
import { toDayText } from '@/shared/data/dateText'
import { groupBy } from '@/shared/groupBy'
import { parseRawInputToScalar } from '@/shared/worksheets/cellInput'
import type { CellScalar } from '@/shared/worksheets/cellScalar'

/*
 * Which row of a source is which after a refresh. The table's key tells; else a column that has no value twice: one
 * that is named like a key, then one of numbers such as an order's, then the leftmost one of other codes or texts; else
 * all texts together, with the dates where they aren't enough; else the whole row. Figures and ranks alone never do: a
 * row that merely resembles the old one is another row.
 */

type Side = 'before' | 'after'

const SIDES = ['before', 'after'] as const

/** A column of a source as the sheet holds it and as it was fetched, by row. */
interface ComparedColumn extends Record<Side, (row: number) => CellScalar> {
  name: string
}

interface ComparedRows extends Record<Side, number> {
  columns: readonly ComparedColumn[]
}

export interface SoughtRows extends ComparedRows {
  /** The columns of the source's key; none when it has no key. */
  key: readonly string[]
  /** How many of the old rows, from the first on, the source had last; the others were gone before. */
  present: number
  /** When the source has fewer of several identical rows now, the important ones are kept. */
  isImportant: (row: number) => boolean
}

const SEPARATOR = '\u0000'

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

/** Some sources store their numbers and dates as texts. */
const kindOf = (scalar: CellScalar): CellScalar['kind'] =>
  scalar.kind === 'string' ? parseRawInputToScalar(scalar.value).scalar.kind : scalar.kind

/** In so few rows without codes, any text may stand only once by chance. */
const FEW_ROWS = 12
const SAMPLE = 200

/** Order numbers and the like: neither versions nor seats, which change, nor what merely counts the rows. */
const holdsCodes = ({ name, before }: ComparedColumn, count: number): boolean => {
  const values = Array.from({ length: count }, (_, row) => textOf(before(row)))
  const roles = [describeColumn({ name }).role, describeColumn({ name }, values.slice(0, SAMPLE)).role]
  const isCount = (value: string) => /^\d+$/.test(value) && Number(value) >= 1 && Number(value) <= count
  return (
    roles.some((role) => role === 'key' || role === 'code') &&
    findSenses(readNameWords(name)).at(-1) !== 'label' &&
    !values.every(isCount)
  )
}

/** A postal code, a phone or an account may be corrected: it tells which row is which only where it stands first. */
const describes = ({ name }: ComparedColumn): boolean =>
  findSenses(readNameWords(name)).some((sense) => sense === 'place' || sense === 'label')

/** The columns that tell all rows apart, before and after; none for the only row of a result without names. */
export const findNamingColumns = ({
  columns,
  ...counts
}: ComparedRows): readonly ComparedColumn[] | undefined => {
  const sides = SIDES.map((side) => {
    const rows = Array.from({ length: counts[side] }, (_, row) => row)
    return { side, rows: rows.filter((row) => columns.some((column) => textOf(column[side](row)))) }
  })
  const holds = (column: ComparedColumn, kind: CellScalar['kind']) =>
    sides.some(({ side, rows }) => rows.some((row) => kindOf(column[side](row)) === kind))
  const keys = columns.filter(({ name }) => describeColumn({ name }).role === 'key')
  const codes = columns.filter((column) => holdsCodes(column, counts.before))
  const texts = columns.filter((column) => holds(column, 'string'))
  const textsAndDates = columns.filter((column) => texts.includes(column) || holds(column, 'date'))
  const names = counts.before > FEW_ROWS || codes.length > 0 ? texts : []
  const leading = columns.filter((column) => codes.includes(column) || names.includes(column))
  const numbers = codes.filter((column) => !describes(column))
  const single = [...keys, ...numbers, ...leading].map((column) => [column])
  return [...single, texts, textsAndDates].find((candidate) =>
    sides.every(
      ({ side, rows }) => new Set(rows.map((row) => identityBy(candidate, side, row))).size === rows.length,
    ),
  )
}

/** The columns that tell which row is which; nothing when only the whole row does. */
export const findIdentity = ({
  columns,
  key,
  present,
  after,
}: SoughtRows): readonly ComparedColumn[] | undefined => {
  const keyColumns = columns.filter(({ name }) => key.includes(name))
  return key.length > 0 && keyColumns.length === key.length
    ? keyColumns
    : findNamingColumns({ columns, before: present, after })
}

/** Where each of the old rows stands among the new ones; nothing for a row that isn't found for certain. */
export const findRowsAgain = (rows: SoughtRows, identity = findIdentity(rows)): (number | undefined)[] => {
  const { columns, present } = rows
  const naming = identity ?? columns
  const identify = (side: Side) =>
    Array.from({ length: rows[side] }, (_, row) => {
      const whole = identityBy(columns, side, row)
      return identityBy(naming, side, row) || (whole && naming.length === 0 ? SEPARATOR : whole)
    })
  const [before, after] = [identify('before'), identify('after')]
  const matches = before.map((): number | undefined => undefined)
  const placesOf = groupBy([...after.keys()], (row) => after[row] ?? '')
  for (const [identity, group] of groupBy([...before.keys()], (row) => before[row] ?? '')) {
    const places = (identity && placesOf.get(identity)) || []
    const kept =
      places.length < group.length
        ? group.toSorted((a, b) => Number(rows.isImportant(b)) - Number(rows.isImportant(a)))
        : group
    const staying = kept.slice(0, places.length).sort((a, b) => a - b)
    staying.forEach((row, at) => {
      matches[row] = places[at]
    })
  }
  // A workbook shared without its data has only the order of its rows.
  const taken = new Set(matches)
  if (!before.slice(0, present).some(Boolean))
    for (let row = 0; row < Math.min(present, after.length); row++) if (!taken.has(row)) matches[row] = row
  return matches
}
