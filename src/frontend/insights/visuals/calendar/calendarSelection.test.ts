/*
 * Checks what a click on a day or month makes of the current selection: the new values, the anchor
 * for the next range and the announcement.
 */
import { expect, test } from 'vitest'
import { chooseDay, chooseMonth, type Modifiers } from './calendarSelection'

/**
 * Starts from selected days without months, and with no key held unless the case names one.
 */
const click = (days: string[], anchor: string | undefined, date: string, keys: Partial<Modifiers> = {}) =>
  chooseDay({ selectedDaySet: new Set(days), selectedMonthSet: new Set() }, anchor, date, {
    shiftKey: false,
    ctrlKey: false,
    metaKey: false,
    ...keys,
  })

/**
 * Three days in a row across a leap day, so a range from A to C must contain 29 February.
 */
const [A, B, C] = ['2024-02-28', '2024-02-29', '2024-03-01'] as const

test.each([
  ['a click chooses its day', click([A, B], A, B), [B], B, `Filtered day ${B}`],
  ['a click on the only day clears', click([B], B, B), [], undefined, 'Cleared date filter'],
  ['Ctrl adds a day', click([C], C, A, { ctrlKey: true }), [A, C], A, 'Filtered 2 selected days'],
  ['Ctrl takes the last day away', click([A], C, A, { metaKey: true }), [], A, 'Cleared date filter'],
  [
    'Shift spans from the anchor',
    click([C], C, A, { shiftKey: true }),
    [A, B, C],
    C,
    `Filtered range ${A} to ${C}`,
  ],
  [
    'Shift without an anchor is a click',
    click([], undefined, A, { shiftKey: true }),
    [A],
    A,
    `Filtered day ${A}`,
  ],
])('%s', (_, choice, values, anchor, announcement) => {
  expect(choice).toEqual({ dateBucket: 'iso_day', values, anchor, announcement })
})

test('a range ends 366 days after its earlier day', () => {
  // Both ends count, so 366 days from 2024-01-10 end on 2025-01-09. The later day, here the
  // anchor, falls outside the range.
  expect(click([], '2025-06-01', '2024-01-10', { shiftKey: true }).announcement).toBe(
    'Filtered range 2024-01-10 to 2025-01-09',
  )
})

test('a month is chosen, and cleared by a second click', () => {
  const march = { label: 'Mar', year: 2025, isoMonth: '2025-03', colIndex: 8 }
  // Gives the values left after a click on March with these months selected.
  const after = (...months: string[]) =>
    chooseMonth({ selectedDaySet: new Set(), selectedMonthSet: new Set(months) }, march).values
  expect([after('2025-02'), after('2025-03')]).toEqual([['2025-03'], []])
})
