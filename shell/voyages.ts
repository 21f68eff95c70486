/** The host app's part on the sea chart: who sails there, as a server would tell it. */

import type { Stage } from './situations.ts';
import { PET_NAMES } from './town/names.ts';
import type { Task } from './town/people.ts';
import { iso, type Spot } from './town/records.ts';
import { lengthOf } from './town/ways.ts';
import { seaScene } from './town/wire.ts';

/** Tiles in a second, as slow boats and fleets go. */
const PACE = 2.2;

const PORT: Spot = { x: 584, y: 326 };

/** A stretch of a voyage of which a share is done; other ships' records call its times by other names. */
function voyage({ host, town }: Stage, from: Spot, to: Spot, done = 0) {
  const path = [...town.sea.router.route(from, to)];
  const ms = (1000 * lengthOf(path)) / PACE;
  const start = host.now() - done * ms;
  return { path, start: iso(start), end: iso(start + ms) };
}

function moving(stage: Stage, from: Spot, to: Spot, done = 0): Task {
  const { path, start, end } = voyage(stage, from, to, done);
  const way = path.map(({ x, y }): [number, number] => [x, y]);
  return { id: `sail-${from.x}-${to.x}`, kind: 'move', activity: 'sail', startedAt: start, endsAt: end, path: way };
}

/** The own boat lies before the port. */
export function sailOut({ host }: Stage): void {
  host.sail(PORT);
}

/** The own boat on its way to an island. */
export function cross(stage: Stage, to: Spot, done: number, ship = 'boat'): void {
  stage.host.sail(PORT, moving(stage, PORT, to, done), ship);
}

/** The own boat lies at a place of the chart. */
export const anchorAt =
  (x: number, y: number) =>
  ({ host }: Stage): void =>
    host.sail({ x, y });

/** The own pet gathers on an island, while its boat waits at the landing. */
export const landOn =
  (island: string, ship = 'boat') =>
  ({ host, town }: Stage): void => {
    const { boatX, boatY } = town.sea.islands.find(({ id }) => id === island)!.landing;
    const { x, y } = town.sea.nodes.find(({ region }) => region === `isle_${island}`)!;
    host.sail({ x: boatX, y: boatY });
    const { me } = host.people;
    Object.assign(me.pos, { x: x + 1, y: y + 1, sea: { mode: 'land', ship, boat: { x: boatX, y: boatY } } });
    const [startedAt, endsAt] = [iso(host.now()), iso(host.now() + 3_600_000)];
    me.task = { id: `gather-${island}`, kind: 'gather', activity: 'gather', startedAt, endsAt };
    host.pushMe();
  };

/** Boats of other pets around the port: under way, at their nets, and ashore on an island. */
export function crowd(stage: Stage, count = 12): void {
  const { host, town } = stage;
  const { fishingSpots, islands } = town.sea;
  const scene = seaScene(town);
  const pets = host.people.others.slice(0, count).map((pet, i) => {
    const ship = ['boat', 'big_ship', 'boat', 'galleon'][i % 4]!;
    const spot = fishingSpots[i % 4]!;
    const [turn, away] = [2.4 * i, 5 + 0.35 * i];
    const beside = { x: Math.round(spot.x + away * Math.cos(turn)), y: Math.round(spot.y + away * Math.sin(turn)) };
    const { startedAt, endsAt } = { startedAt: iso(host.now() - 1000 * i), endsAt: iso(host.now() + 3_600_000) };
    const own = { ...pet, petName: PET_NAMES[i % PET_NAMES.length], task: null as Task | null };
    if (i % 5 === 4) {
      const { landing } = islands[1]!;
      const sea = { mode: 'land', ship, boat: { x: landing.boatX, y: landing.boatY + i - 4 } };
      return { ...own, pos: { x: landing.x - 2, y: landing.y + (i % 3), scene, inside: null, sea } };
    }
    const task =
      i % 3 === 0
        ? moving(stage, { x: PORT.x - 3 * i, y: PORT.y + i }, beside, 0.15)
        : { id: `net-${i}`, kind: 'gather', activity: 'sea_fish', startedAt, endsAt };
    return { ...own, task, pos: { ...beside, scene, inside: null, sea: { mode: 'sail', ship } } };
  });
  host.call('pets', { serverNow: iso(host.now()), scene, pets });
}

/** The cargo ship comes in, unloads and leaves again, while fishing boats go about their work. */
export function trade(stage: Stage, state: 'arriving' | 'docked'): void {
  const { host, town, after } = stage;
  const berth = town.sea.port.berths.find(({ kind }) => kind === 'cargo')!;
  const out = { x: 420, y: 330 };
  const tell = (now: string) => {
    const { path, start, end } = voyage(stage, out, berth, 0.93);
    const [arriveAt, departAt] = [iso(host.now() - 600_000), iso(host.now() + 900_000)];
    const cargo = { id: 'cargo-1', kind: 'cargo', berthId: berth.id, x: berth.x, y: berth.y, heading: 0, state: now };
    const ship = now === 'docked' ? { ...cargo, arriveAt, departAt } : { ...cargo, path, legStart: start, legEnd: end };
    const fishers = town.sea.fishingSpots.slice(0, 4).map(({ x, y }, i) => {
      const fisher = { id: `fisher-${i}`, kind: 'npc_fisher', name: `แม่ย่านาง ${i + 1}` };
      return { ...fisher, x, y, state: 'fishing', legStart: arriveAt };
    });
    const info = { inPort: now === 'docked', nextArriveAt: end, everyMinutes: 180, stayMinutes: 30 };
    host.call('seaShips', { serverNow: iso(host.now()), ships: [ship, ...fishers], cargo: info });
  };
  tell(state);
  if (state === 'arriving') after(12, () => tell('docked'));
}

/** Pirates cross the own fleet's course. */
export function fleets(stage: Stage): void {
  const { host } = stage;
  const raid = voyage(stage, { x: 500, y: 345 }, { x: 590, y: 345 }, 0.45);
  const lair = { x: 520, y: 330 };
  host.call('seaPirates', {
    serverNow: iso(host.now()),
    fleets: [
      {
        id: 'black-sail',
        name: { zh: '黑帆', en: 'Black Sail', th: 'ใบเรือดำ' },
        level: 3,
        ...lair,
        ships: [{ kind: 'pirate_brig' }, { kind: 'skiff' }, { kind: 'pirate_sloop' }],
        path: raid.path,
        legStart: raid.start,
        legEnd: raid.end,
      },
      { id: 'moored', name: 'Red Tide', level: 1, ...lair, ships: [{ kind: 'pirate_sloop' }], heading: 45 },
    ],
  });
  const { path, start, end } = voyage(stage, PORT, { x: 500, y: 330 }, 0.3);
  host.call('navy', {
    fleet: { state: 'sailing', at: PORT, sail: { path, departAt: start, arriveAt: end }, formation: 'wedge' },
    ships: [{ kind: 'flagship' }, { kind: 'warship' }, { kind: 'skiff' }],
  });
}
