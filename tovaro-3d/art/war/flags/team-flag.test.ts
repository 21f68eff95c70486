import { type Mesh, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import { disposeTree } from '../../../core/dispose.ts';
import { Pieces } from '../../../core/pieces.ts';
import { cloth, flagPaint } from './team-flag.ts';

test('one picture for each colour and emblem; what is unknown shares the dragon', () => {
  const flag = (emblem: string, color = 0x2a8a3a) => flagPaint({ color, emblem }).material;
  expect(flag('sun')).toBe(flag('sun'));
  expect(flag('sun')).not.toBe(flag('sun', 0));
  expect(flag('constructor')).toBe(flag('dragon'));
  expect(flag('naga')).toBe(flag(''));
});

test('a flag that many others drove out still hangs, and goes with its scene', () => {
  const renderer = new WebGLRenderer();
  const scene = new Scene();
  const paint = flagPaint({ color: 0x123456, emblem: 'star' }, 0.1);
  const pieces = new Pieces();
  pieces.in(paint.material).place(cloth(), paint.tint, [-0.5, 0, -2]);
  const flag = pieces.build();
  scene.add(flag);
  const textures = () => {
    renderer.render(scene, new PerspectiveCamera());
    return renderer.info.memory.textures;
  };
  const before = textures();
  for (let color = 0; color < 100; color++) flagPaint({ color, emblem: 'sun' });
  expect((flag.children[0] as Mesh).material).toBe(paint.material);
  expect(textures()).toBe(before);
  disposeTree(flag);
  expect(textures()).toBe(before - 1);
  renderer.dispose();
});
