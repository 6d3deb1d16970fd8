/*
 * Draws the objects on a desk as one SVG layer, and lets a shader add the room, the light and the
 * picture on the screen. The layer serves twice in the shader: as a shadow on the desk, and then
 * as the objects themselves. The display is blended in after that, because the monitor's dark
 * panel would otherwise cover it. Lamp and monitor are placed by hand to match BULB and SCREEN,
 * which are in thousands of drawing units.
 */
import { createRandom, dot, fill, place, rectangle, repeat, shade, stroke, through } from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { leaf } from '../parts/plants'
import type { Picture } from '../render'

/**
 * Only the books and then the plant draw from this, so a change to the draws for the books also
 * rearranges the leaves.
 */
const random = createRandom(3)

/**
 * The shade's opening is centred 44 below its own origin. Turned by -20 degrees and moved to (335,
 * 540), that point lands near (350, 581), which is where BULB puts the light. The beam's turn of
 * .35 radians is the same 20 degrees, so move or tilt them together.
 */
const lamp =
  stroke('M215 812L160 640L318 528', '#14141c', 6) +
  stroke('M226 812L173 646L320 540', '#14141c', 2) +
  dot([163, 641], 9, '#191820') +
  shade('M165 824q0 -14 55 -14t55 14q-55 9 -110 0z', ['#0f0f16', '#6b4a30'], [180, 0], [280, 0]) +
  place(
    [335, 540],
    { turn: -20 },
    shade(
      'M-12 -30h24v16C44 -8 58 20 60 44H-60C-58 20 -44 -8 -12 -14z',
      ['#0f1018', '#1b1b26', '#343248'],
      [-60, 0],
      [60, 0],
    ),
  )

/**
 * The panel runs from 843 to 1337 and the shader's display from 850 to 1330, which leaves a bezel
 * of 7 units; it is 7 at the top and bottom as well.
 */
const monitor =
  shade('M1062 730h56l8 78h-72z', ['#0a0b12', '#2b3048'], [0, 740], [0, 810]) +
  shade('M1030 806h120l14 14H1016z', ['#3d466a', '#181b2c'], [0, 806], [0, 820]) +
  '<rect x="843" y="468" width="494" height="284" rx="9" fill="#07080e"/>'

/**
 * Maps a unit square onto the desk in rough perspective: the back edge (v = 0) is 300 wide at y =
 * 852, the front edge (v = 1) 344 wide at y = 886.
 */
const onKeyboard = (u: number, v: number) => [1080 + (u - 0.5) * (300 + 44 * v), 852 + v * 34] as const
/**
 * Each corner is mapped on its own, so that keys widen and slant with the board. Sizes are
 * fractions of the board, not drawing units.
 */
const patch = (u: number, v: number, across: number, down: number) =>
  through([
    onKeyboard(u, v),
    onKeyboard(u + across, v),
    onKeyboard(u + across, v + down),
    onKeyboard(u, v + down),
  ])
/**
 * The factors .94 and .8 leave room for the size of a key: one placed at the far end stops at .94
 * + .052 = .992 across and .8 + .14 = .94 down, inside the base.
 */
const keyboard =
  fill(patch(-0.012, -0.08, 1.02, 1.2), '#0d0f1b') +
  repeat(5, (row) =>
    repeat(16, (column) => fill(patch(column * 0.94, row * 0.8, 0.052, 0.14), '#59659c', 0.85 - row * 0.45)),
  )

/**
 * The handle comes first so that the body hides its ends.
 */
const mug =
  stroke('M612 790c30 -4 28 36 -2 34', '#3a3548', 6) +
  shade(
    'M560 776h54v50q-1 13 -27 13t-27 -13z',
    ['#d9a06a', '#6b4c3e', '#27232f', '#394068'],
    [560, 0],
    [614, 0],
  ) +
  '<ellipse cx="587" cy="776" rx="26.5" ry="4" fill="#20171a" stroke="#c8966a"/>'

/**
 * Index 0 is the bottom book; each further one lies 15 higher, exactly its thickness, and is a
 * little shorter.
 */
const books = repeat(3, (t, index) => {
  const [x, y, length] = [370 + random(-10, 10), 818 - index * 15, 135 - t * 18]
  return (
    `<rect x="${x}" y="${y}" width="${length}" height="15" rx="3" fill="${index % 2 ? '#5c2818' : '#24282c'}"/>` +
    shade(rectangle(x + 3, y + 2.2, length - 4, 10.6), ['#e8bc84', '#8c6440'], [x, y], [x + length, y + 20]) +
    stroke(
      repeat(4, (line) => `M${x + 4} ${y + 4 + line * 7}h${length - 6}`),
      '#5c3c24',
      0.4,
      0.5,
    )
  )
})

/**
 * The pot is painted last and covers the point from which the leaves fan out.
 */
const plant =
  repeat(13, (t) =>
    place(
      [1455 + (t - 0.5) * 30, 765],
      { scale: random(1.1, 2.1), turn: (t - 0.5) * 75 },
      leaf(random, ['#070f14', '#19353e'], 8),
    ),
  ) + shade('M1417 756h76l-9 66q-29 8 -58 0z', ['#3b4370', '#14162a', '#0a0b14'], [1417, 0], [1493, 0])

/** A monitor and a lamp that glow in a dark room. */
export const picture: Picture = {
  drawings: { things: lamp + monitor + keyboard + books + mug + plant },
  shader: /* glsl */ `${landscape}
const vec2 BULB = vec2(.35, .582), SCREEN = vec2(1.09, .61);
const float DESK = .785;

vec3 display(vec2 p) {
  vec3 c = ramp((p.y - .47) / .2, #2c48a8, #5568d0, #a07fdc, #f29cbb, #ffd0ae);
  for (float i = 0.; i < 4.; i++) {
    c = range(c, p, .645 + i * .027, .045, 5. + i * 9., blend(#8570c8, #141c52, i / 3.),
      blend(#e6a2c8, #3a44a0, i / 3.));
  }
  return c;
}

vec3 paint(vec2 p) {
  vec2 beam = turn(.35) * (p - BULB);
  float cone = fade(.02 + beam.y * .3, -.02 - beam.y * .3, abs(beam.x) - .05 - beam.y * .6) *
    fade(-.002, .012, beam.y);
  float screen = box(p - SCREEN, vec2(.24, .135), .003);

  vec3 wall = blend(#0a0d1c, #141a33, p.y) + #4558e0 * .3 * glow(vec2(max(screen, 0.), 0), .12) +
    #a050c8 * .06 * glow(p - vec2(1.4, .75), .25);
  wall += #ffa552 * (cone * .6 * glow(beam, .17) + .06 * glow(beam, .2));
  vec2 blind = vec2(p.x - .72, p.y - .33 - (p.x - .72) * .28);
  wall += #4a62b0 * .06 * fade(.03, -.03, box(blind, vec2(.2, .2), 0.)) *
    fade(-.7, .7, sin(blind.y * 150.)) * fade(.4, -.25, blind.x);
  wall *= 1. + .05 * fractal(p * 90., 3);

  vec3 desk = #0f0e17 + #ffa858 * .62 * bell(length((p - vec2(.46, .84)) / vec2(1, .24)), .25);
  desk += #7a78e8 * .2 * fade(.38, .1, abs(p.x - SCREEN.x) - (p.y - DESK) * .5) * bell(p.y - .87, .085);
  desk *= 1. + .25 * fractal(vec2(p.x * 3., 38. / (p.y - .45)), 4);
  desk *= 1. - .8 * shadow(things, p, vec2(.012, .008));

  vec3 c = over(blend(wall, desk, fade(DESK - .002, DESK + .002, p.y)),
    backlit(things, p, vec2(.45, .6), #ffb070 * .12));
  if (screen < .01) c = blend(c, display(p), inside(screen));
  c += #8f80f0 * .05 * glow(vec2(max(screen, 0.), 0), .03);
  return c + #ffcf94 * (2.5 * fade(1., .8, length(beam / vec2(.058, .008))) +
    .4 * glow(beam * vec2(.6, 1), .025) + cone * .12 * glow(beam, .15));
}`,
}
