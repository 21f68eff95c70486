/** Work that would show as a stutter later, done in the quiet frames after the first pictures. */

import type { Group, Mesh, Object3D } from 'three';
import { warmWallArt } from '../../art/furniture/wall-art.ts';
import { RIDE_IDS, rideGaitMesh, rideModel } from '../../art/pets/rides/rides.ts';
import { programsOf } from '../../services/gl/internals.ts';
import { page } from '../../services/page.ts';
import type { CityContext } from './context.ts';

const FIRST_FRAME = 60;
const GROUP_PATIENCE_MS = 4000;

/** One portion of work; true when this job has come to its end. */
type WarmJob = () => boolean;

interface Waiting {
  queue: Mesh[];
  deadline: number;
}

export interface WarmUp {
  update(frames: number): void;
}

export function createWarmUp(ctx: CityContext): WarmUp {
  const seen = new WeakSet<object>();
  const waiting = new WeakMap<Group, Waiting>();
  const { renderer, camera, scene } = ctx;

  function compile(object: Object3D): void {
    try {
      const known = programsOf(renderer).length;
      renderer.compile(object, camera, scene);
      // Asked for its uniforms, the driver links a program now and not in the frame that first draws it.
      for (const program of programsOf(renderer).slice(known)) program.getUniforms();
    } catch {
      // It is compiled when it is first drawn.
    }
  }

  /** Keeps a layer's group hidden while the shaders of its new kinds compile, one a frame. */
  function warmGroup(group: Group): void {
    let state = waiting.get(group);
    if (!state) {
      if (!group.visible) return;
      const queue: Mesh[] = [];
      group.traverse((object) => {
        const { material } = object as Mesh;
        if (!material || Array.isArray(material) || seen.has(material)) return;
        seen.add(material);
        queue.push(object as Mesh);
      });
      if (queue.length === 0) return;
      state = { queue, deadline: performance.now() + GROUP_PATIENCE_MS };
      waiting.set(group, state);
    }
    if (state.queue.length === 0 || performance.now() >= state.deadline) {
      waiting.delete(group);
      return;
    }
    group.visible = false;
    if (!ctx.heavy.claim()) return;
    state.deadline += 16;
    compile(state.queue.shift()!);
  }

  /** What a first rider, a stranger without a look and the own pet's room would otherwise wait for. */
  function petJobs(): WarmJob[] {
    const { petKit } = ctx.layers;
    const once = (work: () => void) => () => {
      work();
      return true;
    };
    return [
      ...RIDE_IDS.map((id) => once(() => rideModel(id, ctx.quality))),
      once(() => {
        const ride = rideGaitMesh('carriage', ctx.quality, ctx.rideTime);
        compile(ride.g);
        ride.dispose();
      }),
      () => petKit.lookReady(undefined, 'pink', 'low', 4),
      once(() => compile(petKit.buildLook(undefined, 'pink', 'low').root)),
      () => {
        const pet = ctx.data.me?.pet;
        return !pet || petKit.lookReady(pet.look, pet.color, 'medium', 4);
      },
      warmWallArt,
    ];
  }

  let jobs: WarmJob[] | null = null;

  return {
    update(frames) {
      if (!page.__quilNoWarmGroups) {
        warmGroup(ctx.layers.marches.group);
        warmGroup(ctx.layers.caravans.group);
      }
      if (frames < FIRST_FRAME) return;
      jobs ??= petJobs();
      const job = jobs[0];
      if (!job || !ctx.heavy.claim()) return;
      try {
        if (job()) jobs.shift();
      } catch {
        jobs.length = 0;
      }
    },
  };
}
