import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { CellValue } from '@/shared/data/cellValue'
import type { ColumnFilter } from '@/shared/grid/gridQueryTransform'
import { formatCellRawText } from '@/shared/grid/rows/cellText'
import { parseColumnFilter } from '@/shared/grid/rows/columnFilter'
import { filterTextForCell } from '@/shared/grid/rows/filterTextForCell'
import { isDecimalText } from '@/shared/isDecimalText'
import {
  explainMistyped,
  isMistyped,
  readTypedMoment,
  readTypedNumber,
  writeNumber,
} from '@/shared/typedValues'

type FilteredColumn = Pick<GridColumn, 'name' | 'isNumeric' | 'holdsDays'>

/** Days are compared as texts, so a year or a month will do. */
const readDay = (text: string): string | undefined =>
  /^\d{4}(-|$)/.test(text) ? text : readTypedMoment(text)

/** The filter with its number or day as the database writes it, or what is wrong with that. */
const readFilter = (
  filter: ColumnFilter,
  { isNumeric, holdsDays }: FilteredColumn,
): ColumnFilter | { problem: string } => {
  const rule = parseColumnFilter(filter.value)
  if (rule.kind === 'search' && isNumeric)
    return { ...filter, value: readTypedNumber(rule.text) ?? filter.value }
  if (rule.kind !== 'comparison' || !(isNumeric || holdsDays)) return filter
  const { operator, operand } = rule
  const kind = isNumeric ? 'number' : 'day'
  const plain = isNumeric ? readTypedNumber(operand) : readDay(operand)
  if (plain !== undefined) return { ...filter, value: filter.value.replace(operand, plain) }
  // Between the numbers of a file there may be a text, such as "n/a".
  const isText = (operator === '=' || operator === '<>') && !isMistyped(operand, kind)
  return isText ? filter : { problem: explainMistyped(operand, kind) }
}

export interface ReadFilters {
  columnFilters: ColumnFilter[]
  /** By column. What isn't read matches nothing. */
  problems: Map<string, string>
}

/** The rows and the SQL are filtered by the same numbers and days, whatever language they were typed in. */
export const readColumnFilters = (
  filters: readonly ColumnFilter[],
  columns: readonly FilteredColumn[],
): ReadFilters => {
  const columnFilters: ColumnFilter[] = []
  const problems = new Map<string, string>()
  for (const filter of filters) {
    const column = columns.find(({ name }) => name === filter.id)
    const read = column ? readFilter(filter, column) : filter
    if ('problem' in read) problems.set(filter.id, read.problem)
    else columnFilters.push(read)
  }
  return { columnFilters, problems }
}

/** What a person would type to see the rows with this value. */
export const typedFilterFor = (
  value: CellValue | undefined,
  { isNumeric }: FilteredColumn,
): string | undefined => {
  const text = filterTextForCell(value)
  return text && isNumeric && isDecimalText(formatCellRawText(value)) ? writeNumber(text) : text
}
