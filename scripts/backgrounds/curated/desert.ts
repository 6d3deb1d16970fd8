import { landscape } from '../parts/landscape'
import type { Picture } from '../render'

/** Dunes in a low sun, found by walking along each ray. */
export const picture: Picture = {
  shader: /* glsl */ `${landscape}
const float HORIZON = .5;
const vec3 SUN = normalize(vec3(1, .23, .5));

float dunes(vec2 ground) {
  vec2 q = turn(.42) * ground + vec2(3.3, 0);
  float phase = q.x * .3 + .62 * noise(q * vec2(.12, .2) + 5.2) + .09 * sin(q.y * 1.05 + q.x * .6);
  float crest = 1. - abs(2. * fract(phase) - 1.);
  return pow(crest, 1.45) * (.62 + .4 * noise(q * .2 + 9.));
}

vec3 sky(vec2 p) {
  vec3 c = ramp(p.y / HORIZON, #5c7ba6, #8a99b8, #c8b2b9, #f4c4a8, #ffd6a6);
  c = blend(c, #ffd9c0, .35 * clouds(p, HORIZON, 12.));
  return c + #ffc07a * .5 * glow((p - vec2(1.65, .42)) * vec2(.6, 1), .25);
}

vec3 sand(vec2 p) {
  vec3 eye = vec3(0, 2.1, 0), ray = normalize(vec3(p.x - .8, HORIZON - p.y, 1.75));
  float far = 1.05 / -ray.y;
  for (int i = 0; i < 220 && far < 300.; i++) {
    vec3 point = eye + ray * far;
    float gap = point.y - dunes(point.xz);
    if (gap < .00003 * far) break;
    far += gap / (-ray.y + .55);
  }
  vec3 point = eye + ray * far;
  float height = dunes(point.xz), e = .00008 * far, lit = 1.;
  vec3 normal = normalize(vec3(height - dunes(point.xz + vec2(e, 0)), e,
    height - dunes(point.xz + vec2(0, e))));
  for (float reach = .06; reach < 3.; reach = reach * 1.12 + .02) {
    lit = min(lit, .5 + 9. * (height + SUN.y * reach - dunes(point.xz + SUN.xz * reach)) / reach);
  }
  float ripples = sin(point.x * 75. + point.z * 38. + 5. * noise(point.xz * 3.5)) * fade(13., 3., far);
  float direct = fade(0., 1., lit) * max(dot(normal, SUN) + .035 * ripples, 0.);
  vec3 c = blend(#8a4a3c, #5c3a4e, height * 1.4) * (1. + .04 * ripples) + #ffa552 * direct * 1.5;
  return blend(c, sky(vec2(p.x, HORIZON)), 1. - exp(-pow(far * .021, 1.5)));
}

vec3 paint(vec2 p) {
  if (p.y < HORIZON + .004) return sky(vec2(p.x, min(p.y, HORIZON)));
  vec2 offset = PIXEL * vec2(0, .35);
  return (sand(p + turn(.5) * offset) + sand(p + turn(2.6) * offset) + sand(p + turn(4.7) * offset)) / 3.;
}`,
}
