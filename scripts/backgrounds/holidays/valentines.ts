/*
 * Scatters folded paper hearts in three sizes, and lets the shader lay them on a blush ground from
 * small to large. Each layer first darkens what is already there with its shadow, which reaches
 * further for larger hearts, so these seem to float higher.
 */
import { blur, createRandom, inGarland, mix, pick, place, repeat, shade, stroke } from '../parts/drawing'
import type { Picture } from '../render'

const random = createRandom(14)

/** Cut from folded paper: one wing faces the light, the other turns from it. */
const heart = (paper: string) => {
  // A negative width mirrors the wing. Both wings run from (0, -22) to (0, 56), so they meet along
  // the fold whatever their widths.
  const wing = (width: number) =>
    `M0 -22C${width * 0.2} -56 ${width} -54 ${width} -14C${width} 14 ${width * 0.3} 30 0 56z`
  // Each wing draws its own width, which leaves the heart slightly uneven, as if cut by hand. The
  // left gradient darkens towards the fold and the right one brightens away from it.
  return (
    shade(wing(-random(44, 52)), [mix(paper, '#7a1030', 0.3), paper], [0, 0], [-46, -14]) +
    shade(wing(random(44, 52)), [paper, mix(paper, '#fff4ee', 0.3)], [0, 0], [46, -14]) +
    stroke('M0 -21V54', mix(paper, '#7a1030', 0.35), 0.5)
  )
}

const hearts = (count: number, smallest: number, largest: number, thickness: number) =>
  repeat(count, (t) =>
    place(
      inGarland(random, thickness, t),
      { scale: random(smallest, largest), turn: random(-42, 42) },
      heart(pick(random, ['#d12c4c', '#e8607a', '#f59aa6', '#b81c40', '#fde6e2', '#f9bcc0'])),
    ),
  )

/** Paper hearts on blush. */
export const picture: Picture = {
  drawings: {
    small: hearts(60, 0.14, 0.4, 290),
    middle: hearts(24, 0.55, 1, 210),
    large: blur(0.4, hearts(9, 1.1, 1.7, 210)),
  },
  shader: /* glsl */ `
vec3 lay(vec3 c, sampler2D hearts, vec2 p, float lift) {
  return over(c * blend(vec3(1), #b8707e, shadow(hearts, p, vec2(.6, .8) * lift) * .85), at(hearts, p));
}

vec3 paint(vec2 p) {
  vec3 c = blend(#fde9e4, #f4bfc2, distance(p, vec2(.55, .05)) * .75);
  c = lay(lay(lay(c, small, p, .009), middle, p, .024), large, p, .045);
  vec2 slant = turn(-.85) * p;
  c *= blend(#faeeee, vec3(1.04), fade(-.7, .5, noise(vec2(slant.x * .25, slant.y * 4.5) + 2.6)));
  return c * (1. + .03 * fractal(p * 260., 2) + .012 * fractal(p * 9., 3));
}`,
}
