/*
 * Draws a notebook, a pencil, two layers of leaves and a window's panes as SVG, and has a shader
 * compose them on an oak desk. The window is never shown: its blurred panes serve as a mask for
 * sunlight, which the leaves then dim. In the shader, book, pen, cup and leaves go down in that
 * order, and most cast a shadow on what is already there before they are laid over it. The cup
 * exists only in the shader.
 */
import {
  blur,
  createRandom,
  curve,
  dot,
  fill,
  mix,
  place,
  polar,
  rectangle,
  repeat,
  ribbon,
  shade,
  stroke,
} from '../parts/drawing'
import { leaf, type Tones } from '../parts/plants'
import type { Picture } from '../render'

/**
 * Only the sprigs draw from this, the low ones before the high ones, so a change to the low leaves
 * rearranges the high ones too.
 */
const random = createRandom(5)

/**
 * A side of -1 or 1 mirrors the page about the fold at x = 0. Three sheets, each narrower and
 * lighter than the one below, show as a stepped edge beside the top page, which is 221 wide. The
 * dots span 170 by 272, which over 10 and 16 gaps is 17 both ways, a square grid.
 */
const page = (side: number) =>
  repeat(3, (t) => fill(`M0 -160H${side * (229 - t * 5)}v320H0z`, mix('#cfc5b2', '#efe8da', t))) +
  shade(
    `M0 -158Q${side * 40} -166 ${side * 221} -161v322Q${side * 40} 166 0 158z`,
    ['#cbc2b2', '#f6f1e6', '#fdfaf2', '#faf6ec', '#f8f4ea', '#f6f1e6', '#f4efe3', '#f1ebde'],
    [0, 0],
    [side * 221, 0],
  ) +
  repeat(17, (row) =>
    repeat(11, (column) => dot([side * (30 + column * 170), -136 + row * 272], 0.8, '#a9a496')),
  )

/**
 * The origin is the middle of the spine, so the book turns about that point when placed. The cover
 * reaches 236 by 169 from there and shows as a rim around the pages. The bookmark comes last, over
 * the fold, and hangs out below the cover.
 */
const notebook =
  `<rect x="-236" y="-169" width="472" height="338" rx="9" fill="#35504c"/>${page(-1)}${page(1)}` +
  stroke('M0 -158V158', '#8f8674', 1, 0.6) +
  fill('M-2 40C4 110 14 160 36 215l9 -6C24 160 12 110 1 40z', '#b8733f')

/**
 * Lies along y with its point at the bottom. The metal end overlaps the barrel by 1 unit, and the
 * lead reaches 1 unit past the wood, so that no gap shows at the joins.
 */
const pencil =
  shade(rectangle(-5.5, -125, 11, 225), ['#5c6668', '#2a3133', '#171b1c'], [-5, 0], [5, 0]) +
  shade(rectangle(-5.5, -140, 11, 16), ['#f3dca0', '#b98f45', '#6e5222'], [-5, 0], [5, 0]) +
  shade('M-5.5 100h11L0 132z', ['#f0d9b4', '#b8966a'], [-5, 0], [5, 0]) +
  fill('M-1.8 122h3.6L0 133z', '#222222')

/** Sprigs that reach in from a pot beyond the right edge. */
const sprigs = (headings: readonly number[], length: number, tones: Tones) =>
  headings
    .map((heading) => {
      // Both values are drawn once per sprig and shared by its stem and leaves; drawing them again
      // inside along would scatter the points.
      const [bend, reach] = [random(-0.3, 0.3), length * random(0.8, 1.1)]
      // The root at x = 1660 lies outside the 1600 wide picture. Headings are in radians, so about
      // 3.14 points straight left.
      const along = (t: number) => polar(heading + bend * t, reach * t, [1660, 330])
      const leaves = repeat(15, (t, index) => {
        // The stem's own direction changes twice as fast as the angle of its points, hence 2 *
        // bend * t, a close fit for small bends. Leaves lean 25 to 55 degrees to alternate sides.
        // The eighth power keeps that lean almost whole at t = .5, where the factor is .996, and
        // removes it at t = 1, so that a leaf at the tip follows the stem.
        const turn =
          ((heading + 2 * bend * t) * 180) / Math.PI +
          90 +
          (index % 2 ? 1 : -1) * random(25, 55) * (1 - t ** 8)
        // Leaves start a fifth of the way along, which leaves the base bare, and shrink towards
        // the tip as the factor falls from 1.1 to .75.
        return place(
          along(0.2 + 0.8 * t),
          { scale: random(0.75, 1.1) * (1.1 - 0.35 * t), turn },
          leaf(random, tones, random(9, 16)),
        )
      })
      // The stem narrows from 5 to 1.5 and is painted first, so that the leaves cover it where
      // they attach.
      return (
        fill(
          ribbon(curve(20, along), (t) => 5 - 3.5 * t),
          '#5c5238',
        ) + leaves
      )
    })
    .join('')

/** A desk from above: notebook, cup and plant in the light of a window. */
export const picture: Picture = {
  drawings: {
    book: place([370, 770], { turn: -11 }, notebook),
    pen: place([500, 745], { turn: 14 }, pencil),
    lowLeaves: sprigs([1.85, 2.4, 3, 3.6], 380, ['#22382c', '#5c7c54']),
    highLeaves: blur(1.2, sprigs([2.1, 2.75, 3.35], 330, ['#38543c', '#94ac78'])),
    window: blur(
      11,
      place(
        [830, 590],
        { turn: -27 },
        repeat(6, (_, pane) =>
          fill(rectangle(-760 + (pane % 3) * 520, -370 + Math.floor(pane / 3) * 400, 490, 372), '#ffffff'),
        ),
      ),
    ),
  },
  shader: /* glsl */ `
const vec2 CUP = vec2(1.2, .77), AWAY = vec2(-.89, .45);
const vec3 SUN = normalize(vec3(-AWAY, .8));

vec3 oak(vec2 p) {
  float plank = floor(p.y * 3.3), rings = p.y * 30. + 3.4 * fractal(p * vec2(.8, 4) + plank * 7., 3);
  float grain = fractal(vec2(p.x * 1.2, rings), 4) * .3 + noise(vec2(p.x * 30., p.y * 620.)) * .16 -
    .17 * pow(fract(rings * 1.4), 4.);
  return blend(#c4a582, #e8d6bc, .62 + grain + .12 * hash(vec2(plank, 1)).x);
}

float discShadow(vec2 p, float radius, float reach) {
  float along = clamp(dot(p - CUP, AWAY), 0., reach), softness = .004 + along * .13;
  return fade(softness, -softness, distance(p, CUP + AWAY * along) - radius);
}

vec3 glaze(vec2 outwards, float slope) {
  vec3 normal = normalize(vec3(outwards * slope, 1));
  return #f4f0e8 * (.55 + .55 * max(dot(normal, SUN), 0.)) +
    .35 * pow(max(dot(normal, normalize(SUN + vec3(0, 0, 1))), 0.), 70.);
}

vec3 cup(vec3 c, vec2 p) {
  vec2 q = p - CUP, outwards = normalize(q);
  float r = length(q);
  c *= 1. - .45 * discShadow(p, .112, .022);
  c = blend(c, glaze(outwards, -.45 * fade(.06, .1, r) + 1.3 * fade(.106, .116, r)), inside(r - .116));
  c *= blend(vec3(1), #b4b0b8, discShadow(p, .07, .12));
  vec2 handle = turn(-.7) * q - vec2(.088, 0);
  c = blend(c, glaze(turn(.7) * vec2(0, 1), handle.y * 110.), inside(box(handle, vec2(.028, .01), .009)));
  c = blend(c, glaze(outwards, -1.5 + 1.5 * fade(.064, .069, r) + 1.2 * fade(.07, .075, r)),
    inside(r - .075));
  float swirl = fractal(turn(r * 70.) * q * 38., 4);
  vec3 coffee = blend(#3a1d0e, #b98048, fade(.032, .062, r + swirl * .018)) *
    (.55 + .6 * fade(.062, .05, length(q - AWAY * .02)));
  return blend(c, coffee, inside(r - .058));
}

vec3 paint(vec2 p) {
  vec3 c = oak(p) * (1. - .6 * shadow(book, p, AWAY * .024));
  c = over(c, at(book, p)) * (1. - .6 * shadow(pen, p, AWAY * .014));
  c = cup(over(c, at(pen, p)), p);
  float sunlit = at(window, p).a * (1. - .9 * blurred(lowLeaves, p - AWAY * .14, .007).a);
  sunlit *= 1. - .75 * blurred(highLeaves, p - AWAY * .36, .012).a;
  c *= mix(#d0d0da, #fffaf0 * 1.12, sunlit) * (1. - .25 * shadow(lowLeaves, p, AWAY * .05));
  c = over(c, backlit(lowLeaves, p, vec2(2.2, 0), #fff0c0 * .4)) *
    (1. - .3 * shadow(highLeaves, p, AWAY * .03));
  return over(c, backlit(highLeaves, p, vec2(2.2, 0), #fff0c0 * .4));
}`,
}
