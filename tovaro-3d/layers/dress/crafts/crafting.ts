/** What pets craft: the station before each, the thing that grows on it, and its way to the depot when it is done. */

import { Matrix4, MeshLambertMaterial, Quaternion, Vector3 } from 'three';
import { borrowGeometry } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { hook, inject } from '../../../core/material.ts';
import { box } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { CityModel } from '../../../model/types.ts';
import { createPuffs, type PuffOptions } from '../../../services/gl/puffs.ts';
import type { Spot } from '../../live/api.ts';
import type { DressFrame, DressKit, DressPart } from '../api.ts';
import type { Place } from '../scenery.ts';
import { isCrafting, type Job, jobKey, jobOf, progressOf } from './jobs.ts';
import { CRAFT_LABEL } from './label.ts';
import { buildStation, ITEMS, type Item, SIZE, type Station } from './stations.ts';

export interface CraftStats {
  /** Station, what is made, and how much of it is done. */
  jobs: string[];
  /** Finished things on their way. */
  flies: number;
}

/** Farther from the view nobody crafts. */
const FAR = 45;
const MOST = 12;
/** A task that goes away this early before its end is done nevertheless. */
const EARLY_MS = 4000;

const POP = 0.35;
const FLIGHT = 1.3;
/** A thing flies this far towards the depot at most. */
const REACH = 14;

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
function itemPlace({ station, x, z, yaw }: Job, out: Vector3): Vector3 {
  const [px, py, pz] = ITEMS[station].at;
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  return out.set(x + SIZE * (px * cos + pz * sin), SIZE * py, z + SIZE * (pz * cos - px * sin));
}

const placeOf = ({ key, station, x, z, yaw }: Job): Place => ({
  key: `${key} ${station} ${x} ${z}`,
  x,
  z,
  reach: 2,
  *build({ props }) {
    buildStation(station, props.frame(x, z, yaw, 0, SIZE));
    yield;
    return 'built';
  },
});

export function createCrafting({ quality, group, scenery, labels }: DressKit): DressPart<CraftStats> {
  const low = quality === 'low';
  const jobs = new Map<string, Job & { place: Place; fumes: number }>();
  let flights: Flight[] = [];
  let now = 0;
  const pool = new InstancePool(borrowGeometry(box()), material(), { limit: 24, tinted: true, extra: { aHot: 1 } });
  group.add(tag(pool.mesh, { noPick: true, dyn: true }));
  const puffs = createPuffs(group, quality);
  const [matrix, point, spin, size] = [new Matrix4(), new Vector3(), new Quaternion(), new Vector3()];
  const up = new Vector3(0, 1, 0);
  scenery.add(FAR, () => [...jobs.values()].map(({ place }) => place));

  function put(item: Item, at: Vector3, yaw: number, grown: number, least: number, heat: number): boolean {
    const [w, h, d] = item.size;
    size.set(w, Math.max(least, h), Math.max(least, d)).multiplyScalar(grown);
    matrix.compose(at, spin.setFromAxisAngle(up, yaw), size);
    return pool.push(matrix, item.colour, [item.hot ? heat : 0]);
  }

  function end(job: Job, done: boolean, city: CityModel): void {
    jobs.delete(job.key);
    if (!done) return;
    const from = itemPlace(job, new Vector3());
    from.y += (SIZE * ITEMS[job.station].size[1]) / 2;
    flights.push({ item: ITEMS[job.station], from, to: depotOf(city) ?? job, t: 0 });
    puffs.emit(from, 12, CHEER);
  }

  /** Begins and ends jobs as the pets' records say. */
  function follow(frame: DressFrame): void {
    const { busy, at, city } = frame;
    const live = new Set<string>();
    const crafting = busy.filter(({ task }) => isCrafting(task));
    const isFar = ({ x, z }: Spot) => Math.hypot(x - at.x, z - at.z) > FAR;
    for (const pet of crafting) if (!isFar(pet)) live.add(jobKey(pet));
    const known = new Set(crafting.map(jobKey));
    for (const job of jobs.values())
      if (!live.has(job.key)) end(job, !known.has(job.key) && now >= job.endsAt - EARLY_MS, city);
    for (const pet of crafting) {
      if (jobs.size >= MOST) break;
      if (!pet.still || isFar(pet) || jobs.has(jobKey(pet))) continue;
      const job = jobOf(pet, now, frame);
      pet.turn(job.yaw - Math.PI);
      jobs.set(job.key, { ...job, place: placeOf(job), fumes: 0 });
    }
  }

  function show({ dt, t }: DressFrame): void {
    for (const job of jobs.values()) {
      const { station, title, x, z, yaw, endsAt } = job;
      const item = ITEMS[station];
      const done = progressOf(job, now);
      const grown = SIZE * (0.3 + 0.7 * done);
      itemPlace(job, point).y += (item.size[1] * grown) / 2;
      put(item, point, yaw, grown, 0, 0.55 + 0.35 * Math.sin(6 * t));
      const left = Math.max(0, Math.ceil((endsAt - now) / 1000));
      // Painted once a second, whatever the ring could show.
      const share = Math.round(100 * progressOf(job, endsAt - 1000 * left));
      labels.show(CRAFT_LABEL, { text: title, left, done: share }, x, 2.55, z);
      const fumes = FUMES[station];
      if (low || !fumes) continue;
      job.fumes += dt;
      if (job.fumes < fumes[2]) continue;
      job.fumes %= fumes[2];
      puffs.emit(point, fumes[1], fumes[0]);
    }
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
      now = frame.now;
      pool.begin();
      follow(frame);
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
