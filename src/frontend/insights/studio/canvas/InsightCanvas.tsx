import { ChartColumn, CircleAlert, Rows3 } from 'lucide-react'
import { ComingView } from '@/frontend/common/ComingView'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { hasOwnRows } from '@/frontend/insights/drafts/hasOwnRows'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { refreshInsight } from '@/frontend/insights/studio/refreshInsight'
import { openInsightSql } from '@/frontend/insights/studio/source/openInsightSql'
import { isHere } from '@/frontend/shell/coming'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { SHOW_ME_VISUAL_META } from '@/shared/insights/recognition/showMeVisualMeta'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import { InsightChart } from './InsightChart'
import { KeyFigures } from './KeyFigures'
import { StarterState } from './StarterState'

const FAILED = 'Unable to Load Data Source'

const Retry = ({ size }: { size?: 'small' }) => (
  <Button size={size} onClick={refreshInsight}>
    Retry
  </Button>
)

/** The insight drawn by the visual of its kind, or what stands in for it. */
export const InsightCanvas = ({ draft }: { draft: InsightRecord }) => {
  const dataset = useInsightsStore((state) => state.dataset)
  const isLoading = useInsightsStore((state) => state.datasetLoading)
  const error = useInsightsStore((state) => state.datasetError)

  if (dataset) {
    return (
      <div className="flex h-full flex-col">
        {error && (
          <div className="px-4 pt-3">
            <Callout kind="error" title={FAILED} action={<Retry size="small" />}>
              {error}
            </Callout>
          </div>
        )}
        <div className="min-h-0 flex-1">
          <Visual draft={draft} dataset={dataset} />
        </div>
      </div>
    )
  }
  if (isLoading) return <ViewLoading text="Loading dataset…" />
  if (error) {
    return (
      <div role="alert" className="h-full">
        <EmptyState
          icon={CircleAlert}
          title={FAILED}
          actions={
            <>
              <Retry />
              <Button variant="quiet" onClick={openInsightSql}>
                Open SQL in Editor
              </Button>
            </>
          }
        >
          {error}
        </EmptyState>
      </div>
    )
  }
  return hasOwnRows(draft.source) ? <NoRows /> : <StarterState />
}

const NoRows = () => (
  <EmptyState icon={Rows3} title="Query returned 0 rows">
    Try a different source or clear filters to visualize data.
  </EmptyState>
)

const Visual = ({ draft, dataset }: { draft: InsightRecord; dataset: InsightDataset }) => {
  const { visualType } = draft
  if (dataset.rows.length === 0) return <NoRows />
  if (visualType === 'kpi') return <KeyFigures draft={draft} dataset={dataset} />
  if (isHere(visualType)) return <InsightChart draft={draft} dataset={dataset} />
  const title = SHOW_ME_VISUAL_META.find((visual) => visual.visualType === visualType)?.label
  return <ComingView icon={getInsightVisualIcon(visualType) ?? ChartColumn} title={title ?? visualType} />
}
