import { Group } from 'three';
import type { GalleryModels } from '../../core/gallery.ts';
import { Pieces } from '../../core/pieces.ts';
import { disc } from '../../core/shapes.ts';
import { createPuffs, type PuffOptions } from './puffs.ts';

const KINDS: readonly PuffOptions[] = [
  {},
  { col: 0x2c2622, life: 2.6, size: 0.7, up: 1.4, grav: -0.5, speed: 0.3 },
  { col: 0x8a6a44, life: 0.9, size: 0.14, size1: 0.1, up: 2.6, speed: 1.6, grav: 6, alpha: 1, drag: 0.4 },
];

export const models: GalleryModels = {
  /** Dust, smoke and chips of wood side by side. */
  puffs: ({ quality }) => {
    const group = new Group();
    const floor = new Pieces();
    floor.place(disc(24, true), 0x7fa05a, [0, 0, 0], 6);
    group.add(floor.build());
    const pool = createPuffs(group, quality);
    let step = 0;
    return {
      object: group,
      update(t) {
        // The turntable lets everything cast shadows; smoke would cast squares.
        group.getObjectByName('land:puffs')!.castShadow = false;
        for (; step < t * 30; step++) {
          if (step % 8 === 0)
            KINDS.forEach((kind, i) => {
              pool.emit({ x: (i - 1) * 1.8, y: 0.2, z: 0 }, 4, kind);
            });
          pool.update(step / 30);
        }
      },
    };
  },
};
