/*
 * Checks what a dashboard tile takes over from the insight it was made from, and what it keeps.
 * The date passed as `since` decides: an insight saved later replaces the view left in the tile,
 * an older one only updates the settings around it. Owners and notes of a scorecard follow rules
 * of their own, which also look at the insight before its last save. Unchanged tiles must come
 * back as the same objects.
 */
import { expect, test } from 'vitest'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import { DEFAULT_DECOMP_CONFIG } from '@/shared/insights/configs/normalizeDecompConfig'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { recordOf, tileOf } from '@/shared/insights/testing/testTiles'
import { syncDashboardTilesFromInsights } from './syncTiles'

/**
 * "gone" is missing from the insight's fields below and stands in the middle on purpose: the path
 * is cut there, so "city" goes too, although the insight still offers it.
 */
const levels = ['region', 'gone', 'city']
/**
 * Tile and insight share this id, by which their perspectives are matched.
 */
const money = { id: 'money', name: 'Money', weight: 1, accentSlot: 0 }

const tile = tileOf('tile', {
  sourceInsightId: 'source',
  mapConfig: { scope: 'us', colorConfig: { pinColor: '#000000' } },
  calendarConfig: normalizeCalendarConfig({ selectedYear: 2021 }),
  scorecardConfig: normalizeScorecardConfig({
    layoutMode: 'bento',
    perspectives: [{ ...money, collapsed: true }],
  }),
  decompConfig: {
    ...DEFAULT_DECOMP_CONFIG,
    expandedDimensions: levels.map((field) => ({ field, splitMode: 'manual' })),
    activePath: levels.map((field, levelIndex) => ({ field, levelIndex, value: 'x' })),
    lockedLevels: [2],
  },
})

/**
 * Its date lies between the two that the next tests pass as `since`, so one fixture serves as the
 * newer and as the older insight. Dates are compared as text.
 */
const source = recordOf('source', {
  name: 'Renamed',
  visualType: 'line',
  updatedAt: '2024-06',
  mapConfig: { scope: 'world' },
  calendarConfig: normalizeCalendarConfig({ selectedYear: 2024 }),
  scorecardConfig: normalizeScorecardConfig({ sortBy: 'name', perspectives: [{ ...money, name: 'Cash' }] }),
  decompConfig: { ...DEFAULT_DECOMP_CONFIG, explainByFields: [{ field: 'region' }, { field: 'city' }] },
})

// The tile's title is not the one made from its fields, so it counts as typed and "Renamed" does
// not replace it.
test('a tile takes an insight whole that was saved after the dashboard, but for its title', () => {
  const { mapConfig, calendarConfig, scorecardConfig, decompConfig } = source
  expect(syncDashboardTilesFromInsights([tile], [source], '2024-05')).toEqual([
    { ...tile, visualType: 'line', mapConfig, calendarConfig, scorecardConfig, decompConfig },
  ])
})

// Colours belong to the insight, which has none here, so the pin colour disappears while the scope
// stays. Only level 0 of the tree is left, so the lock on level 2 is dropped as well. The
// perspective takes its name from the insight and its collapsed state from the tile.
test('against an older one it keeps its view, as far as the insight still offers it', () => {
  const [synced] = syncDashboardTilesFromInsights([tile], [source], '2024-07')
  expect(synced?.mapConfig).toEqual({ scope: 'us' })
  expect(synced?.decompConfig).toEqual({
    ...source.decompConfig,
    expandedDimensions: [{ field: 'region', splitMode: 'manual' }],
    activePath: [{ field: 'region', levelIndex: 0, value: 'x' }],
  })
  expect(synced).toMatchObject({
    visualType: 'line',
    calendarConfig: { selectedYear: 2021 },
    scorecardConfig: {
      layoutMode: 'bento',
      sortBy: 'name',
      perspectives: [{ name: 'Cash', collapsed: true }],
    },
  })
})

// The first call brings the tile in step. The clone has equal content in other objects, so the
// second passes only if content is compared and the given list itself is returned.
test('tiles that are in step, or whose insight is gone, stay the very same', () => {
  const tiles = [
    ...syncDashboardTilesFromInsights([tile], [source]),
    tileOf('orphan', { sourceInsightId: 'gone' }),
  ]
  expect(syncDashboardTilesFromInsights(tiles, [structuredClone(source)])).toBe(tiles)
})

// Columns are the tile's check-in, the insight's, `since` and the result. The insight's earlier
// note is "Before" throughout. In the last case the tile's note equals it, so it came from the
// insight and goes with it; "Mine" differs and was written in the tile, so it stays.
test.each([
  [
    'an older insight leaves the note of a tile alone',
    { note: 'Mine' },
    { note: 'Late' },
    '2025',
    { note: 'Mine' },
  ],
  ['... also one that was removed', {}, { note: 'Late' }, '2025', {}],
  ['the note of a newer insight goes first', { note: 'Mine' }, { note: 'Late' }, '2023', { note: 'Late' }],
  [
    'one without a note takes none away',
    { owner: 'Ann', note: 'Mine' },
    { owner: 'Bob' },
    '2023',
    { owner: 'Bob', note: 'Mine' },
  ],
  ['... but the one that it brought', { note: 'Before' }, {}, '2023', {}],
])('%s', (_, written, given, since, expected) => {
  // Puts the same check-in on a metric and on a row override, as the two are merged separately.
  const scorecardOf = (checkIn: object) => ({
    scorecardConfig: normalizeScorecardConfig({
      mode: 'multi_metric',
      metrics: [metricOf('m', tableOf('Sales'), checkIn)],
      rowOverrides: { Revenue: { weight: 2, ...checkIn } },
    }),
  })
  const [synced] = syncDashboardTilesFromInsights(
    [tileOf('tile', { sourceInsightId: 'source', ...scorecardOf(written) })],
    [recordOf('source', scorecardOf(given))],
    since,
    recordOf('source', scorecardOf({ note: 'Before' })),
  )
  expect(synced?.scorecardConfig).toEqual(scorecardOf(expected).scorecardConfig)
})
