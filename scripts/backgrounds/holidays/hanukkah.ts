import type { Picture } from '../render'

/** Nine candles, the middle one raised, on deep blue. */
export const picture: Picture = {
  shader: /* glsl */ `
const float MIDDLE = .8, SPACING = .066, CUPS = .805;

// A polished rod; across runs from -1 to 1 over its width.
vec3 brass(vec3 c, float offset, float radius, float cut, float y) {
  float across = clamp(offset / radius, -1., 1.);
  vec3 metal = #3a2610 + #c8923c * .5 * bell(across + .25, .65) + #ffe6b0 * .8 * bell(across + .4, .18) +
    #3c64c0 * .25 * bell(across - .85, .25);
  return blend(c, metal * mix(1.1, .4, fade(.78, 1.05, y)), inside(max(abs(offset) - radius, cut)));
}

vec3 menorah(vec3 c, vec2 p) {
  vec2 q = p - vec2(MIDDLE, CUPS + .012);
  for (float arm = 1.; arm <= 4.; arm++) {
    vec2 axes = vec2(1, .6) * arm * SPACING;
    float off = (length(q / axes) - 1.) * length(q / axes) / length(q / axes / axes);
    c = brass(c, off, .006, -q.y, p.y);
  }
  float knops = .005 * bell(mod(q.y + .0198, .0396) - .0198, .006) + .05 * pow(fade(.16, .26, q.y), 2.);
  return brass(c, q.x, .0062 + knops, -.05 - q.y, p.y);
}

// The origin is the rim of the cup.
vec3 candle(vec3 c, vec2 q, float seed) {
  float height = .1 + .003 * hash(vec2(seed, 1)).x, below = q.y + height, across = q.x / .0078;
  vec3 wax = blend(#9fb0dc, #ffdca4 * 1.2, exp(-below * 26.)) * (.55 + .45 * bell(across + .2, .8));
  c = blend(c, wax, inside(box(q + vec2(0, height / 2.), vec2(.0078, height / 2.), .002)));
  c = brass(c, q.x, .005 + .008 * fade(.022, .004, q.y) + .005 * bell(q.y, .003), abs(q.y - .009) - .011, .7);
  c = blend(c, #20140c, inside(box(q + vec2(0, height + .004), vec2(.0007, .005), 0.)));

  float rise = (-below - .003) / .052, sway = q.x - .005 * (hash(vec2(seed, 2)).x - .4) * rise * rise;
  float t = clamp(rise, 0., 1.), width = .021 * sqrt(t) * pow(1. - t, 1.1) + 1e-5;
  float flame = fade(1.15, .6, abs(sway) / width) * step(abs(rise - .5), .5);
  c += blend(#3050ff * .5, blend(#fff0c8 * 3., #ff9a30 * 1.6, max(t, abs(sway) / width * .8)),
    fade(.02, .28, t)) * flame;
  vec2 halo = vec2(q.x, (below + .024) * .7);
  return c + #ffb040 * (.7 * glow(halo, .012) + .06 * glow(halo, .05));
}

vec3 paint(vec2 p) {
  vec3 c = ramp(length((p - vec2(MIDDLE, .78)) * vec2(.8, 1)), #183a78, #12306c, #0c1e58, #08143e, #050c28);
  float sides = fade(.2, .7, abs(p.x - MIDDLE)) * fade(.15, .8, p.y);
  c += sides * (#3c78f0 * .12 * bokeh(p, .17, .6, .3) + #ffc850 * .22 * bokeh(p + 5., .075, .2, .35) +
    #cfe0ff * .3 * bokeh(p + 9., .03, .06, .4));
  c = menorah(c, p);
  for (float i = -4.; i <= 4.; i++) c = candle(c,
    p - vec2(MIDDLE + i * SPACING, i == 0. ? CUPS - .048 : CUPS), i);
  return c;
}`,
}
