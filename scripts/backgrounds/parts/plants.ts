/*
 * Draws grass, a pointed leaf and a maple leaf as SVG markup, coloured between the two ends of a
 * `Tones` pair. Each shape starts as points from `curve`, `stalk` or a table, becomes a ribbon or
 * outline, and is then filled with gradients. The leaves are drawn around the origin, ready to be
 * moved and scaled by a transform. Variation comes from the `random` handed in, so added or
 * reordered calls change what follows.
 */
import {
  clip,
  curve,
  fill,
  mix,
  type Point,
  polar,
  type Random,
  repeat,
  ribbon,
  shade,
  stroke,
  through,
} from './drawing'

export type Tones = readonly [dark: string, light: string]

/** Rises from its foot and bends to one side by `lean`. */
export const stalk = ([x, y]: Point, height: number, lean: number) =>
  curve(14, (t) => [x + lean * t * t, y - height * t])

interface Meadow {
  blades: number
  /** The furthest and the nearest foot. */
  between: readonly [top: number, bottom: number]
  height: number
  tones: Tones
}

export const grass = (
  random: Random,
  { blades, between: [top, bottom], height, tones: [dark, light] }: Meadow,
) =>
  repeat(blades, (nearness) => {
    // `nearness` grows with the index, so the feet move from `top` to `bottom` and nearer blades
    // are painted over further ones.
    const [x, y] = [random(-20, 1620), top + (bottom - top) * nearness]
    // The two sines depend on the place alone, so neighbouring blades rise and fall together, by
    // up to a quarter.
    const tall = height * random(0.35, 1) * (1 + 0.25 * Math.sin(x / 70) * Math.sin(x / 190))
    const width = height * random(0.015, 0.04)
    const blade = ribbon(stalk([x, y], tall, tall * random(-0.45, 0.55)), (t) => width * (1 - t ** 2.5))
    return shade(blade, [dark, mix(dark, light, random(0.3, 1))], [x, y], [x, y - tall])
  })

/** Pointed, 100 long, from the origin upwards. */
export const leaf = (random: Random, [dark, light]: Tones, width = 24) => {
  const bend = random(-14, 14)
  const along = (t: number, side: number): Point => [
    bend * t * t + side * width * Math.sin(Math.PI * t ** 0.8) * (1 - 0.25 * t),
    -100 * t,
  ]
  // Goes up the outer edge and returns just across the midrib, at 2% of the width on the other
  // side, so the halves overlap and no gap shows between them.
  const half = (side: number) =>
    `${through([...curve(24, (t) => along(t, side)), ...curve(12, (t) => along(1 - t, -side * 0.02))])}z`
  // Each vein begins with its own `M`, so the joined text is one path with 14 separate lines. Odd
  // and even indexes take opposite sides.
  const veins = repeat(14, (t, index) =>
    through(curve(4, (u) => along(0.06 + t * 0.68 + 0.16 * u ** 1.4, (index % 2 ? 0.9 : -0.9) * u))),
  )
  return (
    shade(half(-1), [mix(dark, light, 0.25), light], [0, -30], [-width, -70]) +
    shade(half(1), [mix(dark, light, 0.65), dark], [0, -60], [width, -40]) +
    stroke(veins, light, 0.45, 0.55) +
    stroke(through(curve(12, (t) => along(t * 0.95, 0))), mix(light, '#fff6d0', 0.2), 0.9, 0.8)
  )
}

/** The right half of a maple leaf from its tip to its stalk, as points and the bays between them. */
const mapleTeeth: readonly { bay: Point; tooth: Point }[] = [
  { bay: [4, -84], tooth: [13, -76] },
  { bay: [12, -62], tooth: [28, -69] },
  { bay: [2, -20], tooth: [42, -55] },
  { bay: [43, -42], tooth: [76, -54] },
  { bay: [60, -32], tooth: [70, -26] },
  { bay: [54, -17], tooth: [68, -8] },
  { bay: [22, -2], tooth: [55, 17] },
  { bay: [36, 14], tooth: [33, 24] },
  { bay: [14, 22], tooth: [0, 12] },
]

/** About 150 across, around the origin; no two are alike. */
export const mapleLeaf = (random: Random, [dark, light]: Tones) => {
  const half = (side: number) => {
    const spread = side * random(0.9, 1.08)
    // Points on the axis keep their place, so both halves still meet at the stalk after the others
    // have been shifted.
    const vary = ([x, y]: Point) => (x === 0 ? [x, y] : [x * spread + random(-2, 2), y + random(-2.5, 2.5)])
    return `M0 -102${mapleTeeth.map(({ bay, tooth }) => `Q${vary(bay)} ${vary(tooth)}`).join('')}z`
  }
  // One path holds both halves, so a single gradient and a single clip serve the whole leaf.
  const outline = half(1) + half(-1)
  const tips: Point[] = [
    [0, -100],
    [74, -53],
    [-74, -53],
    [54, 16],
    [-54, 16],
  ]
  const veins = tips.map(([x, y]) => {
    const heading = Math.atan2(y - 12, x)
    const along = (t: number): Point => [x * t, 12 + (y - 12) * t]
    // A triangle from the base along the vein, shaded on one side like a crease. It reaches past
    // the tip of the vein, and the clip below cuts off what leaves the leaf.
    const fold = through([along(0), along(1.1), polar(heading + 0.42, 110, along(0))])
    const twigs = repeat(8, (t, index) =>
      through([
        along(0.25 + t * 0.5),
        polar(heading + (index % 2 ? 0.7 : -0.7), 30 - 12 * t, along(0.25 + t * 0.5)),
      ]),
    )
    return (
      shade(fold, [dark, 'transparent'], along(0.5), polar(heading + Math.PI / 2, 17, along(0.5)), 0.5) +
      fill(
        ribbon(curve(4, along), (t) => 1.5 - 1.2 * t),
        mix(light, '#ffd9a0', 0.35),
        0.7,
      ) +
      stroke(twigs, mix(light, '#ffd9a0', 0.3), 0.35, 0.5)
    )
  })
  // `stalk` subtracts the height, so the negative one runs down from the leaf. It comes first and
  // the blade covers its upper end.
  return (
    fill(
      ribbon(stalk([0, 10], -random(45, 65), random(-22, 22)), (t) => 1.8 + t * t),
      dark,
    ) +
    shade(outline, [light, mix(dark, light, 0.6), dark], [random(-60, 60), -80], [random(-40, 40), 50]) +
    clip(outline, veins.join(''))
  )
}
