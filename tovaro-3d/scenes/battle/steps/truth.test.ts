import { afterEach, expect, test } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import { MinStd } from '../../../core/random.ts';
import { drawNothing } from '../../../core/test-drawing.ts';
import type { WarScene } from '../api.ts';
import { testBattle } from '../test-battle.ts';

drawNothing();

type Pair = [x: number, y: number];

interface Squad {
  id: string;
  pos: Pair;
  state: string;
  target: string | null;
  manual: boolean;
  stance: string;
  goal: Pair | null;
  hp: number;
  men: number;
}

const ALL = ['a1', 'a2', 'a3', 'a4', 'b1', 'b2', 'b3', 'b4'];
const PET = { name: 'Nok', color: 'gold' };

/** A server that keeps the whole truth, and tells of it only what has changed. */
function createServer(seed: number) {
  const dice = new MinStd(seed);
  const int = (n: number) => Math.floor(n * dice.unit());
  const cell = (): Pair => [int(8), int(14)];
  const field = new Map<string, Squad>();
  const told = new Map<string, Outside>();
  let n = 0;

  const enter = (id: string): Squad => {
    const rest = { target: null, manual: false, stance: 'auto', goal: null };
    const squad = { id, pos: cell(), state: 'idle', ...rest, hp: 100, men: 20 };
    field.set(id, squad);
    return squad;
  };
  const record = (squad: Squad): Outside => {
    told.set(squad.id, structuredClone({ ...squad }));
    // One of them is led by a pet, which comes and goes with it.
    const pet = squad.id === 'a1' && { general: PET };
    return { ...squad, side: squad.id[0], kind: 'infantry', hpMax: 100, menMax: 20, ...pet };
  };
  const changes = (squad: Squad): Outside[] => {
    const before = told.get(squad.id)!;
    const fresh = Object.entries(squad).filter(([name, is]) => JSON.stringify(before[name]) !== JSON.stringify(is));
    told.set(squad.id, structuredClone({ ...squad }));
    return fresh.length > 0 ? [{ id: squad.id, ...Object.fromEntries(fresh) }] : [];
  };

  const ACTS: readonly ((squad: Squad, leave: string[]) => void)[] = [
    (squad) => Object.assign(squad, { pos: cell(), state: 'move', target: null }),
    (squad) => Object.assign(squad, { state: 'fight', target: squad.id[0] === 'a' ? 'b1' : 'a1' }),
    (squad) => Object.assign(squad, { state: 'idle', target: null }),
    (squad) => Object.assign(squad, { state: 'rout', target: null }),
    (squad) => Object.assign(squad, { hp: Math.min(100, squad.hp + 30), men: Math.min(20, squad.men + 6) }),
    (squad) => {
      squad.hp = Math.max(0, squad.hp - 40);
      squad.men = Math.round(squad.hp / 5);
      if (squad.hp === 0) squad.state = 'dead';
    },
    ({ id }, leave) => {
      leave.push(id);
      field.delete(id);
    },
  ];

  return {
    int,
    cell,
    field,
    open: () => ALL.map((id) => record(enter(id))),
    obey(id: string, order: string, goal: Pair) {
      const squad = field.get(id);
      if (!squad || squad.state === 'rout' || squad.state === 'dead') return;
      const led = { manual: true, stance: order, goal: null };
      if (order === 'move') Object.assign(squad, { ...led, goal, pos: goal, state: 'move', target: null });
      else if (order === 'hold') Object.assign(squad, { ...led, state: 'idle' });
      else Object.assign(squad, { manual: false, stance: 'auto', goal: null });
    },
    /** So many things happen, and their step is told. */
    step(acts: number): Outside {
      const leave: string[] = [];
      const join: Outside[] = [];
      for (let i = 0; i < acts; i++) {
        const id = ALL[int(ALL.length)]!;
        const squad = field.get(id);
        if (squad && squad.state !== 'dead') ACTS[int(ACTS.length)]!(squad, leave);
        else if (!leave.includes(id)) join.push(record(enter(id)));
      }
      return { n: ++n, leave, join, units: [...field.values()].flatMap(changes) };
    },
    rally() {
      for (const squad of field.values()) if (squad.state === 'rout') squad.state = 'idle';
    },
  };
}

let war: WarScene;
afterEach(() => {
  war.dispose();
  document.body.replaceChildren();
});

const STEP = { ms: 200, frames: 12 };

/** What the view has told last of everybody. */
let cards: Outside[] = [];

function begin(): void {
  const onOut = (answer: { type: string; units?: unknown }) => {
    if (answer.type === 'warUnits') cards = answer.units as Outside[];
  };
  ({ war } = testBattle({ units: [] }, { onOut }));
}

function openOf(server: ReturnType<typeof createServer>, seed: number): void {
  war.cmd({ op: 'open', id: seed, n: 0, mySide: 'a', phase: 'battle', stepMs: STEP.ms, units: server.open() });
}

function expectTruth(server: ReturnType<typeof createServer>, seed: number): void {
  const truth = [...server.field.values()].map(({ id, pos, state, manual, stance, goal, hp, men }) => {
    const dead = state === 'dead';
    return [id, dead ? { dead } : { dead, cell: pos, state, manual, stance, goal, hp, men }];
  });
  const view = cards.map(({ id, dead, cell, state, manual, stance, goal, hp, men }) => [
    id,
    dead ? { dead } : { dead, cell, state, manual, stance, goal, hp, men },
  ]);
  expect(Object.fromEntries(view), `battle ${seed}`).toEqual(Object.fromEntries(truth));
}

test.each([
  ['obeyed', true],
  ['refused', false],
] as const)('steps tell only of changes, orders are %s: squads end where the server has them', (_, obeys) => {
  begin();
  for (let seed = 1; seed <= 12; seed++) {
    const server = createServer(seed);
    openOf(server, seed);
    const play = (acts: number, before = STEP.frames) => {
      war.cmd(server.step(acts));
      war.bench(before);
    };
    for (let i = 0; i < 15; i++) {
      const before = server.int(STEP.frames);
      play(3, before);
      const [unitId, order, cell] = [`a${1 + server.int(4)}`, ['move', 'hold', 'auto'][server.int(3)]!, server.cell()];
      war.cmd({ op: 'order', unitId, order, cell });
      if (obeys) server.obey(unitId, order, cell);
      war.bench(STEP.frames - before);
    }
    server.rally();
    for (let i = 0; i < 5; i++) play(0);
    expectTruth(server, seed);
  }
});

test('the line is silent, then brings what was missed before, after or with the newest: nothing is lost', () => {
  begin();
  for (let seed = 1; seed <= 9; seed++) {
    const server = createServer(seed);
    openOf(server, seed);
    // Some are silent from the beginning.
    for (let i = 0; i < seed % 2; i++) war.cmd(server.step(3));
    const missed = Array.from({ length: 12 + server.int(10) }, () => {
      war.bench(STEP.frames);
      return server.step(2);
    });
    const newest = server.step(3);
    const lists = [[missed, [newest]], [[newest], missed], [[newest, ...missed]]][seed % 3]!;
    for (const steps of lists) {
      war.cmd({ op: 'step', steps });
      war.bench(STEP.frames);
    }
    server.rally();
    for (let i = 0; i < 14; i++) {
      war.cmd(server.step(0));
      war.bench(STEP.frames);
    }
    expectTruth(server, seed);
  }
});
