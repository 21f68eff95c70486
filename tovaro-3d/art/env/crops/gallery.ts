/** Fields of 3 × 3 tiles side by side: `?model=crop&seed=rice,corn,lotus&stage=sprout,growing,ripe&thirsty=1`. */

import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { box } from '../../../core/shapes.ts';
import { sampleCity, sampleSite } from '../sample-site.ts';
import { plantField } from './field.ts';

function crop({ quality, num, word }: ExhibitParams): Exhibit {
  const site = sampleSite(sampleCity(32, []), 0, 0, quality);
  const seedId = word('seed', 'rice');
  // The default ground follows the seed, since `plantField` picks the crop's kind from both: rice
  // gets a paddy, lotus a pond and other seeds a garden.
  const ground = word('ground', seedId === 'rice' ? 'paddy' : seedId === 'lotus' ? 'pond' : 'garden');
  const growth = num('growth', 0.5);
  const field = { id: 'field', x: 0, y: 0, w: num('w', 3), h: num('h', 3), ground };
  // `thirsty=1` becomes `watered: false`, the exact value for which `plantField` asks for
  // straw-tinted shapes.
  plantField(site, { ...field, crop: { seedId, stage: word('stage', 'ripe'), growth, watered: !num('thirsty', 0) } });
  const [w, h] = [field.w, field.h];
  // Only the word `garden` gives the brown slab; other grounds get the blue-grey one.
  site.pieces.place(box(), ground === 'garden' ? 0x5e4630 : 0x4a6a70, [w / 2, 0, h / 2], [w, 0.08, h]);
  return { object: site.pieces.build(), update: (t) => site.anim.forEach((move) => void move(t)) };
}

export const models: GalleryModels = { crop };
