/*
 * Shows in pairs of input and output where a clause gets its own line and where a word that looks
 * like a keyword must stay, all in the postgres dialect.
 */
import { expect, it } from 'vitest'
import { breakBeforeKeywords } from './breakBeforeKeywords'

// The blank before a break stays at the end of its line, hence ` \nFROM`. With two blanks, `order
// by` is left alone, since the pattern allows just one.
it.each([
  ['select a from t where b = 1 order by a', 'SELECT a \nFROM t \nWHERE b = 1 \nORDER BY a'],
  ['select a from t Left Join u on x = y join v', 'SELECT a \nFROM t \nLEFT JOIN u on x = y join v'],
  ['select a from t order  by a', 'SELECT a \nFROM t order  by a'],
  ['select \'gift from mum\' as "where"', 'SELECT \'gift from mum\' as "where"'],
  ['DELETE FROM t -- where id = 1', 'DELETE \nFROM t -- where id = 1'],
  ['select t.limit /* from */, :from, fromage from t', 'SELECT t.limit /* from */, :from, fromage \nFROM t'],
  ['select t."where" from t', 'SELECT t."where" \nFROM t'],
  ['select extract(year from d) from t', 'SELECT extract(year from d) \nFROM t'],
  ["select trim(both 'x' from a), f((1), b) from t", "SELECT trim(both 'x' from a), f((1), b) \nFROM t"],
  [
    'select sum(a) filter (where b) over (partition by c order by (select 1 from u)) from t',
    'SELECT sum(a) filter (where b) over (partition by c order by (\nSELECT 1 \nFROM u)) \nFROM t',
  ],
  ['select 1 from t where a is distinct from b', 'SELECT 1 \nFROM t \nWHERE a is distinct from b'],
  ['select 1 from (select 2 from u)', 'SELECT 1 \nFROM (\nSELECT 2 \nFROM u)'],
  ['select $$ select 1 from t $$ limit 5', 'SELECT $$ select 1 from t $$ \nLIMIT 5'],
])('writes %j as %j', (sql, formatted) => {
  expect(breakBeforeKeywords(sql, 'postgres')).toBe(formatted)
  // Formatting a formatted text must change nothing, or each further press would add line breaks.
  expect(breakBeforeKeywords(formatted, 'postgres')).toBe(formatted)
})
