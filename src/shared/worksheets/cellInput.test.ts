import { expect, test } from 'vitest'
import { parseRawInputToScalar } from './cellInput'
import { hydrateDbValueToScalar } from './sourceValues'

test.each<[string, string | number | boolean, string?]>([
  ["'=A1", '=A1', 'text'],
  [' FALSE ', false],
  ['($1,234.50)', -1234.5, 'currency'],
  ['-$ 12', -12, 'currency'],
  ['5.1%', 0.051, 'percent'],
  ['1,250%', 12.5, 'percent'],
  ['-3 %', -0.03, 'percent'],
  ['1e3', 1000],
  ['.5', 0.5],
  ['007', 7],
  ['1,234.5', 1234.5, 'number'],
])('%s is typed as %j', (input, value, inferredFormat) => {
  expect(parseRawInputToScalar(input)).toEqual({ scalar: { kind: typeof value, value }, inferredFormat })
})

test.each([
  '   ',
  '$.5',
  '$-5',
  '$,',
  '- 3%',
  '+5',
  '5.',
  '0x10',
  '1e400',
  '12,34',
  '12,5 %',
  '2,75%',
  '$7,25',
  '$1,2345',
  ' x ',
])('%j stays text', (value) => {
  expect(parseRawInputToScalar(value)).toEqual({ scalar: { kind: 'string', value } })
})

test.each([
  ['1234.50', 'numeric(10,2)', { value: 1234.5 }],
  ['-$1,234.50', 'money', { value: -1234.5 }],
  ['$1.234,50', 'money', { value: '$1.234,50' }],
  [' 42 ', 'BIGINT', { value: 42 }],
  ['9007199254740993', 'bigint', { value: '9007199254740993' }],
  ['42', 'varchar', { value: '42' }],
  ['2024-01-05 10:00:00', 'datetime', { iso: '2024-01-05' }],
  ['2024-01-05', 'text', { value: '2024-01-05' }],
  [{ a: [1] }, 'json', { value: '{"a":[1]}' }],
  [null, 'int', { kind: 'empty' }],
])('the database value %j of type %s becomes %j', (value, sqlType, scalar) => {
  expect(hydrateDbValueToScalar(value, sqlType)).toMatchObject(scalar)
})
