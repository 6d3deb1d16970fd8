import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import { readFigure } from '@/shared/insights/engine/values/toFiniteNumber'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { type GeoCoordinate, isCoordinateInUs, isValidCoordinate } from './geoCoordinate'

/** Values that name no place on the map, each with how often it came and why it doesn't. */
export type UnmatchedTally = Map<string, { count: number; reason: string }>

export const trackUnmatched = (tally: UnmatchedTally, label: string, reason: string, count = 1): void => {
  const key = label || BLANK_LABEL
  const known = tally.get(key)
  if (known) known.count += count
  else tally.set(key, { count, reason })
}

/** A point of a map layer. */
export interface GeoPoint {
  id: string
  label: string
  coord: GeoCoordinate
  /** Its size or colour. Null where the measure has no value. */
  value: number | null
  /** The rows behind it. */
  count: number
  colorGroup?: string
  /** The raw cells, by their label. */
  tooltipValues?: Record<string, CellValue | undefined>
  regionName?: string
}

interface CoordinatePointsResult {
  points: GeoPoint[]
  usCount: number
  matchedRowCount: number
}

/** A cell's text, empty ones included; undefined where the cell is missing. */
export const textReader = (item: ShelfItem | undefined): ((row: RowValues) => string | undefined) => {
  if (!item) return () => undefined
  const read = cellReader(item.field)
  return (row) => {
    const value = read(row)
    return value === undefined || value === null ? undefined : plainCellText(value)
  }
}

/** One point for each row with a coordinate; the others go to the tally. */
export const resolveCoordinatePoints = (
  rows: RowValues[],
  latField: string,
  lonField: string,
  { x, y: [measure], color, tooltip }: InsightEncoding,
  tally: UnmatchedTally,
): CoordinatePointsResult => {
  const readLatitude = cellReader(latField)
  const readLongitude = cellReader(lonField)
  const readMeasure = measure && cellReader(measure.field)
  const readLabel = textReader(x)
  const readColor = textReader(color)
  const details = tooltip?.map(({ alias, field }) => ({ label: alias ?? field, read: cellReader(field) }))

  const points: GeoPoint[] = []
  let usCount = 0
  rows.forEach((row, index) => {
    const [latitude, longitude] = [readLatitude(row), readLongitude(row)]
    const coord = isValidCoordinate(latitude, longitude)
    if (!coord) {
      const [latText, lonText] = [latitude, longitude].map((cell) => plainCellText(cell ?? 'null'))
      trackUnmatched(tally, `(${latText}, ${lonText})`, 'Invalid or out-of-range latitude/longitude')
      return
    }
    if (isCoordinateInUs(coord)) usCount++
    const colorGroup = readColor(row)
    points.push({
      id: `pt-${index}`,
      label: readLabel(row) ?? `${coord.lat.toFixed(4)}, ${coord.lon.toFixed(4)}`,
      coord,
      value: readMeasure ? readFigure(readMeasure(row)) : 1,
      count: 1,
      ...(colorGroup !== undefined && { colorGroup }),
      ...(details?.length && {
        tooltipValues: Object.fromEntries(details.map(({ label, read }) => [label, read(row)])),
      }),
    })
  })
  return { points, usCount, matchedRowCount: points.length }
}
