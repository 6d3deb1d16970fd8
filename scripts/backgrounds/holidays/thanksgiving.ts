/*
 * Draws wheat and maple leaves in three layers, while the gourds are modelled and lit in the
 * shader. There the gourds are painted after the layer behind and before the layer before, so that
 * leaves can lie in front of them; their own calls also run from back to front. Each gourd darkens
 * the ground around it before it is painted. The pieces share one random generator, and the
 * falling leaves take their numbers first, as the module loads.
 */
import {
  blur,
  createRandom,
  fill,
  inGarland,
  mix,
  pick,
  place,
  repeat,
  ribbon,
  shade,
  stroke,
} from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { mapleLeaf, stalk, type Tones } from '../parts/plants'
import { pumpkin } from '../parts/pumpkin'
import type { Picture } from '../render'

const random = createRandom(26)
const autumn: readonly [Tones, ...Tones[]] = [
  ['#7a2410', '#dc6420'],
  ['#94500e', '#f0ac34'],
  ['#5c1410', '#b03620'],
  ['#54300f', '#b4762c'],
]

/**
 * Grains sit left and right in turn and become smaller and steeper towards the tip: halfway up, a
 * grain is 41 units high, turned by 20 degrees and scaled to 0.825. The bristle comes first, so
 * the grain covers its lower end.
 */
const ear = () =>
  repeat(20, (t, index) =>
    place(
      [0, -t * 82],
      { turn: (index % 2 ? 1 : -1) * (27 - 14 * t), scale: 1 - 0.35 * t },
      stroke(`M0 -16l${random(-5, 5)} ${-random(35, 60)}`, '#f4d08c', 0.5, 0.8) +
        shade(
          'M0 0C-7 -6 -4 -16 0 -21C4 -16 7 -6 0 0z',
          ['#96601f', mix('#e0aa50', '#ffe2a0', random())],
          [-4, 0],
          [3, -16],
        ),
    ),
  )

/** It stands at both sides, and bows to the middle. */
const wheat = (count: number, size: number) =>
  repeat(count, (_, index) => {
    const side = index % 2 ? 1 : -1
    // The power favours small values, so the stalks crowd at the sides: a draw of 0.5 becomes
    // about 0.35.
    const inwards = random() ** 1.5
    // x runs from 30 units outside the frame to 500 from the middle, which keeps the centre free
    // for the gourds. Stalks further in are up to 40% shorter. The sign of side makes most of them
    // lean inwards, by up to 100, and a few outwards, by up to 30.
    const [x, height, lean] = [
      800 + side * (830 - inwards * 330),
      random(240, 460) * (1 - 0.4 * inwards),
      -side * random(-30, 100),
    ]
    // Twice the lean over the height is the end slope of a curve that bends with the square of its
    // height, so the ear carries on the line of the stalk: a lean of 100 on 400 gives about 27
    // degrees. The ear starts 2 units below the stalk's end to hide the joint.
    return (
      fill(
        ribbon(stalk([x, 960], height, lean), () => 2.4 * size),
        '#b98638',
      ) +
      place(
        [x + lean, 962 - height],
        { scale: size, turn: (Math.atan((2 * lean) / height) * 180) / Math.PI },
        ear(),
      )
    )
  })

/**
 * Leaves go down the picture as t grows, so nearer ones cover those further off. The inner place
 * turns a leaf to any direction and the outer one then flattens it; that way they seem to lie on
 * the ground rather than to stand in it.
 */
const fallen = (count: number, size: number, top: number, bottom: number) =>
  repeat(count, (t) =>
    place(
      [random(0, 1600), top + (bottom - top) * t],
      { scale: size * random(0.7, 1.1), tilt: random(0.4, 0.65), turn: random(-22, 22) },
      place([0, 0], { turn: random(0, 360) }, mapleLeaf(random, pick(random, autumn))),
    ),
  )

/**
 * A finished string, not a function like the others: these leaves are drawn once and used in the
 * far layer alone, where they share its blur.
 */
const falling = repeat(13, (t) =>
  place(
    inGarland(random, 260, t),
    { scale: random(0.25, 0.5), turn: random(0, 360), tilt: random(0.5, 1) },
    mapleLeaf(random, pick(random, autumn)),
  ),
)

/** Gourds among autumn leaves and wheat. */
export const picture: Picture = {
  drawings: {
    far: blur(6, wheat(70, 0.85) + fallen(170, 0.5, 815, 900) + falling),
    behind: blur(0.6, wheat(34, 1.15) + fallen(110, 0.68, 880, 960)),
    before: fallen(64, 0.9, 945, 1020),
  },
  shader: /* glsl */ `${landscape}${pumpkin}
const vec2 SUN = vec2(.74, .6);

vec3 gourd(vec3 c, vec2 p, vec2 centre, vec2 size, float lean, vec3 rind) {
  c *= 1. - .85 * bell(length((p - centre - vec2(0, size.y * .85)) / vec2(1, .35)), size.x * 1.1);
  Skin skin = pumpkin(p, centre, size, lean);
  if (skin.cover == 0.) return c;
  vec3 toSun = normalize(vec3(sign(SUN.x - centre.x) * .8, -.6, .02));
  vec3 color = skin.isStalk ? #6a5230 : rind *
    (1. + .16 * fractal(skin.place * vec2(22, 3), 4) + .05 * noise(p * 400.));
  color *= (#886858 * (1. - .6 * skin.normal.y) + #ffdca0 * 1.4 * fade(-.2, 1., dot(skin.normal, toSun))) *
    (.55 + .45 * skin.open);
  color += #ffd8a0 * .14 * pow(max(dot(skin.normal, normalize(toSun + vec3(0, 0, 1))), 0.), 28.) * skin.open;
  return blend(c, color, skin.cover);
}

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .68, #5c5468, #8c6c70, #cc8c6c, #f4b070, #ffd088);
  c = blend(c, #ffc890, .45 * clouds(p, .68, 93.)) + sunlight(p - SUN, .022, #ffc878) * .8;
  vec3 mist = blend(#cc8450, #ffc478, bell(p.x - SUN.x, .5));
  for (float i = 0.; i < 4.; i++) {
    float crowns = (.006 + .004 * i) * fractal(p * (60. - 11. * i), 3) +
      .022 * sin(p.x * 3.6 + i * 2.3 + 4.6);
    float depth = p.y - .635 - i * .042 + crowns;
    c = blend(c, blend(blend(mist * .75, #70341a, i / 3.5), mist, depth * 7.), fade(-.003, .003, depth));
  }
  c = over(blend(c, #3c1e10, fade(.78, .9, p.y)), hazed(at(far, p), mist, .2));
  c = over(c, backlit(behind, p, SUN, #ffd080 * .45));
  c = gourd(c, p, vec2(1.24, .8), vec2(.16, .135), .03, #d8742c);
  c = gourd(c, p, vec2(1.05, .875), vec2(.088, .064), -.1, #f0e2c4);
  c = gourd(c, p, vec2(1.42, .885), vec2(.075, .06), .14, #7f8f68);
  c = gourd(c, p, vec2(.3, .845), vec2(.112, .088), -.06, #eedcb8);
  c = gourd(c, p, vec2(.45, .89), vec2(.064, .052), .12, #ea8c20);
  c *= 1. - .55 * shadow(before, p, vec2(0, .012));
  c = over(c, backlit(before, p, SUN, #ffc070 * .5) * vec4(vec3(mix(.9, .35, fade(.88, 1., p.y))), 1));
  return c + #ffa050 * .22 * glow(p - SUN, .2);
}`,
}
