/*
 * Draws fireworks and the lights of a town as two layers, and a shader that adds them as light to
 * a night sky, then passes the scene on to be mirrored in water. The town draws its random numbers
 * before the fireworks do, so a change to it alters the sparks too.
 */
import { blur, createRandom, dot, repeat } from '../parts/drawing'
import { type Burst, firework } from '../parts/fireworks'
import { landscape, water } from '../parts/landscape'
import type { Picture } from '../render'

const random = createRandom(1)

/**
 * Two bursts share a centre, the small one as a bright core. The shader lights its smoke near the
 * largest bursts, at (1.27, .46) and (.28, .55), so move those along with them.
 */
const bursts: Burst[] = [
  { centre: [1290, 400], radius: 235, color: '#ffc266', droop: 0.2 },
  { centre: [1290, 400], radius: 85, color: '#fff0d0', droop: 0.15 },
  { centre: [1050, 590], radius: 115, color: '#ffdca0', droop: 0.25 },
  { centre: [1480, 630], radius: 80, color: '#ffab5c', droop: 0.25 },
  { centre: [270, 500], radius: 175, color: '#ffcb7d', droop: 0.26 },
  { centre: [500, 660], radius: 72, color: '#ffe9c8', droop: 0.2 },
  { centre: [770, 700], radius: 46, color: '#ffb468', droop: 0.25 },
]

const town = repeat(700, () => {
  const x = random(0, 1600)
  // The cube keeps most lights low, just above the waterline at .8 in the shader. They may climb 5
  // units in the middle but 37 at the edges: at x = 0 a draw of 0.5 lifts a light by 0.125 * 37,
  // about 4.6.
  return dot(
    [x, 798 - random() ** 3 * (5 + Math.abs(x - 800) * 0.04)],
    random(0.4, 1.3),
    '#ffcf8e',
    random(0.4, 1),
  )
})

/** Gold fireworks over a dark bay. */
export const picture: Picture = {
  drawings: { sparks: blur(0.45, bursts.map((burst) => firework(random, burst, 770)).join('')), town },
  shader: /* glsl */ `${landscape}
vec3 scene(vec2 p) {
  vec3 c = ramp(p.y / .8, #051240, #071a54, #0a2464, #103070, #344480) + stars(p) * .3;
  float smoke = .6 + .6 * fractal(p * vec2(4, 7), 5);
  c += #e08a3a * smoke * (.16 * glow(p - vec2(1.27, .46), .15) + .12 * glow(p - vec2(.28, .55), .12));
  // Gold added to blue would be white.
  c = c * (1. - fade(0., .25, blurred(sparks, p, .02).a) * .75) + shine(sparks, p, .024) * #ffeec8 * 2.6;
  c = range(c, p, .745 + .05 * bell(p.x - .8, .45), .055, 21.4, #07103a, #18245c);
  return c + at(town, p).rgb * at(town, p).a * 2. + #ff9c48 * .08 * bell(p.y - .8, .014);
}
${water}
vec3 paint(vec2 p) { return sceneWithWater(p, .8, 1.3, #06144a); }`,
}
