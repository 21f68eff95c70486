/** The picture follows its page element, and its middle the part that the host leaves free. */

import { Vector2 } from 'three';
import { EDGE } from '../screen/layers.ts';
import type { BattleState } from '../state.ts';
import { fitBase, placeCam } from './camera.ts';

const size = new Vector2();
const RATIO = { low: 1, medium: 1.5, high: 2 };

export function resize(s: BattleState, _t: number, dt: number): void {
  const { el, renderer, insets, layers } = s;
  const [w, h] = [el.clientWidth, el.clientHeight];
  renderer.getSize(size);
  const glides = s.panels.glide(dt);
  if (w === 0 || h === 0) return;
  if (!s.dirty && size.x === w && size.y === h) {
    if (glides) fitBase(s);
    return;
  }
  s.dirty = false;
  renderer.setPixelRatio(Math.min(RATIO[s.quality], devicePixelRatio || 1));
  renderer.setSize(w, h);
  for (const layer of [layers.hud, layers.banners]) layer.style.top = `${insets.top}px`;
  layers.effects.style.setProperty('--top', `${insets.top}px`);
  layers.banners.style.height = `${Math.max(0, h - insets.top - insets.bottom)}px`;
  layers.reset.style.bottom = `${14 - EDGE + insets.bottom}px`;
  fitBase(s);
  placeCam(s);
}
