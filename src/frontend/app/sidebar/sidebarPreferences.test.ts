/*
 * Checks how stored text for the sidebar becomes a usable width or flag, bad text included.
 */
import { expect, test } from 'vitest'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { loadConnectionsExpanded, loadSidebarWidth } from './sidebarPreferences'

test.each([
  ['100', 180],
  ['1000', 480],
  ['250.6', 251],
  ['abc', 248],
  ['', 248],
  ['Infinity', 248],
])('a stored width of "%s" gives %s', (stored, width) => {
  stubLocalStorage({ 'vorlund.sidebarWidth.v1': stored })
  expect(loadSidebarWidth()).toBe(width)
})

// Just the exact text false folds them; other spellings count as unfolded.
test.each([
  ['false', false],
  ['FALSE', true],
  ['no', true],
])('connections stored as "%s" are unfolded: %s', (stored, expanded) => {
  stubLocalStorage({ 'vorlund.connectionsExpanded.v1': stored })
  expect(loadConnectionsExpanded()).toBe(expanded)
})
