/**
 * @typedef {[longitude: number, latitude: number]} Point
 * @typedef {Point[]} Ring
 */

const SCALE = 1000

/** @param {number[]} point @returns {Point} */
export const roundPoint = ([longitude = 0, latitude = 0]) => [
  Math.round(longitude * SCALE) / SCALE,
  Math.round(latitude * SCALE) / SCALE,
]

/** @param {Ring} ring */
const measure = (ring) => {
  let [area, x, y] = [0, 0, 0]
  ring.forEach(([x1, y1], index) => {
    const [x2, y2] = ring[(index + 1) % ring.length] ?? [x1, y1]
    const cross = x1 * y2 - x2 * y1
    area += cross / 2
    x += ((x1 + x2) * cross) / 6
    y += ((y1 + y2) * cross) / 6
  })
  return { area: Math.abs(area), longitude: x / area, latitude: y / area }
}

/**
 * Where a latitude crosses the outline, from west to east.
 * @param {Ring} ring
 * @param {number} latitude
 */
const findCrossings = (ring, latitude) =>
  ring
    .flatMap(([x1, y1], index) => {
      const [x2, y2] = ring[(index + 1) % ring.length] ?? [x1, y1]
      return y1 > latitude === y2 > latitude ? [] : [x1 + ((latitude - y1) / (y2 - y1)) * (x2 - x1)]
    })
    .sort((a, b) => a - b)

/**
 * The middle of the largest part, or of its widest stretch at that latitude when the shape bends around
 * its middle.
 * @param {Ring[]} rings
 * @returns {Point}
 */
export const representativePoint = (rings) => {
  const [largest] = rings.map((ring) => ({ ring, ...measure(ring) })).sort((a, b) => b.area - a.area)
  if (!largest) throw new Error('An outline without rings has no middle.')
  const { ring, longitude, latitude } = largest
  const crossings = findCrossings(ring, latitude)
  const stretches = crossings.flatMap((from, index) => {
    const to = crossings[index + 1]
    return index % 2 || to === undefined ? [] : [{ from, to }]
  })
  if (stretches.some(({ from, to }) => from <= longitude && longitude <= to))
    return roundPoint([longitude, latitude])
  const [widest] = stretches.sort((a, b) => b.to - b.from - (a.to - a.from))
  return roundPoint([widest ? (widest.from + widest.to) / 2 : longitude, latitude])
}
