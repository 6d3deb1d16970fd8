/*
 * Checks the exported picture and tables against small calendars built from a few dated rows. The
 * picture is tested by its size and title, the tables by their rows.
 */
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { calendarOf, rowsOn } from '@/shared/insights/testing/testCalendars'
import { buildCalendarSvgMarkup } from './calendarSvg'
import { buildCalendarFlatExportDataset, buildCalendarSummaryTable } from './calendarTables'

const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')
/**
 * Two equal values and a smaller one, so that each aggregation below gives a different figure.
 */
const JANUARY = rowsOn({ '2025-01-01': 20, '2025-01-02': 20, '2025-01-03': 5 })

// Without weekday labels the picture is 34 narrower, and without the legend 20 lower.
test.each([
  [{}, 927, 301],
  [{ showWeekdayLabels: false, showLegend: false }, 893, 281],
])('the picture with %j is %i by %i', (settings, width, height) => {
  // The ampersand in the title must come out escaped.
  const picture = buildCalendarSvgMarkup(calendarOf(JANUARY), theme, normalizeCalendarConfig(settings), 'R&D')
  expect(picture).toMatchObject({ width, height, svgMarkup: expect.stringContaining('>R&amp;D<') })
})

test.each([
  ['SUM', '45'],
  ['AVG', '15'],
  ['MAX', '20'],
  ['MIN', '5'],
  ['COUNT_DISTINCT', '2'],
] as const)("a month's %s is %s, like the total of a year that has no other", (aggregation, figure) => {
  const { rows, totalsRow } = buildCalendarSummaryTable(
    calendarOf(JANUARY, { rangeMode: 'year' }, { aggregation }),
  )
  expect([rows[0]?.[2], totalsRow?.[2]]).toEqual([figure, figure])
  // A month without active days keeps its row, with 0 days and dashes for the figures.
  expect(rows[1]).toEqual(['Feb 2025', '0', '—', '—', '—'])
})

test('the data export has every day once, oldest first', () => {
  const { rows } = buildCalendarFlatExportDataset(
    calendarOf([...JANUARY, ...rowsOn({ '2024-01-01': -3 })], { rangeMode: 'all_years' }),
  )
  // 2024 is a leap year.
  expect(rows).toHaveLength(366 + 365)
  // The level of -3 is level 3 with the sign of a negative day, not the value repeated.
  expect(rows.slice(0, 2)).toEqual([
    {
      Date: '2024-01-01',
      DayOfWeek: 'Monday',
      Month: '2024-01',
      Week: 1,
      Value: -3,
      Records: 1,
      IntensityLevel: -3,
    },
    {
      Date: '2024-01-02',
      DayOfWeek: 'Tuesday',
      Month: '2024-01',
      Week: 1,
      Value: null,
      Records: 0,
      IntensityLevel: 0,
    },
  ])
})
