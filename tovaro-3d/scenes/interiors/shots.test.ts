import { Box3, type Mesh, type Object3D, PerspectiveCamera, Raycaster, Scene, Vector2, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { disposeTree } from '../../core/dispose.ts';
import { finish } from '../../core/frame.ts';
import type { ViewInsets } from '../../model/types.ts';
import { WORKSHOPS } from '../../model/workshops.ts';
import { createActor } from '../stage/actor.ts';
import { fitShot, type Shot, setPicture } from '../stage/fit.ts';
import { createRoomKit } from './kit/room-kit.ts';
import { PORCH } from './kit/shell.ts';
import { builderFor } from './rooms/builders.ts';
import { ROOM_FUNCTIONS, ROOM_KINDS, type RoomKind } from './rooms.ts';
import { roomShot } from './shots.ts';

const rooms = [
  ...[...ROOM_KINDS].filter((kind) => !['house', 'market', 'workshop'].includes(kind)).map((kind) => ({ kind })),
  ...[...WORKSHOPS].map((workshop) => ({ kind: 'workshop', workshop })),
];

const [width, height] = [390, 844];

/** Looks in from where the camera comes to rest, between the host's panels. */
function lookInto(shot: Shot, panels: Partial<ViewInsets> = {}, [w, h] = [width, height]): PerspectiveCamera {
  const fit = fitShot(shot, w, h, { top: 0, bottom: 0, left: 0, right: 0, ...panels });
  const camera = new PerspectiveCamera();
  setPicture(camera, w, h, fit);
  camera.position.set(shot.look.x, fit.eye, shot.look.z + fit.dist);
  camera.lookAt(shot.look);
  camera.updateMatrixWorld();
  return camera;
}

/** Plates give way by themselves. */
function isShown(object: Object3D): boolean {
  for (let part: Object3D | null = object; part; part = part.parent) if (!part.visible) return false;
  return (object as Mesh).isMesh === true;
}

test.each(rooms)('an upright phone shows all that one comes for, and the whole pet: $kind $workshop', (spec) => {
  const scene = new Scene();
  const built = createRoomKit(scene, { shop: {}, ...spec }, true);
  const size = builderFor(spec)!(built.kit);
  finish(built.finish(size));
  // As the guide lists it. Of the workshops only the shipyard offers all.
  const offered = new Set(built.props.flatMap(({ functions }) => functions));
  if (!('workshop' in spec) || spec.workshop === 'shipyard')
    expect(offered).toEqual(new Set(ROOM_FUNCTIONS[spec.kind as RoomKind]));
  scene.updateMatrixWorld(true);
  const shot = roomShot(size, built.props);
  const camera = lookInto(shot);
  const outside = built.props.filter(({ place, object }) => {
    const middle = new Box3().copy(place.bounds).applyMatrix4(object.matrixWorld).getCenter(new Vector3());
    const { x, y } = middle.project(camera);
    return Math.max(Math.abs(x), Math.abs(y)) > 1;
  });
  expect(outside.map(({ id }) => id)).toEqual([]);

  const { W, D, H } = size;
  const [top, foot] = [new Vector3(0, H, -D / 2), new Vector3(0, 0, D / 2)].map((at) => at.project(camera).y);
  expect((top! - foot!) / 2).toBeGreaterThan(0.35);
  // One looks in from above: neither ceiling nor beams or lamps hang before the floor.
  built.uncover(camera.position.y > H);
  const ray = new Raycaster();
  ray.camera = camera;
  const hanging = new Set<string>();
  const floor = Array.from({ length: 20 }, (_, i) => [0, (i / 20 - 0.5) * D] as const);
  const wall = Array.from({ length: 60 }, (_, i) => [(i / 60) * H, -D / 2] as const);
  for (const [y, z] of [...floor, ...wall])
    for (const x of [-0.17, 0.04, 0.14]) {
      ray.set(camera.position, new Vector3(x * W, y, z).sub(camera.position).normalize());
      const [first] = ray.intersectObject(scene).filter(({ object }) => isShown(object));
      const { point } = first!;
      if (point.y > 0.7 * H && point.z > 2 - D / 2)
        hanging.add(
          point
            .toArray()
            .map((v) => v.toFixed(1))
            .join(),
        );
    }
  expect([...hanging]).toEqual([]);
  // Held the other way, the phone stands before the doors: no tree of the garden reaches into its picture.
  const wide = lookInto(shot, {}, [height, width]);
  for (const x of [-0.98, 0.98])
    for (let y = -0.6; y < 0.6; y += 0.1) {
      ray.setFromCamera(new Vector2(x, y), wide);
      const [first] = ray.intersectObject(scene).filter(({ object }) => isShown(object));
      expect(first?.point.z ?? 0).toBeLessThan(D / 2 + PORCH);
    }

  const { group } = createActor({}, true, 0.78);
  group.position.z = size.D / 2 - 0.9;
  group.rotation.y = Math.PI;
  const { min, max } = new Box3().setFromObject(group);
  const panels = { top: 96, bottom: 320 };
  const beside = lookInto(shot, panels);
  expect(beside.position.distanceTo(camera.position)).toBeLessThan(1e-6);
  const tail = new Vector3(0, min.y, max.z).project(beside);
  expect(((1 - tail.y) * height) / 2).toBeLessThan(height - panels.bottom);
  disposeTree(scene);
  built.dispose();
});
