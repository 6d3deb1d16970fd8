/*
 * Works out how far toasts stand from the right and bottom edges, and places them anew when the
 * quickstart, the foot or the docked assistant changes.
 */
import { useEffect } from 'react'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { useOnboardingLayer } from '@/frontend/onboarding/useOnboardingLayer'
import { hasFoot, isDockedAiOpen } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { placeToasts } from '@/frontend/ui/overlay/Toasts'

/** Messages stand in the corner, clear of the view's foot, of the assistant and of the quickstart. */
export const useToastPlace = (): void => {
  const isExpanded = useOnboardingStore((state) => state.quickstartExpanded)
  const quickstart = useOnboardingLayer() === 'quickstart' && (isExpanded ? 'panel' : 'pill')
  const isAboveFoot = useWorkbenchStore(hasFoot)
  const isAiDocked = useWorkbenchStore(isDockedAiOpen)
  useEffect(() => {
    // Distances add up: an open panel beside a docked assistant gives 380 + 406 = 786 on the
    // right, and a pill above a foot gives 68 + 30 = 98 below.
    const right = quickstart === 'panel' ? 380 : 20
    const bottom = quickstart === 'pill' ? 68 : 20
    placeToasts({ right: right + (isAiDocked ? 406 : 0), bottom: bottom + (isAboveFoot ? 30 : 0) })
  }, [quickstart, isAboveFoot, isAiDocked])
}
