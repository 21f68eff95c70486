import { Box3, type Mesh, type Object3D, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { finish } from '../../../core/frame.ts';
import { MinStd } from '../../../core/random.ts';
import type { Footprint } from '../furnish/context.ts';
import { overlap } from '../furnish/fit.ts';
import { createRoomKit } from '../kit/room-kit.ts';
import { visitHouse } from './visit.ts';

/** What an object covers of the floor. */
function footprint(object: Object3D, id: string): Footprint {
  const turn = object.rotation.y;
  object.rotation.y = 0;
  object.updateMatrixWorld(true);
  const box = new Box3();
  // Neither its name nor its shade is in anybody's way.
  for (const part of object.children)
    if ((part as Mesh).isMesh && !Object.hasOwn(part, 'raycast')) box.expandByObject(part);
  object.rotation.y = turn;
  const [middle, size] = [box.getCenter(new Vector3()).sub(object.position), box.getSize(new Vector3())];
  middle.applyAxisAngle(object.up, turn).add(object.position);
  return { id, x: middle.x, z: middle.z, w: size.x, d: size.z, rot: (turn * 180) / Math.PI };
}

/** A friend's home; `show` gives what a guest sees of a list, and whatever stands in something else. */
function visit(level: number, shop: boolean) {
  const scene = new Scene();
  const built = createRoomKit(scene, { kind: 'visit', level, ...(shop && { shop: {} }) }, true);
  const size = visitHouse(built.kit);
  finish(built.finish(size));
  const things = built.props.filter(({ id }) => id !== 'host_pet').map(({ id, object }) => footprint(object, id));
  const host = { id: 'host_pet', x: 0.95, z: -0.2, w: 0.6, d: 0.6, rot: 0 };
  const visitor = { id: 'visitor', x: 0, z: size.D / 2 - 0.8, w: 0.8, d: 1, rot: 0 };
  return {
    size,
    show(list: unknown[]) {
      built.refurnish(list);
      const pieces: Footprint[] = [];
      scene.traverse((object) => {
        if (object.userData.piece) pieces.push(footprint(object, object.userData.piece));
      });
      const standing = pieces.filter(({ id }) => !id.startsWith('ceiling'));
      const all = [...standing, ...things, host, visitor];
      const meet = standing.flatMap((one, i) =>
        all.slice(i + 1).flatMap((other) => (overlap(one, other, 0.02) ? [`${one.id} in ${other.id}`] : [])),
      );
      return { ids: pieces.map(({ id }) => id), places: pieces.map(({ x, z }) => [x, z]), meet };
    },
  };
}

const FLOOR = ['wood_bed', 'wood_table', 'wood_chair', 'sofa', 'flower_pot', 'copper_pot', 'furniture_leather_cushion'];
const WALL = ['wood_cabinet', 'glass_lamp', 'jewelry_stand', 'thai_shrine', 'furniture_rosewood_cabinet'];

test.each([1, 2, 3, 4].flatMap((level) => [false, true].map((shop) => [level, shop] as const)))(
  'five pieces stand free at a friend’s of level %i, with a shop: %s',
  (level, shop) => {
    const home = visit(level, shop);
    expect([home.size.W, home.size.D]).toEqual(
      [
        [6.4, 4.6],
        [7.6, 5.2],
        [9, 6],
        [10, 7],
      ][level - 1],
    );
    const dice = new MinStd(level);
    const missing: string[] = [];
    const some = (from: string[]) => from[Math.floor(dice.ratio() * from.length)]!;
    for (let i = 0; i < 60; i++) {
      const list = Array.from({ length: 5 }, (_, n) => some(n < 3 || dice.ratio() < 0.5 ? FLOOR : WALL));
      home.show(['nothing']);
      const { ids, meet } = home.show(list);
      expect(meet, list.join()).toEqual([]);
      if (ids.length < 5) missing.push(`${ids.length}: ${list.join()}`);
    }
    expect(missing).toEqual([]);
    expect(home.show([]).ids).toHaveLength([1, 3, 5, 8][level - 1]!);
  },
);

test('what stands keeps its place when the owner changes something, and guests see no more than ten pieces', () => {
  const home = visit(2, false);
  const before = home.show(['wood_bed', 'wood_chair', 'sofa']).places;
  const { places, meet } = home.show(['wood_table', 'sofa', 'wood_chair', 'wood_chair']);
  expect(places).toEqual(expect.arrayContaining(before.slice(1)));
  expect([places.length, meet]).toEqual([4, []]);
  // What belongs into the yard, and what only its owner sees.
  expect(home.show(['furniture_yard_lamp', 'bouquet', 'constructor']).ids).toEqual([]);
  const many = home.show(Array.from({ length: 60 }, (_, i) => ['flower_pot', 'glass_lamp', 'shell_chime'][i % 3]));
  expect(many.ids).toHaveLength(10);
});
