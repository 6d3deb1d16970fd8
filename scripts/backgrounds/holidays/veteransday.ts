/*
 * Draws a poppy field in four depths: thousands of plain dots for the distance, then whole flowers
 * on stalks, in sizes that grow towards the viewer. Petals make a poppy, and poppies places the
 * flowers wherever a function passed to it says. The shader lays the layers from far to near over
 * sky, ridges and ground, with a band of mist between the dots and the flowers. The field is drawn
 * first, so its random numbers come before those of the flowers.
 */
import {
  blur,
  createRandom,
  curve,
  dot,
  fill,
  mix,
  type Point,
  place,
  polar,
  repeat,
  ribbon,
  shade,
  stroke,
  through,
} from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { grass, stalk } from '../parts/plants'
import type { Picture } from '../render'

const random = createRandom(11)

/** A crinkled fan that opens upwards from the origin. */
const petal = (light: number) => {
  const phase = random(0, 7)
  // The fan spans 2.3 radians, about 132 degrees. The sine is kept off its zeros, so the radius is
  // about 27 at both ends and 50 in the middle, before two ripples of different pace crinkle it by
  // up to 2.6.
  const rim = (t: number) =>
    polar(
      -Math.PI / 2 + (t - 0.5) * 2.3,
      50 * Math.sin(Math.PI * (0.04 + t * 0.92)) ** 0.3 +
        1.8 * Math.sin(t * 17 + phase) +
        0.8 * Math.sin(t * 43 + phase),
    )
  // The outline closes at 3 units below the origin, so that petals overlap at the centre. The
  // creases end on the same rim function, hence on the crinkled edge.
  return (
    shade(
      `${through(curve(50, rim))}L0 3z`,
      [
        '#3c060c',
        mix('#8c0c12', '#d81c14', light),
        mix('#b81414', '#f83a1c', light),
        mix('#d02418', '#ff6636', light),
      ],
      [0, 2],
      [0, -50],
      0.95,
    ) +
    repeat(26, () =>
      stroke(
        through([[0, 0], rim(random(0.08, 0.92))]),
        random() < 0.5 ? '#70060c' : '#ff8a50',
        random(0.3, 1.1),
        0.16,
      ),
    )
  )
}

const poppy = () => {
  const turned = (turn: number, tilt: number, light: number) => place([0, 0], { turn, tilt }, petal(light))
  // Built even for a closed poppy, which does not show it. Its random draws come before the choice
  // below, so building it only when needed would change the flowers that follow.
  const heart =
    repeat(44, () => dot(polar(random(0, 7), random(7, 13)), 0.9, '#1c0c14')) + dot([0, 0], 5.5, '#4c5030')
  const isOpen = random() < 0.55
  const back = turned(-52, 1, random(0.5, 1)) + turned(52, 1, random(0.5, 1)) + turned(random(-12, 12), 1, 1)
  // An open flower gets three flattened petals in front and its heart on top. A closed one gets
  // two upright petals that cover the middle.
  return isOpen
    ? back +
        turned(-125, 0.8, 0.5) +
        turned(130, 0.8, 0.3) +
        turned(180, 0.6, 0.55) +
        place([0, -2], { tilt: 0.75 }, heart)
    : back + turned(-30, 0.78, 0.45) + turned(34, 0.72, 0.2)
}

const poppies = (count: number, size: number, headAt: (t: number) => Point) =>
  repeat(count, (t) => {
    const [x, y] = headAt(t)
    // The lean grows with the size so that the stalk keeps its shape. Dividing by the size again
    // bends the head by at most 27 degrees, large or small.
    const [lean, scale] = [random(-45, 45) * size, size * random(0.7, 1.15)]
    // The root is worked out from the head: 330 units lower, times the size, and back by the lean.
    return (
      fill(
        ribbon(stalk([x - lean, y + 330 * size], 330 * size, lean), () => 2.6 * scale),
        '#414a26',
      ) + place([x, y], { scale, turn: (lean / size) * 0.6, tilt: random(0.75, 1) }, poppy())
    )
  })

const field = repeat(7000, (t) => {
  // The power packs the dots towards the horizon. At t = 0.5 nearness is about 0.165, so half of
  // them lie within 50 units below 632, and a dot there has a radius of about 3.5 before the
  // random factor. Nearer dots are larger and cover those behind.
  const nearness = t ** 2.6
  const color = random() < 0.62 ? mix('#b81814', '#ff5028', random()) : mix('#3c4424', '#8c8040', random())
  return place(
    [random(0, 1600), 632 + 300 * nearness],
    { tilt: 0.65 },
    dot([0, 0], (1 + 15 * nearness) * random(0.5, 1.1), color),
  )
})

/** A field of poppies in the last light. */
export const picture: Picture = {
  drawings: {
    far: blur(2, field),
    middle: blur(
      3,
      grass(random, { blades: 900, between: [880, 1040], height: 140, tones: ['#1c2616', '#77743a'] }) +
        poppies(90, 0.5, (t) => [random(0, 1600), 760 + t * 200]),
    ),
    sharp:
      grass(random, { blades: 260, between: [1010, 1060], height: 220, tones: ['#121c10', '#6c6c34'] }) +
      poppies(19, 1.15, (t) => [
        40 + t * 1520 + random(-30, 30),
        random(800, 960) - 760 * (t - 0.5) ** 2 * random(0.3, 1.2),
      ]),
    near: blur(
      12,
      poppies(5, 2, (t) => [t * 1600 + random(-90, 90), random(1010, 1060)]),
    ),
  },
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(.58, .565);

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .63, #55688a, #7f88a0, #b8a6a6, #eebf9f, #ffd08e);
  c = blend(c, #fad2b0, .5 * clouds(p, .63, 41.)) + sunlight(p - SUN, .019, #ffce88) * .8;
  vec3 mist = blend(#c09a94, #fcc48c, bell(p.x - SUN.x, .5));
  c = range(range(c, p, .6, .07, 17.2, mist * .7, mist), p, .625, .045, 6.6, mist * .45, mist * .8);
  c = blend(c, blend(#8c5c34, #161e12, fade(.62, .92, p.y)), fade(.628, .636, p.y));
  c = blend(over(c, at(far, p)), mist, .75 * exp(-abs(p.y - .632) * 17.) * fade(.61, .635, p.y));
  c = over(over(c, at(middle, p)), backlit(sharp, p, SUN, #ffb070 * .55));
  return over(c, at(near, p)) + #ff9c50 * .2 * glow(p - SUN, .17);
}`,
}
