/*
 * Checks how paths are split, climbed, joined and recognized, with slash, drive and network share
 * forms side by side.
 */
import { expect, test } from 'vitest'
import { beginsPath, crumbsOf, joinPath, parentOf } from './paths'

// A backslash separates folders only in paths that start with a drive or two backslashes, so
// '/odd\\name' stays one folder. Server and share together make up a single top crumb.
test.each([
  ['/', ['/ → /']],
  ['/home/ada', ['/ → /', 'home → /home', 'ada → /home/ada']],
  ['/odd\\name', ['/ → /', 'odd\\name → /odd\\name']],
  ['C:\\', ['C: → C:\\']],
  ['C:\\Users\\Ada', ['C: → C:\\', 'Users → C:\\Users', 'Ada → C:\\Users\\Ada']],
  ['\\\\nas\\data\\2026', ['\\\\nas\\data → \\\\nas\\data\\', '2026 → \\\\nas\\data\\2026']],
])('the folders on the way to %s', (path, crumbs) => {
  expect(crumbsOf(path).map((crumb) => `${crumb.name} → ${crumb.path}`)).toEqual(crumbs)
})

test('nothing lies above the top, and names are joined to it without a second separator', () => {
  // A share's top yields just one crumb, so there is no second to last one and the parent is null.
  expect([parentOf('/'), parentOf('/home'), parentOf('C:\\'), parentOf('\\\\nas\\data')]).toEqual([
    null,
    '/',
    null,
    null,
  ])
  expect([joinPath('/', 'a'), joinPath('/b', 'a'), joinPath('C:\\', 'a'), joinPath('C:\\b', 'a')]).toEqual([
    '/a',
    '/b/a',
    'C:\\a',
    'C:\\b\\a',
  ])
})

// 'c:' begins a path only while a Windows folder is shown; elsewhere it is text to look for.
test.each([
  ['/etc', '/home', true],
  ['~', '/home', true],
  ['"/home/ada/My file.csv"', '/home', true],
  ['file:///home/ada', '/home', true],
  ['c:', '/home', false],
  ['c:', 'D:\\', true],
  ['orders', 'D:\\', false],
])('typing %s in %s begins a path: %s', (text, folder, expected) => {
  expect(beginsPath(text, folder)).toBe(expected)
})
