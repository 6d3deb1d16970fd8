import { landscape } from '../parts/landscape'
import type { Picture } from '../render'

/** Seven ridges that fade into haze. */
export const picture: Picture = {
  shader: /* glsl */ `${landscape}
vec3 paint(vec2 p) {
  vec2 sun = vec2(1.25, .47);
  vec3 c = ramp(p.y / .58, #6389b8, #8eaacb, #c0c6d6, #f0d6cb, #ffe0bd);
  c = blend(c, #ffe9dc, .4 * clouds(p, .6, 4.));
  for (float i = 0.; i < 6.; i++) {
    float t = i / 6., flank = i == 0. ? .05 - .15 * glow(vec2(p.x - .44, 0), .27) +
      .008 * fractal(vec2(p.x * 22., .5), 4) : (p.x - .8) * .085 * cos(i * PI + .4);
    vec3 rock = ramp(t, #b4b2cc, #7f92b9, #4d6d9a, #284a70, #122b44);
    vec3 mist = ramp(t, #f5dbcc, #d5cdd6, #a3b4cf, #6f92b5, #3d6588);
    c = range(c, p, .53 + .064 * i + .003 * i * i + flank, .2 - .01 * i, 3.4 + i * 11.7, rock, mist);
    c += #ffc896 * .07 * glow((p - sun) * vec2(.7, 1), .3);
  }
  float ground = 1.02 - .13 * pow(abs(p.x - .9), 1.5) + .015 * noise(vec2(p.x * 5., .5));
  return blend(c, #0d2236, firLine(p, ground, .075, 2.));
}`,
}
