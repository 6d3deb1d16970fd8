/*
 * Sets shader-modelled eggs among vector layers of grass and daisies. After the sky and hills,
 * paint lays the far and behind layers, then five eggs, then the before and near layers, so blades
 * cross in front of the eggs. The egg function darkens the ground first and returns early outside
 * the shell, which is why the shadow reaches beyond it. Inside, it derives a rounded surface
 * normal from the distance to the centre, uses it for the light and wraps the ornament around it;
 * style 0 gives bands, a wave and dots, 1 gives spots, and 2 gives wavy stripes.
 */
import { blur, createRandom, dot, fill, type Point, place, repeat, ribbon, shade } from '../parts/drawing'
import { landscape } from '../parts/landscape'
import { grass, stalk } from '../parts/plants'
import type { Picture } from '../render'

/**
 * The grass and daisy calls take turns drawing from this generator in the order the drawings are
 * listed. Changing a count in one layer therefore reshuffles the layers after it.
 */
const random = createRandom(20)

/**
 * top and bottom bound the flower heads, not the feet of the stems. Flowers are not sorted by
 * depth, so a later one covers an earlier one wherever they overlap.
 */
const daisies = (count: number, size: number, top: number, bottom: number) =>
  repeat(count, () => {
    const head: Point = [random(0, 1600), random(top, bottom)]
    // 341 is about 360 × 18 / 19. With t going from 0 to 1 over 19 petals, neighbours are about 19
    // degrees apart and the last stops one step short of the first instead of landing on it.
    const petals = repeat(19, (t) =>
      place(
        [0, 0],
        { turn: t * 341, scale: random(0.85, 1.05) },
        shade('M0 0C-5 -10 -4 -22 0 -22S5 -10 0 0', ['#d5d8c4', '#ffffff'], [0, 0], [0, -15]),
      ),
    )
    // The stem goes first so that the head covers its upper end. It starts 12 to the left of and
    // 130 below the head, and stalk receives the same two numbers, so change them together or the
    // stem misses the flower. Its width follows size, but its length does not.
    return (
      fill(
        ribbon(stalk([head[0] - 12, head[1] + 130], 130, 12), () => 2 * size),
        '#6c9e42',
      ) +
      place(
        head,
        { scale: size * random(0.7, 1.1), turn: random(-30, 30), tilt: random(0.45, 0.8) },
        petals + dot([0, 0], 6, '#e5a823') + dot([-1, -2], 4.2, '#fbd045'),
      )
    )
  })

/** Painted eggs in spring grass. */
export const picture: Picture = {
  drawings: {
    far: blur(
      9,
      grass(random, { blades: 1300, between: [810, 960], height: 120, tones: ['#7ca468', '#dce4a0'] }) +
        daisies(40, 0.9, 730, 810),
    ),
    behind: blur(
      1.8,
      grass(random, { blades: 1100, between: [880, 1020], height: 190, tones: ['#44784a', '#c4d884'] }) +
        daisies(12, 1, 730, 850),
    ),
    before:
      grass(random, { blades: 1100, between: [920, 1060], height: 150, tones: ['#28563a', '#a8c86c'] }) +
      daisies(11, 1.4, 860, 960),
    near: blur(
      8,
      grass(random, { blades: 150, between: [1060, 1100], height: 210, tones: ['#1c4630', '#6c9c50'] }),
    ),
  },
  shader: /* glsl */ `${landscape}
const vec2 SUN = vec2(.68, .54);

// Bands, a wave and rows of dots, by the angle around the egg and the height on it.
float ornament(float around, float height, float style) {
  float y = abs(height + .03);
  float lines = fade(.018, .01, abs(y - .2)) + fade(.01, .003, abs(y - .25)) + fade(.014, .006, abs(y - .56));
  float wave = fade(.028, .016, abs(height + .03 - .08 * sin(around * 8.)));
  float dots = fade(.045, .035, length(vec2((fract(around * 4.) - .5) / 4., y - .4)));
  float spots = fade(.24, .21, length(fract(turn(PI / 4.) *
    vec2(around, asin(clamp(height, -1., 1.)) * 1.25) * 3.) - .5));
  return style < .5 ? lines + wave + dots : style < 1.5 ? spots :
    fade(.35, .5, sin(height * 21. + 1.1 * sin(around * 7.)));
}

vec3 egg(vec3 c, vec2 p, vec2 centre, float size, float lean, vec3 dye, float style) {
  c *= 1. - .6 * bell(length((p - centre - vec2(.25, .8) * size) / vec2(1, .55)), size);
  vec2 q = turn(lean) * (p - centre) / size;
  q.x /= .76 * (1. + .14 * clamp(q.y, -1., 1.));
  float r = length(q);
  if (r > 1.05) return c;
  float z = sqrt(max(1. - r * r, 0.));
  vec3 normal = vec3(turn(-lean) * q, z), toSun = normalize(vec3(sign(SUN.x - centre.x) * .75, -.65, .2));
  vec3 shell = blend(dye, #fffaf0, ornament(atan(q.x, z), q.y * .97 - z * .2, style) * .92) *
    (1. + .04 * noise(p * 500.));
  vec3 light = #b4b2c0 * (.9 - .35 * normal.y) + #ffecc8 * .9 * fade(-.15, 1., dot(normal, toSun)) +
    #6f9a3c * .4 * fade(0., 1., normal.y);
  return blend(c, shell * light + .12 * pow(max(dot(normal, normalize(toSun + vec3(0, 0, 1))), 0.), 22.) +
    .12 * pow(1. - z, 3.), inside((r - 1.) * size));
}

vec3 paint(vec2 p) {
  vec3 c = ramp(p.y / .66, #94bcd8, #b2d0e0, #d6e2e0, #f8ead4, #fff0c8);
  c = blend(c, #fff6ea, .6 * clouds(p, .66, 83.));
  for (float i = 0.; i < 3.; i++) {
    float depth = p.y - .62 - i * .045 - .03 * sin(p.x * 3.4 + i * 2.6 - .6) +
      .012 * fractal(vec2(p.x * 14., i), 3);
    c = blend(c, blend(blend(#c4d4c8, #9cbc88, i / 2.), #e4e8b8, depth * 9.), fade(-.006, .006, depth));
  }
  c = blend(c, #3f7040, fade(.76, 1., p.y));
  c = over(over(c, at(far, p)), at(behind, p));
  c = egg(c, p, vec2(.43, .825), .078, -.5, #ecce88, 1.);
  c = egg(c, p, vec2(.28, .79), .112, .18, #8cb8c8, 0.);
  c = egg(c, p, vec2(1.05, .835), .072, .9, #9cc8b4, 2.);
  c = egg(c, p, vec2(1.37, .8), .095, -.35, #b0a4d0, 1.);
  c = egg(c, p, vec2(1.215, .78), .125, .12, #e8a0a8, 0.);
  c = over(over(c, backlit(before, p, SUN, #fff8c0 * .5)), at(near, p));
  return c + #ffe4a8 * (.4 * glow(p - SUN, .17) + .05 * bokeh(p, .09, .3, .3) * bell(p.y - .78, .1));
}`,
}
