import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { drawNothing } from '../../../core/test-drawing.ts';
import { touchPinch, touchTap } from '../../../core/test-touch.ts';
import type { WarScene } from '../api.ts';
import { cellPos } from '../grid.ts';
import { unitWorld } from '../places.ts';
import type { BattleState } from '../state.ts';
import { squadAt, testBattle } from '../test-battle.ts';

drawNothing();

type Answer = Record<string, unknown> & { type: string };

let war: WarScene;
let s: BattleState;
let answers: Answer[] = [];

afterEach(async () => {
  war.dispose();
  answers = [];
  document.body.replaceChildren();
  await page.viewport(390, 844);
});

const commander = (name: string) => ({
  kind: 'commander',
  general: { name, color: 'gold' },
  commander: { design: 'puff', rage: 100 },
});

const pixelOf = (x: number, y: number): [number, number] => {
  const at = s.root.localToWorld(cellPos(s.grid, x, y)).project(s.camera);
  return [((at.x + 1) / 2) * s.el.clientWidth, ((1 - at.y) / 2) * s.el.clientHeight];
};

test.each([
  ['upright', 390, 844, 'a'],
  ['upright', 390, 844, 'b'],
  ['wide', 844, 390, 'a'],
] as const)('%s, %i × %i, side %s: a squad that is led stays in the picture, whoever casts', async (...held) => {
  const [, width, height, mySide] = held;
  await page.viewport(width, height);
  const [own, foe] = mySide === 'a' ? [4, 10] : [9, 3];
  const ahead = mySide === 'a' ? 1 : -1;
  const other = mySide === 'a' ? 'b' : 'a';
  const [me, pet, enemy] = [`${mySide}1`, `${mySide}2`, `${other}1`];
  const units = [
    squadAt(me, 1, own),
    squadAt(pet, 6, own - 3 * ahead, commander('Own')),
    squadAt(enemy, 6, foe, commander('Foe')),
  ];
  const onOut = (answer: Answer) => void answers.push(answer);
  ({ s, war } = testBattle({ mySide, stepMs: 1000, units }, { onOut }, `width:${width}px;height:${height}px`));
  war.bench(120);

  await touchTap(pixelOf(1, own));
  expect(answers).toContainEqual({ type: 'warSelect', unitId: me });
  war.bench(60);
  const [x, y] = [width / 2, height / 2];
  await touchPinch(
    [
      [x - 40, y],
      [x + 40, y],
    ],
    [
      [x - 55, y],
      [x + 55, y],
    ],
  );
  s.gestures!.stop();
  const seen = () => {
    const at = s.root.localToWorld(unitWorld(s, s.units.get(me)!)).project(s.camera);
    return Math.max(Math.abs(at.x), Math.abs(at.y));
  };
  for (const [n, cell] of [
    [2, own],
    [2, own + ahead],
    [1, own + ahead],
  ].entries()) {
    const casts = [pet, enemy].map((by, i) => ({ commander: by, skill: 'star', targets: [i ? pet : enemy] }));
    war.cmd({ n: 2 * n + 1, skills: casts });
    // In the middle of what would be the way to a close-up.
    war.bench(25);
    answers = [];
    await touchTap(pixelOf(cell[0]!, cell[1]!));
    expect(answers.filter(({ type }) => type === 'warMove')).toEqual([{ type: 'warMove', unitId: me, cell }]);
    for (let i = 0; i < 4; i++) {
      war.bench(20);
      expect(seen()).toBeLessThan(0.9);
    }
    war.cmd({ n: 2 * n + 2, units: [{ id: me, pos: cell }] });
    war.bench(70);
  }
});
