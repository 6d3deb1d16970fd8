/*
 * Checks the outlines, the arithmetic of views and the cluster engine on the real atlases and
 * gazetteer instead of made-up shapes. Both outlines are loaded once, before the first test is
 * registered, and the tests share them without changing them. The later tests follow points the
 * way a drawing does: grouped by the engine at a zoom, then placed on an outline.
 */
import { expect, test } from 'vitest'
import { countryAliasesRaw, usStatesRaw } from '@/shared/insights/gazetteer/gazetteerData'
import { splitAntimeridianRing } from '@/shared/insights/outlines/antimeridian'
import { boxAround, type Outline } from '@/shared/insights/outlines/outline'
import { WORLD_PROJECTION } from '@/shared/insights/outlines/worldOutline'
import { measureDegree } from './buildGeoMapOption'
import { GeoClusterEngine, MAX_PINS, mapZoomToClusterZoom, sizeOfCluster } from './clusters'
import { loadOutline } from './loadOutline'
import {
  getGeoRegionFocus,
  type OutlineView,
  restoreView,
  zoomedIn,
  zoomedOnCluster,
  zoomedOut,
} from './outlineView'

const [world, us] = await Promise.all([loadOutline('world'), loadOutline('us')])

const namesOf = ({ shapes }: Outline) => shapes.map(({ properties }) => properties.name)

test('the gazetteer knows every shape by its name', () => {
  const known = [...countryAliasesRaw, ...usStatesRaw].map(({ name }) => name)
  // Comparing the unknown names with an empty list makes a failure print the names that the
  // gazetteer lacks.
  expect([...namesOf(world), ...namesOf(us)].filter((name) => !known.includes(name))).toEqual([])
  expect(namesOf(world)).not.toContain('Antarctica')
  expect(namesOf(us)).toHaveLength(52)
})

test('no border runs across the map', () => {
  // A border that crosses the date line uncut would jump from about 180 to -180 between
  // neighbouring points, far over the 90 degrees allowed. The last point of a ring has no
  // successor and is compared with itself, which gives 0.
  const smeared = [...world.shapes, ...us.shapes].filter(({ geometry }) =>
    geometry.coordinates
      .flat()
      .some((ring) => ring.some(([lon = 0], at) => Math.abs(lon - (ring[at + 1]?.[0] ?? lon)) > 90)),
  )
  expect(smeared.map(({ properties }) => properties.name)).toEqual([])
})

// From 170 to -170 is read as 20 degrees across the date line, not 340 around the world. Either
// starting corner must give the same two pieces, the eastern edge of the map first.
test.each([170, -170])('a square on the date line that begins at %i is cut in two', (lon) => {
  const pieces = splitAntimeridianRing([
    [lon, 10],
    [-lon, 10],
    [-lon, 20],
    [lon, 20],
    [lon, 10],
  ])
  expect(pieces.map(boxAround)).toEqual([
    { west: 170, east: 180, south: 10, north: 20 },
    { west: -180, east: -170, south: 10, north: 20 },
  ])
})

test.each([
  ['Honolulu', -157.858, 21.307, 'Hawaii'],
  ['Anchorage', -149.9, 61.218, 'Alaska'],
  ['Attu', 173.2, 52.9, 'Alaska'],
  ['San Juan', -66.106, 18.4, 'Puerto Rico'],
  ['Seattle', -122.33, 47.6, 'Washington'],
])('%s is drawn on its state', (_, lon, lat, state) => {
  const [x, y] = us.place({ lon, lat })
  // A box for each polygon, since one around a whole state would also take in the water between
  // its islands.
  const polygons = us.shapes.find(({ properties }) => properties.name === state)?.geometry.coordinates ?? []
  const boxes = polygons.map((rings) => boxAround(rings.flat()))
  expect(
    boxes.some(({ west, east, south, north }) => x >= west && x <= east && y >= south && y <= north),
  ).toBe(true)
  // The frame of the mainland: Honolulu's true longitude of -157.858 and San Juan's true latitude
  // of 18.4 both lie outside it, so this fails if a place isn't moved to its inset.
  expect(x > -131 && x < -66 && y > 24 && y < 50).toBe(true)
})

// A box that took in French Guiana would have its middle in the Atlantic, not at 2° east, 47°
// north.
test('France is shown without its lands overseas', () => {
  const { zoom, center = [] } = getGeoRegionFocus(world, 'France') ?? {}
  expect([zoom, ...WORLD_PROJECTION.unproject(center).map(Math.round)]).toEqual([7.5, 2, 47])
})

/**
 * Only the zoom is compared below, so the position may be anything.
 */
const intoCluster = (view: OutlineView) => zoomedOnCluster(view, [0, 0], 'us')

// 9.27 × 1.45 is 13.44 and 8 × 2 is 16, both held at 12. From 14 or 13, which the wheel can reach,
// a click must leave the zoom alone and not pull it back to 12. 0.9 / 1.45 is 0.62, raised to
// 0.85.
test.each([
  [zoomedIn, 1, 1.45],
  [zoomedIn, 9.27, 12],
  [zoomedIn, 14, 14],
  [intoCluster, 8, 12],
  [intoCluster, 13, 13],
  [zoomedOut, 0.9, 0.85],
])('zooming stops at its limits and never turns round (%#)', (step, zoom, next) => {
  expect(step({ zoom }).zoom).toBe(next)
})

// The zoom of 5 wins over Europe's 3.8, while the centre is 14° east, 53° north after projection.
// Its second number is negative because projected positions grow towards the south.
test("a stored zoom without a centre opens on the scope's", () => {
  expect(restoreView({ zoom: 5 }, 'europe')).toEqual({
    zoom: 5,
    center: [expect.closeTo(13.2196, 3), expect.closeTo(-62.54)],
  })
})

const pointAt = (lon: number, lat: number, value = 1) => ({
  id: '',
  label: '',
  coord: { lon, lat },
  value,
  count: 1,
})

// The series draw a cluster's position as it is but put a single point through the outline's
// place, so the engine must return the first already moved and the second untouched. Moving a
// point twice would misplace it.
test('a cluster sums its points and lies in their inset; a single point keeps its true place', () => {
  const alone = pointAt(-149.9, 61.2)
  const points = [2, 3, 5].map((value) => pointAt(-157.8, 21.3, value))
  expect(new GeoClusterEngine([...points, alone], us, 45).getClusters(3, 12)).toMatchObject({
    clusters: [{ pointCount: 3, value: 10, position: [expect.closeTo(-107.8, 0), expect.closeTo(30.2, 0)] }],
    singles: [alone],
  })
})

test('at every zoom all points are counted, in no more marks than can be drawn', () => {
  const points = Array.from({ length: 20_000 }, (_, at) => pointAt(-120 + (at % 200) / 5, 30 + at / 1200))
  const engine = new GeoClusterEngine(points, us, 45)
  const markCounts = [1, 4, 14].map((zoom) => {
    const { clusters, singles } = engine.getClusters(mapZoomToClusterZoom(zoom, 'us'), 12)
    // The sum starts from the number of singles, so a point that is lost or counted twice at any
    // zoom shows up here.
    expect(clusters.reduce((sum, { pointCount }) => sum + pointCount, singles.length)).toBe(points.length)
    return clusters.length + singles.length
  })
  expect(markCounts[0]).toBeLessThan(markCounts[1] ?? 0)
  expect(Math.max(...markCounts)).toBeLessThanOrEqual(MAX_PINS)
})

// The strides 37 and 61 scatter the 600 points from 8° west to 29.9° east and from 38° to 64.9°
// north without repeating a place, so each pair can come apart.
test('on a map of Europe no disc lies on another, and close places come apart as it is zoomed', () => {
  const points = Array.from({ length: 600 }, (_, at) =>
    pointAt(-8 + ((at * 37) % 380) / 10, 38 + ((at * 61) % 270) / 10),
  )
  const engine = new GeoClusterEngine(points, world, 45)
  const degreePx = measureDegree('world', 'europe', 900, 520)
  const markCounts = [3.8, 6, 14].map((zoom) => {
    const { clusters, singles } = engine.getClusters(mapZoomToClusterZoom(zoom, 'world'), degreePx)
    // Positions come back in degrees. Projecting them and multiplying by the pixels of a degree
    // and by the zoom gives distances as on the screen, which can be compared with disc sizes in
    // pixels.
    const discs = clusters.map(({ position, pointCount }) => {
      const [x, y] = WORLD_PROJECTION.project(position)
      return { x: x * degreePx * zoom, y: y * degreePx * zoom, size: sizeOfCluster(pointCount) }
    })
    // Two discs overlap when their centres are closer than half the sum of their diameters;
    // touching is allowed.
    const covered = discs.filter((a) =>
      discs.some((b) => a !== b && Math.hypot(a.x - b.x, a.y - b.y) < (a.size + b.size) / 2),
    )
    expect(covered).toEqual([])
    return clusters.length + singles.length
  })
  expect(markCounts).toEqual(markCounts.toSorted((a, b) => a - b))
  expect(markCounts[2]).toBeGreaterThan(400)
})
