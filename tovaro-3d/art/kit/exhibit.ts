/** Puts a building on the turntable. */

import type { Exhibit } from '../../core/gallery.ts';
import { Pieces } from '../../core/pieces.ts';
import { setNightGlow } from './night-glow.ts';
import type { ModelSite } from './site.ts';

export function exhibit(build: (site: ModelSite) => void): Exhibit {
  const site: ModelSite = { pieces: new Pieces(), anim: [] };
  // Has to fill `pieces` before they are built below; `anim` is read afresh at each update, and
  // its moves get the time `t`.
  build(site);
  return {
    object: site.pieces.build(),
    update(t, night) {
      setNightGlow(night);
      for (const move of site.anim) move(t);
    },
  };
}
