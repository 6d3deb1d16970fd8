import { describeColumn, isDateType } from '@/shared/columns/describeColumn'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { Aggregation } from '@/shared/insights/aggregation'
import { isCanonicalScorecardDataset } from '@/shared/insights/engine/scorecard/autoDetectScorecardBindings'
import { isDate, isMeasure, sortDatesFirst, sortMeasuresFirst } from './columnOrders'
import { PERIOD_TEXTS, type ScorecardPeriodPreset } from './scorecardPeriod'

/** A column, and how its values become one figure. */
export interface FigureChoice {
  valueColumn: string
  aggregation: Aggregation
}

/** Its rows hold unlike figures, which have no sum. */
const isFinishedScorecard = (columns: readonly CatalogColumn[]): boolean =>
  isCanonicalScorecardDataset(
    columns.map((column) => {
      const meaning = describeColumn(column)
      return { name: column.name, kind: meaning.role === 'measure' ? 'measure' : 'dimension', meaning }
    }),
  )

/** The figures that users most likely want from a table, in order. Without measures, rows are counted. */
export const guessFigures = (columns: readonly CatalogColumn[] = []): FigureChoice[] => {
  if (isFinishedScorecard(columns)) return []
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

/** How the values of a column that the user has picked become one figure. */
export const guessAggregation = (columns: readonly CatalogColumn[] = [], name: string): Aggregation => {
  const column = columns.find((candidate) => candidate.name === name)
  return column ? describeColumn(column).adds : 'SUM'
}

/**
 * Empty where no column looks like a date. With a dialect, the database is to read it, and only SQLite takes a text
 * that is no date for an empty one.
 */
export const guessDateColumn = (columns?: readonly CatalogColumn[], dialect?: SqlDialect): string => {
  const readsTexts = dialect === undefined || dialect === 'sqlite'
  const isReadable = (column: CatalogColumn) =>
    isDate(column) && !column.hasUnreadDays && (readsTexts || isDateType(column.dataType))
  return sortDatesFirst(columns).find(isReadable)?.name ?? ''
}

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

/** "Total Amount MTD". The sum of a column called "total" is just "Total". */
export const nameFigure = (
  { valueColumn, aggregation }: FigureChoice,
  period: ScorecardPeriodPreset = 'all_time',
): string => {
  const column = humanizeColumnName(valueColumn)
  const prefix = PREFIXES[aggregation]
  if (column === '') return ''
  const figure = `${column} `.startsWith(`${prefix} `) ? column : `${prefix} ${column}`
  return `${figure} ${PERIOD_TEXTS[period].suffix}`.trim()
}
