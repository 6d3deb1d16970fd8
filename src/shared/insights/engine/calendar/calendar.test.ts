/*
 * Checks the calendar from reading dates to writing numbers. Most tests build a whole calendar
 * with `calendarOf` and look at parts of the result, while the date reader and the intensity
 * classifier are also tested alone. Aggregated values are compared with what SQLite finds in the
 * same rows, so the expected totals don't come from the code under test.
 */
import Database from 'better-sqlite3'
import { describe, expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import { calendarOf, rowsOn } from '@/shared/insights/testing/testCalendars'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { createDayReader, epochDayToIsoDay } from './calendarDays'
import { isActiveDay } from './calendarHeatmap'
import { formatCalendarNumber } from './formatCalendarNumber'
import { buildPositiveClassifier } from './intensityLevels'

// A time without an offset keeps its written day, even at 24:00. One with an offset is moved to
// UTC: 01:00 at +02:00 is 23:00 the day before. The case in 1969 needs rounding down, since
// rounding towards zero would give 1970-01-01.
test.each([
  ['2024-03-05T23:30:00Z', '2024-03-05'],
  [' 2024-03-05 24:00', '2024-03-05'],
  ['2024-03-06T01:00:00+02:00', '2024-03-05'],
  ['1969-12-31T23:00:00+00:00', '1969-12-31'],
  ['2024-3', '2024-03-01'],
  ['2024-02-30', null],
  [45_000, null],
  [-8e15, null],
  ['', null],
])('%j is read as %s', (value, date) => {
  const day = createDayReader()(value)
  expect(day === null ? null : epochDayToIsoDay(day)).toBe(date)
})

test.each([
  ['SUM', 'SUM(Amount)'],
  ['AVG', 'AVG(Amount)'],
  ['MAX', 'MAX(Amount)'],
  ['COUNT_DISTINCT', 'COUNT(DISTINCT Amount)'],
] as const)('days, months and years of %s are what SQLite finds', (aggregation, sql) => {
  // The 1500 rows lie 7 hours apart, so days hold several rows and the data runs from November
  // 2023 into January 2025. Amounts range from -20 to 76, which covers both signs.
  const database = new Database(':memory:').exec(`
    CREATE TABLE Sales AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1500)
    SELECT datetime('2023-11-20', '+' || (i * 7) || ' hours') AS Day, i * i % 97 - 20 AS Amount FROM n`)
  // Cuts the date text to its first characters: 10 group by day, 7 by month, 4 by year, and 0 puts
  // all rows into one group.
  const by = (length: number) =>
    database.prepare(`SELECT substr(Day, 1, ${length}), ${sql} FROM Sales GROUP BY 1`).raw().all()
  const rows = database.prepare<[], RowValues>('SELECT * FROM Sales').all()
  const { grids, monthTotals, summary } = calendarOf(rows, { rangeMode: 'all_years' }, { aggregation })
  // SQLite returns no group for a day without rows, so those cells are left out. Reversing the
  // grids gives its ascending order.
  const days = grids.toReversed().flatMap(({ cells }) => cells.filter(({ recordCount }) => recordCount > 0))

  expect(days.map(({ date, value }) => [date, value])).toEqual(by(10))
  // The grids span whole years, so months before the first row are present with a null total.
  expect([...monthTotals].filter(([, total]) => total !== null)).toEqual(by(7))
  expect(grids.toReversed().map(({ label, yearTotal }) => [label, yearTotal])).toEqual(by(4))
  expect([['', summary.total]]).toEqual(by(0))
})

describe('a grid', () => {
  // 2024-01-01 is a Monday: row 1 in weeks from Sunday, row 0 in weeks from Monday. The year 2019
  // has no rows, so 2024 is shown.
  test.each([
    [{ rangeMode: 'rolling_12m' }, '2023-01-06', 5, 365],
    [{ rangeMode: 'year' }, '2024-01-01', 1, 366],
    [{ rangeMode: 'year', selectedYear: 2019, weekStart: 'monday' }, '2024-01-01', 0, 366],
  ] as const)('of %j begins on %s in row %i', (config, date, dayRow, dayCount) => {
    const [grid] = calendarOf(rowsOn({ '2024-01-05': 1 }), config).grids
    expect(grid?.cells[0]).toMatchObject({ date, dayRow, weekCol: 0 })
    expect([grid?.cells.length, grid?.weekCount]).toEqual([dayCount, 53])
  })

  // The first window begins on Friday 2023-06-30, so July starts in column 0 and June loses its
  // label. The second begins on 2023-06-12 with July in column 2: June stays, and July is too
  // close to be labelled.
  test.each([
    ['2024-06-28', ['Jul 0', 'Aug 5']],
    ['2024-06-10', ['Jun 0', 'Aug 7']],
  ])('that ends on %s has no month labels that touch', (last, labels) => {
    const [grid] = calendarOf(rowsOn({ [last]: 1 })).grids
    expect(grid?.monthLabels.slice(0, 2).map(({ label, colIndex }) => `${label} ${colIndex}`)).toEqual(labels)
  })

  test('is not made without a readable day', () => {
    // Neither text can be read as a day, so both rows are counted as invalid.
    expect(calendarOf(rowsOn({ soon: 1, '': 2 }))).toMatchObject({
      grids: [],
      invalidDateCount: 2,
      summary: { total: null, totalDays: 0, peakDay: null },
    })
  })
})

describe('the summary', () => {
  test('counts no day at zero or without a value as active', () => {
    const { summary, grids } = calendarOf(
      rowsOn({ '2024-01-01': 5, '2024-01-02': 3, '2024-01-03': null, '2024-01-04': 0, '2024-01-05': 7 }),
    )
    // The daily average divides 15 by the 3 active days, the calendar average by all 365 days of
    // the window.
    expect(summary).toMatchObject({
      total: 15,
      activeDays: 3,
      dailyAverage: 5,
      calendarDailyAverage: 15 / 365,
      peakDay: { date: '2024-01-05', value: 7 },
      longestStreak: { days: 2, startDate: '2024-01-01', endDate: '2024-01-02' },
      currentStreak: { days: 1, endDate: '2024-01-05' },
    })
    // The positive values 3, 5 and 7 give thresholds of 4, 5 and 6. A value equal to a threshold
    // stays below it, so 5 gets level 2.
    expect(grids[0]?.cells.slice(-5).map(({ level }) => level)).toEqual([2, 1, 0, 0, 4])
  })

  test('lets a streak cross New Year, and gives a tie for the peak to the later day', () => {
    // No grid is made for 2022, so 2021-12-31 and 2023-01-01 are neighbours in the list of days
    // but must not form a streak. The last day is at zero, and the current streak still counts the
    // two days before it.
    const rows = rowsOn({
      '2021-12-31': 4,
      '2023-01-01': 1,
      '2023-12-31': 4,
      '2024-01-01': 1,
      '2024-01-02': 0,
    })
    expect(calendarOf(rows, { rangeMode: 'all_years' }).summary).toMatchObject({
      peakDay: { date: '2023-12-31' },
      longestStreak: { days: 2, startDate: '2023-12-31' },
      currentStreak: { days: 2 },
    })
    // With 2023 selected, the streak is judged from 2023-12-31, long after the active day in June.
    expect(
      calendarOf(rowsOn({ '2023-06-01': 1, '2024-01-01': 1 }), { rangeMode: 'year', selectedYear: 2023 })
        .summary.currentStreak,
    ).toBeNull()
  })
})

describe('intensity', () => {
  // The second case has too many ones for three different quartiles, so they are taken from 1, 2,
  // 3, 4 instead. In the third, the thresholds 25.75, 50.5 and 75.25 leave levels 2 and 3 without
  // a value, and they get no bounds.
  test.each([
    [[1, 2, 3, 4, 5, 6, 7, 8, 9], 'quantile', '1:1-3 2:4-5 3:6-7 4:8-9'],
    [[1, 1, 1, 1, 1, 1, 1, 2, 3, 4], 'quantile', '1:1-1 2:2-2 3:3-3 4:4-4'],
    [[1, 2, 3, 100], 'linear', '1:1-3 4:100-100'],
    [[5, 5], 'quantile', '3:5-5'],
  ] as const)('of %j by %s', (values, method, bounds) => {
    expect(
      buildPositiveClassifier([...values], method)
        .bounds.map(({ level, min, max }) => `${level}:${min}-${max}`)
        .join(' '),
    ).toBe(bounds)
  })

  // Magnitudes 1 and 9 give thresholds of 3, 5 and 7, hence levels 1 and 4. The 500 is the sole
  // positive value and gets level 3.
  test('of negative days is measured among themselves', () => {
    const model = calendarOf(rowsOn({ '2024-01-01': -1, '2024-01-02': -9, '2024-01-03': 500 }))
    expect(model.grids[0]?.cells.filter(isActiveDay).map(({ level }) => level)).toEqual([1, 4, 3])
    expect(model).toMatchObject({ hasNegativeValues: true, levelBounds: [{ level: 3, min: 500, max: 500 }] })
  })
})

// The number scale is fitted to the one value given: 0.256 counts as a fraction and is multiplied
// by 100, 99.96 is not.
test.each<[number, ValueFormat, boolean, string]>([
  [0.256, { style: 'percent' }, false, '25.6%'],
  [99.96, { style: 'percent' }, true, '100.0%'],
  [1234.5, { style: 'currency' }, false, '$1,235'],
  [12.5, { style: 'currency', currencyCode: 'no such' }, false, '$12.50'],
  [12_345, { style: 'currency' }, true, '$12.3K'],
  [7.125, {}, false, '7.13'],
  [7, { style: 'number', decimals: 2 }, false, '7.00'],
])('a day of %d with %j, compact %s, reads %s', (value, format, compact, text) => {
  expect(
    formatCalendarNumber(value, calendarOf(rowsOn({ '2024-01-01': value }), {}, { format }), compact),
  ).toBe(text)
})
