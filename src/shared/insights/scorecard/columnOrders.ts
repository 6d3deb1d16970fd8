import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { mayBeDate, mayBeMeasure } from '@/shared/insights/recognition/columnRoles'

const BUSINESS_MEASURE_NAME_RE =
  /amount|total|revenue|sales|price|cost|profit|margin|qty|quantity|units|score|value|rate|hours|output|yield|defect|scrap/i

type ColumnTest = (column: CatalogColumn) => boolean

const isNumeric: ColumnTest = ({ dataType }) => isNumericSqlType(dataType)

export const isBusinessMeasure: ColumnTest = (column) =>
  mayBeMeasure(column) && BUSINESS_MEASURE_NAME_RE.test(column.name)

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

export const sortMeasuresFirst = orderBy(isBusinessMeasure, mayBeMeasure, isNumeric)
export const sortDatesFirst = orderBy(mayBeDate)
export const sortLabelsFirst = orderBy((column) => !isNumeric(column) && !mayBeDate(column))
