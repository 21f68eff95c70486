/** The reach of the selected ship's guns, and the rings on the water around it and around flagships. */

import {
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  type Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  Object3D,
  RingGeometry,
} from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { wrap } from '../../../core/motion.ts';
import { linearRgb } from '../../../core/outside.ts';
import { sharedShape } from '../../../core/shapes.ts';
import type { BattleContext } from '../context.ts';
import { CELL } from '../grid.ts';
import type { FiringArc } from '../records.ts';
import { afloat, type ShipState } from './ship.ts';
import type { NavalPart, NavalState } from './state.ts';

export interface Arcs extends NavalPart {
  /** Of the flagships. */
  readonly rings: InstancePool;
  readonly selection: Mesh;
  readonly reach: Mesh;
  /** What the reach was built from. */
  built: readonly FiringArc[];
}

const NONE: readonly FiringArc[] = [];

const GOLD = 0xffd870;
const RED = 0xff7050;

/** A flat ring of radius 1. */
export const flatRing = (inner: number, segments: number): BufferGeometry =>
  sharedShape(`flat ring ${inner} ${segments}`, () => new RingGeometry(inner, 1, segments).rotateX(-Math.PI / 2));

export const light = (options: MeshBasicMaterialParameters): Material =>
  new MeshBasicMaterial({ transparent: true, depthWrite: false, side: DoubleSide, fog: false, ...options });

export function createArcs(group: Group, _ctx: BattleContext): Arcs {
  const rings = new InstancePool(flatRing(0.9, 48), light({ opacity: 0.35 }), { tinted: true });
  rings.mesh.renderOrder = 3;
  const reach = new Mesh(new BufferGeometry(), light({ vertexColors: true }));
  reach.renderOrder = 4;
  const selection = new Mesh(flatRing(0.88, 40), light({ color: 0xffd860, opacity: 0.85 }));
  selection.renderOrder = 5;
  for (const mesh of [reach, selection]) mesh.visible = false;
  group.add(rings.mesh, reach, selection);
  return {
    rings,
    selection,
    reach,
    built: NONE,
    clear() {},
    renew() {},
    dispose() {
      for (const { material } of [rings.mesh, reach, selection]) (material as Material).dispose();
      reach.geometry.dispose();
      rings.dispose();
    },
  };
}

/** Degrees from one heading to another towards growing ones; none is the full circle. */
export const spanOf = ({ from, to }: FiringArc): number => wrap(to - from, 360) || 360;

const colourOf = ({ blocked, ready, inArc }: FiringArc) =>
  blocked ? 0x9a9a9a : !ready ? 0xe8b04a : inArc ? 0x5fe07a : 0x8fd0ff;

/** All arcs as one flat shape around the origin. */
function reachShape(arcs: readonly FiringArc[], cell: number): BufferGeometry {
  const [position, color, index]: [number[], number[], number[]] = [[], [], []];
  for (const arc of arcs) {
    const outer = Math.max(0.5, arc.range * cell);
    const inner = Math.min(0.12 * outer, 1.2);
    const span = spanOf(arc);
    const segments = Math.max(8, Math.round(span / 6));
    const tint = [...linearRgb(colourOf(arc)), arc.inArc && arc.ready ? 0.3 : 0.18];
    const first = position.length / 3;
    for (let i = 0; i <= segments; i++) {
      const heading = ((arc.from + (span * i) / segments) * Math.PI) / 180;
      for (const r of [inner, outer]) {
        position.push(Math.sin(heading) * r, 0, Math.cos(heading) * r);
        color.push(...tint);
      }
      const at = first + 2 * i;
      if (i < segments) index.push(at, at + 1, at + 2, at + 2, at + 1, at + 3);
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new Float32BufferAttribute(position, 3))
    .setAttribute('color', new Float32BufferAttribute(color, 4))
    .setIndex(index);
}

function drawReach({ arcs, ships, selected }: NavalState, t: number): void {
  const { reach, selection } = arcs;
  const ship = ships.get(selected ?? '');
  const shown = ship?.mine === true && afloat(ship);
  for (const mesh of [reach, selection]) mesh.visible = shown;
  if (!shown) return;
  const { pos, yaw, look, d } = ship;
  const { arcs: wanted = NONE } = d;
  if (wanted !== arcs.built) {
    arcs.built = wanted;
    reach.geometry.dispose();
    reach.geometry = reachShape(wanted, CELL);
  }
  reach.visible = wanted.length > 0;
  reach.position.set(pos.x, 0.09, pos.z);
  const breath = 1 + 0.04 * Math.sin(4 * t);
  selection.position.set(pos.x, 0.1, pos.z);
  selection.rotation.y = yaw;
  selection.scale.set(1.7 * look.beam * breath, 1, 0.62 * look.len * breath);
}

const spot = new Object3D();

/** They swell and begin anew, so that nobody overlooks the flagships. */
function ringOf({ pos, look, phase }: ShipState, t: number): Object3D {
  const radius = look.len * (0.5 + 0.4 * wrap(0.35 * t + phase, 1));
  spot.position.set(pos.x, 0.07, pos.z);
  spot.scale.set(radius, 1, radius);
  spot.updateMatrix();
  return spot;
}

export function drawArcs(n: NavalState, t: number): void {
  const { rings } = n.arcs;
  rings.begin();
  for (const ship of n.ships.values())
    if (ship.ring && afloat(ship)) rings.push(ringOf(ship, t).matrix, ship.ours ? GOLD : RED);
  rings.end();
  drawReach(n, t);
}
