/*
 * Shows fireworks above a lake with a string of pennants in the near corner. The scene function
 * paints the sky, lit smoke, hills and firs and adds the sparks as light; the water code included
 * after it supplies sceneWithWater, which paint calls. The bunting is laid over that result and is
 * not part of scene.
 */
import {
  blur,
  createRandom,
  curve,
  dot,
  type Point,
  pick,
  place,
  repeat,
  shade,
  stroke,
  through,
} from '../parts/drawing'
import { type Burst, firework } from '../parts/fireworks'
import { landscape, water } from '../parts/landscape'
import type { Picture } from '../render'

const random = createRandom(4)
const [RED, WHITE, BLUE] = ['#ff4038', '#fff2e2', '#5c9dff']

/**
 * Two centres appear twice, giving a large burst with a smaller one of another colour inside. The
 * smoke glows in the shader have their own positions near these two and do not follow changes
 * here.
 */
const bursts: Burst[] = [
  { centre: [290, 490], radius: 200, color: RED, droop: 0.16 },
  { centre: [290, 490], radius: 80, color: WHITE, droop: 0.1 },
  { centre: [530, 630], radius: 100, color: BLUE, droop: 0.15 },
  { centre: [810, 690], radius: 58, color: WHITE, droop: 0.2 },
  { centre: [1330, 450], radius: 205, color: BLUE, droop: 0.16 },
  { centre: [1330, 450], radius: 75, color: RED, droop: 0.1 },
  { centre: [1110, 590], radius: 125, color: WHITE, droop: 0.22 },
  { centre: [1450, 670], radius: 75, color: RED, droop: 0.2 },
]

const bunting = ([x1, y1]: Point, [x2, y2]: Point) => {
  // The last term makes the cord sag: it is 0 at both ends and 57.5 in the middle.
  const cord = (t: number): Point => [x1 + (x2 - x1) * t, y1 + (y2 - y1) * t + 230 * t * (1 - t)]
  const pennants = repeat(12, (t, index) => {
    // This is the slope of cord at t, turned into degrees, so each pennant hangs square to the
    // cord. x2 must be greater than x1. From [1040, -90] to [1630, 130] it goes from about 37
    // degrees to -1.
    const turn = (Math.atan((y2 - y1 + 230 * (1 - 2 * t)) / (x2 - x1)) * 180) / Math.PI
    // The index cycles through three colour pairs, so the empty fallback is never reached and just
    // satisfies the type checker.
    const cloth =
      [
        ['#b03040', '#571a30'],
        ['#c5bfcf', '#5c5c82'],
        ['#3558b0', '#182660'],
      ][index % 3] ?? []
    // Shifting the lowest point by up to 12 either way makes the pennants look blown about.
    const tip = random(-12, 12)
    return place(
      cord(t),
      { turn },
      shade(`M-22 0H22Q${12 + tip} 30 ${tip} 62Q${tip - 10} 28 -22 0z`, cloth, [-14, 50], [16, -8]),
    )
  })
  return stroke(through(curve(30, cord)), '#4a4a6c', 1.4) + pennants
}

/** Red, white and blue fireworks over a lake, under bunting. */
export const picture: Picture = {
  drawings: {
    sparks:
      bursts.map((burst) => firework(random, burst, 780)).join('') +
      repeat(120, () =>
        dot([random(0, 1600), random(794, 799)], random(0.5, 1.3), pick(random, ['#ffcf8e', WHITE])),
      ),
    bunting: blur(2, bunting([1040, -90], [1630, 130])),
  },
  shader: /* glsl */ `${landscape}
vec3 scene(vec2 p) {
  vec3 c = ramp(p.y / .8, #080f2e, #0d1842, #16235a, #22306c, #524278) + stars(p) * .3;
  float smoke = .6 + .6 * fractal(p * vec2(4, 7), 5);
  c += smoke * .22 * (#ff3040 * glow(p - vec2(.29, .51), .13) + #3c78ff * glow(p - vec2(1.3, .48), .15));
  c = range(c, p, .775, .04, 12.9, #1b1c45, #342a56);
  return blend(c, #090b20, firLine(p, .795, .022, 4.)) + shine(sparks, p, .024) * 2.4;
}
${water}
vec3 paint(vec2 p) { return over(sceneWithWater(p, .8, 1.3, #080d28), at(bunting, p)); }`,
}
