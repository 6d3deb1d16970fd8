/*
 * Typed texts and database values are turned into scalars and compared with what each should
 * become, including those that must stay text. The first two tables run with the forms of the
 * default locale, while the last one replaces what `localForms` returns to try others. The mock is
 * a spy, so the real function answers until a test overrides it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { localForms } from '@/shared/localForms'
import { parseRawInputToScalar } from './cellInput'
import { hydrateDbValueToScalar } from './sourceValues'

vi.mock(import('@/shared/localForms'), { spy: true })

afterEach(() => {
  // Without this, the locale set by one case would carry over into the next.
  vi.mocked(localForms).mockReset()
})

test.each<[string, string | number | boolean, string?]>([
  ["'=A1", '=A1', 'text'],
  [' FALSE ', false],
  ['($1,234.50)', -1234.5, 'currency'],
  ['US$ 5', 5, 'currency'],
  ['-$ 12', -12, 'currency'],
  ['5.1%', 0.051, 'percent'],
  ['1,250%', 12.5, 'percent'],
  ['-3 %', -0.03, 'percent'],
  ['1e3', 1000],
  ['.5', 0.5],
  ['007', 7],
  ['1,234.5', 1234.5, 'number'],
  ['(1,234.50)', -1234.5, 'number'],
  [' $ (500.00)', -500, 'currency'],
  [' $ -   ', 0, 'currency'],
  ['(40)', -40, 'number'],
])('%s is typed as %j', (input, value, inferredFormat) => {
  // `toEqual` treats an undefined property like a missing one, so a row without a third entry also
  // asserts that no format is inferred.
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
  '€5',
  'R$ 5',
  'C$2',
  '$5%',
  '+49 171 1234567',
])('%j stays text', (value) => {
  // The text is kept with its outer blanks, as in " x ", since only the attempts to read it use
  // the trimmed form. "1e400" fails because it overflows to Infinity.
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
  // Each row names just the fields that matter. The column type decides: "42" is a number as
  // BIGINT but text as varchar, and 9007199254740993 is 2^53 + 1, which a number can't hold
  // exactly, so it stays text.
  expect(hydrateDbValueToScalar(value, sqlType)).toMatchObject(scalar)
})

test.each([
  ['de', ['1.500', '250,50', '1.200,00', '75', '2.500 €', '12,5 %'], [1500, 250.5, 1200, 75, 2500, 0.125]],
  ['de-AT', ['1.500', '1 500,5', '0.125', '\u22125'], [1500, 1500.5, 0.125, -5]],
  ['es', ['1.000', '1373,50', '1,234.50'], [1000, 1373.5, '1,234.50']],
  ['en-GB', ['1,500', '£2,500.50', '1.500,00'], [1500, 2500.5, '1.500,00']],
  [
    'de',
    ['03.04.2024', '3.4.2024', '2024-04-03', '03.04.24', '04/13/2024'],
    ['2024-04-03', '2024-04-03', '2024-04-03', '03.04.24', '04/13/2024'],
  ],
  ['en-GB', ['03/04/2024', '13/04/2024', '04/13/2024'], ['2024-04-03', '2024-04-13', '04/13/2024']],
  ['en-US', ['03/04/2024', '13/04/2024'], ['2024-03-04', '13/04/2024']],
])('in %s, %j are typed as %j', (locale, inputs, values) => {
  const forms = localForms(locale)
  // The parser asks for the forms without naming a locale, so a fixed answer is what puts it into
  // the tested one. "03/04/2024" is then 3 April in en-GB and 4 March in en-US.
  vi.mocked(localForms).mockReturnValue(forms)
  const typed = inputs.map((input) => parseRawInputToScalar(input).scalar)
  expect(
    typed.map((scalar) => (scalar.kind === 'date' ? scalar.iso : 'value' in scalar && scalar.value)),
  ).toEqual(values)
})
