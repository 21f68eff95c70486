/** What pets are told to do: bow, hop, wave, sleep; texts that rise over them; a new level celebrated. */

import { Label } from '../../core/label.ts';
import { lookup, text } from '../../core/outside.ts';
import { sizeSign } from '../../layers/live/labels.ts';
import { headroomOf } from '../../layers/pets/headroom.ts';
import { fitLine, T } from '../../services/text/text.ts';
import type { LevelUp } from './api.ts';
import { type CityContext, isSeen, serverNow } from './context.ts';
import type { CityPet } from './pets/pet.ts';
import { layRing } from './pets/ring.ts';

type Pose = (pet: CityPet, k: number) => void;

const bow: Pose = ({ group }, k) => {
  group.rotation.x = Math.sin(((k / 1.6) % 1) * Math.PI) * 0.45;
};
const hop: Pose = ({ group }, k) => {
  group.position.y += Math.abs(Math.sin(2.5 * Math.PI * k)) * 0.6;
};
const rock: Pose = ({ group }, k) => {
  group.rotation.x = Math.sin(8 * k) * 0.25;
};
const lie: Pose = ({ group }, k) => {
  group.rotation.z = 0.5;
  group.scale.setScalar(1 + Math.sin(2 * k) * 0.03);
};
const sway: Pose = ({ group }, k) => {
  group.rotation.z = Math.sin(10 * k) * 0.2;
};
const still: Pose = () => {};

/** Seconds and pose of each action; others last two seconds and move nothing. */
const ACTIONS: Record<string, readonly [seconds: number, pose: Pose]> = {
  wreck_chest: [3.2, still],
  open_chest: [3.2, still],
  lift_chest: [3.2, still],
  wai: [4.8, bow],
  bow: [4.8, bow],
  incense: [3, bow],
  jump: [1.6, hop],
  happy: [1.6, hop],
  work: [3, rock],
  gather: [3, rock],
  sleep: [4, lie],
  wave: [2, sway],
};
const CHESTS = ['wreck_chest', 'open_chest', 'lift_chest'];
const FLOAT_MS = 2500;
const FLOAT_SIZE = [3.2, 0.6] as const;
const FLOAT_LETTERS = 44 / 96;
const LEVEL_UP_MS = 4000;
/** So long the words of a new level hang where other texts begin. */
const LEVEL_WORDS_MS = 2600;

interface Running {
  who: string;
  report: string;
  id: unknown;
  /** On the page's clock: what was begun here ends in time, however the server's is corrected. */
  start: number;
  seconds: number;
  pose: Pose;
}

interface Risen {
  level: number;
  at: number;
  praised: boolean;
}

/** How much of a text's time has passed, 1 at its end. */
const ageOf = ({ start }: { start: number }) => (performance.now() - start) / FLOAT_MS;

function upright(pet: CityPet): void {
  pet.group.rotation.x = 0;
  pet.group.rotation.z = 0;
  pet.group.scale.setScalar(1);
  layRing(pet);
}

export function createActions(ctx: CityContext) {
  const running = new Map<string, Running>();
  const floats: { label: Label<string>; key: string; start: number }[] = [];
  const keyOf = (who: string) => (who === 'me' || who === ctx.data.me?.pet?.key ? '__me' : who);
  const levels = new Map<string, Risen>();
  const { opts, layers } = ctx;

  function finish(key: string): void {
    const action = running.get(key);
    if (!action) return;
    running.delete(key);
    const pet = ctx.pets.get(key);
    if (pet) upright(pet);
    opts.onAnimDone?.(action.who, action.report, action.id);
  }

  /** The own pet at the head of its army, too. */
  const placeOf = (key: string) => (key === '__me' ? ctx.own.at : ctx.pets.get(key)?.group);

  function praise(key: string, level: number, label: string): void {
    const pet = placeOf(key);
    if (pet) {
      ctx.effects.push(layers.houses.celebrate(ctx.scene, pet.position.clone(), ctx.low));
      layers.gather.levelUp(pet, `${label && `${label}\n`}${T('升级！')}${level > 0 ? `Lv. ${level}` : ''}`);
    }
    if (key !== '__me') return;
    opts.onSound?.('level_up', 1);
    opts.onLevelUp?.();
  }

  /** A level-up is shown once, however many records tell of it. */
  function celebrate(key: string, { level = 0, label = '' }: LevelUp): boolean {
    const known = levels.get(key);
    const now = performance.now();
    if (known?.level === level && now - known.at < LEVEL_UP_MS) {
      // The host has celebrated it before its record came: no other scene has to.
      if (key === '__me' && known.praised) opts.onLevelUp?.();
      return false;
    }
    const risen: Risen = { level, at: now, praised: false };
    levels.set(key, risen);
    const opens = !isSeen(ctx);
    ctx.effects.push(() => {
      // While the own pet is away there is nobody to celebrate.
      if (!isSeen(ctx) || (key === '__me' && !ctx.own.at)) return true;
      // Who comes back from the background sees the own pet's last level, not a whole hour's fireworks.
      const last = levels.get(key) === risen;
      if (key === '__me' ? last : opens || performance.now() - now < LEVEL_UP_MS) {
        praise(key, level, label);
        risen.praised = true;
      }
      return false;
    });
    return true;
  }

  return {
    play(who: string, action: string, id?: unknown, report?: string, levelUp: LevelUp = {}): void {
      const key = keyOf(who);
      let move = action;
      let done = report;
      if (action === 'level_up') {
        done ??= 'level_up';
        if (!celebrate(key, levelUp)) {
          opts.onAnimDone?.(who, done, id);
          return;
        }
        move = 'happy';
      }
      finish(key);
      const [seconds, pose] = lookup(ACTIONS, move, [2, still] as const);
      running.set(key, { who, report: done ?? action, id, start: performance.now(), seconds, pose });
      if (!CHESTS.includes(move)) return;
      if (key === '__me') opts.onSound?.('chest', 1);
      if (ctx.pets.has(key)) layers.treasure.celebrate(key, move, serverNow(ctx) / 1000);
    },

    floatText(who: string, words: string): void {
      const label = new Label<string>({
        width: 512,
        height: 96,
        // Before all names.
        renderOrder: 23,
        paint(g, whole) {
          const line = fitLine(g, whole, 44, 496);
          g.textAlign = 'center';
          g.lineWidth = 8;
          g.lineJoin = 'round';
          g.strokeStyle = 'rgba(90,50,10,.85)';
          g.strokeText(line, 256, 64);
          g.fillStyle = '#ffe27a';
          g.fillText(line, 256, 64);
        },
      });
      label.set(text(words), text(words));
      ctx.scene.add(label.sprite);
      // In the background no frame ends them, and the host may go on for hours.
      while (floats[0] && ageOf(floats[0]) >= 1) floats.shift()!.label.dispose();
      const key = keyOf(who);
      const celebrated = levels.get(key)?.at ?? Number.NEGATIVE_INFINITY;
      label.sprite.visible = false;
      floats.push({ label, key, start: Math.max(performance.now(), celebrated + LEVEL_WORDS_MS) });
    },

    update(): void {
      for (const [key, action] of running) {
        const pet = ctx.pets.get(key);
        const k = (performance.now() - action.start) / 1000;
        if (!pet || k >= action.seconds) finish(key);
        // One beside the picture is not put back into its place in every frame.
        else if (!pet.away) {
          action.pose(pet, Math.max(0, k));
          layRing(pet);
        }
      }
      for (let i = floats.length - 1; i >= 0; i--) {
        const { label, key } = floats[i]!;
        const pet = placeOf(key);
        const k = ageOf(floats[i]!);
        if (!pet || k >= 1) {
          label.dispose();
          floats.splice(i, 1);
          continue;
        }
        label.sprite.visible = k >= 0;
        label.sprite.position.copy(pet.position);
        label.sprite.position.y += Math.max(2, headroomOf(pet) + 0.3) + 1.2 * k;
        sizeSign(label.sprite, FLOAT_SIZE, FLOAT_LETTERS, ctx.camera, ctx.size.height);
        label.sprite.material.opacity = k < 0.7 ? 1 : 1 - (k - 0.7) / 0.3;
      }
    },

    /** The host never waits for an action of a scene that is gone. */
    dispose(): void {
      for (const key of [...running.keys()]) finish(key);
      for (const { label } of floats) label.dispose();
      floats.length = 0;
    },
  };
}
