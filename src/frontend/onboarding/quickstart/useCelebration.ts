/*
 * Compares completion with how it was at mount, so a checklist that was complete from the
 * beginning is not cheered. Two timers started together then bring the fade and the end.
 */
import { useEffect, useState } from 'react'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'

const FADE_AFTER_MS = 3200
/**
 * Counted from the same start as the fade, which leaves it 350 ms.
 */
const END_AFTER_MS = 3550

/** Begins when the last step is completed in view. Its end, even an early one, dismisses the checklist. */
export const useCelebration = (isComplete: boolean): 'none' | 'cheering' | 'fading' => {
  const [wasComplete, setWasComplete] = useState(isComplete)
  const [isFading, setIsFading] = useState(false)
  if (wasComplete && !isComplete) setWasComplete(false)
  const isCelebrating = isComplete && !wasComplete

  useEffect(() => {
    if (!isCelebrating) return
    const { dismissChecklist } = useOnboardingStore.getState()
    const timers = [
      setTimeout(() => setIsFading(true), FADE_AFTER_MS),
      setTimeout(dismissChecklist, END_AFTER_MS),
    ]
    return () => {
      timers.forEach(clearTimeout)
      dismissChecklist()
    }
  }, [isCelebrating])

  if (!isCelebrating) return 'none'
  return isFading ? 'fading' : 'cheering'
}
