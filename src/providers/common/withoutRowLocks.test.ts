import { expect, test } from 'vitest'
import { withoutRowLocks } from './withoutRowLocks'

test.each([
  ['SELECT a FROM t FOR UPDATE', 'SELECT a FROM t '],
  ['SELECT a FROM t for no key update of t, u skip locked LIMIT 5;', 'SELECT a FROM t  LIMIT 5;'],
  ["SELECT 'FOR UPDATE', substring(a FOR 2) FROM t", "SELECT 'FOR UPDATE', substring(a FOR 2) FROM t"],
])('%s is read as %s', (sql, plain) => {
  expect(withoutRowLocks(sql, 'postgres')).toBe(plain)
})
