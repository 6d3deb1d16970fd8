/*
 * Pins down what typed text becomes, when it is refused or ambiguous, and what an editor opens
 * with. The column's declared type and its loaded values both have a say, so most cases vary one
 * of them while the text stays alike. One group runs with German number and date forms, the rest
 * with those of the machine.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { localForms } from '@/shared/localForms'
import {
  coerceEditedValue,
  editorText,
  holdsBooleans,
  isAmbiguousNumber,
  kindOfMistyped,
  valueAfterEdit,
} from './editedValue'

// Keeps the real function at work, but lets the German tests put another in its place.
vi.mock(import('@/shared/localForms'), { spy: true })

// The third entry is the loaded value. "007" becomes 7 in a declared int, but stays text where
// only the loaded 5 hints at numbers. Numbers that a float can't hold come back as decimal text,
// so the hexadecimal one is written out in full.
test.each<[text: string, dataType: string, loaded: CellValue, value: CellValue]>([
  [' 7 ', '', 5, 7],
  ['7a', 'int', 5, '7a'],
  ['007', 'int', 5, 7],
  ['007', '', 5, '007'],
  [' 7 ', 'text', 'a', ' 7 '],
  ['', 'int', 5, ''],
  ['-1.50e2', 'real', null, -150],
  ['0x1F', 'int', null, 31],
  // As the grid shows it.
  [(1000).toLocaleString(), 'int', 5, 1000],
  [(-1234.5).toLocaleString(), 'real', null, -1234.5],
  [(1000).toLocaleString(), 'text', 'a', (1000).toLocaleString()],
  ['0.30000000000000004', 'double', null, 0.30000000000000004],
  ['TRUE', 'bit', null, true],
  ['0', '', true, false],
  ['yes', 'boolean', null, 'yes'],
  ['1', 'bit', '10110', '1'],
  ['1', "enum('debit','credit')", 'debit', '1'],
  ['1', 'bit(8)', 200, 1],
  // A float holds none of these, and JSON would make NULL of the infinite ones.
  ['9007199254740993', 'bigint', 1, '9007199254740993'],
  ['0xFFFFFFFFFFFFFFFF', 'numeric', null, '18446744073709551615'],
  ['0.12345678901234567891', 'decimal(30,20)', null, '0.12345678901234567891'],
  ['1e-400', 'numeric', null, '1e-400'],
  ['1e999', 'real', 1, '1e999'],
  ['Infinity', 'real', 1, 'Infinity'],
])('%j typed into %j over %j is %j', (text, dataType, loaded, value) => {
  // Compares strictly, so the number 7 and the text "7" are different results.
  expect(coerceEditedValue(text, dataType, [loaded])).toBe(value)
})

test('an empty cell takes the form of the others', () => {
  // NULLs are skipped, so the third value decides. It starts with a year, so the typed day is
  // turned into that form.
  expect(coerceEditedValue('3/5/2024', 'date', [null, null, '2023-12-31'])).toBe('2024-03-05')
  // The example starts with a day and a point, which marks a column of texts: the typed day is
  // kept as it is.
  expect(coerceEditedValue('05.03.2024', 'date', [null, '31.12.2023'])).toBe('05.03.2024')
  expect(coerceEditedValue('8', '', [null, 7])).toBe(8)
  // "yes" is no boolean that can be read, and so outweighs the declared type.
  expect(holdsBooleans('boolean', [null, 'yes'])).toBe(false)
  // A loaded "7,25" shows that the column writes its decimals with a comma, so another one isn't
  // refused.
  expect(kindOfMistyped('2,5', 'real', [null, '7,25'])).toBeUndefined()
})

test('beside the numbers of a column without a type, codes and shares are texts', () => {
  // A percent sign at the end, or a plus or zero before a digit, exempts a text from being a
  // number here. "2,5" has none of these.
  const refused = ['5%', '030 123 456', '+49 301 234', '2,5'].filter((text) =>
    kindOfMistyped(text, 'TEXT', [7]),
  )
  expect(refused).toEqual(['2,5'])
  // A declared number type leaves no room for such texts.
  expect(kindOfMistyped('5%', 'real', [7])).toBe('number')
})

// Fetches the real function past the spy; calling the spied one from its own replacement would
// never end.
describe('in German', async () => {
  const { localForms: formsOf } = await vi.importActual<{ localForms: typeof localForms }>(
    '@/shared/localForms',
  )
  beforeEach(() => {
    // German is just the default: a caller that names a locale still gets that one.
    vi.mocked(localForms).mockImplementation((locale = 'de') => formsOf(locale))
  })
  // The tests below this group must not run with German forms.
  afterEach(() => {
    vi.mocked(localForms).mockReset()
  })

  // "90.000" is 90000 or 90. With 2 decimals, or in an int, the second reading wouldn't be written
  // with three zeros, so there is no doubt. Without a known count, three decimals are assumed and
  // the text is ambiguous. "1.234.567" has two points and thus a single reading.
  test.each<
    [text: string, dataType: string, decimals: number | undefined, value: CellValue, isAmbiguous: boolean]
  >([
    ['90.000', 'decimal', 2, 90_000, false],
    ['90.000', 'int', undefined, 90_000, false],
    ['90.000', 'real', undefined, 90_000, true],
    ['-1.235', 'numeric', 3, -1235, true],
    ['1.234.567', 'real', undefined, 1_234_567, false],
    ['2.500,75', 'real', undefined, 2500.75, false],
    ['12.50', 'real', undefined, 12.5, false],
    // As another program copies it. SQLite would keep the text, and leave it out of sums.
    ['2.500 €', 'real', undefined, 2500, false],
    ['1.235', 'text', undefined, '1.235', false],
  ])('%j typed into %j with %j decimals is %j', (text, dataType, decimals, value, isAmbiguous) => {
    expect(coerceEditedValue(text, dataType, [])).toBe(value)
    expect(isAmbiguousNumber(text, { dataType, decimals }, [])).toBe(isAmbiguous)
  })

  // German puts the day first, so "03.04.2024" is the third of April. Text already in ISO form and
  // words such as "infinity" pass through unchanged.
  test.each<[text: string, dataType: string, loaded: CellValue, value: CellValue]>([
    ['03.04.2024', 'date', null, '2024-04-03'],
    ['3.4.2024 14:30', 'timestamp without time zone', '2024-01-01T00:00:00.000Z', '2024-04-03 14:30'],
    ['2024-04-03T10:00:00.000Z', 'datetime', null, '2024-04-03T10:00:00.000Z'],
    ['infinity', 'timestamptz', null, 'infinity'],
    // A table of SQLite may hold its days like this.
    ['03.04.2024', 'date', '31.12.2023', '03.04.2024'],
    ['03.04.2024', 'text', null, '03.04.2024'],
  ])('%j typed into %j over %j is %j', (text, dataType, loaded, value) => {
    expect(coerceEditedValue(text, dataType, [loaded])).toBe(value)
    // None of these is refused, including those that stay text.
    expect(kindOfMistyped(text, dataType, [loaded])).toBeUndefined()
  })

  // The English "1,234.50" is refused in a German window, as are a year of two digits and a day
  // that doesn't exist. "n/a" doesn't look like a number at all and is let through.
  test.each<[text: string, dataType: string, kind: 'number' | 'day' | undefined]>([
    ['1,234.50', 'numeric', 'number'],
    ['1,234.50 €', 'numeric', 'number'],
    ['\u22121,234.5', 'int', 'number'],
    ['n/a', 'numeric', undefined],
    ['03.04.24', 'date', 'day'],
    ['31.2.2024 8:00', 'timestamp', 'day'],
    ['1,234.50', 'text', undefined],
  ])('%j in %j is no %s', (text, dataType, kind) => {
    expect(kindOfMistyped(text, dataType, [])).toBe(kind)
  })

  // Only numbers change their sign: the same digits in a text column keep the point.
  test('an editor opens with the decimal sign that the cell shows', () => {
    expect(editorText('1234.50', 'numeric(10,2)')).toBe('1234,50')
    expect(editorText(0.5, '')).toBe('0,5')
    expect(editorText('1234.50', 'text')).toBe('1234.50')
  })
})

// NULL and the empty text both open as an empty editor, yet each must come back as itself.
// Coerced, "12.50" would turn into the number 12.5.
test.each<[CellValue]>([[null], [''], ['12.50'], ['a\r\nb\nc'], [{ tags: ['a'] }]])(
  '%j stays as it is when nothing is typed',
  (shown) => {
    expect(
      valueAfterEdit(editorText(shown, 'numeric'), { dataType: 'numeric', values: [shown], shown }),
    ).toBe(shown)
  },
)

test('the description of a binary value is not offered as its text', () => {
  const shown = '<BLOB 3 bytes>'
  expect(editorText(shown, 'blob')).toBe('')
  // The editor opened empty, so an empty text means that nothing was typed, and the value isn't
  // overwritten.
  expect(valueAfterEdit('', { dataType: 'blob', values: [shown], shown })).toBe(shown)
})

test('a changed text keeps its kind of line breaks', () => {
  const shown = 'one\r\ntwo'
  // The editor hands back bare line feeds; they become "\r\n" again because the shown text has
  // them.
  expect(valueAfterEdit('one\ntwo!', { dataType: 'text', values: [shown], shown })).toBe('one\r\ntwo!')
})
