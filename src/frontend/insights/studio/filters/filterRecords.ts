import { hasParseableDates } from '@/frontend/insights/studio/fields/dateParts'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { readFigure } from '@/shared/insights/engine/values/toFiniteNumber'
import type { FilterValue, InsightFilter } from '@/shared/insights/insightFilter'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { writeNumber } from '@/shared/typedValues'

/** Reads all rows: a field's own statistics cover only the first ones. */
export const findNumberRange = (rows: RowValues[], field: string): { min?: number; max?: number } => {
  const read = cellReader(field)
  let min = Number.POSITIVE_INFINITY
  let max = Number.NEGATIVE_INFINITY
  for (const row of rows) {
    const number = readFigure(read(row))
    if (number === null) continue
    if (number < min) min = number
    if (number > max) max = number
  }
  return min <= max ? { min, max } : {}
}

/** A filter that every value passes: a range from the lowest to the highest, or an empty list. */
export const createFilter = (
  field: ClassifiedField,
  rows: RowValues[],
  dateBucket?: DateBucket,
): InsightFilter => {
  const id = `flt-${Date.now()}-${Math.random().toString(36).slice(2, 6)}`
  const filter = { id, field: field.name, enabled: true }
  if (dateBucket && dateBucket !== 'raw') return { ...filter, dateBucket, operator: 'in', values: [] }
  if (field.kind === 'measure')
    return { ...filter, operator: 'between', ...findNumberRange(rows, field.name) }
  return hasParseableDates(field)
    ? { ...filter, operator: 'between', min: field.stats.minDate, max: field.stats.maxDate }
    : { ...filter, operator: 'in', values: [] }
}

const writeBound = (bound: FilterValue = ''): string =>
  typeof bound === 'number' ? writeNumber(bound) : String(bound) || '…'

const SIGNS = { eq: '=', neq: '≠', gt: '>', gte: '≥', lt: '<', lte: '≤' }

export const summarizeFilter = ({ operator, values = [], min, max }: InsightFilter): string => {
  const [first = ''] = values
  switch (operator) {
    case 'in':
      if (values.length === 0) return 'All'
      return values.length <= 2 ? values.join(', ') : `${first}, +${values.length - 1}`
    case 'between':
      return `${writeBound(min)} – ${writeBound(max)}`
    case 'contains':
      return `contains "${first}"`
    case 'is_not_null':
      return 'Not Blank'
    case 'is_null':
      return 'Blank'
    case 'not_in':
      return `≠ ${values.join(', ')}`
    case 'gt':
    case 'gte':
      return `${SIGNS[operator]} ${writeBound(min ?? first)}`
    case 'lt':
    case 'lte':
      return `${SIGNS[operator]} ${writeBound(max ?? min ?? first)}`
    case 'eq':
    case 'neq':
      return `${SIGNS[operator]} ${writeBound(values[0] ?? min)}`
    default:
      return operator
  }
}
