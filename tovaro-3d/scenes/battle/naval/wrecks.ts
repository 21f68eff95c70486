/** What is left of ships on the water, and how the battle's end looks at sea. */

import { type BufferGeometry, type Group, type Material, MeshLambertMaterial, Object3D, Vector3 } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { box, cylinder } from '../../../core/shapes.ts';
import { type BattleContext, fewer } from '../context.ts';
import type { Side } from '../records.ts';
import { isPirate } from './looks.ts';
import { surrender } from './overlays.ts';
import { afloat, type ShipState } from './ship.ts';
import type { NavalPart, NavalState } from './state.ts';

/** Shapes of edge 1 and their sizes; masts and barrels lie on their sides. */
const PIECES = {
  mast: { shape: () => cylinder(6), size: [0.16, 2.4, 0.16], lies: true },
  sail: { shape: box, size: [1.2, 0.03, 0.9], lies: false },
  barrel: { shape: () => cylinder(8), size: [0.32, 0.38, 0.32], lies: true },
  plank: { shape: box, size: [1.1, 0.08, 0.26], lies: false },
} as const;

interface Piece {
  kind: keyof typeof PIECES;
  colour: number;
  readonly at: Vector3;
  readonly drift: Vector3;
  yaw: number;
  spin: number;
  phase: number;
}

export interface Wrecks extends NavalPart {
  readonly pieces: Piece[];
  readonly pools: ReadonlyMap<BufferGeometry, InstancePool>;
}

export function createWrecks(group: Group, _ctx: BattleContext): Wrecks {
  const material: Material = new MeshLambertMaterial({ flatShading: true });
  const shapes = new Set(Object.values(PIECES).map(({ shape }) => shape()));
  const pools = new Map([...shapes].map((shape) => [shape, new InstancePool(shape, material, { tinted: true })]));
  for (const { mesh } of pools.values()) group.add(mesh);
  const pieces: Piece[] = [];
  return {
    pieces,
    pools,
    clear() {
      pieces.length = 0;
    },
    renew() {},
    dispose() {
      material.dispose();
      for (const pool of pools.values()) pool.dispose();
    },
  };
}

const spot = new Object3D();
spot.rotation.order = 'YXZ';

export function driftWrecks({ wrecks }: NavalState, t: number, dt: number): void {
  for (const pool of wrecks.pools.values()) pool.begin();
  for (const piece of wrecks.pieces) {
    const { kind, colour, at, drift, phase } = piece;
    const { shape, size, lies } = PIECES[kind];
    at.addScaledVector(drift, dt);
    drift.multiplyScalar(Math.exp(-0.05 * dt));
    piece.yaw += piece.spin * dt;
    spot.position.copy(at).setY(0.04 + 0.05 * Math.sin(1.3 * t + phase));
    const [rock, roll] = [0.08 * Math.sin(1.1 * t + phase), 0.08 * Math.cos(0.9 * t + phase)];
    spot.rotation.set(rock, piece.yaw, roll + (lies ? Math.PI / 2 : 0));
    spot.scale.fromArray(size);
    spot.updateMatrix();
    wrecks.pools.get(shape())!.push(spot.matrix, colour);
  }
  for (const pool of wrecks.pools.values()) pool.end();
}

const [WOOD, DARK, SAIL, BLACK_SAIL] = [0x6a4424, 0x3a2616, 0xd8ccb0, 0x2a1a1a];
const FIRST: readonly Piece['kind'][] = ['mast', 'sail', 'sail', 'barrel', 'barrel'];

function scatter(n: NavalState, { d, pos, look }: ShipState): void {
  const rnd = () => n.ctx.rnd();
  const cloth = d.pirate || isPirate(d.kind!) ? BLACK_SAIL : SAIL;
  for (let i = 0; i < fewer(n, 6, 12); i++) {
    const angle = 6.28 * rnd();
    const way = new Vector3(Math.cos(angle), 0, Math.sin(angle));
    const kind = FIRST[i] ?? 'plank';
    n.wrecks.pieces.push({
      kind,
      colour: kind === 'sail' ? cloth : i % 3 === 0 ? DARK : WOOD,
      at: pos.clone().addScaledVector(way, 0.6 * look.len * rnd()),
      drift: way.multiplyScalar(0.05 + 0.08 * rnd()),
      yaw: 6.28 * rnd(),
      spin: 0.15 * (rnd() - 0.5),
      phase: 6.28 * rnd(),
    });
  }
}

/** White flags, wreckage and cheers. */
export function aftermath(n: NavalState, winner: Side | null): void {
  n.winner = winner;
  const first = n.wrecks.pieces.length === 0;
  for (const ship of n.ships.values())
    if (!afloat(ship)) {
      if (first) scatter(n, ship);
    } else if (winner && ship.d.side !== winner) surrender(n, ship);
}
