/**
 * Trains of carts between the places where goods come from and the depot, by a timetable of server time. Routes that
 * would lead through a building are left out and reported; their loading points stand all the same.
 */

import { Group, Matrix4 } from 'three';
import type { Batch } from '../../../art/war/batches/batch.ts';
import { CARTS, type CartKind, rolled } from '../../../art/war/carts/carts.ts';
import type { Pose } from '../../../core/motion.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { textHash } from '../../../core/random.ts';
import { set } from '../../../core/set.ts';
import { shadePool } from '../../../services/gl/shade.ts';
import { probe } from '../../../services/probe.ts';
import type { CaravanLayer, LiveKit } from '../api.ts';
import { layNext, type Routes, type Way } from '../marches/way.ts';
import { createLoadingPoints } from './loading-points.ts';
import { type Blocker, blockerOn, blockersOf, type Caravan, type Route, readCaravans, readRoutes } from './records.ts';
import { lineUp, placeOn, trainsAt } from './timetable.ts';

/** The most carts of a kind in one picture. */
const ROOM = { low: 24, medium: 48, high: 48 };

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
  let routes = new Map<string, Route>();
  let caravans: Caravan[] = [];
  let skipped: string[] = [];
  let ways: Way[] = [];
  const open: Routes = { tileAt: null, nudge: (point) => point };
  let frame = 0;

  function put(batch: Batch, { x, z, yaw }: Pose, { color, way, walking, seed, bulk }: Drawn): void {
    const slot = batch.alloc(0, color, undefined, 0);
    batch.set(slot, matrix.makeRotationY(yaw).setPosition(x, 0, z));
    batch.setLookGait(slot, way, walking, seed);
    if (!low) shade.push(matrix.multiply(part.makeScale(...bulk)).setPosition(x, bulk[1] / 2, z));
  }

  /** Draws those of a train that are on the road and near enough. */
  function draw(
    caravan: Caravan,
    now: number,
    isNear: (place: Pose) => boolean,
    drawn: Record<CartKind, number>,
  ): void {
    const { id, kind, way: road, back, color, units } = caravan;
    // Asked for wherever it is: its models are ready when it comes into sight.
    const animals = models.draught(kind);
    const carts = back ? models.emptyCart(kind) : models.loadedCart(kind);
    if (!animals || !carts) return;
    const { animalZ, cartZ, gap } = CARTS[kind];
    const front = Math.max(animalZ, cartZ);
    for (const [train, head] of trainsAt(caravan, now).entries()) {
      const walking = Math.min(1, 3 * head.walking);
      for (let unit = 0; unit < units && drawn[kind] < ROOM[quality]; unit++) {
        const way = head.way - unit * gap;
        if (way < 0 || way > road.path.total) continue;
        const animal = placeOn(caravan, way - front + animalZ);
        if (!isNear(animal)) continue;
        drawn[kind]++;
        const seed = (textHash(id, unit) % 628) / 100;
        put(animals, animal, { color, way, walking, seed, bulk: BULK[kind][0] });
        put(carts, placeOn(caravan, way - front + cartZ), {
          color,
          way: rolled(kind, way),
          walking,
          seed: 0,
          bulk: BULK[kind][1],
        });
        if (probe.on) {
          const moving = head.walking > 0.02;
          probe.track('caravan', `${id}:${train}:${unit}`, animal, moving, performance.now());
        }
      }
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
      blockers = blockersOf(city);
    },
    setTile(tileAt, streets) {
      set(open, { tileAt, streets });
    },
    set(feed) {
      const all = readRoutes(feed, open);
      points.show(all);
      skipped = [];
      routes = new Map();
      for (const route of all) {
        if (route.points.length < 2) continue;
        const blocker = blockerOn(route.points, blockers);
        if (blocker?.id) skipped.push(`${route.id}@${blocker.id}`);
        else routes.set(route.id, route);
      }
      ways = [...routes.values()].map(({ way }) => way);
      caravans = readCaravans(feed, routes, low);
      lineUp(caravans);
    },
    update({ now, at: { x, z }, radius }) {
      if (!group.visible) return;
      layNext(ways, frame++, open);
      const isNear = (place: Pose) => Math.abs(place.x - x) <= radius && Math.abs(place.z - z) <= radius;
      const drawn = { ox: 0, elephant: 0, horse: 0, cart: 0 };
      shade.begin();
      for (const caravan of caravans) draw(caravan, now, isNear, drawn);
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
