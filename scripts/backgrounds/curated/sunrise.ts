import { landscape } from '../parts/landscape'
import type { Picture } from '../render'

/** The sun over a sea of cloud. */
export const picture: Picture = {
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(1.08, .565);

float billows(vec2 q) {
  float sum = 0., weight = .5;
  for (int i = 0; i < 6; i++, weight *= .47) {
    float n = noise(q);
    sum += weight * sqrt(n * n + .01);
    q = mat2(1.7, 1.2, -1.2, 1.7) * q + 3.1;
  }
  return sum;
}

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .6, #39508c, #6a73ab, #bb92b2, #f7ab97, #ffc983);
  c = blend(c, blend(#e8a6b0, #ffd9a8, p.y * 2.), .55 * clouds(p, .6, 21.) * fade(0., .35, p.y));
  c += sunlight(p - SUN, .021, #ffc978);
  c = range(c, p, .56 + .1 * fade(.15, .85, p.x), .11, 7.7, #80709f, #e5a69f);
  float warmth = bell(p.x - SUN.x, .65);
  for (float i = 0.; i < 13.; i++) {
    float t = i / 12., size = .024 + .3 * t * t + .04 * t, depth = (p.y - .606 - .43 * pow(t, 1.9)) / size;
    if (depth < -1.1 || (depth > 1.8 && i < 12.)) continue;
    vec2 q = vec2(p.x * .7, p.y * .95) / size + i * 13.7;
    float puff = billows(q), thick = depth + puff * 1.05 - .18 + .38 * noise(q * .35);
    float facing = puff - billows(q + normalize(SUN - p - vec2(0, .4)) * .1);
    float light = .72 * exp(-max(thick, 0.) * 2.6) + facing * 1.3 + .12;
    vec3 cloud = ramp(clamp(light * (.7 + .45 * warmth), 0., 1.), #555a94, #8d76a8, #dc99a4, #ffc29f,
      #ffe6bd);
    cloud = blend(cloud, blend(#dca3a6, #ffcb92, warmth), .85 * pow(1. - t, 2.));
    c = blend(c, cloud, fade(-.02, .13, thick));
  }
  c = blend(c, blend(#eeb09c, #ffd497, warmth), .8 * bell(p.y - .605, .022));
  return c + #ffb05e * .4 * glow((p - SUN) * vec2(.5, 1), .09);
}`,
}
