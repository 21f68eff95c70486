import { type InstancedMesh, Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import { drawNothing } from '../../../core/test-drawing.ts';
import { tapAt } from '../../../services/input/test-fingers.ts';
import type { WarScene } from '../api.ts';
import type { BattleState } from '../state.ts';
import { testBattle } from '../test-battle.ts';
import { makeSeaBattle } from './demo/sea-battle.ts';

drawNothing();

let war: WarScene;
let s: BattleState;
let taps: Record<string, unknown>[] = [];

function open(record: Outside, size = 'width:390px;height:844px'): void {
  const onOut = (answer: Record<string, unknown>) => void (answer.type === 'warTap' && taps.push(answer));
  ({ s, war } = testBattle(record, { onOut }, size));
  war.bench(60);
}
afterEach(() => {
  war.dispose();
  taps = [];
  document.body.replaceChildren();
});

const seen = (id: string, high = 0, ahead = 0): Vector3 => {
  const at = s.naval!.shipLocal(id)!.clone().setY(high);
  at.x += ahead;
  return s.root.localToWorld(at).project(s.camera);
};

test.each([
  ['sea', 'a', ['s1', 's2', 's3', 's4'], ['s5', 's6', 's7']],
  ['sea', 'b', ['s5', 's6', 's7'], ['s1', 's2', 's3', 's4']],
  ['island', 'a', ['s1', 's2', 's3', 's4'], []],
] as const)('at %s a phone held upright shows the ships of side %s below, whole', (terrain, side, own, others) => {
  open(makeSeaBattle(terrain, side).open(1000));
  const all = [...own, ...others].flatMap((id) => [seen(id, 0, -3), seen(id, 3, 3)]);
  expect(Math.max(...all.flatMap(({ x, y }) => [Math.abs(x), Math.abs(y)]))).toBeLessThan(0.97);
  for (const id of own) expect(seen(id).y).toBeLessThan(Math.min(0, ...others.map((other) => seen(other).y)));
});

test('a wide phone shows eight ships a side', () => {
  const ships = ['a', 'b'].flatMap((side) =>
    [0, 1, 2, 3, 4, 5, 6, 7].map((x) => ({
      id: `${side}${x}`,
      side,
      kind: 'warship',
      pos: [x, side === 'a' ? 2 : 11],
    })),
  );
  open(
    { op: 'open', mySide: 'a', phase: 'battle', field: { terrain: 'sea' }, units: [], ships },
    'width:844px;height:390px',
  );
  war.bench(400);
  for (const { id } of ships) expect(Math.abs(seen(id).y), id).toBeLessThan(0.97);
});

function tap({ x, y }: Vector3): void {
  tapAt(s.renderer.domElement, { x: ((x + 1) / 2) * 390, y: ((1 - y) / 2) * 844 });
}

test('a tap high on a ship means it, not the water behind it', () => {
  open(makeSeaBattle('sea', 'a').open(1000));
  tap(seen('s1', 2.6, 2.6));
  expect(taps).toMatchObject([{ kind: 'ship', shipId: 's1', selectedShip: 's1' }]);
});

test('the name over a ship means it, not the water or the ship behind', () => {
  open(makeSeaBattle('sea', 'a').open(1000));
  const { aspect } = s.camera;
  /** The highest point of each name. */
  const names = () => {
    const tops = new Map<string, Vector3>();
    for (let y = -1; y < 1; y += 0.01)
      for (let x = -1; x < 1; x += 0.05) {
        const ship = s.naval!.shipNamedAt({ x: (x * aspect) / 2, y: y / 2 });
        if (ship) tops.set(ship.id, new Vector3(x, y, 0));
      }
    return tops;
  };
  const tops = names();
  expect(tops.size).toBeGreaterThan(3);
  for (const [id, top] of tops) {
    expect(top.y).toBeGreaterThan(seen(id, 2.6).y);
    taps = [];
    tap(top);
    expect(taps).toMatchObject([{ kind: 'ship', shipId: id }]);
    s.gestures!.stop();
  }
  // Whoever lies behind the camera has none.
  s.camera.rotateY(Math.PI).updateMatrixWorld();
  expect(names().size).toBe(0);
});

test('ships keep their names when one looks from near, and others are out of the picture', () => {
  open(makeSeaBattle('sea', 'a').open(1000), 'width:320px;height:568px');
  Object.assign(s.cam, { touched: true, userZoomed: true, pano: false, zoom: 0.3 });
  war.bench(120);
  const { x, y } = seen('s1', 0);
  const named = (up: number) => s.naval!.shipNamedAt({ x: (x * s.camera.aspect) / 2, y: y / 2 + up })?.id;
  expect(Array.from({ length: 40 }, (_, i) => named(i / 100))).toContain('s1');
});

test.each([
  ['short bars', 0.5, {}],
  [
    'long bars',
    0.5,
    { spectator: true, sideLabels: ['White Elephant Legion', 'Guardians of the Old Town by the River'] },
  ],
  ['the deployment’s bar', 0.65, { phase: 'deploy' }],
])('names of ships that meet at the top hang under %s, all of them', async (_, zoom, more) => {
  open({ ...makeSeaBattle('sea', 'a').open(1000), ...more });
  await expect.poll(() => s.hud.topHigh).toBeGreaterThan(0);
  Object.assign(s.cam, { touched: true, userZoomed: true, pano: false, zoom });
  war.bench(300);
  const named = (down: number) =>
    Array.from({ length: 40 }, (_, i) =>
      s.naval!.shipNamedAt({ x: (i / 40 - 0.5) * s.camera.aspect, y: 0.5 - down / 844 }),
    ).flatMap((ship) => ship?.id ?? []);
  const { deploy, top } = s.hud;
  const bars = (s.phase === 'deploy' ? deploy : top).getBoundingClientRect().bottom;
  expect([named(bars - 1), new Set(named(bars + 20))]).toEqual([[], new Set(['s5', 's6', 's7'])]);
});

test('the default view shows the whole fleet also when a ship is selected, and a wreck is not', () => {
  open(makeSeaBattle('sea', 'a').open(1000));
  tap(seen('s1', 2.6, 2.6));
  war.bench(120);
  expect(war.isCustom()).toBe(true);
  war.resetView();
  war.bench(300);
  for (let i = 1; i <= 7; i++) expect(Math.abs(seen(`s${i}`).y), `s${i}`).toBeLessThan(0.97);
  expect([war.isCustom(), s.hands.ship]).toEqual([false, 's1']);
  war.cmd({ n: 1, ships: [{ id: 's1', hp: 0, state: 'sunk' }] });
  war.bench(120);
  expect(s.hands.ship).toBeNull();
});

test('in a crowd of ships the tapped one has a whole plate, whatever its side', () => {
  const ships = ['a', 'b'].flatMap((side) =>
    [0, 1, 2, 3, 4, 5, 6, 7].map((x) => ({ id: `${side}${x}`, side, mine: x === 0, pos: [x, side === 'a' ? 4 : 9] })),
  );
  open({ field: { terrain: 'sea' }, units: [], ships });
  const signs = s.naval!.group.children.find(({ renderOrder }) => renderOrder === 32) as InstancedMesh;
  const slim = signs.count;
  const drawn = (at: Vector3) => {
    tap(at);
    war.bench(20);
    return signs.count - slim;
  };
  // "100/100" has seven digits, and an enemy's plate as much as that of a friend whom the player does not lead.
  const [foe, friend] = [drawn(seen('b1')), drawn(seen('a2'))];
  expect([foe, friend]).toEqual([7, 7]);
  expect(taps).toMatchObject([
    { shipId: 'b1', mine: false, selectedShip: null },
    { shipId: 'a2', mine: false, selectedShip: null },
  ]);
  expect(drawn(seen('a2', 0, -8))).toBe(0);
});
