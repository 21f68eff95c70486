/** The line from the rod to the float, and the fish that comes flying when the pet reels it in. */

import { Matrix4, type Mesh, MeshBasicMaterial, Vector3 } from 'three';
import { FISHING } from '../../../art/pets/animate/work.ts';
import { ROD_TIP } from '../../../art/pets/outfits/tools.ts';
import type { PetParts } from '../../../art/pets/types.ts';
import { shared } from '../../../core/dispose.ts';
import type { InstancePool } from '../../../core/instances.ts';
import { smooth01 } from '../../../core/motion.ts';
import { box } from '../../../core/shapes.ts';
import { type Prop, thing } from '../attach.ts';
import { fly, LINE_PIECES, lineAt, swarm } from '../swarm.ts';
import { fishShape } from './catch.ts';

const thread = shared(new MeshBasicMaterial({ color: 0xf2f2ee }));
/** How far a line hangs through that nothing pulls. */
const SLACK = 0.18;

interface Line extends Prop {
  pieces: InstancePool;
  fish: Mesh;
}

export function makeLine(): Line {
  const pieces = swarm(box(), thread, LINE_PIECES);
  const fish = thing(fishShape());
  return { object: pieces.mesh.add(fish), pieces, fish };
}

const tip = new Vector3();
const home = new Matrix4();

/** `seconds` is the clock by which the pet moves. */
export function poseLine({ hand, effects, float, phase }: PetParts, { pieces, fish }: Line, seconds: number): void {
  hand.updateWorldMatrix(true, false);
  effects.updateWorldMatrix(false, false);
  tip.copy(ROD_TIP).applyMatrix4(hand.matrixWorld).applyMatrix4(home.copy(effects.matrixWorld).invert());
  const casts = (seconds + phase) * FISHING;
  const k = casts - Math.floor(casts);
  const sag = k > 0.8 && k < 0.97 ? 0 : SLACK;
  fly(pieces, LINE_PIECES, (i) => lineAt(i, tip, float.position, sag));

  const flown = (k - 0.85) / 0.12;
  fish.visible = flown > 0 && flown < 1;
  if (!fish.visible) return;
  const share = smooth01(flown);
  tip.y -= 0.4;
  fish.position.lerpVectors(float.position, tip, share);
  fish.position.y += 0.8 * Math.sin(share * Math.PI);
  fish.rotation.set(0, Math.PI / 2, 0.5 * Math.sin(20 * seconds));
}
