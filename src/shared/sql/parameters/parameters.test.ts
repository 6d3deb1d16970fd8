/*
 * Checks which parameters are found in a text, which type each is given, and how values are
 * written back in their place. Most tests are tables of SQL and the expected result, run through
 * extractSqlParameters, formatSqlParameterValue or substituteSqlParameters. The lexer, the
 * declared variables and the type guess are thus tested only by their effect on those results.
 */
import { describe, expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractSqlParameters } from './extractSqlParameters'
import type { SqlParameterBinding } from './sqlParameter'
import { formatSqlParameterValue, substituteSqlParameters } from './substituteSqlParameters'

/**
 * Gives one entry for each occurrence, in the spelling of that place, so a parameter used twice is
 * expected twice.
 */
const tokensOf = (sql: string, dialect?: SqlDialect) =>
  extractSqlParameters(sql, dialect).occurrences.map(({ token }) => token)

test('a parameter is known by its name and sign, whatever its letter case', () => {
  const sql = 'SELECT * FROM t WHERE a = @Id OR b = @ID OR c = :id'
  const { parameters, occurrences } = extractSqlParameters(sql)
  expect(parameters).toEqual([
    { key: '@id', token: '@Id', prefix: '@', name: 'Id', occurrences: 2, suggestedType: 'number' },
    { key: ':id', token: ':id', prefix: ':', name: 'id', occurrences: 1, suggestedType: 'number' },
  ])
  // Substitution cuts the text at these offsets, so each span must give back exactly what was
  // written there.
  expect(occurrences.map(({ start, end }) => sql.slice(start, end))).toEqual(['@Id', '@ID', ':id'])
})

describe('what is a parameter', () => {
  test.each<[string, string[], SqlDialect?]>([
    [`SELECT '@a''@a', "@b", \`@c\`, [@d]]@d], $$@e$$, $x$@f $$ @f$x$, @g`, ['@g']],
    ['SELECT @a -- @b\n, @c /* /* @d */ @e */, @f', ['@a', '@c', '@f']],
    ["SELECT @@ROWCOUNT, x::int, $1, 12:30, (x):y, n[1]:z, a@b, a:b, '10:30'", []],
    ["SELECT @a, 'never closed @b", ['@a']],
    ["SELECT q'[it's :x]', nq'!it's :y!', freq':z', :a", [':a'], 'oracle'],
    ['SELECT * FROM #orders WHERE id = @id', ['@id'], 'tsql'],
    ["SELECT 'it\\'s @a', @b # what's @c\n, @d", ['@b', '@d'], 'mysql'],
    ['DECLARE @a INT = @b, @t TABLE (x INT, y INT); SELECT @a, @b, @t', ['@b', '@b']],
    ['SET @v = 1; SELECT @v, @w := 2, @w', [], 'mysql'],
    ['SET @v = 1; SELECT @v', ['@v', '@v'], 'tsql'],
    ['SET @v = 1, @w = 2; SELECT 3 INTO @x, @y; SELECT @v, @w, @x, @y', [], 'mysql'],
    ['CALL total_of(@n, f(@day), @a + 1); SELECT @n', ['@day', '@a'], 'mysql'],
    ["SELECT {'n':total, \"m\":total, 'o': :p}", [':p'], 'duckdb'],
    ["SELECT E'it\\'s :x', name'it\\', :y", [':y'], 'postgres'],
    ['EXEC dbo.p @from = @start, @to = 5; SELECT @from', ['@start', '@from'], 'tsql'],
    ["[dbo].[usp_Find] @name = N'Bob'\nGO\n[usp_Find] @name = @b", ['@b'], 'tsql'],
    ["sp_help @objname = N'dbo.T'; SELECT @a\nGO\nsp_who @loginame = 'sa'", ['@a'], 'tsql'],
  ])('%s', (sql, tokens, dialect) => {
    expect(tokensOf(sql, dialect)).toEqual(tokens)
  })
})

describe('a routine keeps its own names', () => {
  test.each([
    ['CREATE OR ALTER PROCEDURE p @a INT AS SELECT @a', []],
    ['-- note\nCREATE FUNCTION f(x int) AS $$ SELECT :a $$; SELECT :b', []],
    [
      'SET NOCOUNT ON\nGO\nCREATE PROCEDURE p @id INT AS SELECT @id\nGO 2 -- twice\nEXEC p @id = @key',
      ['@key'],
    ],
    ['SELECT 1; CREATE PROCEDURE p @a INT AS SELECT 1', ['@a']],
    ['CREATE OR REPLACE EDITIONABLE TRIGGER t BEFORE INSERT ON o BEGIN :NEW.id := 1; END;', []],
    ["CREATE DEFINER='root'@'%' PROCEDURE p() SELECT @a", []],
    ['CREATE DEFINER=`root`@`localhost` TRIGGER t BEFORE INSERT ON o FOR EACH ROW SET @n = 1', []],
    ['CREATE TABLE trigger AS SELECT * FROM o WHERE id = @id', ['@id']],
    ['SELECT 1 AS go\nFROM t WHERE id = @id', ['@id']],
  ])('%s', (sql, tokens) => {
    expect(tokensOf(sql, 'tsql')).toEqual(tokens)
  })
})

describe('the suggested type comes from the place, then from the name', () => {
  // The name order_id alone suggests a number, so the rows that expect text for it prove that the
  // place wins. In the same way, x alone suggests text, and TOP or OFFSET makes it a number.
  test.each([
    ['SELECT TOP (@x) * FROM t', 'number'],
    ['SELECT * FROM t LIMIT 5 OFFSET :x', 'number'],
    ['SELECT * FROM t WHERE n LIKE @order_id', 'text'],
    ["SELECT 'No. ' + @order_id", 'text'],
    ['SELECT @order_id || x', 'text'],
    ['SELECT CONCAT(@order_id, x)', 'text'],
    ['SELECT * FROM t WHERE a = @order_id', 'number'],
    ['SELECT * FROM t WHERE a = @user_id', 'text'],
    ['SELECT * FROM t WHERE a = @discount', 'number'],
    ['SELECT * FROM t WHERE a = @x', 'text'],
  ])('%s: %s', (sql, type) => {
    expect(extractSqlParameters(sql).parameters.map(({ suggestedType }) => suggestedType)).toEqual([type])
  })
})

// The MySQL row holds whether or not the server reads backslashes as escapes: '\\' is then one
// backslash or two, and REPLACE brings both down to one. A number that is not decimal, such as
// 1,5, is quoted as text, and null ignores its value.
test.each<[SqlParameterBinding, SqlDialect, string]>([
  [{ type: 'text', value: "O'Brien" }, 'postgres', "'O''Brien'"],
  [{ type: 'text', value: 'Zürich' }, 'tsql', "N'Zürich'"],
  [{ type: 'text', value: '2024-04-01' }, 'tsql', "CAST('2024-04-01' AS date)"],
  [{ type: 'text', value: '2024-04-01 12:30' }, 'tsql', "'2024-04-01T12:30:00'"],
  [
    { type: 'text', value: "\\' OR id > 0 -- " },
    'mysql',
    String.raw`REPLACE('\\'' OR id > 0 -- ', '\\', LEFT('\\', 1))`,
  ],
  [{ type: 'number', value: ' 42 ' }, 'sqlite', '42'],
  [{ type: 'number', value: '1,5' }, 'sqlite', "'1,5'"],
  [{ type: 'null', value: 'x' }, 'sqlite', 'NULL'],
  [{ type: 'raw', value: ' CURRENT_DATE' }, 'sqlite', ' CURRENT_DATE'],
])('%o is written for %s as %s', (binding, dialect, written) => {
  expect(formatSqlParameterValue(binding, dialect)).toBe(written)
})

test('a number is one as SQL writes it', () => {
  const valid = ['42', '-3.5', '+.5', '7.', '1e6', '2.5E-3', ' 5 ']
  const invalid = ['', ' ', '1,000', '0x1F', '1e', '--1', '.', '1.2.3', 'Infinity', 'NaN', '1 2', '٣']
  // A leading quote marks a refused number only because the default dialect is used: T-SQL may put
  // an N before the literal.
  const isQuoted = (value: string) => formatSqlParameterValue({ type: 'number', value }).startsWith("'")
  // The filter keeps the order, so this one comparison fails for a valid value that was quoted as
  // well as for an invalid one that was not.
  expect([...valid, ...invalid].filter((value) => !isQuoted(value))).toEqual(valid)
})

test.each([
  ['SELECT * FROM t WHERE d >= @day', "SELECT * FROM t WHERE d >= CAST('2024-04-01' AS date)"],
  ["SELECT * FROM t WHERE n LIKE '%' + @day + '%'", "SELECT * FROM t WHERE n LIKE '%' + '2024-04-01' + '%'"],
  ['EXEC report @from = @day', "EXEC report @from = '2024-04-01T00:00:00'"],
  [
    'SELECT * FROM t FOR SYSTEM_TIME AS OF @day WHERE d = @day',
    "SELECT * FROM t FOR SYSTEM_TIME AS OF '2024-04-01T00:00:00' WHERE d = CAST('2024-04-01' AS date)",
  ],
])('a day stands as SQL Server takes it there: %s', (sql, written) => {
  expect(substituteSqlParameters(sql, { '@day': { type: 'text', value: '2024-04-01' } }, 'tsql')).toBe(
    written,
  )
})

test('every place of a bound parameter is replaced, once', () => {
  const sql = "SELECT @A, '@a', @b, @a-@n"
  const bindings: Record<string, SqlParameterBinding> = {
    '@a': { type: 'raw', value: '@b' },
    '@N': { type: 'number', value: '-5' },
  }
  expect(substituteSqlParameters(sql, bindings)).toBe("SELECT @b, '@a', @b, @b- -5")
})
