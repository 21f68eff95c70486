/**
 * The yards around official buildings, and what is dressed in the same way: the soldiers' camp, the avenue between its
 * gates, and the dock. `LAYOUTS` says who lays out which.
 */

import type { Standing } from '../../../art/env/gatherings.ts';
import { lookup, parsePoint } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import type { OfficialKind } from '../../../model/officials.ts';
import type { CityModel, OfficialBuilding, TileBounds } from '../../../model/types.ts';
import { type Company, put } from '../../live/marches/place.ts';
import type { DressFrame, DressKit, DressPart } from '../api.ts';
import type { Answer, Beast, DressPlace, Ground } from '../scenery.ts';
import { driveWorkers } from '../workers.ts';
import { camp, march } from './camp.ts';
import { festival } from './festival.ts';
import { dock, fishMarket, shipyard } from './harbour.ts';
import { pagoda, temple } from './sacred.ts';
import { clinic, depot, granary, hall, postOffice, school, shop, stable, teahouse } from './services.ts';
import { workshop } from './workshops.ts';
import { type Layout, Yard } from './yard.ts';

/** Whose ground stays as it is has none. */
const LAYOUTS: Readonly<Record<OfficialKind | 'pagoda' | 'shipyard' | '__camp' | '__march' | '__dock', Layout | null>> =
  {
    workshop,
    shipyard,
    stable,
    granary,
    fish_market: fishMarket,
    teahouse,
    post_office: postOffice,
    clinic,
    hall,
    school,
    temple,
    pagoda,
    festival_square: festival,
    depot,
    shop,
    dock: null,
    warehouse: null,
    apartment: null,
    lighthouse: null,
    market: null,
    board: null,
    market_board: null,
    watchtower: null,
    mine_cave: null,
    lumber_hut: null,
    fisher_hut: null,
    farm_office: null,
    parade_ground: null,
    __camp: camp,
    __march: march,
    __dock: dock,
  };

/**
 * Null both for kinds that are listed without a yard and for kinds that are not listed.
 */
export const layoutOf = (kind: string): Layout | null => lookup(LAYOUTS, kind, null);

type WalkerStats = [id: string, outfit: string, x: number, z: number, v: number, dir: number, blk: number];

interface YardStats {
  /** How many have been laid out so far. */
  built: number;
  /** Those in reach, and who works there. */
  near: string;
  /**
   * As `id:count`, joined by commas.
   */
  workers: string;
  walkers: WalkerStats[];
  verts: number;
}

/** How far from the view yards show. */
const RANGE: Readonly<Record<Quality, number>> = { low: 34, medium: 44, high: 55 };
/** Seconds between two looks at what stands in them. */
const LOOK_EVERY = 0.5;
/** The longest piece of the camp that is laid out at a time. */
const SLICE = 34;

/** What throws an animal's shadow, and how large it is. */
const BEASTS = {
  horse: { scale: 1, bulk: [0.6, 1.5, 1.5] },
  elephant: { scale: 0.9, bulk: [1.2, 2.2, 1.9] },
} as const;

/** The part of the camp that lies on the map. */
function* campSlices(camp: TileBounds, { width, height }: CityModel): Generator<OfficialBuilding> {
  // The camp's bounds include their last tile, hence the `- 1` here and the `+ 1` in the sizes.
  // Rows 10 to 49 give `__camp0` with 34 rows from 10 and `__camp1` with 6 rows from 44.
  const [x0, y0] = [Math.max(0, camp.x0), Math.max(0, camp.y0)];
  const [x1, y1] = [Math.min(width - 1, camp.x1), Math.min(height - 1, camp.y1)];
  for (let y = y0; y <= y1; y += SLICE)
    yield { id: `__camp${(y - y0) / SLICE}`, kind: '__camp', x: x0, y, w: x1 - x0 + 1, h: Math.min(SLICE, y1 - y + 1) };
}

/**
 * Adds to the real buildings those places that are none but are dressed likewise. Their made-up
 * kinds lead to their layouts through `layoutOf`.
 */
function* placesOf({ city, camp }: DressFrame): Generator<OfficialBuilding> {
  yield* city.officials;
  if (camp) yield* campSlices(camp, city);
  // `filter` makes a new array, so the sorting below leaves the city's own list as it was.
  const gates = city.officials.filter(({ kind, id }) => kind === 'gate' && id.includes('legion'));
  // The order matters: `sort` works in place and comes first, so `at(-1)` finds the southernmost
  // gate. A single gate is both first and last, and the distance of 0 then rules out an avenue.
  const [first, last] = [gates.sort((a, b) => a.y - b.y)[0], gates.at(-1)];
  if (first && last && last.y - first.y > 13)
    yield {
      id: '__march',
      kind: '__march',
      x: first.x + first.w / 2 - 1,
      y: first.y + 3,
      w: 2,
      h: last.y - first.y - 5,
    };
  const yard = city.officials.find(({ id, workshop }) => id === 'shipyard' || workshop === 'shipyard');
  // Without a shipyard or a readable door there is no dock.
  const door = parsePoint(yard?.door);
  if (door) yield { id: '__dock', kind: '__dock', x: door.x - 13, y: door.y + 1, w: 1, h: 1 };
}

/** Whether the land around a building has arrived, as far as its yard may reach. */
function landIsKnown(yard: Yard, { city: { width, height } }: Ground): boolean {
  const { w, d } = yard;
  // Looks at the four corners only: 6 beyond either side, 7 behind and 4 in front.
  return [-w / 2 - 6, w / 2 + 6].every((x) =>
    [-d / 2 - 7, d / 2 + 4].every((z) => {
      const at = yard.at(x, z);
      // Beyond the edge of the map no land will ever arrive; a building there would wait for good
      // if such corners did not count as known.
      return at.x < 0 || at.z < 0 || at.x >= width || at.z >= height || yard.tile(x, z) !== ' ';
    }),
  );
}

const rounded = (value: number, digits: number) => Number(value.toFixed(digits));

export function createYards({
  quality,
  scenery,
  models,
}: DressKit): DressPart<YardStats> & { standing(): readonly Standing[] } {
  let built = 0;
  // Keyed by place, so that an entry can go once nothing else holds the place.
  const things = new WeakMap<DressPlace, readonly Standing[]>();
  let standing: readonly Standing[] = [];
  let lookedAt = 0;

  // The key holds what tells one yard from another: a building that moves or turns under the same
  // id gets a new key and with it a new yard. The id comes first because `idOf` reads it back up
  // to the first space, so ids must not contain one.
  function placeOf(building: OfficialBuilding, layout: Layout): DressPlace {
    const { id, kind, x, y, w, h, facing, workshop } = building;
    return {
      key: [id, kind, x, y, w, h, facing, workshop].join(' '),
      x: x + w / 2,
      z: y + h / 2,
      reach: Math.max(w, h) / 2,
      *build(ground): Generator<void, Answer> {
        const yard = new Yard(building, ground);
        // Checked before anything is laid out, so a yard never stands on half its land. The avenue
        // is exempt.
        if (kind !== '__march' && !landIsKnown(yard, ground)) return 'not yet';
        // A layout may return undefined instead of a generator; the empty list then makes this a
        // step without work.
        yield* layout(yard) ?? [];
        // Only after the last portion, so nobody is sent around things that are still being laid
        // out. `this` is the place itself, the same object under which `update` looks them up, so
        // `build` must be called as its method.
        things.set(this, yard.standing);
        built++;
        return 'built';
      },
    };
  }

  const kind = scenery.add(RANGE[quality], function* (frame, reach) {
    for (const building of placesOf(frame)) {
      const layout = layoutOf(building.kind);
      const { x, y, w, h } = building;
      // Distance from the view to the building's edge, the larger of the two axes, and negative
      // inside. For tiles 28 to 35 and a view at 32 it is 0.5 − 3.5 = −3 along that axis. Large
      // places thus show as soon as their border is in reach.
      const away = Math.max(Math.abs(x + w / 2 - frame.at.x) - w / 2, Math.abs(y + h / 2 - frame.at.z) - h / 2);
      if (layout && away < reach) yield placeOf(building, layout);
    }
  });
  const idOf = (key: string) => key.split(' ')[0]!;

  function stand(company: Company, { kind, x, z, yaw }: Beast): void {
    put(company, models.draught(kind), { x, z, yaw }, { ...BEASTS[kind], seed: x });
  }

  return {
    standing: () => standing,
    update({ t, dt, now, crowd, pets, shade }) {
      if (t - lookedAt > LOOK_EVERY) {
        lookedAt = t;
        // Yards that are not finished have no entry and add nothing.
        const found = kind.near.flatMap(({ place }) => things.get(place) ?? []);
        // Another list has all who walk look for their way anew.
        if (found.length !== standing.length || found.some((one, i) => one !== standing[i])) standing = found;
      }
      const company = { models, shade, dry: false };
      for (const { workers, beasts } of kind.near) {
        // `now` is in milliseconds, the workers get seconds.
        driveWorkers(workers, dt, now / 1000, crowd, pets);
        for (const beast of beasts) stand(company, beast);
      }
    },
    stats() {
      // Leaves out places in reach that have nothing to show, such as those still waiting for
      // land.
      const near = kind.near.filter(({ workers, meshes }) => workers.length + meshes.length > 0);
      const walkers = near.flatMap(({ place, workers }) =>
        workers.flatMap(({ way, outfit, speed, heading, blocked }): WalkerStats[] => {
          // Only those who go to and fro have a way; people at a fixed place are counted in
          // `workers` alone.
          if (!way) return [];
          const { x, z } = way.at;
          return [
            [idOf(place.key), outfit, rounded(x, 2), rounded(z, 2), rounded(speed, 2), heading, rounded(blocked, 1)],
          ];
        }),
      );
      return {
        built,
        near: near.map(({ place }) => idOf(place.key)).join(','),
        workers: near.map(({ place, workers }) => `${idOf(place.key)}:${workers.length}`).join(','),
        walkers,
        verts: near
          .flatMap(({ meshes }) => meshes)
          .reduce((sum, { geometry }) => sum + geometry.attributes.position!.count, 0),
      };
    },
    dispose() {},
  };
}
