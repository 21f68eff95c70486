/** Any room as its visitor first sees it: `?model=room&kind=teahouse`, `?model=room&kind=house&level=3`. */

import { Color, PerspectiveCamera, Scene } from 'three';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import type { GalleryModels } from '../../core/gallery.ts';
import type { RoomSpec } from './api.ts';
import { buildHome } from './home/home.ts';
import { createRoomKit } from './kit/room-kit.ts';
import { builderFor } from './rooms/builders.ts';
import { homeShot, roomShot } from './shots.ts';
import { fitShot, setPicture } from './stage/fit.ts';

const NO_INSETS = { top: 0, bottom: 0, left: 0, right: 0 };

export const models: GalleryModels = {
  room({ quality, num, word }) {
    const level = num('level', 0);
    const spec: RoomSpec = { kind: word('kind', 'house'), workshop: word('workshop', ''), ...(level && { level }) };
    const scene = new Scene();
    scene.background = new Color(0x1a120c);
    setNightGlow(0.55);
    const built = createRoomKit(scene, spec, quality === 'low');
    const build = builderFor(spec);
    const home = build ? null : buildHome(built.kit, { scene, insets: NO_INSETS, post() {}, err() {}, poke() {} });
    const size = home ?? build!(built.kit);
    built.finish(size);
    const shot = home ? homeShot(size, home.yard, spec.kind === 'house') : roomShot(size);
    const [w, h] = [innerWidth, innerHeight];
    const fit = fitShot(shot, w, h, NO_INSETS);
    const camera = new PerspectiveCamera(42, w / h, 0.1, 80);
    setPicture(camera, w, h, fit);
    // "closer=0.6" looks at it from nearer by, "side" from beside.
    const distance = fit.dist * num('closer', 1);
    const side = num('side', 0);
    camera.position.set(shot.look.x + Math.sin(side) * distance, fit.eye, shot.look.z + Math.cos(side) * distance);
    camera.lookAt(shot.look);
    camera.updateProjectionMatrix();
    return {
      object: scene,
      stage: { scene, camera },
      update(t) {
        home?.cutWalls(camera);
        built.animate(t);
        built.plates.tick(camera, h, 1);
      },
    };
  },
};
