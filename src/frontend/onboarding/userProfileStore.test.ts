/*
 * Checks how a name is cleaned, which greeting an hour gives, and when a name may be set or
 * overwritten. The profile store is shared by the tests, so each begins with a fresh storage and
 * the initial state.
 */
import { beforeEach, expect, test } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { normalizeUserDisplayName } from './displayName'
import { formatGreetingHeading } from './greeting'
import { useUserProfileStore } from './userProfileStore'

let storage = stubLocalStorage()
const profile = useUserProfileStore.getState

beforeEach(() => {
  storage = stubLocalStorage()
  useUserProfileStore.setState(useUserProfileStore.getInitialState(), true)
})

// The last two rows are cut at 40 units: one cut leaves a space at the end, the other half of an
// emoji that takes two units, and both remnants are dropped.
test.each([
  [' \t ', ''],
  [' Ada \t  Lovelace ', 'Ada Lovelace'],
  ['a'.repeat(45), 'a'.repeat(40)],
  [`${'a'.repeat(39)} b`, 'a'.repeat(39)],
  [`${'a'.repeat(39)}😀`, 'a'.repeat(39)],
])('the name %j is kept as %j', (raw, name) => {
  expect(normalizeUserDisplayName(raw)).toBe(name)
})

// The rows sit on the borders: 4:59 is still evening, and 17:00 is evening again.
test.each([
  [4, 59, 'Good evening, Ada'],
  [5, 0, 'Good morning, Ada'],
  [12, 0, 'Good afternoon, Ada'],
  [17, 0, 'Good evening, Ada'],
])('at %i:%i the greeting is %s', (hour, minute, greeting) => {
  expect(formatGreetingHeading(' Ada ', new Date(2024, 0, 1, hour, minute))).toBe(greeting)
})

test('the prompt for a name comes back once a name was set and cleared', () => {
  profile().dismissNamePrompt()
  // Setting an empty name is accepted, but does not undo the dismissal.
  expect(profile().setDisplayName('')).toBe(true)
  expect(profile().namePromptDismissed).toBe(true)

  expect(profile().setDisplayName(' Ada ')).toBe(true)
  expect([...storage]).toEqual([['vorlund.userDisplayName.v1', 'Ada']])
  expect(profile().setDisplayName('Grace')).toBe(false)

  expect(profile().setDisplayName(' ', { allowOverwrite: true })).toBe(true)
  expect(profile()).toMatchObject({ displayName: '', namePromptDismissed: false })
  expect(storage.size).toBe(0)
})
