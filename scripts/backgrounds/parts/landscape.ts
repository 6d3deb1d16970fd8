/** Sky and land, as GLSL. */
export const landscape = /* glsl */ `
float stars(vec2 p) {
  float sum = 0.;
  for (float size = 1.; size < 4.; size++) {
    vec2 q = turn(size) * p * 90. / (size * size), lot = hash(q + 17.);
    float d = distance(fract(q), .15 + .7 * hash(q)) * size * size / 90.;
    sum += bell(d, .0004 + .00016 * size) * pow(lot.x, 7.) * size * .45;
  }
  return sum;
}

// Thin cloud that flattens towards the horizon, from 0 to 1.
float clouds(vec2 p, float horizon, float seed) {
  float height = max(horizon - p.y, 0.) + .14;
  vec2 q = vec2((p.x - .8) * .7, 1.5) / height + seed;
  q += .35 * fractal(q * 1.3, 3);
  return fade(0., .75, fractal(q * vec2(.8, 1.5), 6));
}

vec3 sunlight(vec2 offset, float radius, vec3 color) {
  float disc = fade(radius * 1.12, radius * .88, length(offset));
  return color * (disc * 3. + glow(offset, radius * 1.6) * 1.1 + glow(offset * vec2(.6, 1), .16) * .35);
}

// A line of peaks, roughly from -0.5 to 0.5.
float ridge(float x, float seed) {
  float sum = -.5, weight = .55;
  for (int i = 0; i < 8; i++, weight *= .46, x *= 2.07) {
    sum += weight * (1. - 1.5 * abs(noise(vec2(x, seed + float(i) * 5.37))));
  }
  return sum;
}

// Lays a range over what is behind it: dark along the crest, in mist at the foot.
vec3 range(vec3 c, vec2 p, float y, float height, float seed, vec3 color, vec3 mist) {
  if (p.y < y - height) return c;
  float depth = p.y - y + height * ridge(p.x * .22 / height, seed);
  if (depth < -PIXEL) return c;
  float woods = fractal(p * vec2(1.6, 2.6) / height + seed, 6) * fade(.03, .14, height);
  float fog = fade(-.5, 1.25, (p.y - y) / height + .3 * fractal(p * vec2(3, 12) + seed, 4));
  return blend(c, blend(color * (1. + .11 * woods), mist, fog * .85), inside(-depth));
}

// How much of the pixel is covered by a wood of firs that stands on y.
float firLine(vec2 p, float y, float height, float seed) {
  float cover = inside(y - p.y), spacing = height * .16;
  if (cover == 1. || p.y < y - height * 1.2) return cover;
  float ragged = 1. + .45 * noise(p * vec2(3, 34) / height);
  for (float i = -2.; i <= 2.; i++) {
    float index = floor(p.x / spacing) + i;
    vec2 lot = hash(vec2(index, seed));
    float below = p.y - y + height * (.35 + .75 * lot.y * lot.y);
    cover = max(cover, inside(abs(p.x - (index + lot.x) * spacing) - below * .2 * ragged) * inside(-below));
  }
  return cover;
}`

/** Follows a `vec3 scene(vec2 p)`, and gives it a sheet of water that mirrors it. */
export const water = /* glsl */ `
vec3 sceneWithWater(vec2 p, float shore, float wind, vec3 deep) {
  float depth = p.y - shore;
  if (depth < 0.) return scene(p);
  vec2 surface = vec2(p.x - .8, 1.6) / (depth + .07);
  float swell = fractal(surface * vec2(2.2, 4.5), 4);
  vec2 mirrored = vec2(p.x + wind * depth * .05 * noise(surface * vec2(3, 9)),
    shore - depth + swell * wind * (depth * .22 + .003));
  vec3 sum = vec3(0);
  float jitter = hash(gl_FragCoord.xy + 5.).x;
  for (float i = 0.; i < 6.; i++) {
    sum += scene(vec2(mirrored.x, min(mirrored.y + ((i + jitter) / 6. - .5) * wind * (depth * .12 + .004),
      shore - PIXEL)));
  }
  return blend(sum / 6., deep, .16 + depth * 1.5 + swell * wind * .08);
}`
