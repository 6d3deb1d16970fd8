import type { RowValues } from '@/shared/data/cellValue'
import { findTexts } from '@/shared/insights/engine/rows/findTexts'
import type { VisualType } from '@/shared/insights/visualType'
import type { VisualSettings } from './visualPatch'

const DRAW_ALL_MEASURES = new Set<VisualType>(['bar', 'horizontal_bar', 'stacked_bar', 'line', 'area', 'kpi'])

/** What a visual leaves out of its measures, as it is no number; `problem` where there is nothing else to draw. */
export const findTextValues = (
  { visualType, encoding: { y } }: Pick<VisualSettings, 'visualType' | 'encoding'>,
  rows: RowValues[],
): { problem?: string; leftOut: string[] } => {
  // A scorecard says it of each metric.
  const shown = visualType === 'scorecard' ? [] : DRAW_ALL_MEASURES.has(visualType) ? y : y.slice(0, 1)
  const found = shown.map(({ field, aggregation }) => findTexts(rows, field, aggregation))
  const notes = [...new Set(found.flatMap((values) => values?.note ?? []))]
  // A point on a map is worth drawing without its number.
  const isEmpty = visualType !== 'geo_points' && found.every((values) => values?.isAll)
  return isEmpty ? { problem: notes[0], leftOut: [] } : { leftOut: notes }
}
