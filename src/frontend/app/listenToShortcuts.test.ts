/*
 * Turns written key presses into actions with shortcutOf, runs them and checks what they do to the
 * workbench. Role and connection are set in the stores first, since shortcutOf reads both at the
 * moment of the press.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { pressOf } from '@/frontend/shell/testing/testKeyPress'
import { catalogOf, startWorkbench } from '@/frontend/state/testing/testWorkbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { shortcutOf } from './listenToShortcuts'

/**
 * Stands in for the store's own action, so a row sees which view was asked for without the switch
 * taking place.
 */
const setActiveView = vi.fn()

beforeEach(() => {
  startWorkbench()
  useWorkbenchStore.setState({ setActiveView })
})

test.each<[string, WorkspaceRole, boolean, string | undefined]>([
  ['ctrl 3', 'dba', true, 'sql'],
  ['ctrl 4', 'dba', true, undefined],
  ['ctrl 2', 'developer', true, 'wizard'],
  ['cmd 1', 'analyst', false, 'insights'],
  ['cmd 4', 'analyst', false, 'home'],
  ['cmd 4', 'analyst', true, 'explorer'],
  ['ctrl 5', 'developer', true, undefined],
  ['ctrl shift 1', 'developer', true, undefined],
  ['1', 'developer', true, undefined],
])('%s of a %s (connected: %s) shows %s', (keys, role, isConnected, view) => {
  useRoleStore.getState().setRole(role)
  useWorkbenchStore.setState({ catalog: isConnected ? catalogOf('a') : null })
  setActiveView.mockClear()
  const act = shortcutOf(pressOf(keys))
  act?.()
  // After mockClear there is no last call, so a press without effect reads as undefined, like the
  // rows that expect no view.
  expect(setActiveView.mock.lastCall?.[0]).toBe(view)
  // An action that does nothing would not pass: onKeyDown holds back the browser's own handling
  // whenever an action is returned.
  expect(act === undefined).toBe(view === undefined)
})

test.each([
  ['cmd shift P', { presentMode: true }],
  ['ctrl shift s', { saveProjectModalOpen: true }],
  ['cmd o', { openProjectModalOpen: true }],
])('%s changes the window', (keys, changed) => {
  shortcutOf(pressOf(keys))?.()
  expect(useWorkbenchStore.getState()).toMatchObject(changed)
})

test.each(['ctrl alt o', 'ctrl shift o', 'cmd alt p'])('%s is left alone', (keys) => {
  expect(shortcutOf(pressOf(keys))).toBeUndefined()
})
