import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useOnboardingStore } from './onboardingStore'

/** Which introduction a new user sees at the moment. */
export const useOnboardingLayer = (): 'welcome' | 'quickstart' | undefined => {
  const showsWelcome = useOnboardingStore((state) => state.welcomeModalOpen)
  const isDismissed = useOnboardingStore((state) => state.progress.checklistDismissed)
  const isWorking = useWorkbenchStore(
    (state) => state.activeConnectionId !== null && state.activeView !== 'home' && !state.presentMode,
  )
  // A first start may come with a project file, which the welcome would cover.
  const opensProject = useWorkbenchStore((state) => state.openProjectModalOpen)
  if (opensProject) return undefined
  if (showsWelcome) return 'welcome'
  return isWorking && !isDismissed ? 'quickstart' : undefined
}
