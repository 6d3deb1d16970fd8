/*
 * Draws red-leaved boughs as vector shapes and sets them in front of a shader-painted sky,
 * mountain ranges and fir lines. The drawings are built once, when the module loads, in three sets
 * whose leaf size grows from far to sharp, and the two smaller sets are blurred. The shader's
 * paint then works from back to front: sky and clouds, ranges, firs, hazed far and middle boughs,
 * and last the sharp ones, lit from behind around SUN and given veins and uneven colour.
 */
import {
  blur,
  createRandom,
  curve,
  fill,
  type Point,
  pick,
  place,
  polar,
  repeat,
  ribbon,
  stroke,
  through,
} from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { mapleLeaf, type Tones } from '../parts/plants'
import type { Picture } from '../render'

const random = createRandom(7)
const reds: readonly [Tones, ...Tones[]] = [
  ['#8c0c18', '#e42a2c'],
  ['#a81018', '#f24a34'],
  ['#700a18', '#c81a28'],
]

const bough = (from: Point, heading: number, length: number, size: number) => {
  // The spine swings by bend on its way out, so the tip lies exactly length from the start, in the
  // direction heading + bend.
  const bend = random(-0.35, 0.35)
  const along = (t: number) => polar(heading + bend * t, length * t, from)
  // Dividing by size spaces leaves in proportion to their scale: length 520 at size 1 gives about
  // 8, length 660 at size 0.36 about 30.
  const leaves = repeat(length / size / 62, (t, index) => {
    // Leaves alternate sides by index. The last factor is still 0.98 at t 0.5 but reaches 0 at t
    // 1, so a leaf at the very tip points straight ahead.
    const outwards = heading + bend + (index % 2 ? 1 : -1) * random(0.5, 1.3) * (1 - t ** 6)
    const scale = size * random(0.7, 1.1)
    // The angles are in radians but turn is in degrees. Adding 90 gives an upward direction, -π/2,
    // a turn of 0.
    const pose = { scale, turn: (outwards * 180) / Math.PI + 90, tilt: random(0.8, 1) }
    const [root, reach] = [along(0.1 + 0.9 * t), random(30, 85) * (1 - 0.5 * t)]
    const twig = stroke(through([root, polar(outwards, reach, root)]), '#7c1c1c', 1.8 * size)
    return twig + place(polar(outwards, reach, root), pose, mapleLeaf(random, pick(random, reds)))
  })
  return (
    fill(
      ribbon(curve(20, along), (t) => size * (8 - 6 * t)),
      '#4a1c1c',
    ) + leaves
  )
}

/** Boughs that reach in from both sides, the longest at the bottom. */
const boughs = (count: number, top: number, length: number, size: number) =>
  repeat(count, (t) => {
    // reach and y are functions so that the left and right boughs of a pair get separate random
    // values.
    const reach = () => length * (0.4 + 0.6 * t) * random(0.85, 1.1)
    const y = () => top + (980 - top) * t + random(-40, 40)
    // Both starts lie 50 units outside the 1600-wide page, which hides the cut ends. As y grows
    // downwards, a small negative heading rises to the right, and a little more than π rises to
    // the left.
    return (
      bough([-50, y()], random(-0.45, -0.1), reach(), size) +
      bough([1650, y()], Math.PI + random(0.1, 0.45), reach(), size)
    )
  })

/** Red maple leaves before a white morning in the mountains. */
export const picture: Picture = {
  drawings: {
    far: blur(1.6, boughs(3, 740, 660, 0.36)),
    middle: blur(0.8, boughs(3, 520, 540, 0.55)),
    sharp: boughs(2, 690, 520, 1),
  },
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(.85, .5);

vec3 paint(vec2 p) {
  vec3 air = ramp(p.y / .7, #d2dae6, #e2e6ee, #f6f3f2, #fff8f2, #fff6ee) * 1.08;
  vec3 c = range(blend(air, #ffffff, .7 * clouds(p, .7, 36.)), p, .64, .24, 3.4, #d8dae4, #faf4f0);
  c = range(c, p, .78, .14, 48.1, #c0c6d4, #f4f0f0);
  c = blend(c, blend(#b0b8c6, #f0ecee, fade(.82, .96, p.y)), firLine(p, .9 + .02 * sin(p.x * 5.), .06, 3.));
  c = blend(c, blend(#8894a6, #dcdce2, fade(.88, 1.05, p.y)),
    firLine(p, .99 + .02 * sin(p.x * 4. + 4.), .1, 8.));
  c = over(over(c, hazed(at(far, p), #f8d8d4, .5)), hazed(at(middle, p), #ffc0b4, .2));
  vec4 leaves = backlit(sharp, p, SUN, #ffb090 * .4);
  vec2 veins = cells(p * 190.);
  leaves.rgb *= 1. + .2 * fade(.14, 0., veins.y - veins.x);
  leaves.g *= 1. + 1.2 * fade(0., .7, fractal(p * 9., 4));
  return over(c, leaves);
}`,
}
