/** Buoys, fish and their splashes at the fishing grounds, and the wrecks. */

import {
  AdditiveBlending,
  type BufferGeometry,
  Color,
  ConeGeometry,
  DoubleSide,
  Float32BufferAttribute,
  type Material,
  type Matrix4,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  RingGeometry,
} from 'three';
import { shipMaterial } from '../../../art/war/ships/shapes.ts';
import { InstancePool } from '../../../core/instances.ts';
import { plainMaterial, shapeOf } from '../../../core/pieces.ts';
import { hash1 } from '../../../core/random.ts';
import { cone, cylinder, sphere } from '../../../core/shapes.ts';
import type { SeaContext } from '../context.ts';
import { wreckShape } from '../ships/shapes.ts';
import { onSwell } from '../water/swell.ts';

interface Markers {
  update(dt: number): void;
}

const BUOYS = 8;
const SHADOWS = 3;
/** The share of a period in which the fish is in the air, and that of its splash. */
const AIRBORNE = 0.22;
const SPLASH = 0.25;

const buoy = () =>
  shapeOf((pieces) => {
    pieces.place(sphere(10, 7), 0xf07a2a, [0, 0.12, 0], [0.32, 0.3, 0.32]);
    pieces.place(cylinder(10), 0xf2f2ee, [0, 0.13, 0], [0.33, 0.07, 0.33]);
    pieces.place(cylinder(6), 0xf2f2ee, [0, 0.38, 0], [0.05, 0.3, 0.05]);
    pieces.place(cone(4), 0xd8402a, [0.09, 0.47, 0], [0.12, 0.18, 0.02], [0, 0, -Math.PI / 2]);
  });

const shadow = () =>
  shapeOf((pieces) => {
    pieces.place(sphere(8, 4), 0xffffff, [0, 0, 0], [0.9, 0.03, 0.3]);
    pieces.place(cone(4), 0xffffff, [-0.52, 0, 0], [0.3, 0.3, 0.03], [Math.PI / 2, 0, -Math.PI / 2]);
  });

/** Brightest half-way between its edges, as ripples are. */
function ripple(): BufferGeometry {
  const SIDES = 24;
  const shape = new RingGeometry(0.62, 1, SIDES, 2).rotateX(-Math.PI / 2);
  const light = [0, 1, 0].flatMap((bright) => Array<number>(3 * (SIDES + 1)).fill(bright));
  return shape.setAttribute('color', new Float32BufferAttribute(light, 3));
}

export function createMarkers(ctx: SeaContext): Markers {
  const { summary, stage, low } = ctx;
  const { spots, wrecks } = summary;
  const flat = { transparent: true, depthWrite: false, side: DoubleSide };

  function pool(shape: BufferGeometry, material: Material, order = 0, tinted = false): InstancePool {
    const made = new InstancePool(shape, material, { tinted });
    made.mesh.renderOrder = order;
    stage.scene.add(made.mesh);
    return made;
  }
  const buoys = pool(buoy(), plainMaterial);
  const shadows = pool(shadow(), onSwell(ctx, new MeshBasicMaterial({ color: 0x0f3a4a, opacity: 0.5, ...flat })), 1);
  const fish = pool(new ConeGeometry(0.16, 0.7, 6).rotateX(Math.PI / 2), new MeshBasicMaterial({ color: 0xf0d070 }));
  const light = { vertexColors: true, blending: AdditiveBlending, fog: false, ...flat };
  const splashes = pool(ripple(), onSwell(ctx, new MeshBasicMaterial(light)), 2, true);
  const shine = new Color();

  const sunk = wrecks.map(({ x, y, zone }, i) => {
    const wreck = new Mesh(wreckShape(zone === 'sea_near' ? 'small' : 'big', low), shipMaterial);
    wreck.position.set(x + 0.5, 0, y + 0.5);
    wreck.rotation.y = 6.28 * hash1(i, 9);
    stage.scene.add(wreck);
    return { wreck, x, y };
  });

  const spot = new Object3D();
  const push = (to: InstancePool, x: number, y: number, z: number, size: number, tint?: Color): void => {
    spot.position.set(x, y, z);
    spot.scale.setScalar(size);
    spot.updateMatrix();
    to.push(spot.matrix as Matrix4, tint);
  };

  function around(x: number, z: number, t: number): void {
    spot.rotation.set(0, 0, 0);
    for (let k = 0; k < BUOYS; k++) {
      const a = (k * Math.PI) / 4 + (low ? 0 : 0.05 * t);
      push(buoys, x + 2.6 * Math.cos(a), low ? 0 : 0.07 * Math.sin(1.5 * t + k), z + 2.6 * Math.sin(a), 1.7);
    }
    for (let k = 0; k < (low ? 0 : SHADOWS); k++) {
      const way = k % 2 ? 1 : -1;
      const a = t * (0.4 + 0.13 * k) * way + 2 * k;
      const r = 1 + 0.5 * k;
      spot.rotation.y = -a - (way * Math.PI) / 2;
      push(shadows, x + r * Math.cos(a), 0.12, z + r * Math.sin(a), 0.7);
    }
  }

  /** Fish jump under the fog, too: grounds can be spotted from afar. */
  function jump(i: number, x: number, z: number, t: number): void {
    const period = 3.5 + 0.7 * (i % 3);
    const time = t + 1.3 * i;
    const q = (time % period) / period;
    const a = 2.1 * i + 1.7 * Math.floor(time / period);
    const [cx, cz] = [x + 1.2 * Math.cos(a), z + 1.2 * Math.sin(a)];
    const [ux, uz] = [Math.cos(a + 1.57), Math.sin(a + 1.57)];
    if (q < AIRBORNE) {
      const k = q / AIRBORNE;
      spot.rotation.set(-0.9 * Math.cos(Math.PI * k), Math.atan2(ux, uz), 0, 'YXZ');
      push(fish, cx + 2 * (k - 0.5) * ux, 1.3 * Math.sin(Math.PI * k), cz + 2 * (k - 0.5) * uz, 1);
      spot.rotation.order = 'XYZ';
      return;
    }
    const s = (q - AIRBORNE) / SPLASH;
    if (s >= 1) return;
    spot.rotation.set(0, 0, 0);
    // It is gone before it is wide.
    shine.setScalar(0.4 * (1 - s) * (1 - 0.7 * ctx.night));
    push(splashes, cx + ux, 0.16, cz + uz, 0.35 + 0.95 * s, shine);
  }

  return {
    update() {
      const { fog } = ctx.layers;
      const pools = [buoys, shadows, fish, splashes];
      for (const one of pools) one.begin();
      for (const [i, { x, y }] of spots.entries()) {
        if (fog.lit(x, y)) around(x + 0.5, y + 0.5, ctx.seconds);
        jump(i, x + 0.5, y + 0.5, ctx.seconds);
      }
      for (const one of pools) one.end();
      for (const { wreck, x, y } of sunk) wreck.visible = fog.lit(x, y);
    },
  };
}
