import { hasParseableDates } from '@/frontend/insights/studio/fields/dateParts'
import type { DateBucket } from '@/shared/insights/dateBucket'
import type { FilterValue, InsightFilter } from '@/shared/insights/insightFilter'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { writeNumber } from '@/shared/typedValues'

/** It has no ends or values yet: those of today's rows would leave out tomorrow's. */
export const createFilter = (field: ClassifiedField, dateBucket?: DateBucket): InsightFilter => {
  const id = `flt-${Date.now()}-${Math.random().toString(36).slice(2, 6)}`
  const filter = { id, field: field.name, enabled: true }
  if (dateBucket && dateBucket !== 'raw') return { ...filter, dateBucket, operator: 'in', values: [] }
  return field.kind === 'measure' || hasParseableDates(field)
    ? { ...filter, operator: 'between' }
    : { ...filter, operator: 'in', values: [] }
}

export const hasNoEnds = ({ operator, min = '', max = '' }: InsightFilter): boolean =>
  operator === 'between' && min === '' && max === ''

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
