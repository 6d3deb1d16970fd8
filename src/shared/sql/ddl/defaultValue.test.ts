/*
 * Runs parseAndValidateDefaultValue over texts that are accepted, texts whose result depends on
 * the column's type, and values that are refused. toMatchObject compares just the listed fields,
 * so the flags for NULL and for dynamic expressions go unchecked here.
 */
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { parseAndValidateDefaultValue } from './defaultValue'

// The last row is a single literal in which '' stands for a quote. Where MySQL reads a backslash
// as an escape, the typed text would close at its third quote, so the value is rebuilt with
// REPLACE instead.
test.each<[string, SqlDialect, string]>([
  ['-.5', 'postgres', '-.5'],
  ['0.5', 'sqlite', '0.5'],
  ['007', 'mysql', "'007'"],
  ['1e3', 'postgres', "'1e3'"],
  ['1,000', 'postgres', "'1,000'"],
  ['False', 'oracle', '0'],
  ['true', 'mysql', 'TRUE'],
  ['active', 'sqlite', "'active'"],
  ["O'Brien", 'sqlite', "'O''Brien'"],
  ["'it''s'", 'sqlite', "'it''s'"],
  ['now ( )', 'postgres', 'NOW()'],
  ['current_user', 'sqlite', 'CURRENT_USER'],
  ['uuid()', 'mysql', '(UUID())'],
  ['current_date', 'mysql', '(CURRENT_DATE)'],
  ['now()', 'mysql', 'NOW()'],
  ['2024-04-01', 'postgres', "'2024-04-01'"],
  ['2024-04-01', 'tsql', "'2024-04-01T00:00:00'"],
  [String.raw`'C:\temp\'`, 'postgres', String.raw`'C:\temp\'`],
  [String.raw`'C:\temp\'`, 'mysql', String.raw`(REPLACE('C:\\temp\\', '\\', LEFT('\\', 1)))`],
  [
    String.raw`'\'', DROP COLUMN name #'`,
    'mysql',
    String.raw`(REPLACE('\\'', DROP COLUMN name #', '\\', LEFT('\\', 1)))`,
  ],
])('%s for %s is written %s', (text, dialect, formatted) => {
  expect(parseAndValidateDefaultValue(text, dialect)).toMatchObject({ hasDefault: true, formatted })
})

// The dialect is fixed, so the type alone decides: varchar(9) keeps true as a text, boolean
// doesn't. NULL and CURRENT_USER keep their meaning even in a text column.
test.each([
  ['true', 'varchar(9)', "'true'"],
  ['1.50', 'TEXT', "'1.50'"],
  ['null', 'nvarchar(max)', 'NULL'],
  ['current_user', 'text', 'CURRENT_USER'],
  ['true', 'boolean', 'TRUE'],
])('%s for a column of the type %s is written %s', (text, dataType, formatted) => {
  expect(parseAndValidateDefaultValue(text, 'sqlite', dataType)).toMatchObject({ formatted })
})

// 257 is one more than the limit.
test.each([
  [5, 'Default value must be a string.'],
  ['a\n', 'Default value contains invalid control characters.'],
  ['x'.repeat(257), 'Default value must be 256 characters or fewer.'],
  ['1; DROP TABLE x', 'Default value cannot contain semicolons or SQL comment tokens (--, /*, */).'],
  ["'it's'", 'Default string literal has unmatched or unescaped single quotes.'],
  ['lower(x)', expect.stringMatching(/^Unsupported default expression\./)],
  ['a\\b', expect.stringMatching(/^Unsupported default expression\./)],
])('%o is refused', (value, error) => {
  expect(parseAndValidateDefaultValue(value, 'mysql')).toMatchObject({
    hasDefault: false,
    formatted: '',
    error,
  })
})
