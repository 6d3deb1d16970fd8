/*
 * Combines a bare tree, bats and grass, drawn as vector shapes, with a shader-painted moon, sky
 * and glowing pumpkins. The tree goes over the dark ground, then come four lanterns, then the
 * grass, which picks up some of the same FLAME colour. Each lantern call adds its glow before
 * testing whether the pixel lies on the pumpkin, so light spills onto the surroundings; on the
 * skin it shades by the surface normal and cuts bright holes, except on the stalk.
 */
import { createRandom, curve, fill, type Point, place, polar, ribbon } from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { grass } from '../parts/plants'
import { pumpkin } from '../parts/pumpkin'
import type { Picture } from '../render'

/**
 * The tree uses up a varying number of values as it forks, so changing its shape also changes the
 * bats and grass built after it.
 */
const random = createRandom(31)
const NIGHT = '#0a0714'

/**
 * Each call draws one piece of wood and forks into two thinner ones. Both width factors are below
 * 1, which guarantees an end: from 44, the thicker line falls to 0.87 after 11 forks and the
 * thinner after 6.
 */
const bough = (from: Point, heading: number, length: number, width: number): string => {
  const [bend, twist] = [random(-0.35, 0.35), random(0, 7)]
  // The sine adds a wobble of at most 0.09 radians, with twist as its phase. At t 0 the distance
  // is 0, so the wood still starts exactly at from.
  const along = (t: number) => polar(heading + bend * t + 0.09 * Math.sin(t * 6 + twist), length * t, from)
  // The wood runs 4 per cent past along(1), where the main fork begins, so no gap opens at the
  // joint. Its width has shrunk to 0.7 by then, which matches the width handed to that fork.
  const wood = fill(
    ribbon(
      curve(12, (t) => along(t * 1.04)),
      (t) => width * (1 - 0.3 * t),
    ),
    NIGHT,
  )
  // The check comes after the wood is made, so the thinnest twigs are still drawn. Lowering the
  // limit adds forks quickly, as each level can double them.
  if (width < 0.9) return wood
  const side = random() < 0.5 ? -1 : 1
  // The thicker fork continues from the tip with a slight turn. The thinner one leaves somewhere
  // in the last 30 per cent and turns more sharply to the other side.
  return (
    wood +
    bough(along(1), heading + side * random(0.15, 0.45), length * random(0.72, 0.88), width * 0.7) +
    bough(along(random(0.7, 1)), heading - side * random(0.5, 0.95), length * random(0.6, 0.8), width * 0.52)
  )
}

const bat = (at: Point, scale: number, turn: number) => {
  // side is 1 or -1 and multiplies the x values alone, so the wings mirror each other. Both start
  // and end on the centre line, where they join into one body.
  const wing = (side: number) =>
    `M0 -2L${side * 2} -7L${side * 3} -2Q${side * 10} -3 ${side * 14} -12Q${side * 26} -9 ${side * 33} 1Q${side * 24} -3 ${side * 20} 4Q${side * 13} -1 ${side * 9} 6Q${side * 3} 3 0 10z`
  return place(at, { scale, turn, tilt: random(0.7, 1.2) }, fill(wing(1) + wing(-1), '#1c1230'))
}

/** The moon behind a bare tree, and pumpkins with a light inside. */
export const picture: Picture = {
  drawings: {
    tree:
      fill('M1340 860Q1385 830 1384 760h38Q1424 830 1480 860z', NIGHT) +
      bough([1404, 800], -1.62, 150, 44) +
      bat([1225, 600], 0.9, -18) +
      bat([1110, 560], 0.55, 14) +
      bat([1050, 500], 0.5, 8),
    grass: grass(random, { blades: 1500, between: [905, 1030], height: 62, tones: [NIGHT, '#1e1426'] }),
  },
  shader: /* glsl */ `${landscape}${pumpkin}
const vec2 MOON = vec2(1.29, .55);
const vec3 FLAME = #ff8a1e;

// Pierced with rows of diamonds and holes.
vec3 lantern(vec3 c, vec2 p, vec2 centre, float size, float lean) {
  c += FLAME * (.09 * glow(p - centre, size * 1.1) +
    .14 * bell(length((p - centre - vec2(0, size * .8)) / vec2(1, .22)), size * 1.7));
  Skin skin = pumpkin(p, centre, size * vec2(1, .84), lean);
  if (skin.cover == 0.) return c;
  float moonlit = pow(max(dot(skin.normal, normalize(vec3(.7, -.7, .1))), 0.), 2.);
  vec3 color = (skin.isStalk ? #241a14 : #5c1e08 +
    #d8560c * .55 * pow(skin.normal.z, 2.) * bell(skin.place.y + .05, .55)) * (.4 + .6 * skin.open);
  color += #8a6a9c * .22 * moonlit;
  vec2 q = vec2(abs(fract(skin.place.x * 2.39) - .5) / 2.39, abs(skin.place.y + .08));
  float hole = min(sqrt(q.x / .15) + sqrt(q.y / .26) - 1.15,
    (length(vec2(.209 - q.x, q.y - .27)) - .04) * 6.);
  hole = min(hole, (length(q - vec2(0, .45)) - .03) * 6.);
  if (!skin.isStalk) color = blend(color + FLAME * .3 * fade(.9, 0., hole),
    #ffc860 * 1.7 * (.3 + skin.normal.z), fade(.04, -.04, hole));
  return blend(c, color, skin.cover);
}

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .8, #0e0b26, #1a133c, #32205a, #5c2f68, #b85a52) + stars(p) * .5 * fade(.6, .1, p.y);
  c += #f0b488 * .4 * glow(p - MOON, .14);
  vec3 moon = blend(#ffe9bc, #e0b488, fade(-.2, .6, fractal((p - MOON) * 11. + 4., 6)) * .8);
  c = blend(c, moon, fade(.1365, .1335, distance(p, MOON)));
  c = blend(c, blend(#2c1e4c, #c88c80, glow(p - MOON, .25)), .7 * clouds(p, .8, 71.) * fade(.2, .55, p.y));
  c = range(c, p, .73, .06, 13.5, #42265a, #8c4860);
  c = blend(c, blend(#251840, #5c3460, fade(.72, .86, p.y)),
    firLine(p, .785 + .02 * noise(vec2(p.x * 2., .5)), .05, 3.));
  c = blend(c, #0d0918, inside(.875 - .05 * bell(p.x - 1.4, .35) - .035 * bell(p.x - .25, .4) - p.y +
    .002 * noise(p * 200.)));
  c = over(c, at(tree, p));
  c = lantern(c, p, vec2(1.13, .86), .046, .1);
  c = lantern(c, p, vec2(.15, .85), .06, .12);
  c = lantern(c, p, vec2(.32, .815), .112, -.04);
  c = lantern(c, p, vec2(.5, .865), .066, -.14);
  vec4 blades = at(grass, p);
  blades.rgb += FLAME * .12 * glow(p - vec2(.35, .87), .08);
  return over(c, blades);
}`,
}
