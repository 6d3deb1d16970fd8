import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'

/** Not a mere time of day. */
const DATE_TYPE_RE = /date|timestamp/i
const DATE_NAME_RE = /date|period|month|day|year|created|updated|_(at|on)$/i
const ID_NAME_RE = /id$/i
const GEO_POSTAL_NAME_RE =
  /^(lat|lon|lng|zip|postal|postcode|fips|geo)$|latitude|longitude|zipcode|postal_?code|_(lat|lon|lng)$/i
const BUSINESS_MEASURE_NAME_RE =
  /amount|total|revenue|sales|price|cost|profit|margin|qty|quantity|units|score|value|rate|hours|output|yield|defect|scrap/i

type ColumnTest = (column: CatalogColumn) => boolean

export const isNumericCol: ColumnTest = ({ dataType }) => isNumericSqlType(dataType)

export const hasDateType: ColumnTest = ({ dataType }) => DATE_TYPE_RE.test(dataType)

export const isDateCol: ColumnTest = (column) => hasDateType(column) || DATE_NAME_RE.test(column.name)

/** A number that makes sense to add up. */
export const isLikelyMeasureCol: ColumnTest = (column) =>
  isNumericCol(column) &&
  !column.isPrimaryKey &&
  !column.isForeignKey &&
  !ID_NAME_RE.test(column.name) &&
  !GEO_POSTAL_NAME_RE.test(column.name)

export const isBusinessMeasureCol: ColumnTest = (column) =>
  isLikelyMeasureCol(column) && BUSINESS_MEASURE_NAME_RE.test(column.name)

/** Columns by the first test that they pass, then by position. Each table is sorted once. */
const orderBy = (...tests: ColumnTest[]) => {
  const sorted = new WeakMap<readonly CatalogColumn[], readonly CatalogColumn[]>()
  const rank = (column: CatalogColumn) => [...tests, () => true].findIndex((test) => test(column))
  return (columns: readonly CatalogColumn[] = []): readonly CatalogColumn[] => {
    const order =
      sorted.get(columns) ??
      columns.toSorted((a, b) => rank(a) - rank(b) || a.ordinalPosition - b.ordinalPosition)
    sorted.set(columns, order)
    return order
  }
}

export const sortNumericFirst = orderBy(isBusinessMeasureCol, isLikelyMeasureCol, isNumericCol)
export const sortColumnsNumericFirst = orderBy(isNumericCol)
export const sortDateFirst = orderBy(isDateCol)
export const sortKeyColsFirst = orderBy((column) => !isNumericCol(column) && !isDateCol(column))

/** Empty where no column looks like a date. */
export const guessDateColumn = (columns?: readonly CatalogColumn[]): string =>
  sortDateFirst(columns).find(isDateCol)?.name ?? ''
