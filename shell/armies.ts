/** Armies for the view: what a server would send of marches, camps and rebels. */

import type { Stage } from './situations.ts';
import { LEGIONS, ME, MY_NAME, PET_NAMES } from './town/names.ts';
import type { Spot, Town } from './town/records.ts';
import { lengthOf, Ways } from './town/ways.ts';

/** Tiles in a second. */
const PACE = 1.1;

const LOOKS = [
  { form: 'dragon', color: 'red', gear: { weapon: 'rare' } },
  { form: 'sprite', color: 'blue', gear: { weapon: 'epic', shield: 'fine' } },
  { form: 'sprite', color: 'gold', ride: 'elephant' },
  { form: 'dragon', color: 'green' },
];

const UNITS = ['infantry', 'archer', 'cavalry_horse', 'cavalry_elephant', 'catapult', 'recruit', 'ram', 'engineer'];

function way(town: Town, from: Spot, to: Spot): Spot[] {
  const ways = new Ways(town);
  return ways.find(ways.near(from)!, ways.near(to)!)!;
}

/** A march whose head has come some tiles along its path. */
function march(stage: Stage, i: number, path: Spot[], come: number, more: object = {}): object {
  const now = stage.host.now();
  const legion = LEGIONS[i % LEGIONS.length]!;
  const name = PET_NAMES[(3 * i) % PET_NAMES.length]!;
  return {
    id: `march-${i}`,
    kind: UNITS[i % UNITS.length],
    level: 1 + (i % 3),
    men: 80,
    menMax: 100,
    owner: { key: `army-${i}`, petName: name, legion },
    general: { name, look: LOOKS[i % LOOKS.length] },
    dir: 'out',
    path,
    departAt: now - (1000 * come) / PACE,
    arriveAt: now + (1000 * (lengthOf(path) - come)) / PACE,
    ...more,
  };
}

/** At once, so that the view gets to know who will march, and anew when the picture stands. */
function begin({ after }: Stage, act: () => void): void {
  act();
  after(0, act);
}

const mine = { mine: true, ownerName: MY_NAME, leaderKey: ME, battleId: 'battle' };

/** The own armies leave the town through its western gate. */
export function leaveTown(stage: Stage): void {
  const { host, town } = stage;
  const path = way(town, { x: 72, y: 85 }, { x: 2, y: 78 });
  begin(stage, () => {
    const army = (i: number, kind: string) =>
      march(stage, i, path, 28, { ...mine, kind, owner: { key: ME, legion: LEGIONS[0] } });
    host.call('marches', { marches: [army(0, 'cavalry_horse'), army(4, 'infantry'), army(8, 'catapult')] });
    host.call('camera', { cmd: 'followMarch', close: true });
  });
}

/** What a lost battle has left of an army comes home, and behind it one that has won. */
export function comeHome(stage: Stage): void {
  const { host, town } = stage;
  const path = way(town, { x: 2, y: 78 }, { x: 72, y: 85 });
  begin(stage, () => {
    const beaten = { dir: 'back', result: 'lose', men: 30, wounded: 45, kind: 'infantry', general: { color: 'blue' } };
    const proud = { dir: 'back', result: 'win', loot: { rice: 200 }, kind: 'cavalry_horse' };
    host.call('marches', [march(stage, 2, path, 30, beaten), march(stage, 6, path, 12, proud)]);
    host.call('camera', { cmd: 'followMarch', marchId: 'march-2', close: true });
  });
}

const CAMP: Spot = { x: 24, y: 44 };

/** Rebels in a clearing fight, lose and run, again and again. */
export function routRebels({ host, after }: Stage): void {
  const units = [
    { kind: 'infantry', men: 60 },
    { kind: 'archer', men: 40 },
  ];
  for (let i = 0; i < 20; i++) {
    const camp = (state: string) => ({ camps: [{ id: `rebels-${i}`, ...CAMP, level: 2 + 2 * (i % 5), units, state }] });
    after(9 * i, () => host.call('wild', camp('quiet')));
    after(9 * i + 3, () => host.call('wild', camp('fighting')));
    after(9 * i + 6, () => host.call('wild', camp('routed')));
  }
}

/** Armies of two legions camp in a clearing, and a pet fights nearby. */
export function campInField(stage: Stage): void {
  const { host } = stage;
  const army = (i: number, kind: string, x: number) => ({
    armyId: `field-${i}`,
    kind,
    x,
    y: 42 + 4 * i,
    level: 1 + i,
    men: 60,
    menMax: 100,
    mine: i === 0,
    ownerName: PET_NAMES[i],
    owner: { key: `field-${i}`, look: LOOKS[i], legion: LEGIONS[i] },
  });
  begin(stage, () => {
    const field = [army(0, 'infantry', 20), army(1, 'catapult', 29)];
    host.call('marches', { marches: [], field, battling: [{ leaderKey: 'x', petName: 'Momo', x: 21, y: 50 }] });
  });
}

/** Twenty columns of six legions on the streets around the square. */
export function fillStreets(stage: Stage): void {
  const { host, town } = stage;
  const ends = [
    { x: 48, y: 85 },
    { x: 128, y: 85 },
    { x: 88, y: 45 },
    { x: 88, y: 126 },
  ];
  begin(stage, () => {
    const marches = Array.from({ length: 20 }, (_, i) => {
      const path = way(
        town,
        ends[i % 4]!,
        ends[(i + 1 + (i >> 2)) % 4 === i % 4 ? (i + 1) % 4 : (i + 1 + (i >> 2)) % 4]!,
      );
      return march(stage, i, path, 12 + 2.2 * i);
    });
    host.call('marches', { marches });
  });
}
