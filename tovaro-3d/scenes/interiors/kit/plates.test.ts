/*
 * Checks the size and placing of name plates without rendering: plates are added to a bare group,
 * ticked, and then measured or asked whether they show.
 */
import { Group, PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { screenRect } from '../../../core/label.ts';
import { createPlates } from './plates.ts';

function view(width: number, height: number): PerspectiveCamera {
  const camera = new PerspectiveCamera(84, width / height);
  camera.position.z = 6;
  // No renderer does this here, and tick reads the camera's inverse world matrix.
  camera.updateMatrixWorld();
  return camera;
}

test('a name is 20 pixels high and can be read whole, also at the edge of a narrow picture', () => {
  const [width, height] = [390, 844];
  const camera = view(width, height);
  const plates = createPlates();
  const room = new Group();
  // At depth 6, x = 2.4 falls about 187 pixels from the middle of a half width of 195, so the
  // outer plates must shift inwards.
  const names = [-2.4, 0, 2.4].map((x) => plates.add(room, 'Tool bench (repair tools)', [x, x, 0], { always: true }));
  for (let i = 0; i < 3; i++) plates.tick(camera, height, 0.1);
  room.updateMatrixWorld(true);
  for (const { label } of names) {
    const rect = screenRect(label.sprite, camera)!;
    expect((rect.height * height) / 2).toBeCloseTo(20, 1);
    expect(rect.x).toBeGreaterThan(-1);
    expect(rect.x + rect.width).toBeLessThan(1);
  }
});

test('of names that would cover each other the nearest shows', () => {
  const plates = createPlates();
  const room = new Group();
  // The first two share x = 0 at distances 6 and 5; the third stands clear at x = 3.
  const names = [0, 1, 0.5].map((z, i) => plates.add(room, 'Lotus', [i < 2 ? 0 : 3, 0, z], { always: true }));
  for (let i = 0; i < 9; i++) plates.tick(view(844, 390), 390, 0.1);
  expect(names.map(({ label }) => label.sprite.visible)).toEqual([false, true, true]);
});
