/*
 * Checks the role code from a stored value to what the window shows: reading the role, cleaning
 * and applying overrides, filtering the visible parts, and falling back when a part is hidden. The
 * expected values rest on the real presets, so changing a role's defaults or orders can break
 * these tests.
 */
import { describe, expect, test } from 'vitest'
import { getDefaultNewTabAction, getFallbackActiveView, getFallbackLibraryCategory } from './roleFallbacks'
import { applyCapabilityOverride, resolveRoleCapabilities, sanitizeRoleOverrides } from './roleOverrides'
import {
  getVisibleLibraryCategories,
  getVisibleModes,
  getVisibleSidebarSections,
  isTabVisibleForCapabilities,
  isViewAllowedForCapabilities,
} from './roleVisibility'
import { resolveWorkspaceRole } from './workspaceRole'

/**
 * Lays the given overrides over the role's defaults; `of('dba', {})` is the plain preset.
 */
const of = resolveRoleCapabilities
/**
 * Turns off each switch that a new tab could need, which forces the last resort of
 * `getDefaultNewTabAction`.
 */
const noTools = { showSqlEditor: false, showInsights: false, showBrackwell: false, showWorksheets: false }

// The match is exact, so even a different case falls back to the developer.
test.each([
  ['dba', 'dba'],
  ['DBA', 'developer'],
  ['', 'developer'],
  [null, 'developer'],
  [1, 'developer'],
])('the role %j is %s', (value, role) => expect(resolveWorkspaceRole(value)).toBe(role))

describe('overrides', () => {
  test('keep only known switches that differ from the preset, whatever was stored', () => {
    // Only one entry survives: `showInsights` equals the analyst's preset, `'false'` is a text and
    // not a boolean, and `showEverything` is no known key.
    const stored = {
      showInsights: true,
      allowInlineCellEditing: true,
      showWorksheets: 'false',
      showEverything: true,
    }
    expect(sanitizeRoleOverrides('analyst', stored)).toEqual({ allowInlineCellEditing: true })
    // The array passes as an object, but its only key is `0`, which is no switch.
    for (const junk of [undefined, null, ['showInsights'], 'showInsights'])
      expect(sanitizeRoleOverrides('analyst', junk)).toEqual({})
  })

  test('a switch set back to its preset value leaves no trace', () => {
    const on = applyCapabilityOverride('dba', {}, 'showInsights', true)
    expect(on).toMatchObject({ overrides: { showInsights: true }, hasOverrides: true })
    expect(on.capabilities.showInsights).toBe(true)
    // False is the preset value for the dba, so sanitizing drops the key instead of storing it.
    expect(applyCapabilityOverride('dba', on.overrides, 'showInsights', false)).toEqual({
      overrides: {},
      capabilities: of('dba', {}),
      hasOverrides: false,
    })
  })
})

test('each role sees its own modes, sections and categories in its own order', () => {
  expect(getVisibleModes('dba', of('dba', {}))).toEqual(['explorer', 'wizard', 'sql'])
  expect(getVisibleModes('analyst', of('analyst', { showInsights: false }))).toEqual([
    'wizard',
    'sql',
    'explorer',
  ])
  // `worksheets` would come last, but its switch is still off.
  expect(getVisibleSidebarSections('dba', of('dba', { showInsights: true }))).toEqual([
    'databaseObjects',
    'savedQueries',
    'localFiles',
    'insights',
  ])
  // The three routine categories are missing because the analyst's preset turns
  // `showProgrammability` off.
  expect(getVisibleLibraryCategories(of('analyst', {}))).toEqual([
    'favorites',
    'insights',
    'worksheets',
    'savedQueries',
    'tables',
    'views',
  ])
})

test('what a role hides is refused, and so is what nobody knows', () => {
  const analyst = of('analyst', {})
  // `JSON.parse` returns `any`, which lets a kind outside the union past the type check, as a
  // stored value could be.
  const unknownKind = JSON.parse('"terminal"')
  expect(isTabVisibleForCapabilities('routine', analyst)).toBe(false)
  expect(isTabVisibleForCapabilities(unknownKind, of('developer', {}))).toBe(false)
  expect(isViewAllowedForCapabilities('explorer', true, analyst)).toBe(false)
  expect(isViewAllowedForCapabilities('explorer', false, analyst)).toBe(true)
  expect(getFallbackActiveView('worksheet', 'dba', of('dba', {}))).toBe('explorer')
  expect(getFallbackActiveView('home', 'dba', of('dba', {}))).toBe('home')
  expect(getFallbackLibraryCategory('procedures', analyst)).toBe('tables')
})

// With the SQL editor off, the developer's order moves on from `sql` to `insight`. The `noTools`
// rows find no match and get the role's fixed answer.
test.each([
  ['analyst', { showInsights: false }, 'wizard'],
  ['developer', { showSqlEditor: false }, 'insight'],
  ['dba', {}, 'sql'],
  ['analyst', noTools, 'wizard'],
  ['developer', noTools, 'sql'],
] as const)('a new tab of the %s with %j is of the kind %s', (role, overrides, action) =>
  expect(getDefaultNewTabAction(role, of(role, overrides))).toBe(action),
)
