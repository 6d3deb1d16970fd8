import { landscape, water } from '../parts/landscape'
import type { Picture } from '../render'

/** Green curtains and stars over a lake. */
export const picture: Picture = {
  shader: /* glsl */ `${landscape}
const float SHORE = .78;

// A hem of light that winds across the sky, with rays that rise from it.
vec3 curtain(vec2 p, float y, float slope, float height, float seed) {
  float x = p.x + (p.x - .9) * (SHORE - p.y) * .4;
  float along = x + .075 * sin(x * 9. + seed),
    rays = .6 + .4 * fractal(vec2(along * 19., seed + p.y * .8), 5);
  float hem = y + slope * (x - .8) + .07 * sin(x * 3.2 + seed) + .022 * sin(x * 9. + seed + 1.4) + .03 * rays;
  float above = (hem - p.y) / (height * (.5 + rays)), flare = fade(-.55, .6, noise(vec2(x * 1.7, seed + 4.)));
  float strength = fade(-.35, .25, above) * exp(-max(above, 0.) * 1.9) * (.4 + rays);
  vec3 color = blend(blend(#78ffb0, #1fd0b0, above * 1.2), #a850f0, fade(.5, 1.6, above));
  return (color * strength + #14a37c * .13 * bell(above, 1.3)) * flare * flare;
}

vec3 scene(vec2 p) {
  vec3 c = ramp(p.y / SHORE, #050a1e, #07132c, #091f38, #0c3244, #175258) + stars(p) * #dce8ff;
  c += curtain(p, .5, -.22, .17, 1.3) * 1.1 + curtain(p, .45, -.26, .14, 1.9) * .45;
  c += curtain(p, .57, .1, .13, 4.1) * .8 + curtain(p, .63, -.03, .08, 8.2) * .5;
  c = range(c, p, .69 + .05 * bell(p.x - .85, .35), .13, 15.2, #1b3850, #1a4c54);
  c = range(c, p, .73 + .09 * bell(p.x - .8, .5), .08, 31.9, #081a29, #0b2631);
  return blend(c, #030b13, firLine(p, SHORE + .12 * bell(p.x - .8, .34) - .006, .06, 5.));
}
${water}
vec3 paint(vec2 p) { return sceneWithWater(p, SHORE, .35, #04111e); }`,
}
