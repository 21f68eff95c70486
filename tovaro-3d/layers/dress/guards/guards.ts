/** Guards at the gates, archers on the towers, patrols on the wall, and braziers that burn at night. */

import {
  type Axis,
  cityCentre,
  gatesOf,
  isWall,
  outward,
  pierTiles,
  type TileAt,
} from '../../../art/buildings/walls/layout.ts';
import type { DressFrame, DressKit, DressPart } from '../api.ts';
import { type Answer, carryOn, type DressPlace, type Ground } from '../scenery.ts';
import { brazier } from './brazier.ts';
import { type Patrol, patrol, patrolOn, SHORTEST, wallReader } from './patrol.ts';
import { cornerPosts, gatePosts, type Post, standGuard, towerPost } from './posts.ts';

/** What stands in reach; there are -1 gates until somebody has looked. */
interface GuardStats {
  posts: number;
  runs: number;
  patrols: number;
  braziers: number;
  gates: number;
}

/** Who keeps watch in one square of the map. */
interface Watch {
  posts: Post[];
  /** Stretches of the wall that begin here, with a patrol or too short for one. */
  runs: number;
  patrols: Patrol[];
  braziers: number;
}

const SIDE = 32;
const RANGE = 40;

export function createGuards({ quality, scenery }: DressKit): DressPart<GuardStats> {
  const low = quality === 'low';
  // Keyed by the place itself, so a watch can be freed once nobody holds its place any more.
  const watches = new WeakMap<DressPlace, Watch>();
  let [gates, clock] = [-1, 0];

  // Builds one square in steps, and at each `yield` the caller can leave off and go on later.
  // Whichever read through `tileAt` meets a missing tile sets `late`, also for neighbours beyond
  // the square, and the answer is then 'not yet'.
  function* build(watch: Watch, x0: number, y0: number, ground: Ground): Generator<void, Answer> {
    const { city, props } = ground;
    const [x1, y1] = [Math.min(x0 + SIDE, city.width), Math.min(y0 + SIDE, city.height)];
    let late = false;
    /** Beyond the map's edge there is nothing to wait for. */
    const tileAt: TileAt = (x, y) => {
      const tile = ground.tileAt(x, y);
      late ||= tile === ' ' && x >= 0 && y >= 0 && x < city.width && y < city.height;
      return tile;
    };
    const wall: [x: number, y: number][] = [];
    for (let y = y0; y < y1; y++) for (let x = x0; x < x1; x++) if (isWall(tileAt(x, y))) wall.push([x, y]);
    if (late) return 'not yet';
    yield;
    // The gates of the whole town are read past the wrapper above, so a missing tile far away does
    // not hold up this square.
    const openings = gatesOf(city, ground.tileAt);
    gates = openings.length;
    // A gate belongs to the square its centre lies in. The upper bounds are left out, so a centre
    // at x 32 falls to the second square and not to both.
    const own = openings.filter(({ cx, cz }) => cx >= x0 && cx < x1 && cz >= y0 && cz < y1);
    if (wall.length + own.length === 0) return 'never';
    const centre = cityCentre(city);
    const { runAt, towerAt, walkFrom } = wallReader(tileAt, pierTiles(openings));
    yield;
    for (const opening of own) {
      const { axis, line, a, b } = opening;
      // The values are thrown away: these reads are there to set `late` if a tile beside the gate
      // is still missing.
      for (const end of [a - 1, b + 1]) tileAt(...((axis === 'x' ? [end, line] : [line, end]) as [number, number]));
      const { posts, braziers } = gatePosts(opening, centre, tileAt, low);
      watch.posts.push(...posts);
      watch.braziers += braziers.length;
      for (const { x, z } of braziers) brazier(props, x, z);
      yield;
    }
    for (const [i, [x, y]] of wall.entries()) {
      const run = runAt(x, y);
      if (run === 'corner') watch.posts.push(...cornerPosts(x, y, centre, low));
      else if (run === 'x' || run === 'z') watchTile(x, y, run);
      if (i % 8 === 7) yield;
    }
    // When a square is built anew, its guards would all start afresh. The keys, made of outfit and
    // place or of the numbers of the walk, pair them with those of the previous build.
    const old = ground.before && watches.get(ground.before);
    if (old) {
      watch.posts = carryOn(watch.posts, old.posts, ({ outfit, x, y, z }) => [outfit, x, y, z].join());
      watch.patrols = carryOn(watch.patrols, old.patrols, ({ walk }) => Object.values(walk).join());
    }
    return late ? 'not yet' : 'built';

    function watchTile(x: number, y: number, axis: Axis): void {
      const out = axis === 'x' ? outward(y + 0.5, centre.z) : outward(x + 0.5, centre.x);
      if (towerAt(x, y, axis)) {
        if (!low) watch.posts.push(towerPost(x, y, axis, out));
        return;
      }
      // This is null unless a walk begins on this very tile, so a stretch counts once, in the
      // square where it begins, even if it ends in the next one.
      const b = walkFrom(x, y, axis);
      if (b === null) return;
      const [a, line] = axis === 'x' ? [x, y] : [y, x];
      watch.runs++;
      // Both ends belong to the walk: from 10 to 14 are five tiles, just enough for a patrol.
      if (b - a + 1 >= SHORTEST) watch.patrols.push(patrolOn({ axis, line, a, b, out }, low));
    }
  }

  function* squares({ city, at }: DressFrame, reach: number): Generator<DressPlace> {
    // Squares start at multiples of `SIDE`, wherever the middle is. With the middle at 100 and a
    // reach of 40, 60 is rounded down to 32, and the squares begin at 32, 64, 96 and 128, if the
    // map goes that far. Near the edge the negative start becomes 0.
    const first = (middle: number) => Math.max(0, Math.floor((middle - reach) / SIDE) * SIDE);
    for (let y = first(at.z); y < Math.min(city.height, at.z + reach); y += SIDE)
      for (let x = first(at.x); x < Math.min(city.width, at.x + reach); x += SIDE) {
        const place: DressPlace = {
          key: `${x} ${y}`,
          x: x + SIDE / 2,
          z: y + SIDE / 2,
          reach: SIDE / 2,
          build(ground) {
            const watch = { posts: [], runs: 0, patrols: [], braziers: 0 };
            // Entered before the generator takes its first step, so the lookups with `!` below
            // find a watch for a place whose build has been asked for.
            watches.set(place, watch);
            return build(watch, x, y, ground);
          },
        };
        yield place;
      }
  }

  const kind = scenery.add(RANGE, squares);
  const near = () => kind.near.map(({ place }) => watches.get(place)!);

  return {
    update(frame) {
      clock += frame.dt;
      for (const { place } of kind.near) {
        const { posts, patrols } = watches.get(place)!;
        for (const one of posts) standGuard(one, frame);
        for (const one of patrols) patrol(one, frame, clock);
      }
    },
    stats() {
      const sum = (count: (watch: Watch) => number) => near().reduce((all, watch) => all + count(watch), 0);
      return {
        posts: sum(({ posts }) => posts.length),
        runs: sum(({ runs }) => runs),
        patrols: sum(({ patrols }) => patrols.length),
        braziers: sum(({ braziers }) => braziers),
        gates,
      };
    },
    dispose() {},
  };
}
