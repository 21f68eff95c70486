/** The flags of legions: `?model=team-flags`. */

import type { GalleryModels } from '../../../core/gallery.ts';
import { exhibit } from '../../kit/exhibit.ts';
import { keepMoving } from '../../kit/moving.ts';
import { add } from '../../kit/prims.ts';
import { cloth, flagPaint } from './team-flag.ts';

const LOOKS = [
  ['elephant', 0x2a8a3a],
  ['lotus', 0x2a5a9a],
  ['sun', 0xb0402a],
  ['sword', 0x7a2a6a],
  ['star', 0x9a9a9a],
  ['dragon', 0x1a1a2a],
  ['rebel', 0],
  ['pirate', 0],
  ['plain', 0x3db8ff],
] as const;

export const models: GalleryModels = {
  'team-flags': () =>
    exhibit((site) => {
      for (const [i, [emblem, color]] of LOOKS.entries())
        add(
          site.pieces,
          cloth(),
          [1.1 * (i % 3), 2.15 - 0.85 * Math.floor(i / 3), 0],
          [1, 0.75, 1],
          flagPaint({ color, emblem }, 0.06),
        );
      keepMoving(site);
    }),
};
