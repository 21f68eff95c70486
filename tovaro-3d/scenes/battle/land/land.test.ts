/*
 * Drives the land layer through small battles and judges it by what hangs under the scene's root.
 * `siege` builds a grid, buildings, squads and a context whose effects mostly do nothing, then
 * creates the layer and opens it. Its `play` passes one step in and draws a frame nine seconds on,
 * and `shown` counts what is visible, so that the tests can compare counts before and after. They
 * change `units` and `builds` directly, because the context's maps hold the same objects.
 * Counters, the wedge and the choice of a hero are checked without a layer.
 */
import {
  type BufferGeometry,
  Group,
  type InstancedMesh,
  type Material,
  type Mesh,
  type Object3D,
  Vector2,
  Vector3,
} from 'three';
import { expect, test } from 'vitest';
import { createVfx } from '../../../art/war/effects/glow-particles.ts';
import { BattleClock } from '../clock.ts';
import type { BattleContext } from '../context.ts';
import { readOpen } from '../door/open.ts';
import { readStep } from '../door/step.ts';
import { cellPos, createGrid } from '../grid.ts';
import type { BuildingState, SquadState } from '../squad.ts';
import { heroOf } from './aftermath.ts';
import { counterOf } from './counters.ts';
import { createLand } from './land.ts';
import { slots } from './layouts.ts';

// The two directions are separate numbers, not reciprocals: archers do 1.5 to infantry, but
// infantry does 0.7 back, where 1 / 1.5 would be 0.67.
test('who counters whom', () => {
  expect(
    (
      [
        ['archer', 'infantry', 1.5],
        ['infantry', 'archer', 0.7],
        ['infantry', 'infantry', 1],
        ['ram', 'gate', 1.5],
        // Those who build are no prey.
        ['gate', 'ram', 1],
        ['constructor', 'archer', 1],
      ] as const
    ).map(([by, on]) => counterOf(by, on)),
  ).toEqual([1.5, 0.7, 1, 1.5, 1, 1]);
});

test('a wedge begins with its point', () => {
  // The second row holds two soldiers, half a step to each side: 0.5 * 1.05 * 0.32 = 0.168. It
  // stands 0.95 * 0.5 = 0.475 behind the first, at 0.25 - 0.475 = -0.225.
  const [first, second, third] = slots(12, 'wedge', 0.32, 0.5, 0.25);
  expect([first!.x, first!.z]).toEqual([0, 0.25]);
  for (const [spot, x] of [
    [second!, -0.168],
    [third!, 0.168],
  ] as const) {
    expect(spot.x).toBeCloseTo(x);
    expect(spot.z).toBeCloseTo(-0.225);
  }
});

/**
 * A fresh object with its own vectors for each soldier, since the vectors are mutable and must not
 * be shared.
 */
const soldier = () => ({ slot: 0, dieAt: null, spot: new Vector3(), scattered: new Vector3() });

/** A wall with a gate in the tenth row, and squads before it. */
function siege(more: Partial<BattleContext> = {}) {
  const [root, overlay, clock] = [new Group(), document.createElement('div'), new BattleClock()];
  // Rows count from 0, so the tenth is row 9.
  const grid = { ...createGrid(), terrain: 'siege', siege: true, wallRow: 9 };
  // `x` is the leftmost cell and `pos` the middle of the whole width: a gate at 3 that is 2 wide
  // has its middle at 3.5.
  const building = (id: string, kind: string, x: number, w: number) =>
    ({
      id,
      kind,
      side: 'b',
      lv: 2,
      w,
      hp: 100,
      hpMax: 100,
      look: 'ok',
      shake: 0,
      record: { pos: [x, 9] },
      pos: cellPos(grid, x + (w - 1) / 2, 9),
    }) as unknown as BuildingState;
  // Together they fill columns 0 to 7 without a gap. Tests pick them by position, so the order has
  // to stay wall, gate, wall.
  const builds = [building('w1', 'wall', 0, 3), building('g', 'gate', 3, 2), building('w2', 'wall', 5, 3)];
  const squad = (id: string, side: string, more: object = {}) =>
    ({
      id,
      side,
      kind: 'infantry',
      men: 40,
      soldiers: Array.from({ length: 9 }, soldier),
      machine: false,
      to: new Vector2(3, 5),
      cur: new Vector2(3, 5),
      placed: true,
      state: 'idle',
      teamColor: 0xff0000,
      ...more,
    }) as unknown as SquadState;
  const units = [squad('a1', 'a'), squad('b1', 'b')];
  const vfx = createVfx(root, 'low');
  // `more` is spread in last, so a test can replace any entry, as the camera test does.
  const ctx: Partial<BattleContext> = {
    root,
    overlay,
    units: new Map(units.map((u) => [u.id, u])),
    builds: new Map(builds.map((b) => [b.id, b])),

    tier: () => 'low',
    low: () => true,
    vfx: () => vfx,
    now: () => clock.now,
    rnd: Math.random,
    spectator: () => false,
    cellPos: (x, y) => cellPos(grid, x, y),
    unitWorld: ({ cur }) => cellPos(grid, cur.x, cur.y),
    isOurs: ({ side }) => side === 'a',
    mySide: () => 'a',
    sideName: (side) => side,
    nameOf: String,
    wallRow: () => 9,
    posOf: () => null,
    camFree: () => false,
    later: (at, act) => clock.later(at, act),
    floatText() {},
    sfx() {},
    shake() {},
    hitStop() {},
    hitUnit() {},
    hudOff() {},
    camHero() {},
    camTo() {},
    ...more,
  };
  const land = createLand(ctx as BattleContext);
  const open = readOpen({ mySide: 'a', field: { terrain: 'siege' }, units: [] });
  land.open(open);
  /** What is in the picture: meshes and instances. */
  const shown = () => {
    let count = 0;
    root.traverseVisible((one: Object3D) => {
      const mesh = one as InstancedMesh;
      // An instanced mesh is a mesh as well, but counts once for each instance in use; an empty
      // pool therefore adds nothing.
      if (mesh.isMesh || (one as { isSprite?: boolean }).isSprite) count += mesh.isInstancedMesh ? mesh.count : 1;
    });
    return count;
  };
  const play = (step: object) => {
    const t = clock.now;
    land.step(readStep({ n: 1, ...step })!, t, 1);
    // The clock runs before the frame is drawn, so that acts put off through `later` can have
    // their effect on the picture.
    clock.run(t + 9, (act) => act());
    land.frame(t + 9, 0.05);
  };
  return { land, open, units, builds, shown, play, root };
}

test('a wall shows what it has lost, and the next battle begins clean', () => {
  const { land, open, builds, shown, play, root } = siege();
  land.frame(0, 0);
  const [wall] = builds;
  const calm = shown();
  // A loss of 11 out of 100 stays below the share of 0.12 that leaves a scar. At 87 the loss is
  // 13, still measured from full strength because 89 left no scar.
  wall!.hp = 89;
  play({});
  expect(shown()).toBe(calm);
  wall!.hp = 87;
  play({});
  expect(shown()).toBeGreaterThan(calm);
  play({
    events: [
      ...[
        { kind: 'ladderSet', x: 1 },
        { kind: 'climbWall', x: 1 },
        { kind: 'ignite', id: 'w2' },
      ],
      ...[
        { kind: 'gateBroken', id: 'g' },
        { kind: 'wallBreach', id: 'w2' },
      ],
    ],
  });
  land.stoneHit(new Vector3(), null, true);
  land.aftermath('a');
  const after = shown();
  // A shape without the colours that its material asks for is black.
  root.traverse((one) => {
    const { material, geometry } = one as Mesh<BufferGeometry, Material>;
    if (material?.vertexColors) expect(geometry.hasAttribute('color')).toBe(true);
  });
  // Renewing must keep the rubble, the marks and the aftermath, so the count may not change. Only
  // opening again brings back the calm picture.
  land.renew();
  land.frame(0, 0);
  expect(shown()).toBe(after);
  land.open(open);
  land.frame(0, 0);
  expect(after).toBeGreaterThan(calm + 50);
  expect(shown()).toBe(calm);
  land.dispose();
  expect(root.getObjectByName('land')).toBeUndefined();
});

test('what was marked on a wall falls with it, in soft dust on the low tier, too', () => {
  const { land, builds, play, root } = siege();
  const marks = () => {
    let count = 0;
    root.traverse((one: Object3D) => {
      const { isInstancedMesh, geometry, instanceMatrix, count: used } = one as InstancedMesh;
      if (!isInstancedMesh || !geometry.hasAttribute('aFrame')) return;
      // Each instance has 16 numbers, and the first three are its scaled x axis. All zeros there
      // mean an instance without any width, which is no mark.
      for (let i = 0; i < used; i++) if (instanceMatrix.array.slice(16 * i, 16 * i + 3).some(Boolean)) count++;
    });
    return count;
  };
  const [wall, , other] = builds;
  // Losing half at once is still one scar for each wall, hence two marks.
  wall!.hp = other!.hp = 50;
  play({});
  expect(marks()).toBe(2);
  wall!.look = 'broken';
  // The look has to be set first, since `crumble` reads it to decide whether the marks go. Only
  // the first wall's mark may vanish.
  land.damaged(wall!);
  expect(marks()).toBe(1);
  land.frame(9.1, 0.1);
  // The fall asks for 14 puffs of dust, and more than ten of them must be drawn a moment later.
  expect((root.getObjectByName('land:puffs') as Mesh).geometry.drawRange.count).toBeGreaterThan(10);
  land.dispose();
});

test('an engine with a ladder brings its own', () => {
  const added = ['infantry', 'ladder'].map((kind) => {
    const { land, units, shown, play } = siege();
    Object.assign(units[0]!, { kind });
    // An empty step comes first, so that both counts are taken after a step and the difference is
    // the ladder alone.
    play({});
    const before = shown();
    play({ events: [{ kind: 'ladderSet', id: 'a1', x: 1, y: 9 }] });
    const after = shown();
    land.dispose();
    return after - before;
  });
  expect(added).toEqual([1, 0]);
});

test('a gate lies before its house while it is broken', () => {
  const { land, builds, root } = siege();
  const gate = builds[1]!;
  const lying = (look: BuildingState['look']) => {
    gate.look = look;
    land.damaged(gate);
    land.frame(0, 0);
    let leaves = 0;
    root.getObjectByName('land')!.traverse(({ rotation, scale }) => {
      // The fallen leaves are told from everything else in the group by their order of rotation
      // and their height.
      if (rotation.order === 'YXZ' && scale.y > 1) leaves++;
    });
    return leaves;
  };
  // One layer goes through all four looks, so this also shows that a mended gate takes its leaves
  // away and can lose them again.
  expect((['damaged', 'broken', 'ok', 'broken'] as const).map(lying)).toEqual([0, 2, 0, 2]);
  land.dispose();
});

test('guards leave their places to squads', () => {
  const { land, units, shown } = siege();
  land.frame(0, 0);
  const all = shown();
  // The defenders' squad steps onto a cell of the first wall, and exactly one guard must make
  // room.
  units[1]!.cur.set(1, 9);
  land.frame(0, 0);
  expect(shown()).toBe(all - 1);
  land.dispose();
});

test.each([
  ['a', -1],
  ['b', 1],
] as const)('whoever watches from side %s sees a wall from before it', (side, way) => {
  const looks: number[] = [];
  const { land, play } = siege({
    mySide: () => side,
    camFree: () => true,
    // Only the sign of the angle is kept: it tells on which side of the wall the camera stands.
    // One entry in the list also means that the camera moved just once.
    camTo: (_, { az }) => void looks.push(Math.sign(az)),
  });
  play({ events: [{ kind: 'gateBroken', id: 'g' }] });
  expect(looks).toEqual([way]);
  land.dispose();
});

test('after the battle the camera follows a winner, a pet before its troops', () => {
  const one = (id: string, side: string, kind = 'infantry') => ({
    id,
    side,
    kind,
    led: true,
    dead: false,
    gone: false,
  });
  const units = [one('a-men', 'a'), one('a-pet', 'a', 'commander'), one('b-men', 'b'), one('b-pet', 'b', 'commander')];
  // `without` takes one squad out, to show that the winner's troops are followed when its pet is
  // missing. Without a winner, our own pet is chosen.
  const hero = (winner: 'a' | 'b' | null, watching = false, without = '') => {
    const all = new Map(units.filter(({ id }) => id !== without).map((u) => [u.id, u as unknown as SquadState]));
    const ctx = { units: all, isOurs: ({ side }: { side: string }) => side === 'a', spectator: () => watching };
    return heroOf({ ctx: ctx as unknown as BattleContext }, winner)?.id;
  };
  expect([hero('a'), hero('b'), hero('b', false, 'b-pet'), hero('b', true), hero(null)]).toEqual([
    ...['a-pet', 'b-pet', 'b-men', 'b-pet', 'a-pet'],
  ]);
});
