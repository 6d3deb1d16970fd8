import { describeColumn } from '@/shared/columns/describeColumn'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { Aggregation } from '@/shared/insights/aggregation'
import { isDate, isMeasure, sortDatesFirst, sortMeasuresFirst } from './columnOrders'

/** A column, and how its values become one figure. */
export interface FigureChoice {
  valueColumn: string
  aggregation: Aggregation
}

/** The figures that users most likely want from a table, in order. Without measures, rows are counted. */
export const guessFigures = (columns: readonly CatalogColumn[] = []): FigureChoice[] => {
  const measures = sortMeasuresFirst(columns).filter(isMeasure)
  if (measures.length > 0) {
    return measures.map((column) => ({
      valueColumn: column.name,
      aggregation: describeColumn(column).adds,
    }))
  }
  const filled = columns.find(({ isPrimaryKey }) => isPrimaryKey) ?? columns.find(({ nullable }) => !nullable)
  return filled ? [{ valueColumn: filled.name, aggregation: 'COUNT' }] : []
}

/** Empty where no column looks like a date. */
export const guessDateColumn = (columns?: readonly CatalogColumn[]): string =>
  sortDatesFirst(columns).find(isDate)?.name ?? ''

const humanizeColumnName = (name: string): string =>
  name
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .replace(/[\s_-]+/g, ' ')
    .trim()
    .replace(/^[a-z]/, (letter) => letter.toUpperCase())

const PREFIXES: Record<Aggregation, string> = {
  SUM: 'Total',
  AVG: 'Avg',
  COUNT: 'Count of',
  COUNT_DISTINCT: 'Distinct',
  MIN: 'Min',
  MAX: 'Max',
  NONE: '',
}

/** "Total Amount", also for the sum of a column that is called so. */
export const nameFigure = ({ valueColumn, aggregation }: FigureChoice): string => {
  const column = humanizeColumnName(valueColumn)
  const prefix = PREFIXES[aggregation]
  return column === '' || column.startsWith(`${prefix} `) ? column : `${prefix} ${column}`.trim()
}
