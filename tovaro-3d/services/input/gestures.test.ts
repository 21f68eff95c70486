import { afterEach, expect, test } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { createGestures, type GestureHandlers, type Gestures } from './gestures.ts';

/** The test page stands in a scaled frame; real touches are told in the window's own pixels. */
const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight);
const scale = frame.width / innerWidth;
const LEFT = 20;
const TOP = 10;

let stop = new AbortController();
afterEach(() => {
  stop.abort();
  document.body.replaceChildren();
});

/** What the reader told, in order, with numbers cut to three digits. */
function reader(own: GestureHandlers = {}): { told: string[]; hands: Gestures; canvas: HTMLElement } {
  const told: string[] = [];
  const tell =
    (name: string) =>
    (...values: (number | string)[]) => {
      told.push([name, ...values.map((v) => (typeof v === 'number' ? Number(v.toFixed(3)) || 0 : v))].join(' '));
    };
  const canvas = document.createElement('canvas');
  canvas.style.cssText = `position:fixed;left:${LEFT}px;top:${TOP}px;width:350px;height:600px`;
  document.body.append(canvas);
  stop = new AbortController();
  const hands = createGestures(
    canvas,
    {
      begin: tell('begin'),
      pan: tell('pan'),
      zoom: tell('zoom'),
      rotate: tell('rotate'),
      tilt: tell('tilt'),
      tap: (event) => tell('tap')(event.clientX, event.clientY),
      ...own,
    },
    stop.signal,
  );
  return { told, hands, canvas };
}

/** A touch screen: every event happens at its own millisecond, however slowly the machine runs. */
function screen() {
  const start = Date.now() / 1000;
  const fingers = new Map<number, { x: number; y: number; id: number }>();
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ms: number, points: object[]) =>
    cdp().send('Input.dispatchTouchEvent', { type, touchPoints: points as never, timestamp: start + ms / 1000 });
  const place = (id: number, x: number, y: number) =>
    fingers.set(id, { id, x: frame.left + x * scale, y: frame.top + y * scale });
  return {
    async down(ms: number, id: number, x: number, y: number) {
      place(id, x, y);
      await send('touchStart', ms, [...fingers.values()]);
    },
    async move(ms: number, id: number, x: number, y: number) {
      place(id, x, y);
      await send('touchMove', ms, [...fingers.values()]);
      // Browsers hand moves out with the next frame.
      await new Promise(requestAnimationFrame);
    },
    async up(ms: number, id: number) {
      const gone = fingers.get(id)!;
      fingers.delete(id);
      await send('touchEnd', ms, fingers.size > 0 ? [gone] : []);
    },
  };
}

const amount = (told: string[], name: string) =>
  told.filter((line) => line.startsWith(`${name} `)).reduce((sum, line) => sum + Number(line.split(' ')[1]), 0);

test.each([
  { what: 'a short touch', path: [[40, 111]], up: 590, told: ['tap 111 100'] },
  { what: 'a long press', path: [[40, 105]], up: 700, told: [] },
  {
    what: 'a touch that strayed and came back',
    path: [
      [40, 115],
      [80, 100],
    ],
    up: 120,
    told: ['begin pan', 'pan -15 0'],
  },
])('$what', async ({ path, up, told: expected }) => {
  const { told, hands } = reader();
  const touch = screen();
  await touch.down(0, 1, 100, 100);
  expect(hands.busy()).toBe(true);
  for (const [ms, x] of path) await touch.move(ms!, 1, x!, 100);
  await touch.up(up, 1);
  expect(told).toEqual(expected);
  expect(hands.busy()).toBe(false);
});

test('a flick slides on at a bounded speed and dies away; a finger that rests first stops the view', async () => {
  const { told, hands } = reader();
  const touch = screen();
  const flick = async (rest: number) => {
    await touch.down(0, 1, 40, 100);
    for (let i = 1; i <= 4; i++) await touch.move(i * 20, 1, 40 + i * 60, 100 + i * 10);
    await touch.up(80 + rest, 1);
  };
  await flick(5);
  // The step over the threshold moves nothing, the others are passed on whole.
  expect(told).toEqual(['begin pan', 'pan 60 10', 'pan 60 10', 'pan 60 10']);
  told.length = 0;
  // As far at five pictures a second as at sixty, and as long.
  const slide = (fps: number) => {
    told.length = 0;
    let seconds = 1 / fps;
    while (hands.tick(1 / fps)) seconds += 1 / fps;
    return [amount(told, 'pan'), seconds] as const;
  };
  const [far, long] = slide(60);
  // Some frames in which nothing happens.
  for (let i = 0; i < 3; i++) expect(hands.tick(0.01)).toBe(false);
  expect(far).toBeCloseTo(1600 / 7.5, -1);
  expect(long).toBeLessThan(1);
  await flick(5);
  const [slowFar, slowLong] = slide(5);
  expect(slowFar).toBeCloseTo(far, -1);
  expect(slowLong).toBeLessThan(long + 0.3);

  await flick(90);
  told.length = 0;
  expect(hands.tick(0.01)).toBe(false);
});

test('a touch that halts a slide is no tap, unless the view has all but arrived, or stands for want of frames', async () => {
  const { told, hands } = reader();
  const touch = screen();
  const flickAndTap = async (slide: number, at = 200) => {
    await touch.down(0, 1, 40, 100);
    for (let i = 1; i <= 4; i++) await touch.move(i * 20, 1, 40 + i * 60, 100);
    await touch.up(85, 1);
    hands.tick(slide);
    told.length = 0;
    await touch.down(at, 1, 100, 100);
    await touch.up(at + 50, 1);
    return told;
  };
  expect(await flickAndTap(0.1)).toEqual([]);
  expect(hands.tick(0.01)).toBe(false);
  expect(await flickAndTap(0.6)).toEqual(['tap 100 100']);
  expect(await flickAndTap(0, 700)).toEqual(['tap 100 100']);
});

test('two fingers pinch, twist and tilt; one lifted leaves the view alone, one added goes on', async () => {
  const { told, hands } = reader();
  const touch = screen();
  await touch.down(0, 1, 100, 200);
  await touch.down(10, 2, 200, 200);
  expect(hands.pointers()).toBe(2);
  await touch.move(30, 2, 220, 200);
  hands.tick(0.02);
  expect(told).toEqual(['begin pinch', `zoom 1.2 ${160 - LEFT} ${200 - TOP}`]);
  expect(hands.held()).toEqual({ from: { x: 150, y: 200 }, at: { x: 160, y: 200 } });

  // Fingers that go clockwise take the ground along: the camera goes the other way.
  told.length = 0;
  await touch.move(50, 2, 220, 212);
  hands.tick(0.02);
  expect(told[1]).toBe('rotate -0.1');

  hands.stop();
  // Pushed up together, as browsers tell it: one finger after the other, and never quite alike.
  told.length = 0;
  await touch.move(60, 1, 100, 188);
  await touch.move(60, 2, 220, 201);
  hands.tick(0.02);
  expect(told).toEqual(['tilt -11.5']);

  told.length = 0;
  await touch.up(70, 1);
  await touch.move(80, 2, 300, 300);
  hands.tick(0.02);
  expect(told).toEqual([]);

  await touch.down(100, 3, 200, 300);
  await touch.move(120, 3, 250, 300);
  hands.tick(0.02);
  expect(told).toEqual(['begin pinch', `zoom 0.5 ${275 - LEFT} ${300 - TOP}`]);
  await touch.move(140, 3, 240, 300);
  await touch.up(150, 3);
  await touch.up(160, 2);
  told.length = 0;
  expect(hands.tick(0.01)).toBe(true);
  expect(told[0]).toMatch(/^zoom 0\.97/);
  hands.stop();
  expect([hands.tick(0.01), hands.held()]).toEqual([false, null]);
});

test('two thumbs tap in turn, also while one of them turns the view', async () => {
  const { told, hands } = reader();
  const touch = screen();
  await touch.down(0, 1, 100, 200);
  await touch.down(60, 2, 300, 250);
  await touch.move(70, 2, 304, 251);
  hands.tick(0.02);
  await touch.up(100, 1);
  await touch.up(160, 2);
  expect(told).toEqual(['tap 100 200', 'tap 304 251']);

  told.length = 0;
  await touch.down(1000, 1, 100, 200);
  await touch.move(1020, 1, 120, 200);
  await touch.move(1040, 1, 130, 200);
  await touch.down(1050, 2, 300, 250);
  await touch.move(1060, 1, 134, 200);
  hands.tick(0.02);
  await touch.up(1100, 2);
  await touch.move(1120, 1, 140, 200);
  await touch.up(1300, 1);
  expect(told).toEqual(['begin pan', 'pan 10 0', 'tap 300 250', 'pan 6 0']);
});

test('the second of two taps at one place says nothing new, unless the scene has a meaning for it', async () => {
  let doubles = false;
  const { told } = reader({ doubleTap: () => doubles && told.push('double') > 0 });
  const touch = screen();
  let ms = 0;
  const taps = async (...places: readonly (readonly [rest: number, x: number])[]) => {
    ms += 2000;
    told.length = 0;
    for (const [rest, x] of places) {
      await touch.down((ms += rest), 1, x, 100);
      await touch.up((ms += 120), 1);
    }
    return told;
  };
  expect(await taps([0, 100], [180, 108])).toEqual(['tap 100 100']);
  expect(await taps([0, 100], [90, 104], [90, 100], [90, 97])).toEqual(['tap 100 100']);
  // Two places, and somebody who has waited for an answer.
  expect(await taps([0, 100], [90, 130])).toEqual(['tap 100 100', 'tap 130 100']);
  expect(await taps([0, 100], [90, 120], [90, 140])).toEqual(['tap 100 100', 'tap 140 100']);
  expect(await taps([0, 100], [350, 100])).toEqual(['tap 100 100', 'tap 100 100']);
  doubles = true;
  expect(await taps([0, 100], [90, 130])).toEqual(['tap 100 100', 'double']);
  expect(await taps([0, 100], [90, 104], [90, 100], [90, 97])).toEqual(['tap 100 100', 'double']);
});

test('a scene may take a finger for itself; a second one ends that and pinches', async () => {
  const { told, hands } = reader({
    claim: () => true,
    drag: ({ clientX }) => void told.push(`drag ${clientX}`),
    drop: (_, dragged) => void told.push(dragged ? 'drop' : 'touch'),
    unclaim: (pinches) => void told.push(pinches ? 'unclaim' : 'take back'),
  });
  const touch = screen();
  await touch.down(0, 1, 100, 100);
  await touch.move(10, 1, 111, 100);
  await touch.up(20, 1);
  await touch.down(120, 1, 100, 100);
  await touch.up(160, 1);
  await touch.down(200, 1, 100, 100);
  await touch.move(210, 1, 140, 100);
  await touch.up(220, 1);
  expect(told).toEqual(['touch', 'take back', 'drag 140', 'drop']);

  told.length = 0;
  await touch.down(1000, 1, 60, 100);
  await touch.move(1010, 1, 100, 100);
  await touch.down(1020, 2, 200, 100);
  await touch.move(1030, 2, 250, 100);
  hands.tick(0.02);
  expect(told).toEqual(['drag 100', 'unclaim', 'begin pinch', `zoom 1.5 ${175 - LEFT} ${100 - TOP}`]);
  told.length = 0;
  await touch.up(1040, 2);
  await touch.move(1050, 1, 160, 100);
  await touch.up(1060, 1);
  expect(told).toEqual([]);
});

test('a phone that is turned takes back what a finger holds, and the finger does nothing more', async () => {
  const { told, hands } = reader({
    claim: ({ clientX }) => clientX < 200,
    drag: () => void told.push('drag'),
    drop: () => void told.push('drop'),
    unclaim: () => void told.push('take back'),
  });
  const touch = screen();
  const turned = async (x: number) => {
    told.length = 0;
    await touch.down(0, 1, x, 100);
    await touch.move(10, 1, x + 40, 100);
    await page.viewport(844, 390);
    await expect.poll(() => innerWidth).toBe(844);
    await expect.poll(hands.busy).toBe(false);
    await touch.move(20, 1, x + 20, 100);
    await touch.up(30, 1);
    await page.viewport(390, 844);
    await expect.poll(() => innerWidth).toBe(390);
    return told;
  };
  expect(await turned(100)).toEqual(['drag', 'take back']);
  expect(await turned(210)).toEqual(['begin pan']);
});

test('a held camera still reports taps', async () => {
  const touch = screen();
  let free = false;
  const { told, hands } = reader({ enabled: () => free });
  await touch.down(1000, 1, 100, 100);
  await touch.up(1050, 1);
  await touch.down(2000, 1, 100, 100);
  await touch.move(2020, 1, 150, 100);
  await touch.move(2040, 1, 200, 100);
  await touch.up(2050, 1);
  expect(told).toEqual(['tap 100 100']);
  free = true;
  expect(hands.tick(0.01)).toBe(false);
});

test('the mouse turns with its right button, and the wheel zooms and glides on without scrolling the page', () => {
  const { told, hands, canvas } = reader();
  const mouse = (type: string, clientX: number, clientY: number) =>
    canvas.dispatchEvent(new PointerEvent(type, { pointerType: 'mouse', pointerId: 1, button: 2, clientX, clientY }));
  mouse('pointerdown', 100, 100);
  mouse('pointermove', 120, 100);
  mouse('pointermove', 130, 104);
  mouse('pointercancel', 130, 104);
  expect(told).toEqual(['begin pan', 'rotate 0.06', 'tilt 4']);
  expect(hands.tick(0.01)).toBe(false);

  told.length = 0;
  const notch = new WheelEvent('wheel', { deltaY: 100, clientX: 120, clientY: 60, cancelable: true });
  canvas.dispatchEvent(notch);
  expect(notch.defaultPrevented).toBe(true);
  expect(hands.tick(0.1)).toBe(true);
  expect(told).toEqual(['begin wheel', 'zoom 0.916 100 50', 'zoom 0.954 100 50']);

  // A trackpad's pinch comes as a wheel, in small steps.
  hands.stop();
  told.length = 0;
  canvas.dispatchEvent(new WheelEvent('wheel', { deltaY: -10, ctrlKey: true, clientX: 120, clientY: 60 }));
  expect(hands.tick(0.1)).toBe(false);
  expect(told).toEqual(['begin wheel', 'zoom 1.105 100 50']);

  stop.abort();
  told.length = 0;
  canvas.dispatchEvent(new WheelEvent('wheel', { deltaY: 100 }));
  expect(told).toEqual([]);
});
