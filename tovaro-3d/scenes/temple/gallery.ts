/** The statue from all sides: `?model=buddha&az=30`. */

import { AmbientLight, Color, Group, MeshStandardMaterial, PerspectiveCamera, Scene, SpotLight, Vector3 } from 'three';
import type { GalleryModels } from '../../core/gallery.ts';
import { loadBakedBuddha } from './statue/baked.ts';
import { buildBuddha } from './statue/statue.ts';

export const models: GalleryModels = {
  async buddha({ quality, num }) {
    const gold = new MeshStandardMaterial({ color: 0xe0b55a, metalness: 0.55, roughness: 0.42 });
    const baked = num('compute', 0) ? null : await loadBakedBuddha();
    const statue = buildBuddha(gold, baked, quality === 'low');
    const scene = new Scene();
    scene.background = new Color(0x1a110b);
    const key = new SpotLight(0xffe2b0, 90, 30, 0.7, 0.8, 1.4);
    key.position.set(2, 7, 6);
    key.target.position.set(0, 2, 0);
    scene.add(statue, key, key.target, new AmbientLight(0xffe0b0, 1.2));
    const look = new Vector3(0, num('y', 2.2), 0);
    const [a, distance] = [(num('az', 0) * Math.PI) / 180, num('from', 7)];
    const camera = new PerspectiveCamera(40, 1, 0.1, 60);
    camera.position.set(Math.sin(a) * distance, num('eye', look.y), Math.cos(a) * distance);
    camera.lookAt(look);
    return { object: new Group(), stage: { scene, camera } };
  },
};
