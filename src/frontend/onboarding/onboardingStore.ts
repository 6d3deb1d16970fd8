/*
 * Holds how far the user has come with the welcome and the checklist, and keeps that progress in
 * the preferences. The stored value is read and cleaned once, when the store is created; from then
 * on each change of progress goes through one helper that writes and sets it. Whether the welcome
 * or the panel is open is not stored: the first is derived from the progress, the second starts
 * collapsed.
 */
import { create } from 'zustand'
import { canReadPreferences, readPreference, writePreference } from '@/frontend/shell/preferences'
import { isRecord } from '@/shared/isRecord'

const NAME = 'onboarding'

const MAX_STEP_ID_LENGTH = 64

export type QuickstartStepId =
  'open_zozorud' | 'open_worksheet_or_insight' | 'build_visual_join' | 'try_schema_only_ai'

interface OnboardingProgress {
  welcomeCompleted: boolean
  /** In the order in which they were done. Steps that another version knows are kept. */
  completedChecklistSteps: string[]
  checklistDismissed: boolean
}

/**
 * Anything but an array gives an empty list, and entries that are not strings fall away. Trimming
 * comes before the set, so [' a ', 'a', 7] gives ['a'].
 */
const sanitizeStepIds = (ids: unknown): string[] => {
  const texts = Array.isArray(ids) ? ids.filter((id) => typeof id === 'string').map((id) => id.trim()) : []
  return [...new Set(texts.filter((id) => id && id.length <= MAX_STEP_ID_LENGTH))]
}

const loadOnboardingProgress = (): OnboardingProgress => {
  const stored = readPreference(NAME)
  const fields = isRecord(stored) ? stored : {}
  return {
    // Without a storage the welcome would come at every start.
    welcomeCompleted: Boolean(fields.welcomeCompleted) || !canReadPreferences(),
    completedChecklistSteps: sanitizeStepIds(fields.completedChecklistSteps),
    checklistDismissed: Boolean(fields.checklistDismissed),
  }
}

interface OnboardingState {
  progress: OnboardingProgress
  welcomeModalOpen: boolean
  quickstartExpanded: boolean
  completeWelcome: () => void
  completeChecklistStep: (stepId: QuickstartStepId) => void
  dismissChecklist: () => void
  /** Expanded, with the steps done so far. */
  reopenChecklist: () => void
  setQuickstartExpanded: (expanded: boolean) => void
}

export const useOnboardingStore = create<OnboardingState>((set, get) => {
  const stored = loadOnboardingProgress()

  // Merges the change into the current progress, so the fields not named stay as they are. A
  // change of view goes into the same set, so subscribers see both at once.
  const advance = (change: Partial<OnboardingProgress>, view?: Partial<OnboardingState>) => {
    const progress = { ...get().progress, ...change }
    writePreference(NAME, progress)
    set({ progress, ...view })
  }

  return {
    progress: stored,
    welcomeModalOpen: !stored.welcomeCompleted,
    quickstartExpanded: false,
    completeWelcome: () => advance({ welcomeCompleted: true }, { welcomeModalOpen: false }),
    completeChecklistStep: (stepId) => {
      const done = get().progress.completedChecklistSteps
      // A step done before causes no write, and keeps its place in the order.
      if (!done.includes(stepId)) advance({ completedChecklistSteps: [...done, stepId] })
    },
    dismissChecklist: () => advance({ checklistDismissed: true }, { quickstartExpanded: false }),
    reopenChecklist: () => advance({ checklistDismissed: false }, { quickstartExpanded: true }),
    setQuickstartExpanded: (quickstartExpanded) => set({ quickstartExpanded }),
  }
})
