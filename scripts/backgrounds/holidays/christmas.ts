/*
 * Builds firs, string lights and a smoking cabin as vector drawings and composites them into a
 * snowy dusk. The shader loops over three snow ridges and lays the far firs and the cabin right
 * after the first, so the next two can cover their feet. Lamplight and the shadows of the near
 * firs go onto the snow before the firs themselves, whose colour is raised where the blurred bulbs
 * are bright. Shader positions are drawing positions divided by 1000, so the lamplight at (1.26,
 * .89) belongs to the fir standing at [1260, 895]; move both together.
 */
import {
  blur,
  createRandom,
  curve,
  dot,
  fill,
  mix,
  type Point,
  place,
  polar,
  rectangle,
  repeat,
  ribbon,
  shade,
  stroke,
  through,
} from '../parts/drawing'
import { landscape } from '../parts/landscape'
import type { Picture } from '../render'

/**
 * The firs and lights share this generator, so an added, removed or reordered call changes the
 * shapes built after it.
 */
const random = createRandom(25)

/** Boughs from the ground up, each hung with needles and loaded with snow. */
const fir = ([x, y]: Point, height: number) =>
  fill(
    `M${x} ${y - height}l${height * 0.02} ${height * 0.25}L${x + height * 0.16} ${y - height * 0.06}H${x - height * 0.16}L${x - height * 0.02} ${y - height * 0.75}z`,
    '#0a1c2a',
  ) +
  repeat(60 + height * 0.7, (t, index) => {
    // The power packs boughs towards the ground: at t 0.5 the level is about 0.43, so half of them
    // sit in the lowest 43 per cent. Going upwards also lets higher boughs overlap lower ones.
    const level = 1 - (1 - t) ** 0.8
    // An angle of 0 points at the viewer and about 1.57 straight sideways, so the limit of 1.7
    // lets some boughs reach slightly behind the trunk.
    const around = random(0, 1.7) * (index % 2 ? 1 : -1)
    // For a height of 470 this runs from about 142 at the lowest level to under 6 at the top,
    // before the random factor.
    const reach = height * (0.29 * (1 - level) + 0.012) * random(0.7, 1.1)
    // Sine gives the sideways reach, and cosine lowers the boughs that face the viewer. Without
    // the cosine term the slope goes from 0.62 at the trunk to -0.1 at the tip, so a bough droops
    // and then levels out.
    const along = (u: number): Point => [
      x + Math.sin(around) * reach * u,
      y - height * (0.15 + 0.85 * level) + reach * (0.62 * u - 0.24 * u ** 3 + 0.14 * u * Math.cos(around)),
    ]
    const size = 2 + reach * 0.075
    const needles = repeat(12 + reach * 2.2, (u) => {
      // Angles from 0 to 3.1 point to the lower half circle, which hangs the needles under the
      // bough and leaves its top to the snow. The spread narrows as u grows.
      const root = polar(random(0, 3.1), size * random(0, 0.9) * (1.3 - u), along(0.2 + 0.82 * u))
      return through([
        root,
        polar(Math.PI / 2 - around * 0.5 + random(-0.7, 0.7), size * random(0.4, 0.9), root),
      ])
    })
    // Before the random part, the share of the pale colour is about 0.8 on boughs pointing left
    // and 0.1 on those pointing right, as if lit from the left.
    const snow = mix('#4068b4', '#ccdcfc', 0.45 - 0.35 * Math.sin(around) + random(-0.2, 0.2))
    // Needles come first, then the snow ribbon, which the sine narrows to almost nothing at both
    // ends, then loose flecks that break up its edge.
    return (
      stroke(needles, mix('#06222c', '#145050', random()), 0.8) +
      fill(
        ribbon(
          curve(8, (u) => along(0.4 + 0.58 * u)),
          (u) => 0.75 * size * Math.sin(u * 3.1),
        ),
        snow,
      ) +
      repeat(reach * 0.6, () =>
        dot(
          polar(random(0, 7), size * random(0, 0.75), along(random(0.5, 0.98))),
          size * random(0.06, 0.22),
          snow,
        ),
      )
    )
  })

const lights = ([x, y]: Point, height: number) =>
  repeat(height * 0.42, (t) => {
    // This spreads bulbs evenly over a triangle: the share of its area below a level is 1 - (1 -
    // level)², and this is the inverse. Half the bulbs therefore lie below level 0.29.
    const level = 1 - Math.sqrt(1 - t)
    // Call it with the foot and height of the matching fir. The half width of 0.25 of the height
    // stays inside the lowest boughs' base reach of about 0.3.
    const spot: Point = [
      x + random(-1, 1) * height * 0.25 * (1 - level),
      y - height * (0.06 + 0.9 * level) + random(-6, 6),
    ]
    return dot(spot, random(1.2, 2.6), mix('#ffb450', '#ffe8b8', random()))
  })

/**
 * The origin is at the foot of the walls. Blurred smoke comes first, starting at x 26, the middle
 * of the chimney top; the walls, log lines, roof snow and windows follow, and a blurred drift goes
 * last to bury the foot.
 */
const cabin = place(
  [740, 832],
  { scale: 0.75 },
  blur(
    4,
    fill(
      ribbon(
        curve(20, (t) => [26 + 60 * t * t + 4 * Math.sin(t * 11), -62 - 100 * t]),
        (t) => 4 + 14 * t,
      ),
      '#e8ecff',
      0.16,
    ),
  ) +
    fill('M-46 0v-26l22 -24l24 24h50v26zM22 -62h8v16h-8z', '#2c3050') +
    stroke(
      repeat(6, (t) => `M-46 ${-3 - t * 21}h96`),
      '#1c2040',
      0.6,
    ) +
    shade(
      'M-25 -54Q8 -57 36 -53Q46 -36 58 -24Q28 -20 0 -23Q-12 -33 -24 -46L-48 -23q-6 0 -5 -4z',
      ['#d4e0fc', '#8ca4e0'],
      [0, -55],
      [10, -18],
    ) +
    fill([-35, -22, 10, 30].map((x) => rectangle(x, -18, 8, 9)).join(''), '#ffd88c') +
    blur(1.5, fill('M-66 6Q-40 -7 0 -2T72 5z', '#a4b8ec')),
)

/** Snowy firs and a cabin at dusk; two of the firs wear warm lights. */
export const picture: Picture = {
  drawings: {
    cabin,
    far: blur(
      0.4,
      [90, 200, 400, 480, 990, 1075, 1420, 1530]
        .map((x) => fir([x, random(832, 850)], random(130, 250)))
        .join(''),
    ),
    near: fir([70, 925], 470) + fir([1540, 905], 400) + fir([300, 880], 270) + fir([1260, 895], 490),
    bulbs: lights([1260, 895], 490) + lights([300, 880], 270) + dot([1260, 400], 5, '#fff0cc'),
  },
  shader: /* glsl */ `${landscape}
vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .76, #10348c, #1a4ca8, #3470c4, #849cdc, #f4c0bc) + stars(p) * .5 * fade(.5, 0., p.y);
  c = range(c, p, .66, .17, 27.3, #486cb8, #a8ace0);
  c = blend(c, blend(#284a90, #849cd8, fade(.7, .82, p.y)),
    firLine(p, .78 + .015 * noise(vec2(p.x * 3., .5)), .055, 9.));
  for (float i = 0.; i < 3.; i++) {
    float depth = p.y - .805 - i * .05 - .016 * sin(p.x * 4. + i * 2.6 + 1.5) * min(i + .3, 1.5);
    c = blend(c, blend(#b4c8f4, #4c78cc, depth * 6. + i * .14) * (1. + .05 * fractal(p * vec2(14, 70), 4)),
      inside(-depth));
    if (i == 0.) c = over(c, hazed(at(far, p), #5880c8, .35) * vec4(1, 1, 1, fade(.845, .81, p.y)));
    if (i == 0.) c = over(c, hazed(at(cabin, p), #5880c8, .12)) +
      #ffa830 * .45 * glow((p - vec2(.742, .826)) * vec2(.5, 1), .013);
  }
  float lamplight = bell(length((p - vec2(1.26, .89)) / vec2(1, .25)), .27) +
    .8 * bell(length((p - vec2(.3, .88)) / vec2(1, .25)), .15);
  c = blend(c, #ffe0b0 * (1. + .1 * fractal(p * vec2(30, 130), 4)), lamplight * .7);
  c = blend(c, #3c5498, .6 * blurred(near, p - vec2(0, .004), .014).a * fade(.8, .86, p.y));
  vec4 firs = at(near, p);
  firs.rgb += (firs.rgb + .04) * #ffa040 * min(blurred(bulbs, p, .022).a * 24., 1.7);
  // The lowest boughs are sunk in the snow.
  firs.a *= fade(.012, -.004, p.y - .885 - .035 * fade(.24, .16, p.x) - .012 * fade(1., 1.2, p.x) +
    .008 * noise(p * 40.));
  c = over(c, firs) + shine(bulbs, p, .016) * 3. +
    #ffa850 * (.1 * glow(p - vec2(1.26, .7), .16) + .7 * glow(p - vec2(1.26, .4), .012));
  float flakes = .5 * bokeh(p * 7., .03, .012, .6) + .25 * bokeh(p * 3. + 4., .035, .008, .8);
  return c + #dce6ff * flakes * (.3 + .7 * p.y);
}`,
}
