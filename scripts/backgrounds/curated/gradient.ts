import type { Picture } from '../render'

/** Five colours that flow into each other, in veils. */
export const picture: Picture = {
  shader: /* glsl */ `
vec3 colorAt(float t) { return ramp(clamp(t, -.1, 1.1), #14205e, #3a55d4, #9a68e0, #f7799b, #ffd09a); }

vec3 paint(vec2 p) {
  vec3 c = colorAt(.02 + .2 * p.x + .3 * p.y + .1 * noise(p * 1.1 + 3.));
  c = blend(c, #2fa9d6, .6 * bell(distance(p, vec2(-.05, .55)), .5));
  for (float i = 0.; i < 4.; i++) {
    float edge = .56 + i * .125 - (p.x - .8) * (.24 - i * .09) +
      (.11 - i * .012) * sin(p.x * 3.1 + i * .8 + .2);
    float depth = p.y - edge, softness = .002 + .16 * pow(.5 + .5 * sin(p.x * 2.3 + i * 1.9 + .6), 3.);
    vec3 veil = colorAt(.42 + p.x * .42 - depth * 1.5 - i * .075 + .14 * sin(i * 2.4 + p.x * 2.));
    c *= 1. - .18 * bell(depth, .08);
    c = blend(c, veil * (1. + .2 * bell(depth, .04)), fade(-softness, softness, depth));
  }
  return c * (1. + .025 * noise(p * 650.));
}`,
}
