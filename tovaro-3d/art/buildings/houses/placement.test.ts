import { Box3, Matrix4, type Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Pieces } from '../../../core/pieces.ts';
import type { Plot } from '../../../model/types.ts';
import type { HouseExtras } from '../api.ts';
import { annexesOf } from '../camps/annexes.ts';
import { createCampKit } from '../camps/kit.ts';
import { createHouseKit } from './kit.ts';
import { placeHouse } from './placement.ts';

/** Above this are eaves and flags. */
const HEAD = 0.9;

/** What a model covers at a pet's height. */
function wallsOf(build: (pieces: Pieces) => void): Box3 {
  const pieces = new Pieces();
  build(pieces);
  const box = new Box3();
  const at = new Vector3();
  pieces.build().traverse((object) => {
    const corners = (object as Mesh).geometry?.attributes.position;
    for (let i = 0; corners && i < corners.count; i++)
      if (corners.getY(i) < HEAD) box.expandByPoint(at.fromBufferAttribute(corners, i));
  });
  return box;
}

const IDS = ['barracks', 'horse_stable', 'elephant_shed'];
const LEVELS = [1, 2, 3, 4];
const kit = createHouseKit();
const extras: HouseExtras = { shop: null, yard: false, teleport: false };
const noSign = () => {
  throw new Error('no sign');
};
const houses = LEVELS.map((level) => wallsOf((pieces) => kit.house({ pieces, anim: [] }, level, extras, noSign, 0.5)));
const annexes = new Map(
  IDS.map((id) => [
    id,
    wallsOf((pieces) =>
      createCampKit('high').annex({ pieces, anim: [] }, { id, level: 5, team: null, building: false }),
    ),
  ]),
);

const stand = (box: Box3, x: number, z: number, yaw: number, scale: number) =>
  box.clone().applyMatrix4(
    new Matrix4()
      .makeRotationY(yaw)
      .scale(new Vector3(scale, scale, scale))
      .setPosition(x, 0, z),
  );

/** The ground before the middle of a front, in which a pet stands. */
function doorstep(box: Box3, scale: number): Box3 {
  const step = new Vector3(0.25, 0, 0.25).divideScalar(scale);
  const front = new Vector3(0, 0, box.max.z + 0.25 / scale);
  return new Box3(front.clone().sub(step), front.add(step));
}

test.each([
  ['4 × 4', 4, 4, 2],
  ['5 × 4', 5, 4, 2],
  ['4 × 6', 4, 6, 2],
  ['6 × 6', 6, 6, 3],
])('on a plot of %s house and annex stand side by side, with free doors', (_, w, h, size) => {
  const faults: string[] = [];
  for (const id of IDS)
    for (const [i, level] of LEVELS.entries())
      for (const facing of ['south', 'east', 'north', 'west'])
        for (const x of [10, 10 + w - size])
          for (const y of [20, 20 + h - size]) {
            const annex = { id, level: 5, x, y, w: size, h: size, facing };
            const plot = {
              id: 'p',
              x: 10,
              y: 20,
              w,
              h,
              facing,
              building: { level, annexes: [annex] },
            } as unknown as Plot;
            const [read] = annexesOf(plot);
            for (const isSite of [false, true]) {
              const house = placeHouse(plot, level, isSite, [read!]);
              const own = houses[i]!;
              const other = annexes.get(id)!;
              const put = (box: Box3) => stand(box, house.x, house.z, house.yaw, house.scale);
              const putOther = (box: Box3) => stand(box, read!.cx, read!.cz, read!.yaw, read!.scale);
              const fits = new Box3(new Vector3(9.8, -9, 19.8), new Vector3(10.2 + w, 9, 20.2 + h));
              const what = `${id} at ${x},${y}, level ${level} ${facing}${isSite ? ', a site' : ''}`;
              if (house.scale < 0.4) faults.push(`${what}: a doll's house`);
              if (!fits.containsBox(put(own))) faults.push(`${what}: beyond the plot`);
              const shared = put(own).intersect(putOther(other)).getSize(new Vector3());
              if (Math.min(shared.x, shared.z) > 0.12) faults.push(`${what}: one in the other`);
              if (put(doorstep(own, house.scale)).intersectsBox(putOther(other)))
                faults.push(`${what}: its door is shut`);
              if (putOther(doorstep(other, read!.scale)).intersectsBox(put(own)))
                faults.push(`${what}: the annex is shut`);
            }
          }
  expect(faults).toEqual([]);
});

test('a record with hundreds of annexes keeps nobody waiting', () => {
  const annexes = Array.from({ length: 300 }, (_, i) => ({ id: 'barracks', level: 1, x: i / 100, y: 0, w: 2, h: 2 }));
  const plot = { id: 'p', x: 0, y: 0, w: 4, h: 4, facing: 'south', building: { level: 2, annexes } } as unknown as Plot;
  const before = performance.now();
  expect(placeHouse(plot, 2, false, annexesOf(plot)).scale).toBeGreaterThan(0);
  expect(performance.now() - before).toBeLessThan(1000);
});
