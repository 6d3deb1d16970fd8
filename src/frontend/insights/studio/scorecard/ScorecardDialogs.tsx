import { useEffect } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { closeScorecardDialog, useScorecardDialog } from './scorecardDialog'

const ScorecardMetricDrawer = lazyPart(
  () => import('@/frontend/insights/metricDrawer/ScorecardMetricDrawer'),
  'ScorecardMetricDrawer',
)
const ScorecardQueryBuilderModal = lazyPart(
  () => import('@/frontend/insights/scorecardBuilder/ScorecardQueryBuilderModal'),
  'ScorecardQueryBuilderModal',
)

/** Whichever of the two is open. Each opening starts afresh. */
export const ScorecardDialogs = ({ draft }: { draft: InsightRecord }) => {
  const { dialog } = useScorecardDialog()
  // It must not wait for the next insight that comes to the front.
  useEffect(() => closeScorecardDialog, [])
  return (
    <AwaitParts>
      {dialog?.kind === 'metric' && (
        <ScorecardMetricDrawer
          metric={dialog.metric}
          initialField={dialog.initialField?.name}
          onClose={closeScorecardDialog}
        />
      )}
      {dialog?.kind === 'builder' && (
        <ScorecardQueryBuilderModal
          initialState={draft.scorecardConfig?.queryBuilderState}
          onClose={closeScorecardDialog}
        />
      )}
    </AwaitParts>
  )
}
