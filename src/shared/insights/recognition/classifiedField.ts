import type { ColumnMeaning } from '@/shared/columns/describeColumn'
import type { FieldKind, GeoRole } from '@/shared/insights/fieldOverride'

/** What is known about a column of a dataset. */
export interface ClassifiedField {
  name: string
  dataType: string
  kind: FieldKind
  geoRole: GeoRole
  /** How it adds up, and how its figures are written. */
  meaning: ColumnMeaning
  /** The user decided its kind or its role. */
  isOverridden?: true
  stats: FieldStats
}

/** Of at most 200 values that aren't blank. */
export interface FieldStats {
  /** The dataset's rows, at most 200. */
  sampleSize: number
  nonNullCount: number
  distinctCount: number
  minNumber?: number
  maxNumber?: number
  /** The first and last day among all rows of a date column, as `YYYY-MM-DD`. */
  minDate?: string
  maxDate?: string
  /** Present where no year, or no month, has more than one of the days. */
  step?: 'year' | 'month'
  /** The rows are in the order of this column's periods. */
  isTimeline?: true
  /** The map doesn't know most of its towns. */
  hasUnknownTowns?: true
}
