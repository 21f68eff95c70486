/** What was there before the town: sea and beach, river, mountains, woods. */

import type { Town } from './records.ts';
import { grown, holds } from './tiles.ts';

export function layTerrain(town: Town): void {
  const { map, plan } = town;
  const { width, height, wall, noise } = plan;
  const scale = Math.min(3, height / 192);
  const nearTown = grown(wall, 9);
  for (let x = 0; x < width; x++) {
    const { sand, sea } = plan.coast(x);
    // The mountains lie along the north edge and come down in the north-west and north-east corners.
    const west = Math.max(0, 1 - x / (width * 0.3));
    const east = Math.max(0, (x / width - 0.78) / 0.22);
    const foot = scale * (2 + 7 * noise(x, 0, 11, 1) + 22 * west ** 1.5 + 12 * east);
    for (let y = 0; y < height; y++) {
      const river = plan.river(y);
      if (y >= sea) map.set(x, y, '~');
      else if (x >= river.a && x <= river.b) map.set(x, y, 'w');
      else if (y >= sand) map.set(x, y, 'c');
      else if (y < foot - 4 * noise(x, y, 5, 2)) map.set(x, y, '^');
      else if (!holds(nearTown, x, y)) {
        // Woods in the west and under the mountains, groves elsewhere.
        const wild = 0.42 * Math.max(0, 1 - x / (width * 0.24)) + 0.25 * Math.max(0, 1 - y / (height * 0.22));
        if (noise(x, y, 13, 3) * 0.7 + noise(x, y, 4, 4) * 0.3 + wild > 0.68) map.set(x, y, 'F');
      }
    }
  }
}
