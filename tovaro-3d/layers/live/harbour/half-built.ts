/** Ships on the stocks: first keel and ribs, then plank upon plank, the deck, and at last the fittings. */

import { type BufferGeometry, Group, type Object3D } from 'three';
import { box } from '../../../art/kit/prims.ts';
import { LoosePieces } from '../../../art/war/loose-pieces.ts';
import { createWarKit, WAR } from '../../../art/war/model-kit.ts';
import { createNavyShips, type NavyKind, type NavyMarks } from '../../../art/war/ships/navy.ts';
import { bakeShip } from '../../../art/war/ships/shapes.ts';

type Hull = NavyMarks['hull'];

const RIBS = 9;
const BENDS = 5;

/** From the keel up to the rail, on both sides, along the planks that are still to come. */
function ribs(hull: Hull): Group {
  const group = new Group();
  const p = new LoosePieces(group);
  const { length, keel } = hull;
  box(p, [0, keel + 0.04, 0], [0.14, 0.14, 0.9 * length], WAR.teakDark);
  for (let i = 0; i < RIBS; i++) {
    const z = length * 0.8 * (i / (RIBS - 1) - 0.5);
    const top = hull.top(z);
    const at = (k: number) => {
      const y = keel + 0.06 + ((top - keel) * k) / BENDS;
      return [Math.max(0, hull.side(z, y) - 0.05), y] as const;
    };
    for (let k = 0; k < BENDS; k++) {
      const [[x0, y0], [x1, y1]] = [at(k), at(k + 1)];
      const long = Math.hypot(x1 - x0, y1 - y0);
      for (const side of [-1, 1])
        box(p, [(side * (x0 + x1)) / 2, (y0 + y1) / 2, z], [0.07, long + 0.04, 0.09], WAR.teakLight, [
          0,
          0,
          -side * Math.atan2(x1 - x0, y1 - y0),
        ]);
    }
  }
  return group;
}

/** `share` is how much of it stands; below 0.6 the hull is still open. */
export function halfBuilt(kind: NavyKind, share: number, low: boolean): BufferGeometry {
  const model = createNavyShips(createWarKit({ low })).ship(kind);
  const { hull } = model.userData;
  const planks = share < 0.6 ? Math.round((hull.strakes.length * share) / 0.6) : Number.POSITIVE_INFINITY;
  const stands = ({ userData, parent }: Object3D): boolean => {
    if (userData.hull !== undefined) return userData.hull < planks;
    if (share < 0.8 || userData.mastPart?.kind === 'rig') return false;
    return parent === null || parent === model || stands(parent);
  };
  const pieces = model.children.filter((piece) => !stands(piece));
  for (const piece of pieces) model.remove(piece);
  if (share < 0.8) model.add(ribs(hull));
  return bakeShip(model);
}
