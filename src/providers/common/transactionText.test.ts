import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { beginsTransaction, startsWithCommit } from './transactionText'

test.each<[SqlDialect, string, boolean]>([
  ['postgres', '-- now\nSELECT 1 ;\n begin;', true],
  ['postgres', 'SELECT \'a; BEGIN\', "; BEGIN"; /* ; BEGIN */ SELECT 1', false],
  ['postgres', 'DO $$ DECLARE n int; BEGIN n := 1; END $$', false],
  ['mysql', "SELECT 'it\\'s; ', 1; START TRANSACTION", true],
  ['mysql', "SELECT 'it\\'s; BEGIN', \"; BEGIN\" # ; BEGIN", false],
  ['mysql', `SELECT 'begin of a text that is ${'never closed '.repeat(9)}`, false],
  ['mysql', 'SET @@session.autocommit = 0', true],
  ['tsql', 'SELECT 1 BEGIN TRAN UPDATE t SET a = 1', true],
  ['tsql', 'BEGIN SELECT 1 END', false],
])('%s: whether %s begins a transaction: %s', (dialect, sql, begins) => {
  expect(beginsTransaction(sql, dialect)).toBe(begins)
})

test('only a COMMIT that comes first ends an earlier transaction', () => {
  expect(startsWithCommit('/* done */ commit', 'postgres')).toBe(true)
  expect(startsWithCommit('SELECT 1; COMMIT', 'postgres')).toBe(false)
})
