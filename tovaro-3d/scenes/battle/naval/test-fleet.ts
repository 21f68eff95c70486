/** For tests: the ships' layer by itself, on a field of its own and with a clock that the test moves. */

import { Group, PerspectiveCamera, type Vector3 } from 'three';
import { createFx } from '../../../art/war/effects/battle-fx.ts';
import { createVfx } from '../../../art/war/effects/glow-particles.ts';
import { BattleClock } from '../clock.ts';
import type { BattleContext } from '../context.ts';
import { readShip } from '../door/units.ts';
import { cellPos, createGrid } from '../grid.ts';
import { createNaval } from './naval.ts';
import type { ShipState } from './ship.ts';

const FRAME = 0.05;

export const placeOf = (x: number, y: number): Vector3 => cellPos(createGrid(), x, y);

export function testFleet(more: Partial<BattleContext> = {}) {
  const root = new Group();
  const [fx, vfx] = [createFx(root, 'low', Math.random), createVfx(root, 'low')];
  const clock = new BattleClock();
  let now = 0;
  const naval = createNaval({
    root,
    seaShift: () => 0,
    low: () => true,
    isOurs: ({ side }) => side === 'a',
    spectator: () => false,
    cellPos: (x, y, out) => cellPos(createGrid(), x, y, out),
    unitLocal: () => null,
    stepSec: () => 2,
    now: () => now,
    fx: () => fx,
    vfx: () => vfx,
    rnd: Math.random,
    viewHeight: () => 600,
    covered: () => 0,
    later: (at, act, patience) => clock.later(at, act, patience),
    camera: new PerspectiveCamera(),
    nameOf: String,
    smoke() {},
    sfx() {},
    ...more,
  } satisfies Partial<BattleContext> as BattleContext);
  return {
    naval,
    /** The ship that carries a squad, as the layer itself knows it. */
    carrier: (squad: string) => naval.shipOf(squad) as ShipState,
    /** Records as a host sends them. */
    tell: (...ships: Record<string, unknown>[]) => naval.set(ships.map(readShip)),
    pass(seconds: number): void {
      for (let left = seconds; left > 0.001; left -= FRAME) {
        now += FRAME;
        clock.run(now, (act) => act());
        naval.frame(now, FRAME);
      }
    },
  };
}
