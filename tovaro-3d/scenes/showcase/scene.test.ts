import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { peekRenderer } from '../../services/gl/renderer.ts';
import type { Shipyard } from './api.ts';
import { createShipyard } from './scene.ts';

const el = document.createElement('div');
el.style.cssText = 'width:60px;height:60px';
let shipyard: Shipyard;
let told: unknown[] = [];

function open(): Shipyard {
  return createShipyard(el, {
    quality: 'low',
    onOut: ({ kind, index, count, name }) => told.push([kind, index, count, name]),
  })!;
}

beforeEach(() => {
  document.body.append(el);
  told = [];
  shipyard = open();
});

afterEach(() => {
  shipyard.dispose();
  el.remove();
});

test('the list follows what the host shows', () => {
  const named = [{ kind: 'warship', name: 'HMS $&' }, { kind: 'canoe' }, 'skiff'];
  for (const command of [
    {},
    { op: 'prev' },
    { op: 'next' },
    { ships: ['skiff'], kind: 'flagship' },
    { ships: ['canoe', 5], kind: 'constructor' },
    { op: 'dance' },
    { op: 'show', ships: named },
  ])
    shipyard.cmd(command);
  expect(told).toEqual([
    ['skiff', 0, 4, '快艇'],
    ['flagship', 3, 4, '旗舰'],
    ['skiff', 0, 4, '快艇'],
    ['flagship', 1, 2, '旗舰'],
    ['skiff', 0, 2, '快艇'],
    ['warship', 0, 2, 'HMS $&'],
  ]);
});

test('quick swipes sideways call the next ship, two fingers never do', () => {
  vi.useFakeTimers({ toFake: ['performance', 'Date'] });
  const canvas = el.querySelector('canvas')!;
  const finger = (type: string, pointerId: number, clientX: number, clientY: number, ms: number) => {
    const event = new PointerEvent(type, { pointerId, clientX, clientY, button: 0 });
    Object.defineProperty(event, 'timeStamp', { value: ms });
    canvas.dispatchEvent(event);
  };
  const swipe = (dx: number, dy: number, ms: number) => {
    finger('pointerdown', 1, 200, 200, 1000);
    finger('pointerup', 1, 200 + dx, 200 + dy, 1000 + ms);
    return told.length;
  };
  shipyard.cmd({});
  expect([swipe(-70, 40, 500), swipe(-70, 50, 500), swipe(-61, 0, 900), swipe(70, 0, 100)]).toEqual([2, 2, 2, 3]);
  finger('pointerdown', 1, 200, 200, 0);
  finger('pointerdown', 2, 260, 200, 0);
  finger('pointerup', 1, 100, 200, 100);
  finger('pointerup', 2, 160, 200, 100);
  expect(told).toHaveLength(3);
  vi.useRealTimers();
});

test('a paused view rests, also when another ship is called', async () => {
  const { render } = peekRenderer(el)!.info;
  shipyard.cmd({});
  await expect.poll(() => render.frame).toBeGreaterThan(2);
  shipyard.setPaused(true);
  shipyard.cmd({ op: 'next' });
  const drawn = render.frame;
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(render.frame).toBe(drawn);
  shipyard.setPaused(false);
  await expect.poll(() => render.frame).toBeGreaterThan(drawn);
});

test('ships come and go without leaving anything on the GPU', async () => {
  const { memory, render } = peekRenderer(el)!.info;
  const visit = async () => {
    for (const kind of ['flagship', 'skiff', 'warship', 'ballista_ship']) shipyard.cmd({ kind });
    shipyard.cmd({ op: 'view', settle: true });
    const drawn = render.frame;
    await expect.poll(() => render.frame).toBeGreaterThan(drawn + 2);
    shipyard.dispose();
    return { ...memory };
  };
  const first = await visit();
  shipyard = open();
  expect(await visit()).toEqual(first);
});
