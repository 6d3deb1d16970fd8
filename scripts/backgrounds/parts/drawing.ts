/**
 * Builds SVG markup as plain strings, together with the seeded random numbers and point geometry
 * behind it. Geometry comes first: `curve` and `polar` give points, and `ribbon`, `through` or
 * `rectangle` turn them into path data. Then `fill`, `stroke`, `shade` and the rest wrap that data
 * in elements, which callers join by `+`, later pieces covering earlier ones. `lastId` is shared
 * by the helpers that need an id.
 */
export type Point = readonly [x: number, y: number]

/** Numbers between two bounds, the same ones for the same seed. */
export type Random = (from?: number, to?: number) => number

/**
 * Each call advances the 32-bit `state` once and scrambles it, so results depend on the order and
 * number of calls. An extra call shifts all later values from this generator. `to` itself is not
 * reached, since the scrambled integer stays below 2 ** 32.
 */
export const createRandom = (seed: number): Random => {
  let state = seed
  return (from = 0, to = 1) => {
    state = (state + 0x9e3779b9) | 0
    const stirred = Math.imul(state ^ (state >>> 16), 0x21f0aaad)
    const bits = Math.imul(stirred ^ (stirred >>> 15), 0x735a2d97)
    return from + ((to - from) * ((bits ^ (bits >>> 15)) >>> 0)) / 2 ** 32
  }
}

/**
 * Takes one number from `random`. With three choices, 2.99 is floored to index 2, the last.
 */
export const pick = <T>(random: Random, choices: readonly [T, ...T[]]) =>
  choices[Math.floor(random(0, choices.length))] ?? choices[0]

/** `t` runs from 0 to 1. */
export const repeat = (count: number, draw: (t: number, index: number) => string) =>
  Array.from({ length: Math.round(count) }, (_, index) =>
    draw(index / Math.max(Math.round(count) - 1, 1), index),
  ).join('')

/**
 * Returns `steps + 1` points, both ends included: 4 steps sample 0, 0.25, 0.5, 0.75 and 1.
 */
export const curve = (steps: number, pointAt: (t: number) => Point) =>
  Array.from({ length: steps + 1 }, (_, index) => pointAt(index / steps))

export const polar = (angle: number, radius: number, [x, y]: Point = [0, 0]): Point => [
  x + Math.cos(angle) * radius,
  y + Math.sin(angle) * radius,
]

export const mix = (from: string, to: string, t: number) =>
  `color-mix(in oklab, ${from}, ${to} ${(Math.min(Math.max(t, 0), 1) * 100).toFixed(1)}%)`

export const through = (points: readonly Point[]) =>
  `M${points.map(([x, y]) => `${x.toFixed(2)} ${y.toFixed(2)}`).join(' ')}`

export const fill = (path: string, color: string, opacity = 1) =>
  `<path d="${path}" fill="${color}" fill-opacity="${opacity}"/>`

export const stroke = (path: string, color: string, width: number, opacity = 1) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-opacity="${opacity}"/>`

export const rectangle = (x: number, y: number, width: number, height: number) =>
  `M${x} ${y}h${width}v${height}h${-width}z`

export const dot = ([x, y]: Point, radius: number, color: string, opacity = 1) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${color}" fill-opacity="${opacity}"/>`

/** The outline of a stem, blade or branch along `spine`. */
export const ribbon = (spine: readonly Point[], widthAt: (t: number) => number) => {
  const edge = (side: number) =>
    spine.map((point, index) => {
      // An end of the spine has one neighbour and stands in for the other, so its heading comes
      // from a single segment.
      const [before, after] = [spine[index - 1] ?? point, spine[index + 1] ?? point]
      const heading = Math.atan2(after[1] - before[1], after[0] - before[0])
      return polar(heading + (side * Math.PI) / 2, widthAt(index / (spine.length - 1)) / 2, point)
    })
  // Goes up one edge and back down the other, reversed, so that the closed outline does not cross
  // itself.
  return `${through([...edge(1), ...edge(-1).reverse()])}z`
}

let lastId = 0

/** Fills `path` with colours that run from one point to another. */
export const shade = (
  path: string,
  colors: readonly string[],
  [x1, y1]: Point,
  [x2, y2]: Point,
  opacity = 1,
) => {
  // The counter spans the whole module because pieces from many calls end up in one SVG, where a
  // repeated id would make `url(#…)` find the wrong gradient.
  const id = `shade${++lastId}`
  const stops = colors.map(
    (color, index) => `<stop offset="${index / (colors.length - 1)}" stop-color="${color}"/>`,
  )
  return `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stops.join('')}</linearGradient>${fill(path, `url(#${id})`, opacity)}`
}

export const clip = (path: string, content: string) => {
  const id = `clip${++lastId}`
  return `<clipPath id="${id}"><path d="${path}"/></clipPath><g clip-path="url(#${id})">${content}</g>`
}

export const blur = (radius: number, content: string) => {
  const id = `blur${++lastId}`
  // The filter area is fixed in user units, from -200 to 1800 across and -200 to 1200 down. That
  // leaves 200 around a 1600 by 1000 drawing for the blur to spread.
  return `<filter id="${id}" filterUnits="userSpaceOnUse" x="-200" y="-200" width="2000" height="1400"><feGaussianBlur stdDeviation="${radius}"/></filter><g filter="url(#${id})">${content}</g>`
}

/** Moves a motif to a point. `turn` is in degrees; a `tilt` below 1 shortens it, as if it leaned away. */
export const place = ([x, y]: Point, { scale = 1, turn = 0, tilt = 1 }, content: string) =>
  `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale} ${scale * tilt})">${content}</g>`

/** A place along the lower edge, in a heap that climbs both sides and leaves the middle free. */
export const inGarland = (random: Random, thickness: number, along: number): Point => {
  const x = along * 1600 + random(-50, 50)
  const climb = (Math.abs(x - 800) / 800) ** 2.5
  return [x, 1010 - random() ** 1.5 * thickness * (1 + 2.2 * climb)]
}
