/** For tests: a battle on a page of its own, whose frames the test runs. */

import { expect } from 'vitest';
import type { Outside } from '../../core/outside.ts';
import type { WarSceneOptions } from './api.ts';
import { createBattle, createInterface } from './scene.ts';

/** Its first frame is still to come. */
export function testBattle(record: Outside, options: Partial<WarSceneOptions> = {}, size = 'width:40px;height:60px') {
  const el = document.createElement('div');
  el.style.cssText = `position:fixed;inset:0;${size}`;
  document.body.append(el);
  const s = createBattle(el, { quality: 'low', onError: (...error) => expect.fail(error.join()), ...options })!;
  const war = createInterface(s);
  war.setPaused(true);
  war.cmd({ op: 'open', mySide: 'a', phase: 'battle', ...record });
  return { s, war };
}

export const squadAt = (id: string, x: number, y: number, more: object = {}) => ({
  id,
  side: id[0],
  kind: 'infantry',
  hp: 12,
  hpMax: 12,
  men: 12,
  menMax: 12,
  pos: [x, y],
  ...more,
});
