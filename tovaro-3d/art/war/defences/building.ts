/** What a battle knows by the server's words. */

import type { Group } from 'three';
import { lookup } from '../../../core/outside.ts';
import { clampLevel, type LookState, type WarKit } from '../model-kit.ts';
import { type DefenceKind, defense } from './defense.ts';
import { gate } from './gate.ts';
import { breachedWall } from './walls.ts';

const KINDS: Readonly<Record<string, DefenceKind>> = {
  wall: 'battlement',
  battlement: 'battlement',
  battery: 'cannon',
  cannon: 'cannon',
  palisade: 'palisade',
  arrow_tower: 'arrow_tower',
};

/** A building that faces +z; camps and unknown ones are tents. The battle shows the cracks of walls and gates itself. */
export function building(kit: WarKit, kind: string, level = 1, state: LookState = 'ok'): Group {
  if (kind === 'wall' && state === 'broken') return breachedWall(kit, clampLevel(level));
  const shown = state === 'damaged' && ['wall', 'gate'].includes(kind) ? 'ok' : state;
  return kind === 'gate' ? gate(kit, level, shown) : defense(kit, lookup(KINDS, kind, 'tent'), level, shown);
}
