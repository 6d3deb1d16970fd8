import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { reportFailure, showToast } from '@/frontend/shell/toasts'

export const saveInsight = async (kind: 'insight' | 'dashboard' = 'insight'): Promise<void> => {
  try {
    const saved = await useInsightsStore.getState().saveDraft()
    if (!saved) return
    useOnboardingStore.getState().completeChecklistStep('open_worksheet_or_insight')
    showToast(`Saved ${kind} "${saved.name}"`, 'success')
  } catch (error) {
    reportFailure(error, `Failed to save ${kind}`)
  }
}
