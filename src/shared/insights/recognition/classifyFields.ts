/*
 * Works out what each column means, whether it names places, and what its values look like. The
 * whole table is first searched for a column that gives the rows their own dates or periods,
 * because that affects how the other columns are described. Each column is then described from a
 * sample, and its role and kind follow unless the user has set them. The days of a date column are
 * read from all rows instead.
 */
import {
  type ColumnFacts,
  type ColumnMeaning,
  describeColumn,
  takeValues,
} from '@/shared/columns/describeColumn'
import { createPeriodReader } from '@/shared/columns/periods'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { createBucketReader } from '@/shared/insights/engine/values/bucketValue'
import { readFigure, toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { FieldKind, FieldOverride, GeoRole } from '@/shared/insights/fieldOverride'
import { resolveCity } from '@/shared/insights/gazetteer/resolveCity'
import type { ClassifiedField, FieldStats } from './classifiedField'
import { detectGeoRole } from './detectGeoRole'

const MOST_SAMPLES = 200

/**
 * A place outranks what the numbers suggest: a latitude may read as a measure and still becomes
 * 'geo'.
 */
const kindOf = ({ role }: ColumnMeaning, geoRole: GeoRole): FieldKind => {
  if (geoRole !== 'none') return 'geo'
  return role === 'date' || role === 'measure' ? role : 'dimension'
}

const numberRange = (samples: unknown[]): Pick<FieldStats, 'minNumber' | 'maxNumber'> => {
  // Values that aren't figures drop out. With none left the range is omitted, since the minimum of
  // nothing would be Infinity.
  const numbers = samples.map(readFigure).filter((number) => number !== null)
  return numbers.length === 0 ? {} : { minNumber: Math.min(...numbers), maxNumber: Math.max(...numbers) }
}

const ISO_DAY_RE = /^\d{4}-\d\d-\d\d$/

const findStep = (days: string[]): Pick<FieldStats, 'step'> => {
  // Tells whether the days stay distinct when cut to this many characters. 2024-01-01 and
  // 2024-02-01 differ in their first seven but share the first four, so their step is a month.
  const isAlone = (length: number) => new Set(days.map((day) => day.slice(0, length))).size === days.length
  if (days.length < 2 || !isAlone('2024-01'.length)) return {}
  return { step: isAlone('2024'.length) ? 'year' : 'month' }
}

/** Of all rows: a table in order of time begins in one year and ends in another. */
const dateRange = (rows: RowValues[], name: string): Pick<FieldStats, 'minDate' | 'maxDate' | 'step'> => {
  const read = cellReader(name)
  const toDay = createBucketReader('iso_day')
  const days = new Set(rows.map((row) => toDay(read(row))))
  // Days written this way sort as text in order of time. The pattern removes whatever the reader
  // returned for cells without a day.
  const sorted = [...days].filter((day) => ISO_DAY_RE.test(day)).toSorted()
  const [minDate] = sorted
  return minDate === undefined ? {} : { minDate, maxDate: sorted.at(-1), ...findStep(sorted) }
}

/** Where the rows follow them, periods tell how something went, and not what it is: a year of birth. */
const findTimeline = (samples: NonNullable<unknown>[]): Pick<FieldStats, 'isTimeline'> => {
  const readPeriod = createPeriodReader(samples.map(plainCellText))
  const ranks = samples.map(
    (value) => toFiniteNumber(value) ?? readPeriod(plainCellText(value))?.rank ?? Number.NaN,
  )
  // Equal neighbors fit both directions. An unreadable value ranks as NaN, for which no comparison
  // holds, so one among several values rules out both.
  const follow = (sign: 1 | -1) =>
    ranks.every((rank, index) => index === 0 || sign * (rank - (ranks[index - 1] ?? rank)) >= 0)
  return follow(1) || follow(-1) ? { isTimeline: true } : {}
}

/**
 * More than half must be unknown: three of five are too many, two of four are not.
 */
const hasUnknownTowns = (samples: unknown[]): boolean =>
  samples.filter((town) => !resolveCity(town)).length * 2 > samples.length

const isOverTime = (columns: Column[], rows: RowValues[]): boolean =>
  columns.some((column) => {
    const values = takeValues(rows, column.name)
    // In a table of up to 200 rows, a blank or a repeated value makes the set smaller than the row
    // count and disqualifies the column.
    const isUnique = new Set(values).size === Math.min(rows.length, MOST_SAMPLES)
    return isUnique && ['date', 'period'].includes(describeColumn(column, values).role)
  })

type Column = ColumnFacts & Pick<ClassifiedField, 'dataType'>

/** What each column holds. The user's corrections win. */
export const classifyFields = (
  columns: Column[],
  rows: RowValues[],
  overrides: Record<string, FieldOverride> = {},
): ClassifiedField[] => {
  const table = { isOverTime: isOverTime(columns, rows) }
  return columns.map((column, index) => {
    const { name, dataType } = column
    const override = Object.hasOwn(overrides, name) ? overrides[name] : undefined
    const samples = takeValues(rows, name)
    const distinctCount = new Set(samples.map(plainCellText)).size
    const found = describeColumn({ ...column, ...table, ordinalPosition: index + 1 }, samples)

    // Kept as a function so that detection is skipped when the user's choice already settles the
    // role.
    const detectRole = () => detectGeoRole(name, samples, distinctCount)
    const isDecidedElsewise = override?.kind !== undefined && override.kind !== 'geo'
    const geoRole = override?.geoRole ?? (isDecidedElsewise ? 'none' : detectRole())
    const kind = override?.kind ?? kindOf(found, geoRole)
    // A column that the user turned into a measure is averaged if its own description says
    // otherwise, as adding it up may mean nothing. The date range follows the final kind, the
    // timeline the description found.
    return {
      name,
      dataType,
      kind,
      geoRole,
      meaning: kind === 'measure' && found.role !== 'measure' ? { ...found, role: kind, adds: 'AVG' } : found,
      ...((override?.kind ?? override?.geoRole) && { isOverridden: true }),
      stats: {
        sampleSize: Math.min(rows.length, MOST_SAMPLES),
        nonNullCount: samples.length,
        distinctCount,
        ...numberRange(samples),
        ...(kind === 'date' && dateRange(rows, name)),
        ...(found.role === 'period' && findTimeline(samples)),
        ...(geoRole === 'city' && hasUnknownTowns(samples) && { hasUnknownTowns: true }),
      },
    }
  })
}
