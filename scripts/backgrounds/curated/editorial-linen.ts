import type { Picture } from '../render'

/** A pale grey weave, lying in slow waves. */
export const picture: Picture = {
  shader: /* glsl */ `
float drape(vec2 p) {
  vec2 q = turn(.55) * p;
  q.y += .1 * sin(q.x * 2.4);
  return noise(q * vec2(.7, 4.2) + 8.3) * (.25 + .75 * fade(.1, 1., p.y));
}

// Flax is spun unevenly: each thread has its own tone, and thickens here and there.
float thread(float along, float index) {
  return (hash(vec2(index, 3)).x - .5) * .5 + noise(vec2(along * .045, index * 7.31)) * .7 +
    fade(.55, .9, noise(vec2(along * .07, index * 3.77)));
}

vec3 paint(vec2 p) {
  float height = drape(p);
  vec2 q = (turn(.02) * p + height * .007 + .0012 * vec2(noise(p * 22.), noise(p * 22. + 9.))) * 230.;
  vec2 index = floor(q), crown = sin(fract(q) * PI);
  float warpOnTop = .5 + .5 * sin(q.x * PI) * sin(q.y * PI);
  float weave = mix(crown.y * (1. + .55 * thread(q.x, index.y)),
    crown.x * (1. + .55 * thread(q.y, index.x + 900.)), warpOnTop);
  float facing = (drape(p + .004) - height) / .004;
  vec3 c = blend(#d3d5d5, #e9e8e4, bell(distance(p, vec2(.35, .1)), 1.2)) *
    (1. + facing * .028 + height * .03);
  return c * (.85 + .23 * weave);
}`,
}
