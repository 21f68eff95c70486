/** The names of the boats' owners, over those that lie near. */

import type { Mooring } from '../../../art/env/outdoor/piers.ts';
import { pill } from '../../../core/label.ts';
import { fitLine, localName } from '../../../services/text/text.ts';
import type { LabelKind, Labels } from '../labels.ts';

const BOAT_TAG: LabelKind<{ name: string; big: boolean }> = {
  name: 'boat',
  width: 320,
  height: 72,
  size: 0.63,
  order: 5,
  near: 20,
  letters: 34,
  stacks: true,
  centred: true,
  paint(g, { name, big }) {
    pill(g, big ? 'rgba(30,60,110,.85)' : 'rgba(90,50,20,.85)', [4, 4, 312, 64], 12);
    g.fillStyle = '#fff6e0';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.fillText(fitLine(g, `${big ? '⛵' : '🚣'} ${name}`, 34, 300), 160, 38);
  },
};

const MOST = 6;
const FAR = 40;
const HEIGHT = { boat: 1.9, big_ship: 3.9 } as const;

/** The nearest come first; those that would lie over them are left out. */
export function nearBoats(boats: readonly Mooring[], x: number, z: number): Mooring[] {
  const away = (boat: Mooring) => Math.hypot(boat.x - x, boat.z - z);
  const near = boats.filter((boat) => away(boat) < FAR).sort((a, b) => away(a) - away(b));
  const shown: Mooring[] = [];
  for (const boat of near) {
    if (shown.length === MOST) break;
    if (!shown.some((other) => Math.abs(other.x - boat.x) < 1.6 && Math.abs(other.z - boat.z) < 0.9)) shown.push(boat);
  }
  return shown;
}

/** Call it while the labels are filled. */
export function showBoatTags(labels: Labels, boats: readonly Mooring[], x: number, z: number): void {
  for (const { name, kind, ...at } of nearBoats(boats, x, z)) {
    const of = { x: Math.floor(at.x), y: Math.floor(at.z) };
    labels.show(BOAT_TAG, { name: localName(name), big: kind === 'big_ship' }, at.x, HEIGHT[kind], at.z, { of });
  }
}
