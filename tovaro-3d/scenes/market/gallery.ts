/** The vendors side by side, and a lane as one enters it: `?model=vendors&lane=food`, `?model=lane&lane=tool&stalls=20`. */

import { Group, Matrix4, PerspectiveCamera, Scene, Vector3 } from 'three';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { finish } from '../../core/frame.ts';
import type { GalleryModels } from '../../core/gallery.ts';
import { createCards } from './cards.ts';
import { buildLane } from './lane.ts';
import { layLane } from './layout.ts';
import { laneOf, normStall } from './records.ts';
import { lightStreet } from './scene.ts';
import { createSigns } from './signs.ts';
import { tickVendors, vendorsMesh } from './vendors/vendors.ts';

export const models: GalleryModels = {
  vendors({ quality, word }) {
    const lane = word('lane', 'food');
    const low = quality === 'low';
    const row = Array.from({ length: lane === 'food' || lane === 'material' ? 9 : 8 }, (_, i) => ({
      look: `npc_${lane}_${i + 1}`,
      lane,
      matrix: new Matrix4().makeTranslation(i * 1.1, 0, 0),
      phase: i,
    }));
    return { object: vendorsMesh(row, low)!, update: (t) => tickVendors(t, low) };
  },
  lane({ quality, num, word }) {
    const lane = laneOf(word('lane', 'food')) ?? 'food';
    const low = quality === 'low';
    setNightGlow(0.5);
    const stalls = Array.from({ length: num('stalls', 12) }, (_, i) => {
      const keeper =
        i % 4 === 3
          ? {}
          : i % 4 === 1
            ? { owner: { key: `p${i}`, petName: 'Mali', color: ['pink', 'blue', 'green'][i % 3] } }
            : { npc: { name: { zh: '阿福', en: 'Uncle Fu' }, look: `npc_${lane}_${i}` } };
      const items =
        i % 3 ? Array.from({ length: 10 }, (_, k) => ({ itemId: `item-${i}-${k}`, name: 'มะม่วง', tier: 'rare' })) : [];
      return normStall({ id: `stall-${i}`, lane, ord: i + 1, ...keeper, items })!;
    });
    const scene = new Scene();
    lightStreet(scene);
    const layout = layLane(stalls);
    scene.add(finish(buildLane(lane, layout, createSigns(), low)).group);
    createCards(scene, low, () => {}).refresh(layout.placed, null, 0);
    const upright = innerWidth < innerHeight ? 1 : 0;
    const camera = new PerspectiveCamera(46 + 20 * upright, innerWidth / innerHeight, 0.1, 60);
    const z = num('z', 1.4);
    camera.position.set(0, 2.75 + 2.1 * upright, z + 4.6 - 0.4 * upright);
    camera.lookAt(new Vector3(0, 0.9 - 0.4 * upright, z - 2.2 - 0.6 * upright));
    return { object: new Group(), stage: { scene, camera }, update: (t) => tickVendors(t, low) };
  },
};
