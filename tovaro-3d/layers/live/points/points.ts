/** Places in the wild that players, legions and rebels fight for, with whoever holds them. */

import { Group, Matrix4, Plane, type Raycaster, Vector3 } from 'three';
import type { Standing } from '../../../art/env/gatherings.ts';
import { type PointModel, pointModel } from '../../../art/env/points/point.ts';
import { radiusOf } from '../../../art/env/points/yard.ts';
import { FlyingFlags } from '../../../art/war/flags/flying-flags.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { JobQueue } from '../../../core/frame.ts';
import type { Spot } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { CityModel } from '../../../model/types.ts';
import type { LiveKit, MineLayer } from '../api.ts';
import { createHolds } from '../marks/holds.ts';
import { CAMP_DEPTH, type Camps, campSide, campsOf, createGuards, standingAtCamps } from './guards.ts';
import { plateOf } from './plates.ts';
import { readReply, type WildPoint } from './records.ts';

interface Place {
  point: WildPoint;
  model: PointModel | null;
  /** What the model looks like: the old one stays until a new one stands. */
  look: string;
  /** Kept when the model goes, so that the plate does not jump. */
  top: number;
  reach: number;
  /** Where its guards camp, and the land for which that was found. */
  side: number;
  land: CityModel | null;
  /** What stands in the camps there, as it was found last. */
  camps: Camps | null;
}

/** How far models reach around the view, in tiles; they go a little farther out than they come. */
const RANGE = { low: 50, medium: 70, high: 70 };
const BEYOND = 10;
const SCAN_EVERY = 6;
/** Milliseconds a frame for a new model. */
const BUDGET = 2;
/** People are too small to be seen from farther away. */
const GUARDED = { low: 32, medium: 45, high: 60 };

const lookOf = ({ kind, band, step }: WildPoint) => `${kind} ${band} ${step}`;

/** The ground that belongs to a point, however little is built there. */
const LEAST_REACH = 1.2;
const GROUND = new Plane(new Vector3(0, 1, 0), 0);

const siteOf = ({ point, reach, side }: Place) => ({ x: point.x + 0.5, z: point.y + 0.5, yaw: 0, reach, side });

/** What needs to be free around a point: its works, its guards' tents with the crowns beside them, and who comes. */
function roomOf({ band, step, guards, rallying }: WildPoint): number {
  const camp = guards ? Math.ceil(radiusOf(band, step) + CAMP_DEPTH + 2) : 0;
  return Math.max(5 + band + (rallying ? 2 : 0), camp);
}

const matrix = new Matrix4();
const scale = new Matrix4();

export function createPoints({ quality, labels, models }: LiveKit): MineLayer {
  const low = quality === 'low';
  const holds = createHolds(quality, labels);
  const guards = createGuards(quality, models);
  const flags = new FlyingFlags();
  const group = new Group().add(holds.group, guards.group, flags.mesh);
  group.name = 'mines';
  const places = new Map<string, Place>();
  const queue = new JobQueue();
  let yields: (readonly [id: string, text: string])[] = [];
  let tileAt: Parameters<MineLayer['setTile']>[0] = () => ' ';
  let streets: Parameters<MineLayer['setTile']>[1] | null = null;
  let changed = false;
  let second = 0;
  /** What stands in all camps that show, and the same as text. */
  let camps: readonly Standing[] = [];
  let campsStamp = '[]';

  function drop(place: Place): void {
    if (place.model) {
      disposeTree(place.model.group);
      changed = true;
    }
    place.model = null;
    place.look = '';
    queue.drop(place.point.id);
  }

  function* build(place: Place) {
    const look = lookOf(place.point);
    const { kind, band, step, x, y } = place.point;
    const model = yield* pointModel(kind, band, step, quality);
    if (place.model) disposeTree(place.model.group);
    model.group.position.set(x + 0.5, 0, y + 0.5);
    for (const mesh of model.group.children) mesh.castShadow = !low;
    group.add(model.group);
    set(place, { model, look, reach: model.reach, land: null });
    place.top = Math.max(model.top, model.flags[0]!.h) + 0.8;
    changed = true;
  }

  function scan(x: number, z: number, range: number): void {
    queue.keepRunning();
    const land = streets?.().city ?? null;
    for (const place of places.values()) {
      const away = Math.hypot(place.point.x + 0.5 - x, place.point.y + 0.5 - z);
      if (away > range + BEYOND) drop(place);
      else if (place.model && place.point.guards && place.land !== land) {
        place.side = campSide(siteOf(place), place.point.band, tileAt);
        place.land = land;
      }
      if (away < range && place.look !== lookOf(place.point)) queue.add(place.point.id, away, () => build(place));
    }
    const camping = [...places.values()].filter(({ model, point }) => model && (point.guards || point.rallying));
    // Ground that has arrived meanwhile may turn them.
    for (const place of camping) place.camps = campsOf(place.point, siteOf(place), tileAt);
    const standing = camping.flatMap(({ camps }) => standingAtCamps(camps!));
    const stamp = JSON.stringify(standing);
    // Everybody looks for another way once it is another list.
    if (stamp === campsStamp) return;
    campsStamp = stamp;
    camps = standing;
  }

  /** Each cloth turns to the camera, so that everybody can tell whose it is. */
  function hoist({ model, point: { holder, x, y } }: Place, now: number, camera: Spot): void {
    if (!model || !holder) return;
    for (const { x: px, z: pz, h, w } of model.flags) {
      const wx = x + 0.5 + px;
      const wz = y + 0.5 + pz;
      const size = 1.45 * w;
      const sway = low ? 0 : 0.12 * Math.sin(now / 420 + wx);
      matrix.makeRotationY(Math.atan2(camera.x - wx, camera.z - wz) + sway);
      matrix.multiply(scale.makeScale(size, size, size)).setPosition(wx, h - 0.05 - 0.375 * size, wz);
      flags.push(matrix, holder.color, holder.emblem);
    }
  }

  function showGuards(x: number, z: number): void {
    const near = [...places.values()].filter(
      ({ model, point }) =>
        model && (point.guards || point.rallying) && Math.hypot(point.x - x, point.y - z) < GUARDED[quality],
    );
    guards.begin();
    for (const place of near) {
      const site = siteOf(place);
      place.camps ??= campsOf(place.point, site, tileAt);
      guards.show(place.point, site, place.camps);
    }
    guards.end();
  }

  function label(now: number): void {
    const clock = Math.floor(now / 1000);
    if (clock !== second) changed ||= [...places.values()].some(({ point }) => point.rallying);
    second = clock;
    if (!changed) return;
    changed = false;
    holds.set(
      // A plate over bare ground would name nothing.
      [...places.values()].flatMap(({ model, point, top, reach }) => {
        const { id, x, y } = point;
        return model ? [{ id, x: x + 0.5, z: y + 0.5, top, radius: reach, words: plateOf(point, now) }] : [];
      }),
    );
    for (const [id, text] of yields) holds.produce(id, text);
    yields = [];
  }

  return {
    group,
    set(reply) {
      const { points, covers } = readReply(reply);
      const listed = new Set(points.map(({ id }) => id));
      for (const [id, place] of places) {
        if (listed.has(id) || !covers(place.point)) continue;
        drop(place);
        places.delete(id);
      }
      for (const point of points) {
        const place = places.get(point.id);
        if (!place) {
          const site = { reach: 2 + point.band, side: Math.PI / 2, land: null, camps: null };
          places.set(point.id, { point, model: null, look: '', top: 2.6, ...site });
          continue;
        }
        const { stamp, x, y } = place.point;
        if (point.mine && stamp && point.stamp && stamp !== point.stamp) yields.push([point.id, point.harvest]);
        if (x !== point.x || y !== point.y) drop(place);
        place.point = point;
        place.land = null;
        place.camps = null;
      }
      changed = true;
    },
    update({ now, tick: frame, at: { x, z }, eye: camera, far }) {
      if (frame % SCAN_EVERY === 0) scan(x, z, RANGE[quality] * Math.max(1, far / 40));
      flags.begin();
      for (const place of places.values()) hoist(place, now, camera);
      flags.end();
      showGuards(x, z);
      label(now);
      holds.update(now, x, z, far, frame);
    },
    work() {
      if (queue.size === 0) return false;
      queue.run(BUDGET);
      return true;
    },
    clearings: () => [...places.values()].map(({ point }) => ({ x: point.x, y: point.y, r: roomOf(point) })),
    setTile(lookup, roads) {
      tileAt = lookup;
      streets = roads;
    },
    pos(id) {
      const point = places.get(id)?.point;
      return point ? { x: point.x, y: point.y } : null;
    },
    standing: () => camps,
    active: () => [...places.values()].some(({ point }) => point.mine || point.battle || point.rallying),
    dots: () =>
      [...places.values()].map(({ point: { x, y, mine, holder } }) => {
        const held = holder?.kind === 'rebel' ? '#d8342a' : holder ? '#3a7ae0' : '#9a9a9a';
        return { x, y, mine, color: mine ? '#3ad05a' : held };
      }),
    pick(ray: Raycaster) {
      let best: { id: string; x: number; y: number; d: number } | null = null;
      const floor = ray.ray.intersectPlane(GROUND, new Vector3());
      for (const { model, point } of places.values()) {
        if (!model) continue;
        const { id, x, y } = point;
        // What is built there, or the ground between it: over both one sees, and means, what lies behind.
        const within = floor && Math.hypot(floor.x - x - 0.5, floor.z - y - 0.5) < Math.max(LEAST_REACH, model.reach);
        model.group.updateWorldMatrix(true, true);
        const d = ray.intersectObject(model.group)[0]?.distance ?? (within ? floor.distanceTo(ray.ray.origin) : null);
        if (d !== null && (!best || d < best.d)) best = { id, x, y, d };
      }
      return best;
    },
    dispose() {
      queue.clear();
      for (const place of places.values()) drop(place);
      places.clear();
      holds.dispose();
      guards.dispose();
      flags.dispose();
      group.removeFromParent();
    },
  };
}
