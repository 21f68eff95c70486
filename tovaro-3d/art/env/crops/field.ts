/** Plants a field with its crop. */

import { tileHash } from '../../../core/random.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import type { Field } from '../../../model/types.ts';
import { stirrer } from '../stirring.ts';
import { type CropKind, cropKind, cropStage } from './crop.ts';
import { cropShape, variants } from './plants.ts';

const GRAIN: ReadonlySet<CropKind> = new Set(['rice', 'wheat']);
/** Leaves that spread as they grow; the others rise. */
const SPREADING: ReadonlySet<CropKind> = new Set(['veg', 'chili', 'cotton', 'lotus', 'pine']);
/** Above the field's mud, water or soil. */
const FOOT: Readonly<Record<string, number>> = { paddy: 0.05, pond: 0.04 };
/** Nobody's field holds more; its plants stand further apart then. */
const MOST = 900;

function spacingOf(kind: CropKind, low: boolean): number {
  if (kind === 'lotus') return 1;
  if (GRAIN.has(kind)) return low ? 0.75 : 0.5;
  return low ? 1 : 0.75;
}

/** The places of a field's rows along one of its sides. */
function places(start: number, length: number, gap: number): number[] {
  const n = Math.max(1, Math.floor((length - 0.2) / gap));
  return Array.from({ length: n }, (_, i) => start + (length - (n - 1) * gap) / 2 + i * gap);
}

const gapIn = (kind: CropKind, { w, h }: Field, low: boolean) =>
  Math.max(spacingOf(kind, low), Math.sqrt((w * h) / MOST));

/** The depths of a planted field's rows. */
export function cropRows(field: Field, low: boolean): number[] {
  return places(field.y, field.h, gapIn(cropKind(field.crop?.seedId, field.ground), field, low));
}

export function plantField(site: ChunkSite, field: Field): void {
  const { x, y, w, h, ground, crop } = field;
  if (!crop) return;
  const kind = cropKind(crop.seedId, ground);
  const [stage, p] = cropStage(crop);
  const stir = stirrer(site);
  const foot = (typeof ground === 'string' && Object.hasOwn(FOOT, ground) && FOOT[ground]) || 0.07;
  const gap = gapIn(kind, field, site.quality === 'low');
  const s = stage === 'ripe' ? 1 : 0.4 + 0.6 * p;
  const size =
    stage === 'sprout' ? 1 : SPREADING.has(kind) ? s : ([0.5 + 0.5 * s, 0.4 + 0.6 * s, 0.5 + 0.5 * s] as const);
  const shapes = Array.from({ length: variants(kind) }, (_, i) => cropShape(kind, stage, crop.watered === false, i));
  for (const [ix, px] of places(x, w, gap).entries())
    for (const [iz, pz] of places(y, h, gap).entries()) {
      const shape = shapes[Math.floor(tileHash(x, y, ix + 7 * iz) * shapes.length)]!;
      const at = [
        px + (tileHash(x + ix, y + iz) - 0.5) * 0.08,
        foot,
        pz + (tileHash(y + iz, x + ix, 2) - 0.5) * 0.08,
      ] as const;
      stir(shape, at, size, 6.28 * tileHash(ix, iz, 3));
    }
}
