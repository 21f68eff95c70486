/** Battlefields at sea: open water, or an island that a fleet lands on. */

import { type Group, type Mesh, MeshLambertMaterial } from 'three';
import { hook, inject } from '../../../core/material.ts';
import { MinStd } from '../../../core/random.ts';
import { CELL } from '../batches/squads.ts';
import { addProps, blend, type FieldOptions, layGround, type Painter, type Rgb, rgb } from './ground.ts';
import { camp, reef, wreck } from './island.ts';
import { isles } from './isles.ts';
import { planter } from './scenery.ts';

const DEEP = rgb(0x1d5a86);
const MID = rgb(0x2b7fae);
const SHALLOW = rgb(0x5fc0c8);
const SAND = rgb(0xe2cf96);
const DUNE = rgb(0xcdb67a);
const GRASS = rgb(0x7aa84e);

/** The height of an island. Soldiers, craters and marks lie at 0: more sand would bury them. */
const BEACH = 0.02;

const glsl = (colour: Rgb) => `vec3(${colour.map((part) => part.toFixed(4)).join(', ')})`;

/**
 * Water heaves by `aWave`, the less the nearer it is to a shore, where it ends in surf; on land that is below 0. The
 * shore runs between the ground's corners, whose colours would make steps of it. Water glitters on its crests, and
 * where the eye meets it at a slant it shows the sky.
 */
function waterMaterial(time: { value: number }, low: boolean): MeshLambertMaterial {
  const material = new MeshLambertMaterial({ vertexColors: true, flatShading: true, name: 'battle water' });
  return hook(material, `battle water ${low}`, (shader) => {
    shader.uniforms.uWT = time;
    const sea = 'uniform float uWT;\nvarying vec3 vSea;';
    const head = inject(shader.vertexShader, '#include <common>', `attribute float aWave;\n${sea}`);
    shader.vertexShader = inject(
      head,
      '#include <begin_vertex>',
      `transformed.y += max(0.0, aWave)
        * (0.09 * sin(0.45 * position.x + 1.3 * uWT) + 0.07 * cos(0.38 * position.z - 1.1 * uWT));
      vSea = vec3(position.xz, aWave);`,
    );
    // Farther from the shore than this, no face of the ground has corners on both sides of it.
    const near = low ? 0.45 : 0.22;
    const code = inject(
      inject(shader.fragmentShader, '#include <common>', sea),
      '#include <color_fragment>',
      `vec3 shallows = mix(${glsl(SHALLOW)}, ${glsl(MID)}, clamp(1.5 * vSea.z, 0.0, 1.0));
      vec3 beach = ${glsl(blend(SAND, DUNE, 0.3))} * mix(0.82, 1.0, smoothstep(0.0, -0.06, vSea.z));
      vec3 coast = mix(beach, shallows, smoothstep(-0.004, 0.004, vSea.z));
      diffuseColor.rgb = mix(coast, diffuseColor.rgb, smoothstep(${near}, ${1.5 * near}, abs(vSea.z)));`,
    );
    shader.fragmentShader = code;
    if (low) return;
    // Before the light falls on it, so that sky and surf are as dark as the night.
    shader.fragmentShader = inject(
      code,
      '#include <normal_fragment_maps>',
      `vec2 drift = vSea.xy + 0.25 * sin(0.8 * vSea.yx + vec2(0.7, -0.5) * uWT);
      float row = 2.1 * drift.y + 0.45 * sin(1.1 * drift.x) - 0.4 * uWT;
      float stroke = smoothstep(0.6, 1.0, sin(1.4 * drift.x + 2.4 * floor(row / 6.2832)));
      float crest = stroke * smoothstep(1.0 - 0.03 * stroke, 1.0, sin(row));
      float far = smoothstep(90.0, 30.0, length(vViewPosition));
      float surf = 0.07 + 0.04 * sin(0.9 * uWT + 0.5 * vSea.x) + 0.03 * sin(1.3 * vSea.y);
      float foam = 0.4 * far * max(0.0, vSea.z) * crest
        + 0.7 * smoothstep(0.004, 0.02, vSea.z) * smoothstep(surf + 0.02, surf, vSea.z);
      diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.85, 0.95, 0.97), foam);
      float slant = 1.0 - clamp(dot(normalize(vViewPosition), normal), 0.0, 1.0);
      diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.57, 0.75, 0.93), 0.5 * slant * slant * slant);`,
    );
  });
}

export function* buildWaterField(
  group: Group,
  { cols, rows, low = false, seed = 9, terrain, seaBg }: FieldOptions,
): Generator<void, Mesh> {
  const [fx, fz] = [(rows * CELL) / 2 + 2, (cols * CELL) / 2 + 2];
  const island = terrain === 'island';
  // The island lies towards its defenders: in front of it the fleet needs water.
  const middle = 3 * CELL;
  const half = fx - 1.5 * CELL;
  /** 1 on the shore, less on land. */
  const shore = (x: number, z: number) => {
    if (!island) return 2;
    const ix = x - middle;
    const [a, b] = [ix / (half + 4), z / (fz + 3)];
    return (a ** 6 + b ** 6) ** (1 / 6) + 0.05 * Math.sin(5 * Math.atan2(z, ix));
  };

  const paint: Painter = (x, z) => {
    const n = (Math.sin(0.21 * x) * Math.cos(0.17 * z) + Math.sin(0.09 * (x - z))) * 0.25 + 0.5;
    const r = shore(x, z);
    if (!island) return [-0.12, blend(blend(MID, DEEP, Math.min(1, Math.hypot(x / 60, z / 50))), SHALLOW, 0.18 * n)];
    if (r >= 1) {
      const k = Math.min(1, 3 * (r - 1));
      return [
        -0.12 * Math.min(1, 6 * (r - 1)),
        blend(blend(SHALLOW, MID, k), DEEP, Math.max(0, Math.min(1, 0.8 * (r - 1.3)))),
      ];
    }
    let colour: Rgb = blend(SAND, DUNE, 0.6 * n);
    if (r < 0.55 && (x - middle > 0.6 * half || Math.abs(z) > 0.9 * fz)) colour = blend(colour, GRASS, 0.5);
    return [BEACH * Math.min(1, 6 * (1 - r)), colour];
  };

  const waterT = { value: 0 };
  const ground = yield* layGround(group, {
    size: [220, 160],
    segments: low ? [60, 44] : [120, 88],
    paint,
    material: waterMaterial(waterT, low),
    wave: (out, at, x, _, z) => {
      out[at] = Math.max(-1, Math.min(1, 2 * (shore(x, z) - 1)));
    },
  });
  ground.userData.waterT = waterT;

  const dice = new MinStd(seed);
  const draw = () => dice.unit();
  yield* addProps(group, function* (p) {
    const plant = planter(p);
    if (island) {
      // Its feet are deep in the sand.
      camp(p.frame([0, BEACH - 0.25, 0]), draw, Math.min(fx - 1, middle + 0.85 * half), fz);
      wreck(p, draw, middle - half - 1.5, 0.75 * fz);
      reef(p, plant, draw, { middle, half, fz, low });
      yield;
    }
    isles(p, plant, draw, { fx, fz, low }, seaBg);
  });
  return ground;
}
