/** The sea's surface: deep water, turquoise shallows and surf, with waves and glints, and the borders of the zones. */

import { Color, Mesh, PlaneGeometry, ShaderMaterial, Vector2 } from 'three';
import { clamp } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import type { TileBounds } from '../../../model/types.ts';
import type { SeaContext } from '../context.ts';
import { SEA_HEAD } from '../uniforms.ts';
import { spread } from './plane.ts';
import { SWELL } from './swell.ts';
import { createWaterTiles } from './tiles.ts';

interface Water {
  /** These tiles have changed; they lie on the chart. */
  refresh(area: TileBounds): void;
  /** After the camera has been placed. */
  update(): void;
}

/**
 * Low has no waves to bend, so one cell of two triangles is enough; high has 141 by 141 corners.
 */
const CELLS: Readonly<Record<Quality, number>> = { low: 1, medium: 90, high: 140 };
/**
 * The swell reaches at most 0.9 of this, so 0.198 up or down on high.
 */
const WAVES: Readonly<Record<Quality, number>> = { low: 0, medium: 0.16, high: 0.22 };

/**
 * Color turns the hex value into linear light, in which the shader mixes; the last step of
 * FRAGMENT turns the result back for the screen.
 */
const rgb = (hex: number) => {
  const { r, g, b } = new Color(hex);
  return `vec3(${[r, g, b].map((c) => c.toFixed(5)).join(', ')})`;
};

/**
 * The swell is added after the model matrix, so it depends on the place in the world: when the
 * square moves on a step, the waves stay where they are.
 */
const VERTEX = /* glsl */ `
${SWELL}
varying vec3 vAt;
void main() {
  vec4 at = modelMatrix * vec4(position, 1.0);
  at.y += swell(at.xz);
  vAt = at.xyz;
  gl_Position = projectionMatrix * viewMatrix * at;
}`;

/**
 * Haze is mixed in last, so that far water ends in exactly uSky. The numbers in glints follow from
 * the slope of SWELL (0.5 * 0.33 = 0.165, 0.4 * 0.27 = 0.108): change both together, or the light
 * no longer fits the waves. Angles times radius give lengths along a circle, so the dashes at
 * uLock repeat every 7 units.
 */
const FRAGMENT = /* glsl */ `
${SEA_HEAD}
uniform sampler2D uTile;
uniform vec2 uPort;
uniform float uLock;
uniform float uWave;
uniform float uSpec;
varying vec3 vAt;

#ifdef GLINTS
vec3 glints(vec3 col, float r) {
  vec2 p = vAt.xz;
  float t = uTime;
  float a = 0.33 * p.x + 1.1 * t;
  float b = 0.27 * p.y - 0.9 * t;
  float c = 0.61 * (p.x + p.y) + 1.7 * t;
  vec3 n = vec3(
    -2.0 * uWave * (0.165 * cos(a) + 0.11 * cos(c)) + 0.08 * r, 1.0,
    -2.0 * uWave * (0.108 * cos(b) + 0.11 * cos(c)) + 0.05 * r);
  vec3 eye = normalize(uCam - vAt);
  vec3 middle = normalize(eye + normalize(vec3(-0.4, 0.8, 0.3)));
  // Long and thin, as wavelets are; they lie across the picture as long as nobody turns it.
  float crest = sin(8.3 * p.x + 2.6 * sin(0.83 * p.y + 0.4 * t) + 1.9 * t)
    * sin(2.1 * p.y + 2.6 * sin(0.71 * p.x - 0.3 * t) - 1.3 * t) * (0.6 + 0.4 * sin(0.21 * p.x + 0.17 * p.y + 0.5 * t));
  float glint = pow(max(dot(normalize(n), middle), 0.0), 60.0) * smoothstep(0.72, 0.98, crest);
  // The sunny side of each swell is a little lighter.
  col *= 1.0 + 1.1 * n.x - 0.8 * n.z;
  col += vec3(1.0, 0.95, 0.85) * glint * (1.0 - uNight) * 0.4 * uSpec;
  return mix(col, uSky, 0.35 * pow(1.0 - max(eye.y, 0.0), 4.0));
}
#endif

void main() {
  vec2 p = vAt.xz;
  float t = uTime;
  vec2 tile = texture2D(uTile, p / uSize).rg;
  // Beyond the chart the sea goes on, deep and without reefs.
  tile *= step(0.0, p.x) * step(0.0, p.y) * step(p.y, uSize.y);
  float sh = tile.r;
  float big = 0.5 * sin(0.045 * p.x + 1.3) * sin(0.037 * p.y) + 0.5;
  vec3 col = mix(${rgb(0x186c8c)}, ${rgb(0x2a93ac)}, 0.45 * big);
  col = mix(col, ${rgb(0x5cc8c4)}, smoothstep(0.02, 0.85, sh));

  float r = sin(1.3 * p.x + 1.6 * t + sin(0.7 * p.y)) * sin(1.1 * p.y - 1.2 * t + sin(0.5 * p.x));
  // From afar ripples would look woven.
  r *= uSpec * uSpec;
  col *= 1.0 + 0.06 * r;

  float foam = smoothstep(0.72, 0.93, sh) * (0.55 + 0.45 * sin(2.2 * t - 26.0 * sh + 0.2 * p.x))
    + tile.g * (0.5 + 0.5 * sin(3.0 * t + p.y))
    + smoothstep(0.9, 0.995, sh) * (0.45 + 0.35 * sin(1.6 * t + 0.9 * p.x + 0.7 * p.y));
  col = mix(col, vec3(0.93, 0.97, 0.98), 0.6 * clamp(foam, 0.0, 1.0));
  #ifdef GLINTS
  col = glints(col, r);
  #endif

  vec2 from = p - uPort;
  float d = length(from);
  float a = atan(from.y, from.x);
  col = mix(col, 0.55 * col + vec3(0.03, 0.03, 0.06), 0.85 * smoothstep(uLock - 3.0, uLock + 6.0, d));
  float dots = (1.0 - smoothstep(0.06, 0.28, abs(d - 160.0)))
    * (1.0 - smoothstep(0.1, 0.2, abs(fract(160.0 * a / 2.6) - 0.5)));
  col = mix(col, vec3(0.92, 0.94, 0.9), 0.2 * dots * smoothstep(45.0, 110.0, uCam.y));
  float dash = (1.0 - smoothstep(0.25, 0.9, abs(d - uLock))) * step(0.45, fract(uLock * a / 7.0));
  col = mix(col, vec3(0.95, 0.45, 0.35), 0.7 * dash);

  col = col * mix(1.0, 0.32, uNight) + vec3(0.02, 0.04, 0.09) * uNight * 0.5;
  col = mix(col, ${rgb(0x9fb0bc)} * mix(1.0, 0.1, uNight), 0.18 * unexplored(p));
  gl_FragColor = vec4(mix(col, uSky, haze(p)), 1.0);
  #include <colorspace_fragment>
}`;

/** A square of side 1 whose corners lie close together in the middle, where the waves are seen. */
function sheet(cells: number): PlaneGeometry {
  const shape = new PlaneGeometry(1, 1, cells, cells);
  const { position } = shape.attributes;
  // The rim stays in place, as 0.5 * (0.1 + 0.9) is 0.5, while 0.25 moves in to 0.1375. Around the
  // middle the corners lie about ten times as close as in an even sheet.
  const bent = (at: number) => at * (0.1 + 1.8 * Math.abs(at));
  for (let i = 0; i < position!.count; i++) position!.setXY(i, bent(position!.getX(i)), bent(position!.getY(i)));
  // Bending works on x and y, so the sheet is laid flat only afterwards.
  return shape.rotateX(-Math.PI / 2);
}

export function createWater(ctx: SeaContext): Water {
  const { quality, grid, centre, lockRadius, view } = ctx;
  const tiles = createWaterTiles(grid);
  const own = {
    uTile: { value: tiles.texture },
    uPort: { value: new Vector2(centre.x, centre.y) },
    uLock: { value: lockRadius },
    uSpec: { value: 1 },
  };
  // The spread copies the record but not the holders in it, so a value set on ctx.uniforms reaches
  // this material too. Replacing a whole holder there would cut the link.
  const material = new ShaderMaterial({
    name: 'sea',
    ...(quality !== 'low' && { defines: { GLINTS: '' } }),
    uniforms: { ...ctx.uniforms, ...own },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    toneMapped: false,
  });
  const surface = new Mesh(sheet(CELLS[quality]), material);
  surface.frustumCulled = false;
  surface.renderOrder = -2;
  ctx.stage.scene.add(surface);
  return {
    refresh: tiles.refresh,
    update() {
      spread(ctx, surface);
      // Full height up to a distance of 50, half at 100, and never under 0.3 of it. The holder is
      // shared, so whatever rides the swell through onSwell keeps to the same height.
      ctx.uniforms.uWave.value = WAVES[quality] * clamp(50 / view.dist, 0.3, 1);
      // At a distance of 90 this is 0.5; the shader squares it for ripples, which leaves them a
      // quarter of their strength.
      own.uSpec.value = clamp(45 / view.dist, 0.15, 1);
    },
  };
}
