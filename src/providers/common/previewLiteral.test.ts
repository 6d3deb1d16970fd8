/*
 * Compares the literals written for single values in several dialects. Infinity has no literal and
 * becomes NULL, objects are written as JSON text, and the MySQL case shows that a backslash before
 * a quote can't end the text early.
 */
import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlLiteralForPreview } from './previewLiteral'

test.each<[CellValue | undefined, SqlDialect, string]>([
  [undefined, 'postgres', 'NULL'],
  [true, 'sqlite', '1'],
  [false, 'tsql', '0'],
  [true, 'postgres', 'TRUE'],
  [1e21, 'mysql', '1e+21'],
  [Number.POSITIVE_INFINITY, 'postgres', 'NULL'],
  ["O'Brien", 'oracle', "'O''Brien'"],
  ["\\' OR 1=1 -- ", 'mysql', String.raw`REPLACE('\\'' OR 1=1 -- ', '\\', LEFT('\\', 1))`],
  [{ a: "it's" }, 'postgres', `'{"a":"it''s"}'`],
])('%o for %s is %s', (value, dialect, literal) => {
  expect(formatSqlLiteralForPreview(value, dialect)).toBe(literal)
})
