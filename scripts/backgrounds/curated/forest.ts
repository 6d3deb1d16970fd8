/*
 * Grows three rings of trees as SVG, each nearer ring with fewer, thicker and darker trunks and
 * less blur, and lets a shader stack them against a bright sky. Each ring is built by walking
 * round ZENITH, drawing a trunk towards it and hanging recursive branches on that trunk, with
 * sprays of leaves at the outer forks. The rings share one random generator, so a change to the
 * far ring reshapes the other two.
 */
import {
  blur,
  createRandom,
  curve,
  fill,
  mix,
  type Point,
  place,
  polar,
  repeat,
  ribbon,
} from '../parts/drawing'
import type { Tones } from '../parts/plants'
import type { Picture } from '../render'

const random = createRandom(8)
const ZENITH: Point = [840, 320]

/**
 * The square root spreads leaves evenly over the disc; without it they would crowd the centre. One
 * tone is shared by the spray, and .6 of it plus at most .4 per leaf keeps the mix within 0 to 1.
 */
const spray = (centre: Point, reach: number, size: number, [dark, light]: Tones) => {
  const tone = random()
  return repeat(34, () =>
    place(
      polar(random(0, 7), reach * Math.sqrt(random()), centre),
      { scale: size * random(0.6, 1.2), turn: random(0, 360), tilt: random(0.5, 1) },
      fill('M-1 0Q0 -1 1.1 0Q0 1 -1 0', mix(dark, light, tone * 0.6 + random(0, 0.4)), 0.9),
    ),
  )
}

/** A ring of trees whose trunks run together overhead. */
const grove = (trees: number, girth: number, gap: number, leafSize: number, bark: string, tones: Tones) => {
  const wood: string[] = []
  const leaves: string[] = []
  // Calls itself twice per fork until forks reaches 0. With 2 forks that makes 1 + 2 + 4 = 7 limbs
  // and 6 sprays, since the first limb bears none. A child starts at .52 of its parent's width,
  // just under the .55 left at the parent's tip.
  const branch = (from: Point, heading: number, length: number, width: number, forks: number) => {
    const bend = random(-0.3, 0.3)
    const along = (t: number) => polar(heading + bend * t, length * t, from)
    wood.push(
      fill(
        ribbon(curve(8, along), (t) => width * (1 - 0.45 * t)),
        bark,
      ),
    )
    if (forks < 2) leaves.push(spray(along(1), leafSize * 7, leafSize, tones))
    if (forks === 0) return
    for (const side of [-1, 1])
      branch(along(1), heading + bend + side * random(0.2, 0.7), length * 0.68, width * 0.52, forks - 1)
  }
  for (let index = 0; index < trees; index++) {
    // The jitter stays below half a slot, so neighbours never swap places: nine trees stand 40
    // degrees apart, give or take 12 each.
    const bearing = ((index + random(-0.3, 0.3)) / trees) * 2 * Math.PI
    const [top, sway, width] = [gap * random(0.85, 1.4), random(0, 7), girth * random(0.55, 1.2)]
    // Runs inwards, from 1150 away from ZENITH at t = 0 to top at t = 1.
    const trunk = (t: number) =>
      polar(bearing + 0.02 * Math.sin(t * 6 + sway), top + (1150 - top) * (1 - t), ZENITH)
    wood.push(
      fill(
        ribbon(curve(30, trunk), (t) => 2.5 + width * (1 - t) ** 1.25),
        bark,
      ),
    )
    // Carries on from the trunk's tip at the same width of 2.5; adding half a turn to the bearing
    // points it back at ZENITH.
    branch(trunk(1), bearing + Math.PI, gap * 0.16, 2.5, 2)
    for (let limb = 0; limb < 8; limb++) {
      const t = random(0.15, 0.95)
      branch(
        trunk(t),
        bearing + Math.PI + (limb % 2 ? 1 : -1) * random(0.5, 1),
        125 - 75 * t,
        2 + width * 0.16 * (1 - t),
        2,
      )
    }
  }
  // Wood follows the leaves so that it is painted over them.
  return leaves.join('') + wood.join('')
}

/** Crowns seen from below, and shafts of light. */
export const picture: Picture = {
  drawings: {
    far: blur(3.6, grove(44, 22, 270, 4.6, '#5d7f4e', ['#5c9660', '#d0e090'])),
    middle: blur(1.7, grove(20, 48, 380, 5.8, '#2a3f28', ['#246044', '#a4c45c'])),
    near: blur(0.5, grove(9, 105, 470, 7.5, '#131f17', ['#0c3428', '#5c9440'])),
  },
  shader: /* glsl */ `
const vec2 SUN = vec2(1.02, .27);

vec3 paint(vec2 p) {
  vec2 fromSun = p - SUN;
  float away = length(fromSun), bearing = atan(fromSun.y, fromSun.x);
  vec3 c = ramp(away / 1.2, #f6f8e4, #d2e6d4, #8fb89a, #48806a, #1c4640);
  float dim = mix(1.15, .4, fade(.2, 1.2, away));
  c = over(c, hazed(at(far, p), c, .35));
  c = over(c, hazed(at(middle, p) * vec4(vec3(dim), 1), c, .16));
  c = over(c, backlit(near, p, SUN, #ffe9a0 * .35) * vec4(vec3(dim), 1));
  float shafts = fade(-.3, .8, fractal(vec2(cos(bearing), sin(bearing)) * 5.5 + 3., 3));
  return c + #fff0b0 * (shafts * .42 * glow(fromSun, .42) * fade(0., .2, away) + .55 * glow(fromSun, .12));
}`,
}
