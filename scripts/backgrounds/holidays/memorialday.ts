/*
 * Builds a picture of small flags on a lawn before a low sun: vector drawings, and a shader that
 * paints sky and ground and lays the drawings over them. The rows are strung together from far to
 * near, as later shapes cover earlier ones. The shader reads the drawings by their keys far,
 * middle and sharp, so both must change together. Drawings count 1000 units where the shader
 * counts 1. One random generator serves the whole module, so an added or moved draw changes what
 * is drawn after it.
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
  repeat,
  stroke,
  through,
} from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { grass } from '../parts/plants'
import type { Picture } from '../render'

const random = createRandom(30)
/**
 * Must agree with the shader, which fades the ground in between .635 and .65.
 */
const HORIZON = 640

/** On a staff that stands at the origin, 200 high; the cloth sags in a light wind. */
const flag = (hasStars: boolean) => {
  const [phase, sag, reach] = [random(0, 7), random(18, 44), random(92, 112)]
  const wave = (u: number, v: number) => u * 9 - v * 2.6 + phase
  // u runs from 0 at the staff to 1 at the free edge, v from the top down. Sag and ripples vanish
  // at u = 0, which pins the cloth to the staff from -194 to -126. A negative u would give NaN in
  // the root and the power, hence the clamp in the folds below.
  const cloth = (u: number, v: number): Point => [
    u * (reach - v * sag * 0.35) + 3.5 * u * Math.cos(wave(u, v)),
    -194 + v * 68 + sag * u ** 1.4 + 6 * Math.sqrt(u) * Math.sin(wave(u, v)),
  ]
  const panel = (width: number, top: number, bottom: number) =>
    `${through([...curve(24, (t) => cloth(t * width, top)), ...curve(8, (t) => cloth(width, top + (bottom - top) * t)), ...curve(24, (t) => cloth((1 - t) * width, bottom))])}z`
  // Rows of six and five alternate, the short ones shifted by half a column: 5 * 6 + 4 * 5 = 50.
  const stars = repeat(9, (v, row) =>
    repeat(6 - (row % 2), (_, column) =>
      dot(cloth(0.035 + (column + (row % 2) / 2) * 0.066, 0.054 + v * 0.43), 1.05, '#efe2d8'),
    ),
  )
  const folds = repeat(48, (_, index) => {
    const edge = (u: number, from: number) =>
      curve(4, (t) =>
        cloth(Math.min(Math.max(u + 0.2 * (Math.abs(from - t) - 0.5), 0), 1), Math.abs(from - t)),
      )
    // The cosine is the slope of the ripple's sine, so one flank of a wave is lit and the other
    // darkened. At -0.5 a band gets the dark tone with an opacity of 0.21.
    const facing = Math.cos(wave(index / 40 - 0.1, 0.5))
    return fill(
      through([...edge(index / 40 - 0.1, 0), ...edge(index / 40 - 0.075, 1)]),
      facing > 0 ? '#ffcf98' : '#1a1430',
      Math.abs(facing) * (facing > 0 ? 0.2 : 0.42),
    )
  })
  return (
    fill(panel(1, 0, 1), '#ead6c8') +
    repeat(7, (_, stripe) => fill(panel(1, (stripe * 2) / 13, (stripe * 2 + 1) / 13), '#b02c36')) +
    fill(panel(0.4, 0, 7 / 13), '#25305e') +
    (hasStars ? stars + folds : '') +
    stroke('M0 0V-198', '#a88a68', 2.2) +
    dot([0, -200], 2.4, '#c9984e')
  )
}

/** A row across the lawn; at a distance of 1 it is nearest. */
const row = (distance: number) => {
  const spacing = 330 / distance
  // Puts x = 1000, where the shader has its sun, midway between two staffs. At a distance of 1.2
  // the spacing is 275 and the row starts at 1000 - 4.5 * 275 = -237.5, outside the frame.
  const start = 1000 - (Math.ceil(1150 / spacing) - 0.5) * spacing
  return repeat(1950 / spacing, (_, index) =>
    place(
      [start + index * spacing + random(-10, 10) / distance, HORIZON + 470 / distance],
      { scale: 1.4 / distance, turn: random(-3, 3) },
      flag(distance < 5),
    ),
  )
}

/**
 * Drawn after a row, a strip hides the feet of its staffs: row(3.3) stands at 640 + 470 / 3.3,
 * about 782, and the strip that follows spans 775 to 830.
 */
const lawn = (top: number, bottom: number, height: number, blades: number) =>
  grass(random, {
    blades,
    between: [top, bottom],
    height,
    tones: ['#16261f', mix('#4f6438', '#8c8448', 0.4)],
  })

/** Rows of small flags at dawn. */
export const picture: Picture = {
  drawings: {
    far: blur(1.1, [20, 15, 11.5, 9, 7, 5.5, 4.3].map(row).join('')),
    middle: blur(0.8, row(3.3) + lawn(775, 830, 14, 1500) + row(2.5) + lawn(825, 900, 22, 1800) + row(1.8)),
    sharp: lawn(895, 990, 36, 2200) + row(1.2) + lawn(990, 1040, 55, 1200),
  },
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(1., .585);

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .64, #263c68, #3f5a88, #7088aa, #bcb4b8, #f8d4a4);
  c = blend(c, #f0bfa8, .4 * clouds(p, .64, 27.) * fade(0., .4, p.y)) + sunlight(p - SUN, .017, #ffc880) * .8;
  vec3 mist = blend(#8490a8, #f0cca4, bell(p.x - SUN.x, .5));
  c = range(c, p, .615, .05, 4.2, mist * .7, mist);
  float trees = .632 - .075 * fade(.15, .9, abs(p.x - SUN.x)) * (1. + .6 * noise(vec2(p.x * 9., .5))) +
    .012 * fractal(p * 55., 4);
  c = blend(c, mist * mix(.42, .8, fade(.54, .65, p.y)), fade(-.002, .002, p.y - trees));
  c = blend(c, blend(mist * .85, #1f3026, pow(fade(.6, .95, p.y), .6)) *
    (1. + .12 * fractal(p * vec2(8, 70), 3)), fade(.635, .65, p.y));
  c = over(c, hazed(at(far, p), mist, .25 + .5 * fade(.72, .63, p.y)));
  c = over(c, hazed(at(middle, p), mist, .18 * fade(.9, .68, p.y)));
  return over(c, backlit(sharp, p, SUN, #ffc080 * .25)) + #ffab60 * .2 * glow(p - SUN, .17);
}`,
}
