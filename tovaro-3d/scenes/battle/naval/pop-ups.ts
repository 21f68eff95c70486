/** What rises over ships: the damage they take, and that they sink. */

import { Vector3 } from 'three';
import type { Painter } from '../../../core/label.ts';
import { fitLine } from '../../../services/text/text.ts';
import { L } from '../screen/words.ts';
import { intoView, plateHeight, underBars } from './plates.ts';
import type { ShipState } from './ship.ts';
import { CELL, LARGE } from './signs.ts';
import { byTier, type NavalState } from './state.ts';

export interface PopUp {
  ship: ShipState;
  /** Null tells that the ship sinks. */
  damage: number | null;
  start: number;
  /** Beside the ship's middle. */
  aside: number;
  /** Over how many others that rise with it. */
  row: number;
}

const MOST = { low: 10, other: 18 };
/** Seconds, units of the field, pixels on the screen. */
const NUMBER = { lasts: 1.15, rises: 1.1, high: 33 };
const BANNER = { lasts: 2.4, rises: 1.6, high: 52 };

/** Seconds between two that would cover each other. */
const TOGETHER = 0.6;

/** The oldest gives way when there are too many. */
export function pop(n: NavalState, ship: ShipState, damage: number | null, delay: number): void {
  const { ctx, overlays } = n;
  const { popUps } = overlays;
  const aside = damage === null ? 0 : 0.8 * (ctx.rnd() - 0.5);
  const start = ctx.now() + delay;
  const row = popUps.filter((one) => one.ship === ship && Math.abs(one.start - start) < TOGETHER).length;
  popUps.push({ ship, damage, start, aside, row });
  if (popUps.length > byTier(n, MOST.low, MOST.other)) popUps.shift();
}

const paintBanner =
  (text: string): Painter<void> =>
  (g, _, width, height) => {
    Object.assign(g, { textAlign: 'center', textBaseline: 'middle', lineJoin: 'round' });
    Object.assign(g, { strokeStyle: 'rgba(20,12,8,0.85)', lineWidth: 10, fillStyle: '#fff' });
    const words = fitLine(g, text, 54, width - 20);
    for (const draw of ['strokeText', 'fillText'] as const) g[draw](words, width / 2, height / 2);
  };

const anchor = new Vector3();

function draw(n: NavalState, { ship, damage, start, aside, row }: PopUp, t: number): void {
  const { signs, plates } = n.overlays;
  const { lasts, rises, high } = damage === null ? BANNER : NUMBER;
  const age = (t - start) / lasts;
  if (age < 0) return;
  const swell = 1 + 0.5 * Math.max(0, 1 - age / 0.12);
  const size = (swell * high) / Math.max(240, n.ctx.viewHeight());
  const shown = Math.min(1, (1 - age) / 0.3);
  const { pos, look, mine, d } = ship;
  anchor.set(pos.x + aside, look.deck + 2.6 + (1 - (1 - age) ** 2) * rises, pos.z);
  // Above its plate, wherever that had to go.
  const over = 1.05 * plateHeight(n) + (plates.known.get(d.id)?.rise ?? 0) + 0.7 * row * size;
  const up = underBars(n, anchor, over, size);
  if (damage === null) {
    const text = L(mine ? '我方战船沉没' : '击沉！');
    const width = (size * CELL.w) / CELL.h;
    signs.put(
      anchor,
      [intoView(n, anchor, 0.8 * width) - width / 2, up, width, size],
      `banner ${text}`,
      paintBanner(text),
      undefined,
      SUNK(mine),
      shown,
    );
    return;
  }
  const text = `−${damage}`;
  const half = (text.length * LARGE.step * size) / CELL.h / 2;
  const right = half + intoView(n, anchor, 2.2 * half);
  signs.number(anchor, text, LARGE, right, up, size, mine ? 0xff6a5a : 0xffe27a, shown);
}
const SUNK = (mine: boolean) => (mine ? 0xff8a7a : 0xffd34a);

export function drawPopUps(n: NavalState, t: number): void {
  const { popUps } = n.overlays;
  for (let i = popUps.length - 1; i >= 0; i--) {
    const { damage, start } = popUps[i]!;
    if (t - start >= (damage === null ? BANNER : NUMBER).lasts) popUps.splice(i, 1);
  }
  for (const one of popUps) draw(n, one, t);
}
