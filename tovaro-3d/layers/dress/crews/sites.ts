/** Who works where in the country: masons, miners, woodcutters, pickers, sawyers, and those who push barrows. */

import { PET_FUR } from '../../../art/env/life/blob-pet.ts';
import { type Quarry, quarryAt, stoneOf } from '../../../art/env/outdoor/quarries.ts';
import { sawPlace } from '../../../art/env/outdoor/workplaces.ts';
import { officialYaw } from '../../../art/kit/facing.ts';
import type { Point, Spot } from '../../../core/motion.ts';
import { finite, record, text } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import { tileHash } from '../../../core/random.ts';
import type { CityModel, Field, OfficialBuilding, ResourceNode } from '../../../model/types.ts';
import type { Outfit } from '../figures/outfits.ts';
import { type Act, type Worker, worker } from '../workers.ts';
import { type Pusher, pusher } from './pusher.ts';

/** The people of one place. */
export interface Crew {
  workers: readonly Worker[];
  pushers: readonly Pusher[];
}

/** A place with work to do. `crew` is asked until it answers: null waits for land that has not arrived. */
interface Site extends Spot {
  /** With another one its people begin anew. */
  key: string;
  crew(): Crew | null;
}

type TileAt = (x: number, y: number) => string;

const SIZE = 1.35;
const BACK = Math.PI;
const VEINS = new Set(['iron_vein', 'coal_seam', 'gold_vein']);
const TREES = new Set(['tree', 'hardwood_tree']);
/** The share of places where somebody is at work. */
const SHARES: Readonly<Record<string, number>> = { orchard: 0.45, dry: 0.3, garden: 0.3 };

const NOBODY: Crew = { workers: [], pushers: [] };

const furOf = ({ x, z }: Spot) => PET_FUR[Math.floor(9 * tileHash(Math.floor(7 * x), Math.floor(7 * z), 5))]!;

function at(outfit: Outfit, act: Act, { x, y = 0, z }: Spot & { y?: number }, yaw: number, seed: number): Worker {
  return worker({ outfit, act, x, y, z, yaw, size: SIZE, fur: furOf({ x, z }), phase: (37 * seed) % 40 });
}

const facing = (from: Spot, to: Spot) => Math.atan2(to.x - from.x, to.z - from.z);

function quarryCrew({ crew }: Quarry, low: boolean): Crew {
  const { masons, pick, sled, barrow } = crew;
  const [[mx, mz], [ex, ez]] = masons;
  const workers = [
    at('shipwright', 'hammer', { x: mx, z: mz }, BACK, 1),
    at('smith', 'hammer', { x: ex, z: ez }, -Math.PI / 2, 2),
    at('smith', 'hammer', pick, BACK, 3),
  ];
  // They rock the sled forward with levers.
  if (!low)
    for (const side of [-1, 1]) {
      const x = sled.x + 0.85 * side * Math.cos(sled.yaw);
      const z = sled.z - 0.85 * side * Math.sin(sled.yaw);
      workers.push(at('plain', 'saw', { x, y: sled.y, z }, facing({ x, z }, sled), 4 + side));
    }
  const [from, to] = barrow.map(([x, z]) => ({ x, z })) as [Spot, Spot];
  return { workers, pushers: [pusher(from, to, furOf(from), SIZE, 22)] };
}

/** Whoever works there stands beside what is worked, never in it. */
function nodeCrew({ kind, x, y }: ResourceNode): Crew {
  const luck = tileHash(x, y, 41);
  const middle = { x: x + 0.5, z: y + 0.5 };
  const one = (outfit: Outfit, act: Act, dx: number, dz: number, yaw?: number): Crew => {
    const place = { x: middle.x + dx, z: middle.z + dz };
    return { ...NOBODY, workers: [at(outfit, act, place, yaw ?? facing(place, middle), 9 * luck)] };
  };
  if (kind === 'stone_quarry') return one('smith', 'hammer', -0.95, -0.6, BACK);
  if (VEINS.has(kind)) return one('smith', 'hammer', 0.1, 0.95, BACK);
  if (TREES.has(kind) && luck < 0.5) return one('smith', 'hammer', 0.95, 0.2);
  return kind === 'berry_bush' ? one('farmer', 'bow', 0.95, 0.2) : NOBODY;
}

function fieldCrew({ x, y, w, h, ground }: Field): Crew {
  const luck = tileHash(x, y, 41);
  if (luck >= (SHARES[text(ground)] ?? 0)) return NOBODY;
  const middle = { x: x + w / 2, z: y + h / 2 };
  const one =
    ground === 'orchard'
      ? at('farmer', 'bow', { x: middle.x + 0.7, z: middle.z + 0.3 }, Math.atan2(-0.7, -0.3), 9 * luck)
      : at('farmer', 'hammer', { x: x + 0.6, z: middle.z }, Math.PI / 2, 9 * luck);
  return { ...NOBODY, workers: [one] };
}

/** The yard of a hut reaches this far around it. */
const AROUND = 6;

function sawyers(city: CityModel, tileAt: TileAt, hut: OfficialBuilding): Crew | null {
  for (let y = Math.max(0, hut.y - AROUND); y < Math.min(city.height, hut.y + hut.h + AROUND); y++)
    for (let x = Math.max(0, hut.x - AROUND); x < Math.min(city.width, hut.x + hut.w + AROUND); x++)
      if (tileAt(x, y) === ' ') return null;
  const saw = sawPlace(city, tileAt, hut);
  if (!saw) return NOBODY;
  const workers = [-1, 1].map((side) => {
    const place = { x: saw.x + 0.75 * side * Math.cos(saw.yaw), z: saw.z - 0.75 * side * Math.sin(saw.yaw) };
    return at('plain', 'saw', place, facing(place, saw), 7.25 - 0.25 * side);
  });
  return { ...NOBODY, workers };
}

/** Barrows go to and fro before the door of a mine. */
function mineCrew({ door, facing: side }: OfficialBuilding): Crew {
  const yaw = officialYaw(side);
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  const { x, y } = record<Point>(door);
  const before = (far: number): Spot => ({
    x: Number(x) + 0.5 + 0.45 * cos + (far + 0.2) * sin,
    z: Number(y) + 0.5 - 0.45 * sin + (far + 0.2) * cos,
  });
  return { ...NOBODY, pushers: [pusher(before(1.1), before(3.6), furOf(before(1.1)), SIZE, 16)] };
}

/** All places up to `reach` tiles away. */
export function* sitesNear(
  city: CityModel,
  tileAt: TileAt,
  here: Spot,
  reach: number,
  quality: Quality,
): Generator<Site> {
  const near = (x: number, z: number) => Math.abs(x - here.x) < reach && Math.abs(z - here.z) < reach;
  for (const quarry of stoneOf(city).quarries) {
    const [x, z] = quarry.crew.masons[0];
    if (near(x, z))
      yield {
        key: `q:${quarry.key} ${JSON.stringify(quarry.crew)}`,
        x,
        z,
        crew: () => quarryCrew(quarry, quality === 'low'),
      };
  }
  for (const node of city.nodes)
    if (near(node.x, node.y) && !(node.kind === 'stone_quarry' && quarryAt(city, node.x, node.y)))
      yield { key: `n:${node.id} ${node.kind} ${node.x} ${node.y}`, x: node.x, z: node.y, crew: () => nodeCrew(node) };
  for (const official of city.officials) {
    const { id, kind, x, y, door } = official;
    const { x: dx, y: dy } = record<Point>(door);
    if (!near(x, y) || finite(dx) === undefined || finite(dy) === undefined) continue;
    const key = `o:${id} ${dx} ${dy}`;
    if (kind === 'lumber_hut') yield { key, x, z: y, crew: () => sawyers(city, tileAt, official) };
    if (kind === 'mine_cave') yield { key, x, z: y, crew: () => mineCrew(official) };
  }
  // Gardens behind houses are their owners' own.
  for (const field of city.fields)
    if (!field.id.startsWith('y-') && near(field.x, field.y))
      yield { key: `f:${field.id} ${field.x} ${field.y}`, x: field.x, z: field.y, crew: () => fieldCrew(field) };
}
