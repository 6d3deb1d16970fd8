/*
 * Checks which of two tasks the prompt sets: text with signs of Access is to be converted, other
 * text is to be fixed in its own dialect.
 */
import { expect, it } from 'vitest'
import { writeAiFixPrompt } from './writeAiFixPrompt'

it.each(['SELECT IIf (a, 1, 2) FROM t', 'SELECT * FROM DBO_Orders', "SELECT a & ' ' & b FROM t"])(
  'asks to convert %j from Access',
  (sql) => {
    expect(writeAiFixPrompt('Q1', sql, 'tsql')).toBe(
      'Please take a look at the SQL error in Q1 and convert this MS Access query to valid T-SQL (SQL Server) using the actual database schema.',
    )
  },
)

// Near misses: a column called first, an ampersand without spaces, and dbo with a dot.
it.each(['SELECT first FROM t', 'SELECT a&b FROM dbo.x', 'SELECT 1'])('asks to fix %j', (sql) => {
  expect(writeAiFixPrompt('Q1', sql, 'sqlite')).toBe(
    'Please take a look at the SQL error in Q1 and fix the query for SQL using the database schema.',
  )
})
