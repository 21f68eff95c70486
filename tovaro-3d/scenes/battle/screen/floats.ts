/** Short texts that pop up over squads and cells, and rise. */

import { type Vector2, Vector3 } from 'three';
import { clamp, lerp, type Point } from '../../../core/motion.ts';
import { cellPos } from '../grid.ts';
import { unitWorld } from '../places.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { element } from './element.ts';

/** A squad, or the cell of something else. */
export type FloatAnchor = SquadState | { cur: Vector2 };

interface FloatItem {
  el: HTMLElement;
  at: FloatAnchor;
  t0: number;
  life: number;
  /** It stands on a plate: others give way to it. */
  plate: boolean;
  /** How far it swells at first. */
  pop: number;
  dx: number;
  dy: number;
}

export interface Floats {
  items: FloatItem[];
}

export const createFloats = (): Floats => ({ items: [] });

const SMALL = 'font-size:clamp(15px,4.4vw,19px);-webkit-text-stroke:1.6px #2a1408;paint-order:stroke fill';
const LARGE =
  'font-size:clamp(14px,3.9vw,20px);-webkit-text-stroke:1.2px #2a1408;paint-order:stroke fill;padding:1px 12px;border-radius:12px;' +
  'background:#1a120c88';
/** Those that live as long hardly rise. */
const LONG = 2;
/** Far out of the picture. */
const AWAY = 1e4;
/** A text stands on its place: how far that is below the bars at least … */
const UNDER_BARS = 28;
/** … and below the tip, where texts on plates have room to swell. */
const UNDER_TIP = 46;

export interface FloatLook {
  colour: string;
  /** Small ones are numbers and short words; large ones stand on a plate. */
  small?: boolean;
  /** How far it swells at first. */
  pop?: number;
  /** Seconds. */
  life?: number;
}

export function floatText(s: BattleState, at: FloatAnchor, text: string, look: FloatLook): void {
  const { colour, small = false, pop = small ? 1.35 : 1.15 } = look;
  const { life = small ? (pop > 1.5 ? 1.4 : 1.1) : 3 } = look;
  const { items } = s.floats;
  const t0 = s.clock.now;
  const crowd = items.filter((one) => one.at === at && t0 - one.t0 < 0.7).length;
  const el = element(
    s.layers.effects,
    `position:absolute;left:0;top:0;white-space:nowrap;font-weight:900;color:${colour};will-change:transform;` +
      `transform-origin:50% 100%;${small ? SMALL : LARGE}`,
    text,
  );
  const dx = small ? 26 * (s.rnd() - 0.5) : 0;
  items.push({ el, at, t0, life, plate: !small, pop, dx, dy: -26 * Math.min(3, crowd) });
}

const place = new Vector3();

/** Where on the screen a text would be, without the others. */
function spotOf(s: BattleState, { at, life, dx, dy }: FloatItem, age: number, top: number): Point {
  if ('id' in at) unitWorld(s, at, place);
  else cellPos(s.grid, at.cur.x, at.cur.y, place);
  place.y += 3.4 + age * (life < LONG ? 1.6 : 0.5);
  s.root.localToWorld(place).project(s.camera);
  const { clientWidth: w, clientHeight: h } = s.el;
  // What is behind the camera would be seen mirrored before it.
  if (place.z > 1) return { x: AWAY, y: AWAY };
  return { x: ((place.x + 1) * w) / 2 + dx, y: Math.max(top, ((1 - place.y) * h) / 2 + dy) };
}

/** Centred on the place; what would be cut off at the picture's edge moves inwards. */
const across = (x: number, wide: number): string =>
  x < 0 || x > wide ? `calc(${x.toFixed(1)}px - 50%)` : `clamp(0px, ${x.toFixed(1)}px - 50%, ${wide}px - 100%)`;

/** From further away plates become smaller, down to this: on an upright screen they would hide the armies. */
const [NEAR, SMALLEST] = [50, 0.72];

function swell(age: number, pop: number): number {
  if (age < 0.12) return lerp(0.5, pop, age / 0.12);
  return age < 0.28 ? lerp(pop, 1, (age - 0.12) / 0.16) : 1;
}

/** In every frame: moves them and takes away those whose time is over. */
export function tickFloats(s: BattleState, t: number): void {
  const { floats } = s;
  if (floats.items.length === 0) return;
  const [alive, over] = [[], []] as [FloatItem[], FloatItem[]];
  for (const item of floats.items) (t - item.t0 > item.life ? over : alive).push(item);
  for (const { el } of over) el.remove();
  floats.items = alive;

  const { hud, insets } = s;
  const top = insets.top + hud.tipTop + (hud.tipHigh > 0 ? hud.tipHigh + UNDER_TIP : UNDER_BARS);
  const far = clamp(NEAR / s.camera.position.length(), SMALLEST, 1);
  const placed: Point[] = [];
  const newest = [...alive].reverse();
  for (const plates of [true, false])
    for (const item of newest.filter(({ plate }) => plate === plates)) {
      const age = t - item.t0;
      const spot = spotOf(s, item, age, top);
      const wide = plates ? 130 : 110;
      for (const { x, y } of placed) {
        if (Math.abs(spot.x - x) >= wide || Math.abs(spot.y - y) >= 30) continue;
        spot.y = plates && y - 32 >= top ? y - 32 : y + (plates ? 32 : 30);
      }
      if (plates) placed.push(spot);
      const { style } = item.el;
      const size = (swell(age, item.pop) * (plates ? far : 1)).toFixed(3);
      style.transform = `translate(${across(spot.x, s.el.clientWidth)}, calc(${spot.y.toFixed(1)}px - 100%)) scale(${size})`;
      style.opacity = clamp((item.life - age) / 0.6, 0, 1).toFixed(2);
    }
}

export function clearFloats(s: BattleState): void {
  for (const { el } of s.floats.items) el.remove();
  s.floats.items = [];
}
