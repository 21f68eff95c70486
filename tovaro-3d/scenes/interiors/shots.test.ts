import { Box3, PerspectiveCamera, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { disposeTree } from '../../core/dispose.ts';
import { WORKSHOPS } from '../../model/workshops.ts';
import { fitShot, setPicture } from '../stage/fit.ts';
import { createRoomKit } from './kit/room-kit.ts';
import { builderFor } from './rooms/builders.ts';
import { ROOM_KINDS } from './rooms.ts';
import { roomShot } from './shots.ts';

const rooms = [
  ...[...ROOM_KINDS].filter((kind) => !['house', 'market', 'workshop'].includes(kind)).map((kind) => ({ kind })),
  ...[...WORKSHOPS].map((workshop) => ({ kind: 'workshop', workshop })),
];

test.each(rooms)('an upright phone shows all that one comes for: $kind $workshop', (spec) => {
  const [width, height] = [390, 844];
  const scene = new Scene();
  const built = createRoomKit(scene, { shop: {}, ...spec }, true);
  const size = builderFor(spec)!(built.kit);
  built.finish(size);
  scene.updateMatrixWorld(true);
  const shot = roomShot(size, built.props);
  const fit = fitShot(shot, width, height, { top: 0, bottom: 0, left: 0, right: 0 });
  const camera = new PerspectiveCamera();
  setPicture(camera, width, height, fit);
  camera.position.set(shot.look.x, fit.eye, shot.look.z + fit.dist);
  camera.lookAt(shot.look);
  camera.updateMatrixWorld();
  const outside = built.props.filter(({ place, object }) => {
    const middle = new Box3().copy(place.bounds).applyMatrix4(object.matrixWorld).getCenter(new Vector3());
    const { x, y } = middle.project(camera);
    return Math.max(Math.abs(x), Math.abs(y)) > 1;
  });
  expect(outside.map(({ id }) => id)).toEqual([]);
  disposeTree(scene);
  built.dispose();
});
