/*
 * Draws clover at three depths over hills that exist only in the shader. Leaflets make a head, a
 * head and its stalk make a plant, and a garland spreads the plants over the width. The shader
 * lays the far layer first, darkens it where the sharp clover casts a shadow, and puts the blurred
 * near layer over everything else. Drawing order and random order both follow the order of the
 * calls.
 */
import {
  blur,
  createRandom,
  fill,
  inGarland,
  mix,
  place,
  repeat,
  ribbon,
  shade,
  stroke,
} from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { grass, stalk, type Tones } from '../parts/plants'
import type { Picture } from '../render'

const random = createRandom(17)

const leaflet = ([dark, light]: Tones) => {
  const tone = mix(dark, light, random(0.35, 1))
  // One half of a heart shape; a side of -1 mirrors it. Both halves close along the line from (0,
  // 0) to (0, -44), so they meet without a gap while each has its own gradient.
  const half = (side: number) =>
    `M0 0C${side * 10} -10 ${side * 28} -22 ${side * 25} -39C${side * 22} -52 ${side * 6} -53 0 -44z`
  // The left half ends lighter than the right, which makes the leaflet look folded. The veins are
  // a single path: a midrib that stops at -43, just short of the notch, and six open Vs along it.
  return (
    shade(half(1), [dark, tone], [0, 0], [14, -46]) +
    shade(half(-1), [mix(dark, tone, 0.3), mix(tone, light, 0.6)], [0, 0], [-14, -40]) +
    stroke('M-16 -22Q-6 -24 0 -31Q6 -24 16 -22', '#e4f7c8', 3, 0.16) +
    stroke(
      `M0 0V-43${repeat(6, (t) => `M${-10 - t * 10} ${-16 - t * 28}L0 ${-6 - t * 28}L${10 + t * 10} ${-16 - t * 28}`)}`,
      light,
      0.4,
      0.5,
    )
  )
}

const clover = (count: number, size: number, thickness: number, tones: Tones) =>
  repeat(count, (t) => {
    // The garland gives the place of the head, and the stalk is worked out backwards from there. A
    // head at (500, 900) with a lean of 30 has its root at (470, 1030) and rises by 130.
    const [x, y] = inGarland(random, thickness, t)
    // Three leaflets look the same again after 120 degrees, so a turn from 0 to 120 covers every
    // position.
    const [lean, turn, scale] = [random(-40, 40), random(0, 120), size * random(0.65, 1.2)]
    // The leaflets are turned inside, and the tilt is applied to the whole head outside, so that
    // the three are foreshortened together as one flat thing.
    return (
      fill(
        ribbon(stalk([x - lean, 1030], 1030 - y, lean), () => 2.6 * scale),
        mix(...tones, 0.3),
      ) +
      place(
        [x, y],
        { scale, turn: lean * 0.7, tilt: random(0.55, 0.95) },
        repeat(3, (_, index) => place([0, 0], { turn: turn + index * 120 }, leaflet(tones))),
      )
    )
  })

/** Green hills in morning light, clover in front. */
export const picture: Picture = {
  drawings: {
    far: blur(
      2.2,
      grass(random, { blades: 700, between: [980, 1040], height: 140, tones: ['#123c22', '#6fae48'] }) +
        clover(170, 0.55, 85, ['#14482a', '#5ea648']),
    ),
    sharp: clover(44, 1.2, 105, ['#0f5a30', '#78bc58']),
    near: blur(9, clover(12, 1.7, 30, ['#082f1c', '#2f8238'])),
  },
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(1.15, .43);

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .58, #7fb2c4, #a2c9cf, #cbe0d2, #f0efcc, #fff2c2);
  c = blend(c, #fffbe8, .6 * clouds(p, .6, 15.));
  for (float i = 0.; i < 7.; i++) {
    float t = i / 6., crest = .54 + .052 * i + (.028 + .02 * t) * sin(p.x * (4.6 - 2. * t) + i * 2.5) +
      .02 * noise(vec2(p.x * 3., 3.3 + i * 7.4));
    float depth = p.y - crest;
    if (depth < -.04) continue;
    vec3 green = ramp(t, #b0ccc0, #8cb8a0, #68a674, #428a54, #246840);
    green *= 1. + .16 * fractal(vec2(p.x * 5., depth * 30.) + i, 4);
    green = blend(blend(green, #e6f09a, .65 * exp(-max(depth, 0.) * 34.) * bell(p.x - SUN.x, .8)),
      green * .6, fade(0., .1, depth) * .7);
    float copse = fade(.2, .5, noise(vec2(p.x * 6., i * 5.1))) * (.01 + .014 * t) *
      (1. + .6 * fractal(p * 110., 3)) - .004;
    c = blend(c, blend(#8fb4a4, #1f5c38, t), inside(-depth - copse));
    c = blend(c, green, inside(-depth));
  }
  c += #fff0b0 * .42 * glow((p - SUN) * vec2(.7, 1), .17);
  c = over(c, at(far, p)) * (1. - .45 * shadow(sharp, p, vec2(-.004, .02)) * at(far, p).a);
  return over(over(c, backlit(sharp, p, SUN, #f4ffb0 * .6)), at(near, p));
}`,
}
