/** A pet's name and its skill, which slide over the picture when it casts. */

import type { BattleState } from '../state.ts';
import { element } from './element.ts';

const SLIDE = [
  { opacity: 0, transform: 'translate(-50%,-50%) skewX(-10deg) translateX(-70px) scale(1.3)' },
  { opacity: 1, transform: 'translate(-50%,-50%) skewX(-10deg) scale(1)', offset: 0.12 },
  { opacity: 1, transform: 'translate(-50%,-50%) skewX(-10deg) translateX(14px) scale(1)', offset: 0.78 },
  { opacity: 0, transform: 'translate(-50%,-50%) skewX(-10deg) translateX(60px) scale(1)' },
];
const FLASH = [{ opacity: 0 }, { opacity: 1, offset: 0.1 }, { opacity: 0 }];

/** Marks the elements of a caption in the layer that they share with others. */
const OURS = 'caption';

/** The colours fill the skill's letters from light to deep; a big caption flashes the screen's edges. */
export function skillCaption(
  s: BattleState,
  who: string,
  skill: string,
  [light, deep]: readonly [light: string, deep: string],
  big = true,
): void {
  hideCaption(s);
  if (s.steps.end) return;
  const { effects } = s.layers;
  const passing = (el: HTMLElement, frames: Keyframe[], duration: number) => {
    el.dataset.part = OURS;
    el.animate(frames, { duration, easing: 'ease-out', fill: 'forwards' }).onfinish = () => el.remove();
  };
  const box = element(
    effects,
    // Below the words on the selected squad, and over the texts that rise there.
    `position:absolute;z-index:1;left:50%;top:calc(var(--notices, 84px) + ${s.insets.top + (big ? 44 : 36)}px);` +
      'white-space:nowrap;text-align:center;' +
      'padding:6px 70px 8px;background:linear-gradient(90deg,#0000,#120a06d0 25%,#120a06d0 75%,#0000)',
  );
  if (who) element(box, 'font-size:12px;font-weight:700;color:#f2e6d0', who);
  // An outline would fill the thin strokes of other letters, and tear their marks away.
  const latin = /^[\p{Script=Latin}\p{Script=Common}]*$/u.test(skill);
  const size = big ? 26 : 20;
  const line = element(
    box,
    `font-size:${size}px;font-weight:900;line-height:1.3;color:transparent;` +
      `background:linear-gradient(#fff,${light} 45%,${deep});background-clip:text;-webkit-background-clip:text;` +
      (latin ? `letter-spacing:${5 / size}em;-webkit-text-stroke:1px ${deep}` : ''),
    skill,
  );
  // It stands in one line: the letters of a name that the screen's edges would cut get smaller.
  const room = 0.9 * effects.clientWidth;
  if (line.offsetWidth > room) line.style.fontSize = `${(size * room) / line.offsetWidth}px`;
  passing(box, SLIDE, big ? 1700 : 1300);
  if (!big) return;
  const edges = `radial-gradient(ellipse at center,#0000 45%,${deep}55 80%,${deep}aa)`;
  passing(element(effects, `position:absolute;left:0;top:0;width:100%;height:100%;background:${edges}`), FLASH, 1100);
}

/** Takes caption and flash away at once. */
export function hideCaption({ layers }: BattleState): void {
  for (const el of [...layers.effects.children]) if (el instanceof HTMLElement && el.dataset.part === OURS) el.remove();
}
