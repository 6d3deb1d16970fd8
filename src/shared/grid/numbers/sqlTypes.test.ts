import { expect, test } from 'vitest'
import { isIntegerSqlType, isNumericSqlType } from './sqlTypes'

test.each([
  ['integer', 'INT uint8 tinyint hugeint int8 serial'.split(' ').concat('int(11) unsigned zerofill')],
  [
    'numeric',
    'real NUMBER(10) float8 binary_double money'.split(' ').concat('double  precision', 'numeric (10,2)'),
  ],
  ['other', 'bit boolean varchar(20) interval point int4range'.split(' ').concat('', 'int)')],
])('%s types', (kind, types) => {
  for (const type of types) {
    expect([type, isIntegerSqlType(type)]).toEqual([type, kind === 'integer'])
    expect([type, isNumericSqlType(type)]).toEqual([type, kind !== 'other'])
  }
})
