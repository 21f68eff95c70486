/** All that fights, in batches that are made when first asked for and shared by all legions. */

import { Box3, Group, type Object3D, type WebGLRenderer } from 'three';
import { wrapSeconds } from '../../../core/frame.ts';
import type { Quality } from '../../../core/quality.ts';
import { isPet, lookGaitT, lookKey, lookRideTemplateArms, lookTemplateArms, rideFor } from '../../pets/templates.ts';
import { building } from '../defences/building.ts';
import { engineModel } from '../engines/engine.ts';
import { type EngineKind, PUSH_POINTS } from '../engines/kinds.ts';
import { siege } from '../engines/plain.ts';
import { rolling } from '../engines/rolling.ts';
import { clampLevel, createWarKit, type LookState, poured } from '../model-kit.ts';
import { beginPictures } from '../skins/impostor.ts';
import { SENT_FUR, SENT_TEAM } from '../skins/looks.ts';
import { movedBy } from '../skins/motion.ts';
import { troopMaterial } from '../skins/troop-material.ts';
import { generalModel, troop2Impostor, troopModel } from '../skins/troop-models.ts';
import { SWING } from '../skins/weapon-swing.ts';
import { isMounted, MOUNTS, SOLDIERS, type SoldierKind, shoots } from '../troops/kinds.ts';
import { impostorTroop, miniTroop } from '../troops/mini-troops.ts';
import { createTroops } from '../troops/plain-troops.ts';
import { prepareTroop } from '../troops/troops.ts';
import { Batch, type BatchOptions } from './batch.ts';
import { withBow } from './pet-bow.ts';
import { petScale } from './squads.ts';

/** Newer models, until one of them cannot be made: from then on the older ones serve. */
function family(warning: string) {
  let sound = true;
  return <T>(newer: () => T, older: () => T): T => {
    try {
      if (sound) return newer();
    } catch (error) {
      console.warn(warning, error);
      sound = false;
    }
    return older();
  };
}

/** All recruits look like beginners. */
const lookLevel = (kind: SoldierKind, level: number): number => (kind === 'recruit' ? 1 : clampLevel(level));
const swingOf = (kind: SoldierKind): number => SWING[SOLDIERS[kind].swing];

/**
 * Soldiers come in three details: 0 is near, 1 simpler, 2 a picture. On the low tier the fallen do not fade. Colours
 * belong to the instances (`Batch.alloc`). The capacity asked for first holds.
 */
export function createModels(quality: Quality, renderer: WebGLRenderer) {
  const low = quality === 'low';
  const kit = createWarKit({ low });
  const tr = createTroops(kit);
  const root = new Group();
  const batches = new Map<string, Batch>();
  /** Pets with looks of their own, by their batches, and whether they were asked for since `letPetsGo`. */
  const pets = new Map<string, boolean>();
  const soldiers = family('troops2 不可用，用旧模型');
  const engines = family('siege2 不可用，用旧器械');

  const batch = (key: readonly unknown[], cap: number, template: () => Object3D, options: BatchOptions = {}) => {
    const name = key.join(':');
    let made = batches.get(name);
    if (!made) {
      made = new Batch(template(), cap, low ? { ...options, fade: false } : options);
      made.group.name = name;
      root.add(made.group);
      batches.set(name, made);
    }
    return made;
  };

  const soldier = (kind: SoldierKind, lv: number, lod: number) =>
    soldiers<Object3D>(
      () => (lod === 2 ? troop2Impostor(renderer, kind, lv, SENT_TEAM) : troopModel(kind, lv, lod, SENT_TEAM, low)),
      () => {
        if (lod === 0) return tr.troop(kind, lv, low);
        return lod === 1 ? miniTroop(kind, lv) : impostorTroop(kind, lv);
      },
    );

  const petGeneral = () => generalModel(SENT_TEAM, SENT_FUR).mesh;
  /** Pets are as tall as the general whose place they take. */
  const tall = () =>
    soldiers(
      () => new Box3().setFromObject(petGeneral()).max.y,
      () => 1.6,
    );

  return {
    kit,
    tr,
    root,
    batches,

    /** Some time before the first soldiers of detail 2. */
    beginPictures: () => beginPictures(troopMaterial(true), renderer),

    /** Shapes soldiers in small portions, so that `troopBatch` has not much left to do. */
    *prepare(kind: SoldierKind, level: number, lod: number): Generator<void, void> {
      // A picture shows the finest model.
      yield* prepareTroop(kind, lod === 2 ? 0 : lod, lookLevel(kind, level), SENT_TEAM);
    },

    troopBatch(kind: SoldierKind, level: number, cap: number, fade = false, lod = 1): Batch {
      const lv = lookLevel(kind, level);
      const options = { fade, wpn: swingOf(kind), teamMix: SOLDIERS[kind].teamMix };
      return batch(['t', kind, lv, lod, fade], cap, () => soldier(kind, lv, lod), options);
    },

    /** The general of a squad of that kind: the pet with this look or colour, or one in gold. */
    generalBatch(kind: SoldierKind, cap: number, fade = false, look?: unknown, color?: unknown, far = false): Batch {
      const small = far && !low;
      if (isPet(look, color)) {
        const ride = isMounted(kind) ? rideFor(look, MOUNTS[SOLDIERS[kind].on].ride) : undefined;
        const tier = small ? 'low' : quality;
        const scale = petScale(kind, low);
        const template = () => {
          const height = (0.68 * tall()) / scale;
          if (ride) return lookRideTemplateArms(look, color, tier, height, ride);
          const pet = lookTemplateArms(look, color, tier, height);
          return shoots(kind) ? withBow(pet, height) : pet;
        };
        const key = ['G', lookKey(look, color), ride, scale, shoots(kind), fade, small];
        pets.set(key.join(':'), true);
        return batch(key, cap, template, { fade });
      }
      if (!isMounted(kind) && !low && !small) {
        const template = () => soldiers<Object3D>(petGeneral, () => tr.troop(kind, 3));
        return batch(['g', fade], cap, template, { fade, wpn: SWING.slash });
      }
      const template = () => {
        const model = soldier(kind, 3, low || small ? 1 : 0);
        if (small) model.scale.setScalar(petScale(kind, true) / petScale(kind, false));
        return new Group().add(model);
      };
      return batch(['g', kind, fade, small], cap, template, { fade, wpn: swingOf(kind) });
    },

    /** Lets those pets go for whom nobody has asked since the last call: every legion brings others. */
    letPetsGo(): void {
      for (const [name, wanted] of pets) {
        pets.set(name, false);
        if (wanted) continue;
        batches.get(name)?.dispose();
        batches.delete(name);
        pets.delete(name);
      }
    },

    /** Wheels turn by `Batch.setLookGait`; "arm", "ram", "ladder" and "gun" are parts. */
    engineBatch(kind: EngineKind, state: LookState, cap: number, level = 1): Batch {
      const lv = clampLevel(level);
      const options = { low, lod: quality === 'high' ? 0 : 1, team: SENT_TEAM, wheelParts: true };
      return batch(['m', kind, state, lv], cap, () =>
        engines(
          () => rolling(engineModel(kind, lv, state, options)),
          () => poured(siege(kit, kind, state)),
        ),
      );
    },

    /** "gun" and "doors" are parts. */
    buildingBatch(kind: string, level: number, state: LookState, cap: number): Batch {
      const lv = clampLevel(level);
      return batch(['b', kind, lv, state], cap, () => poured(building(kit, kind, lv, state)));
    },

    /** Where the crew stands that pushes an engine. */
    pushPoints: (kind: EngineKind) => PUSH_POINTS[kind],

    /** Sets the seconds that all of them move by. */
    tickAnim(t: number): void {
      lookGaitT.value = movedBy(troopMaterial(low)).uniforms!.uTime.value = wrapSeconds(t);
    },

    /** Shows what has changed; once a frame, after all else. */
    commit(): void {
      for (const one of batches.values()) one.commit();
    },

    drawCalls: () => [...batches.values()].reduce((sum, one) => sum + one.drawCalls, 0),

    dispose(): void {
      root.removeFromParent();
      for (const one of batches.values()) one.dispose();
    },
  };
}

export type BattleModels = ReturnType<typeof createModels>;
