/*
 * Checks the feedback mail URL, the filtering of stored labs preferences and the labs store. The
 * store test runs on a stubbed local storage and compares the exact JSON written as well as the
 * state.
 */
import { expect, test } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { isLabFeatureEnabled, normalizeLabsPreferences, useLabsStore } from './labsStore'
import { buildFeedbackMailtoUrl } from './supportDetails'

// The palette "a+b" holds a real plus, which has to arrive as %2B, while the spaces arrive as %20.
test('the feedback mail has no plus for a space', () => {
  const url = buildFeedbackMailtoUrl({
    platform: 'darwin',
    paletteId: 'a+b',
    themeMode: 'system',
    resolvedMode: 'dark',
  })
  expect(url).toMatch(/^mailto:[^?]+\?subject=Tessarel%20Feedback&body=%0A%0A---%20Support%20%26%20Device/)
  expect(url).toMatch(/Platform%3A%20darwin%0ATheme%3A%20a%2Bb%20%2F%20system%20%28dark%29$/)
})

// In the last row the master switch is a string and so counts as off, 1 is no boolean, and "other"
// is no known experiment. Only the flag stored as false remains.
test.each<[unknown, object]>([
  [null, {}],
  [{ flags: [true] }, {}],
  [
    { masterEnabled: 'true', flags: { schemaResultDiff: false, compactQueryTrace: 1, other: true } },
    { schemaResultDiff: false },
  ],
])('of the stored %j only known switches count', (stored, flags) => {
  expect(normalizeLabsPreferences(stored)).toEqual({ masterEnabled: false, flags })
})

test('the master switch pauses experiments without forgetting them; a reset forgets', () => {
  const storage = stubLocalStorage()
  // A getter, not a snapshot: each call reads the current state, which a change in the store
  // replaces with a new object.
  const labs = useLabsStore.getState
  labs().setFlag('schemaResultDiff', true)
  expect(isLabFeatureEnabled(labs(), 'schemaResultDiff')).toBe(false)
  labs().setMasterEnabled(true)
  expect(isLabFeatureEnabled(labs(), 'schemaResultDiff')).toBe(true)
  expect(storage.get('vorlund.labs.v1')).toBe('{"masterEnabled":true,"flags":{"schemaResultDiff":true}}')
  labs().resetLabs()
  expect(storage.get('vorlund.labs.v1')).toBe('{"masterEnabled":false,"flags":{}}')
})
