/**
 * The models of all who march, drive and stand guard: one set for the whole town. A missing one is made in the quiet
 * frames after it was first asked for, in small steps; until then whoever asked goes without. What nobody has asked
 * for in minutes is given up:
 *
 *     models.begin(seconds); // in every frame
 *     models.soldier('archer', 2)?.set(…);
 *     models.commit();
 *     models.work(); // where the frame has time for it
 */

import { Group, Mesh, MeshBasicMaterial, type Object3D, RingGeometry } from 'three';
import { bakeStep } from '../../art/pets/bake-cache.ts';
import type { RideId } from '../../art/pets/rides/rides.ts';
import { lookGaitT, lookKey, shapeLook, shapeRider, type TemplateData } from '../../art/pets/templates.ts';
import type { PetLook } from '../../art/pets/types.ts';
import { campfire } from '../../art/props/camp.ts';
import { paintAtlas } from '../../art/war/atlas.ts';
import { Batch, type BatchOptions } from '../../art/war/batches/batch.ts';
import { type CartKind, cart, draught, emptyCart, loadedCart } from '../../art/war/carts/carts.ts';
import { shapeEngine } from '../../art/war/engines/engine.ts';
import type { EngineKind } from '../../art/war/engines/kinds.ts';
import { rolling } from '../../art/war/engines/rolling.ts';
import { SENT_FUR, SENT_TEAM } from '../../art/war/skins/looks.ts';
import { movedBy } from '../../art/war/skins/motion.ts';
import { troopMaterial } from '../../art/war/skins/troop-material.ts';
import { generalModel, prepareGeneral, troopModel } from '../../art/war/skins/troop-models.ts';
import { type PropKind, prop } from '../../art/war/train/props.ts';
import { SOLDIERS, type SoldierKind } from '../../art/war/troops/kinds.ts';
import { prepareTroop } from '../../art/war/troops/troops.ts';
import { shared } from '../../core/dispose.ts';
import { JobQueue, wrapSeconds } from '../../core/frame.ts';
import { clamp } from '../../core/motion.ts';
import { Pieces } from '../../core/pieces.ts';
import type { Quality } from '../../core/quality.ts';
import { sharedShape } from '../../core/shapes.ts';

/** The milliseconds that a quiet frame gives to new models: on slow phones more, or they would never come. */
const BUDGET = [2, 40] as const;
const SHARE = 0.1;
/** No frame takes so long. */
const REST_MS = 1000;
const IDLE_MS = 180_000;
/** The most figures of a kind in one picture. */
const ROOM = { low: 48, medium: 96, high: 96 };

type Making = Generator<void, { template: Object3D; options?: BatchOptions }>;

/** The gold ring under a pet that leads. */
const halo = () =>
  new Mesh(
    sharedShape('leader ring', () => new RingGeometry(0.62, 0.8, 28).rotateX(-Math.PI / 2)),
    haloMaterial,
  );
const haloMaterial = shared(
  new MeshBasicMaterial({ color: 0xffd54a, transparent: true, opacity: 0.85, depthWrite: false, name: 'leader ring' }),
);

function burning(low: boolean): Group {
  const pieces = new Pieces();
  campfire({ pieces, anim: [], low }, [0, 0, 0]);
  return pieces.build();
}

/** The town keeps new models out of the picture until their shaders are ready: no flag or shadow comes before them. */
function isSeen({ group }: Batch): boolean {
  for (const { layers } of group.children) if (layers.mask === 0) return false;
  return true;
}

export function createModels(quality: Quality) {
  const low = quality === 'low';
  const group = new Group();
  group.name = 'live models';
  const queue = new JobQueue();
  /** Null for those that could not be made. */
  const known = new Map<string, { batch: Batch | null; askedAt: number }>();
  let asked = 0;
  let begunAt = Number.NEGATIVE_INFINITY;
  /** How long the last frame took; 0 after a rest of the page. */
  let frame = 0;

  function get(key: string, make: () => Making): Batch | null {
    const entry = known.get(key);
    if (entry) {
      entry.askedAt = performance.now();
      if (!entry.batch || isSeen(entry.batch)) return entry.batch;
      asked++;
      return null;
    }
    asked++;
    // The nearest who asks gives the rank: what all share would otherwise be made last, and keep everybody waiting.
    if (queue.has(key)) return null;
    queue.add(key, asked, function* () {
      let batch: Batch | null = null;
      try {
        const { template, options } = yield* make();
        yield;
        batch = yield* Batch.make(template, ROOM[quality], { ...options, culled: true });
        group.add(batch.group);
      } catch (error) {
        console.warn(`No model (${key}):`, error);
      }
      known.set(key, { batch, askedAt: performance.now() });
    });
    return null;
  }

  /** The clock of all soldiers, once there are any. */
  let clock: { value: number } | undefined;

  /** What wears the troops' picture waits until that is painted. */
  const whenPainted = (make: () => Generator<void, Object3D> | Object3D, options: BatchOptions = {}) =>
    function* (): Making {
      yield* paintAtlas(low);
      clock ??= movedBy(troopMaterial(low)).uniforms?.uTime;
      yield;
      const template = make();
      return { template: 'next' in template ? yield* template : template, options };
    };

  const painted = (key: string, make: () => Generator<void, Object3D> | Object3D) => get(key, whenPainted(make));

  /** Hundreds ask in each frame, by kind and level: what they ask for is written down once. */
  const soldiers = new Map<SoldierKind, { key: string; make: () => Making }[]>();

  const plain = (key: string, make: () => Object3D) =>
    get(key, function* () {
      yield;
      return { template: make() };
    });

  /** A pet of height 1: as it walks through the town, it is larger by 1 / `meta.k`. */
  function pet(look: PetLook, color: unknown, mine: boolean, ride: RideId | undefined): Batch | null {
    // As in the streets: only the own pet shows every detail.
    const tier = mine ? quality : 'low';
    return get(['pet', lookKey(look, color), ride, tier].join('|'), function* () {
      while (!bakeStep(look, color, tier, 0)) yield;
      yield;
      const walker = yield* shapeLook(look, color, tier, 1);
      yield;
      if (!ride) return { template: walker };
      const rider = (yield* shapeRider(look, color, tier, 1, ride)).clone();
      rider.userData.k = (walker.userData as TemplateData).k;
      return { template: rider };
    });
  }

  return {
    group,
    soldier(kind: SoldierKind, level: number): Batch | null {
      let levels = soldiers.get(kind);
      if (!levels) soldiers.set(kind, (levels = []));
      levels[level] ??= {
        key: ['soldier', kind, level].join('|'),
        make: whenPainted(
          function* () {
            yield* prepareTroop(kind, 1, level, SENT_TEAM);
            return troopModel(kind, level, 1, SENT_TEAM, low);
          },
          { teamMix: SOLDIERS[kind].teamMix },
        ),
      };
      return get(levels[level].key, levels[level].make);
    },
    general: () =>
      painted('general', function* () {
        yield* prepareGeneral(SENT_TEAM, SENT_FUR);
        return generalModel(SENT_TEAM, SENT_FUR, low).mesh;
      }),
    pet,
    engine(kind: EngineKind, level: number, damaged: boolean): Batch | null {
      const state = damaged ? 'damaged' : 'ok';
      const options = { low, lod: 1, team: SENT_TEAM, wheelParts: true };
      return painted(['engine', kind, level, state].join('|'), function* () {
        const engine = yield* shapeEngine(kind, level, state, options);
        yield;
        return rolling(engine);
      });
    },
    cart: (kind: CartKind) => painted(`cart|${kind}`, () => cart(kind, quality)),
    draught: (kind: CartKind) => painted(`draught|${kind}`, () => draught(kind, quality)),
    emptyCart: (kind: CartKind) => painted(`empty cart|${kind}`, () => emptyCart(kind, quality)),
    loadedCart: (kind: CartKind) => painted(`loaded cart|${kind}`, () => loadedCart(kind, quality)),
    prop: (kind: PropKind) => painted(kind, () => prop(kind, low)),
    fire: () => plain('fire', () => burning(low)),
    halo: () => plain('halo', halo),

    /** Starts a frame at the server's time in seconds: nobody stands anywhere yet. */
    begin(seconds: number): void {
      asked = 0;
      const now = performance.now();
      frame = now - begunAt < REST_MS ? now - begunAt : 0;
      begunAt = now;
      queue.keepRunning();
      for (const { batch } of known.values()) batch?.clear();
      lookGaitT.value = wrapSeconds(seconds, 10_000);
      if (clock) clock.value = wrapSeconds(seconds);
    },
    commit(): void {
      const now = performance.now();
      for (const [key, { batch, askedAt }] of known) {
        batch?.commit();
        if (now - askedAt < IDLE_MS) continue;
        batch?.dispose();
        known.delete(key);
      }
    },
    /** How many of this frame's wishes could not be fulfilled. */
    missing: () => asked,
    /** Works on what is missing; false when nothing is. */
    work(): boolean {
      if (queue.size === 0) return false;
      queue.run(clamp(SHARE * frame, ...BUDGET));
      return true;
    },
    dispose(): void {
      queue.clear();
      for (const { batch } of known.values()) batch?.dispose();
      known.clear();
      group.removeFromParent();
    },
  };
}

export type LiveModels = ReturnType<typeof createModels>;
