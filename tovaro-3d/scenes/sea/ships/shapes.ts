/** The ships of the chart, each as one shape. Made at its first use, and kept for all later visits. */

import type { Box3, BufferGeometry } from 'three';
import { pirateShape } from '../../../art/war/ships/pirates.ts';
import { type ShipKind, shipShape } from '../../../art/war/ships/shapes.ts';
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

/** Bow to +z, waterline at height 0; drawn with `shipMaterial` of art/war/ships. */
export function seaShip(kind: SeaShip, low: boolean): BufferGeometry {
  const model = shipShape(MODELS[kind], low);
  if (!kind.startsWith('pirate_')) return model;
  return pirateShape(`${MODELS[kind]} ${low}`, model);
}

/** A wreck that lies tilted in the water. */
export function wreckShape(size: 'small' | 'big', low: boolean): BufferGeometry {
  return shipShape(size === 'small' ? 'big_ship' : 'galleon', low, 'broken');
}

function boxOf(kind: SeaShip, low: boolean): Box3 {
  const shape = seaShip(kind, low);
  if (!shape.boundingBox) shape.computeBoundingBox();
  return shape.boundingBox!;
}

/** Where the stern ends: the least z of the ship. */
export const sternOf = (kind: SeaShip, low: boolean): number => boxOf(kind, low).min.z;

/** From its middle to the farther one of its ends. */
export function halfOf(kind: SeaShip, low: boolean): number {
  const { min, max } = boxOf(kind, low);
  return Math.max(-min.z, max.z);
}
