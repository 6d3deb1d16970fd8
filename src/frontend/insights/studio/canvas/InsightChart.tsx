/*
 * Draws an insight as a chart with a caption that describes its shelves. The hook turns draft and
 * dataset into a chart option, and both the caption's extent and the canvas build on its result.
 */
import { ChartColumn } from 'lucide-react'
import { ChartCanvas } from '@/frontend/insights/charts/ChartCanvas'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Truncate } from '@/frontend/ui/Truncate'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import { describeExtent, describeShelves } from './describeShelves'
import { useDrawnChart } from './useDrawnChart'

export const InsightChart = ({ draft, dataset }: { draft: InsightRecord; dataset: InsightDataset }) => {
  const drawn = useDrawnChart(draft, dataset)
  // No chart means that the shelves don't hold enough to draw yet, so the user is told what to
  // drop where.
  if (!drawn) {
    return (
      <EmptyState icon={ChartColumn} title="Drop Fields onto the Shelves Above">
        Drag a Dimension or Date to X-Axis and a Measure to Y-Axis, or double-click any field on the left.
      </EmptyState>
    )
  }
  const { option, groupCount } = drawn
  // May be empty, in which case the caption ends without the dot.
  const extent = describeExtent(draft.encoding, groupCount)
  return (
    <figure className="flex h-full flex-col gap-2 p-4">
      <figcaption className="flex gap-1.5 px-1 text-secondary">
        <Truncate>{describeShelves(draft)}</Truncate>
        {extent && <span className="shrink-0 text-muted">· {extent}</span>}
      </figcaption>
      <ChartCanvas option={option} className="min-h-0 flex-1" />
    </figure>
  )
}
