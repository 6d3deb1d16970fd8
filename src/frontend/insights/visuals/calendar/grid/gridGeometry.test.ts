/*
 * Checks that cutting a year to 12 weeks keeps the last weeks with data and counts columns and
 * month labels from 0 again.
 */
import { expect, test } from 'vitest'
import { calendarOf, rowsOn } from '@/shared/insights/testing/testCalendars'
import { sliceTrailingWeeksGrid } from './gridGeometry'

test.each([
  ['2024-02-10', '2024-01-01', 'Jan 0'],
  ['2024-09-04', '2024-06-16', 'Jul 2'],
  ['2024-12-31', '2024-10-13', 'Nov 2'],
])('the last weeks of a year with data until %s begin on %s', (lastDay, firstDay, firstMonth) => {
  // Data until February fills fewer than 12 weeks, so the first case keeps the start of the year.
  const [year] = calendarOf(rowsOn({ '2024-01-05': 1, [lastDay]: 2 }), { rangeMode: 'year' }).grids
  const { cells = [], weekCount, monthLabels = [] } = year ? sliceTrailingWeeksGrid(year, 12) : {}
  expect([cells[0]?.date, cells.at(-1)?.weekCol, weekCount]).toEqual([firstDay, 11, 12])
  expect(monthLabels.map(({ label, colIndex }) => `${label} ${colIndex}`)).toContain(firstMonth)
})
