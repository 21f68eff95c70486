/** A ship on show: afloat, mirrored in the water, with pets at work on its deck. */

import { Group, type Material, Mesh } from 'three';
import type { PetKit, PetParts } from '../../art/pets/types.ts';
import type { NavyKind } from '../../art/war/ships/navy.ts';
import { navyMarks, shipShape } from '../../art/war/ships/shapes.ts';
import { clamp } from '../../core/motion.ts';
import type { ShownShip } from './ships.ts';
import { type Rings, wave } from './water.ts';

const COLOURS = ['orange', 'pink', 'blue', 'mint', 'lemon', 'grape'];
/**
 * Colours, roles and stations go together by index, so the captain has to stay first here and in
 * STATIONS. A low crew of three is captain, hauler and carrier.
 */
const ROLES = ['captain', 'hauler', 'carrier', 'polisher', 'hauler', 'carrier'] as const;

interface Sailor {
  parts: PetParts;
  role: (typeof ROLES)[number];
  phase: number;
  /** The height of its body at rest. */
  y: number;
}

export interface CrewedShip {
  holder: Group;
  length: number;
  height: number;
  /** Floats at `x`, at the scene's seconds `t`. */
  float(x: number, t: number, dt: number, rings: Rings): void;
}

/**
 * Turns about the upright axis: a positive quarter turn swings what faces +z round to +x.
 */
const [AHEAD, PORT, ASTERN, STARBOARD] = [0, -Math.PI / 2, Math.PI, Math.PI / 2];

/** Where a crew finds room between guns, masts and kegs: across, along, and which way each looks. The captain comes first. */
export const STATIONS: Readonly<Record<NavyKind, readonly (readonly [x: number, z: number, turn: number])[]>> = {
  skiff: [
    [0, 0.54, ASTERN],
    [-0.1, 0.1, STARBOARD],
    [-0.1, -0.5, AHEAD],
    [0, -0.95, AHEAD],
  ],
  ballista_ship: [
    [0, 0.28, AHEAD],
    [0.4, -0.51, AHEAD],
    [-0.4, -0.51, AHEAD],
    [0, -1.23, STARBOARD],
  ],
  warship: [
    [0.4, 1.71, ASTERN],
    [-0.45, 1.35, AHEAD],
    [0.55, 0.4, STARBOARD],
    [-0.55, 0.2, PORT],
    [0.5, -0.9, STARBOARD],
    [-0.5, -1, PORT],
  ],
  flagship: [
    [0.36, 2.66, STARBOARD],
    [-0.44, 2.5, PORT],
    [0.6, 0.9, STARBOARD],
    [-0.6, 0.75, PORT],
    [0.6, -0.6, STARBOARD],
    [-0.6, -0.7, PORT],
  ],
};

function pose({ parts, role, phase, y }: Sailor, t: number, dt: number, kit: PetKit): void {
  // The kit's own motion comes first, so that what the role sets below has the last word.
  kit.animate(parts, t + phase, dt, 0);
  const { body, head, armR, armL } = parts;
  const w = 1.6 * t + phase;
  // Counted from the stored rest height, since adding to the current one would make the body climb
  // frame by frame. It bobs between 0 and 0.04 above rest.
  body.position.y = y + 0.04 * Math.abs(Math.sin(0.8 * w));
  if (role === 'captain') {
    armR.rotation.x = -2.3;
    head.rotation.y = 0.5 * Math.sin(0.5 * t);
  } else if (role === 'polisher') {
    armR.rotation.x = -1 + 0.35 * Math.sin(2 * w);
    armL.rotation.x = -0.6;
  } else if (role === 'hauler') armR.rotation.x = armL.rotation.x = -2.6 + 0.4 * Math.sin(w);
  else {
    armR.rotation.x = armL.rotation.x = -1.2;
    body.rotation.x = 0.15 + 0.1 * Math.sin(w);
  }
}

export function createCrewedShip(ship: ShownShip, low: boolean, timber: Material, kit: PetKit): CrewedShip {
  const shape = shipShape(ship.kind, low);
  if (!shape.boundingBox) shape.computeBoundingBox();
  const { min, max } = shape.boundingBox!;
  // Length is measured along z. Height counts from y 0, so what lies below that adds nothing to
  // it.
  const [length, height] = [max.z - min.z, max.y];
  const model = new Mesh(shape, timber);
  const holder = new Group().add(model);
  if (!low) {
    const mirrored = new Mesh(shape, timber);
    // Turned upside down about y 0 and lowered a little: a point at height 1 shows at -1.06. The
    // sailors are added to the holder alone and have no mirror image.
    mirrored.scale.y = -1;
    mirrored.position.y = -0.06;
    holder.add(mirrored);
  }

  const { bow } = navyMarks(ship.kind, low);
  // A skiff has only four stations, so its crew is four even when six are allowed.
  const crew = STATIONS[ship.kind].slice(0, low ? 3 : 6).map(([x, z, turn], i): Sailor => {
    const parts = kit.buildLook(undefined, COLOURS[i], low ? 'low' : 'high');
    parts.root.scale.setScalar((i ? 0.24 : 0.3) * (ship.kind === 'skiff' ? 0.8 : 1));
    parts.root.position.set(x, bow[1], z);
    parts.root.rotation.y = turn;
    holder.add(parts.root);
    // The phase keeps sailors of the same role out of step with one another.
    return { parts, role: ROLES[i]!, phase: 1.7 * i, y: parts.body.position.y };
  });

  const ripples = low ? 1 : 3;
  return {
    holder,
    length,
    height,
    float(x, t, dt, rings) {
      holder.position.set(x, wave(x, 0, t) - 0.02, 0);
      holder.rotation.set(0.02 * Math.sin(0.8 * t), 0, 0.035 * Math.sin(0.6 * t));
      for (const sailor of crew) pose(sailor, t, dt, kit);
      for (let i = 0; i < ripples; i++) {
        // Each ripple grows from 0.36 to 0.71 of the ship's length in about 5.6 seconds, a third
        // of a round apart when there are three. Its last value sinks to 0 by the end, so the jump
        // back to the small size does not show.
        const q = (0.18 * t + i / ripples) % 1;
        const size = length * (0.36 + 0.35 * q);
        rings.push(x, size / 2, size, [0.81, 0.92, 1], 0.14 * (1 - q));
      }
      if (ship.kind !== 'flagship') return;
      for (let i = 0; i < 3; i++) {
        const q = (0.25 * t + i / 3) % 1;
        const size = length * (0.42 + 0.5 * q);
        // These also fade in over the first quarter of their round: at q 0.125 the last value is
        // 0.26 * 0.875 * 0.5, about 0.114.
        rings.push(x, size, size, [1, 0.62, 0.2], 0.26 * (1 - q) * clamp(4 * q, 0, 1));
      }
    },
  };
}
