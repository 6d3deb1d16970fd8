/*
 * Checks how dates are written into the SQL that is shown. The dialect and the column's type
 * together decide the literal, and the column is found whatever its letter case.
 */
import { expect, test } from 'vitest'
import { describeTestColumn } from '@/providers/testing/testColumn'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { createPreviewWriter } from './previewWriter'

/**
 * One column without a time zone, one with, and a text column, in which a date must stay as it was
 * typed.
 */
const columns = [
  describeTestColumn('Placed', { dataType: 'timestamp(6)' }),
  describeTestColumn('Seen', { dataType: 'TIMESTAMP(6) WITH TIME ZONE' }),
  describeTestColumn('Note', { dataType: 'text' }),
]

test.each<[SqlDialect, string, string]>([
  ['mysql', 'placed', "CONVERT_TZ('2024-01-15 10:00:00.123', '+00:00', @@time_zone)"],
  ['tsql', 'Placed', "'2024-01-15T10:00:00.123'"],
  ['oracle', 'Placed', "TIMESTAMP '2024-01-15 10:00:00.123'"],
  ['oracle', 'Seen', "TIMESTAMP '2024-01-15 10:00:00.123 +00:00'"],
  ['postgres', 'Placed', "'2024-01-15T10:00:00.123Z'"],
  ['mysql', 'Note', "'2024-01-15T10:00:00.123Z'"],
])('a date for %s in the column %s is shown as %s', (dialect, name, literal) => {
  expect(createPreviewWriter(dialect, columns)('2024-01-15T10:00:00.123Z', 'p0', name)).toBe(literal)
})

// For its older date types SQL Server reads 2024-04-01 by the login's language, so it can become 4
// January; with T and a time the order is fixed. A date column has no such doubt and keeps the
// plain day.
test('a typed day is one that SQL Server reads the same for every login', () => {
  const write = createPreviewWriter('tsql', [...columns, describeTestColumn('Day', { dataType: 'date' })])
  expect(write('2024-04-01', 'p0', 'Placed')).toBe("'2024-04-01T00:00:00'")
  expect(write('2024-04-01 12:30', 'p0', 'Placed')).toBe("'2024-04-01T12:30:00'")
  expect(write('2024-04-01', 'p0', 'Day')).toBe("'2024-04-01'")
})
