import { expect, test } from 'vitest';
import { createWarKit } from '../model-kit.ts';
import { NAVY_KINDS } from './navy.ts';
import { OLDER_KINDS } from './older.ts';
import { shipShape } from './shapes.ts';

test('count', () => {
  for (const kind of [...NAVY_KINDS, ...OLDER_KINDS]) {
    const t0 = performance.now();
    const hi = shipShape(kind, false).index!.count / 3;
    const t1 = performance.now();
    const lo = shipShape(kind, true).index!.count / 3;
    console.log(kind, hi, lo, Math.round(t1 - t0), 'ms', shipShape(kind, false).getAttribute('position').count);
  }
});
