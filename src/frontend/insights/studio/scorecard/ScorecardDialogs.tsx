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

/** The open dialog of the two, if any. Each opening starts afresh. */
export const ScorecardDialogs = ({ draft }: { draft: InsightRecord }) => {
  const { dialog } = useScorecardDialog()
  // Otherwise the dialog would open again with the next insight.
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
