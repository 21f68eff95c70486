/** Finds out what a tap means: a fishing ground, a boat, a place, or the tile itself. */

import { Plane, Vector3 } from 'three';
import type { Point } from '../../../core/motion.ts';
import { aim } from '../../../services/input/aim.ts';
import { type Boat, OWN_BOAT } from '../boats/boat.ts';
import { showsChart } from '../camera/view.ts';
import { isWater, TILE, TILE_LETTERS } from '../chart/grid.ts';
import { islandAt, type SeaContext, zoneAt } from '../context.ts';
import { SHIPS } from '../kinds.ts';
import { AFLOAT_H, LAND_H } from '../land/ground.ts';
import type { SignedPlace } from '../land/signs.ts';
import type { SeaFigure } from '../port/landmarks.ts';
import type { SeaIsland, SeaSpot, SentId } from '../summary.ts';
import type { SeaTap } from './tap.ts';

/** Distances on the picture are in its pixels, on the chart in tiles. */
const SPOT = { reach: 44, around: 3.3 };
/** On the whole chart a fishing ground takes no more of the sea than a thumb on its mark. */
const MARK_REACH = 24;
const OWN_REACH = 30;
const BOAT_REACH = 34;
const BOAT_MARGIN = 22;
const PET_REACH = 30;
const PET_APART = 1;

const sea = new Plane(new Vector3(0, 1, 0), 0);

/** From a point of the picture to things of the world. */
interface Finger {
  /** Where it touches the picture, which reaches from −1 to 1 to the right and up. */
  at: Point;
  /** Pixels to a point; endless behind the camera. */
  to(x: number, height: number, z: number): number;
  /** Pixels to a line from one point to another. */
  toLine(a: Vector3, b: Vector3): number;
  /** Pixels between two points. */
  between(a: Vector3, b: Vector3): number;
  /** One tile to the right on the picture. */
  right: Vector3;
  /** Where it touches the water; null above the horizon. */
  water: Vector3 | null;
}

function fingerAt({ stage: { canvas, camera } }: SeaContext, clientX: number, clientY: number): Finger {
  const box = canvas.getBoundingClientRect();
  const [width, height] = [Math.max(1, box.width), Math.max(1, box.height)];
  const [px, py] = [clientX - box.left, clientY - box.top];
  const at = new Vector3();
  const onPicture = (point: Vector3): Point | null => {
    at.copy(point).applyMatrix4(camera.matrixWorldInverse);
    if (at.z >= 0) return null;
    at.applyMatrix4(camera.projectionMatrix);
    return { x: ((at.x + 1) / 2) * width, y: ((1 - at.y) / 2) * height };
  };
  const far = Number.POSITIVE_INFINITY;
  const away = (point: Point | null) => (point ? Math.hypot(point.x - px, point.y - py) : far);
  const ray = aim(canvas, camera, { clientX, clientY });
  return {
    at: { x: (2 * px) / width - 1, y: 1 - (2 * py) / height },
    to: (x, y, z) => away(onPicture(new Vector3(x, y, z))),
    toLine(a, b) {
      const [from, to] = [onPicture(a), onPicture(b)];
      if (!from || !to) return far;
      const [dx, dy] = [to.x - from.x, to.y - from.y];
      const length = dx * dx + dy * dy;
      const share = length > 0 ? ((px - from.x) * dx + (py - from.y) * dy) / length : 0;
      const t = Math.max(0, Math.min(1, share));
      return away({ x: from.x + t * dx, y: from.y + t * dy });
    },
    between(a, b) {
      const [from, to] = [onPicture(a), onPicture(b)];
      return from && to ? Math.hypot(to.x - from.x, to.y - from.y) : far;
    },
    right: new Vector3().setFromMatrixColumn(camera.matrixWorld, 0),
    water: ray.ray.intersectPlane(sea, new Vector3()),
  };
}

/** The zone around a tile, as taps tell it. */
function zoneOf(ctx: SeaContext, { x, y }: Point): { zone: SentId | null; locked: boolean } {
  const zone = zoneAt(ctx, x, y);
  return { zone: zone?.id ?? null, locked: zone?.locked ?? false };
}

const tileOf = (at: Vector3): Point => ({ x: Math.floor(at.x), y: Math.floor(at.z) });

function isOnOwnBoat({ boats }: SeaContext, finger: Finger): boolean {
  const own = boats.get(OWN_BOAT);
  return own?.shown === true && finger.to(own.at.x, 0.6, own.at.z) < OWN_REACH;
}

function pickSpot(ctx: SeaContext, finger: Finger): SeaTap | null {
  const { summary, layers, view } = ctx;
  const chart = showsChart(view);
  const reach = chart ? MARK_REACH : SPOT.reach;
  let best: SeaSpot | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const spot of summary.spots) {
    if (spot.zone !== 'sea_near' && !layers.fog.lit(spot.x, spot.y)) continue;
    const [x, z] = [spot.x + 0.5, spot.y + 0.5];
    const away = Math.min(finger.to(x, 3.2, z), finger.to(x, 0.3, z));
    const { water } = finger;
    const around = !chart && water !== null && Math.hypot(water.x - x, water.z - z) < SPOT.around;
    if ((around || away < reach) && (away < least || !best)) [best, least] = [spot, away];
  }
  return best && groundTap(ctx, best);
}

function groundTap(ctx: SeaContext, spot: SeaSpot): SeaTap {
  const { id, x, y } = spot;
  const { zone, locked } = zoneOf(ctx, spot);
  return { kind: 'sea_spot', id, x, y, zone: zone ?? (spot.zone === '' ? null : spot.zone), locked };
}

/** Pixels into a boat's reach, below 0 when the tap lies within it. */
function boatScore(finger: Finger, { at, yaw, ship }: Boat): number {
  const { length, beam, deck } = SHIPS[ship];
  const along = new Vector3(Math.sin(yaw), 0, Math.cos(yaw)).multiplyScalar(length);
  const across = finger.right.clone().multiplyScalar(beam);
  const middle = at.clone().setY(0.8 * deck);
  const width = finger.between(middle, across.add(middle));
  // Half of it lies behind the camera.
  if (width === Number.POSITIVE_INFINITY) return width;
  const reach = Math.max(BOAT_REACH, width + BOAT_MARGIN);
  return finger.toLine(middle.clone().sub(along), middle.clone().add(along)) - reach;
}

/** Of overlapping boats the one that the tap lies deeper in. */
function pickBoat(ctx: SeaContext, finger: Finger): SeaTap | null {
  let best: { boat: Boat; at: Vector3 } | null = null;
  let least = 0;
  const offer = (boat: Boat, at: Vector3, score: number) => {
    if (score < least) [best, least] = [{ boat, at }, score];
  };
  // On the chart the boats at the pier are but dots around the port's sign.
  const chart = showsChart(ctx.view);
  for (const boat of ctx.boats.values()) {
    if (!boat.shown || (chart && boat.owner === 'docked_boat')) continue;
    offer(boat, boat.at, boatScore(finger, boat));
    const pet = apart(boat);
    if (pet) offer(boat, pet, finger.to(pet.x, 0.8, pet.z) - PET_REACH);
  }
  if (!best) return null;
  const { boat, at } = best as { boat: Boat; at: Vector3 };
  return boatTap(ctx, boat, at);
}

/** A pet ashore, or far from its boat's middle, is tapped by itself. */
const apart = ({ pet, at }: Boat): Vector3 | null => (pet && pet.distanceTo(at) > PET_APART ? pet : null);

function boatTap(ctx: SeaContext, { owner, id, mine }: Boat, at: Vector3): SeaTap {
  const tile = tileOf(at);
  return {
    kind: owner,
    ...(owner !== 'me' && owner !== 'navy' && { id }),
    ...((owner === 'docked_boat' || owner === 'navy') && { mine }),
    ...tile,
    ...zoneOf(ctx, tile),
  };
}

const spotTap = (kind: 'sea_spot' | 'wreck', { id, x, y, zone }: SeaSpot): SeaTap => ({
  kind,
  id,
  x,
  y,
  ...(zone !== '' && { zone }),
});

const portTap = ({ summary: { port } }: SeaContext): SeaTap => ({ kind: 'port', x: port.x, y: port.y });

const figureTap = ({ kind, id, at }: SeaFigure): SeaTap => ({ kind, id, ...tileOf(at) });

const landingTap = ({ id, zone }: SeaIsland, { x, y }: Point): SeaTap => ({
  kind: 'island',
  id,
  x,
  y,
  ...(zone !== '' && { zone }),
});

/** Whoever taps a name means all that it names, not what lies behind its words. */
function pickNamed(ctx: SeaContext, { at }: Finger): SeaTap | null {
  const { summary, layers, labels, stage } = ctx;
  const place = labels.at(stage.camera, at.x, at.y) as Boat | SignedPlace | undefined;
  if (!place) return null;
  if ('owner' in place) return boatTap(ctx, place, apart(place) ?? place.at);
  if ('berths' in place) return portTap(ctx);
  if ('at' in place) return figureTap(place);
  if (!('landing' in place)) return summary.wrecks.includes(place) ? spotTap('wreck', place) : groundTap(ctx, place);
  const { landing, cx, cy } = place;
  if (landing && layers.fog.lit(landing.x, landing.y)) return landingTap(place, landing);
  return tileTap(ctx, { x: Math.floor(cx), y: Math.floor(cy) });
}

/** The nearest of the places that can be tapped, each within a reach of its own. */
function pickPlace(ctx: SeaContext, finger: Finger): SeaTap | null {
  const { summary, layers, grid } = ctx;
  const { fog, landmarks } = layers;
  let best: SeaTap | null = null;
  let least = Number.POSITIVE_INFINITY;
  const offer = (away: number, reach: number, tap: () => SeaTap) => {
    if (away < reach && away < least) [best, least] = [tap(), away];
  };
  const toTile = ({ x, y }: Point, height: number) => finger.to(x + 0.5, height, y + 0.5);
  for (const spot of showsChart(ctx.view) ? [] : summary.spots)
    if (fog.lit(spot.x, spot.y)) offer(0.8 * toTile(spot, 0.3), 40, () => spotTap('sea_spot', spot));
  for (const wreck of summary.wrecks)
    if (fog.lit(wreck.x, wreck.y)) offer(toTile(wreck, 0.5), 34, () => spotTap('wreck', wreck));
  const { port } = summary;
  offer(finger.to(port.pier.x1 + 3, 3, port.y + 0.5), 46, () => portTap(ctx));
  for (const node of summary.nodes) {
    if (node.kind === 'sea_spot' || !fog.lit(node.x, node.y)) continue;
    const { id, kind: nodeKind, x, y } = node;
    const island = () => islandAt(ctx, x, y)?.id ?? null;
    const height = (LAND_H[grid.at(x, y)] ?? AFLOAT_H) + 0.6;
    offer(toTile(node, height), 30, () => ({ kind: 'node', id, nodeKind, x, y, island: island() }));
  }
  for (const figure of landmarks.figures) {
    const { at } = figure;
    if (fog.lit(at.x, at.z)) offer(finger.to(at.x, at.y, at.z), 36, () => figureTap(figure));
  }
  for (const island of summary.islands) {
    const { landing } = island;
    if (landing && fog.lit(landing.x, landing.y)) offer(toTile(landing, 1.2), 30, () => landingTap(island, landing));
  }
  return best;
}

function kindOfTile(code: number): SeaTap['kind'] {
  if (code === TILE.pier) return 'pier';
  if (code === TILE.mainland) return 'port';
  if (code === TILE.reef) return 'reef';
  if (code === TILE.wreck) return 'wreck';
  return isWater(code) ? 'sea' : 'land';
}

function tileTap(ctx: SeaContext, at: Point): SeaTap {
  const { summary, grid, layers } = ctx;
  const lit = layers.fog.lit(at.x, at.y);
  const within = (spots: SeaSpot[], reach: number) =>
    lit ? spots.find(({ x, y }) => Math.hypot(x - at.x, y - at.y) < reach) : undefined;
  const spot = within(summary.spots, 3.6);
  if (spot) return spotTap('sea_spot', spot);
  const wreck = within(summary.wrecks, 2.6);
  if (wreck) return spotTap('wreck', wreck);
  const code = grid.at(at.x, at.y);
  const kind = kindOfTile(code);
  const island = islandAt(ctx, at.x, at.y)?.id ?? null;
  return {
    kind,
    ...(kind === 'land' && island !== null && { id: island }),
    ...at,
    tile: TILE_LETTERS[code]!,
    island,
    ...(!lit && kind !== 'port' && { fog: true as const }),
  };
}

/** What is there at a point of the page; null for the sky. */
export function pick(ctx: SeaContext, clientX: number, clientY: number): SeaTap | null {
  const finger = fingerAt(ctx, clientX, clientY);
  const tap =
    pickNamed(ctx, finger) ??
    // The own boat goes before all but names.
    (isOnOwnBoat(ctx, finger) ? null : pickSpot(ctx, finger)) ??
    pickBoat(ctx, finger) ??
    pickPlace(ctx, finger) ??
    (finger.water && tileTap(ctx, tileOf(finger.water)));
  return tap && { ...tap, ...(tap.zone === undefined && zoneOf(ctx, tap)) };
}
