/**
 * What pets earn, floating up over them. Props tell of a piece of work done; once the host reports what the own
 * pet really gained, only that is shown.
 */

import { type Object3D, Vector3 } from 'three';
import { Label } from '../../core/label.ts';
import { clamp } from '../../core/motion.ts';
import { type Also, isRecord, list, numeric, record, text, type Unread } from '../../core/outside.ts';
import type { GainRecord } from '../../records.ts';
import { localName, T, type Word } from '../../services/text/text.ts';
import { type GainIcon, type GainPlate, PLATE_HEIGHT, PLATE_WIDTH, paintPlate } from './gain-label.ts';
import type { GatherFx, PropKind } from './gather/prop.ts';
import { headroomOf } from './headroom.ts';

const WORDS: Record<PropKind, Word> = {
  tree: '木材',
  rock: '矿石',
  fish: '鱼',
  farm: '作物',
  bush: '草药',
  fruit: '果子',
};

/** The icon of a real gain, by the first of these words that its id or name holds. */
const KEYWORDS: readonly (readonly [GainIcon, ...string[]])[] = [
  ['tree', 'wood', 'log', 'timber', 'plank', '木'],
  ['rock', 'ore', 'stone', 'iron', 'copper', 'gold', 'crystal', '矿', '石', '锭'],
  ['fish', 'fish', '鱼'],
  ['farm', 'rice', 'wheat', 'crop', 'grain', 'corn', '稻', '麦', '米', '菜', '种'],
  ['bush', 'herb', 'grass', 'leaf', '草', '药'],
  ['fruit', 'fruit', 'mango', 'banana', 'berry', 'apple', 'coconut', '果', '椰', '蕉'],
];

const WIDTH = 1.5;
const HEIGHT = 0.56;
const EVERY = 0.7;
/** Of one report, waiting in all, and in the air; what is older gives way. */
const MOST_REPORTED = 8;
const MOST_WAITING = 16;
const MOST_FLOATS = 24;
const MOST_RESTING = 12;

/** From this distance on floats keep their size on screen, as name tags do, up to twice their own. */
const STEADY = 9;

/** How a label floats: its first height over the ground, the height it gains, its size, and its time in seconds. */
interface Flight {
  height: number;
  life: number;
  rise: number;
  size: number;
}
const GUESSED: Flight = { height: 1.7, life: 1.8, rise: 0.9, size: 1 };
const REAL: Flight = { height: 1.75, life: 2, rise: 1.6, size: 1.15 };

interface Float extends Flight {
  label: Pick<Label<unknown>, 'sprite' | 'dispose'>;
  foot: Vector3;
  /** The height of name and plate over the foot. */
  over: number;
  start: number;
}

type OutsideGain = GainRecord & Also<'count'>;

/** How an item from the host reads; an amount that is no number counts as one. */
export function plateOf(item: Unread<OutsideGain>): GainPlate {
  const id = text(item.itemId);
  const name = localName(item.name) || id;
  const count = numeric(item.n) ?? numeric(item.count) ?? 1;
  const symbol = text(item.icon);
  const words = `${id} ${name}`.toLowerCase();
  const [drawn] = KEYWORDS.find(([, ...keys]) => keys.some((key) => words.includes(key))) ?? ['bag'];
  return { icon: symbol !== '' && symbol.length <= 4 ? symbol : drawn, text: `+${count} ${name}` };
}

function pop(k: number): number {
  if (k < 0.12) return 0.6 + (0.5 * k) / 0.12;
  return k < 0.2 ? 1.1 - (0.1 * (k - 0.12)) / 0.08 : 1;
}

export interface Gains {
  /** A piece of work is done at a prop. */
  guess(kind: PropKind, pet: Object3D): void;
  /** What the host says that the own pet gained. */
  report(own: Object3D, items: unknown): void;
  /** Lets any label float up over a pet. */
  float(label: Float['label'], pet: Object3D, flight: Flight): void;
  update(): void;
  dispose(): void;
}

export function createGains(
  parent: Object3D,
  fx: Pick<GatherFx, 'clock' | 'burst'>,
  eye?: Vector3,
  /** The host has told of real gains before. */
  real = false,
): Gains {
  let floats: Float[] = [];
  let waiting: Unread<OutsideGain>[] = [];
  /** Plates that have faded, and what they say: pets at work earn the same few things again and again. */
  const resting: { key: string; label: Label<GainPlate> }[] = [];
  let own: Object3D | null = null;
  let nextAt = 0;
  /** Until when big words rise over a pet: what it has gained would rise through them. */
  const praised = new WeakMap<Object3D, number>();

  function place({ label, foot, over, start, height, life, rise, size }: Float): void {
    const k = (fx.clock - start) / life;
    const far = eye ? clamp(eye.distanceTo(foot) / STEADY, 1, 2) : 1;
    const { position, scale, material } = label.sprite;
    position.copy(foot);
    position.y += Math.max(height * far, over + (HEIGHT / 2) * size * far) + rise * far * (1 - (1 - k) ** 2);
    const wide = size * pop(k) * far;
    scale.set(WIDTH * wide, HEIGHT * wide, 1);
    material.opacity = Math.min(1, (1 - k) / 0.25);
  }

  function float(label: Float['label'], pet: Object3D, flight: Flight): void {
    if (floats.length >= MOST_FLOATS) floats.shift()!.label.dispose();
    const made = { ...flight, label, foot: pet.position.clone(), over: headroomOf(pet), start: fx.clock };
    floats.push(made);
    place(made);
    parent.add(label.sprite);
  }

  function show(plate: GainPlate, pet: Object3D, flight: Flight): void {
    const key = `${plate.icon} ${plate.text}`;
    // Several pets at one trade have a plate each.
    const known = resting.findIndex((one) => one.key === key);
    const label =
      known >= 0
        ? resting.splice(known, 1)[0]!.label
        : new Label({ width: PLATE_WIDTH, height: PLATE_HEIGHT, renderOrder: 24, paint: paintPlate });
    label.set(key, plate);
    const dispose = () => {
      label.sprite.removeFromParent();
      resting.push({ key, label });
      if (resting.length > MOST_RESTING) resting.shift()!.label.dispose();
    };
    float({ sprite: label.sprite, dispose }, pet, flight);
  }

  function release(): void {
    if (!own || waiting.length === 0 || fx.clock < Math.max(nextAt, praised.get(own) ?? 0)) return;
    nextAt = fx.clock + EVERY;
    show(plateOf(waiting.shift()!), own, REAL);
    fx.burst('gainSparkle', new Vector3(0, 1.35, 0).add(own.position));
  }

  return {
    float(label, pet, flight) {
      praised.set(pet, fx.clock + flight.life);
      float(label, pet, flight);
    },

    guess(kind, pet) {
      if (!real && !own) show({ icon: kind, text: `+1 ${T(WORDS[kind])}` }, pet, GUESSED);
    },

    report(pet, value) {
      own = pet;
      const items = Array.isArray(value) ? value : list(record<Also<'items'>>(value).items);
      waiting.push(...items.slice(0, MOST_REPORTED).filter(isRecord<OutsideGain>));
      waiting = waiting.slice(-MOST_WAITING);
      nextAt = Math.max(nextAt, fx.clock);
    },

    update() {
      release();
      const over = ({ start, life }: Float) => fx.clock - start >= life;
      for (const one of floats) {
        if (over(one)) one.label.dispose();
        else place(one);
      }
      floats = floats.filter((one) => !over(one));
    },

    dispose() {
      for (const { label } of floats) label.dispose();
      for (const { label } of resting) label.dispose();
      floats = [];
      waiting = [];
    },
  };
}
