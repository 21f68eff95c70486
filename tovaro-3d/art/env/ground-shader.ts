/** The shader code that colours ground by its place in the world, so that patterns run on over every border. */

/**
 * `quilAtlas` looks up a pattern, `quilGround` colours any kind of ground. The material around them declares
 * `uNightG` and `uSkyC`.
 */
export const GROUND_GLSL = /* glsl */ `
uniform sampler2D uAtlas;
uniform sampler2D uN;
uniform float uTime;

float quilBlock(vec2 p) {
  return fract(sin(dot(p, vec2(127.1, 311.7))) * 43758.5453);
}

// Waves along both kinds of tile edges: how far ground reaches over the edge at this place.
vec2 quilWaves(vec2 w, vec2 line) {
  return 0.13 * sin(2.9 * w.yx + 4.1 * line) + 0.08 * sin(7.3 * w.yx + 2.7 * line);
}

// One cell of the atlas covers 4 x 4 tiles; each such block mirrors or turns it, so that no repetition shows.
vec3 quilAtlas(int k, vec2 w) {
  vec2 q = w / 4.0;
  vec2 f = fract(q);
  vec2 dq = dFdx(q);
  vec2 dr = dFdy(q);
  bool laid = k == 1 || k == 3 || k == 8 || k == 12 || k == 13;
  // The patterns go on beyond their cells, so blocks of loose ground can meet along waves.
  float h = quilBlock(floor(laid ? q : q + quilWaves(w, floor(q + 0.5))));
  if (k == 1 || k == 8 || k == 13) {
    // Courses and joints must meet at the block's edges.
    if (h > 0.5) f.x = 1.0 - f.x;
  } else if (k != 3 && k != 12) {
    if (h > 0.5) f.x = 1.0 - f.x;
    if (fract(7.0 * h) > 0.5) f.y = 1.0 - f.y;
    if (fract(13.0 * h) > 0.5) {
      f = f.yx;
      dq = dq.yx;
      dr = dr.yx;
    }
  }
  // Half a texel of the mipmap in use stays free at the cell's edge, or the neighbouring cells would shine in.
  float edge = clamp(sqrt(max(dot(dq, dq), dot(dr, dr))), 0.004, 0.5);
  f = clamp(f, edge, 1.0 - edge);
  vec2 cell = vec2(float(k % 4), float(k / 4 + 1));
  vec2 uv = (cell + f * vec2(1.0, -1.0)) / 4.0;
  return textureGrad(uAtlas, uv, dq / 4.0, dr / 4.0).rgb;
}

// Soft ground runs over the edges of its tiles. Which kind lies here, by the tile's own and those next to it.
int quilSoft(int code, vec2 w) {
  vec2 line = floor(w + 0.5);
  vec2 past = w - line;
  vec2 reach = quilWaves(w, line);
  int next = 0;
  if (past.x > 0.0 ? past.x < reach.x : past.x > reach.x) next = code >> (past.x > 0.0 ? 4 : 8);
  else if (past.y > 0.0 ? past.y < reach.y : past.y > reach.y) next = code >> (past.y > 0.0 ? 12 : 16);
  next &= 15;
  return next > 0 ? next : code & 15;
}

vec3 quilWater(vec2 w, vec3 c) {
  vec2 p = w * 1.5707963;
  float wave = 0.5 * sin(3.0 * p.x + 1.5 * sin(2.0 * p.y)) + 0.5 * sin(5.0 * p.y + p.x);
  float v = 0.92 + 0.07 * wave + 0.06 * (texture(uN, w * 0.25).b - 0.5);
  c = mix(c * pow(vec3(0.361, 0.588, 0.667) * v, vec3(2.2)), uSkyC, 0.25);
  // Without a bright sky to mirror it lies darker than the land.
  c *= 1.0 - 0.55 * uNightG;
  float glint = smoothstep(0.8, 0.96, texture(uN, w * 0.11 + uTime * vec2(0.012, 0.009)).g);
  return c + vec3(0.2, 0.24, 0.26) * glint * (1.0 - 0.7 * uNightG);
}

vec3 quilGround(int k, vec2 w, vec3 c) {
  if (k <= 0) return c;
  return k == 4 ? quilWater(w, c) : c * quilAtlas(k, w);
}
`;

/** Hands the place in the world to the fragment stage; `place` is its varying. */
export const worldPlace = (place: string) => /* glsl */ `
  vec4 quilPlace = vec4(transformed, 1.0);
  #ifdef USE_INSTANCING
    quilPlace = instanceMatrix * quilPlace;
  #endif
  ${place} = (modelMatrix * quilPlace).xz;
`;
