/*
 * Draws three beds of tulips, from small and blurred to large and sharp, and a shader that sets
 * them one after the other against a soft sky. A bed first settles where its plants stand, then
 * builds stems with blooms and blades from that same list. The shapes are strings, and whatever is
 * joined later lies on top. Chance comes from one generator, so the order of the calls is part of
 * the result.
 */
import {
  blur,
  clip,
  createRandom,
  curve,
  fill,
  mix,
  pick,
  place,
  repeat,
  ribbon,
  shade,
  stroke,
  through,
} from '../parts/drawing'
import { stalk, type Tones } from '../parts/plants'
import type { Picture } from '../render'

const random = createRandom(9)
/**
 * Pairs of a deep and a pale tone. The type demands at least one pair, so pick cannot be handed an
 * empty list.
 */
const colors: readonly [Tones, ...Tones[]] = [
  ['#d63c6c', '#ffb0c0'],
  ['#ec6c8c', '#ffd8dc'],
  ['#ee7458', '#ffd0ac'],
  ['#e6b4b0', '#fff8f0'],
  ['#c02c64', '#f78cb0'],
]

/** From the stem at the origin up to a tip at `tip`, between a left and a right belly. */
const petal = (left: number, right: number, tip: number, [deep, pale]: Tones) => {
  const top = -random(94, 106)
  // A single curve from stem to tip that swings out by the belly. With a belly of -26, a tip of -7
  // and a top of -100 its control points are (-32.5, 0) and (-33.3, -80).
  const bow = (belly: number) =>
    `M0 0C${belly * 1.25} 0 ${belly * 1.2 + tip * 0.3} ${top * 0.8} ${tip} ${top}`
  const outline = `${bow(left)}C${right * 1.2 + tip * 0.3} ${top * 0.9} ${right * 1.25} 0 0 0z`
  // Veins are bows whose belly slides from left to right. The right edge of the outline bends a
  // little differently from a bow, so the veins are clipped to the outline.
  const streaks = repeat(26, (t) =>
    stroke(bow(left + (right - left) * t), random() < 0.5 ? deep : pale, random(0.3, 1.1), 0.22),
  )
  // The first gradient runs from the stem to the tip. The second runs across, and its transparent
  // middle leaves the first visible between a dark left edge and a pale right one.
  return (
    shade(
      outline,
      ['#f4eab8', mix(deep, pale, 0.25), deep, mix(deep, pale, 0.35), mix(deep, pale, 0.75)],
      [0, 4],
      [0, top],
    ) +
    shade(
      outline,
      [mix(deep, '#500828', 0.3), 'transparent', 'transparent', pale],
      [left, -40],
      [right, -55],
      0.6,
    ) +
    clip(outline, streaks) +
    stroke(outline, pale, 0.6, 0.6)
  )
}

const bloom = ([deep, pale]: Tones) => {
  const open = random(14, 27)
  const inner: Tones = [mix(deep, '#600830', 0.18), mix(deep, pale, 0.6)]
  // Back to front: two darker inner petals, two that spread by the same angle of opening, and one
  // that closes the front.
  return (
    petal(-26, 22, -7, inner) +
    petal(-20, 28, 10, inner) +
    petal(-39, 8, -open, [deep, pale]) +
    petal(-8, 39, open, [deep, pale]) +
    petal(-29, 27, random(-8, 8), [deep, pale])
  )
}

const blade = (x: number, height: number, size: number) => {
  const spine = stalk([x, 1050], height, random(-130, 130) * size)
  // Widest at about t = 0.41, and still about half as wide at the foot. At the tip the sine is
  // zero but for rounding; were it slightly negative, the fractional power would give NaN, which
  // || 0 turns into 0.
  const width = (t: number) => 46 * size * Math.sin(Math.PI * (0.15 + 0.85 * t)) ** 0.9 || 0
  return (
    shade(
      ribbon(spine, width),
      ['#2c5a44', mix('#6c9c6c', '#b4d090', random())],
      [x - 30, 1050],
      [x + 30, 1050 - height],
    ) +
    fill(
      ribbon(spine, (t) => width(t) * 0.3),
      '#1f4a38',
      0.16,
    ) +
    stroke(through(spine), '#d0e4b0', 0.7, 0.4)
  )
}

const tulips = (count: number, size: number, height: number) => {
  const plants = Array.from({ length: count }, (_, index) => {
    const x = ((index + random(0.1, 0.9)) / count) * 1600
    // Plants grow taller towards the sides, up to 1.95 times at x = 0 or 1600, which leaves a dip
    // in the middle.
    return {
      x,
      tall: height * random(0.68, 1.1) * (1 + 0.95 * (Math.abs(x - 800) / 800) ** 2),
      lean: random(-55, 55),
    }
  })
  // The stem leaves the ground upright and bends with t squared. The bloom turns a little less
  // than the stem's end: a lean of 55 on a height of 200 gives about 25 degrees, where the stem
  // has 29. It sits 3 units below the stem's end, so no gap shows.
  const flowers = plants.map(
    ({ x, tall, lean }) =>
      shade(
        ribbon(
          curve(14, (t) => [x + lean * t * t, 1040 - tall * t]),
          () => 7.5 * size,
        ),
        ['#3f7048', '#b0cc7c'],
        [0, 1040],
        [0, 1040 - tall],
      ) +
      place(
        [x + lean, 1043 - tall],
        { scale: size * random(0.9, 1.1), turn: (lean / tall) * 90 },
        bloom(pick(random, colors)),
      ),
  )
  // All blades come before the flowers, so that no leaf covers a bloom of the same bed.
  return (
    plants
      .map(({ x, tall }) => blade(x, tall * random(0.7, 1), size) + blade(x, tall * 0.65, size))
      .join('') + flowers.join('')
  )
}

/** Tulips along the lower edge. */
export const picture: Picture = {
  drawings: {
    far: blur(12, tulips(60, 0.6, 230)),
    middle: blur(4, tulips(28, 0.78, 200)),
    sharp: tulips(15, 1.12, 185),
  },
  shader: /* glsl */ `
const vec2 SUN = vec2(1., .56);

vec3 paint(vec2 p) {
  vec3 air = ramp(p.y + .1 * noise(p * 1.6), #cfc4e2, #ecd0de, #fde2d8, #f8dcc0, #8cac84);
  air += #fff2dc * (.4 * glow(p - SUN, .2) + .06 * bokeh(p, .16, .5, .2) * bell(p.y - .55, .25));
  vec3 c = over(over(air, hazed(at(far, p), air, .45)), hazed(at(middle, p), air, .2));
  vec4 flowers = at(sharp, p);
  flowers.rgb *= 1. + .7 * max(flowers.a - blurred(sharp, p + vec2(.006, -.006), .008).a, 0.);
  return over(c, flowers) * mix(1., .7, fade(.85, 1.05, p.y)) + #ffd8a8 * .14 * glow(p - SUN, .25);
}`,
}
