import type { Picture } from '../render'

/** Torn sheets of cream paper in raking light. */
export const picture: Picture = {
  shader: /* glsl */ `
float relief(vec2 p) {
  float fibres = 0.;
  for (float i = 0.; i < 3.; i++) {
    vec2 q = turn(i * 1.1 + .4) * p;
    fibres += fade(.55, .95, noise(vec2(q.x * 45., q.y * 420. + 9. * noise(q * 25.)) + i * 31.));
  }
  return .009 * fractal(p * 2.2 + 3., 3) + .00017 * fractal(p * 190., 3) + .00006 * fibres;
}

vec3 sheet(vec3 c, vec2 p, float y, float slope, float seed, vec3 tone) {
  float depth = p.y - y - slope * (p.x - .8) - .035 * noise(vec2(p.x * 1.4, seed));
  float torn = depth + .005 * fractal(vec2(p.x * 16., seed), 6) + .0005 * noise(p * 420.);
  float lift = .014 + .01 * noise(vec2(p.x * 2.5, seed + 3.));
  c *= blend(vec3(1), #c9b498, .4 * exp(-abs(depth) / lift) + .2 * exp(-abs(torn) / .002));
  float core = fade(.001, -.001, torn - .005 - .005 * fractal(vec2(p.x * 11., seed + 8.), 5));
  return blend(c, blend(tone, #f8f2e6, core * .75), inside(-torn));
}

vec3 paint(vec2 p) {
  float facing = (relief(p + vec2(.0007, .0005)) - relief(p)) / .00086;
  vec2 slant = turn(-.62) * p;
  float sunlit = bell(slant.y + .12, .5) * fade(2.6, .2, slant.x);
  vec3 c = sheet(#f1e7d4, p, .79, -.2, 2.3, #ebddc5);
  c = sheet(c, p, .9, .17, 7.6, #f0e6d4);
  c = sheet(c, p, 1.01, -.2, 12.4, #e3d1b4);
  return c * blend(#f6f1ea, vec3(1), sunlit) * (1. + facing * 1. + .012 * fractal(p * 14., 4));
}`,
}
