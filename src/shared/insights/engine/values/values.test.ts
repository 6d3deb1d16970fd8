/*
 * Pins down how cell values are read as numbers and dates, put into date buckets, sorted as labels
 * and compared. Most tests are tables that pair an input with its expected result. The later
 * tables lean on the earlier readings: buckets and bounds both go through `parseUtcDate`, so a
 * change there can shift results further down.
 */
import { expect, test } from 'vitest'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { bucketValue, createBucketReader } from './bucketValue'
import { orderLabels } from './compareBucketValues'
import { compareOrdered } from './compareOrdered'
import { parseUtcDate } from './parseUtcDate'
import { toFiniteNumber } from './toFiniteNumber'
import { valuesEqual } from './valuesEqual'

// Spaces around a number are allowed, but separators, currency and percent signs are not. The
// pattern has to refuse blank texts itself, as `Number('')` is 0. "1e400" passes the pattern and
// is refused only because it overflows to Infinity.
test.each([
  ['1,234.5', null],
  [' 42 ', 42],
  ['0x1F', null],
  ['.5', 0.5],
  [10n, 10],
  ['', null],
  [',', null],
  [', ,', null],
  ['   ', null],
  ['5%', null],
  ['$1,234.50', null],
  ['7,25', null],
  ['1.234,50', null],
  ['1234,567', null],
  ['$', null],
  ['-', null],
  ['1e400', null],
  ['Infinity', null],
  [true, null],
  [new Date(), null],
])('%s is read as the number %s', (value, number) => {
  expect(toFiniteNumber(value)).toBe(number)
})

// An offset is subtracted to reach UTC, so 23:30 at -02:00 becomes 01:30 on the next day. 24:00
// carries over to the next midnight, while 25:00 with a zone is refused. Among numbers, 1e11 is
// the least that is taken for milliseconds.
test.each([
  ['2024-03-05', '2024-03-05T00:00:00.000Z'],
  ['2024/3/5', '2024-03-05T00:00:00.000Z'],
  ['2024-03', '2024-03-01T00:00:00.000Z'],
  ['2024-02-29', '2024-02-29T00:00:00.000Z'],
  ['2024-03-05 10:30', '2024-03-05T10:30:00.000Z'],
  ['2024-03-05 24:00', '2024-03-06T00:00:00.000Z'],
  ['2024-03-05t10:30:15.25z', '2024-03-05T10:30:15.250Z'],
  ['2024-03-05T23:30:00-02:00', '2024-03-06T01:30:00.000Z'],
  ['2024-03-05 10:00+0530', '2024-03-05T04:30:00.000Z'],
  ['Mar 5, 2024', '2024-03-05T00:00:00.000Z'],
  ['05-Mar-2024', '2024-03-05T00:00:00.000Z'],
  ['Tue, 05 Mar 2024 10:00:00 GMT', '2024-03-05T10:00:00.000Z'],
  [1e11, '1973-03-03T09:46:40.000Z'],
  [1e11 - 1, undefined],
  [2024, undefined],
  [7_258_118_400_001, undefined],
  ['2023-02-29', undefined],
  ['2024-02-30 10:00', undefined],
  ['2024-13-01', undefined],
  ['05/03/2024', undefined],
  ['5.3.2024 10:00', undefined],
  ['2024.03.05', '2024-03-05T00:00:00.000Z'],
  ['2024-03-00', undefined],
  ['0099-01-01', undefined],
  ['2024-03-05T25:00:00Z', undefined],
  ['Item 2024', undefined],
  ['Market 2024', undefined],
  ['123456', undefined],
  [true, undefined],
])('%j is read as the date %s', (value, iso) => {
  // A refused value is null, which the optional call turns into undefined.
  expect(parseUtcDate(value)?.toISOString()).toBe(iso)
})

test('a long text that begins like a date is dismissed in a moment', () => {
  // The ISO patterns fail on this text, and the limit of 100 characters then returns null before
  // the search for a written date begins.
  expect(parseUtcDate(`2024-01-01 ${':00'.repeat(1_000_000)}`)).toBeNull()
})

// A week is numbered by its Thursday. That of 2024-12-30 is 2 January 2025, hence week 1; that of
// 2021-01-01 is 31 December 2020, day 366, hence week 53. A value that names no date, such as
// 45000 or 30 February, keeps its own text.
test.each<[unknown, DateBucket | undefined, string]>([
  ['2024-03-05', 'year', '2024'],
  ['2024-03-05', 'quarter', 'QTR1'],
  ['2024-03-05', 'month', 'Mar'],
  ['2024-03-05', 'week', 'Wk 10'],
  ['2024-12-30', 'week', 'Wk 1'],
  ['2021-01-01', 'week', 'Wk 53'],
  ['2024-03-05', 'day', 'Mar 5'],
  ['2024-03-05T23:30:00-02:00', 'iso_day', '2024-03-06'],
  ['2024-03-05T23:30:00.000Z', 'iso_day', '2024-03-05'],
  ['2024-03-05 23:30', 'iso_day', '2024-03-05'],
  ['2024-02-30T10:00:00Z', 'iso_day', '2024-02-30T10:00:00Z'],
  ['2024-03-05T24:00:00Z', 'iso_day', '2024-03-06'],
  ['2024-03-05', 'iso_month', '2024-03'],
  ['2024-03-05T10:00:00Z', undefined, '2024-03-05T10:00:00Z'],
  [new Date('2024-03-05T10:00:00Z'), undefined, '2024-03-05'],
  [2.5, undefined, '2.5'],
  [45000, 'year', '45000'],
  ['n/a', 'month', 'n/a'],
  ['  ', 'year', '  '],
  ['', 'year', '(Blank)'],
  [null, undefined, '(Blank)'],
])('%j in the bucket %s is %j', (value, bucket, label) => {
  expect(bucketValue(value, bucket)).toBe(label)
  const read = createBucketReader(bucket)
  // With a bucket, the second call is answered from the reader's stored labels. Both must match
  // `bucketValue`, even where the reader has cut a UTC time down to its day.
  expect([read(value), read(value)]).toEqual([label, label])
})

// The whole list decides how a label is read. "07.2023" is a month among its like, but "0.9" can't
// be one, so "1.2031" and "2.1999" beside it are sorted as decimals.
test.each([
  [
    ['Mar', '(Blank)', 'Jan', 'Feb'],
    ['Jan', 'Feb', 'Mar', '(Blank)'],
  ],
  [
    ['QTR2', 'Q1'],
    ['Q1', 'QTR2'],
  ],
  [
    ['Q1 2024', '2023-Q4', 'Q1 2023'],
    ['Q1 2023', '2023-Q4', 'Q1 2024'],
  ],
  [
    ['Mar 2024', 'janvier 2024', 'Dez 2023'],
    ['Dez 2023', 'janvier 2024', 'Mar 2024'],
  ],
  [
    ['Jan-24', 'Dec-23', 'Aug-99'],
    ['Aug-99', 'Dec-23', 'Jan-24'],
  ],
  [
    ['Apr 24', 'Mrz 24', 'Dez 23'],
    ['Dez 23', 'Mrz 24', 'Apr 24'],
  ],
  [
    ['01/2024', '12/2023', '2/2023'],
    ['2/2023', '12/2023', '01/2024'],
  ],
  [
    ['2022Q1', '2021Q4', 'FY18', 'FY17'],
    ['2021Q4', '2022Q1', 'FY17', 'FY18'],
  ],
  [
    ['12.2023', '07.2023', '01.2024', 'Total'],
    ['07.2023', '12.2023', '01.2024', 'Total'],
  ],
  [
    ['2.1999', '1.2031', '0.9'],
    ['0.9', '1.2031', '2.1999'],
  ],
  [
    ['Q1 FY24', 'FY2023 Q4', '3Q23', 'Q2 23', '1Q 2023'],
    ['1Q 2023', 'Q2 23', '3Q23', 'FY2023 Q4', 'Q1 FY24'],
  ],
  [
    ['2024M01', '2023M12', '2023M07'],
    ['2023M07', '2023M12', '2024M01'],
  ],
  [
    ['M5 2019', 'M3 2024'],
    ['M3 2024', 'M5 2019'],
  ],
  [
    ['Jan 24', 'Feb 24', '(Blank)', 'Nov 23', 'Oct 23'],
    ['Oct 23', 'Nov 23', 'Jan 24', 'Feb 24', '(Blank)'],
  ],
  [
    ['Feb 12', 'Feb 11', 'Jan 31', 'Jan 30'],
    ['Jan 30', 'Jan 31', 'Feb 11', 'Feb 12'],
  ],
  [
    ['6/25/48', '1/3/49', '12/1/48'],
    ['6/25/48', '12/1/48', '1/3/49'],
  ],
  [
    ['9-Nov', '12-Oct'],
    ['12-Oct', '9-Nov'],
  ],
  [
    ['Friday', 'Monday', 'Tuesday'],
    ['Monday', 'Tuesday', 'Friday'],
  ],
  [
    ['Wk 10', 'Wk 9'],
    ['Wk 9', 'Wk 10'],
  ],
  [
    ['Mar 15', 'Mar 5', 'Feb 28'],
    ['Feb 28', 'Mar 5', 'Mar 15'],
  ],
  [
    ['Item 10', 'item 2', 'Item 2'],
    ['item 2', 'Item 2', 'Item 10'],
  ],
  [
    ['2024', '2023'],
    ['2023', '2024'],
  ],
  [
    ['0.2', '0.05', '-1', '0.15', '-10', '0'],
    ['-10', '-1', '0', '0.05', '0.15', '0.2'],
  ],
])('the labels %j are sorted', (labels, sorted) => {
  // The labels are passed twice: once to settle how they are read, once to be sorted.
  expect(labels.toSorted(orderLabels(labels))).toEqual(sorted)
})

// Numbers are tried before dates and texts: as texts, "10" would come before "9".
test.each([
  ['10', '9', 1],
  ['2024-01-15', '2023-12-31', 1],
  ['apple', 'pear', -1],
  [null, 5, null],
  ['x', undefined, null],
])('%j against the bound %j', (value, bound, sign) => {
  const order = compareOrdered(value, bound)
  // Only the sign counts, as the size may be a difference of numbers or of milliseconds. A null
  // order passes through unchanged.
  expect(order && Math.sign(order)).toBe(sign)
})

// A text matches a number or a boolean that it spells, but two texts must agree as written: "1"
// equals 1, yet "1.0" differs from "1". Null and an empty text are not equal here, though both are
// labelled as blank.
test.each([
  ['1', 1, true],
  ['1,000', 1000, false],
  [' TRUE ', true, true],
  [0, false, true],
  [false, 'false', true],
  ['yes', true, false],
  ['a', 'A', false],
  ['1.0', '1', false],
  [null, '', false],
])('%j equals %j: %s', (cell, target, equal) => {
  expect(valuesEqual(cell, target)).toBe(equal)
})
