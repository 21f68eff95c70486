/*
 * Plays events on a small test fleet and checks what comes of them: the action handed back to the
 * battle, the state of the ships, or what is drawn. Raw events go through `readStep` first, so its
 * reading is tested along with the playing. Time moves only by `pass`, so whatever is updated per
 * frame needs a call of it before it can be checked. Most tests start from the same two ships, one
 * on each side.
 */
import type { InstancedMesh } from 'three';
import { expect, test, vi } from 'vitest';
import { readStep } from '../door/step.ts';
import { placeOf, testFleet } from './test-fleet.ts';

/**
 * Wraps one raw event in a step; a step or event that the reader drops makes the test throw here.
 */
const event = (value: Record<string, unknown>) => readStep({ n: 1, events: [value] })!.events[0]!;

/**
 * The ships differ on purpose: the first is told without `hp` and `heading`, the second with both.
 * The tests on damage and on turning rest on that. Events are played at time 1.
 */
function battle() {
  const fleet = testFleet();
  fleet.tell(
    { id: 's1', side: 'a', kind: 'warship', hpMax: 1000, pos: [2, 4], units: ['a1', 'a2'] },
    { id: 's2', side: 'b', kind: 'warship', hp: 900, hpMax: 1000, pos: [2, 9], heading: 0, units: ['b1'] },
  );
  fleet.pass(0.1);
  return { ...fleet, play: (value: Record<string, unknown>) => fleet.naval.event(event(value), 1) };
}

// Of 20 guns told 6 are left, the limit for low quality, and with no hits told half of them hit,
// so 3. Hits never exceed the guns: 20 become 5. A volley that names no squads takes the whole
// army of each ship.
test('what events ask of the battle', () => {
  const { play } = battle();
  const ends = { ship: 's1', target: 's2' };
  for (const [told, asked] of [
    [{ kind: 'broadside', ...ends, guns: 20 }, { broadside: { ...ends, guns: 6, hits: 3 } }],
    [{ kind: 'broadside', ...ends, guns: 5, hits: 20 }, { broadside: { ...ends, guns: 5, hits: 5 } }],
    [{ kind: 'broadside', ship: 's1', target: 'nobody' }, null],
    [{ kind: 'volley', ...ends }, { volley: { from: ['a1', 'a2'], to: ['b1'] } }],
    [{ kind: 'volley', ...ends, from: 'a2', to: 'b1' }, { volley: { from: ['a2'], to: ['b1'] } }],
    [{ kind: 'shipHit', ship: 's2', cause: 'ram', dmg: 9 }, { shake: 0.18 }],
    [{ kind: 'overboard', ship: 's1', unit: 'a1', lost: 2 }, { overboard: { unit: 'a1', lost: 2 } }],
  ])
    expect(play(told!), JSON.stringify(told)).toEqual(asked);
});

// The first ship has no `hp` told, so 40 and 10 come off its 1000. The second one was told 900 and
// keeps it.
test('events take hit points only from ships whose own the server never tells', () => {
  const { play, carrier } = battle();
  for (const ship of ['s1', 's2']) {
    play({ kind: 'shipHit', ship, cause: 'cannon', dmg: 40 });
    play({ kind: 'fire', ship, dmg: 10 });
  }
  const [own, foe] = [carrier('a1'), carrier('b1')];
  expect([own.hp, foe.hp, own.burning]).toEqual([950, 900, true]);
  // A step of the same fire, and its end.
  for (const [told, burning] of [
    [{ dmg: 10 }, true],
    [{}, false],
  ] as const) {
    // Damage outweighs `start: false`: the fire goes out only when the event brings none.
    play({ kind: 'fire', ship: 's1', start: false, ...told });
    expect(own.burning).toBe(burning);
  }
});

test('a friend’s ship is of the own side, but somebody else’s', () => {
  const told = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText');
  // Gives for each ship whether it is ours and mine, and the words drawn about the sinking.
  const seen = (spectator: boolean) => {
    const { naval, tell, pass, carrier } = testFleet({ spectator: () => spectator });
    tell(
      { id: 's1', side: 'a', mine: true, pos: [2, 4], units: ['a1'] },
      { id: 's2', side: 'a', mine: false, pos: [5, 4], units: ['a2'] },
      { id: 's3', side: 'b', pos: [2, 9], units: ['b1'] },
    );
    // Forgets what was drawn while the fleet was set up.
    told.mockClear();
    naval.event(event({ kind: 'shipSunk', ship: 's2' }), 0);
    pass(0.1);
    // A set is made of these below, so it does not matter how often the same words are drawn.
    const words = told.mock.calls.map(([word]) => word).filter((word) => word.includes('沉'));
    return [...['a1', 'a2', 'b1'].map((id) => [carrier(id).ours, carrier(id).mine]), new Set(words)];
  };
  expect(seen(false)).toEqual([[true, true], [true, false], [false, false], new Set(['我方战船沉没'])]);
  // A spectator owns no ship, not even the one told as `mine`, and reads the neutral words
  // although a ship of side a sank.
  expect(seen(true)).toEqual([[true, false], [true, false], [false, false], new Set(['击沉！'])]);
  told.mockRestore();
});

// With a unit only that squad crosses. Without one the whole army does, including `a2`, which had
// come aboard just before, and it lines up behind those already there.
test('boarders go over with everybody, or alone', () => {
  const { play, naval, carrier } = battle();
  expect(play({ kind: 'board', from: 's1', to: 's2', unit: 'a2' })).toEqual({ board: { units: ['a2'] } });
  expect(naval.shipOf('a2')!.d.id).toBe('s2');
  expect(play({ kind: 'board', from: 's2', to: 's1' })).toEqual({ board: { units: ['b1', 'a2'] } });
  expect(carrier('a1').army).toEqual(['a1', 'b1', 'a2']);
});

test('guns that face the target fire, each from its own port, and ships without a heading turn their side', () => {
  const { naval, carrier, play } = battle();
  const target = placeOf(2, 9);
  const ports = naval.guns('s2', placeOf(2, 4), 3, 1);
  expect(new Set(ports.map(({ p }) => p.toArray().join())).size).toBe(3);
  // The enemy lies at −x of ship 2, whose bow looks along z: all its balls leave on that side.
  for (const { p } of ports) expect(p.x).toBeLessThan(target.x);
  // Asked for one at a time by number, the guns must still not share a port.
  const singles = [0, 1, 2].map((gun) => naval.guns('s2', placeOf(2, 4), 1, 1, gun)[0]!.p.toArray().join());
  expect(new Set(singles).size).toBe(3);
  // A ship with a heading is not turned by firing, so it has no aim; only the time of the shot is
  // kept.
  expect([carrier('b1').aim, carrier('b1').firedAt]).toEqual([null, 1]);
  // Asking for no guns gives no ports, but still turns the ship, as the next check shows.
  expect(naval.guns('s1', target, 0, 1)).toEqual([]);
  // The target lies along x, so the bow must look along z. Either way will do, hence the absolute
  // value.
  expect(Math.abs(Math.cos(carrier('a1').aim!))).toBeCloseTo(1);
  play({ kind: 'shipSunk', ship: 's1' });
  expect(naval.guns('s1', target, 3, 1)).toEqual([]);
});

test('after the battle the losers that still float hang out white flags', () => {
  const { naval, tell, play, pass } = battle();
  tell({ id: 's3', side: 'b', pos: [5, 9] }, { id: 's4', side: 'b', pos: [7, 9] });
  play({ kind: 'shipSunk', ship: 's4' });
  const flags = naval.group.getObjectByName('white flags') as InstancedMesh;
  // Without a winner nobody has lost, so no flag is shown.
  naval.aftermath(null);
  pass(0.1);
  expect(flags.count).toBe(0);
  // Told twice, the flags must not double: `s2` and `s3` get one each, and `s4` has sunk.
  for (const _ of [1, 2]) naval.aftermath('a');
  pass(0.1);
  expect(flags.count).toBe(2);
  naval.clear();
  pass(0.1);
  expect(flags.count).toBe(0);
});
