/** The looks of the battle's ships, scaled to the grid, with the places that crews, guns and masts need. */

import { type BufferGeometry, Vector3 } from 'three';
import type { Hull } from '../../../art/war/ships/hull.ts';
import type { NavyMarks } from '../../../art/war/ships/navy.ts';
import { pirateShape } from '../../../art/war/ships/pirates.ts';
import { riggedShape } from '../../../art/war/ships/rigged.ts';
import { DRAUGHT, type ShipKind } from '../../../art/war/ships/shapes.ts';
import { lookup } from '../../../core/outside.ts';

/** Bow to +z, waterline at height 0. All places are in the ship's own frame, in units of the field. */
export interface ShipLook {
  /** Whose look it is, for the same ship on another tier. */
  readonly kind: string;
  readonly pirate: boolean;
  /** Shapes are larger by this factor where they are drawn. */
  readonly scale: number;
  readonly whole: BufferGeometry;
  readonly damaged: BufferGeometry;
  readonly len: number;
  /** Half the width of its hull. */
  readonly beam: number;
  /** How far from its middle line one can stand, this far ahead of its middle. */
  room(ahead: number): number;
  /** The height of the deck, and of all that stands on it. */
  readonly deck: number;
  readonly top: number;
  readonly guns: readonly Gun[];
  readonly slots: readonly CrewSlot[];
  /** None on the low tier, and on ships whose masts do not fall. */
  readonly masts: readonly Mast[];
}

export interface Gun {
  /** The muzzle. */
  readonly p: Vector3;
  /** Of length 1. */
  readonly dir: Vector3;
  readonly heavy: boolean;
}

/** Where somebody works at a gun. */
export interface CrewSlot {
  readonly p: Vector3;
  /** Where the gun points. */
  readonly yaw: number;
  readonly phase: number;
  /** The gun looks out of a port: its crew stands at the rail above. */
  readonly port: boolean;
}

interface Mast {
  readonly foot: Vector3;
  readonly h: number;
}

interface Model {
  model: ShipKind;
  /** In cells; those of neighbouring ones may not touch. */
  len: number;
  pirate?: boolean;
}

const MODELS: Readonly<Record<string, Model>> = {
  skiff: { model: 'skiff', len: 1.6 },
  ballista_ship: { model: 'ballista_ship', len: 1.88 },
  warship: { model: 'warship', len: 2.16 },
  flagship: { model: 'flagship', len: 2.63 },
  war_galleon: { model: 'galleon', len: 2.16 },
  galleon: { model: 'galleon', len: 2.16 },
  pirate: { model: 'war_fast', len: 1.69, pirate: true },
  pirate_sloop: { model: 'war_fast', len: 1.69, pirate: true },
  pirate_brig: { model: 'war_main', len: 1.97, pirate: true },
  war_fast: { model: 'war_fast', len: 1.97 },
  war_main: { model: 'war_main', len: 1.97 },
};

/** Whether a ship of this kind sails for pirates, whoever it belongs to. */
export const isPirate = (kind: string): boolean => lookup(MODELS, kind, MODELS.warship!).pirate === true;

/** The older ships say nothing of their guns: they fire from both sides, at these shares of their length. */
const PORTS = [-0.13, 0, 0.13, 0.26];

function plainGuns({ length, deck, side: planks }: Hull): NavyMarks['guns'] {
  const y = 0.6 * deck;
  return PORTS.flatMap((at) =>
    [-1, 1].map((side) => {
      const z = at * length;
      return { p: [side * (planks(z, y) + 0.1), y - DRAUGHT, z] as const, dir: [side, 0, 0] as const, heavy: false };
    }),
  );
}

const sideOf = ({ dir }: Gun): number => (Math.abs(dir.x) > 0.5 ? Math.sign(dir.x) : 0);

/** Some of a list, evenly spread. */
function some<One>(list: readonly One[], most: number): One[] {
  const count = Math.min(most, list.length);
  return Array.from({ length: count }, (_, i) => list[Math.floor(((i + 0.5) * list.length) / count)]!);
}

/** How far behind a gun its crew stands: at the rail above a port, or on deck. */
const [BEHIND_PORT, BEHIND_GUN] = [0.12, 0.42];

type Deck = Pick<ShipLook, 'beam' | 'deck' | 'room'>;

/** Port, starboard and one of the guns at the ends. */
function crewSlots(guns: readonly Gun[], { beam, deck, room }: Deck, most: number): CrewSlot[] {
  const of = (side: number) => guns.filter((gun) => sideOf(gun) === side);
  const ends = some(of(0), 1);
  const each = Math.max(1, Math.floor((most - ends.length) / 2));
  return [...ends, ...some(of(1), each), ...some(of(-1), each)].map((gun, i) => {
    const side = sideOf(gun);
    const port = side !== 0 && Math.abs(gun.p.y - deck) > 0.12;
    const p = new Vector3(port ? 0.52 * side * beam : gun.p.x, deck, gun.p.z);
    p.addScaledVector(gun.dir, port ? -BEHIND_PORT : -BEHIND_GUN);
    // On a narrow deck those of both sides would stand in each other.
    if (side !== 0) p.x = side * Math.min(Math.max(side * p.x, 0.35 * beam), room(p.z));
    return { p, yaw: Math.atan2(gun.dir.x, gun.dir.z), phase: 0.37 * i, port };
  });
}

/** The rail, and half a pet beside it. */
const RAIL = 0.16;

function shapeOf({ model, pirate: born = false }: Model, pirate: boolean, low: boolean, state: 'ok' | 'damaged') {
  const made = riggedShape(model, low, state);
  return pirate || born ? pirateShape(`rigged ${model} ${low} ${state}`, made) : made;
}

function measure(kind: string, pirate: boolean, cell: number, low: boolean): ShipLook {
  const model = MODELS[kind]!;
  const whole = shapeOf(model, pirate, low, 'ok');
  const size = whole.boundingBox!.getSize(new Vector3());
  const len = model.len * cell;
  const scale = len / size.z;
  const { hull, bow, guns: ports, masts = [] } = whole.userData as Partial<NavyMarks> & Pick<NavyMarks, 'hull'>;
  const guns = (ports ?? plainGuns(hull)).map(({ p, dir, heavy }) => ({
    p: new Vector3(...p).multiplyScalar(scale),
    dir: new Vector3(...dir),
    heavy,
  }));
  const deck = Math.max(0.3, (bow ? bow[1] : hull.deck - DRAUGHT) * scale);
  // Oars and muzzles reach farther out than anybody can stand.
  const beam = (hull.width / 2) * scale;
  const room = (ahead: number) => Math.max(0, scale * hull.beam(ahead / scale) - RAIL);
  return {
    kind,
    pirate,
    scale,
    whole,
    damaged: shapeOf(model, pirate, low, 'damaged'),
    len,
    beam,
    room,
    deck,
    top: whole.boundingBox!.max.y * scale,
    guns,
    slots: crewSlots(guns, { beam, deck, room }, low ? 4 : 8),
    masts: low
      ? []
      : masts.map(({ z, y0, h }) => ({ foot: new Vector3(0, y0, z).multiplyScalar(scale), h: h * scale })),
  };
}

/** For the page's whole life: its shapes are built once as well. */
const looks = new Map<string, ShipLook>();

/** Kinds that nobody knows sail as warships. */
const knownKind = (kind: string) => (Object.hasOwn(MODELS, kind) ? kind : 'warship');

/** Builds the shapes of a look one by one, before it is asked for. */
export function* prepareLook(kind: string, pirate: boolean, low: boolean): Generator<void> {
  for (const state of ['ok', 'damaged'] as const) {
    shapeOf(MODELS[knownKind(kind)]!, pirate, low, state);
    yield;
  }
}

export function lookOf(kind: string, pirate: boolean, cell: number, low: boolean): ShipLook {
  const known = knownKind(kind);
  const key = [known, pirate, cell, low].join();
  const look = looks.get(key) ?? measure(known, pirate, cell, low);
  looks.set(key, look);
  return look;
}
