import { landscape, water } from '../parts/landscape'
import type { Picture } from '../render'

/** A rocket's bright arc at dusk, as a long exposure shows it. */
export const picture: Picture = {
  shader: /* glsl */ `${landscape}
const float SHORE = .8;
const vec2 PAD = vec2(.3, SHORE), AXES = vec2(1.3, .6);

vec3 arc(vec2 p) {
  vec2 q = (p - PAD - vec2(AXES.x, 0)) / AXES;
  float off = (length(q) - 1.) * length(q) / length(q / AXES), flown = atan(-q.y, -q.x) / 1.39;
  float burning = fade(1.004, .99, flown), width = mix(.003, .001, min(flown, 1.));
  vec3 flame = blend(#ff9a45, #ffe2c4, flown);
  vec3 light = flame * (bell(off, width) * 4. + exp(-abs(off) / .007) * .55) * burning;
  light += flame * exp(-abs(off) / .05) * .1 * fade(1.1, .6, flown);
  float plume = bell(off + .008 * fractal(p * 14., 4), .004 + .2 * max(1. - flown, 0.)) *
    fade(.55, .97, flown) * burning;
  vec2 tip = p - PAD - vec2(AXES.x, 0) + AXES * vec2(cos(1.39), sin(1.39));
  return light + #9cc4ff * plume * .17 + #e6f0ff * (glow(tip, .004) * 4. + glow(tip, .03) * .2);
}

vec3 scene(vec2 p) {
  vec3 c = ramp(p.y / SHORE, #0a1233, #15245a, #34407f, #8a5c8c, #f59465) + stars(p) * fade(.65, .1, p.y);
  c = blend(c, blend(#3c3a70, #f09a86, fade(.4, .8, p.y)), .6 * clouds(p, SHORE, 33.) * fade(.3, .6, p.y));
  c += arc(p);
  float billow = fractal(p * 42., 5), smoke = fade(1., .7, length((p - PAD) / vec2(.13, .04)) + .5 * billow);
  c = blend(c, blend(#6b4670, #ffd0a0, glow(p - PAD, .06) * 1.5 + billow * .3), smoke);
  c = range(c, p, SHORE + .004 - .035 * fade(.6, 1.5, p.x), .035, 9.1, #2b2550, #4c3560);
  c = blend(c, #171532, inside(SHORE - .005 - p.y + .003 * fractal(p * 70., 3)));
  return c + #ff9a45 * (glow(p - PAD, .018) * 2. + glow((p - PAD) * vec2(.5, 1), .07) * .35);
}
${water}
vec3 paint(vec2 p) { return sceneWithWater(p, SHORE, .8, #0c1434); }`,
}
