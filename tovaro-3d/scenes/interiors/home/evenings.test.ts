/*
 * Plays evenings of furnishing against a simulated server on a fake clock, to see that late
 * answers leave alone the pieces that were allowed to move. Each move that a drag reports goes
 * through ask() into a queue of dated deliveries; wait() hands these out by time and looks at the
 * granted pieces after each one. The dice are seeded, so a fault can be repeated from the seed in
 * its text. Lists keep places per floor while the home gives them in the scene, hence the shift
 * for yard pieces.
 */
import { PerspectiveCamera } from 'three';
import { expect, it, vi } from 'vitest';
import { MinStd } from '../../../core/random.ts';
import type { SceneMessage } from '../../../model/scene-api.ts';
import { above, openHome } from './open-home.ts';

const EVENINGS = 15;
const MOVES = 25;
/** The longest way to the server, and back. */
const WAY_MS = 1500;

const piece = (id: string, itemId: string, x: number, z: number) => ({ id, itemId, x, z, rot: 0 });
const START = {
  house: [
    piece('h0', 'chair', -1, 0.5),
    piece('h1', 'flower_pot', 0.25, -0.5),
    piece('h2', 'table', 1.5, 0),
    piece('h3', 'copper_pot', 2.5, 1),
  ],
  yard: [piece('y0', 'furniture_yard_lamp', -2, 0), piece('y1', 'furniture_yard_bench', 2, 0.5)],
};

/**
 * Somebody moves furniture about faster than the server answers, which refuses some of it. Gives the pieces that went
 * back from where they were allowed to stand, and those that are not where the server has them in the end.
 */
function evening(seed: number, named: boolean): string[] {
  let now = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const random = new MinStd(seed);
  const dice = () => random.ratio();
  const server = structuredClone(START);
  const { house, yard } = structuredClone(START);
  const { home, said, scene } = openHome({ level: 2, furniture: house, yard: { room: null, items: yard } });
  const camera = new PerspectiveCamera();
  const outdoors = home.D / 2 + home.yard / 2;
  const faults: string[] = [];
  /** Where pieces have been put that may stand there. */
  const granted = new Map<string, { x: number; z: number }>();
  const check = (id: string, { x, z }: { x: number; z: number }) => {
    const stands = home.obstacles().find((one) => one.id === id)!;
    const off = Math.hypot(stands.x - x, stands.z - z - (id.startsWith('y') ? outdoors : 0));
    if (off > 0.05) faults.push(`${seed}: ${id} at ${Math.round(now)}`);
  };

  let line: { at: number; act(): void }[] = [];
  const ends = { server: 0, phone: 0 };
  /** Nothing overtakes what was sent before it. */
  const send = (to: keyof typeof ends, act: () => void) => {
    // A way takes up to 1500 ms, but ends at least 1 ms after the last one in the same direction:
    // if that is due at 2400 and this one would be at 1900, it gets 2401.
    ends[to] = Math.max(ends[to] + 1, now + WAY_MS * dice());
    line.push({ at: ends[to], act });
  };
  const ask = ({ id, x, z, rot, ok, area }: SceneMessage) => {
    const key = String(id);
    const allowed = ok === true && dice() > 0.15;
    // A new move ends the earlier grant. A refused piece may go back, so it is not watched until a
    // later move is granted.
    granted.delete(key);
    if (allowed) granted.set(key, { x: Number(x), z: Number(z) });
    send('server', () => {
      const own = [...server.house, ...server.yard].find((one) => one.id === key)!;
      if (allowed) Object.assign(own, { x, z, rot });
      // Copied when the server answers, so that changes made while the list is on its way do not
      // show in it.
      const list = structuredClone({ items: server.house, yard: { items: server.yard } });
      const no = named ? { cancel: id, area } : { cancel: true };
      send('phone', () => home.furnish(allowed ? list : no));
    });
  };
  const wait = (until: number) => {
    for (;;) {
      // Picked anew each round, as an act may queue an answer that is due before those already
      // waiting.
      const next = line.filter(({ at }) => at <= until).sort((a, b) => a.at - b.at)[0];
      if (!next) break;
      line = line.filter((one) => one !== next);
      now = next.at;
      next.act();
      home.update({ t: now / 1000, dt: 0.1 }, { camera, width: 0, height: 0 });
      for (const [id, spot] of granted) check(id, spot);
    }
    now = until;
  };

  home.furnish({ on: true });
  for (let i = 0; i < MOVES; i++) {
    const all = home.obstacles();
    const { id, x, z } = all[Math.floor(dice() * all.length)]!;
    const [depth, middle] = id.startsWith('y') ? [home.yard, outdoors] : [home.D, 0];
    scene.updateMatrixWorld(true);
    said.length = 0;
    home.hands.down(above(x, z));
    home.hands.move(above((dice() - 0.5) * home.W, middle + (dice() - 0.5) * depth));
    home.hands.up();
    for (const message of said) if (message.type === 'furnishMove') ask(message);
    wait(now + 300 + 2000 * dice());
  }
  // Long enough for the queue to run empty. After that home and server must agree on each piece,
  // the refused ones included.
  wait(now + 30_000);
  for (const one of [...server.house, ...server.yard]) check(one.id, one);
  home.dispose();
  vi.restoreAllMocks();
  return faults;
}

it.each([true, false])('over a slow line only refused pieces go back, be they named: %s', (named) => {
  expect(Array.from({ length: EVENINGS }, (_, i) => evening(i + 1, named)).flat()).toEqual([]);
});
