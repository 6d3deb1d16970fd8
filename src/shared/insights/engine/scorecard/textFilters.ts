import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import {
  holdsIsoDays,
  ISO_DAY_RE,
  readTexts,
  storedValueReader,
} from '@/shared/insights/engine/rows/readTexts'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import { isWrittenDay } from '@/shared/insights/engine/values/writtenDays'
import type { FilterValue } from '@/shared/insights/insightFilter'
import { isDateType } from '@/shared/insights/recognition/columnRoles'
import type { ScorecardSourceFilter } from '@/shared/insights/scorecard/scorecardMetricSource'
import { applyScorecardPredicates, operandsOf } from './metricSources'

/*
 * For the page "13/03/2024" is a day and "1,234.50" a number, for a database they are letters. So it is told which of
 * a column's texts a filter keeps.
 */

const isDay = (value: FilterValue): boolean => isWrittenDay(value) || parseUtcDate(value) !== null

const isReadLike = (operand: FilterValue, text: string): boolean =>
  typeof operand === 'number'
    ? toFiniteNumber(text) !== null
    : isDay(operand) && isDay(text) && !ISO_DAY_RE.test(text)

export const namesDayOrNumber = (filter: ScorecardSourceFilter): boolean =>
  operandsOf(filter).some((operand) => typeof operand === 'number' || isDay(operand))

/** A filter on a column of true days names them as the column does, not as people write them. */
export const fitDays = (filter: ScorecardSourceFilter, rows: RowValues[]): ScorecardSourceFilter => {
  const { column } = filter
  if (!holdsIsoDays(rows, column)) return filter
  const operands = operandsOf(filter)
  const values = operands.map(storedValueReader(rows, column, operands))
  const unclear = values.find(isWrittenDay)
  if (unclear !== undefined) throw new Error(`"${unclear}" can be two days (filter on "${column}")`)
  return { ...filter, values }
}

/** Whether such texts stand in the filter's column, as far as some of its table's rows tell. */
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
 * The filter as a list of those of its column's texts that it keeps, as they are written and as the page reads them.
 * Undefined where it keeps none.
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
