/*
 * Draws a suspension bridge and harbour cranes as dark silhouettes for a shader-painted sunset
 * over water. The functions for deck and cable height are shared by the bridge's parts, which
 * keeps hangers, truss and supports attached. In the shader, scene hazes the harbour and then the
 * bridge, the latter more strongly near SUN, and sceneWithWater finishes the picture. The drawings
 * put the waterline at y 800, which is .8 in the shader.
 */
import { createRandom, curve, dot, fill, place, rectangle, repeat, stroke, through } from '../parts/drawing'
import { landscape, water } from '../parts/landscape'
import type { Picture } from '../render'

const random = createRandom(2)
const STEEL = '#2a2c44'
/**
 * cableAt also holds the midpoint 985 and half span 345 of these two pylons as plain numbers, so
 * moving a pylon means changing those too.
 */
const [LEFT, RIGHT, TOP] = [640, 1330, 455]

/**
 * The deck is highest on the page at x 985, with y 705, and drops gently to both sides, reaching
 * about 737 at x 0.
 */
const deckAt = (x: number) => 705 + ((x - 985) / 300) ** 2 * 3

const cableAt = (x: number) => {
  // Between the pylons the cable is a parabola, from TOP at each pylon down to 692 midway, 13
  // above the deck.
  if (x >= LEFT && x <= RIGHT) return 692 - (692 - TOP) * ((x - 985) / 345) ** 2
  // Outside the pylons, t is the distance from the nearer one, capped at 1 after 400 units.
  const t = Math.min(Math.max(LEFT - x, x - RIGHT) / 400, 1)
  // The factor falls steeply at first and is exactly 1 at t 1, so the cable meets the deck at x
  // 240, where the bridge drawing starts it.
  return TOP + (deckAt(x) - TOP) * (1.45 * t - 0.45 * t * t)
}

/**
 * Each leg widens from 6 to 11. The side term keeps the inner edges nearly upright while the outer
 * ones lean out by about 5, and the footing covers the leg ends at y 792.
 */
const pylon = (x: number) =>
  [-13, 13]
    .map((side) => fill(`M${x + side - 3} ${TOP - 8}h6l${2.5 + side * 0.2} ${800 - TOP}h-11z`, STEEL))
    .join('') +
  repeat(4, (t) => fill(rectangle(x - 13, TOP + t * 185, 26, 8), STEEL)) +
  stroke(`M${x - 14} 725l28 28m0 -28l-28 28l28 28m0 -28l-28 28`, STEEL, 2.4) +
  fill(rectangle(x - 30, 786, 60, 14), STEEL)

const bridge =
  stroke(through(curve(340, (t) => [240 + t * 1360, cableAt(240 + t * 1360)])), STEEL, 2.6) +
  stroke(
    repeat(114, (t) => `M${240 + t * 1360} ${cableAt(240 + t * 1360)}V${deckAt(240 + t * 1360)}`),
    STEEL,
    0.7,
    0.85,
  ) +
  stroke(through(curve(40, (t) => [t * 1600, deckAt(t * 1600)])), STEEL, 4) +
  stroke(through(curve(40, (t) => [t * 1600, deckAt(t * 1600) + 11])), STEEL, 2) +
  stroke(
    through(Array.from({ length: 201 }, (_, index) => [index * 8, deckAt(index * 8) + (index % 2) * 11])),
    STEEL,
    1.1,
  ) +
  repeat(4, (t) => fill(rectangle(20 + t * 225, deckAt(20 + t * 225), 8, 80), STEEL)) +
  pylon(LEFT) +
  pylon(RIGHT)

/**
 * The zigzag takes whole steps of depth, so it can stop short of the rails: length 250 and depth 8
 * give 32 points, the last at 248.
 */
const lattice = (length: number, depth: number) =>
  stroke(`M0 0H${length}M0 ${depth}H${length}`, STEEL, 1.5) +
  stroke(
    through(
      Array.from({ length: Math.floor(length / depth) + 1 }, (_, index) => [
        index * depth,
        (index % 2) * depth,
      ]),
    ),
    STEEL,
    0.9,
  )

/**
 * The mast is a lattice turned upright, and the shift of -4 centres its width of 8 on x. Heights
 * are negative because the origin is at the waterline, and scale applies to height and jib alike.
 */
const crane = (x: number, height: number, jib: number, scale: number) =>
  place(
    [x, 800],
    { scale },
    place([-4, 0], { turn: -90 }, lattice(height, 8)) +
      place([-50, -height], {}, lattice(jib + 50, 6)) +
      stroke(
        `M-48 ${-height}L0 ${-height - 30}L${jib * 0.7} ${-height}M0 ${-height}v-30M${jib * 0.6} ${-height}v70`,
        STEEL,
        1,
      ) +
      fill(rectangle(-50, 4 - height, 18, 13) + rectangle(4, 6 - height, 10, 10), STEEL) +
      dot([jib * 0.6, 72 - height], 2.6, STEEL),
  )

/**
 * The factor 1.1 - t lowers the skyline from left to right, from 1.1 at x -20 to 0.1 at x 600.
 */
const docks = repeat(70, (t) =>
  fill(rectangle(t * 620 - 20, 800 - random(8, 75) * (1.1 - t), random(12, 34), 80), STEEL),
)

/** A bridge and cranes in the light of late summer. */
export const picture: Picture = {
  drawings: {
    harbour:
      docks +
      crane(170, 250, 150, 1.1) +
      crane(345, 200, 130, 0.9) +
      crane(60, 190, 120, 0.8) +
      crane(490, 190, 140, 0.55),
    bridge,
  },
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(1.06, .625);

vec3 scene(vec2 p) {
  vec3 c = ramp(p.y / .8, #4f82a6, #7fa3b6, #c4bfb0, #f8c68e, #f89e62);
  c = blend(c, #ffdcb0, .5 * clouds(p, .8, 62.)) + sunlight(p - SUN, .024, #ffcc80) * .9;
  vec3 haze = blend(#cf9c88, #ffb872, bell(p.x - SUN.x, .45));
  c = range(range(c, p, .75, .06, 19.1, haze * .72, haze), p, .785, .035, 8.8, haze * .5, haze * .8);
  c = over(c, hazed(at(harbour, p), haze, .36 + .2 * fade(.7, .8, p.y)));
  return over(c, hazed(at(bridge, p), #f08c48, .05 + .7 * glow(p - SUN, .16)));
}
${water}
vec3 paint(vec2 p) { return sceneWithWater(p, .8, 1., #2c4c68); }`,
}
