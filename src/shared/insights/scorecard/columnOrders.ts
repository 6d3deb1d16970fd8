/*
 * Sorts a table's columns so that measures, dates or labels come first. Each order is a rating
 * function given to orderBy, which returns a sorter with a cache of its own. The cache goes by the
 * identity of the array, so an array changed after its first sort would still get the old order.
 */
import { describeColumn } from '@/shared/columns/describeColumn'
import { rateMeasure } from '@/shared/columns/rateMeasure'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { getOrMake } from '@/shared/getOrMake'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'

export const isMeasure = (column: CatalogColumn): boolean => describeColumn(column).role === 'measure'

/** A figure that business is about: it is sure to be one, and it adds up. */
export const isTotal = (column: CatalogColumn): boolean => {
  const { role, isSure, adds } = describeColumn(column)
  return role === 'measure' && isSure && adds === 'SUM'
}

export const isDate = (column: CatalogColumn): boolean => describeColumn(column).role === 'date'

const isNumeric = ({ dataType }: CatalogColumn): boolean => isNumericSqlType(dataType)

/** The highest mark first, then by position. Each table is sorted once. */
const orderBy = (rate: (column: CatalogColumn) => number) => {
  const sorted = new WeakMap<readonly CatalogColumn[], readonly CatalogColumn[]>()
  return (columns: readonly CatalogColumn[] = []): readonly CatalogColumn[] =>
    getOrMake(sorted, columns, () => {
      // Rated once per column beforehand, because the sort compares a column many times.
      const marks = new Map(columns.map((column) => [column, rate(column)]))
      const markOf = (column: CatalogColumn) => marks.get(column) ?? 0
      // toSorted leaves the caller's array, which is also the cache key, as it was.
      return columns.toSorted((a, b) => markOf(b) - markOf(a) || a.ordinalPosition - b.ordinalPosition)
    })
}

/**
 * The added 1 keeps measures above other numeric columns, at 0, as long as rateMeasure stays above
 * -1.
 */
export const sortMeasuresFirst = orderBy((column) => {
  const meaning = describeColumn(column)
  return meaning.role === 'measure' ? 1 + rateMeasure(meaning) : isNumeric(column) ? 0 : -1
})
export const sortDatesFirst = orderBy((column) => Number(isDate(column)))
export const sortLabelsFirst = orderBy((column) => Number(!isNumeric(column) && !isDate(column)))
