/** What every shader has: noise, blends, light, and ways to read a drawing. */
export const basics = /* glsl */ `
const float PI = 3.14159265;

vec2 hash(vec2 cell) {
  uvec2 v = uvec2(ivec2(floor(cell)) + 40000);
  uint h = v.x * 1597334677u ^ v.y * 3812015801u;
  h = (h ^ h >> 15) * 2246822519u;
  h ^= h >> 13;
  return vec2(int(h & 65535u), int(h >> 16)) / 65535.;
}

mat2 turn(float angle) { return mat2(cos(angle), sin(angle), -sin(angle), cos(angle)); }

// Roughly from -1 to 1.
float noise(vec2 p) {
  vec2 f = fract(p), i = floor(p), u = f * f * f * (f * (f * 6. - 15.) + 10.), e = vec2(1, 0);
  return 3.2 * mix(
    mix(dot(hash(i) - .5, f), dot(hash(i + e) - .5, f - e), u.x),
    mix(dot(hash(i + e.yx) - .5, f - e.yx), dot(hash(i + 1.) - .5, f - 1.), u.x), u.y);
}

float fractal(vec2 p, int octaves) {
  float sum = 0., weight = .55;
  for (int i = 0; i < octaves; i++, weight *= .5) {
    sum += weight * noise(p);
    p = mat2(1.6, 1.2, -1.2, 1.6) * p + 7.3;
  }
  return sum;
}

// The distances to the nearest and the second nearest of scattered points.
vec2 cells(vec2 p) {
  vec2 nearest = vec2(9);
  for (int i = 0; i < 9; i++) {
    vec2 cell = floor(p) + vec2(i % 3 - 1, i / 3 - 1);
    float d = distance(p, cell + hash(cell));
    nearest = vec2(min(d, nearest.x), min(max(d, nearest.x), nearest.y));
  }
  return nearest;
}

// 0 at a and 1 at b, whichever is the greater.
float fade(float a, float b, float x) { return smoothstep(0., 1., (x - a) / (b - a)); }
float bell(float x, float width) { return exp(-x * x / (width * width)); }
float inside(float d) { return fade(PIXEL, -PIXEL, d); }
float box(vec2 p, vec2 size, float radius) {
  vec2 q = abs(p) - size + radius;
  return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - radius;
}
float glow(vec2 offset, float radius) { return exp(-length(offset) / radius); }

// Paint mixes as the eye sees it; only light adds in linear terms.
vec3 blend(vec3 a, vec3 b, float t) {
  vec3 c = mix(sqrt(max(a, 0.)), sqrt(max(b, 0.)), clamp(t, 0., 1.));
  return c * c;
}

// A smooth curve from the first colour at 0 to the last at 1.
vec3 ramp(float t, vec3 a, vec3 b, vec3 c, vec3 d, vec3 e) {
  t *= 4.;
  vec4 w = vec4(bell(t, .75), bell(t - 1., .75), bell(t - 2., .75), bell(t - 3., .75));
  float last = bell(min(t, 5.) - 4., .75);
  vec3 mixed = (w.x * sqrt(a) + w.y * sqrt(b) + w.z * sqrt(c) + w.w * sqrt(d) + last * sqrt(e)) /
    (dot(w, vec4(1)) + last);
  return mixed * mixed;
}

vec4 decode(vec4 texel) { return vec4(pow(texel.rgb / max(texel.a, 1e-4), vec3(2.2)), texel.a); }
vec4 at(sampler2D drawing, vec2 p) { return decode(textureLod(drawing, p / vec2(1.6, 1), 0.)); }
vec3 over(vec3 c, vec4 layer) { return blend(c, layer.rgb, layer.a); }
vec4 hazed(vec4 layer, vec3 haze, float amount) { return vec4(blend(layer.rgb, haze, amount), layer.a); }

vec4 blurred(sampler2D drawing, vec2 p, float radius) {
  vec4 sum = vec4(0);
  float level = log2(max(radius * .55 / PIXEL, 1.));
  for (float i = .5; i < 10.; i++) {
    vec2 offset = radius * sqrt(i / 10.) * vec2(cos(i * 2.4), sin(i * 2.4));
    sum += textureLod(drawing, (p + offset) / vec2(1.6, 1), level);
  }
  return decode(sum / 10.);
}

// A drawing of lamps or sparks, with the halo that air and lens give them.
vec3 shine(sampler2D drawing, vec2 p, float halo) {
  vec4 core = at(drawing, p), near = blurred(drawing, p, halo * .25), far = blurred(drawing, p, halo);
  return core.rgb * core.a * core.a * 1.5 + near.rgb * near.a * .3 + far.rgb * far.a * .3;
}

// A drawing against the sun: mottled, and bright along the edges that face it.
vec4 backlit(sampler2D drawing, vec2 p, vec2 sun, vec3 light) {
  vec4 layer = at(drawing, p);
  if (layer.a == 0.) return layer;
  float rim = max(layer.a - blurred(drawing, p + normalize(sun - p) * .003, .003).a, 0.);
  layer.rgb *= 1. + .16 * fractal(p * 45., 3);
  layer.rgb += rim * light * (layer.rgb + .3) * (.4 + glow(p - sun, .5));
  return layer;
}

// How dark it is beside a drawing that lies on a table: crisp where it touches, softer further off.
float shadow(sampler2D drawing, vec2 p, vec2 reach) {
  float sum = 0.;
  for (float i = .1; i < 1.; i += .28) sum += blurred(drawing, p - reach * i,
    length(reach) * (.12 + i * .5)).a;
  return sum / 4.;
}

// Scattered lights out of focus, on a grid of this spacing.
float bokeh(vec2 p, float spacing, float share, float softness) {
  p = turn(.5) * p / spacing;
  float sum = 0.;
  for (int i = 0; i < 4; i++) {
    vec2 cell = floor(p - .5) + vec2(i % 2, i / 2), lot = hash(cell + 91.);
    float d = distance(p, cell + hash(cell)) / (.2 + .22 * lot.y);
    sum += step(lot.x, share) * fade(1. + softness * .15, 1. - softness, d) * (.75 + .25 * d) *
      (.15 + lot.x / share);
  }
  return sum;
}`
