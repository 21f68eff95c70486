/** Banners in the middle of the screen, and notes under the force bars. */

import { set } from '../../../core/set.ts';
import { Tf } from '../../../services/text/text.ts';
import { other } from '../grid.ts';
import type { Side } from '../records.ts';
import type { BattleState } from '../state.ts';
import { element, shown } from './element.ts';
import { sideName } from './names.ts';

export interface Banner {
  el: HTMLElement;
  /** When it goes, on the battle's clock; 0 while there is none. */
  until: number;
  /** The result has dimmed the passing texts. */
  dimmed: boolean;
}

const PLACE =
  'position:absolute;left:50%;top:max(30%,195px);transform:translate(-50%,-50%);width:max-content;max-width:94%;' +
  'text-align:center;text-wrap:balance;box-sizing:border-box;line-height:1.2;' +
  'font-size:min(34px,7vw);font-weight:900;letter-spacing:2px;text-shadow:0 2px 0 #3a1c08,0 3px 10px #000;';

export function createBanner(layer: HTMLElement): Banner {
  const el = element(layer, PLACE);
  el.hidden = true;
  return { el, until: 0, dimmed: false };
}

/** Every banner swells into its place, about its own middle. */
const SWELL = [
  { opacity: 0, transform: 'translate(-50%,-50%) scale(1.5)' },
  { opacity: 1, transform: 'translate(-50%,-50%) scale(0.96)', offset: 0.7 },
  { opacity: 1, transform: 'translate(-50%,-50%)' },
];

function raise({ battle, banner, clock }: BattleState, colour: string, seconds: number, plate = ''): HTMLElement {
  const { el } = banner;
  el.style.cssText = `${PLACE}color:${colour};${plate}`;
  el.textContent = '';
  el.hidden = !battle?.hud.banner;
  el.animate(SWELL, { duration: 260, easing: 'ease-out' });
  banner.until = clock.now + seconds;
  return el;
}

export function banner(s: BattleState, text: string, seconds = 1.6, colour = '#ffe08a'): void {
  raise(s, colour, seconds).textContent = text;
}

/** What each side has left; empty when nobody has told. */
function left(s: BattleState): string[] {
  const forces = s.strength.end ?? s.strength.now;
  const sides = [s.mySide, other(s.mySide)] as const;
  if (forces)
    return sides.map((side) => {
      const { alive, start } = forces[side];
      return Tf('{side} 剩 {n}/{m}', { side: sideName(s, side), n: Math.round(alive), m: Math.round(start) });
    });
  return s.battle?.hud.top ? s.hud.counts.filter(Boolean) : [];
}

const RESULT_S = 4.5;
/** Letters that fit at full size. */
const LONG = 12;

/** The result, with what both sides have left. */
export function endBanner(s: BattleState, text: string, colour: string, frame: string): void {
  const plate =
    // Above the pet that the last shot shows.
    'top:max(30%,120px);' +
    `font-size:${text.length > LONG ? 30 : 50}px;padding:14px 34px 12px;border:2px solid ${frame};border-radius:18px;` +
    'background:linear-gradient(#2a1a0ef0,#140c06f5);box-shadow:0 8px 30px #000a;';
  const el = raise(s, colour, RESULT_S, plate);
  element(el, '', text);
  const line = element(
    el,
    'display:flex;flex-wrap:wrap;justify-content:center;margin-top:6px;' +
      'font-size:15px;font-weight:700;letter-spacing:0;color:#f2e6d0',
  );
  for (const side of left(s)) element(line, 'white-space:nowrap;margin:0 12px', side);
  if (!s.battle?.hud.banner) return;
  dim(s, 0.15);
  s.banner.dimmed = true;
}

function dim({ layers }: BattleState, opacity: number): void {
  set(layers.effects.style, { transition: 'opacity 0.3s', opacity: String(opacity) });
}

/** In every frame: takes the banner down when its time is over. */
export function tickBanner(s: BattleState, t: number): void {
  if (s.banner.until > 0 && t >= s.banner.until) hideBanner(s);
}

export function hideBanner(s: BattleState): void {
  const { banner } = s;
  banner.until = 0;
  banner.el.hidden = true;
  if (banner.dimmed) dim(s, 1);
  banner.dimmed = false;
}

/** A note on why a side's number rose. */
export function barRise(s: BattleState, side: Side, text: string): void {
  const { hud } = s;
  if (!hud.on || !shown(hud.top)) return;
  const mine = side === s.mySide;
  const note = element(
    mine ? hud.mine.label : hud.foe.label,
    'position:absolute;left:50%;top:calc(100% + 4px);transform:translateX(-50%);white-space:nowrap;padding:1px 8px;' +
      `border-radius:9px;background:#1a120cd0;font-size:13px;font-weight:700;color:${mine ? '#9fe0a8' : '#ffd08a'}`,
    text,
  );
  const going = note.animate(
    [
      { opacity: 1, translate: '0 0' },
      { opacity: 0, translate: '0 10px' },
    ],
    { delay: 1700, duration: 900, fill: 'forwards' },
  );
  going.onfinish = () => note.remove();
}
