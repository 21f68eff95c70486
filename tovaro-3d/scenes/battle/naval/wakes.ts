/** Wakes, and the foam that bows throw up. */

import { type BufferGeometry, type Group, MeshBasicMaterial, Object3D, PlaneGeometry, RingGeometry } from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { canvasTexture } from '../../../core/label.ts';
import { approach } from '../../../core/motion.ts';
import { sharedShape } from '../../../core/shapes.ts';
import type { BattleContext } from '../context.ts';
import { sunken } from './ship.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Wakes extends NavalPart {
  readonly trails: InstancePool;
  readonly bows: InstancePool;
}

/** White behind the ship, and fading to its end and sides. */
function paint(g: CanvasRenderingContext2D): void {
  const { width, height } = g.canvas;
  const along = g.createLinearGradient(0, height, 0, 0);
  along.addColorStop(0, 'rgba(255,255,255,0.95)');
  along.addColorStop(0.35, 'rgba(240,250,255,0.55)');
  along.addColorStop(1, 'rgba(240,250,255,0)');
  g.fillStyle = along;
  g.fillRect(0, 0, width, height);
  const across = g.createLinearGradient(0, 0, width, 0);
  for (const [at, cut] of [
    [0, 1],
    [0.3, 0],
    [0.7, 0],
    [1, 1],
  ] as const)
    across.addColorStop(at, `rgba(0,0,0,${cut})`);
  g.globalCompositeOperation = 'destination-out';
  g.fillStyle = across;
  g.fillRect(0, 0, width, height);
}

/** One unit long to the back, and wider there. */
function spread(): BufferGeometry {
  const shape = new PlaneGeometry(1, 1, 2, 4).rotateX(-Math.PI / 2).translate(0, 0, -0.5);
  const at = shape.getAttribute('position');
  for (let i = 0; i < at.count; i++) at.setX(i, at.getX(i) * (0.6 - 0.8 * at.getZ(i)));
  return shape;
}
const trail = () => sharedShape('battle wake', spread);
/** A crescent of radius 1 around the bow, open to the front. */
const crescent = (): BufferGeometry =>
  sharedShape('bow foam', () => new RingGeometry(0.6, 1, 16, 1, 0.15 * Math.PI, 0.7 * Math.PI).rotateX(-Math.PI / 2));

export function createWakes(group: Group, _ctx: BattleContext): Wakes {
  const material = new MeshBasicMaterial({
    map: shared(canvasTexture(32, 128, paint)),
    transparent: true,
    opacity: 0.8,
    depthWrite: false,
    fog: false,
  });
  const pool = (shape: BufferGeometry) => {
    const made = new InstancePool(shape, material);
    made.mesh.renderOrder = 2;
    group.add(made.mesh);
    return made;
  };
  const [trails, bows] = [pool(trail()), pool(crescent())];
  return {
    trails,
    bows,
    clear() {},
    renew() {},
    dispose() {
      trails.dispose();
      bows.dispose();
      material.map?.dispose();
      material.dispose();
    },
  };
}

const foam = new Object3D();

export function drawWakes({ ctx, ships, wakes }: NavalState, t: number, dt: number): void {
  const { trails, bows } = wakes;
  trails.begin();
  bows.begin();
  for (const ship of ships.values()) {
    const { pos, last, yaw, look, phase } = ship;
    const speed = Math.hypot(pos.x - last.x, pos.z - last.z) / Math.max(0.001, dt);
    last.copy(pos);
    ship.speed += (Math.min(4, speed) - ship.speed) * approach(2, dt);
    if (ship.speed <= 0.05 || sunken(ship, t) >= 0.5) continue;
    const { len, beam } = look;
    const put = (pool: InstancePool, ahead: number, y: number, wide: number, long: number) => {
      foam.position.set(pos.x + Math.sin(yaw) * ahead * len, y, pos.z + Math.cos(yaw) * ahead * len);
      foam.rotation.y = yaw;
      foam.scale.set(wide, 1, long);
      foam.updateMatrix();
      pool.push(foam.matrix);
    };
    put(trails, -0.45, 0.06, 1.7 * beam, Math.min(3 * len, 0.3 + 0.9 * ship.speed * len));
    if (ctx.low() || ship.speed <= 0.15) continue;
    const size = beam * (0.8 + 0.6 * Math.min(1, 0.6 * ship.speed) + 0.05 * Math.sin(6 * t + phase));
    put(bows, 0.47, 0.07, size, 0.8 * size);
  }
  trails.end();
  bows.end();
}
