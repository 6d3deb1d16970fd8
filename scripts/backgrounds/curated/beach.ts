import type { Picture } from '../render'

/** Turquoise water, foam and sand, from above. */
export const picture: Picture = {
  shader: /* glsl */ `
// A net of foam whose strands swell until it is solid white at a density of 1.
float lace(vec2 p, float density) {
  p += .022 * vec2(fractal(p * 13., 4), fractal(p * 13. + 7., 4));
  vec2 wide = cells(p * vec2(27, 30)), fine = cells(p * 95.);
  float holes = (wide.y - wide.x) * .6 + (fine.y - fine.x) * .3 + .4 - wide.x * .5 +
    .42 * fractal(p * vec2(13, 7), 6);
  return fade(.16, -.16, holes - density * 1.05 + .1 * noise(p * 300.)) * fade(0., .25, density);
}

vec3 paint(vec2 p) {
  float coast = .86 - .17 * (p.x - .4) + .04 * sin(p.x * 4.2 + .6) - p.y;
  float offshore = coast + .035 * fractal(p * vec2(5, 3), 3) + .005 * fractal(p * 38., 3);

  vec3 sand = #f1dfc0 * (1. + .05 * noise(p * 520.) + .05 * fractal(p * 7., 4));
  sand *= 1. + .025 * sin((p.y + p.x * .3) * 260. + 7. * noise(p * 14.)) * fade(-.06, -.15, coast);
  sand = blend(sand, #cdb48f, .8 * fade(-.085, -.02, coast + .025 * noise(p * 4. + 2.)));
  sand *= 1. - .22 * bell(offshore, .008);

  float depth = max(offshore + .13 * fractal(p * 2.6 + 3., 4) * fade(0., .4, offshore), 0.);
  vec3 sea = ramp(pow(depth / .85, .75), #c3dcc0, #52cfc3, #17a9b8, #0b7ca0, #0a5480);
  vec2 net = cells(p * vec2(26, 36) + 1.1 * vec2(fractal(p * 15., 3), fractal(p * 15. + 5., 3)));
  sea += #c8fff0 * .16 * pow(net.x / net.y, 6.) * exp(-depth * 4.5);
  vec2 waves = turn(.17) * p;
  sea *= 1. + .09 * fractal(waves * vec2(22, 70), 4) + .06 * sin(offshore * 42. + 2. * noise(p * 3.));

  float breaker = coast - .135 + .06 * fractal(p * vec2(3.5, 3) + 12., 4) + .011 * fractal(p * 34., 5);
  sea *= 1. - .2 * bell(breaker + .004, .012);
  float density = max(exp(-offshore * 42.) * .75 + .3 * exp(-offshore * 9.),
    fade(-.004, .004, breaker) * (.6 * exp(-abs(breaker) * 36.) + .46 * exp(-abs(breaker) * 6.5)) *
    (.9 + .4 * noise(p * 2.4)));
  sea = blend(sea, #fbfefc * (.95 + .07 * fractal(p * 70., 3)),
    lace(p, min(density, 1.1)) * (.45 + .6 * density));
  return blend(sand, sea, fade(-.0015, .0015, offshore));
}`,
}
