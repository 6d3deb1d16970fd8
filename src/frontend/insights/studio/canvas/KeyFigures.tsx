/*
 * Shows measures as large numbers by running the chart calculation without an x field and taking
 * the first value of each series.
 */
import { useMemo } from 'react'
import { Truncate } from '@/frontend/ui/Truncate'
import { buildChartData } from '@/shared/insights/engine/chart/buildChartData'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

/**
 * Further measures are dropped without a notice: of 6, the first 4 are shown.
 */
const MAX_FIGURES = 4

/** The measures over all rows, each as one large number. */
export const KeyFigures = ({ draft, dataset }: { draft: InsightRecord; dataset: InsightDataset }) => {
  const { rows } = dataset
  const { encoding, filters } = draft
  const figures = useMemo(() => {
    // Passing on y alone leaves out the other shelves, so no grouping splits the measures. The
    // filters still apply.
    const { series } = buildChartData(rows, { y: encoding.y }, filters)
    return series.slice(0, MAX_FIGURES)
  }, [rows, encoding, filters])
  // With exactly one row the label is the plain field; otherwise it is the name of the series.
  return (
    <div className="flex h-full flex-wrap place-content-center gap-3 overflow-y-auto p-6">
      {figures.map(({ name, field, values, format }) => (
        <div
          key={name}
          className="grid min-w-60 max-w-full justify-items-center gap-2 rounded-2xl border border-line bg-subtle px-10 py-8 text-center shadow-low"
        >
          <Truncate className="max-w-full text-secondary">{rows.length === 1 ? field : name}</Truncate>
          <strong className="max-w-full truncate font-semibold text-[44px] text-accent leading-13 tabular-nums tracking-tight">
            {formatInsightNumber(values[0], format)}
          </strong>
        </div>
      ))}
    </div>
  )
}
