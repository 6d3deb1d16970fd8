import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { createBucketReader } from '@/shared/insights/engine/values/bucketValue'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { FieldKind, FieldOverride, GeoRole } from '@/shared/insights/fieldOverride'
import type { ClassifiedField, FieldStats } from './classifiedField'
import { isDateType } from './columnRoles'
import { detectGeoRole } from './detectGeoRole'
import { isMeasureColumn } from './isMeasureColumn'

const ISO_DATE_STRING_RE =
  /^\d{4}[-/]\d{1,2}(?:[-/]\d{1,2})?(?:[T\s]\d{1,2}:\d{2}(?::\d{2}(?:\.\d+)?)?(?:Z|[+-]\d{2}:?\d{2})?)?$/i

const isDate = (value: unknown): boolean =>
  (value instanceof Date || (typeof value === 'string' && ISO_DATE_STRING_RE.test(value.trim()))) &&
  parseUtcDate(value) !== null

/** By its type, else by its values. Numbers are never taken for dates. */
const isDateColumn = (dataType: string, samples: unknown[]): boolean =>
  isDateType(dataType) || (samples.length > 0 && samples.filter(isDate).length / samples.length >= 0.8)

const SAMPLE_LIMIT = 200

type Column = Pick<ResultColumn, 'name' | 'dataType'>

/** The first values that aren't blank, however far down they begin. */
const takeSamples = (rows: RowValues[], name: string): NonNullable<unknown>[] => {
  const read = cellReader(name)
  const samples: NonNullable<unknown>[] = []
  for (const row of rows) {
    const value = read(row)
    if (isBlank(value)) continue
    samples.push(value)
    if (samples.length === SAMPLE_LIMIT) break
  }
  return samples
}

const decideKind = (
  { name, dataType }: Column,
  geoRole: GeoRole,
  samples: unknown[],
  distinctCount: number,
): FieldKind => {
  if (geoRole !== 'none') return 'geo'
  if (isDateColumn(dataType, samples)) return 'date'
  return isMeasureColumn(name, dataType, samples, distinctCount) ? 'measure' : 'dimension'
}

const numberRange = (samples: unknown[]): Pick<FieldStats, 'minNumber' | 'maxNumber'> => {
  const numbers = samples.map(toFiniteNumber).filter((number) => number !== null)
  return numbers.length === 0 ? {} : { minNumber: Math.min(...numbers), maxNumber: Math.max(...numbers) }
}

const ISO_DAY_RE = /^\d{4}-\d\d-\d\d$/

/** Of all rows: a table in order of time begins in one year and ends in another. */
const dateRange = (rows: RowValues[], name: string): Pick<FieldStats, 'minDate' | 'maxDate'> => {
  const read = cellReader(name)
  const toDay = createBucketReader('iso_day')
  const days = new Set(rows.map((row) => toDay(read(row))))
  const sorted = [...days].filter((day) => ISO_DAY_RE.test(day)).toSorted()
  const [minDate] = sorted
  return minDate === undefined ? {} : { minDate, maxDate: sorted.at(-1) }
}

/** What each column holds, by its name, its type and its first values. The user's corrections win. */
export const classifyFields = (
  columns: Column[],
  rows: RowValues[],
  overrides: Record<string, FieldOverride> = {},
): ClassifiedField[] =>
  columns.map((column) => {
    const { name, dataType } = column
    const override = Object.hasOwn(overrides, name) ? overrides[name] : undefined
    const samples = takeSamples(rows, name)
    const distinctCount = new Set(samples.map(plainCellText)).size

    const detectRole = () => detectGeoRole(name, samples, distinctCount)
    const isDecidedElsewise = override?.kind !== undefined && override.kind !== 'geo'
    const geoRole = override?.geoRole ?? (isDecidedElsewise ? 'none' : detectRole())
    const kind = override?.kind ?? decideKind(column, geoRole, samples, distinctCount)
    return {
      name,
      dataType,
      kind,
      geoRole,
      ...((override?.kind ?? override?.geoRole) && { isOverridden: true }),
      stats: {
        sampleSize: Math.min(rows.length, SAMPLE_LIMIT),
        nonNullCount: samples.length,
        distinctCount,
        ...numberRange(samples),
        ...(kind === 'date' && dateRange(rows, name)),
      },
    }
  })
