import {
  blur,
  createRandom,
  curve,
  dot,
  fill,
  mix,
  type Point,
  polar,
  repeat,
  ribbon,
  stroke,
  through,
} from '../parts/drawing'
import { landscape } from '../parts/landscape'
import type { Picture } from '../render'

const random = createRandom(25)

/** Boughs from the ground up, each hung with needles and loaded with snow. */
const fir = ([x, y]: Point, height: number) =>
  fill(`M${x} ${y - height}L${x + height * 0.17} ${y - height * 0.06}H${x - height * 0.17}z`, '#0a1c2a') +
  repeat(height * 0.62, (t) => {
    const level = 1 - Math.sqrt(1 - t * 0.998)
    const around = random(-1.7, 1.7)
    const reach = height * (0.29 * (1 - level) + 0.012) * random(0.7, 1.1)
    const along = (u: number): Point => [
      x + Math.sin(around) * reach * u,
      y - height * (0.15 + 0.85 * level) + reach * (0.62 * u - 0.24 * u ** 3 + 0.14 * u * Math.cos(around)),
    ]
    const size = 2 + reach * 0.075
    const needles = repeat(30, (u) =>
      through([
        along(0.3 + 0.72 * u),
        polar(random(0.2, 2.9), size * random(0.8, 2.1), along(0.3 + 0.72 * u)),
      ]),
    )
    const snow = mix('#4c6aa0', '#d4e2f8', 0.45 - 0.35 * Math.sin(around) + random(-0.2, 0.2))
    return (
      stroke(needles, mix('#081a24', '#18404a', random()), 1.3) +
      fill(
        ribbon(
          curve(8, (u) => along(0.4 + 0.58 * u)),
          (u) => size * Math.sin(u * 3.1),
        ),
        snow,
      ) +
      repeat(14, () =>
        dot(
          polar(random(0, 7), size * random(0, 0.75), along(random(0.5, 0.98))),
          size * random(0.12, 0.36),
          snow,
        ),
      )
    )
  })

const lights = ([x, y]: Point, height: number) =>
  repeat(height * 0.42, (t) => {
    const level = 1 - Math.sqrt(1 - t)
    const spot: Point = [
      x + random(-1, 1) * height * 0.25 * (1 - level),
      y - height * (0.06 + 0.9 * level) + random(-6, 6),
    ]
    return dot(spot, random(1.2, 2.6), mix('#ffb450', '#ffe8b8', random()))
  })

/** Snowy firs at dusk; two of them wear warm lights. */
export const picture: Picture = {
  drawings: {
    far: blur(
      1,
      [90, 200, 400, 480, 990, 1075, 1420, 1530]
        .map((x) => fir([x, random(832, 850)], random(130, 250)))
        .join(''),
    ),
    near: fir([70, 925], 470) + fir([1540, 905], 400) + fir([300, 880], 270) + fir([1260, 895], 490),
    bulbs: lights([1260, 895], 490) + lights([300, 880], 270) + dot([1260, 400], 5, '#fff0cc'),
  },
  shader: /* glsl */ `${landscape}
vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .76, #0c1a42, #162c60, #2a4a84, #5c72a8, #c4a4b4) + stars(p) * .5 * fade(.5, 0., p.y);
  c = range(c, p, .66, .17, 27.3, #48609c, #9498c0);
  c = blend(c, blend(#344c80, #7c8cb8, fade(.7, .82, p.y)), firLine(p, .78 + .015 * noise(vec2(p.x * 3., .5)), .055, 9.));
  for (float i = 0.; i < 3.; i++) {
    float depth = p.y - .805 - i * .05 - .022 * noise(vec2(p.x * 2., i * 4.3 + .6));
    c = blend(c, blend(#a4b6de, #526ca6, depth * 6. + i * .14) * (1. + .05 * fractal(p * vec2(14, 70), 4)), inside(-depth));
    if (i == 0.) c = over(c, hazed(at(far, p), #5870a4, .4));
  }
  float lamplight = bell(length((p - vec2(1.26, .89)) / vec2(1, .25)), .27) + .8 * bell(length((p - vec2(.3, .88)) / vec2(1, .25)), .15);
  c = blend(c, #f8d4a0 * (1. + .1 * fractal(p * vec2(30, 130), 4)), lamplight * .8);
  c *= 1. - .7 * blurred(near, p - vec2(0, .012), .018).a * fade(.8, .86, p.y);
  vec4 firs = at(near, p);
  firs.rgb += (firs.rgb + .04) * #ffa040 * min(blurred(bulbs, p, .022).a * 26., 1.5);
  c = over(c, firs) + shine(bulbs, p, .014) * 2. + #ffa850 * (.1 * glow(p - vec2(1.26, .7), .16) + .7 * glow(p - vec2(1.26, .4), .012));
  float flakes = .5 * bokeh(p * 7., .03, .012, .6) + .25 * bokeh(p * 3. + 4., .035, .008, .8);
  return c + #dce6ff * flakes * (.3 + .7 * p.y);
}`,
}
