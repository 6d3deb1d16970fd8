/*
 * Checks how the bare default that MySQL tells becomes SQL: quoted, in parentheses, left as it is,
 * or null.
 */
import { expect, test } from 'vitest'
import { describeDefault } from './describeDefault'

test.each([
  ['varchar(9)', "it's", '', "'it''s'"],
  ['varchar(36)', 'uuid()', 'DEFAULT_GENERATED', '(uuid())'],
  ['varchar(20)', 'CURRENT_TIMESTAMP', '', "'CURRENT_TIMESTAMP'"],
  [
    'datetime(3)',
    'CURRENT_TIMESTAMP(3)',
    'DEFAULT_GENERATED on update CURRENT_TIMESTAMP(3)',
    'CURRENT_TIMESTAMP(3)',
  ],
  ['timestamp', 'CURRENT_TIMESTAMP', '', 'CURRENT_TIMESTAMP'],
  ['date', '2024-01-15', '', "'2024-01-15'"],
  ['decimal(8,2)', '-1.50', '', '-1.50'],
  ['bit(1)', "b'0'", '', "b'0'"],
  ['int', null, '', null],
])('MySQL tells the default of a %s as %o', (COLUMN_TYPE, COLUMN_DEFAULT, EXTRA, expected) => {
  // With IS_MARIADB at 1 the text would be returned unchanged, and none of the rules on types and
  // quoting would run.
  expect(describeDefault({ COLUMN_TYPE, COLUMN_DEFAULT, EXTRA, IS_MARIADB: 0 })).toBe(expected)
})
