/** What pets craft: the station before each, the thing that grows on it, and its way to the depot when it is done. */

import { Matrix4, MeshLambertMaterial, Quaternion, Vector3 } from 'three';
import { shaded } from '../../../art/kit/tones.ts';
import { borrowGeometry } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { hook, inject } from '../../../core/material.ts';
import { approach, type Spot } from '../../../core/motion.ts';
import { box } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import { signed } from '../../../model/pick-tile.ts';
import type { CityModel } from '../../../model/types.ts';
import { createPuffs, type PuffOptions } from '../../../services/gl/puffs.ts';
import type { BusyPet, DressFrame, DressKit, DressPart } from '../api.ts';
import type { DressPlace } from '../scenery.ts';
import { type Bench, findRoom, fits, isCrafting, type Job, jobKey, jobOf, OWN, progressOf } from './jobs.ts';
import { CRAFT_LABEL, OWN_CRAFT_LABEL } from './label.ts';
import { buildStation, ITEMS, type Item, SIZE, type Station } from './stations.ts';

interface CraftStats {
  /** Station, what is made, and how much of it is done. */
  jobs: string[];
  /** Finished things on their way. */
  flies: number;
}

/** So far before the own pet nobody sets up a bench: it would hide it. */
const IN_SIGHT = 1.3;

function sightOf({ me, camera }: DressFrame): Spot[] {
  if (!me) return [];
  const [dx, dz] = [camera.position.x - me.x, camera.position.z - me.z];
  const share = IN_SIGHT / Math.max(IN_SIGHT, Math.hypot(dx, dz));
  return [{ x: me.x + share * dx, z: me.z + share * dz }];
}

/** Farther from the view nobody crafts. */
const FAR = 45;
const MOST = 12;
/** One more that craft has to be so much nearer, in tiles, to take the place of another. */
const NEARER = 6;
/** How often somebody may have come into the way of a bench, in seconds. */
const LOOK_EVERY = 0.3;
/** A bench that has not come by then is not waited for. */
const PATIENCE = 2;
/** A task that goes away this early before its end is done nevertheless. */
const EARLY_MS = 4000;

/** A label that shows less is not there. */
const FAINT = 0.02;
const LABEL_HEIGHT = 2.55;
const NAME_HEIGHT = 2;

const POP = 0.35;
const FLIGHT = 1.3;
/** A thing flies this far towards the depot at most. */
const REACH = 14;

const NOBODY: BusyPet[] = [];

interface Flight {
  item: Item;
  from: Vector3;
  to: Spot;
  t: number;
}

const SPARKS: PuffOptions = {
  spread: 0.1,
  speed: 0.9,
  up: 0.9,
  grav: 2.4,
  drag: 0.4,
  life: 0.55,
  size: 0.08,
  size1: 0.03,
  alpha: 1,
  col: 0xffb040,
};
const STEAM: PuffOptions = {
  spread: 0.16,
  speed: 0.08,
  up: 0.55,
  grav: -0.05,
  drag: 0.3,
  life: 1.9,
  size: 0.22,
  size1: 0.65,
  alpha: 0.35,
  col: 0xeae6de,
};
const CHEER: PuffOptions = { ...SPARKS, speed: 2.2, up: 0.6, size: 0.16, col: 0xfff0a0 };

/** A bench comes and goes in a cloud: it stands among the town's own things, which cannot grow. */
const DUST: PuffOptions = {
  spread: 1.9,
  speed: 0.4,
  up: 0.7,
  grav: 0.3,
  drag: 2,
  life: 1,
  size: 1.3,
  size1: 1.9,
  alpha: 0.95,
  // Lighter than any pavement, or nobody sees it there.
  col: 0xfffaf0,
};
const DUSTS = 26;
/** How much darker it all is at midnight. */
const SHADE = 0.6;
/** Those that are there from the start come without one. */
const OPENING = 3;

/** What leaves a station, how much of it at a time, and every how many seconds. */
const FUMES: Partial<Record<Station, readonly [PuffOptions, number, number]>> = {
  forge: [SPARKS, 9, 0.625],
  chisel: [{ ...SPARKS, col: 0xe0d8c8 }, 6, 0.625],
  stove: [STEAM, 1, 0.24],
  kiln: [STEAM, 1, 0.3],
};

/** Things glow by `aHot`. */
const material = () =>
  hook(new MeshLambertMaterial({ name: 'crafts' }), 'crafts', (shader) => {
    const declared = 'attribute float aHot;\nvarying float vHot;';
    const head = inject(shader.vertexShader, '#include <common>', declared);
    shader.vertexShader = inject(head, '#include <begin_vertex>', 'vHot = aHot;');
    const tail = inject(shader.fragmentShader, '#include <common>', 'varying float vHot;');
    shader.fragmentShader = inject(
      tail,
      '#include <emissivemap_fragment>',
      'totalEmissiveRadiance += vHot * vColor.rgb;',
    );
  });

function depotOf({ officials }: CityModel): Spot | undefined {
  const depot = officials.find(({ kind }) => kind === 'depot');
  return depot && { x: depot.x + depot.w / 2, z: depot.y + depot.h / 2 };
}

/** The middle of the underside of what is made there. */
function itemPlace({ station, x, z, yaw }: Bench, out: Vector3): Vector3 {
  const [px, py, pz] = ITEMS[station].at;
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  return out.set(x + SIZE * (px * cos + pz * sin), SIZE * py, z + SIZE * (pz * cos - px * sin));
}

const placeOf = ({ station, x, z, yaw }: Bench): DressPlace => ({
  key: `${station} ${x} ${z} ${yaw}`,
  x,
  z,
  reach: 2,
  *build({ props }) {
    buildStation(station, props.frame(x, z, yaw, 0, SIZE));
    yield;
    return 'built';
  },
});

interface Work extends Job {
  /** The pet's key. */
  crafter: string;
  mine: boolean;
  /** Where its pet stands. */
  pet: Spot;
  /** Null where there is no room for one. */
  bench: (Bench & { place: DressPlace; item: Vector3; since: number; stands: boolean }) | null;
  fumes: number;
  /** A house hides its label, which shows by so much; below 0 before the first look. */
  hidden: boolean;
  seen: number;
}

export function createCrafting({ quality, group, scenery, labels }: DressKit): DressPart<CraftStats> {
  const low = quality === 'low';
  const jobs = new Map<string, Work>();
  let flights: Flight[] = [];
  let now = 0;
  let lookedAt = 0;
  let night = 0;
  let turns = 0;
  const pool = new InstancePool(borrowGeometry(box()), material(), {
    limit: 24,
    culled: true,
    tinted: true,
    extra: { aHot: 1 },
  });
  group.add(tag(pool.mesh, { noPick: true, dyn: true }));
  const puffs = createPuffs(group, quality);
  const [matrix, point, spin, size] = [new Matrix4(), new Vector3(), new Quaternion(), new Vector3()];
  const up = new Vector3(0, 1, 0);
  const glow = [0];
  const benches = scenery.add(FAR, () => [...jobs.values()].flatMap(({ bench }) => bench?.place ?? []));

  function put(item: Item, at: Vector3, yaw: number, grown: number, least: number, heat: number): boolean {
    size.set(item.size[0], Math.max(least, item.size[1]), Math.max(least, item.size[2])).multiplyScalar(grown);
    matrix.compose(at, spin.setFromAxisAngle(up, yaw), size);
    glow[0] = item.hot ? heat : 0;
    return pool.push(matrix, item.colour, glow);
  }

  /** No lamp shines on dust and steam. */
  const lit = (options: PuffOptions): PuffOptions =>
    options === SPARKS ? options : { ...options, col: shaded(options.col!, 1 - SHADE * night) };
  const puff = ({ x, z }: Spot) => puffs.emit(point.set(x, 0.8 * SIZE, z), DUSTS, lit(DUST));

  function end({ key, station, pet, bench }: Work, done: boolean, city: CityModel): void {
    jobs.delete(key);
    if (bench?.stands) puff(bench);
    // Its bench goes.
    scenery.hurry();
    if (!done) return;
    const from = itemPlace(bench ?? { station, ...pet, yaw: 0 }, new Vector3());
    from.y += (SIZE * ITEMS[station].size[1]) / 2;
    flights.push({ item: ITEMS[station], from, to: depotOf(city) ?? { x: from.x, z: from.z }, t: 0 });
    puffs.emit(from, 12, CHEER);
  }

  /** Begins and ends jobs as the pets' records say. Gives the pets that have one: the own first, then the nearest. */
  function follow({ busy, at, city }: DressFrame): BusyPet[] {
    if (busy.length + jobs.size === 0) return NOBODY;
    const away = ({ x, z }: Spot) => Math.sqrt((x - at.x) ** 2 + (z - at.z) ** 2);
    const rank = (pet: BusyPet) =>
      pet.key === OWN ? Number.NEGATIVE_INFINITY : away(pet) - (jobs.has(jobKey(pet)) ? NEARER : 0);
    const chosen = busy.filter(
      (pet) => isCrafting(pet.task) && away(pet) <= FAR && (pet.still || jobs.has(jobKey(pet))),
    );
    chosen.sort((a, b) => rank(a) - rank(b));
    if (chosen.length > MOST) chosen.length = MOST;
    for (const job of jobs.values()) {
      if (chosen.some((pet) => jobKey(pet) === job.key)) continue;
      const isLeft = busy.some((pet) => isCrafting(pet.task) && jobKey(pet) === job.key);
      end(job, !isLeft && now >= job.endsAt - EARLY_MS, city);
    }
    return chosen;
  }

  /** Gives each pet its bench, and another one where it or somebody else has moved since. */
  function settle(frame: DressFrame, pets: readonly BusyPet[]): void {
    const { t } = frame;
    const isNew = pets.some((pet) => !jobs.has(jobKey(pet)));
    const look = isNew || t - lookedAt >= LOOK_EVERY;
    if (look) lookedAt = t;
    const standing = look ? frame.standing() : [];
    const taken: Bench[] = [];
    for (const pet of pets) {
      const key = jobKey(pet);
      const job = jobs.get(key) ?? {
        ...jobOf(pet, now),
        crafter: pet.key,
        mine: pet.key === OWN,
        pet: { x: pet.x, z: pet.z },
        bench: null,
        fumes: 0,
        hidden: false,
        seen: -1,
      };
      jobs.set(key, job);
      job.pet.x = pet.x;
      job.pet.z = pet.z;
      const looks = look && pet.still;
      const fitting = looks && job.bench && fits(job.bench, pet, frame, taken, standing) ? job.bench : null;
      // A bench that had to make way goes back as well, but not before one's eyes, nor where another stands by now.
      if (looks && (pet.away || !fitting)) {
        const others = fitting ? [...jobs.values()].flatMap((one) => (one !== job && one.bench) || []) : taken;
        const crowd = job.mine ? standing : [...standing, ...sightOf(frame)];
        const bench = findRoom(job.station, pet, frame, others, crowd) ?? fitting;
        const same = bench && job.bench && Math.hypot(bench.x - job.bench.x, bench.z - job.bench.z) < 0.1;
        if (!same)
          job.bench = bench && {
            ...bench,
            place: placeOf(bench),
            item: itemPlace(bench, new Vector3()),
            since: t,
            stands: false,
          };
      }
      if (!job.bench) continue;
      taken.push(job.bench);
      if (pet.still) pet.turn(job.bench.yaw - Math.PI);
    }
  }

  /** What is made, and how long it still takes. */
  function show({ dt, t, sees }: DressFrame): void {
    if (jobs.size === 0) return;
    const standing = new Set(benches.near.map(({ place }) => place.key));
    const before = turns;
    turns = Math.floor(t * 20);
    let turn = turns === before ? -1 : turns % Math.max(1, jobs.size);
    for (const job of jobs.values()) {
      const { name, bench, pet, endsAt } = job;
      const { x, z } = bench ?? pet;
      const stands = bench !== null && standing.has(bench.place.key);
      if (stands && !bench.stands && t > OPENING) puff(bench);
      if (bench) bench.stands = stands;
      if (stands) make(job, bench, dt, t);
      else if (bench) {
        if (t - bench.since < PATIENCE) scenery.hurry();
        if (job.seen < 0) continue;
      }

      // One after the other is asked for: a look costs more than a label.
      if (job.seen < 0 || turn-- === 0) job.hidden = !sees(x, LABEL_HEIGHT, z);
      job.seen = job.seen < 0 ? Number(!job.hidden) : job.seen + (Number(!job.hidden) - job.seen) * approach(6, dt);
      if (job.seen < FAINT) continue;
      const left = Math.max(0, Math.ceil((endsAt - now) / 1000));
      // Painted once a second, whatever the ring could show.
      const share = Math.round(100 * progressOf(job, endsAt - 1000 * left));
      const words = { text: name, left, done: share };
      const look = { opacity: job.seen, of: signed('pet', job.crafter, pet) };
      // The own one rises from its pet's name.
      if (job.mine) labels.show(OWN_CRAFT_LABEL, words, pet.x, NAME_HEIGHT, pet.z, look);
      else labels.show(CRAFT_LABEL, words, x, LABEL_HEIGHT, z, look);
    }
  }

  function make(job: Work, bench: NonNullable<Work['bench']>, dt: number, t: number): void {
    const { station, yaw } = bench;
    const item = ITEMS[station];
    const grown = SIZE * (0.3 + 0.7 * progressOf(job, now));
    point.copy(bench.item).y += (item.size[1] * grown) / 2;
    put(item, point, yaw, grown, 0, 0.55 + 0.35 * Math.sin(6 * t));
    const fumes = FUMES[station];
    if (low || !fumes) return;
    job.fumes += dt;
    if (job.fumes < fumes[2]) return;
    job.fumes %= fumes[2];
    puffs.emit(point, fumes[1], lit(fumes[0]));
  }

  /** A thing that is done swells once, and flies off towards the depot. */
  function fly(dt: number): void {
    flights = flights.filter((flight) => {
      const { item, from, to } = flight;
      flight.t += dt;
      const { t } = flight;
      if (t > POP + FLIGHT) return false;
      if (t < POP) return put(item, from, 3 * t, SIZE * (1 + 0.5 * Math.sin((Math.PI * t) / POP)), 0.08, 0.9);
      const u = (t - POP) / FLIGHT;
      const far = Math.hypot(to.x - from.x, to.z - from.z);
      const share = far > 0 ? (Math.min(far, REACH) * u) / far : 0;
      point.set(from.x + share * (to.x - from.x), 0, from.z + share * (to.z - from.z));
      point.y = from.y + 2.6 * Math.sin(Math.PI * u) + 1.5 * u;
      return put(item, point, 3 * t, SIZE * (1 - 0.75 * u), 0.08, 0.9);
    });
  }

  return {
    update(frame) {
      ({ now, night } = frame);
      pool.begin();
      settle(frame, follow(frame));
      show(frame);
      fly(frame.dt);
      pool.end();
      puffs.update(frame.t);
    },
    stats: () => ({
      jobs: [...jobs.values()].map((job) => `${job.station}:${job.name}:${Math.round(100 * progressOf(job, now))}%`),
      flies: flights.length,
    }),
    dispose() {
      pool.dispose();
      pool.mesh.geometry.dispose();
      (pool.mesh.material as MeshLambertMaterial).dispose();
      puffs.dispose();
    },
  };
}
