/*
 * Builds a skyline as SVG markup when the module loads, which a shader then sets against a dusk
 * sky. Rows of towers are made of stacked blocks, and each block is filled with panes. The shader
 * lays the far, middle and near rows over each other in that order, with the strongest haze on the
 * far one and none on the near one. Everything draws from one random generator, so an added or
 * dropped draw changes whatever is built after it.
 */
import { createRandom, dot, fill, mix, pick, rectangle, repeat, shade, stroke } from '../parts/drawing'
import { landscape, water } from '../parts/landscape'
import type { Picture } from '../render'

const random = createRandom(12)
/**
 * Drawings count in thousandths of a shader unit, so this 800 is the .8 in the shader, and the two
 * have to change together.
 */
const SHORE = 800

/** Offices are lit by the floor, a stretch at a time. */
const windows = (left: number, top: number, width: number, bottom: number, pitch: number) => {
  const color = pick(random, ['#ffcf8a', '#ffdfae', '#ffbd70', '#cfe6ff'])
  // Rounding down keeps the last pane inside the wall: a width of 30 at a pitch of 3 gives 9
  // columns, which end just short of 28.
  const columns = Math.floor((width - 2) / pitch)
  return repeat((bottom - top - 6) / (pitch * 1.35), (_, floor) => {
    // The cube pulls floors towards dark: a draw of .5 becomes .125, so about one pane in six is
    // lit there. The .04 added below leaves a few lights possible on the emptiest floor.
    const busy = random() ** 3
    return repeat(columns, (_, column) => {
      const pane = rectangle(
        left + 2 + column * pitch,
        top + 4 + floor * pitch * 1.35,
        pitch * 0.66,
        pitch * 0.6,
      )
      return random() < busy + 0.04 ? fill(pane, color, random(0.3, 1)) : fill(pane, '#7f9bd0', 0.1)
    })
  })
}

const tower = (x: number, height: number, width: number, pitch: number) => {
  const top = SHORE - height
  const glass = mix('#14203f', '#35528a', random())
  // The gradients span the whole tower, not the single block, so that crown and body meet without
  // a jump in tone.
  const block = (left: number, y: number, across: number, bottom: number) =>
    shade(rectangle(left, y, across, bottom - y), [glass, '#0d1530'], [0, top], [0, SHORE]) +
    shade(rectangle(left, y, across * 0.22, bottom - y), ['#b58fa8', '#28305a'], [0, top], [0, SHORE], 0.5) +
    windows(left, y, across, bottom, pitch)
  const step = height > 130 ? random(10, 45) : 5
  const mast = x + width / 2
  // All three crowns are built before one is picked, so the windows of the rejected ones use up
  // random numbers too.
  const crown = pick(random, [
    block(x + width * 0.16, top, width * 0.68, top + step),
    fill(`M${x} ${top + step + 0.5}v${-step * 0.7}l${width} ${step * 0.55}v${step * 0.15}z`, glass),
    block(x + width * 0.3, top, width * 0.4, top + step) +
      block(x + width * 0.13, top + step / 2, width * 0.74, top + step),
  ])
  const spire =
    height > 210 && random() < 0.45
      ? stroke(`M${mast} ${top + step}V${top - 38}`, glass, 1.6) + dot([mast, top - 38], 1.4, '#ff7060')
      : ''
  return spire + crown + block(x, top + step, width, SHORE)
}

const skyline = (towers: number, tallest: number, width: number, pitch: number) =>
  repeat(towers, (t) => {
    const x = t * 1620 - 30 + random(-14, 14)
    // Two bells make two clusters: the factor is about 1.09 at x = 1230, .74 at 250 and .25
    // halfway between. With a tallest of 330, that caps towers at about 360, 244 and 82.
    const downtown =
      0.24 + 0.85 * Math.exp(-(((x - 1230) / 230) ** 2)) + 0.5 * Math.exp(-(((x - 250) / 190) ** 2))
    return tower(x, tallest * downtown * random(0.4, 1), width * random(0.65, 1.25), pitch)
  })

/** Three layers of towers at the blue hour, over water. */
export const picture: Picture = {
  drawings: {
    far: skyline(70, 330, 30, 3),
    middle: skyline(42, 400, 40, 3.8),
    near: skyline(34, 220, 50, 4.6) + fill(rectangle(0, SHORE - 6, 1600, 8), '#090e20'),
    lamps: repeat(130, (t) =>
      dot(
        [t * 1600 + random(-6, 6), SHORE - random(5, 11)],
        random(0.7, 1.9),
        pick(random, ['#ffb765', '#ffd9a0', '#ffb765', '#9fd6ff']),
      ),
    ),
  },
  shader: /* glsl */ `${landscape}
vec4 lit(vec4 towers) { return vec4(towers.rgb * (1. + 1.2 * fade(.2, .7, towers.r)), towers.a); }

vec3 scene(vec2 p) {
  vec3 c = ramp(p.y / .8 - .05 * (p.x - .6), #0f1e4a, #1c3772, #3c5c9c, #9584b0, #f7ae90);
  c = blend(c, blend(#35498a, #e9a2a0, fade(.3, .75, p.y)), .5 * clouds(p, .8, 2.)) +
    stars(p) * .4 * fade(.4, 0., p.y);
  vec3 haze = blend(#4a62a2, #b08aa6, fade(.5, .82, p.y));
  c = over(c, hazed(at(far, p), haze, .68));
  c = over(c, hazed(lit(at(middle, p)), haze, .12 + .3 * fade(.55, .8, p.y)));
  c = over(c, lit(at(near, p)));
  vec4 lamp = at(lamps, p);
  return c + lamp.rgb * lamp.a * 5. + #ff9a58 * .1 * bell(p.y - .8, .035);
}
${water}
vec3 paint(vec2 p) { return sceneWithWater(p, .8, .9, #0a1636); }`,
}
