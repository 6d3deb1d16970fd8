/*
 * Pins the calendar to known dates: first the day of each movable holiday, then which one dresses
 * the home view, then which are listed as in season. Dates and regions are passed in, so no clock
 * has to be faked.
 */
import { expect, test } from 'vitest'
import { getActiveAutoHoliday, getInSeasonHolidays } from './holidayCalendar'

/**
 * Shortens each result to a name and its distance, as in "christmas 5", negative once past.
 */
const inSeason = (today: string, region: string | null) =>
  getInSeasonHolidays(today, region).map(
    ({ preset, daysUntil }) => `${preset.id.replace('scenic-holiday-', '')} ${daysUntil}`,
  )

test.each([
  ['easter', 'US', '2024-03-31 2025-04-20 2026-04-05 2038-04-25'],
  ['mothersday', 'US', '2025-05-11'],
  ['memorialday', 'US', '2025-05-26 2027-05-31'],
  ['fathersday', 'UK', '2025-06-15'],
  ['laborday', 'CA', '2024-09-02 2025-09-01'],
  ['thanksgiving', 'CA', '2025-10-13'],
  ['thanksgiving', 'US', '2025-11-27'],
  ['thanksgiving', null, '2025-10-13 2025-11-27'],
  [
    'hanukkah',
    null,
    '2024-12-26 2025-12-15 2026-12-05 2027-12-25 2028-12-13 2029-12-02 2030-12-21 2031-12-10 2032-11-28 2033-12-17 2034-12-07 2035-12-26 2036-12-14 2037-12-03 2038-12-22 2039-12-12 2040-11-30',
  ],
])('the days of %s in %s', (name, region, days) => {
  // The second argument names the day that failed.
  for (const day of days.split(' ')) expect(inSeason(day, region), day).toContain(`${name} 0`)
})

// On 2025-12-20 Hanukkah is 5 days past and Christmas 5 days ahead, and the coming one wins. On
// 2027-12-25 both fall on the day itself, so priority decides. The pairs 12-12 and 12-13, and
// 01-02 and 01-03, sit on either side of a window's edge.
test.each([
  ['2025-12-20', 'US', '2025-scenic-holiday-christmas'],
  ['2024-12-26', 'US', '2024-scenic-holiday-hanukkah'],
  ['2024-12-31', 'US', '2025-scenic-holiday-newyears'],
  ['2027-12-24', 'US', '2027-scenic-holiday-christmas'],
  ['2027-12-25', 'US', '2027-scenic-holiday-christmas'],
  ['2025-12-12', 'US', undefined],
  ['2025-12-13', 'US', '2025-scenic-holiday-hanukkah'],
  ['2026-01-02', 'FR', '2026-scenic-holiday-newyears'],
  ['2026-01-03', 'FR', undefined],
  ['2025-03-10', 'IE', '2025-scenic-holiday-stpatricks'],
  ['2025-03-10', null, undefined],
  ['2025-02-14', 'US', undefined],
])('on %s in %s the home view shows %s', (today, region, key) =>
  expect(getActiveAutoHoliday(today, region)?.occurrenceKey).toBe(key),
)

// Both ends are included: 42 days ahead and 7 days past are listed, 43 and 8 are not.
test.each([
  ['2025-12-20', 'US', ['hanukkah -5', 'christmas 5', 'newyears 12']],
  ['2025-09-19', 'FR', ['halloween 42']],
  ['2025-09-18', 'FR', []],
  ['2025-07-08', null, ['canadaday -7', 'july4 -4']],
  ['2025-07-09', 'CA', []],
])('in season on %s in %s', (today, region, holidays) => expect(inSeason(today, region)).toEqual(holidays))
