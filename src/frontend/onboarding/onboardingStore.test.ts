/*
 * Checks what the onboarding progress keeps across starts, how stored text is cleaned, and what
 * happens without a storage. The store reads the storage while it is being created, so a test must
 * stub the storage before it calls start.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'

const KEY = 'vorlund.onboarding.v1'

/** The store reads the storage once, when the window starts. */
const start = async () => {
  // Without the reset the import would return the cached module, and with it the state of the
  // start before.
  vi.resetModules()
  return (await import('./onboardingStore')).useOnboardingStore.getState
}

beforeEach(() => void vi.unstubAllGlobals())

test('progress is kept from one start to the next, each step once; the checklist starts collapsed', async () => {
  stubLocalStorage()
  const first = await start()
  expect(first().welcomeModalOpen).toBe(true)
  first().completeWelcome()
  first().completeChecklistStep('build_visual_join')
  first().completeChecklistStep('open_zozorud')
  // The repeat must change nothing: the second start finds the step once, in its first place.
  first().completeChecklistStep('build_visual_join')
  first().dismissChecklist()
  first().reopenChecklist()
  expect(first().quickstartExpanded).toBe(true)
  expect((await start())()).toMatchObject({
    welcomeModalOpen: false,
    quickstartExpanded: false,
    progress: { completedChecklistSteps: ['build_visual_join', 'open_zozorud'], checklistDismissed: false },
  })
})

// Each row holds the stored text, the steps that survive and whether the welcome opens. An id of
// 64 characters is the longest kept, and ' a ' trims to the same step as 'a'.
test.each([
  ['{', [], true],
  ['{"welcomeCompleted":1,"completedChecklistSteps":"a"}', [], false],
  [
    JSON.stringify({ completedChecklistSteps: [7, '', ' a ', 'a', 'b'.repeat(64), 'c'.repeat(65)] }),
    ['a', 'b'.repeat(64)],
    true,
  ],
])('the stored %s is cleaned', async (stored, completedChecklistSteps, welcomeModalOpen) => {
  stubLocalStorage({ [KEY]: stored })
  expect((await start())()).toMatchObject({ welcomeModalOpen, progress: { completedChecklistSteps } })
})

test('without a storage nobody is welcomed at every start, and steps count until the end', async () => {
  vi.stubGlobal('localStorage', undefined)
  const get = await start()
  get().completeChecklistStep('open_zozorud')
  expect(get()).toMatchObject({
    welcomeModalOpen: false,
    progress: { completedChecklistSteps: ['open_zozorud'] },
  })
})
