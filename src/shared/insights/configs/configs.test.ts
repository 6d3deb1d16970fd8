/*
 * Checks that any stored value is read as complete decomposition or calendar settings. Values that
 * fit are kept, and others fall back to defaults or are dropped. The last two tests cover the
 * lists of the decomposition settings, where entries depend on each other: repeated dimensions,
 * and locks and path steps that refer to levels by position.
 */
import { expect, test } from 'vitest'
import { DEFAULT_CALENDAR_CONFIG, normalizeCalendarConfig } from './normalizeCalendarConfig'
import { DEFAULT_DECOMP_CONFIG, normalizeDecompConfig } from './normalizeDecompConfig'

test.each([undefined, null, 7, 'text', [{}], {}])('%j reads as the defaults', (raw) => {
  // The strict comparison also fails on a member that is present but undefined, so absent settings
  // must be left out altogether.
  expect(normalizeDecompConfig(raw)).toStrictEqual(DEFAULT_DECOMP_CONFIG)
  expect(normalizeCalendarConfig(raw)).toStrictEqual(DEFAULT_CALENDAR_CONFIG)
})

test('complete settings stay as they are, others go', () => {
  const decomp = { ...DEFAULT_DECOMP_CONFIG, colorMode: 'semantic', autoPan: false }
  // 2200 is the last year accepted.
  const calendar = { ...DEFAULT_CALENDAR_CONFIG, weekStart: 'monday', selectedYear: 2200 }
  expect(normalizeDecompConfig({ ...decomp, other: 1 })).toStrictEqual(decomp)
  expect(normalizeCalendarConfig({ ...calendar, other: 1 })).toStrictEqual(calendar)
})

// Fractions are rounded down and 0 is a valid count. A numeric text is not converted: it gives the
// default of 8.
test.each([
  [12.7, 12],
  [0, 0],
  [-1, 8],
  ['5', 8],
  [Number.POSITIVE_INFINITY, 8],
])('%j nodes for each level are %j', (stored, read) => {
  expect(normalizeDecompConfig({ maxNodesPerLevel: stored }).maxNodesPerLevel).toBe(read)
})

test.each([1899, 2201, 2024.5, '2024'])('%j is no year', (selectedYear) => {
  expect(normalizeCalendarConfig({ selectedYear })).not.toHaveProperty('selectedYear')
})

// ` day ` is trimmed and has no bucket, which counts as `raw`, so the second entry repeats the
// first and is dropped. The `year` bucket makes a dimension of its own.
test('a dimension is a field with its date bucket', () => {
  const explainByFields = [
    { field: ' day ' },
    { field: 'day', dateBucket: 'raw' },
    { field: 'day', dateBucket: 'year', alias: 'Year' },
    { field: ' ' },
    null,
  ]
  expect(normalizeDecompConfig({ explainByFields }).explainByFields).toStrictEqual([
    { field: 'day' },
    { field: 'day', dateBucket: 'year', alias: 'Year' },
  ])
})

test('locks and path follow the levels that are left', () => {
  // The first level has no field and goes, so `region` moves from position 1 to 0 and its lock
  // moves with it. Lock 7 meets no level. Two levels are left, so the step on level 2 goes, as
  // does the one with the folded value; the others are put in order of level.
  const config = normalizeDecompConfig({
    expandedDimensions: [
      { field: '' },
      { field: 'region', splitMode: 'low' },
      { field: 'city', splitMode: 1 },
    ],
    lockedLevels: [1, 7],
    activePath: [
      { levelIndex: 2, field: 'gone', value: 'x' },
      { levelIndex: 1, field: 'city', value: 'Bergen' },
      { levelIndex: 0, field: 'region', value: '__other__' },
      { levelIndex: 0, field: 'region', value: 'West', more: 1 },
    ],
  })
  expect(config).toMatchObject({
    expandedDimensions: [
      { field: 'region', splitMode: 'low', locked: true },
      { field: 'city', splitMode: 'manual' },
    ],
    lockedLevels: [0],
  })
  expect(config.activePath).toStrictEqual([
    { levelIndex: 0, field: 'region', value: 'West' },
    { levelIndex: 1, field: 'city', value: 'Bergen' },
  ])
})
