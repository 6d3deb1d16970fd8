/*
 * Sorts row places by one or more columns without moving the rows. For each key the chosen rows'
 * cells are first read into arrays, and the comparisons then use only places in those arrays.
 * Numbers are compared as floats, and the collator's order is prepared only when two cells need
 * it. The sorted places are at last turned back into the caller's indexes.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { ColumnSort } from '@/shared/grid/gridQueryTransform'
import { cellReader, plainCellText } from './cellText'
import { readNumber } from './numericReading'
import { textOrder } from './textOrder'

type Order = (a: number, b: number) => number

/** `smartSortingFn` between places in a list of rows, with each cell read once. */
const columnOrder = (rows: RowValues[], columnName: string): Order => {
  const read = cellReader(columnName)
  const cells = rows.map((row) => read(row) ?? null)
  const texts = () => textOrder(cells.map((cell) => (cell === null ? '' : plainCellText(cell))))
  let byText: Order | undefined
  const floats = new Float64Array(cells.length)
  const rests = new Float64Array(cells.length)
  cells.forEach((cell, at) => {
    const reading =
      cell === null ? undefined : readNumber(typeof cell === 'number' ? cell : plainCellText(cell))
    // NaN marks a cell without a number. It makes all three float comparisons below false, so such
    // a pair goes on to the checks for empty cells and text.
    floats[at] = reading?.float ?? Number.NaN
    rests[at] = reading?.rest ?? 0
  })
  return (a, b) => {
    const floatA = floats[a] ?? Number.NaN
    const floatB = floats[b] ?? Number.NaN
    if (floatA < floatB) return -1
    if (floatA > floatB) return 1
    // Different numbers can share a float, so the rest decides; `|| 0` turns a NaN difference into
    // a tie.
    if (floatA === floatB) return (rests[a] ?? 0) - (rests[b] ?? 0) || 0
    const isEmptyA = cells[a] === null
    const isEmptyB = cells[b] === null
    if (isEmptyA || isEmptyB) return Number(isEmptyA) - Number(isEmptyB)
    // Built once, at the first pair that needs it, so a column of numbers and empty cells never
    // pays for it.
    byText ??= texts()
    return byText(a, b)
  }
}

/** The items at these places, in that order. */
export const pickAt = <T>(list: readonly T[], places: readonly number[]): T[] =>
  places.map((place) => list[place]).filter((item) => item !== undefined)

/** The given places of rows, sorted by the first key, then the next; rows that tie on all keep their order. */
export const sortRowIndexes = (rows: RowValues[], indexes: number[], sorting: ColumnSort[]): number[] => {
  if (sorting.length === 0) return indexes
  // The orders work on places in `chosen`, which match places in `indexes` only while every index
  // has a row, since `pickAt` drops missing items.
  const chosen = pickAt(rows, indexes)
  const [first, ...others] = sorting.map(({ id, desc }): Order => {
    const order = columnOrder(chosen, id)
    return desc ? (a, b) => order(b, a) : order
  })
  // A result of 0 is falsy, so a tie passes to the next key.
  const compare = others.reduce<Order | undefined>(
    (decided, next) => (a, b) => decided?.(a, b) || next(a, b),
    first,
  )
  return pickAt(indexes, Array.from(indexes.keys()).sort(compare))
}
