import { Group, InstancedMesh, Matrix4, PerspectiveCamera, Scene, type Sprite, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createPvpLayer } from './raid.ts';

const ON = { on: true };

/** The layer seen from high above. */
function town() {
  const scene = new Scene();
  const camera = new PerspectiveCamera(60, 1, 0.1, 500);
  camera.position.set(12, 40, 22);
  camera.lookAt(12, 0, 22);
  const raid = createPvpLayer(scene);
  const group = scene.getObjectByName('pvp')!;
  let ms = 0;
  return {
    scene,
    raid,
    group,
    run(seconds: number) {
      for (const end = ms + 1000 * seconds; ms <= end; ms += 50) raid.tick(ms, camera, ms);
    },
    /** How many instances each of the layer's shapes draws: blades, halos, then the granaries' parts. */
    counts: () => group.children.flatMap((child) => (child instanceof InstancedMesh ? child.count : [])),
  };
}

test.each([
  [{ x: 10, y: 20, w: 4, h: 4, facing: 'east' }, 13.3, 20.7, Math.PI / 2],
  [{ x: 10, y: 20 }, 13.3, 23.3, 0],
  [{ x: 10, y: 20, w: 6, h: 5, facing: 'north' }, 10.7, 20.7, Math.PI],
  [{ x: 10, y: 20, facing: 'west' }, 10.7, 23.3, -Math.PI / 2],
  [{ x: 10, y: 20, facing: 'toString' }, 13.3, 23.3, 0],
])('a granary stands at the front corner of %j', (plot, x, z, yaw) => {
  const { raid, run, group } = town();
  raid.setPlot({ id: 'p', ...plot }, ON);
  run(0.1);
  const body = group.children[2] as InstancedMesh;
  expect(body.count).toBe(1);
  const place = new Matrix4();
  body.getMatrixAt(0, place);
  const at = new Vector3().setFromMatrixPosition(place);
  expect([at.x, at.z]).toEqual([expect.closeTo(x), expect.closeTo(z)]);
  const front = new Vector3(0, 0, 1).transformDirection(place);
  expect(Math.cos(Math.atan2(front.x, front.z) - yaw)).toBeCloseTo(1);
});

test('doors open and close in 0.8 seconds, and a closed granary is gone', () => {
  const { raid, run, counts } = town();
  raid.setField({ id: 'f', x: 11, y: 21 }, { on: false });
  run(0.1);
  expect(counts()).toEqual([0, 0, 0, 0, 0, 0]);
  raid.setField({ id: 'f', x: 11, y: 21 }, ON);
  run(0.9);
  expect(counts()).toEqual([0, 0, 1, 1, 1, 1]);
  raid.setField({ id: 'f', x: 11, y: 21 }, null);
  run(0.5);
  expect(counts()[2]).toBe(1);
  run(0.5);
  expect(counts()[2]).toBe(0);
  raid.setField({ id: 'f', x: 11, y: 21 }, ON);
  run(0.2);
  raid.dropField('f');
  run(0.1);
  expect(counts()[2]).toBe(0);
});

test('sixty swords at most, none over a pet that is not drawn', () => {
  const { scene, raid, run, counts } = town();
  const heads = Array.from({ length: 61 }, () => new Group());
  scene.add(...heads);
  const pose = () => {
    heads.forEach((head, i) => {
      raid.setPet(`pet-${i}`, head, i === 3 ? null : ON, false);
    });
  };
  raid.setPet('pet-3', heads[3]!, ON, false);
  pose();
  run(0.1);
  // A grown pool is the last in the list.
  expect(Math.max(...counts())).toBe(60);
  heads[5]!.visible = false;
  run(0.1);
  expect(Math.max(...counts())).toBe(59);
});

test('the own lock counts down over the own sword', () => {
  const { scene, raid, run, group } = town();
  const head = new Group();
  scene.add(head);
  const tag = group.children.find((child): child is Sprite => child.type === 'Sprite')!;
  const shows = (pvp: object) => {
    raid.setPet('__me', head, pvp, true);
    run(0.1);
    return tag.visible;
  };
  expect(shows(ON)).toBe(false);
  expect(shows({ on: true, lockedUntil: 'soon' })).toBe(false);
  expect(shows({ on: true, lockedUntil: new Date(60_000).toISOString() })).toBe(true);
  expect(shows({ on: false, lockedUntil: 60_000 })).toBe(false);
  expect(shows({ on: true, lockedUntil: 60_000 })).toBe(true);
  raid.dispose();
  expect(group.children).toHaveLength(0);
});
