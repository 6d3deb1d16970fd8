import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'

const DATE_TYPE_RE = /date|time/i
const ISO_DATE_STRING_RE =
  /^\d{4}[-/]\d{1,2}(?:[-/]\d{1,2})?(?:[T\s]\d{1,2}:\d{2}(?::\d{2}(?:\.\d+)?)?(?:Z|[+-]\d{2}:?\d{2})?)?$/i

const isDate = (value: unknown): boolean =>
  (value instanceof Date || (typeof value === 'string' && ISO_DATE_STRING_RE.test(value.trim()))) &&
  parseUtcDate(value) !== null

/** By its type, else by its values. Numbers are never taken for dates. */
export const isDateColumn = (dataType: string, samples: unknown[]): boolean =>
  DATE_TYPE_RE.test(dataType) || (samples.length > 0 && samples.filter(isDate).length / samples.length >= 0.8)
