/** People at work where the town gets its stone, ore, wood and fruit. */

import { Matrix4, Vector3 } from 'three';
import { gaitMaterial } from '../../../art/pets/gait.ts';
import { InstancePool } from '../../../core/instances.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import { tag } from '../../../model/chunk-site.ts';
import { probe } from '../../../services/probe.ts';
import type { DressFrame, DressKit, DressPart } from '../api.ts';
import type { Figure } from '../figures/crowd.ts';
import { driveWorkers, STRIDE } from '../workers.ts';
import { barrowShape, WHEEL_R } from './barrow.ts';
import { lapOf, type Pusher, push, trackAt } from './pusher.ts';
import { type Crew, sitesNear } from './sites.ts';

interface CrewStats {
  sites: number;
}

const RANGE = 40;
const LOOK_EVERY = 2;
const BARROWS = 8;
/** The barrow is so far ahead of whoever pushes it. */
const AHEAD = 0.62;
const BARROW_SIZE = 1.05;

export function createCrews({ quality, group }: DressKit): DressPart<CrewStats> {
  const low = quality === 'low';
  const time = { value: 0 };
  const material = gaitMaterial(plainMaterial, { low, time, wheelR: WHEEL_R });
  const barrows = new InstancePool(barrowShape(), material, { limit: BARROWS, extra: { aGait: 4 } });
  group.add(tag(barrows.mesh, { noPick: true, dyn: true }));
  /** They keep their places while they are out of sight. */
  const known = new Map<string, Crew>();
  let near: Crew[] = [];
  let [lookedAt, iso3] = [Number.NEGATIVE_INFINITY, ''];
  const matrix = new Matrix4();
  const scale = new Vector3().setScalar(BARROW_SIZE);

  function look({ city, tileAt, at }: DressFrame): void {
    if (city.iso3 !== iso3) known.clear();
    iso3 = city.iso3;
    near = [];
    for (const { key, crew } of sitesNear(city, tileAt, at, RANGE, quality)) {
      const own = known.get(key) ?? crew();
      if (!own) continue;
      known.set(key, own);
      if (own.workers.length + own.pushers.length > 0) near.push(own);
    }
  }

  function roll(one: Pusher, { dt, now, crowd, pets }: DressFrame): void {
    push(one, now / 1000, dt, pets);
    const { x, z } = trackAt(one, one.at);
    const walking = Math.min(1, one.speed / 0.3);
    const cycles = one.walked / (STRIDE * one.size);
    const figure: Figure = {
      x,
      y: 0,
      z,
      yaw: one.yaw,
      pitch: 0.08 * walking,
      roll: 0,
      size: one.size,
      fur: one.fur,
      walking,
      step: 2 * Math.PI * (cycles - Math.floor(cycles)),
      seed: one.phase,
    };
    if (!crowd.push('vendor', figure)) return;
    if (probe.on) probe.track('envCart', one.id, { x, z }, walking > 0.3, performance.now());
    const front = trackAt(one, (one.at + AHEAD) % lapOf(one));
    matrix.makeRotationY(Math.atan2(front.dx, front.dz)).scale(scale).setPosition(front.x, 0, front.z);
    barrows.push(matrix, undefined, [0, 1, one.walked / BARROW_SIZE, 0]);
  }

  return {
    update(frame) {
      const { t, dt, now, crowd, pets } = frame;
      if (t - lookedAt > LOOK_EVERY) {
        lookedAt = t;
        look(frame);
      }
      barrows.begin();
      for (const { workers, pushers } of near) {
        driveWorkers(workers, dt, now / 1000, crowd, pets);
        for (const one of pushers) roll(one, frame);
      }
      barrows.end();
    },
    stats: () => ({ sites: near.length }),
    dispose() {
      barrows.dispose();
      barrows.mesh.geometry.dispose();
      material.dispose();
    },
  };
}
