/*
 * Paints a jetty with rods, a canoe and reeds on a misty lake. The jetty and rods share one
 * perspective function, so the rods stand on the deck, while the canoe is placed directly at
 * nearly the same spot in both drawings that use it. The shader paints the distant scene with its
 * water, adds a band of mist at the shore, then the mirrored drawing, rippled and dimmed, then the
 * upright things and finally the reeds in front.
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
  repeat,
  ribbon,
  shade,
  stroke,
  through,
} from '../parts/drawing'
import { landscape, water } from '../parts/landscape'
import { stalk } from '../parts/plants'
import type { Picture } from '../render'

const random = createRandom(6)

/** Where a point is seen: `across` the jetty from -1 to 1, `height` above the water, at a `distance`. */
const project = (across: number, height: number, distance: number): Point => [
  860 + (across * 175 + 700) / distance,
  600 + (520 - height) / distance,
]

/** With `up` at -1, the mirror image. */
const jetty = (up: number) => {
  // Heights are negated rather than the finished picture flipped, so the reflection has correct
  // perspective. At distance 2.75 the water is at y 789, the deck at about 767 and its mirror
  // image at about 812.
  const deck = 62 * up
  const posts = (side: number) =>
    repeat(5, (t) => {
      // Distances fall from 2.72 to 1.12, so nearer posts are painted over farther ones.
      const distance = 2.72 - t * 1.6
      const [foot, top] = [project(side, 0, distance), project(side, 125 * up, distance)]
      // Width and shading span are divided by distance, just as project scales positions. Foot and
      // top share one x, so the gradient runs straight across the post.
      return shade(
        ribbon([foot, top], () => 21 / distance),
        ['#8a7460', '#2a2628', '#1c1e24'],
        [foot[0] - 10 / distance, 0],
        [foot[0] + 10 / distance, 0],
      )
    })
  const planks = repeat(38, (t) => {
    // Planks start about 0.049 apart but are 0.043 deep, which leaves narrow gaps where the dark
    // frame shows. The random end makes the edges ragged.
    const [far, end] = [2.75 - t * 1.8, random(0.97, 1.03)]
    const corners = [
      project(-end, deck, far),
      project(end, deck, far),
      project(end, deck, far - 0.043),
      project(-end, deck, far - 0.043),
    ]
    // Upright planks darken towards the viewer. The mirrored ones get one flat dark colour, since
    // a reflection shows the underside.
    return fill(through(corners), up > 0 ? mix('#a89684', '#3f3a3c', t * 0.8 + random(0, 0.3)) : '#1c1e24')
  })
  // The jetty lies wholly to the right of the vanishing point at x 860, so its left side faces the
  // viewer. With up at 1, the extra 14 on that edge gives the deck its thickness.
  const frame = through([
    project(-0.97, deck - 14, 2.75),
    project(-0.97, deck, 2.75),
    project(0.97, deck, 2.75),
    project(0.97, deck, 0.9),
    project(-0.97, deck - 14, 0.9),
  ])
  // The right-hand posts go behind the deck and the left-hand ones in front of it.
  return posts(1.02) + fill(frame, '#1c1c22') + planks + posts(-1.02)
}

const rod = (across: number, length: number) => {
  // This is deck height near the far end: across -0.6 gives about [1084, 772].
  const [x, y] = project(across, 62, 2.66)
  // The cubic terms bend the rod over to the left. A length of 185 puts the tip about 157 left of
  // the foot and 144 above it.
  const along = (t: number): Point => [
    x - length * (0.55 * t + 0.3 * t ** 3),
    y - length * (t - 0.22 * t ** 3),
  ]
  const [tipX, tipY] = along(1)
  // The float sits at a fixed y of 765, so the line's length depends on where the tip ends up.
  return (
    fill(
      ribbon(curve(20, along), (t) => 2.8 - 2.1 * t),
      '#23242a',
    ) +
    dot([x - length * 0.072 - 2, y - length * 0.13 + 2], 2.8, '#23242a') +
    stroke(`M${tipX} ${tipY}Q${tipX - 3} 720 ${tipX - 22} 765`, '#fff4e0', 0.6, 0.75) +
    dot([tipX - 22, 765], 2, '#d8482c')
  )
}

/**
 * The hull is painted after the inside and the crossbars and hides their lower ends. The last
 * stroke repeats the hull's top edge, so edit both paths together.
 */
const canoe =
  shade(
    'M-168 -44Q-60 -40 0 -39T168 -44Q120 -18 0 -17T-168 -44z',
    ['#8c6c50', '#2c2220'],
    [0, -42],
    [0, -20],
  ) +
  stroke('M-70 -39l-8 16M6 -38l-4 20M78 -39l4 16', '#d0a878', 3) +
  shade(
    'M-170 -48Q-130 -20 0 -19T170 -48C180 -20 166 2 130 4Q0 12 -130 4C-166 2 -180 -20 -170 -48z',
    ['#a85c44', '#70322c', '#281a20'],
    [0, -40],
    [0, 9],
  ) +
  stroke('M-170 -48Q-130 -20 0 -19T170 -48', '#c8ac88', 1.4)

/**
 * Reeds root just below the page and lose 0.3 of height per unit of x, so they shrink away from
 * the left edge. The width falls to 0 at the tip.
 */
const reed = (x: number) =>
  fill(
    ribbon(stalk([x, 1010], random(90, 330) - x * 0.3, random(-40, 90)), (t) => 4.5 * (1 - t * t)),
    mix('#1a2c30', '#4c6460', random()),
  )

/** A jetty, a canoe and two rods in morning mist. */
export const picture: Picture = {
  drawings: {
    mirrored: jetty(-1) + place([900, 844], { scale: 0.85, turn: 2, tilt: -0.9 }, canoe),
    things: jetty(1) + rod(-0.6, 185) + rod(0.25, 120) + place([900, 840], { scale: 0.85, turn: 2 }, canoe),
    reeds: blur(
      1.5,
      repeat(60, () => reed(random() ** 2 * 330 - 20)),
    ),
  },
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(.62, .44);
const float SHORE = .65;

vec3 scene(vec2 p) {
  vec3 c = ramp(p.y / .6, #7c9fb2, #9db6bf, #c8cfc8, #f0dfc2, #ffe0b0);
  c = blend(c, #fff0dc, .35 * clouds(p, .6, 51.)) + sunlight(p - SUN, .018, #ffe0b0) * .5;
  c = range(c, p, .52, .14, 23.3, #b0b6b8, #f0dec4);
  c = range(c, p, .58, .08, 2.9, #8c9fa6, #e4d8c4);
  c = blend(c, blend(#7f979c, #d4d0c0, fade(.56, .67, p.y)),
    firLine(p, .632 + .01 * noise(vec2(p.x * 3., .5)), .04, 1.));
  c = blend(c, blend(#35555e, #9cacaa, fade(.5, .69, p.y)),
    firLine(p, .615 + .22 * bell(p.x - .74, .36), .12, 7.));
  return c;
}
${water}
vec3 paint(vec2 p) {
  vec3 c = sceneWithWater(p, SHORE, .4, #3c6270);
  c = blend(c, #f4e6d0, bell(p.y - SHORE, .04) * (.5 + .4 * fractal(p * vec2(3, 22), 4)));
  vec4 image = blurred(mirrored, p + vec2(.004 * noise(p * vec2(14, 170)), 0), .002);
  c = blend(c, image.rgb * .5, image.a * .62);
  vec4 solid = at(things, p);
  solid.rgb *= 1. + .22 * fractal(p * vec2(25, 330), 3);
  return over(over(c, hazed(solid, #e4d8c4, .2 * fade(.95, .7, p.y))), at(reeds, p));
}`,
}
