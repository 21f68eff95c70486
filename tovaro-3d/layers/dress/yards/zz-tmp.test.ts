import { test } from 'vitest';
import { buildTown } from '../../../../shell/town/town.ts';
import { HeavySlot } from '../../../core/frame.ts';
import { createScenery } from '../scenery.ts';
import { createYards } from './yards.ts';

test('frames', async () => {
  const town = buildTown('small');
  const letters: Record<string,string> = { '.':'g','=':'R','#':'W','~':'s','^':'m',P:'P' };
  const tileAt = (x: number, y: number) => { const t = town.map.at(x, y) ?? ' '; return letters[t] ?? t; };
  for (let round = 0; round < 4; round++) {
  const scenery = createScenery('high', console.error);
  const crowd: any = { push: () => true };
  const yards = createYards({ quality: 'high', scenery, models: { draught: () => null } } as any);
  const city: any = { ...town, width: 192, height: 192 };
  const costs: [number, number][] = [], empty: number[] = [];
  for (let i = 0; i < 240; i++) {
    await new Promise((r) => setTimeout(r, 4));
    const frame: any = { at: { x: 60 + i / 4, z: 96 }, t: i / 30, dt: 1 / 30, city, camp: town.camp!.bounds, tileAt, pets: [], crowd, heavy: new HeavySlot(), shade: { push() {} } };
    let t = performance.now();
    scenery.update(frame);
    costs.push([performance.now() - t, i]);
    yards.update(frame);
    // What the machine's other work costs a loop of a known length.
    t = performance.now();
    let s = 0; for (let k = 0; k < 400000; k++) s += Math.sqrt(k);
    empty.push(performance.now() - t + (s < 0 ? 1 : 0));
  }
  const top = costs.sort((a, b) => b[0] - a[0]).slice(0, 8).map(([x, i]) => `${x.toFixed(1)}@${i}`).join(' ');
  const e = empty.sort((a, b) => b - a);
  console.log('round', round, 'scenery', top, '| loop median', e[120]!.toFixed(1), 'worst', e.slice(0, 5).map((x) => x.toFixed(1)).join(' '));
  scenery.dispose();
  }
});
