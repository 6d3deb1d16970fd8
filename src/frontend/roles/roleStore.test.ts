import { beforeEach, expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'

const ROLE_KEY = 'vorlund.workspaceRole.v1'
const SEEN_KEY = 'vorlund.roleWelcomeSeen.v1'

/** The store reads the storage once, when the window starts. */
const startWith = async (stored: Record<string, string>) => {
  const storage = stubLocalStorage(stored)
  const { useRoleStore } = await import('./roleStore')
  return { storage, role: useRoleStore.getState }
}

beforeEach(() => {
  vi.resetModules()
})

test('the first start is a developer who is due a welcome, and stores nothing', async () => {
  const { storage, role } = await startWith({})
  expect(role()).toMatchObject({ role: 'developer', hasOverrides: false, roleWelcomeOpen: true })
  expect(storage.size).toBe(0)
  role().dismissRoleWelcome()
  expect(role().roleWelcomeOpen).toBe(false)
  expect(storage.get(SEEN_KEY)).toBe('true')
})

test.each([
  ['{"role":"analyst","overrides":{"allowSchemaDdlTools":true}}', 'analyst', { allowSchemaDdlTools: true }],
  ['{"role":"Analyst","overrides":{"showProgrammability":true}}', 'developer', {}],
  ['not JSON', 'developer', {}],
  ['[]', 'developer', {}],
])('the stored %s starts as %s, without a welcome', async (stored, expected, overrides) => {
  const { role } = await startWith({ [ROLE_KEY]: stored })
  expect(role()).toMatchObject({ role: expected, overrides, roleWelcomeOpen: false })
})

test('choosing a role drops the switches set before, and every change is stored at once', async () => {
  const { storage, role } = await startWith({ [SEEN_KEY]: 'true' })
  role().setCapabilityOverride('showAiAssistant', false)
  expect(storage.get(ROLE_KEY)).toBe('{"role":"developer","overrides":{"showAiAssistant":false}}')
  role().setRole('dba')
  expect(role()).toMatchObject({ overrides: {}, hasOverrides: false })
  expect(role().capabilities).toMatchObject({ showAiAssistant: true, showInsights: false })
  expect(storage.get(ROLE_KEY)).toBe('{"role":"dba","overrides":{}}')
})
