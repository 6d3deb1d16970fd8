import { create } from 'zustand'

interface OnboardingState {
  /** Steps of the quickstart, in the order in which they were done. */
  completedChecklistSteps: string[]
  completeChecklistStep: (stepId: string) => Promise<void>
}

export const useOnboardingStore = create<OnboardingState>((set) => ({
  completedChecklistSteps: [],
  completeChecklistStep: async (stepId) =>
    set(({ completedChecklistSteps: done }) =>
      done.includes(stepId) ? {} : { completedChecklistSteps: [...done, stepId] },
    ),
}))
