/*
 * Checks what the role store reads at start and writes on change, against a stubbed local storage.
 * Each test gets a fresh copy of the store module, since the store loads its state while it is
 * being created.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'

const ROLE_KEY = 'vorlund.workspaceRole.v1'

/** The store reads the storage once, when the window starts. */
const startWith = async (stored: Record<string, string>) => {
  // The stub has to be in place before the import, which already reads the storage.
  const storage = stubLocalStorage(stored)
  const { useRoleStore } = await import('./roleStore')
  // The function itself is handed out, so each `role()` sees the current state and not a snapshot.
  return { storage, role: useRoleStore.getState }
}

beforeEach(() => {
  // Without this the next import would return the cached module with the previous test's state.
  vi.resetModules()
})

test('the first start is a developer, and stores nothing', async () => {
  const { storage, role } = await startWith({})
  expect(role()).toMatchObject({ role: 'developer', hasOverrides: false })
  expect(storage.size).toBe(0)
})

// Role names are case-sensitive: "Analyst" falls back to developer, as do broken JSON and an
// array.
test.each([
  ['{"role":"analyst","overrides":{"allowSchemaDdlTools":true}}', 'analyst', { allowSchemaDdlTools: true }],
  ['{"role":"Analyst","overrides":{"showProgrammability":true}}', 'developer', {}],
  ['not JSON', 'developer', {}],
  ['[]', 'developer', {}],
])('the stored %s starts as %s', async (stored, expected, overrides) => {
  const { role } = await startWith({ [ROLE_KEY]: stored })
  expect(role()).toMatchObject({ role: expected, overrides })
})

test('choosing a role drops the switches set before, and every change is stored at once', async () => {
  const { storage, role } = await startWith({})
  role().setCapabilityOverride('showAiAssistant', false)
  expect(storage.get(ROLE_KEY)).toBe('{"role":"developer","overrides":{"showAiAssistant":false}}')
  role().setRole('dba')
  expect(role()).toMatchObject({ overrides: {}, hasOverrides: false })
  expect(role().capabilities).toMatchObject({ showAiAssistant: true, showInsights: false })
  expect(storage.get(ROLE_KEY)).toBe('{"role":"dba","overrides":{}}')
})
