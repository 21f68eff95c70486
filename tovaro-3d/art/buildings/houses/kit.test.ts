import { Box3, Group, type Mesh, Object3D, OrthographicCamera, Scene, Vector3, WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import { missingAnchors } from '../../../core/material.ts';
import { Pieces } from '../../../core/pieces.ts';
import { glow } from '../../kit/glow.ts';
import { nightGlow } from '../../kit/night-glow.ts';
import { box } from '../../kit/prims.ts';
import type { ModelSite } from '../../kit/site.ts';
import type { HouseExtras, LabelMaker } from '../api.ts';
import { createHouseKit } from './kit.ts';

const kit = createHouseKit();

function house(level: number, extras?: HouseExtras, seed?: number, label?: LabelMaker, pieces = new Pieces()) {
  const site: ModelSite = { pieces, anim: [] };
  kit.house(site, level, extras, label, seed);
  const group = pieces.build();
  group.updateMatrixWorld(true);
  const size = new Box3().setFromObject(group).getSize(new Vector3()).toArray();
  return { anim: site.anim, group, size };
}

test('a house of every level stands on the ground within its plot', () => {
  for (const nothing of [0, 0.4, -3, Number.NaN]) expect(house(nothing).group.children).toEqual([]);
  for (const level of [1, 2, 3, 4]) {
    const { min, max } = new Box3().setFromObject(house(level).group);
    expect(min.y).toBeCloseTo(0, 2);
    expect(Math.max(-min.x, max.x, -min.z, max.z)).toBeLessThan(2.25);
  }
  expect(house(2.5).size).toEqual(house(3).size);
  expect(house(9).size).toEqual(house(4).size);
});

test('the windows of a house are all lit or all dark', () => {
  /** Lanterns and fountains, which shine at every house, have a strength in their colour's fourth channel. */
  const lit = (level: number, seed?: number) => {
    const shining = house(level, {}, seed).group.children.find((child) => (child as Mesh).material === nightGlow);
    const colour = (shining as Mesh | undefined)?.geometry.getAttribute('color');
    return colour !== undefined && Array.from({ length: colour.count }, (_, i) => colour.getW(i)).includes(1);
  };
  for (const level of [1, 2, 3, 4])
    expect([undefined, 0.28, 0.2799].map((seed) => lit(level, seed))).toEqual([true, true, false]);
});

test('a shop sign moves aside for a teleport, wherever the house stands', () => {
  const signAt = (extras: HouseExtras): number[] => {
    const plates: Object3D[] = [];
    const label = () => plates[plates.push(new Object3D()) - 1]!;
    const street = new Pieces();
    const { anim } = house(1, extras, 0.5, label, street.frame([10, 0, 20], Math.PI / 2, 0.5));
    for (const move of anim) move(1);
    return plates.flatMap((plate) =>
      plate
        .getWorldPosition(new Vector3())
        .toArray()
        .map((n) => Math.round(n * 1000)),
    );
  };
  expect(signAt({ shop: 'Noodles' })).toEqual([10800, 710, 19425]);
  expect(signAt({ shop: 'Noodles', teleport: true })).toEqual([10800, 710, 19625]);
  for (const shop of ['', null, undefined]) expect(signAt({ shop })).toEqual([]);
});

test('a celebration ends after four seconds and frees what it made', () => {
  for (const [low, parts] of [
    [false, 5],
    [true, 4],
  ] as const) {
    const parent = new Group();
    const step = kit.celebrate(parent, new Vector3(1, 2, 3), low);
    const made = parent.children.map((child) => child as Mesh);
    expect(made.length).toBe(parts);
    let freed = 0;
    for (const { geometry, material } of made)
      for (const resource of [geometry, material])
        (resource as Mesh['geometry']).addEventListener('dispose', () => freed++);
    for (let t = 1; t <= 80; t++) expect(step(0.05 - 1e-9)).toBe(true);
    expect([parent.children.length, freed]).toEqual([parts, 0]);
    expect(step(0.05)).toBe(false);
    expect([parent.children.length, freed]).toEqual([0, 2 * parts]);
  }
});

test('glowing parts shine by their strength, and more at night', () => {
  const pieces = new Pieces();
  box(pieces, [-0.5, 0, 0], [1, 2, 1], glow(0x800000, 0.4));
  box(pieces, [0.5, 0, 0], [1, 2, 1], glow(0x800000, 0.8));
  const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
  renderer.setSize(2, 1);
  const scene = new Scene().add(pieces.build());
  const camera = new OrthographicCamera(-1, 1, 1, -1, -5, 5);
  const red = (night: number): number[] => {
    kit.setNight(night);
    renderer.render(scene, camera);
    const gl = renderer.getContext();
    const pixels = new Uint8Array(8);
    gl.readPixels(0, 0, 2, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return [pixels[0]!, pixels[4]!];
  };
  const [weak, strong] = red(0);
  const [weakNight, strongNight] = red(1);
  renderer.dispose();
  expect(missingAnchors).toEqual([]);
  expect(weak).toBeGreaterThan(20);
  expect(strong).toBeGreaterThan(weak! * 1.2);
  expect(weakNight).toBeGreaterThan(strong!);
  expect(strongNight).toBeGreaterThan(weakNight! * 1.2);
});
