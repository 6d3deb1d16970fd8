/*
 * Checks how numbers, amounts, days and moments typed in the manner of many locales become plain
 * digits and ISO texts, and when a text counts as mistyped. Several tables pack locales or texts
 * into one string, split on spaces, and undefined stands for what can't be read. The last test
 * goes both ways: what is written for a locale must be read back as the same value.
 */
import { expect, test } from 'vitest'
import {
  isMistyped,
  readTypedDay,
  readTypedMoment,
  readTypedNumber,
  writeDay,
  writeNumber,
} from './typedValues'

// In German, 1.234.567,50 is split at the comma, its whole part loses the points, and both are
// joined with a point. The result stays a string, so 9007199254740993, which is past 2^53, keeps
// its last digit.
test.each([
  // Plain digits with a point mean the same everywhere.
  ['en de de-AT de-CH es fr sv ja hi', '1234.5', '1234.5'],
  ['en de de-AT de-CH es fr sv ja hi', '0.125', '0.125'],
  ['en de de-AT de-CH es fr sv ja hi', '-.5', '-.5'],
  ['en de de-AT de-CH es fr sv ja hi', '\u22125', '-5'],
  ['en de', '9007199254740993', '9007199254740993'],
  // Groups of three, also where the language leaves four digits alone.
  ['en ja hi', '2,500', '2500'],
  ['en ja', '-1,234,567.50', '-1234567.50'],
  ['de de-AT es it', '2.500', '2500'],
  ['de de-AT es it', '1.234.567,50', '1234567.50'],
  ['de-AT fr sv pl', '1 234,5', '1234.5'],
  ['fr', '1\u202F234\u202F567', '1234567'],
  ['de-CH', "1'234.5", '1234.5'],
  ['de-CH', '1’234.5', '1234.5'],
  ['hi en-IN', '12,34,567', '1234567'],
  // A group never follows a zero, and a fraction may have any length.
  ['de', '0.500', '0.500'],
  ['de', '1.5', '1.5'],
  ['de es fr', '1299,95', '1299.95'],
  ['de fr', '1.2345', '1.2345'],
])('in %s, %j is %j', (locales, text, plain) => {
  for (const locale of locales.split(' '))
    expect([locale, readTypedNumber(text, locale)]).toEqual([locale, plain])
})

// In English the comma only groups, and 1299,95 has no group of three behind it, so neither the
// cleaned digits nor the text itself is a decimal.
test.each([
  ['en', '1299,95 0,125 1,2345 1,2,3 1.234.567 1,23,456'],
  ['de', '1,234.50 12.34.567 1.234.56 1,2,3 0.125.000'],
  ['es', '1,234.50 12.345.6'],
  ['en', '- . 5% 12px 0x1F Infinity'],
])('in %s, none of these is a number: %s', (locale, texts) => {
  for (const text of texts.split(' '))
    expect([text, readTypedNumber(text, locale)]).toEqual([text, undefined])
})

// A dash left over once a currency is taken off means zero, while a dash alone is no number. The
// currency is removed only once, so "$5 $" keeps a sign, and (-5) would turn into --5.
test.each([
  ['en', '$2,500', '2500'],
  ['en', '-$5', '-5'],
  ['en', '(1,234.50)', '-1234.50'],
  ['en', ' $ (500.00)', '-500.00'],
  ['en', '($ 500.00)', '-500.00'],
  ['en', '(40)', '-40'],
  ['en', ' $ -   ', '0'],
  ['de', '2.500 €', '2500'],
  ['de', '-1.234,50 EUR', '-1234.50'],
  ['de', ' -   € ', '0'],
  ['sv', '\u22121 234,50 kr', '-1234.50'],
  ['de-CH', "CHF-1'234.50", '-1234.50'],
  ['en', '-', undefined],
  ['en', '$', undefined],
  ['en', '$5 $', undefined],
  ['en', '(-5)', undefined],
])('in %s, the amount %j is %j', (locale, text, plain) => {
  expect(readTypedNumber(text, locale)).toBe(plain)
})

// 31.2.2024 becomes 2024-02-31, which is either no date or rolls over into March, so it fails the
// comparison with its own ISO text. Points are refused where the month comes first.
test.each([
  ['en-US en-GB de es sv ja', '2024-04-03', '2024-04-03'],
  ['en-US', '4/3/2024', '2024-04-03'],
  ['en-GB es fr de', '3/4/2024', '2024-04-03'],
  ['de de-AT en-GB', '03.04.2024', '2024-04-03'],
  ['de', '3. 4. 2024', '2024-04-03'],
  ['ja sv', '2024/4/3', '2024-04-03'],
  ['hu', '2024. 04. 03.', '2024-04-03'],
  ['en-US', '13/4/2024', undefined],
  ['en-US', '03.04.2024', undefined],
  ['en-US', '4-3-2024', '2024-04-03'],
  ['de en-US', '03.04.24', undefined],
  ['de', '31.2.2024', undefined],
  ['de', '2024', undefined],
])('in %s, the day %j is %j', (locales, text, iso) => {
  for (const locale of locales.split(' ')) expect([locale, readTypedDay(text, locale)]).toEqual([locale, iso])
})

// Four digits in front mean year first in any locale. Hours with am or pm are taken modulo 12
// before pm adds 12, so 12:05:09 am gives 00 and 10:30 PM gives 22.
test.each([
  ['de', '3.4.2024 14:30', '2024-04-03 14:30'],
  ['en-US', '2024-4-3', '2024-04-03'],
  ['en-US', '2024/04/03T10:00:00.000Z', '2024-04-03T10:00:00.000Z'],
  ['en-US', '4/3/2024 10:30 PM', '2024-04-03 22:30'],
  ['en-US', '4/3/2024, 12:05:09\u202Fam', '2024-04-03 00:05:09'],
  ['de', '3.4.2024 8:00', '2024-04-03 08:00'],
  ['en-US', 'Apr 3, 2024 2:00 PM', '2024-04-03 14:00'],
  ['de', '3. April 2024', '2024-04-03'],
  ['es', '3 de abril de 2024', '2024-04-03'],
  ['en-GB', '13-Mar-24', '2024-03-13'],
  ['en-US', 'Apr 31, 2024', undefined],
  ['en-US', '2024-04', undefined],
  ['en-US', '4/3/2024 noon', undefined],
])('in %s, the moment %j is %j', (locale, text, iso) => {
  expect(readTypedMoment(text, locale)).toBe(iso)
})

test.each([
  // Some language writes numbers and days like these.
  ['number', "2,5 1.234,50 1'234 1_234 12,34,567 12,5_% 5%", true],
  ['day', '31/12/2024 03.04.24 31.2.2024_8:00', true],
  ['number', '030_1234567 1.2.3 2024.1.2 192.168.1.1 1,2,3 n/a 12px 2.5', false],
  ['day', '2024 2024-04 Q1_2024 now infinity 2024-04-03_10:00_UTC 1/2/2024 Week_12_2024', false],
] as const)('whether it is a %s in another form: %s', (kind, texts, isOther) => {
  // An underscore stands for a no-break space within a text, as plain spaces separate the texts.
  // No locale is passed, so the results depend on the default one: where the comma is the decimal
  // sign, 2,5 would not be mistyped.
  for (const text of texts.replaceAll('_', '\u00A0').split(' '))
    expect([text, isMistyped(text, kind)]).toEqual([text, isOther])
})

// Forms are compared with each run of digits reduced: 2,5 and 1250,75 are both 0,0, but 12.75 is
// 0.0. For days a longer run becomes 0000, so 24.12.24 matches 1.5.23 and not 24.12.2024.
test('a text like others of its column is right, whatever it looks like', () => {
  expect(isMistyped('2,5', 'number', [1, null, '1250,75'])).toBe(false)
  expect(isMistyped('2,5', 'number', [1, null, '12.75', 'n/a'])).toBe(true)
  expect(isMistyped('24.12.24', 'day', ['1.5.23'])).toBe(false)
  expect(isMistyped('24.12.24', 'day', ['24.12.2024', '2024-12-24'])).toBe(true)
})

test('what is written can be typed', () => {
  for (const locale of ['en-US', 'en-GB', 'de', 'de-AT', 'de-CH', 'es', 'fr', 'sv', 'ja', 'hu', 'th']) {
    // As strings the last two are 1e+21 and 1e-7, so exponents have to survive the way back, too.
    for (const value of [1.234, 1234.567, -0.5, 1_200_000, 1e21, 1e-7])
      expect(Number(readTypedNumber(writeNumber(value, locale), locale))).toBe(value)
    // Unlike writeNumber, Intl groups the digits here, which brings in each locale's own
    // separators and minus sign.
    const shown = new Intl.NumberFormat(locale).format(-1_234_567.8)
    expect(readTypedNumber(shown, locale)).toBe('-1234567.8')
    expect(readTypedDay(writeDay('2024-12-31', locale), locale)).toBe('2024-12-31')
  }
})
