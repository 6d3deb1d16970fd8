/*
 * Lists typed texts beside the absolute paths they stand for, one table for Linux and one for
 * Windows. The platform is an argument, so both tables run on either system.
 */
import { expect, test } from 'vitest'
import { parseTypedPath } from './typedPath'

// A lone quote has no partner and stays a name. On Linux a file address can't name a server, so
// the last row is read as a relative path.
test.each([
  ['', '/data/sales'],
  ['  2024.csv ', '/data/sales/2024.csv'],
  ['../costs/', '/data/costs'],
  ['/tmp/../etc', '/etc'],
  ['~', '/home/ada'],
  ['~/a.db', '/home/ada/a.db'],
  ['~old', '/data/sales/~old'],
  ['"/tmp/a b.csv"', '/tmp/a b.csv'],
  ["'~/a b.csv'", '/home/ada/a b.csv'],
  [`"`, '/data/sales/"'],
  ['file:///tmp/a%20b%23.csv', '/tmp/a b#.csv'],
  ['file://server/a.csv', '/data/sales/file:/server/a.csv'],
])('%j', (typed, path) => {
  expect(parseTypedPath(typed, '/data/sales', '/home/ada', 'linux')).toBe(path)
})

// `\a` takes its drive from the current folder, and a server in a file address becomes a network
// path.
test.each([
  ['d:', 'd:\\'],
  ['D:/a/b.csv', 'D:\\a\\b.csv'],
  ['\\a', 'C:\\a'],
  ['..', 'C:\\data'],
  ['~\\a.db', 'C:\\Users\\ada\\a.db'],
  ['"C:\\a b.csv"', 'C:\\a b.csv'],
  ['\\\\server\\share\\a.csv', '\\\\server\\share\\a.csv'],
  ['file:///D:/a%20b.csv', 'D:\\a b.csv'],
  ['file://server/share/a.csv', '\\\\server\\share\\a.csv'],
])('%j on Windows', (typed, path) => {
  expect(parseTypedPath(typed, 'C:\\data\\sales', 'C:\\Users\\ada', 'win32')).toBe(path)
})
