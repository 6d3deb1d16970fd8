/*
 * Checks the text that `extractRichSqlError` makes of errors in the shapes of different clients.
 * Numbers and lines come from the server's record where there is one, and earlier errors are put
 * before the last. Particulars that are missing or empty, like the blank `procName`, leave no
 * trace in the brackets.
 */
import { expect, test } from 'vitest'
import { extractRichSqlError } from './richSqlError'

/** The SQL Server client's error, around the record that the server sent. */
const serverError = (message: string, info: object, precedingErrors: unknown[] = []) =>
  Object.assign(new Error(message), {
    code: 'EREQUEST',
    originalError: Object.assign(new Error(message), { info: { message, ...info } }),
    precedingErrors,
  })

test.each([
  [
    'SQL Server, with the errors that came before',
    serverError('Could not create constraint.', { number: 1750, lineNumber: 3, procName: 'dbo.Build' }, [
      serverError('Column not found.', { number: 1911, lineNumber: 3 }),
      serverError('Statement ended.', { number: 3621, lineNumber: 1, procName: '' }),
    ]),
    [
      '[Msg 1911, Line 3] Column not found.',
      '[Msg 3621, Line 1] Statement ended.',
      '[Msg 1750, Line 3, Proc dbo.Build] Could not create constraint.',
    ],
  ],
  [
    'PostgreSQL, with detail and hint',
    Object.assign(new Error('column "nme" does not exist'), {
      code: '42703',
      position: '8',
      detail: 'There is a column "name".',
      hint: 'Perhaps you meant it.',
    }),
    [
      '[Code 42703, Line 2] column "nme" does not exist',
      'Detail: There is a column "name".',
      'Hint: Perhaps you meant it.',
    ],
  ],
  ['an error without particulars', new Error('Query cancelled.'), ['Query cancelled.']],
  ['a plain text', 'no route to host', ['no route to host']],
  [
    'an error whose server record lacks the text',
    { message: 'outer', originalError: { info: { number: 5 } } },
    ['[Msg 5] outer'],
  ],
])('%s', (_, error, lines) => {
  expect(extractRichSqlError(error, { sql: 'SELECT\nnme FROM t' })).toBe(lines.join('\n'))
})
