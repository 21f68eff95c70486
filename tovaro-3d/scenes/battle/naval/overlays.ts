/** What tells the ships' stories on a small screen: plates, rings of their sides, numbers, target lines, white flags. */

import { type Group, type Material, Matrix4, MeshLambertMaterial, Object3D } from 'three';
import { looseCloth } from '../../../art/kit/flag.ts';
import { InstancePool } from '../../../core/instances.ts';
import { wrap } from '../../../core/motion.ts';
import { cylinder, plane } from '../../../core/shapes.ts';
import { type BattleContext, fewer } from '../context.ts';
import { CELL } from '../grid.ts';
import { flatRing, light } from './arcs.ts';
import { createPlates, drawPlates, FOE, hasPlate, OWN, type Plates } from './plates.ts';
import { drawPopUps, type PopUp, pop } from './pop-ups.ts';
import { afloat, type ShipState } from './ship.ts';
import { Signs } from './signs.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Overlays extends NavalPart {
  readonly signs: Signs;
  readonly plates: Plates;
  readonly popUps: PopUp[];
  /** In the colours of their sides. */
  readonly rings: InstancePool;
  readonly dashes: InstancePool;
  /** Ships that gave up. */
  readonly beaten: Set<ShipState>;
  readonly poles: InstancePool;
  readonly cloths: InstancePool;
}

const AIMS = 0xffa040;
const POLE = 0x8a6a40;
/** The white cloth's length. */
const CLOTH = 1.5;

export function createOverlays(group: Group, _ctx: BattleContext): Overlays {
  const { shape, material } = looseCloth(CLOTH);
  const rings = new InstancePool(flatRing(0.9, 40), light({ opacity: 0.5 }), { tinted: true });
  const dashes = new InstancePool(plane(true), light({ color: AIMS, opacity: 0.8 }));
  const poles = new InstancePool(cylinder(5), new MeshLambertMaterial({ color: POLE }));
  // White from behind as well.
  (material as MeshLambertMaterial).emissive.setHex(0x9a9a9a);
  const cloths = new InstancePool(shape, material);
  cloths.mesh.name = 'white flags';
  rings.mesh.renderOrder = 3;
  dashes.mesh.renderOrder = 6;
  const pools = [rings, dashes, poles, cloths];
  group.add(...pools.map(({ mesh }) => mesh));
  const signs = new Signs(group);
  const plates = createPlates();
  const popUps: PopUp[] = [];
  const beaten = new Set<ShipState>();
  return {
    signs,
    plates,
    popUps,
    rings,
    dashes,
    beaten,
    poles,
    cloths,
    clear() {
      plates.known.clear();
      plates.named = [];
      beaten.clear();
      popUps.length = 0;
    },
    renew() {},
    dispose() {
      signs.dispose();
      shape.dispose();
      for (const pool of pools) {
        (pool.mesh.material as Material).dispose();
        pool.dispose();
      }
    },
  };
}

const spot = new Object3D();

function drawRing({ overlays }: NavalState, { pos, yaw, look, ours }: ShipState): void {
  spot.position.set(pos.x, 0.08, pos.z);
  spot.rotation.y = yaw;
  spot.scale.set(1.6 * look.beam, 1, 0.6 * look.len);
  spot.updateMatrix();
  overlays.rings.push(spot.matrix, ours ? OWN : FOE);
}

/** How long a dash and the gap behind it are, in cells, and the dash's share of that. */
const [PERIOD, DASH] = [0.6, 0.53];

/** Dashes that stream from a ship to the one it fires at. */
function drawAim({ overlays }: NavalState, { pos, look }: ShipState, target: ShipState, t: number): void {
  const [dx, dz] = [target.pos.x - pos.x, target.pos.z - pos.z];
  const far = Math.hypot(dx, dz);
  const [start, end] = [0.45 * look.len, far - 0.4 * target.look.len];
  if (far < 0.5 || end <= start) return;
  const period = PERIOD * CELL;
  spot.rotation.y = Math.atan2(dx, dz);
  for (let at = start - period + wrap(1.6 * t, 1) * period; at < end; at += period) {
    const [from, to] = [Math.max(start, at), Math.min(end, at + DASH * period)];
    if (to <= from) continue;
    const middle = (from + to) / 2 / far;
    spot.position.set(pos.x + dx * middle, 0.11, pos.z + dz * middle);
    spot.scale.set(0.18 * CELL, 1, to - from);
    spot.updateMatrix();
    overlays.dashes.push(spot.matrix);
  }
}

const place = new Matrix4();
/** The pole stands at the stern, where no sail hides it. */
const [STERN, TALL] = [-0.42, 3.2];

function drawFlag({ overlays }: NavalState, { matrix, look }: ShipState): void {
  const { deck, len } = look;
  place.makeScale(0.08, TALL, 0.08).setPosition(0, deck + TALL / 2, STERN * len);
  overlays.poles.push(place.premultiply(matrix));
  place.makeRotationY(Math.PI / 2).setPosition(0, deck + TALL - 0.3 * CLOTH, STERN * len);
  overlays.cloths.push(place.premultiply(matrix));
}

/** In every frame, over all ships. */
export function frameOverlays(n: NavalState, t: number, dt: number): void {
  const { overlays, ships } = n;
  const { signs, plates, rings, dashes, poles, cloths, beaten } = overlays;
  const filled = [signs, rings, dashes, poles, cloths];
  for (const pool of filled) pool.begin();
  for (const ship of ships.values()) {
    if (!hasPlate(ship)) continue;
    drawRing(n, ship);
    const target = ships.get(ship.d.target ?? '');
    if (!n.winner && ship.mine && target && !target.ours && hasPlate(target)) drawAim(n, ship, target, t);
  }
  for (const ship of beaten) if (afloat(ship)) drawFlag(n, ship);
  drawPlates(n, plates, signs, t, dt);
  drawPopUps(n, t);
  for (const pool of filled) pool.end();
}

/** A number over a ship, `delay` seconds from now. */
export function popDamage(n: NavalState, ship: ShipState, damage: number, delay = 0): void {
  if (damage > 0) pop(n, ship, Math.round(damage), delay);
}

const COLUMN = { col: 0xe8f6ff, speed: 1.2, up: 7, life: 1.2, size: 0.3 };

/** A ship begins to sink: the sea closes over it, and all are told. */
export function popSunk(n: NavalState, ship: ShipState): void {
  const { ctx } = n;
  const at = (y: number) => ({ ...ship.pos, y });
  ctx.vfx().burst(at(0.1), fewer(n, 10, 22), COLUMN);
  ctx.vfx().ring(at(0.05), 3, { col: 0xd8f0ff, life: 1.2, alpha: 0.6 });
  ctx.smoke(at(1.2), 4, 0x2a2420, 1.3);
  pop(n, ship, null, 0);
}

/** Hangs out a white flag. */
export function surrender(n: NavalState, ship: ShipState): void {
  n.overlays.beaten.add(ship);
}
