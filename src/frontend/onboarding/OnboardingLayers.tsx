import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useOnboardingStore } from './onboardingStore'

const FirstRunWelcomeModal = lazyPart(() => import('./FirstRunWelcomeModal'), 'FirstRunWelcomeModal')
const QuickstartGuidePill = lazyPart(() => import('./QuickstartGuidePill'), 'QuickstartGuidePill')

/** First the welcome, then the checklist. Whoever is done with both loads neither. */
export const OnboardingLayers = () => {
  const showsWelcome = useOnboardingStore((state) => state.welcomeModalOpen)
  const isDismissed = useOnboardingStore((state) => state.progress.checklistDismissed)
  const isWorking = useWorkbenchStore(
    (state) => state.activeConnectionId !== null && state.activeView !== 'home' && !state.presentMode,
  )
  // A first start may come with a project file, which the welcome would cover.
  const opensProject = useWorkbenchStore((state) => state.openProjectModalOpen)
  if (opensProject) return null
  return (
    <AwaitParts>
      {showsWelcome ? <FirstRunWelcomeModal /> : isWorking && !isDismissed && <QuickstartGuidePill />}
    </AwaitParts>
  )
}
