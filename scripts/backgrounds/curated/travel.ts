import { landscape } from '../parts/landscape'
import type { Picture } from '../render'

/** Balloons over a hazy valley. */
export const picture: Picture = {
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(.62, .585);
const vec3 HAZE = #f6cfb2;

// The envelope is a ball that runs into a cone; y is in radii from the ball's centre.
float girth(float y) {
  return y < .35 ? sqrt(max(1. - y * y, 0.)) : .9367 - .3736 * (y - .35) - .62 * pow(y - .35, 2.) +
    .27 * pow(y - .35, 3.);
}

vec3 balloon(vec3 c, vec2 p, vec2 centre, float radius, vec3 dye, vec3 trim) {
  vec2 q = (p - centre) / radius;
  if (length(q) > 2.) return c;
  float haze = .06 + .75 * exp(-radius * 42.), side = sign(SUN.x - centre.x);
  float cord = abs(abs(q.x / (.185 - (q.y - 1.38) * .6)) - .66);
  float ropes = inside(abs(cord - .33) * .13 * radius) * step(abs(q.y - 1.48), .11);
  float basket = inside(box(q - vec2(0, 1.62), vec2(.065 - (q.y - 1.62) * .12, .05), .012) * radius);
  vec3 wicker = blend(#38221c, #9c6838, fade(-.03, .08, q.x * side) * fade(1.585, 1.6, q.y));
  c = blend(c, blend(wicker, HAZE, haze), max(ropes * .8, basket));
  c += #ffb050 * 3. * glow((q - vec2(0, 1.45)) * vec2(1, .45), .012);

  float r = max(girth(q.y), .001), around = asin(clamp(q.x / r, -1., 1.)),
    gore = around * 4.6 + centre.x * 9.;
  float height = q.y + .12 * cos(around) * r;
  vec3 cloth = blend(dye, trim, fade(.75, -.95,
    floor(height * 5. + .5 * abs(mod(floor(gore * 2.), 4.) - 2.)) / 5.));
  cloth *= (.8 + .2 * pow(abs(sin(gore * 2. * PI)), .5)) * (1. - .07 * pow(abs(sin(height * 14.)), 20.));
  vec3 normal = normalize(vec3(sin(around + .2 * (fract(gore * 2.) - .5)) * r, min(q.y, .6),
    cos(around) * r));
  float lit = fade(-.35, 1., dot(normal, normalize(vec3(side, -.25, .2))));
  cloth *= #8a84a8 + #ffe2b8 * lit * 1.25 + #ff9a3c * 1.4 * glow(q - vec2(0, 1.2), .3);
  float outline = q.y < .35 ? length(q) - 1. : (abs(q.x) - r) * .8;
  return blend(c, blend(cloth, HAZE, haze), inside(max(outline, q.y - 1.38 + q.x * q.x * .6) * radius));
}

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .66, #6f9cbb, #9db9c8, #d3cfc8, #f8d5b6, #ffcf9c);
  c = blend(c, #ffe8d2, .45 * clouds(p, .66, 8.)) + sunlight(p - SUN, .016, #ffd9a0) * .7;
  for (float i = 0.; i < 6.; i++) {
    float t = i / 5., valley = (.03 + .02 * i) * (bell(p.x - .75, .45) - .6);
    vec3 rock = ramp(t, #dcb3a8, #b99a9f, #8a7c8e, #565d73, #2c3c4d),
      mist = ramp(t, #fdd5b0, #f4c9ae, #dcb6a8, #a8979c, #5d6675);
    c = range(c, p, .645 + .04 * i + .0055 * i * i + valley, .08 + .014 * i, 40.3 + i * 7.9, rock, mist);
  }
  c += #ffb870 * .2 * glow(p - SUN, .2);
  c = balloon(c, p, vec2(.84, .56), .011, #c8503c, #f4e2c4);
  c = balloon(c, p, vec2(.47, .5), .015, #2f7088, #f4e2c4);
  c = balloon(c, p, vec2(.98, .65), .024, #e09a36, #c8503c);
  c = balloon(c, p, vec2(1.45, .3), .028, #e09a36, #f4e2c4);
  c = balloon(c, p, vec2(.26, .6), .058, #1c5c74, #c8dcd0);
  return balloon(c, p, vec2(1.26, .58), .1, #b8382c, #fad08c);
}`,
}
