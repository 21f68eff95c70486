/**
 * Any room as its visitor first sees it: `?model=room&kind=teahouse`, `?model=room&kind=house&level=3`. To walk up to
 * something, `closer=0.4` shortens the way to the point `x`, `y`, `z`, and `side` (radians) goes round it.
 * `work=smelt` shows the pet at its work, `team=2a5a9a&emblem=lotus` is the visitor's legion, and `adults` and `foals`
 * are what a stable keeps. `furniture=wood_bed.sofa` names what stands in a home, and `shop=0` closes a friend's shop.
 */

import { PerspectiveCamera, Scene, Vector3 } from 'three';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { finish } from '../../core/frame.ts';
import type { GalleryModels } from '../../core/gallery.ts';
import { parseColor } from '../../core/outside.ts';
import { createOrbitView } from '../../services/input/orbit.ts';
import { createActor, focusOn } from '../stage/actor.ts';
import { type Fit, fitShot, setPicture } from '../stage/fit.ts';
import type { RoomSpec } from './api.ts';
import { buildHome } from './home/home.ts';
import { createRoomKit } from './kit/room-kit.ts';
import { workSpot } from './life/work-spot.ts';
import { builderFor } from './rooms/builders.ts';
import { boxOf, homeShot, roomShot } from './shots.ts';

const NO_INSETS = { top: 0, bottom: 0, left: 0, right: 0 };
/** The height of the picture that the camera is fitted to; only its shape matters. */
const HEIGHT = 800;

export const models: GalleryModels = {
  room({ quality, night, num, word }) {
    const level = num('level', 0);
    const owner = { petName: word('owner', 'Mali'), color: 'blue' };
    const team = word('team', '');
    const adults = num('adults', -1);
    const spec: RoomSpec = {
      ...(team && { legion: { color: parseColor(team, 0), emblem: word('emblem', 'elephant') } }),
      ...(adults >= 0 && { stable: { adults, foals: num('foals', 0) } }),
      kind: word('kind', 'house'),
      workshop: word('workshop', ''),
      ...(level && { level }),
      owner,
      shop: num('shop', 1) ? {} : null,
      furniture: word('furniture', '').split('.').filter(Boolean),
    };
    const low = quality === 'low';
    const scene = new Scene();
    setNightGlow(0.55);
    const built = createRoomKit(scene, spec, low, 0, night);
    const build = builderFor(spec);
    const home = build
      ? null
      : finish(
          buildHome(built.kit, {
            scene,
            night,
            insets: NO_INSETS,
            post() {},
            err() {},
            poke() {},
            worship() {},
            thumb: () => 0,
          }),
        );
    const size = home ?? build!(built.kit);
    finish(built.finish(size));
    const actor = createActor({}, low, 0.78);
    const work = word('work', '');
    const spot = workSpot(work, work ? built.props : [], size);
    actor.group.position.set(spot.x, 0, spot.z);
    actor.group.rotation.y = spot.yaw;
    actor.kit.dress(actor.parts, work);
    scene.add(actor.group);

    const shot = home
      ? homeShot(size, home.yard, spec.kind === 'house')
      : roomShot(size, built.props, spec.kind === 'visit');
    const orbit = createOrbitView(boxOf(size, home?.yard));
    orbit.setFocus(() => focusOn(actor.group));
    orbit.setFree(home !== null);
    const look = new Vector3(num('x', shot.look.x), num('y', shot.look.y), num('z', shot.look.z));
    const [closer, side] = [num('closer', 1), num('side', 0)];
    const camera = new PerspectiveCamera(42, 1, 0.1, 80);
    const stand = new Vector3();
    let aspect = 0;
    let fit: Fit;
    return {
      object: scene,
      stage: { scene, camera },
      update(t) {
        // On a sheet of several rooms each has its own shape of picture.
        if (camera.aspect !== aspect) {
          aspect = camera.aspect;
          fit = fitShot(shot, HEIGHT * aspect, HEIGHT, NO_INSETS);
        }
        setPicture(camera, HEIGHT * aspect, HEIGHT, fit);
        stand.set(look.x, fit.eye, look.z + fit.dist);
        if (closer === 1 && side === 0) orbit.apply(camera, stand, look, 0);
        else {
          stand.sub(look).applyAxisAngle(camera.up, side).multiplyScalar(closer);
          camera.position.copy(look).add(stand);
          camera.lookAt(look);
        }
        home?.update({ t, dt: 1 }, { camera, width: HEIGHT * aspect, height: HEIGHT });
        built.uncover(camera.position.y > size.H);
        built.animate(t);
        built.plates.tick(camera, HEIGHT, 1);
      },
    };
  },
};
