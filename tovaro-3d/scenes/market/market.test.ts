import { type Mesh, PerspectiveCamera, Vector3 } from 'three';
import { describe, expect, test, vi } from 'vitest';
import { vacantText } from '../../art/env/stall-goods.ts';
import { Place } from '../../art/kit/place.ts';
import type { Outside } from '../../core/outside.ts';
import { drawNothing } from '../../core/test-drawing.ts';
import { peekRenderer } from '../../services/gl/renderer.ts';
import { tapAt } from '../../services/input/test-fingers.ts';
import { page } from '../../services/page.ts';
import { setLang, T } from '../../services/text/text.ts';
import { setPicture } from '../stage/fit.ts';
import { frame } from './framing.ts';
import { neighbours } from './lane.ts';
import { ASIDE, layLane, outlineOf } from './layout.ts';
import { listed, mergeStalls, normStall } from './records.ts';
import { createMarketStreet } from './scene.ts';
import { createSigns, type Signs } from './signs.ts';
import { vendorSpec } from './vendors/looks.ts';

drawNothing();

const stall = (id: string, more = {}) => ({ id, lane: 'food', ...more });

describe('records', () => {
  test('a list without goods leaves those of an owner who stayed', () => {
    const stalls = new Map<string, Outside>();
    const first = () => listed(stalls, 'food')[0]!;
    const items = [{ itemId: 'mango' }, { itemId: 'rice', qty: 0 }];
    mergeStalls(stalls, [stall('s1', { owner: { key: 'a', color: 'blue' }, items })]);
    expect(first().items.map(({ itemId }) => itemId)).toEqual(['mango']);
    mergeStalls(stalls, [stall('s1', { owner: { key: 'a', petName: 'Lek' } }), { lane: 'food' }, null]);
    expect(first()).toMatchObject({ items: [{ itemId: 'mango' }], owner: { petName: 'Lek', color: 'blue' } });
    mergeStalls(stalls, [stall('s1', { owner: { key: 'b', petName: { en: 'Mali', th: 'มะลิ' } } })]);
    expect(first()).toMatchObject({ items: [], owner: { petName: 'Mali' } });
    // Its place needs no telling again.
    mergeStalls(stalls, [{ id: 's1' }]);
    expect(first()).toMatchObject({ id: 's1', owner: null });
    mergeStalls(stalls, [{ id: 's1', street: 'tool' }, { id: 's1' }]);
    expect(listed(stalls, 'tool')).toMatchObject([{ id: 's1' }]);
    expect([1, 2].map(() => mergeStalls(stalls, [{ id: 's2' }]))).toEqual([true, false]);
  });

  test('an unknown lane, a missing order and an empty stall with goods', () => {
    expect(normStall({ id: 7, lane: 'constructor', ord: 0, items: [{ itemId: 'x' }] })).toMatchObject({
      id: '7',
      lane: 'general',
      ord: 9999,
      items: [],
    });
  });
});

test('stalls stand in two rows, by their facing where one has it', () => {
  const records = (list: object[]) => list.map((more, i) => normStall(stall(`s${i}`, { ord: i + 1, ...more }))!);
  const even = layLane(records(Array.from({ length: 10 }, () => ({}))));
  expect([even.zEnd, even.placed[0]!.side, even.placed[1]!.side]).toEqual([-15.4, -1, 1]);
  const facing = layLane(records([{ facing: 'east' }, {}, { facing: 'west' }]));
  expect(facing.placed.map(({ side, z }) => [side, z])).toEqual([
    [-1, -2.4],
    [1, -2.4],
    [1, -5],
  ]);
  const many = new Map<string, Outside>();
  mergeStalls(
    many,
    Array.from({ length: 31 }, (_, i) => stall(`s${i}`, { ord: i + 1 })),
  );
  expect(listed(many, 'food').some(({ id }) => id === 's30')).toBe(false);
  expect(neighbours('material')).toEqual(['general', 'food']);
});

test.each([
  [390, 844, 380],
  [390, 844, 0],
  [844, 390, 0],
])('a stall fits into what a panel leaves free: %i × %i, %i covered', (w, h, bottom) => {
  const corners = outlineOf(layLane([normStall(stall('s'))!]).placed[0]!);
  const [eye, look] = [new Vector3(1.3, 2.1, -2.2), new Vector3(-2.5, 1.2, -2.4)];
  const camera = new PerspectiveCamera();
  setPicture(camera, w, h, frame(corners, eye, look, [w, h], { top: 30, bottom, left: 10, right: 0 }));
  camera.position.copy(eye);
  camera.lookAt(look);
  camera.updateMatrixWorld();
  for (const corner of corners) {
    const { x, y } = corner.project(camera);
    const [px, py] = [((x + 1) * w) / 2, ((1 - y) * h) / 2];
    expect(px > 10 && px < w && py > 30 && py < h - bottom).toBe(true);
  }
});

test('a stall that changes hands and the next lane get signs of their own', () => {
  const signs = createSigns();
  const cell = (write: (signs: Signs, place: Place) => void) => {
    const place = new Place();
    write(signs, place);
    return [...(place.pieces.build().children[0] as Mesh).geometry.getAttribute('uv').array];
  };
  const stallOf = (more: object) =>
    cell((to, place) => to.stall(place, normStall(stall('s1', more))!, 0, [0, 0, 0], [1, 1], [0, 0, 0]));
  expect(stallOf({ owner: { key: 'a', petName: 'Lek' } })).not.toEqual(stallOf({}));
  expect(cell((to, place) => to.lane(place, 'food', [0, 0, 0]))).not.toEqual(
    cell((to, place) => to.lane(place, 'tool', [0, 0, 0])),
  );
  signs.dispose();
});

test('words and looks of the market', () => {
  expect(vacantText('stall_12')).toBe('欢迎来摆摊');
  setLang('en');
  expect(T('排行榜')).toBe('Rankings');
  expect(vendorSpec('npc_food_10', 'tool')).toEqual(vendorSpec('npc_food_1', 'tool'));
  expect(vendorSpec('npc_constructor_3', 'tool')).toEqual(vendorSpec('npc_tool_3', ''));
});

test('the host moves through the lanes, and hears of each change once', async () => {
  const el = document.createElement('div');
  Object.assign(el.style, { width: '320px', height: '500px' });
  document.body.append(el);
  const onMarket = vi.fn();
  const npc = { name: 'Fu', rentable: false, look: 'npc_tool_2' };
  const street = createMarketStreet(
    el,
    { stalls: [stall('a'), { id: 'b', lane: 'tool', npc }], street: 'food' },
    { onMarket, reduced: true },
  )!;
  expect(onMarket).not.toHaveBeenCalled();
  street.market({ focus: 'b' });
  street.market({ street: 'food' });
  street.market({ focus: 'nobody' });
  await expect
    .poll(() => onMarket.mock.calls.map(([message]) => message))
    .toEqual([
      { type: 'marketStreet', street: 'tool' },
      { type: 'stallFocus', stallId: 'b', vacant: false, npc: true, rentable: false },
      { type: 'stallFocus', stallId: null, vacant: false },
    ]);
  street.dispose();
  el.remove();
});

test('a focused stall still fills the picture when new ones push it along', async () => {
  const el = document.createElement('div');
  Object.assign(el.style, { width: '80px', height: '120px' });
  document.body.append(el);
  const onMarket = vi.fn();
  const street = createMarketStreet(el, { stalls: [stall('a', { ord: 50 })], focus: 'a' }, { onMarket })!;
  street.market({ stalls: Array.from({ length: 12 }, (_, i) => stall(`new${i}`, { ord: i + 1 })) });
  await new Promise<void>((resolve) => street.whenBuilt(resolve));
  // Whoever comes back does not wait for the camera.
  street.resumeView(street.keepView()!);
  const { render } = peekRenderer(el)!.info;
  const drawn = render.frame;
  await expect.poll(() => render.frame).toBeGreaterThan(drawn + 1);
  const { left, top } = el.getBoundingClientRect();
  const at = { pointerId: 1, clientX: left + 24, clientY: top + 60, bubbles: true };
  for (const type of ['pointerdown', 'pointerup'])
    el.querySelector('canvas')!.dispatchEvent(new PointerEvent(type, at));
  expect(onMarket).toHaveBeenLastCalledWith({ type: 'stallRent', stallId: 'a' });
  street.dispose();
  el.remove();
});

test('whoever has turned round in the lane still sees the front of a stall', async () => {
  const el = document.createElement('div');
  Object.assign(el.style, { width: '320px', height: '200px' });
  document.body.append(el);
  const street = createMarketStreet(el, { stalls: [stall('a')] }, { reduced: true })!;
  await expect.poll(() => street.isBuilding!()).toBe(false);
  const canvas = el.querySelector('canvas')!;
  const finger = (type: string, clientX: number) =>
    canvas.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX, clientY: 100, bubbles: true }));
  finger('pointerdown', 10);
  for (let x = 40; x <= 310; x += 30) finger('pointermove', x);
  finger('pointerup', 310);
  await expect.poll(() => street.isCustom()).toBe(true);
  street.market({ focus: 'a' });
  await expect.poll(() => street.isCustom()).toBe(false);
  street.dispose();
  el.remove();
});

test('the name over a stall leads to it, and so does what one sees of its goods', async () => {
  page.__quilGrab = true;
  page.__quilCamera = undefined;
  const el = document.createElement('div');
  Object.assign(el.style, { position: 'fixed', inset: '0' });
  document.body.append(el);
  const onMarket = vi.fn();
  const stalls = [8, 9, 10, 11, 12, 13].map((id, i) => ({ ...stall('', { ord: i + 1 }), id }));
  const street = createMarketStreet(el, { stalls }, { onMarket, reduced: true })!;
  await expect.poll(() => page.__quilCamera).toBeDefined();
  const { placed } = layLane(stalls.map((raw) => normStall(raw)!));
  /** The stall that a finger means at a point of the lane. */
  const tap = (...p: [number, number, number]) => {
    const { x, y } = new Vector3(...p).project(page.__quilCamera!);
    tapAt(el.querySelector('canvas')!, { x: ((x + 1) * innerWidth) / 2, y: ((1 - y) * innerHeight) / 2 });
    return onMarket.mock.calls
      .map(([message]) => message)
      .filter(({ type }) => type === 'stallFocus')
      .at(-1)?.stallId;
  };
  // The next rows show the inner ends of their signs beside the first one.
  for (const { s, side, z, slot } of placed)
    for (const inwards of slot < 2 ? [-0.6, 0, 0.6] : [0.65]) {
      // Each sign leans towards the entrance.
      const [x0, z0] = [ASIDE - 1.33 - inwards * Math.sin(0.5), z - inwards * Math.cos(0.5)];
      expect(tap(side * x0, 1.98, z0), `${s.id} at ${inwards}`).toBe(s.sent);
    }
  // The counter of the second one in a row is seen between the posts of the first.
  const { s, side, z } = placed[2]!;
  expect(tap(side * (ASIDE - 0.2), 1, z)).toBe(s.sent);
  street.dispose();
  el.remove();
  page.__quilGrab = undefined;
});
