/*
 * Checks what the map option would draw by reading the data of its series, without rendering a
 * chart. Real outlines and place names run through the same aggregation and look as in the app, so
 * the expectations cover the gazetteer and the placing of regions as well.
 */
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { resolveMapLook } from '@/frontend/insights/visuals/map/mapLook'
import { aggregateGeoData } from '@/shared/insights/engine/geo/aggregateGeoData'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import { countryAliasesRaw, usStatesRaw } from '@/shared/insights/gazetteer/gazetteerData'
import type { OutlineName } from '@/shared/insights/mapConfig'
import { buildGeoMapOption } from './buildGeoMapOption'
import { loadOutline } from './loadOutline'

/**
 * Loaded once, before the tests are defined, and shared by them.
 */
const outlines = { world: await loadOutline('world'), us: await loadOutline('us') }
const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')

/** The names of the regions with a shape, and where the others have their bubbles. */
const draw = (places: string[], locationRole: LocationRole, scope: OutlineName) => {
  const config = { locationField: 'at', locationRole, scope, mode: 'choropleth' } as const
  // No measure is given, so a region's value is its number of rows.
  const rows = places.map((at) => ({ at }))
  const { series } = buildGeoMapOption({
    geoData: aggregateGeoData(rows, { y: [] }, [], config),
    look: resolveMapLook(config, {}, [], theme),
    outline: outlines[scope],
    toScreen: (place) => place,
    view: { zoom: 1, id: 0 },
    animationConfig: {},
  })
  // Relies on the order of the choropleth's series: filled shapes first, then the bubbles for
  // regions without one.
  const [shapes, bubbles] = [series].flat().map((one) => (Array.isArray(one?.data) ? one.data : []))
  return {
    shapes: shapes?.map((region) => Object(region).name),
    bubbles: bubbles?.map((bubble) => [bubble].flat().map((part) => Math.round(Number(part)))),
  }
}

test('a region without a shape is a bubble at its place, in the colour of its value', () => {
  // Each bubble is longitude, latitude and value, rounded. The two rows for Malta make one bubble
  // with the value 2.
  expect(draw(['France', 'Singapore', 'Malta', 'Malta'], 'country', 'world')).toEqual({
    shapes: ['France'],
    bubbles: [
      [14, 36, 2],
      [104, 1, 1],
    ],
  })
})

test('a state is never drawn as the country of its name', () => {
  // The world outline has a shape named Georgia, but the state's place at -83, 33 lies outside the
  // box around that country, so it becomes a bubble.
  expect(draw(['Ontario', 'Georgia'], 'state', 'world')).toEqual({
    shapes: [],
    bubbles: [
      [-86, 50, 1],
      [-83, 33, 1],
    ],
  })
})

test('a figure that has no room in its bubble stands beside it, but never on another one', () => {
  const config = { locationField: 'at', locationRole: 'state', scope: 'us', mode: 'bubbles' } as const
  const rows = [
    { at: 'Nevada', sales: 1000 },
    { at: 'Utah', sales: 1000 },
    { at: 'Texas', sales: 90000 },
  ]
  // The size of a degree stands in for the size of the map: at 4 pixels the bubbles lie three
  // times closer together than at 12.
  const figuresAt = (degreePx: number) => {
    const { series } = buildGeoMapOption({
      geoData: aggregateGeoData(rows, { y: [{ field: 'sales' }] }, [], config),
      look: resolveMapLook(config, {}, [], theme),
      outline: outlines.us,
      toScreen: ([lon, lat]) => [lon * degreePx, lat * degreePx],
      view: { zoom: 1, id: 0 },
      animationConfig: {},
    })
    const [bubbles] = [series].flat().map((one) => (Array.isArray(one?.data) ? one.data : []))
    return bubbles?.map((bubble) => Object(bubble).label.formatter)
  }
  expect(figuresAt(12)).toEqual(['90K', '1,000', '1,000'])
  // Texas comes first as the largest, although its row is the last. Nevada and Utah are now too
  // close for both figures, so one of them stays empty.
  expect(figuresAt(4)).toEqual(['90K', '', '1,000'])
})

test('the distant territories lie in sight, beside the states', () => {
  const { shapes, bubbles } = draw(['Texas', 'Guam', 'Virgin Islands'], 'state', 'us')
  expect(shapes).toEqual(['Texas'])
  // These are places on the outline, not on the globe: Guam really lies at about 145 degrees east.
  expect(bubbles).toEqual([
    [-114, 24, 1],
    [-74, 26, 1],
  ])
})

test.each([
  ['world', 'country', countryAliasesRaw],
  ['us', 'state', usStatesRaw],
] as const)('every shape of the %s is filled by its own place', (scope, role, places) => {
  const names = places.map(({ name }) => name)
  const drawn = draw(names, role, scope).shapes?.toSorted()
  const all = outlines[scope].shapes.map(({ properties }) => properties.name)
  // Compares whole sorted lists, so a shape that no place fills fails the test, and so does a name
  // that two shapes share. Places without a shape are bubbles and don't count here.
  expect(drawn).toEqual(all.toSorted())
})
