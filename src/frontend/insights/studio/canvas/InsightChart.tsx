import { ChartColumn } from 'lucide-react'
import { ChartCanvas } from '@/frontend/insights/charts/ChartCanvas'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Truncate } from '@/frontend/ui/Truncate'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import { describeShelves } from './describeShelves'
import { useDrawnChart } from './useDrawnChart'

export const InsightChart = ({ draft, dataset }: { draft: InsightRecord; dataset: InsightDataset }) => {
  const option = useDrawnChart(draft, dataset)
  if (!option) {
    return (
      <EmptyState icon={ChartColumn} title="Drop Fields onto the Shelves Above">
        Drag a Dimension or Date to X-Axis and a Measure to Y-Axis, or double-click any field on the left.
      </EmptyState>
    )
  }
  return (
    <figure className="flex h-full flex-col gap-2 p-4">
      <figcaption className="px-1 text-secondary">
        <Truncate>{describeShelves(draft)}</Truncate>
      </figcaption>
      <ChartCanvas option={option} className="min-h-0 flex-1" />
    </figure>
  )
}
