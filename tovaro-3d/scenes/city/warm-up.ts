/** Work that would show as a stutter later, done in the quiet frames after the first pictures. */

import { type BufferGeometry, type Group, InstancedMesh, type Material, Mesh, type Object3D } from 'three';
import { warmWallArt } from '../../art/furniture/wall-art.ts';
import { openTownMaterial, townMaterial } from '../../art/kit/night-glow.ts';
import { prepareRide, RIDE_IDS, rideGaitMesh } from '../../art/pets/rides/rides.ts';
import { paintAtlas } from '../../art/war/atlas.ts';
import { SENT_TEAM } from '../../art/war/skins/looks.ts';
import { SOLDIER_KINDS, type SoldierKind } from '../../art/war/troops/kinds.ts';
import { prepareTroop } from '../../art/war/troops/troops.ts';
import { programsOf } from '../../services/gl/internals.ts';
import { page } from '../../services/page.ts';
import type { CityContext } from './context.ts';

const FIRST_FRAME = 60;
const PATIENCE_MS = 4000;

/** Those of every battle, whose shapes are made in steps far shorter than this portion. Recruits are rare. */
const SOLDIERS = SOLDIER_KINDS.filter((kind) => kind !== 'recruit');
const PORTION_MS = 1;

function* soldierShapes(kind: SoldierKind): Generator<void, void> {
  for (const level of [1, 2, 3]) for (const detail of [0, 1]) yield* prepareTroop(kind, detail, level, SENT_TEAM);
}

/** One portion of work; true when this job has come to its end. */
type WarmJob = () => boolean;

interface WarmUp {
  update(frames: number): void;
}

export function createWarmUp(ctx: CityContext, isBare: () => boolean): WarmUp {
  const ready = new WeakSet<Material>();
  const held = new Map<Mesh, { mask: number; deadline: number }>();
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

  /** Keeps what a layer shows for the first time out of the picture until its shader is compiled. */
  function holdNew(group: Group): void {
    if (!group.visible) return;
    group.traverse((object) => {
      const { material, layers } = object as Mesh;
      if (!material || Array.isArray(material) || ready.has(material) || held.has(object as Mesh)) return;
      held.set(object as Mesh, { mask: layers.mask, deadline: performance.now() + PATIENCE_MS });
      layers.mask = 0;
    });
  }

  /** Compiles one kind a frame; who has waited for too long is compiled while it is drawn. */
  function letIn(): void {
    const [first] = held;
    if (!first) return;
    const [mesh, { deadline }] = first;
    if (ctx.heavy.claim()) compile(mesh);
    else if (performance.now() < deadline) return;
    ready.add(mesh.material as Material);
    for (const [other, { mask }] of held) {
      if (other.material !== mesh.material) continue;
      other.layers.mask = mask;
      held.delete(other);
    }
  }

  /**
   * What the first house that opens before a pet, the first soldier or rider, a stranger without a look, the own pet's
   * room and a battle would otherwise wait for.
   */
  function warmJobs(): WarmJob[] {
    const { petKit } = ctx.layers;
    const troops = paintAtlas(ctx.quality === 'low');
    const once = (work: () => void) => () => {
      work();
      return true;
    };
    const opens = (make: (shape: BufferGeometry) => Mesh) =>
      once(() => {
        const town = scene.getObjectByProperty('material', townMaterial) as Mesh | undefined;
        if (town) compile(make(town.geometry));
      });
    return [
      opens((shape) => new Mesh(shape, openTownMaterial)),
      // Barracks are instances.
      opens((shape) => new InstancedMesh(shape, openTownMaterial, 1)),
      () => troops.next().done === true,
      ...RIDE_IDS.map((id) => {
        const ride = prepareRide(id, ctx.quality);
        return () => ride.next().done === true;
      }),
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
      ...SOLDIERS.map((kind) => {
        const shapes = soldierShapes(kind);
        return () => {
          const until = performance.now() + PORTION_MS;
          while (performance.now() < until) if (shapes.next().done) return true;
          return false;
        };
      }),
    ];
  }

  let jobs: WarmJob[] | null = null;

  return {
    update(frames) {
      if (!page.__quilNoWarmGroups) {
        holdNew(ctx.layers.models.group);
        holdNew(ctx.layers.marches.group);
        holdNew(ctx.layers.caravans.group);
        letIn();
      }
      // On a slow network there is no house yet whose materials could be made ready; and first the town has to stand.
      if (frames < FIRST_FRAME || ctx.chunks.size === 0 || isBare()) return;
      jobs ??= warmJobs();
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
