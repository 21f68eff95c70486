/** For tests: a battle on a page of its own, whose frames the test runs. */

import { expect } from 'vitest';
import type { Outside } from '../../core/outside.ts';
import type { WarSceneOptions } from './api.ts';
import { createBattle, createInterface } from './scene.ts';

/**
 * From now on the page's clock stands still: a busy machine may take seconds from one line of a test to the next, and
 * battles would go on meanwhile. Gives what lets milliseconds pass.
 */
export function holdTime(): (ms: number) => void {
  let now = performance.now();
  performance.now = () => now;
  return (ms) => {
    now += ms;
  };
}

/** Its first frame is still to come, and only the frames that the test runs take time. */
export function testBattle(record: Outside, options: Partial<WarSceneOptions> = {}, size = 'width:40px;height:60px') {
  holdTime();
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
