import { expect, test } from 'vitest';
import { page } from '../../../services/page.ts';
import { createWarScene } from '../scene.ts';
import { lookOf } from './looks.ts';

test('measure', () => {
  if (false) for (const kind of ['skiff','ballista_ship','warship','flagship','galleon','pirate_sloop','pirate_brig','war_main']) {
    for (const low of [false, true]) {
    const t0 = performance.now();
    const l = lookOf(kind, false, 2.4, low);
    const ms = performance.now() - t0;
    const box = l.whole.boundingBox!;
    const hull = l.whole.userData.hull;
    console.log(kind, low, ms.toFixed(0)+'ms', 'scale', l.scale.toFixed(2), 'len', l.len, 'beam', l.beam.toFixed(2), 'hull half', hull ? (hull.width/2*l.scale).toFixed(2) : '', 'deck', l.deck.toFixed(2), 'top', (box.max.y*l.scale).toFixed(2), 'bottom', (box.min.y*l.scale).toFixed(2), 'tri', l.whole.index!.count/3, 'vert', l.whole.getAttribute('position').count, 'guns', l.guns.length, 'slots', l.slots.length, 'masts', l.masts.map(m=>m.h.toFixed(1)).join(), l.slots.map(s=>s.p.toArray().map(v=>v.toFixed(2)).join('/')+(s.port?'P':'')).join(' '));
    }
  }
  for (const quality of ['low', 'medium', 'high'] as const) {
    const el = document.createElement('div');
    el.style.cssText = 'position:fixed;inset:0;width:60px;height:100px';
    document.body.append(el);
    const war = createWarScene(el, { quality, onError: (c, t) => console.log(c, t) })!;
    war.setPaused(true);
    const kinds = ['flagship', 'warship', 'warship', 'warship', 'ballista_ship', 'ballista_ship', 'skiff', 'skiff'];
    const ships = ['a', 'b'].flatMap((side) => kinds.map((kind, i) => ({ id: side + 's' + i, side, kind, hp: 1000, hpMax: 1000, pos: [i * 1.2, side === 'a' ? 3 : 10], heading: side === 'a' ? 90 : 270, pirate: side === 'b', units: [side + i] })));
    const units = ['a', 'b'].flatMap((side) => kinds.map((_, i) => ({ id: side + i, side, kind: i === 0 ? 'commander' : i % 2 ? 'infantry' : 'archer', pos: [i, side === 'a' ? 3 : 10], hp: 900, men: 60, ship: side + 's' + i, onBow: i === 0, general: i === 0 ? { name: 'x', color: 'orange' } : null })));
    page.__quilGrab = true;
    const t0 = performance.now();
    war.cmd({ op: 'open', id: 1, mySide: 'a', phase: 'battle', stepMs: 2000, field: { cols: 10, rows: 14, terrain: 'sea' }, ships, units });
    const t1 = performance.now();
    war.bench(10);
    const renderer = page.__quilR;
    const t2 = performance.now();
    const r = war.bench(30);
    console.log(quality, 'open', (t1 - t0).toFixed(0), 'median', [...r].sort((a, b) => a - b)[15], 'wall per frame', ((performance.now() - t2) / 30).toFixed(2), JSON.stringify(renderer!.info.render));
    war.dispose();
    el.remove();
  }
  expect(1).toBe(1);
});
