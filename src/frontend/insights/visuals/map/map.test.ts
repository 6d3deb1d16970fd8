/*
 * Tests the map's pure helpers: choosing place columns, switching segments, tooltips, the summary
 * table, the street camera and stored viewports. No map is rendered; plain fields and points go
 * in, and the returned values are compared. Only the viewport test needs a browser feature, and it
 * replaces localStorage with a single string.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { aggregateGeoData } from '@/shared/insights/engine/geo/aggregateGeoData'
import { fieldOf } from '@/shared/insights/testing/testFields'
import { resolvePlacing, selectSegment } from './mapFields'
import { pointTooltip } from './mapTooltips'
import { loadSavedMapViewport, saveMapViewport } from './storedViewports'
import { planCameraFit } from './street/streetCamera'
import { summarizeMap } from './summarizeMap'

// Removes the fake localStorage, which would otherwise stay in place for later tests.
afterEach(() => vi.unstubAllGlobals())

const fields = [fieldOf('Land', 'geo', { geoRole: 'country' }), fieldOf('State', 'geo', { geoRole: 'state' })]

test('a map without a place takes the state; a chosen place keeps its own role', () => {
  // State wins although Land comes first among the fields: the order of roles decides, not the
  // order of columns.
  expect(resolvePlacing({}, fields)).toMatchObject({ locationField: 'State', locationRole: 'state' })
  expect(resolvePlacing({ locationField: 'Land' }, fields).locationRole).toBe('country')
})

test('a city is looked up in the state and the country that its row names alike', () => {
  // Country stands before ShipCountry on purpose, so taking the first column with the role would
  // fail.
  const columns = [
    fieldOf('Country', 'geo', { geoRole: 'country' }),
    fieldOf('ShipCountry', 'geo', { geoRole: 'country' }),
    fieldOf('ShipState', 'geo', { geoRole: 'state' }),
    fieldOf('ShipCity', 'geo', { geoRole: 'city' }),
  ]
  // ShipCountry shares its first five letters with ShipCity and Country shares none, so it even
  // replaces the configured column.
  expect(
    resolvePlacing({ locationField: 'ShipCity', disambiguateCountryField: 'Country' }, columns),
  ).toMatchObject({
    disambiguateStateField: 'ShipState',
    disambiguateCountryField: 'ShipCountry',
  })
})

test('"Regions" takes away the pins of "Combined"', () => {
  // The segment is spread in to give a placing whose overlay is enabled, as after a click on
  // Combined.
  const placing = { locationRole: 'city', ...selectSegment('combined', {}, 1) } as const
  // A city can't be filled as an area, hence bubbles.
  expect(selectSegment('regions', placing, 1)).toMatchObject({
    mode: 'bubbles',
    pinOverlay: { enabled: false },
  })
})

const sydney = { id: '', label: '<i>a', coord: { lat: -33.8688, lon: 151.2093 }, value: 1, count: 1 }

test('a tooltip shows all that comes from data as text', () => {
  const point = { ...sydney, colorGroup: '<i>b', tooltipValues: { '<i>c': '<i>d' } }
  const markup = pointTooltip(point, { valueLabel: '<i>e', isAdditive: true }, '#000000')
  // One for each place where data enters: the label, the colour group, a tooltip's name, its value
  // and the value label.
  expect(markup.match(/&lt;i&gt;/g)).toHaveLength(5)
  expect(markup).toContain('33.8688° S, 151.2093° E')
})

test('the summary lists the first 15 regions and totals all', () => {
  // Seventeen states with n from 0 to 16, two more than the table lists.
  const rows = 'AL AK AZ AR CA CO CT DE FL GA HI ID IL IN IA KS KY'
    .split(' ')
    .map((State, n) => ({ State, n }))
  const geoData = aggregateGeoData(rows, { y: [{ field: 'n' }] }, [], resolvePlacing({}, fields))
  const summary = summarizeMap(geoData, 'State')
  // Kentucky comes last in the input but has the highest value, 16, so it leads. The total of 136
  // is the sum of 0 to 16 and includes the two unlisted states.
  expect([summary?.rows.length, summary?.rows[0], summary?.totalsRow]).toEqual([
    15,
    ['Kentucky', '16', '1'],
    ['Total (17 regions)', '136', '17'],
  ])
})

// Longitude comes before latitude in the moves. Europe's bounds hold even though Sydney lies
// outside them; under 'auto' the outline serves only when there are no points. Two points at one
// spot have no extent, so a maxZoom limits the fit.
test.each([
  ['europe', [sydney], { bounds: [-12, 35, 42, 71] }],
  ['world', [sydney], { center: [0, 20] }],
  ['auto', [], { bounds: [-125, 24, -66, 50] }],
  ['auto', [sydney], { center: [151.2093, -33.8688], zoom: 11 }],
  ['auto', [sydney, sydney], { maxZoom: 13 }],
] as const)('streets show the scope, or else the points (%s, %#)', (scope, points, move) => {
  expect(planCameraFit(scope, 'us', [...points])).toMatchObject(move)
})

test('60 views are remembered, the longest unmoved goes first, and broken text costs only itself', () => {
  // Starts as invalid JSON: the first save has to get past it and replace it.
  let text = '{"broken'
  vi.stubGlobal('localStorage', {
    getItem: () => text,
    setItem: (_: string, next: string) => {
      text = next
    },
  })
  for (let zoom = 0; zoom < 60; zoom++) saveMapViewport(`map ${zoom}`, { zoom })
  // Saving map 0 again makes it the most recent, which leaves map 1 as the oldest.
  saveMapViewport('map 0', { zoom: 9 })
  // The 61st name pushes out map 1 and not map 0.
  saveMapViewport('map 60', { zoom: 60 })
  // Saving without a viewport removes the entry, so map 3 is undefined for another reason than map
  // 1.
  saveMapViewport('map 3')
  expect([0, 1, 2, 3, 60].map((at) => loadSavedMapViewport(`map ${at}`)?.zoom)).toEqual([
    9,
    undefined,
    2,
    undefined,
    60,
  ])
})
