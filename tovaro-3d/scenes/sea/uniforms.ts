/** What the shaders of water and clouds have in common: each value is set once a frame, for all of them. */

import { Color, type DataTexture, Vector2, Vector3 } from 'three';
import { FOG_SPAN } from './fog/pieces.ts';
import type { SeaSummary } from './summary.ts';

/** Most places around which the clouds part. */
export const CLEARINGS = 8;

export type SeaUniforms = ReturnType<typeof createUniforms>;

export const createUniforms = ({ width, height }: SeaSummary, fog: DataTexture) => ({
  /** Server seconds, wrapped. */
  uTime: { value: 0 },
  /** 0 by day, 1 by night. */
  uNight: { value: 0 },
  /** Sky at the horizon: the very colour that far water fades into. */
  uSky: { value: new Color(0xbfe0ee) },
  uCam: { value: new Vector3() },
  /** Distances at which the haze begins, and hides all. */
  uHaze: { value: new Vector2(80, 260) },
  /** The height of the waves. */
  uWave: { value: 0 },
  /** The chart's size in tiles. */
  uSize: { value: new Vector2(width, height) },
  /** Red is 1 where nobody has been. */
  uFog: { value: fog },
  uFogOn: { value: 1 },
  /** Places around which the clouds part: x, z, radius; none has radius 0. */
  uClear: { value: Array.from({ length: CLEARINGS }, () => new Vector3()) },
});

/** Declares the values above, and what follows from them at a point of the water. */
export const SEA_HEAD = /* glsl */ `
uniform float uTime;
uniform float uNight;
uniform vec3 uSky;
uniform vec3 uCam;
uniform vec2 uHaze;
uniform vec2 uSize;
uniform sampler2D uFog;
uniform float uFogOn;
uniform vec3 uClear[${CLEARINGS}];

/** How unexplored it is there, 0 to 1. Nothing hides the mainland in the east: towards it the clouds thin out. */
float unexplored(vec2 p) {
  if (uFogOn < 0.5 || p.x >= uSize.x) return 0.0;
  float f = texture2D(uFog, p / ${FOG_SPAN}.0).r * smoothstep(0.0, 16.0, uSize.x - p.x);
  for (int i = 0; i < ${CLEARINGS}; i++) {
    float r = uClear[i].z;
    if (r > 0.0) f *= smoothstep(0.55 * r, r, distance(p, uClear[i].xy));
  }
  return f;
}

/** How much of the sky's colour a point takes on, 0 to 1. */
float haze(vec2 p) {
  return smoothstep(uHaze.x, uHaze.y, distance(p, uCam.xz));
}
`;
