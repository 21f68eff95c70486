/** The hall, and the statue from all sides: `?model=temple&from=0.5`, `?model=buddha&az=30`. */

import { Group, PerspectiveCamera, Scene, Vector3 } from 'three';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import type { ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { fitShot, setPicture } from '../stage/fit.ts';
import { createAir } from './air.ts';
import { buildHall, hallPaints } from './hall.ts';
import { createOfferings } from './offerings.ts';
import { HALL_SHOT, lightHall, mirror, reflections } from './scene.ts';
import { loadBakedBuddha } from './statue/baked.ts';
import { buildBuddha } from './statue/statue.ts';

async function hall({ quality, num }: ExhibitParams) {
  const scene = new Scene();
  const paints = hallPaints();
  lightHall(scene);
  setNightGlow(0.6);
  const { room, hanging } = buildHall(paints);
  const offerings = createOfferings();
  offerings.lay({ incense: num('incense', 5), candles: num('candles', 4), flowers: num('flowers', 5), goldLeaf: 0 });
  const air = createAir(scene, offerings, quality === 'low');
  const statue = buildBuddha(paints.gold, num('compute', 0) ? null : await loadBakedBuddha(), quality === 'low');
  statue.position.z = -3.4;
  scene.add(room, offerings.group, statue, ...hanging.map(({ group }) => group));
  scene.onBeforeRender = (renderer) => {
    mirror(scene, reflections(renderer).texture);
    scene.onBeforeRender = () => {};
  };
  for (let i = 0; i < 300; i++) air.update(i / 30, 1 / 30);
  return scene;
}

export const models: GalleryModels = {
  async temple(params) {
    const scene = await hall(params);
    const { num } = params;
    const [w, h] = [innerWidth, innerHeight];
    const fit = fitShot(HALL_SHOT, w, h, { top: 0, bottom: 0, left: 0, right: 0 });
    const camera = new PerspectiveCamera(40, w / h, 0.1, 60);
    setPicture(camera, w, h, fit);
    const { look, eye } = HALL_SHOT;
    const distance = fit.dist * num('from', 1);
    camera.position.set(
      look.x + Math.sin(num('side', 0)) * distance,
      eye,
      look.z + Math.cos(num('side', 0)) * distance,
    );
    camera.lookAt(look);
    return { object: new Group(), stage: { scene, camera } };
  },
  async buddha(params) {
    const scene = await hall(params);
    const { num } = params;
    const look = new Vector3(0, num('y', 2.2), -3.4);
    const [a, distance] = [(num('az', 0) * Math.PI) / 180, num('from', 5)];
    const camera = new PerspectiveCamera(40, 1, 0.1, 60);
    camera.position.set(Math.sin(a) * distance, num('eye', look.y), look.z + Math.cos(a) * distance);
    camera.lookAt(look);
    return { object: new Group(), stage: { scene, camera } };
  },
};
