import { create } from 'zustand'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { ScorecardMetric } from '@/shared/insights/scorecard/scorecardMetric'

type ScorecardDialog =
  /** Without `metric`, defines a new one, perhaps starting from a field. */
  { kind: 'metric'; metric?: ScorecardMetric; initialField?: ClassifiedField } | { kind: 'builder' }

/** Which of the two dialogs that define a scorecard is open. */
export const useScorecardDialog = create<{ dialog: ScorecardDialog | null }>(() => ({ dialog: null }))

export const openScorecardDialog = (dialog: ScorecardDialog): void => useScorecardDialog.setState({ dialog })

export const closeScorecardDialog = (): void => useScorecardDialog.setState({ dialog: null })

export const SCORECARD_TOOLS = {
  onAddMetric: () => openScorecardDialog({ kind: 'metric' }),
  onOpenQueryBuilder: () => openScorecardDialog({ kind: 'builder' }),
}
