import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { reportFailure } from '@/frontend/state/workbench/reportFailure'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

export const saveInsight = async (): Promise<void> => {
  try {
    const saved = await useInsightsStore.getState().saveDraft()
    if (!saved) return
    void useOnboardingStore.getState().completeChecklistStep('open_worksheet_or_insight')
    useWorkbenchStore.getState().showToast(`Saved insight "${saved.name}"`, 'success')
  } catch (error) {
    reportFailure(useWorkbenchStore.getState, error, 'Failed to save insight')
  }
}
