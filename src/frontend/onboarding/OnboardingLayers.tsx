import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useOnboardingLayer } from './useOnboardingLayer'

const FirstRunWelcomeModal = lazyPart(() => import('./FirstRunWelcomeModal'), 'FirstRunWelcomeModal')
const QuickstartGuidePill = lazyPart(() => import('./QuickstartGuidePill'), 'QuickstartGuidePill')

/** First the welcome, then the checklist. Whoever is done with both loads neither. */
export const OnboardingLayers = () => {
  const shown = useOnboardingLayer()
  return (
    <AwaitParts>
      {shown === 'welcome' && <FirstRunWelcomeModal />}
      {shown === 'quickstart' && <QuickstartGuidePill />}
    </AwaitParts>
  )
}
