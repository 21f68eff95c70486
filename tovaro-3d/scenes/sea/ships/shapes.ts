/** The ships of the chart, each as one shape. Made at its first use, and kept for all later visits. */

import type { BufferGeometry } from 'three';
import { type ShipKind, shipShape } from '../../../art/war/ships/shapes.ts';
import { sharedShape } from '../../../core/shapes.ts';
import type { SeaShip } from '../kinds.ts';

/** Which model a ship has; pirates sail what others built, under black sails. */
const MODELS: Readonly<Record<SeaShip, ShipKind>> = {
  boat: 'boat',
  npc_boat: 'npc_boat',
  big_ship: 'big_ship',
  galleon: 'galleon',
  cargo: 'cargo',
  skiff: 'skiff',
  ballista_ship: 'ballista_ship',
  warship: 'warship',
  flagship: 'flagship',
  war_galleon: 'galleon',
  pirate_sloop: 'war_fast',
  pirate_brig: 'war_main',
  pirate_skiff: 'skiff',
  pirate_ballista_ship: 'ballista_ship',
  pirate_warship: 'warship',
  pirate_flagship: 'flagship',
};

const DARK_RED = [0.042, 0.005, 0.005] as const;

/** Sails and paint turn black, all else dark and a little red. Lanterns stay as they are. */
export function pirateTint(ship: BufferGeometry): BufferGeometry {
  const colour = ship.getAttribute('color');
  for (let i = 0; i < colour.count; i++) {
    if (colour.itemSize > 3 && colour.getW(i) < 0.99) continue;
    const [r, g, b] = [colour.getX(i), colour.getY(i), colour.getZ(i)];
    if (0.3 * r + 0.59 * g + 0.11 * b > 0.55) colour.setXYZ(i, 0.12, 0.1, 0.1);
    else colour.setXYZ(i, ...([r, g, b].map((c, k) => 0.4125 * c + 0.25 * DARK_RED[k]!) as [number, number, number]));
  }
  return ship;
}

/** Bow to +z, waterline at height 0; drawn with `shipMaterial` of art/war/ships. */
export function seaShip(kind: SeaShip, low: boolean): BufferGeometry {
  const model = shipShape(MODELS[kind], low);
  if (!kind.startsWith('pirate_')) return model;
  return sharedShape(`pirates' ${MODELS[kind]} ${low}`, () => pirateTint(model.clone()));
}

/** A wreck that lies tilted in the water. */
export function wreckShape(size: 'small' | 'big', low: boolean): BufferGeometry {
  return shipShape(size === 'small' ? 'big_ship' : 'galleon', low, 'broken');
}

/** Where the stern ends: the least z of the ship. */
export function sternOf(kind: SeaShip, low: boolean): number {
  const shape = seaShip(kind, low);
  if (!shape.boundingBox) shape.computeBoundingBox();
  return shape.boundingBox!.min.z;
}
