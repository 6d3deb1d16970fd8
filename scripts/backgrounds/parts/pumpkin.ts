/** A pumpkin as a ring of lobes, seen a little from above; GLSL. */
export const pumpkin = /* glsl */ `
struct Skin {
  float cover;
  // y points down, z at the viewer.
  vec3 normal;
  // 0 in a furrow, 1 on the back of a lobe.
  float open;
  // The angle around the stalk, and the height from -1 to 1.
  vec2 place;
  bool isStalk;
};

Skin pumpkin(vec2 p, vec2 centre, vec2 size, float lean) {
  Skin skin = Skin(0., vec3(0, 0, 1), 1., vec2(0), false);
  vec2 q = turn(lean) * (p - centre) / size;
  if (length(q) > 1.6) return skin;
  float front = -9., second = -9.;
  for (float i = 0.; i < 15.; i++) {
    float angle = (i + .35 * hash(vec2(i, centre.x * 99.)).x) * 2. * PI / 15.;
    vec3 middle = .5 * vec3(sin(angle), .3 * cos(angle), cos(angle));
    vec3 radii = vec3(.5, .86 + .05 * hash(vec2(i, centre.x * 77.)).y, .5);
    vec2 u = (q - middle.xy) / radii.xy;
    float r = pow(pow(abs(u.x), 2.1) + pow(abs(u.y), 2.1), 1. / 2.1);
    skin.cover = max(skin.cover, inside((r - 1.) * size.x * .6));
    if (r > 1.03) continue;
    float bulge = sqrt(max(1. - r * r, 0.)), z = middle.z + radii.z * bulge;
    second = max(second, min(z, front));
    if (z < front) continue;
    front = z;
    skin.normal = normalize(vec3(u, bulge) + vec3(q, 0) * .4);
    skin.place = vec2(atan(q.x, max(z, .01)), q.y - .2 * z);
  }
  skin.open = fade(-.02, .06, front - second);
  float rise = -q.y - .74, across = q.x - rise * rise * .7, width = .05 + .13 * exp(-max(rise, 0.) * 9.);
  float stalk = inside((abs(across) - width) * size.x) * inside((rise - .5 + across) * size.y) *
    inside((across * across * 2. - rise - .04) * size.y);
  if (stalk > .5 || stalk > skin.cover) {
    skin = Skin(max(skin.cover, stalk), normalize(vec3(across / width, -.2, .7)),
      .7 + .3 * sin(across / width * 9.), vec2(0, -2), true);
  }
  return skin;
}`
