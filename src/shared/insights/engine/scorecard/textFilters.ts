import { isDateType } from '@/shared/columns/describeColumn'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import {
  describeUnclearDay,
  holdsIsoDays,
  readTexts,
  storedValueReader,
} from '@/shared/insights/engine/rows/readTexts'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import { ISO_DAY_RE, isWrittenDay } from '@/shared/insights/engine/values/writtenDays'
import type { FilterValue } from '@/shared/insights/insightFilter'
import type { ScorecardSourceFilter } from '@/shared/insights/scorecard/scorecardMetricSource'
import { applyScorecardPredicates, operandsOf } from './metricSources'

/*
 * The page reads "13/03/2024" as a day and "1,234.50" as a number, but a database sees only texts. So it gets
 * a list of the texts that a filter keeps.
 */

const isDay = (value: FilterValue): boolean => isWrittenDay(value) || parseUtcDate(value) !== null

const isReadLike = (operand: FilterValue, text: string): boolean =>
  typeof operand === 'number' ? /\d/.test(text) : isDay(operand) && isDay(text) && !ISO_DAY_RE.test(text)

export const namesDayOrNumber = (filter: ScorecardSourceFilter): boolean =>
  operandsOf(filter).some((operand) => typeof operand === 'number' || isDay(operand))

/** Rewrites the days of a filter, such as "13/03/2024", in the form that a column of true days has. */
export const fitDays = (filter: ScorecardSourceFilter, rows: RowValues[]): ScorecardSourceFilter => {
  const { column } = filter
  if (!holdsIsoDays(rows, column)) return filter
  const operands = operandsOf(filter)
  const problem = describeUnclearDay(rows, column, operands)
  if (problem) throw new Error(problem)
  return { ...filter, values: operands.map(storedValueReader(rows, column, operands)) }
}

/** Whether the filter's column holds such texts, judged by some of the table's rows. */
export const isAboutTexts = (
  filter: ScorecardSourceFilter,
  { name, dataType }: Pick<ResultColumn, 'name' | 'dataType'>,
  rows: RowValues[],
): boolean => {
  if (isNumericSqlType(dataType)) return false
  const operands = operandsOf(filter)
  const cells = rows.map(cellReader(name)).filter((cell) => !isBlank(cell))
  if (cells.length === 0) return !isDateType(dataType)
  return cells.some(
    (cell) => typeof cell === 'string' && operands.some((operand) => isReadLike(operand, cell)),
  )
}

/**
 * Turns the filter into a list of the column's texts that it keeps, both as written and as the page reads
 * them. Undefined when it keeps none.
 */
export const listKeptTexts = (
  filter: ScorecardSourceFilter,
  texts: CellValue[],
): ScorecardSourceFilter | undefined => {
  const { column } = filter
  const rows = readTexts({
    columns: [{ name: column, dataType: 'text', nullable: true }],
    rows: texts.map((text) => ({ [column]: text })),
    rowCount: texts.length,
  })
  const kept = new Set(applyScorecardPredicates(rows, [filter]))
  if (kept.size === 0) return undefined
  const cells = rows.flatMap((row, index) => (kept.has(row) ? [texts[index], row[column]] : []))
  const values = new Set(cells.map((cell) => (isBlank(cell) ? BLANK_LABEL : plainCellText(cell))))
  return { column, operator: 'in', values: [...values] }
}
