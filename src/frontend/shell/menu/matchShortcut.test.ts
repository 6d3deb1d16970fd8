/*
 * Checks key presses against written shortcuts, with the platform passed in so that both readings
 * of CmdOrCtrl are covered.
 */
import { expect, test } from 'vitest'
import { pressOf } from '@/frontend/shell/testing/testKeyPress'
import { matchShortcut } from './matchShortcut'

// Shift must match for letters, so 'ctrl shift O' fails, but is ignored for signs: '_' is first
// mapped to '-', which then matches.
test.each([
  ['ctrl o', 'CmdOrCtrl+O', false, true],
  ['ctrl o', 'CmdOrCtrl+O', true, false],
  ['cmd o', 'CmdOrCtrl+O', true, true],
  ['ctrl shift O', 'CmdOrCtrl+O', false, false],
  ['ctrl shift S', 'CmdOrCtrl+Shift+S', false, true],
  ['ctrl alt s', 'CmdOrCtrl+S', false, false],
  ['ctrl +', 'CmdOrCtrl++', false, true],
  ['ctrl shift +', 'CmdOrCtrl++', false, true],
  ['ctrl =', 'CmdOrCtrl++', false, true],
  ['ctrl -', 'CmdOrCtrl+-', false, true],
  ['ctrl shift _', 'CmdOrCtrl+-', false, true],
  ['F11', 'F11', false, true],
])('%s is %s (mac: %s): %s', (keys, shortcut, isMac, matches) => {
  expect(matchShortcut(pressOf(keys), shortcut, isMac)).toBe(matches)
})
