import { toDayText } from '@/shared/data/dateText'
import { plainCellText } from '@/shared/grid/rows/cellText'
import { type Bucketed, createBucketReader } from '@/shared/insights/engine/values/bucketValue'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { orderAgainst } from '@/shared/insights/engine/values/compareOrdered'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import { ISO_DATE_ONLY_RE, MS_PER_DAY, parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import { valuesEqual } from '@/shared/insights/engine/values/valuesEqual'
import type { FilterValue, InsightFilter } from '@/shared/insights/insightFilter'

export type CellTest = (value: unknown) => boolean

/** A filter but for its bucket, which `alignYear` may have changed. */
type Condition = Omit<InsightFilter, 'dateBucket'>

/** How a filter judges blank cells, and the others. */
interface Rule {
  blank: boolean
  other: CellTest
}

const always = () => true
const never = () => false
const KEEP_ALL: Rule = { blank: true, other: always }

const textOf = (value: NonNullable<unknown>): string => toDayText(plainCellText(value))

/** Whether a cell is one of the values. Most cells are decided by their text. */
const createValueTest = (values: FilterValue[]): CellTest => {
  const texts = new Set(values.map(textOf))
  const areTexts = values.every((value) => typeof value === 'string')
  return (cell) => {
    if (isBlank(cell)) return values.some((value) => value === cell)
    return (
      texts.has(textOf(cell)) ||
      (!(areTexts && typeof cell === 'string') && values.some((value) => valuesEqual(cell, value)))
    )
  }
}

const listRule = (values: FilterValue[], isWanted: boolean): Rule => {
  if (values.length === 0) return KEEP_ALL
  const isListed = createValueTest(values)
  return {
    blank: values.some((value) => String(value) === BLANK_LABEL) === isWanted,
    other: (value) => isListed(value) === isWanted,
  }
}

const orderRule = (bound: unknown, accepts: (order: number) => boolean): Rule => {
  const compare = orderAgainst(bound)
  return {
    blank: false,
    other: (value) => {
      const order = compare(value)
      return order !== null && accepts(order)
    },
  }
}

/** An upper bound that names a day takes in all of that day, not just its midnight. */
const upTo = (bound: unknown): Rule => {
  const rule = orderRule(bound, (order) => order <= 0)
  const lastDay = typeof bound === 'string' && ISO_DATE_ONLY_RE.test(bound.trim()) && parseUtcDate(bound)
  if (!lastDay) return rule
  const nextDay = lastDay.getTime() + MS_PER_DAY
  return {
    blank: false,
    other: (value) => {
      const time = parseUtcDate(value)?.getTime()
      return time === undefined ? rule.other(value) : time < nextDay
    },
  }
}

const containsRule = (needle: unknown): Rule => {
  const text = isBlank(needle) ? '' : plainCellText(needle).toLowerCase()
  if (text === '') return KEEP_ALL
  return {
    blank: false,
    other: (value) => !isBlank(value) && plainCellText(value).toLowerCase().includes(text),
  }
}

const betweenRule = ({ min = '', max = '' }: Condition): Rule => {
  if (min === '' && max === '') return KEEP_ALL
  const from = min === '' ? always : orderRule(min, (order) => order >= 0).other
  const to = max === '' ? always : upTo(max).other
  return { blank: false, other: (value) => from(value) && to(value) }
}

const ruleOf = (filter: Condition): Rule => {
  const { operator, values, min, max } = filter
  const [first] = values ?? []
  const operand = first ?? min
  switch (operator) {
    case 'is_null':
      return { blank: true, other: never }
    case 'is_not_null':
      return { blank: false, other: always }
    case 'in':
    case 'not_in':
      return listRule(values ?? [], operator === 'in')
    case 'eq':
    case 'neq':
      return listRule(operand === undefined || operand === null ? [] : [operand], operator === 'eq')
    case 'gt':
      return orderRule(min ?? first, (order) => order > 0)
    case 'gte':
      return orderRule(min ?? first, (order) => order >= 0)
    case 'lt':
      return orderRule(max ?? min ?? first, (order) => order < 0)
    case 'lte':
      return upTo(max ?? min ?? first)
    case 'between':
      return betweenRule(filter)
    case 'contains':
      return containsRule(operand)
    // One that only another version knows.
    default:
      operator satisfies never
      return KEEP_ALL
  }
}

/** A filter made ready for many cells. */
export const createFilterTest = (filter: Condition & Bucketed): CellTest => {
  const { blank, other } = ruleOf(filter)
  if (!filter.dateBucket || filter.dateBucket === 'raw')
    return (value) => (isBlank(value) ? blank : other(value))
  const toLabel = createBucketReader(filter.dateBucket)
  return (value) => (isBlank(value) ? blank : other(toLabel(value)))
}

export const matchesFilter = (rawVal: unknown, filter: InsightFilter): boolean =>
  createFilterTest(filter)(rawVal)
