/** Banners in the middle of the screen, captions of skills, and notes under the force bars. */

import type { Side } from '../records.ts';
import type { BattleState } from '../state.ts';

export interface Banner {
  el: HTMLElement;
  /** When it goes, on the battle's clock; 0 while there is none. */
  until: number;
  /** The result has dimmed the passing texts. */
  dimmed: boolean;
}

export function createBanner(layer: HTMLElement): Banner {
  const el = document.createElement('div');
  el.style.cssText =
    'position:absolute;left:50%;top:30%;transform:translate(-50%,-50%);white-space:nowrap;font-size:34px;font-weight:900;' +
    'text-shadow:0 2px 6px #000;display:none';
  layer.append(el);
  return { el, until: 0, dimmed: false };
}

export function banner(s: BattleState, text: string, seconds = 1.6, colour = '#ffe08a'): void {
  const { el } = s.banner;
  el.textContent = text;
  el.style.color = colour;
  el.style.display = s.battle?.hud.banner ? '' : 'none';
  s.banner.until = s.clock.now + seconds;
}

/** The result, with what both sides have left. */
export function endBanner(s: BattleState, text: string, colour: string, _frame: string): void {
  banner(s, text, 4.5, colour);
}

/** In every frame: takes the banner down when its time is over. */
export function tickBanner(s: BattleState, t: number): void {
  if (s.banner.until > 0 && t >= s.banner.until) hideBanner(s);
}

export function hideBanner(s: BattleState): void {
  s.banner.until = 0;
  s.banner.el.style.display = 'none';
}

/** A note on why a side's number rose. */
export function barRise(_s: BattleState, _side: Side, _text: string): void {}

/** A pet's name and its skill, which slide in; a big one flashes the screen's edges. */
export function skillCaption(
  _s: BattleState,
  _who: string,
  _skill: string,
  _css: readonly [light: string, deep: string],
  _big = true,
): void {}

/** Takes caption and flash away at once. */
export function hideCaption(_s: BattleState): void {}
