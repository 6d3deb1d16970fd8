import type { Picture } from '../render'

/** Folds of black silk. */
export const picture: Picture = {
  shader: /* glsl */ `
float cloth(vec2 p) {
  vec2 q = turn(.5) * (p - vec2(.8, .5));
  q.y += .17 * sin(q.x * 2.3 + .6) + .1 * noise(q * vec2(1, 1.6) + 4.3);
  q.y *= 1. + .28 * q.x;
  float phase = q.y * 21. + 2.2 * noise(q * vec2(.7, 3.4) + 11.);
  float crease = sin(phase * .5), blunt = .02 + .3 * fade(-.4, .7, noise(q * vec2(1.2, 3) + 6.));
  float folds = (sin(phase + .55 * sin(phase)) * .6 + 1.5 * sqrt(crease * crease + blunt * blunt) - .9) *
    (.7 + .45 * noise(q * vec2(1.1, 2.5) + 2.));
  return (.04 * folds + .0045 * noise(q * vec2(1.6, 15))) *
    (.3 + .7 * fade(-.1, .8, p.y + .25 * abs(p.x - .7)));
}

vec3 paint(vec2 p) {
  float height = cloth(p), e = .001;
  vec3 normal = normalize(vec3(height - cloth(p + vec2(e, 0)), height - cloth(p + vec2(0, e)), e));
  float cool = max(dot(normal, normalize(vec3(-.25, -.5, 1))), 0.),
    warm = max(dot(normal, normalize(vec3(.45, .62, 1))), 0.);
  float thread = 1. + .07 * noise(turn(.5) * p * vec2(120, 700));
  vec3 sheen = #666c7a * (pow(cool, 110.) * .55 + pow(cool, 22.) * .3 + pow(cool, 4.) * .05) +
    #6c625a * pow(warm, 30.) * .16;
  return (#0b0c10 + sheen * thread) * (.35 + .65 * fade(-.05, .035, height)) *
    (.5 + .9 * glow(p - vec2(1.15, .8), .7));
}`,
}
