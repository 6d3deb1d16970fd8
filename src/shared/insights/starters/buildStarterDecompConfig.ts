/*
 * Proposes the dimensions, opened levels and measure of a decomposition tree. Stored dimensions
 * win outright; otherwise the shelved fields come first and ranked columns fill the list. The
 * first dimension then serves twice: as the opened level if none is stored, and as the field to
 * count if no measure is found.
 */
import { normalizeDecompConfig, readDimensions } from '@/shared/insights/configs/normalizeDecompConfig'
import type { DecompConfig, DecompDimension } from '@/shared/insights/decompConfig'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { countRows, ROW_COUNT } from '@/shared/insights/recognition/countRows'
import { tellsRowsApart } from '@/shared/insights/recognition/pickBestFields'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { pickStarterMeasure } from './pickStarterMeasure'

/**
 * One value can't split anything and gets 1 point; 2 to 12 values get 40, 13 to 30 get 28, 31 to
 * 80 get 12.
 */
const scoreDistinct = (count: number): number => {
  if (count < 1 || count > 80) return 0
  if (count === 1) return 1
  if (count <= 12) return 40
  return count <= 30 ? 28 : 12
}

/**
 * Dates and dimensions return before geoRole is read, so pickDimensions has to check for
 * coordinates itself.
 */
const scoreKind = ({ kind, geoRole }: ClassifiedField): number => {
  if (kind === 'date') return 6
  if (kind === 'dimension') return 15
  return geoRole === 'latitude' || geoRole === 'longitude' ? -40 : 12
}

/**
 * A dimension with 5 values that doesn't tell rows apart gets 35 + 15 + 40 = 90; a date with 30
 * gets 35 + 6 + 28 = 69.
 */
const score = (field: ClassifiedField): number =>
  (tellsRowsApart(field) ? 0 : 35) + scoreKind(field) + scoreDistinct(field.stats.distinctCount)

/** The columns that a tree may split by, the most telling first. */
const rankDecompCandidateDimensions = (classifiedFields: ClassifiedField[]): ClassifiedField[] =>
  classifiedFields.filter(({ kind }) => kind !== 'measure').toSorted((a, b) => score(b) - score(a))

const MAX_DIMENSIONS = 8
/** Candidates join only up to here. */
const ENOUGH_DIMENSIONS = 5

export interface DecompStarter {
  decompConfig: DecompConfig
  measureField: ShelfItem
}

/** The tree's dimensions and measure, first from the shelves and settings, then from the data. */
export const buildStarterDecompConfig = (
  classifiedFields: ClassifiedField[],
  encoding: InsightEncoding = { y: [] },
  existing: Partial<DecompConfig> = {},
): DecompStarter => {
  const explainByFields = existing.explainByFields?.length
    ? distinct(existing.explainByFields)
    : pickDimensions(classifiedFields, encoding)
  const [first] = explainByFields
  // The active path is kept only along with stored levels, because its entries point at levels by
  // index.
  const opened = existing.expandedDimensions?.length ? existing.expandedDimensions : undefined
  return {
    decompConfig: normalizeDecompConfig({
      ...existing,
      explainByFields,
      expandedDimensions:
        opened ?? (first ? [{ field: first.field, dateBucket: first.dateBucket, splitMode: 'manual' }] : []),
      activePath: opened ? (existing.activePath ?? []) : [],
    }),
    measureField: pickStarterMeasure(classifiedFields, encoding) ?? countOf(first),
  }
}

const countOf = (dimension: DecompDimension | undefined): ShelfItem =>
  dimension ? countRows(dimension.field) : ROW_COUNT

/**
 * The cut comes last, so entries that readDimensions drops use up none of the eight places.
 */
const distinct = (dimensions: DecompDimension[]): DecompDimension[] =>
  readDimensions(dimensions).slice(0, MAX_DIMENSIONS)

const pickDimensions = (
  classifiedFields: ClassifiedField[],
  { x, xLevels, color, pivotRows = [], pivotColumns = [] }: InsightEncoding,
): DecompDimension[] => {
  // Non-empty xLevels replace x rather than add to it.
  const categories = xLevels?.length ? xLevels : [x]
  const shelved = [...categories, color, ...pivotRows, ...pivotColumns].filter((item) => item !== undefined)
  const dimensions = distinct(shelved)
  const ranked = rankDecompCandidateDimensions(classifiedFields)
  for (const candidate of ranked) {
    if (dimensions.length >= ENOUGH_DIMENSIONS) break
    const { name, kind, geoRole } = candidate
    const isCoordinate = geoRole === 'latitude' || geoRole === 'longitude'
    const isTaken = dimensions.some(({ field }) => field === name)
    // A column that tells rows apart is accepted only while the list is still empty.
    if (isCoordinate || isTaken || (dimensions.length > 0 && tellsRowsApart(candidate))) continue
    dimensions.push(kind === 'date' ? { field: name, dateBucket: 'iso_month' } : { field: name })
  }
  // The list is still empty here only if there were no candidates or all were coordinates; then
  // the best-ranked one, if any, is used after all.
  const [best] = ranked
  return dimensions.length === 0 && best ? [{ field: best.name }] : dimensions
}
