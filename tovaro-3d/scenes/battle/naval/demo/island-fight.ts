/** A step of an assault on an island, after the landing. */

import { set } from '../../../../core/set.ts';
import type { DemoSquad, SeaSim } from './forces.ts';

const [ADVANCE, DEFEND] = [3, 5];
/** How far the attackers go. */
const FRONT = 7;
/** Men that a defender loses in a step. */
const LOSSES = 7;

/** The first foe within two columns, else the first of all. */
function face(squad: DemoSquad, foes: readonly DemoSquad[]): void {
  const living = foes.filter(({ dead }) => !dead);
  const foe = living.find(({ x }) => Math.abs(x - squad.x) <= 2) ?? living[0];
  squad.target = foe?.id ?? null;
  squad.state = !foe ? 'idle' : squad.kind === 'archer' ? 'shoot' : 'fight';
}

export function islandStep({ n, squads }: SeaSim): void {
  const [attackers, defenders] = [squads.filter(({ side }) => side === 'a'), squads.filter(({ side }) => side === 'b')];
  if (n >= ADVANCE)
    for (const squad of attackers) {
      if (squad.y < FRONT) set(squad, { y: squad.y + 1, state: 'move' });
      else face(squad, defenders);
    }
  if (n < DEFEND) return;
  for (const squad of defenders) {
    if (squad.dead) continue;
    face(squad, attackers);
    squad.men = Math.max(0, squad.men - LOSSES);
    squad.dead = squad.men === 0;
  }
}
