/*
 * Builds real room scenes in a browser page and checks them from outside, by what they report,
 * draw and send back. A helper opens a scene over the whole window and collects its callbacks in
 * arrays, which the tests read after sending pointer or wheel events. Scenes are built in
 * portions, so the tests poll for a sign of readiness before they touch anything. The current
 * scene is held in one shared variable, and a test that opens several disposes of the earlier one
 * first.
 */
import { Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { SceneMessage } from '../../model/scene-api.ts';
import { page } from '../../services/page.ts';
import type { RoomScene, RoomSpec, RoomTap } from './api.ts';
import { ROOM_FUNCTIONS } from './rooms.ts';
import { createRoomScene } from './scene.ts';

let room: RoomScene | null = null;
// Some tests have already disposed of their last scene by now, so `dispose` has to bear a second
// call.
afterEach(() => {
  room?.dispose();
  document.body.replaceChildren();
});

/**
 * The arrays are handed out at once and fill up later, as the scene calls back. Covering the
 * window from its corner makes client coordinates equal to positions on the canvas.
 */
function enter(spec: RoomSpec) {
  const taps: RoomTap[] = [];
  const heard: string[] = [];
  const el = document.createElement('div');
  el.style.cssText = 'position:fixed;inset:0';
  document.body.append(el);
  const onTap = (tap: RoomTap) => void taps.push(tap);
  const pieces: unknown[] = [];
  const said: SceneMessage[] = [];
  room = createRoomScene(el, spec, {
    reduced: true,
    onTap,
    onSound: (name) => void heard.push(name),
    onFurnish(message) {
      pieces.push(message.id);
      said.push(message);
    },
  });
  return { el, taps, heard, pieces, said };
}

test('a building offers what the server lists, in the order of its props', async () => {
  // Props are written as name, colon and functions; nothing after the colon means the prop is
  // there but offers nothing. The post office lists `inbox` first although `mail` was asked for
  // first, which shows that the order comes from the props.
  const cases: [RoomSpec, string[]][] = [
    [
      { kind: 'hall', functions: ['buy_plot'] },
      ['counter:buy_plot', 'land_prices:buy_plot', 'leaderboard:', 'teleport:'],
    ],
    [
      { kind: 'post_office', functions: ['mail', 'inbox'] },
      ['mail_slots:inbox', 'counter:mail', 'parcels:mail', 'postbox:mail'],
    ],
    [{ kind: 'workshop', id: 'kiln', workshop: 'smelter' }, ['furnace:craft', 'anvil:repair']],
    [{ kind: 'workshop', id: 'constructor' }, ['stove:craft', 'prep_table:craft', 'knife_rack:repair']],
  ];
  for (const [spec, props] of cases) {
    enter(spec);
    // `work` gives an empty object until the room stands, so the poll goes on until there are
    // props to compare.
    await expect.poll(() => room!.work!().props).toEqual(props);
    room!.dispose();
  }
});

test('the largest home offers all that homes do', async () => {
  enter({ kind: 'house', level: 4 });
  const props = () => (room!.work!().props ?? []) as string[];
  await expect.poll(props).not.toEqual([]);
  // Sets, because several props may offer the same function. A prop without any would add an empty
  // name and so be noticed.
  expect(new Set(props().flatMap((prop) => prop.split(':')[1]!.split('/')))).toEqual(new Set(ROOM_FUNCTIONS.house));
});

test('a tap on a prop, or on the clerk behind it, names its functions', async () => {
  const { el, taps, heard } = enter({ kind: 'hall', id: 'town-hall', functions: ['starter', 'buy_plot'] });
  await expect.poll(() => el.querySelector('canvas')!.style.opacity).toBe('1');
  // The functions were passed in the other order, so this also fixes the order in which a tap
  // names them.
  const counter = { prop: 'counter', functions: ['buy_plot', 'starter'], building: 'town-hall' };
  // Positions are shares of the window, and popping the tap leaves the list empty, so a click that
  // hits nothing gives undefined rather than the tap before it.
  const at = async (x: number, y: number) => {
    await userEvent.click(el.querySelector('canvas')!, { position: { x: x * innerWidth, y: y * innerHeight } });
    return taps.pop();
  };
  expect(await at(0.5, 0.49)).toEqual(counter);
  expect(await at(0.39, 0.43)).toEqual(counter);
  expect(heard).toEqual(['open', 'open']);
  // The floor before it answers nothing.
  expect(await at(0.9, 0.95)).toBeUndefined();
});

test('a room that is built anew shows what the player looked at', async () => {
  const { el } = enter({ kind: 'hall' });
  await expect.poll(() => room!.keepView()).not.toBeNull();
  // Moves the view away from its default, as an untouched one would prove nothing.
  el.querySelector('canvas')!.dispatchEvent(new WheelEvent('wheel', { deltaY: -300, cancelable: true }));
  const kept = room!.keepView()!;
  expect(kept.orbit.z).toBeGreaterThan(0);
  room!.dispose();
  enter({ kind: 'hall' });
  // Called while the new room is still being built, so the view has to wait and be applied
  // afterwards.
  room!.resumeView(kept);
  // Its seconds run on.
  const orbit = { ...kept.orbit, zoomIn: expect.any(Number) };
  await expect.poll(() => [room!.isCustom(), room!.keepView()]).toEqual([true, { ...kept, orbit }]);
  // Who asks for the whole view while it is being built gets that.
  room!.dispose();
  enter({ kind: 'hall' });
  room!.resumeView(kept);
  room!.resetView();
  // Waits for the building to end as well, since a view that is not custom yet could still become
  // so.
  await expect.poll(() => room!.isBuilding?.() || room!.isCustom()).toBe(false);
});

test('two quick taps at home mean two neighbours, or the way back to the whole view', async () => {
  const chair = (id: string, x: number) => ({ id, itemId: 'furniture_chair', x, z: 0, rot: 0 });
  const { el, pieces } = enter({ kind: 'house', level: 1, furniture: [chair('left', 0), chair('right', 0.7)] });
  const canvas = el.querySelector('canvas')!;
  await expect.poll(() => canvas.style.opacity).toBe('1');
  let now = 0;
  // `later` is the time since the last tap on a clock of the test's own: 1000 makes a tap stand
  // alone, 200 makes it the second of a quick pair. The event's time is read-only, so it is
  // covered by a property on the event itself.
  const tap = (x: number, y: number, later: number) => {
    now += later;
    for (const type of ['pointerdown', 'pointerup']) {
      const event = new PointerEvent(type, { pointerId: 1, clientX: x, clientY: y });
      canvas.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: now }));
    }
    return pieces.splice(0)[0];
  };
  // Which piece answers where, found by tapping every 6 pixels over the middle of the window. Taps
  // on no piece are kept under undefined.
  const spots = new Map<unknown, [number, number][]>();
  for (let y = 0.3 * innerHeight; y < 0.8 * innerHeight; y += 6)
    for (let x = 0; x < innerWidth; x += 6) {
      const id = tap(x, y, 1000);
      spots.set(id, [...(spots.get(id) ?? []), [x, y]]);
    }
  const far = ([x, y]: [number, number], [u, v]: [number, number]) => Math.hypot(x - u, y - v);
  const pairs = spots.get('left')!.flatMap((a) => spots.get('right')!.map((b) => [a, b] as const));
  // The two spots are less than 40 pixels apart, so that nearness alone could pass for a double
  // tap and only the piece tells them apart.
  const [left, right] = pairs.find(([a, b]) => far(a, b) < 40)!;
  expect([tap(...left, 1000), tap(...right, 200)]).toEqual(['left', 'right']);
  expect([tap(...left, 1000), tap(...left, 200)]).toEqual(['left', undefined]);
});

test('a finger that slips chooses a piece, one that goes on drags it, and one that is taken away leaves it', async () => {
  page.__quilGrab = true;
  page.__quilCamera = undefined;
  const pot = { id: 7, itemId: 'flower_pot', x: 0.5, z: 0.25, rot: 0 };
  const { el, said } = enter({ kind: 'house', level: 1, furniture: [pot], room: {} });
  room!.furnish({ on: true });
  const canvas = el.querySelector('canvas')!;
  // Projection gives -1 to 1 with y upward, while the page counts from the top left; x = 0 becomes
  // half the width. It aims at 0.4 above the floor, into the pot.
  const spot = () => {
    const { x, y } = new Vector3(pot.x, 0.4, pot.z).project(page.__quilCamera!);
    return [((x + 1) * innerWidth) / 2, ((1 - y) * innerHeight) / 2] as const;
  };
  // Where the pot was at the last poll. The comparison reads the old value before storing the new
  // one, so it holds once two polls 300 ms apart find the pot on the same pixel.
  let before = '';
  // The view rises over the floor.
  await expect
    .poll(() => page.__quilCamera && before === (before = spot().map(Math.round).join()), { interval: 300 })
    .toBe(true);
  // `way` lists sideways distances from where the finger came down. It must not be empty, as the
  // last one is also where the finger ends.
  const finger = (way: readonly number[], end: string) => {
    said.length = 0;
    const [x, y] = spot();
    const tell = (type: string, aside: number) =>
      canvas.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX: x + aside, clientY: y, bubbles: true }));
    tell('pointerdown', 0);
    for (const aside of way) tell('pointermove', aside);
    tell(end, way.at(-1)!);
    return said.map(({ type, id }) => [type, id]);
  };
  expect(finger([3, 6], 'pointerup')).toEqual([['furnishTap', 7]]);
  // The same way as in the next line, but cancelled. Nothing may be reported, and the pot must
  // still be in its old place for the next drag to find it.
  expect(finger([6, 60], 'pointercancel')).toEqual([]);
  expect(finger([6, 60], 'pointerup')).toEqual([['furnishMove', 7]]);
  page.__quilGrab = undefined;
});
