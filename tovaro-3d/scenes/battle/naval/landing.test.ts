import { afterEach, expect, test } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import { peekRenderer } from '../../../services/gl/renderer.ts';
import type { WarScene } from '../api.ts';
import { createWarScene } from '../scene.ts';
import { isCrowded, makeRoom, newPlate, tell } from './plates.ts';
import { testFleet } from './test-fleet.ts';

drawNothing();

let war: WarScene | undefined;
afterEach(() => {
  war?.dispose();
  document.body.replaceChildren();
});

function enter() {
  const el = document.createElement('div');
  el.style.cssText = 'position:fixed;inset:0;width:60px;height:100px';
  document.body.append(el);
  const answers: string[] = [];
  const errors: string[] = [];
  war = createWarScene(el, {
    quality: 'low',
    onOut: ({ type }) => void answers.push(type as string),
    onError: (code, text) => void errors.push(`${code}: ${text}`),
  })!;
  war.setPaused(true);
  return { war, el, answers, errors };
}

const squad = (id: string, side: string, y: number) => ({ id, side, kind: 'infantry', pos: [3, y] });
const island = {
  op: 'open',
  id: 1,
  mySide: 'a',
  phase: 'battle',
  field: { terrain: 'island' },
  units: [squad('a1', 'a', 1), squad('a2', 'a', 2), squad('b1', 'b', 9)],
  navy: {
    intro: [
      { kind: 'shoreBombard', ships: [{ kind: 'flagship' }, { kind: 'warship' }], seconds: 2 },
      { kind: 'landing', units: ['a1', 'a2'], boats: 2, seconds: 2 },
    ],
  },
};

test('an assault on an island opens with its landing, whose end is told once', () => {
  const { war, answers, errors } = enter();
  const done = () => answers.filter((type) => type === 'warIntroDone').length;
  war.cmd(island);
  // Opening takes some of the clock's time as well.
  war.bench(60 * 2);
  expect(done()).toBe(0);
  war.bench(60 * 2.5);
  expect(done()).toBe(1);

  war.cmd({ ...island, id: 2 });
  war.bench(60);
  war.cmd({ op: 'skipIntro' });
  war.bench(1);
  expect(done()).toBe(2);

  war.cmd({ ...island, id: 3, replayed: true });
  war.bench(60 * 4.5);
  expect(done()).toBe(2);

  // The result finds everybody ashore.
  war.cmd({ ...island, id: 4 });
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(2);
  expect(done()).toBe(3);

  // Nobody waits for boats where no ship brings any.
  war.cmd({ ...island, id: 5, navy: {} });
  war.bench(2);
  expect(done()).toBe(4);
  expect(errors).toEqual([]);
});

test('squads come ashore with the boat that carries them; without a ship nobody lands', () => {
  const { naval, tell: say, pass } = testFleet();
  const crews = Array.from({ length: 7 }, (_, i) => [{ id: `a${i}`, color: null }]);
  const bomb = { ships: [], targets: [], seconds: 5 };
  const plan = { beachX: -12, halfZ: 9, bomb, land: { boats: 3, crews, seconds: 4 } };
  expect(naval.landing(plan)).toBeNull();
  say({ id: 's1', side: 'a', pos: [3, 1] });
  const { landAt, total } = naval.landing(plan)!;
  const at = crews.map(([one]) => landAt.get(one!.id)!);
  expect([at[3], at[6], at[4], at[5]]).toEqual([at[0], at[0], at[1], at[2]]);
  expect(at[0]).toBeLessThan(at[1]!);
  expect([at[0], total]).toEqual([4.6 + 3.1, expect.closeTo(8.9)]);
  const drawn = () => naval.group.children.filter(({ visible }) => visible).length;
  pass(5);
  const rowing = drawn();
  naval.cancelLanding();
  pass(0.05);
  expect(drawn()).toBeLessThan(rowing);

  // Whoever defends the island sees them come as well.
  const foes = testFleet({ isOurs: ({ side }) => side === 'b' });
  foes.tell({ id: 's1', side: 'a', pos: [3, 1] });
  expect(foes.naval.landing(plan)?.landAt.size).toBe(7);
});

test('plates tell losses when the ball has landed, and gains at once', () => {
  const plate = newPlate(1000, 0);
  tell(plate, 700, 1, 0.1);
  tell(plate, 700, 1.5, 0.1);
  expect(plate.shown).toBe(1000);
  tell(plate, 700, 1.7, 0.1);
  expect(plate.shown).toBe(880);
  for (let t = 1.8; t < 6; t += 0.1) tell(plate, 700, t, 0.1);
  expect(plate.shown).toBe(700);
  tell(plate, 800, 6, 0.1);
  expect(plate.shown).toBe(800);
});

test.each([
  [6, 0.055, true],
  [3, 0.15, false],
])('%i plates of a line, %d of the screen apart, are too many: %s', (count, apart, crowded) => {
  const high = 0.044;
  const plates = Array.from({ length: count }, (_, i) =>
    Object.assign(newPlate(100, 0), { x: i * apart, y: -0.003 * i, hull: -0.05 }),
  );
  makeRoom(plates, high);
  expect(isCrowded(plates, high, false)).toBe(crowded);
});

test('eight ships a side with their crews and plates cost few calls, and leave nothing behind', () => {
  const { war, el } = enter();
  war.setQuality('medium');
  const kinds = ['flagship', 'warship', 'warship', 'ballista_ship', 'skiff', 'galleon', 'warship', 'skiff'];
  const ships = ['a', 'b'].flatMap((side) =>
    kinds.map((kind, x) => ({ id: `${side}${x}`, side, kind, hp: 500, hpMax: 500, pos: [x, side === 'a' ? 3 : 9] })),
  );
  const hits = ships.map(({ id }) => ({ kind: 'broadside', ship: id, target: id.startsWith('a') ? 'b1' : 'a1' }));
  const { info } = peekRenderer(el)!;
  const fight = () => {
    war.cmd({ ...island, field: { terrain: 'sea' }, navy: null, ships });
    war.cmd({ op: 'step', n: 1, events: hits });
    war.bench(30);
    expect(info.render.calls).toBeLessThanOrEqual(90);
    war.cmd({ op: 'aftermath', winner: 'a' });
    war.bench(2);
    return { ...info.memory };
  };
  const first = fight();
  fight();
  expect(fight()).toEqual(first);
});
