/*
 * Checks both spellings of each shortcut by passing `onMac`, so the result doesn't depend on the
 * machine that runs the tests.
 */
import { expect, test } from 'vitest'
import { shortcutText } from './shortcut'

test.each([
  ['CmdOrCtrl+K', '⌘K', 'Ctrl+K'],
  ['CmdOrCtrl+Shift+Enter', '⌘⇧↵', 'Ctrl+Shift+Enter'],
  ['Alt+Up', '⌥↑', 'Alt+↑'],
  ['CmdOrCtrl++', '⌘+', 'Ctrl++'],
  ['Escape', '⎋', 'Esc'],
  ['F5', 'F5', 'F5'],
])('%s reads %s on macOS and %s elsewhere', (shortcut, onMac, elsewhere) => {
  expect(shortcutText(shortcut, true)).toBe(onMac)
  expect(shortcutText(shortcut, false)).toBe(elsewhere)
})
