/*
 * Checks what is read from SQL around the cursor: the partial name, its qualifiers and the kind of
 * clause. A `|` in each case marks the cursor and is removed before the analysis.
 */
import { expect, it } from 'vitest'
import { analyzeCursorContext } from './analyzeCursorContext'
import { tokenizeSql } from './tokenizeSql'

const contextAt = (marked: string) => {
  const cursor = marked.indexOf('|')
  const text = marked.replace('|', '')
  // Judged by its start, so a token that the cursor stands in is kept.
  const tokens = tokenizeSql(text).filter((token) => token.start < cursor)
  return analyzeCursorContext(text, 100, cursor, tokens)
}

it.each([
  ['WHERE [Order Da|', 'Order Da', '[', '[Order Da'],
  ['WHERE [Order Da|] = 1', 'Order Da', '[', '[Order Da]'],
  ['SELECT "Na|', 'Na', '"', '"Na'],
  ['SELECT "Name", |', '', undefined, ''],
  ['SELECT `a` + `b|`', 'b', '`', '`b`'],
  ["WHERE size = '5\" pipe' AND na|", 'na', undefined, 'na'],
  ['SELECT @Fr|om', '@Fr', undefined, '@Fr'],
])('%s', (marked, prefix, delimiter, replaced) => {
  const context = contextAt(marked)
  expect(context.prefix).toBe(prefix)
  expect(context.forceQuoteDelimiter).toBe(delimiter)
  // Takes off the 100 that `contextAt` passes as the statement's start, which shows that the
  // offsets count from the whole text.
  const range = [context.replaceStartOffset - 100, context.replaceEndOffset - 100] as const
  expect(marked.replace('|', '').slice(...range)).toBe(replaced)
})

// Only the two nearest names are kept, so `db` is dropped; a qualifier on an earlier line doesn't
// count.
it.each([
  ['o.|', ['o']],
  ['o . na|', ['o']],
  ['[My Schema].|', ['My Schema']],
  ['db.dbo."orders".|', ['dbo', 'orders']],
  ['SELECT o.\nna|', []],
  ['1.5|', []],
])('%j is qualified by %j', (marked, parts) => {
  expect(contextAt(marked).dotParts).toEqual(parts)
})

// Words inside closed parentheses are skipped: the `FROM` of a finished subquery doesn't hide the
// outer `WHERE`.
it.each([
  ['SELECT * FROM t WHERE x IN (SELECT y FROM |', 'from_join'],
  ['SELECT * FROM orders |', 'from_join'],
  ['SELECT * FROM t CROSS APPLY |', 'from_join'],
  ['UPDATE |', 'from_join'],
  ['SELECT a, | FROM t', 'column_expr'],
  ['SELECT * FROM t WHERE a = 1 AND |', 'column_expr'],
  ['SELECT * FROM t WHERE a IN (SELECT 1 FROM b) AND |', 'column_expr'],
  ['INSERT INTO t (|', 'column_expr'],
  ['INSERT INTO t (a) VALUES (|', 'column_expr'],
  ['EXEC |', 'column_expr'],
  ['|', 'column_expr'],
])('%s asks for %s', (marked, clauseKind) => {
  expect(contextAt(marked).clauseKind).toBe(clauseKind)
})
