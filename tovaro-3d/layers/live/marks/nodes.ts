/** Who holds a resource node: a flag beside it, and a name plate over it, with a crate while their stash is full. */

import { Group, Matrix4 } from 'three';
import { cyl, sph } from '../../../art/kit/prims.ts';
import { FlyingFlags } from '../../../art/war/flags/flying-flags.ts';
import type { Spot } from '../../../core/motion.ts';
import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { signed } from '../../../model/pick-tile.ts';
import type { HeldNode, NodeLayer } from '../api.ts';
import type { Labels } from '../labels.ts';
import { FULL_NODE_PLATE, NODE_PLATE } from './node-plates.ts';

/** Plates farther away could not be read. */
const NAMED = 45;
const CLOTH = 0.9;

/** Plants the pole beside a node of this size. It belongs to what the node is built into. */
export function plantPole(pieces: Pieces, { x, z }: Spot, [w, h, d]: Vec3): HeldNode['pole'] {
  const edge = 0.4 * Math.max(w, d, 1.4);
  const [px, high, pz] = [x + edge + 0.15, Math.max(2, 0.9 * h), z + 0.5 * edge + 0.15];
  cyl(pieces, [px, high / 2, pz], [0.06, high, 0.06], 0x4a2a14);
  sph(pieces, [px, high + 0.05, pz], [0.12, 0.12, 0.12], 0xd8a83a);
  return [px, high, pz];
}

const place = new Matrix4();

export function createNodeMarks(labels: Labels): NodeLayer {
  const flags = new FlyingFlags();
  const group = new Group().add(flags.mesh);
  group.name = 'held nodes';
  return {
    group,
    update({ at: { x, z }, held }) {
      flags.begin();
      for (const { id, pole, flag, name, full, top, ...node } of held) {
        place.makeScale(CLOTH, CLOTH, CLOTH).setPosition(pole[0], pole[1] - 0.05 - 0.375 * CLOTH, pole[2]);
        flags.push(place, flag.color, flag.emblem);
        if (Math.hypot(node.x - x, node.z - z) > NAMED) continue;
        // Over the flag, too.
        const y = Math.max(top, pole[1]) + 0.2;
        const of = signed('node', id, node);
        const plate = full ? FULL_NODE_PLATE : NODE_PLATE;
        labels.show(plate, { name, color: flag.color }, node.x, y, node.z, { of });
      }
      flags.end();
    },
    dispose() {
      flags.dispose();
      group.removeFromParent();
    },
  };
}
