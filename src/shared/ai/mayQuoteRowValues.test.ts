import { expect, test } from 'vitest'
import { mayQuoteRowValues } from './mayQuoteRowValues'

test.each([
  ['no such column: totl', false],
  ['near "SELEC": syntax error', false],
  ['[Code 42703, Position 8] column "totl" does not exist', false],
  ["[Code ER_NO_SUCH_TABLE] Table 'shop.ordrs' doesn't exist", false],
  ["[Msg 207, Line 1] Invalid column name 'totl'.", false],
  ['[Code ORA-00942] ORA-00942: table or view does not exist', false],
  ['Binder Error: Referenced column "totl" not found in FROM clause!', false],
  ["Conversion Error: Could not convert string 'kg' to INT32", true],
  ['[Code 23505] duplicate key value\nDetail: Key (email)=(ann@example.com) already exists.', true],
  // A row's text, cast to a table's name, fails without a position in the statement.
  ['[Code 42P01] relation "ann" does not exist', true],
  ["[Msg 207, Line 1] Invalid column name 'x'.\n[Msg 245, Line 2] Conversion failed for 'Ann'", true],
  ["[Code ER_DUP_ENTRY] Duplicate entry 'no such table: ' for key 'name'", true],
])('%s may quote a value: %s', (error, expected) => {
  expect(mayQuoteRowValues(error)).toBe(expected)
})
