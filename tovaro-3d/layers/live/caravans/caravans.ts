/**
 * Trains of carts between the places where goods come from and the depot, by a timetable of server time. Routes that
 * would lead through a building are left out and reported; their loading points stand all the same.
 */

import { Group, Matrix4 } from 'three';
import type { Batch } from '../../../art/war/batches/batch.ts';
import { CARTS, type CartKind, rolled } from '../../../art/war/carts/carts.ts';
import type { Pose } from '../../../core/motion.ts';
import { record } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { textHash } from '../../../core/random.ts';
import { set } from '../../../core/set.ts';
import type { CaravansRecord } from '../../../records.ts';
import { shadePool } from '../../../services/gl/shade.ts';
import { probe } from '../../../services/probe.ts';
import type { CaravanLayer, LiveKit } from '../api.ts';
import { keepLines, layNext, type Routes, type Way } from '../marches/way.ts';
import { createLoadingPoints } from './loading-points.ts';
import { type Blocker, blockerOn, blockersOf, type Caravan, type Route, readCaravans, readRoutes } from './records.ts';
import { createTimetable, knowsItsLine, placeOn, roughlyOn, type Train } from './timetable.ts';

/** The most carts of a kind in one picture. */
const ROOM = { low: 24, medium: 48, high: 48 };
/** The most of one train: the first. */
const UNITS = { low: 2, medium: 6, high: 6 };
/** From the middle of a way to whoever goes past something on it, and from a train's head to its animals. */
const BESIDE = 8;
/** Tiles on which it comes out of the place where it was loaded. */
const SETS_OUT = 0.8;

/** What throws the shadow of an animal, and of a cart: wide, high and long. */
const BULK: Readonly<Record<CartKind, readonly [Vec3, Vec3]>> = {
  ox: [
    [0.6, 1.3, 1.6],
    [1.1, 1.2, 1.5],
  ],
  elephant: [
    [1.3, 2, 2.6],
    [1.4, 2.8, 1],
  ],
  horse: [
    [0.5, 1.8, 1.7],
    [1.1, 1.2, 1.4],
  ],
  cart: [
    [0.6, 0.8, 0.6],
    [0.7, 0.8, 1],
  ],
};

/** An animal or a cart on its way. */
interface Drawn {
  color: number;
  way: number;
  walking: number;
  seed: number;
  size: number;
  bulk: Vec3;
}

const matrix = new Matrix4();
const part = new Matrix4();

export function createCaravanLayer({ quality, models }: LiveKit): CaravanLayer {
  const low = quality === 'low';
  const points = createLoadingPoints(low);
  const shade = shadePool();
  const group = new Group().add(points.group, shade.mesh);
  group.name = 'caravans';
  let blockers: Blocker[] = [];
  let town: Parameters<CaravanLayer['setBlockers']>[0] | null = null;
  /** The host's last words, and the buildings that they were read with. */
  let told: { routes?: string; caravans?: string } = {};
  let toldAmong = blockers;
  let all: Route[] = [];
  let routes = new Map<string, Route>();
  let caravans: Caravan[] = [];
  /** One of each that look alike. */
  let sorts: Caravan[] = [];
  let trainsAt = createTimetable(caravans);
  let skipped: string[] = [];
  let ways: Way[] = [];
  const open: Routes = { tileAt: null, nudge: (point) => point };
  let frame = 0;
  /** Whether one has looked for its line in this frame. */
  let looked = false;

  function put(batch: Batch, { x, z, yaw }: Pose, { color, way, walking, seed, size, bulk }: Drawn): void {
    const slot = batch.alloc(0, color, undefined, 0);
    matrix.makeRotationY(yaw).multiply(part.makeScale(size, size, size));
    batch.set(slot, matrix.setPosition(x, 0, z));
    batch.setLookGait(slot, way, walking, seed);
    if (!low) shade.push(matrix.multiply(part.makeScale(...bulk)).setPosition(x, (size * bulk[1]) / 2, z));
  }

  /** Draws those of a train that are on the road and near enough. */
  function draw(
    { caravan, number, way: head, walking: moving, size }: Train,
    animals: Batch,
    carts: Batch,
    isNear: (place: Pose, beyond?: number) => boolean,
    drawn: Record<CartKind, number>,
  ): void {
    const { id, kind, road, color } = caravan;
    const { animalZ, cartZ, gap } = CARTS[kind];
    const front = Math.max(animalZ, cartZ);
    const walking = Math.min(1, 3 * moving);
    const units = Math.min(caravan.units, UNITS[quality]);
    for (let unit = 0; unit < units && drawn[kind] < ROOM[quality]; unit++) {
      const way = head - unit * gap;
      if (way < 0 || way > road.total || !isNear(roughlyOn(caravan, way), BESIDE)) continue;
      if (!knowsItsLine(caravan)) {
        if (looked) return;
        looked = true;
      }
      const animal = placeOn(caravan, way - front + animalZ);
      if (!isNear(animal)) continue;
      drawn[kind]++;
      const seed = (textHash(id, unit) % 628) / 100;
      const look = { color, walking, size: Math.min(size, way / SETS_OUT) };
      put(animals, animal, { ...look, way, seed, bulk: BULK[kind][0] });
      put(carts, placeOn(caravan, way - front + cartZ), {
        ...look,
        way: rolled(kind, way),
        seed: 0,
        bulk: BULK[kind][1],
      });
      if (probe.on) probe.track('caravan', `${id}:${number}:${unit}`, animal, moving > 0.02, performance.now());
    }
  }

  return {
    group,
    entries: points.group,
    count: () => caravans.length,
    skipped: () => skipped,
    entrySpots: () =>
      [...routes.values()].map(({ points }) => ({ x: points[0]!.x + 0.5, y: points[0]!.y + 0.5, kind: 'depot' })),
    setBlockers(city) {
      if (city.officials === town?.officials && city.plots === town.plots) return;
      town = city;
      blockers = blockersOf(city);
    },
    setTile(tileAt, streets) {
      set(open, { tileAt, streets });
    },
    set(feed) {
      const fields = record<CaravansRecord>(feed);
      const next = { routes: JSON.stringify(fields.routes), caravans: JSON.stringify(fields.caravans) };
      const sameRoutes = next.routes === told.routes;
      const sameRoads = sameRoutes && blockers === toldAmong;
      // Hosts tell of all of them again and again.
      if (sameRoads && next.caravans === told.caravans) return;
      told = next;
      toldAmong = blockers;
      if (!sameRoutes) {
        const before = new Map(all.map(({ id, way }) => [id, way]));
        all = readRoutes(feed, open);
        for (const { id, way } of all) keepLines(way, before.get(id));
        points.show(all);
      }
      if (!sameRoads) {
        skipped = [];
        routes = new Map();
        for (const route of all) {
          if (route.points.length < 2) continue;
          const blocker = blockerOn(route.points, blockers);
          if (blocker?.id) skipped.push(`${route.id}@${blocker.id}`);
          else routes.set(route.id, route);
        }
        ways = [...routes.values()].map(({ way }) => way);
      }
      caravans = readCaravans(feed, routes);
      sorts = [...new Map(caravans.map((caravan) => [`${caravan.kind} ${caravan.back}`, caravan])).values()];
      trainsAt = createTimetable(caravans);
    },
    update({ now, at: { x, z }, radius }) {
      if (!group.visible) return;
      layNext(ways, frame++, open, now);
      looked = false;
      const isNear = (place: Pose, beyond = 0) =>
        Math.abs(place.x - x) <= radius + beyond && Math.abs(place.z - z) <= radius + beyond;
      const drawn = { ox: 0, elephant: 0, horse: 0, cart: 0 };
      shade.begin();
      const trains = trainsAt(now);
      for (const { kind, back } of sorts) {
        // Asked for wherever they are: the models are ready when they come into sight.
        const animals = models.draught(kind);
        const carts = back ? models.emptyCart(kind) : models.loadedCart(kind);
        if (!animals || !carts) continue;
        for (const train of trains)
          if (train.caravan.kind === kind && train.caravan.back === back) draw(train, animals, carts, isNear, drawn);
      }
      shade.end();
      points.update(now / 1000);
    },
    dispose() {
      points.dispose();
      shade.dispose();
      group.removeFromParent();
    },
  };
}
