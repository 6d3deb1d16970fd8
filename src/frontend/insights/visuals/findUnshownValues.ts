import type { RowValues } from '@/shared/data/cellValue'
import { leaveOutUndated } from '@/shared/insights/engine/chart/leaveOutUndated'
import { findTexts } from '@/shared/insights/engine/rows/findTexts'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import type { VisualType } from '@/shared/insights/visualType'
import type { VisualSettings } from './visualPatch'

const DRAW_ALL_MEASURES = new Set<VisualType>(['bar', 'horizontal_bar', 'stacked_bar', 'line', 'area', 'kpi'])

interface UnshownValues {
  /** Set if there is nothing to draw. */
  problem?: string
  leftOut: string[]
}

type Measured = Pick<VisualSettings, 'visualType' | 'encoding'>

const findValues = ({ visualType, encoding }: Measured, rows: RowValues[]): UnshownValues => {
  const { y } = encoding
  // A scorecard reports this for each metric.
  const shown = visualType === 'scorecard' ? [] : DRAW_ALL_MEASURES.has(visualType) ? y : y.slice(0, 1)
  const found = shown.map(({ field, aggregation }) => findTexts(rows, field, aggregation))
  const undated = leaveOutUndated(rows, encoding, visualType).note ?? []
  const notes = [...new Set(found.flatMap((texts) => texts?.note ?? []))].concat(undated)
  // A point on a map is worth drawing without its number.
  const isEmpty = visualType !== 'geo_points' && found.length > 0 && found.every((texts) => texts?.isAll)
  if (isEmpty) return { problem: notes[0], leftOut: [] }
  // Its shelf takes several measures, of which it shows the first.
  const others = visualType === 'pivot_grid' ? y.slice(1).map((item) => formatShelfLabel(item, 'SUM')) : []
  return { leftOut: others.length > 0 ? [...notes, `Not shown in a pivot: ${others.join(', ')}`] : notes }
}

/** Describes what a visual leaves out of its measures. */
export const findUnshownValues = (settings: Measured, rows: RowValues[]): UnshownValues => {
  try {
    return findValues(settings, rows)
  } catch {
    // A damaged file may hold anything. Only its own visual may fail, not the dashboard or an export.
    return { leftOut: [] }
  }
}

/** What the figures don't cover: rows that the source lacks, and values that aren't drawn. */
export const listLeftOut = (settings: Measured, dataset: InsightDataset | null | undefined): string[] => [
  ...(dataset?.leftOut ? [dataset.leftOut] : []),
  ...findUnshownValues(settings, dataset?.rows ?? []).leftOut,
]
