import type { GridColumn } from '@/frontend/grids/body/gridColumn'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { ColumnFilter } from '@/shared/grid/gridQueryTransform'
import { isDateSqlType } from '@/shared/grid/numbers/sqlTypes'
import { formatCellRawText } from '@/shared/grid/rows/cellText'
import { parseColumnFilter } from '@/shared/grid/rows/columnFilter'
import { filterTextForCell } from '@/shared/grid/rows/filterTextForCell'
import { ISO_DAY_RE } from '@/shared/insights/engine/values/writtenDays'
import { isDecimalText } from '@/shared/isDecimalText'
import {
  explainMistyped,
  isMistyped,
  readTypedMoment,
  readTypedNumber,
  writeNumber,
} from '@/shared/typedValues'

type FilteredColumn = Pick<GridColumn, 'name' | 'dataType' | 'isNumeric' | 'sample' | 'read'>

const holdsDays = ({ dataType, sample }: FilteredColumn): boolean =>
  sample === undefined ? isDateSqlType(dataType) : ISO_DAY_RE.test(String(sample))

/** What stands behind the day in the column's texts, with zeros: "T00:00:00.000Z". */
const timeForm = ({ sample }: FilteredColumn): string => String(sample).slice(10).replace(/\d/g, '0')

const readDay = (text: string, column: FilteredColumn): string | undefined =>
  readTypedMoment(text)?.replace(/[T ]/, timeForm(column).charAt(0) || ' ')

/** Days are compared letter by letter, so that a year or a month will do, and a time has to be whole. */
const readComparedDay = (text: string, column: FilteredColumn): string | undefined => {
  const day = readDay(text, column)
  // SQLite would take a year alone for a number.
  if (!day) return /^\d{4}$/.test(text) ? `${text}-01` : /^\d{4}-/.exec(text)?.input
  const time = timeForm(column)
  // Behind a "T" each moment has a time. In SQLite, others may be days alone.
  const isOpen = (time.startsWith('T') ? /[-:]\d\d$/ : /:\d\d$/).test(day)
  return isOpen ? day + time.slice(day.length - 10) : day
}

/** No text of a number ends with a zero behind its point, as amounts are shown. */
const readSearch = (text: string, column: FilteredColumn): string | undefined => {
  if (!column.isNumeric) return holdsDays(column) ? readDay(text, column) : undefined
  const number = readTypedNumber(text)
  return typeof column.sample === 'number' && /\.\d*0$/.test(number ?? '') ? `=${Number(number)}` : number
}

/** The filter with its number or day as the database writes it, or what is wrong with that. */
const readFilter = (
  filter: ColumnFilter,
  column: FilteredColumn,
  rows: readonly RowValues[],
): ColumnFilter | { problem: string } => {
  const rule = parseColumnFilter(filter.value)
  if (rule.kind === 'search') return { ...filter, value: readSearch(rule.text, column) ?? filter.value }
  const { isNumeric } = column
  if (rule.kind !== 'comparison' || !(isNumeric || holdsDays(column))) return filter
  const { operator, operand } = rule
  const kind = isNumeric ? 'number' : 'day'
  const plain = isNumeric ? readTypedNumber(operand) : readComparedDay(operand, column)
  if (plain !== undefined) return { ...filter, value: filter.value.replace(operand, plain) }
  // Between the numbers of a file there may be a text, such as "n/a".
  const isText = (operator === '=' || operator === '<>') && !isMistyped(operand, kind, rows.map(column.read))
  return isText ? filter : { problem: explainMistyped(operand, kind) }
}

/** The rows and the SQL are filtered by the same numbers and days, whatever language they were typed in. */
export const readColumnFilters = (
  filters: readonly ColumnFilter[],
  columns: readonly FilteredColumn[],
  rows: readonly RowValues[],
) => {
  const columnFilters: ColumnFilter[] = []
  /** By column. What isn't read matches nothing. */
  const problems = new Map<string, string>()
  for (const filter of filters) {
    const column = columns.find(({ name }) => name === filter.id)
    const read = column ? readFilter(filter, column, rows) : filter
    if ('problem' in read) problems.set(filter.id, read.problem)
    else columnFilters.push(read)
  }
  return { columnFilters, problems }
}

/** What a person would type to see the rows with this value. */
export const typedFilterFor = (
  value: CellValue | undefined,
  { isNumeric }: Pick<GridColumn, 'isNumeric'>,
): string | undefined => {
  const text = filterTextForCell(value)
  return text && isNumeric && isDecimalText(formatCellRawText(value)) ? writeNumber(text) : text
}
