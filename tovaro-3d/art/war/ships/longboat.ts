/** What carries soldiers from their ships to a beach: an open boat without a mast. */

import type { BufferGeometry } from 'three';
import { sharedShape } from '../../../core/shapes.ts';
import { box } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { eyes, post } from './prow.ts';
import { bakeShip } from './shapes.ts';
import { layKeel } from './ship.ts';

/** Its benches, from stern to bow, and their height. */
export const BENCHES = { at: [-0.72, -0.26, 0.2, 0.66], high: 0.24 } as const;

/** For `shipMaterial`; its waterline is at height 0. */
export const longboatShape = (low: boolean): BufferGeometry =>
  sharedShape(`longboat ${low}`, () => {
    const L = 2.6;
    const ship = layKeel(low, {
      length: L,
      width: 0.84,
      keel: -0.14,
      deck: 0.1,
      rail: 0.32,
      bow: 0.3,
      stern: 0.18,
      strakes: [
        [0.55, 0x6a3a1c],
        [0.8, 0x9a6432],
        [1, WAR.red],
      ],
      rails: WAR.gold,
      planks: 0xa87a4a,
    });
    post(ship, 1, 0.4, 0.06, WAR.red);
    post(ship, -1, 0.2, 0.05, WAR.red);
    eyes(ship, 0.36 * L, 0.22, 0.11);
    for (const z of BENCHES.at)
      box(ship.p, [0, BENCHES.high - 0.03, z], [1.7 * ship.hull.beam(z), 0.05, 0.16], WAR.teak);
    return bakeShip(ship.model);
  });
