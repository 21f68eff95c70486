/** What rises over ships: the damage they take, and that they sink. */

import { Vector3 } from 'three';
import type { Painter } from '../../../core/label.ts';
import { set } from '../../../core/set.ts';
import { fitLine, T } from '../../../services/text/text.ts';
import { fewer } from '../context.ts';
import { intoView, plateHeight, underBars } from './plates.ts';
import type { ShipState } from './ship.ts';
import { LARGE, SIGN } from './signs.ts';
import type { NavalState } from './state.ts';

export interface PopUp {
  ship: ShipState;
  /** Null tells that the ship sinks. */
  damage: number | null;
  start: number;
  /** Beside the ship's middle. */
  aside: number;
}

const MOST = { low: 10, other: 18 };
/** Seconds, and pixels on the screen. */
const NUMBER = { lasts: 1.15, rises: 26, high: 33 };
const BANNER = { lasts: 2.4, rises: 36, high: 52 };
const lookOf = ({ damage }: PopUp) => (damage === null ? BANNER : NUMBER);

/** The part of its height that a text fills, and the seconds in which it makes room for itself. */
const LINE = 0.7;
const PUSHES = 0.15;

/** The oldest gives way when there are too many. */
export function pop(n: NavalState, ship: ShipState, damage: number | null, delay: number): void {
  const { ctx, overlays } = n;
  const { popUps } = overlays;
  const aside = damage === null ? 0 : 0.8 * (ctx.rnd() - 0.5);
  popUps.push({ ship, damage, start: ctx.now() + delay, aside });
  if (popUps.length > fewer(n, MOST.low, MOST.other)) popUps.shift();
}

const paintBanner =
  (text: string): Painter<void> =>
  (g, _, width, height) => {
    set(g, { textAlign: 'center', textBaseline: 'middle', lineJoin: 'round' });
    set(g, { strokeStyle: 'rgba(20,12,8,0.85)', lineWidth: 10, fillStyle: '#fff' });
    const words = fitLine(g, text, 54, width - 20);
    for (const draw of ['strokeText', 'fillText'] as const) g[draw](words, width / 2, height / 2);
  };

const anchor = new Vector3();

/** Draws one above `least`, a part of the screen's height over its ship, and gives where the next one has room. */
function draw(n: NavalState, one: PopUp, t: number, least: number): number {
  const { signs, plates } = n.overlays;
  const { ship, damage, start, aside } = one;
  const { lasts, rises, high } = lookOf(one);
  const age = (t - start) / lasts;
  const swell = 1 + 0.5 * Math.max(0, 1 - age / 0.12);
  const screen = Math.max(240, n.ctx.viewHeight());
  const size = (swell * high) / screen;
  const shown = Math.min(1, (1 - age) / 0.3);
  const { pos, look, ours, d } = ship;
  anchor.set(pos.x + aside, look.deck + 2.6, pos.z);
  // Above its plate, wherever that had to go.
  const over = 1.05 * plateHeight(n) + (plates.known.get(d.id)?.rise ?? 0);
  const wanted = Math.max(least, over + ((1 - (1 - age) ** 2) * rises) / screen);
  const up = underBars(n, anchor, wanted, size);
  const next = wanted + ((LINE * high) / screen) * Math.min(1, (t - start) / PUSHES);
  if (damage === null) {
    const text = T(ours && !n.ctx.spectator() ? '我方战船沉没' : '击沉！');
    const width = (size * SIGN.w) / SIGN.h;
    const place = [intoView(n, anchor, 0.8 * width) - width / 2, up, width, size] as const;
    signs.put(anchor, place, { key: `banner ${text}`, paint: paintBanner(text), tint: SUNK(ours), shown });
    return next;
  }
  const text = `−${damage}`;
  const half = (text.length * LARGE.step * size) / SIGN.h / 2;
  const right = half + intoView(n, anchor, 2.2 * half);
  signs.number(anchor, text, { digits: LARGE, right, up, high: size, tint: ours ? 0xff6a5a : 0xffe27a, shown });
  return next;
}

const SUNK = (ours: boolean) => (ours ? 0xff8a7a : 0xffd34a);

/** The newest begins over its ship, and lifts those that are still there. */
export function drawPopUps(n: NavalState, t: number): void {
  const { popUps } = n.overlays;
  for (let i = popUps.length - 1; i >= 0; i--)
    if (t - popUps[i]!.start >= lookOf(popUps[i]!).lasts) popUps.splice(i, 1);
  const room = new Map<ShipState, number>();
  const begun = popUps.filter(({ start }) => start <= t).sort((one, other) => other.start - one.start);
  for (const one of begun) room.set(one.ship, draw(n, one, t, room.get(one.ship) ?? 0));
}
