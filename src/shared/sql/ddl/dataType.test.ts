/*
 * Pins down which data types are accepted and which message a refused one gets. The whole result
 * is compared, so an accepted type must come without an error and a refused one with an empty
 * `normalized`.
 */
import { expect, test } from 'vitest'
import { validateDataType } from './dataType'

test.each([
  'VARCHAR(255)',
  'decimal( 12 ,2 )',
  'NVARCHAR(MAX)',
  'VARCHAR2(50 CHAR)',
  'TIMESTAMP(3) WITH TIME ZONE',
  'INT(10) UNSIGNED',
  'DOUBLE PRECISION',
  'INTEGER[]',
  'VARCHAR(10)[][ ]',
  'int NOT NULL',
])('%s is a type', (dataType) => {
  // The added blanks must be trimmed off, while single ones inside, as in `decimal( 12 ,2 )`,
  // stay.
  expect(validateDataType(`  ${dataType}  `)).toEqual({ normalized: dataType })
})

// The tab in `int\t` is refused although trimming would remove it.
test.each([
  [' ', 'Data type is required.'],
  ['int\t', 'Data type contains invalid control characters.'],
  ['x'.repeat(101), 'Data type must be 100 characters or fewer.'],
  ['int; --', 'Data type cannot contain semicolons or SQL comment tokens (--, /*, */).'],
  ["ENUM('a')", 'Data type cannot contain quotes or backslashes.'],
  ['DROP anything', 'Data type contains disallowed SQL keywords.'],
  ['NUMBER(*,2)', expect.stringMatching(/^Invalid SQL data type "NUMBER\(\*,2\)"\. Use a valid type/)],
  ['VARCHAR(10) COLLATE x', expect.stringMatching(/^Invalid SQL data type/)],
  ['INT(1)(2)', expect.stringMatching(/^Invalid SQL data type/)],
  ['_int', expect.stringMatching(/^Invalid SQL data type/)],
])('%o is refused', (dataType, error) => {
  expect(validateDataType(dataType)).toEqual({ normalized: '', error })
})
