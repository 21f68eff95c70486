/** The situations that can be named in the address (`?situation=walk`) and chosen on the page. */

import { campInField, comeHome, fillStreets, leaveTown, routRebels } from './armies.ts';
import { deploy, join, playDemo } from './battles.ts';
import { trade } from './caravans.ts';
import { furnish, furnishSlots } from './furnishing.ts';
import { openFullHome, openHome } from './homes.ts';
import type { Host } from './host.ts';
import { type Lane, type Rite, stroll, worship } from './outings.ts';
import { showRooms } from './rooms.ts';
import { iso, type Spot, type Town } from './town/records.ts';
import type { TownSize } from './town/town.ts';
import { anchorAt, cross, crowd, fleets, landOn, sailOut, trade as tradeAtSea } from './voyages.ts';

/** How a situation starts. Each field can be set in the address too, and wins there. */
export interface Start {
  town: TownSize;
  /** A tile ("96,96") or a place by its id ("temple", "gate-north"); empty follows the own pet. */
  at: string;
  /** Game hour 0 to 24, or "auto" for the running clock. */
  hour: string;
  quality: string;
  lang: string;
  sound: string;
  weather: string;
  /** Camera distance in tiles, direction and tilt in radians; empty leaves the view's own. */
  dist: string;
  yaw: string;
  pitch: string;
}

export const START: Start = {
  town: 'small',
  at: '',
  hour: '10',
  quality: 'auto',
  lang: 'th',
  sound: 'off',
  weather: 'clear',
  dist: '',
  yaw: '',
  pitch: '',
};

export interface Stage {
  host: Host;
  town: Town;
  /** Does something a number of seconds after the picture stands. */
  after(seconds: number, act: () => void): void;
  /** Where the page keeps room for a situation's own controls. */
  panel: HTMLElement;
}

export interface Situation extends Partial<Start> {
  title: string;
  /** Where the own pet stands, if not on the square. */
  stands?: string;
  /** Takes the view where the situation plays, before its camera is set. */
  enter?(stage: Stage): void;
  play?(stage: Stage): void;
}

const placeOf = (town: Town, id: string): Spot | undefined =>
  town.officials.find((official) => official.id === id)?.door ??
  [...town.gates, ...town.teleports, ...town.plots, ...town.nodes, ...town.fields, ...town.mines].find(
    (place) => place.id === id,
  ) ??
  town.districts.flatMap(({ slots = [] }) => slots).find((slot) => slot.id === id) ??
  (id === 'camp' ? town.camp?.office : undefined) ??
  town.nodes.find(({ kind }) => kind === id);

export function spotAt(town: Town, at: string): Spot {
  const [x, y] = at.split(',').map(Number);
  const spot = Number.isFinite(y) ? { x: x!, y: y! } : placeOf(town, at);
  if (!spot) throw new Error(`No place in this town is called "${at}".`);
  return spot;
}

/** Everything that pets can be seen doing. */
const TRADES = [
  ...['mine', 'log', 'gather', 'harvest_tree', 'fish', 'farm', 'smelt', 'carpentry', 'weave', 'pottery', 'cook'],
  ...['shipbuild', 'craft', 'build', 'stall', 'medicine', 'learn', 'heal', 'eat', 'mail'],
];

/** One for each kind of bench. */
const RECIPES = [
  ...['plank', 'iron_ingot', 'cloth', 'stone_brick', 'tom_yum'],
  ...['clay_brick', 'galleon', 'medicine', 'fishing_net', 'treasure_map'],
];

const TASK_MS = 1_800_000;

const hour = (host: Host) => ({ startedAt: iso(host.now() - 1000), endsAt: iso(host.now() + 3_600_000) });

/** The own pet at a place of the town, with a share of its task done. */
const doing = (title: string, at: (town: Town) => Spot, activity: string, done: number, more = {}): Situation => ({
  title,
  dist: '9',
  pitch: '0.45',
  play: ({ host, town }) => {
    const { me } = host.people;
    const now = host.now();
    const [startedAt, endsAt] = [iso(now - TASK_MS * done), iso(now + TASK_MS * (1 - done))];
    const { x, y } = at(town);
    Object.assign(me.pos, { x, y });
    Object.assign(me, more);
    if (activity) me.task = { id: 'own-task', kind: 'gather', activity, startedAt, endsAt };
    host.pushMe();
  },
});
const nodeOf = (kind: string) => (town: Town) => town.nodes.find((node) => node.kind === kind)!;
/** A step aside, so that the pet does not hide in what grows there. */
const near =
  (at: (town: Town) => Spot) =>
  (town: Town): Spot => ({ x: at(town).x + 1, y: at(town).y + 1 });
const besideField = ({ fields }: Town) => {
  const { x, y, w, h } = fields.filter(({ lease }) => lease).at(-1)!;
  return { x: x + w, y: y + (h >> 1) };
};
/** The own pet has just gone into a building, which is found by its kind or workshop. */
const inside = (title: string, what: string): Situation => ({
  title,
  play: ({ host, town }) => host.enter(town.officials.find(({ kind, workshop }) => (workshop ?? kind) === what)!.id),
});
const shipyard = (title: string, kind: string, view?: object): Situation => ({
  title,
  play: ({ host }) => {
    host.call('shipyard', { kind });
    if (view) host.call('shipyard', { op: 'view', ...view });
  },
});
const atHome = (title: string, level: number): Situation => ({ title, play: (stage) => void openHome(stage, level) });
const atTemple = (title: string, many: boolean, rite?: Rite): Situation => ({
  title,
  play: (stage) => worship(stage, many, rite),
});
const atMarket = (title: string, lane: Lane, stalls?: number, focus?: number): Situation => ({
  title,
  play: (stage) => stroll(stage, lane, stalls, focus),
});
const GUARD = doing('Guarding a field', besideField, '', 0, { guarding: true });

/** One of the points in the wild, at a level; every few seconds the host tells of it anew. */
const wildPoint = (
  title: string,
  id: number,
  level: number,
  more: object,
  next: (step: number, now: number) => object = () => ({}),
): Situation => ({
  title,
  at: `wild-${id}`,
  dist: '26',
  yaw: '0.4',
  pitch: '0.6',
  play: ({ host, town, after }) => {
    const point = town.mines.find((one) => one.id === `wild-${id}`)!;
    const owner = { kind: 'legion', name: 'ช้างเผือก', color: 'c0392b', emblem: 'elephant' };
    for (let step = 0; step < 10; step++)
      after(5 * step, () => {
        Object.assign(point, { level, owner, ...more, ...next(step, host.now()) });
        host.call('mines', { serverNow: iso(host.now()), mines: town.mines });
      });
  },
});

/** What the page offers, in groups; a new situation is a line in one of them. */
export const GROUPS: Record<string, Record<string, Situation>> = {
  'The own pet': {
    // The first thing that everybody sees: the view looks into the town from here.
    arrival: { title: 'Arriving at the gate', stands: '88,141' },
    town: { title: 'On the square' },
    throng: {
      title: 'Two hundred pets on the square',
      play: ({ host }) => {
        const { me, others } = host.people;
        const known = others.slice();
        for (let i = 0; i < 200; i++) {
          const { x, y } = me.pos;
          const pos = { ...me.pos, x: x + (i % 20) - 10, y: y + Math.floor(i / 20) - 5 };
          others[i] = { ...known[i % known.length]!, key: `throng-${i}`, petName: `Pet ${i}`, pos, task: null };
          // Some have a sword over them, and some a hat.
          if (i % 9 === 0) Object.assign(others[i]!, { pvp: { on: true } });
          if (i % 7 === 0) others[i]!.task = { id: `throng-${i}`, kind: 'farm', activity: 'farm', ...hour(host) };
        }
        host.pushOthers();
      },
    },
    walk: {
      title: 'Walking to the market',
      play: ({ host, town, after }) => after(0, () => host.walk(placeOf(town, 'market')!)),
    },
    reward: {
      title: 'Gains and a new level',
      play: ({ host, after }) => {
        const items = [
          { itemId: 'wood', name: 'ไม้', n: 3 },
          { itemId: 'mango', name: 'มะม่วง' },
          { icon: '🐟', name: 'ปลา' },
        ];
        after(0, () => host.call('gain', items));
        after(4, () => host.call('fx', { kind: 'levelUp', level: 13 }));
      },
    },
    house: {
      title: 'A house gets finished',
      dist: '13',
      yaw: '0.4',
      play: ({ host, town, after }) => {
        const plot = town.plots.find(({ building }) => building?.state === 'building')!;
        host.call('camera', { x: plot.x + (plot.w >> 1), y: plot.y + (plot.h >> 1), dist: 13 });
        after(3, () => {
          plot.building = { ...plot.building!, level: plot.building!.toLevel!, state: 'ready' };
          host.pushChunk(plot);
        });
      },
    },
  },
  'At work': {
    felling: doing('Felling a tree', near(nodeOf('tree')), 'log', 0.1),
    mining: doing('Mining ore', near(nodeOf('iron_vein')), 'mine', 0.1),
    farming: doing(
      'Working a field',
      near(({ fields }) => fields.find(({ lease }) => lease)!),
      'farm',
      0.1,
    ),
    herbs: { ...doing('Gathering herbs', near(nodeOf('berry_bush')), 'gather', 0.1), yaw: '2.2' },
    orchard: doing('Picking fruit', near(nodeOf('tree')), 'harvest_tree', 0.1),
    dig: doing('Digging for treasure', near(near(nodeOf('beach'))), 'treasure', 0.5),
    chest: doing('A treasure chest', near(near(nodeOf('beach'))), 'treasure', 0.95),
    fishing: doing('Fishing from the pier', nodeOf('sea_spot'), 'fish', 0.3),
    rowing: doing('Rowing out to sea', nodeOf('sea_spot'), 'sea_fish', 0.3),
    'fishing-ship': doing('Hauling in the net', nodeOf('sea_spot'), 'sea_fish', 0.74, { boat: 'big_ship' }),
    'held-vein': doing('A vein that somebody holds', near(near(nodeOf('gold_vein'))), '', 0),
    jobs: {
      title: 'Jobs go on while their pets are away',
      dist: '14',
      pitch: '0.6',
      play: ({ host, town }) => {
        const { x, y } = host.people.me.pos;
        const now = host.now();
        for (const [i, kind] of ['gather', 'craft', 'build', 'school', 'farm'].entries()) {
          const times = { startedAt: iso(now - 20_000), endsAt: iso(now + 20_000 * i + 10_000) };
          town.jobs.push({ id: `job-${i}`, kind, x: x + 2 * (i - 2), y: y - 3, mine: i !== 3, ...times });
        }
      },
    },
    benches: {
      title: 'Every craft at its bench',
      dist: '16',
      yaw: '3.6',
      pitch: '0.7',
      play: ({ host }) => {
        const { me, others } = host.people;
        const now = host.now();
        RECIPES.forEach((recipeId, i) => {
          const pet = others[i]!;
          Object.assign(pet.pos, { x: me.pos.x + 4 * (i % 5) - 8, y: me.pos.y + (i < 5 ? 2 : 6) });
          const [startedAt, endsAt] = [iso(now - 10_000 * i), iso(now + 100_000 - 10_000 * i)];
          pet.task = { id: `craft-${i}`, kind: 'craft', activity: 'craft', detail: { recipeId }, startedAt, endsAt };
        });
        host.pushOthers();
      },
    },
    work: {
      title: 'Forty pets at work',
      dist: '17',
      yaw: '3.6',
      pitch: '0.6',
      play: ({ host }) => {
        const { me, others } = host.people;
        const now = host.now();
        const task = { kind: 'craft', startedAt: iso(now - 1000), endsAt: iso(now + 3_600_000) };
        others.forEach((pet, i) => {
          const [row, column] = [Math.floor(i / 7), i % 7];
          Object.assign(pet.pos, { x: me.pos.x + 2 * (column - 3), y: me.pos.y + 2 * (row - 2) + 1 });
          pet.task = { ...task, id: `work-${i}`, activity: TRADES[i % TRADES.length]! };
        });
        host.pushOthers();
      },
    },
  },
  Raids: {
    guard: GUARD,
    raid: {
      ...GUARD,
      title: 'Raids on a guarded field',
      play: (stage) => {
        const { host, after } = stage;
        const { me, others } = host.people;
        GUARD.play!(stage);
        const raider = others[0]!;
        const [startedAt, endsAt] = [iso(host.now()), iso(host.now() + TASK_MS)];
        raider.pos = { ...me.pos, x: me.pos.x + 2, y: me.pos.y + 1 };
        raider.task = { id: 'raiding', kind: 'raid', activity: '', startedAt, endsAt };
        host.pushOthers();
        for (let i = 0; i < 20; i++)
          after(6 * i, () => {
            const result = i % 2 ? 'lost' : 'defended';
            const raid = { raidId: `raid-${i}`, defender: 'self', result, by: { key: raider.key } };
            Object.assign(me, { raidEvent: { ...raid, at: iso(host.now()) } });
            host.pushMe();
          });
      },
    },
    raiders: {
      title: 'Raiders at an open granary',
      dist: '12',
      yaw: '0.4',
      play: ({ host, town }) => {
        const { me, others } = host.people;
        const pvp = { on: true, lockedUntil: iso(host.now() + 3_725_000) };
        const home = town.plots.find(({ owner, building }) => owner && building)!;
        home.pvp = pvp;
        home.owner = { ...home.owner!, key: me.key };
        Object.assign(me, { pvp });
        Object.assign(me.pos, { x: home.x + home.w + 1, y: home.y + home.h });
        Object.assign(others[0]!, { pvp, task: null, pos: { ...me.pos, x: me.pos.x + 2 } });
        host.pushMe();
        host.pushOthers();
        host.pushChunk(home);
        host.call('camera', { x: home.x + home.w, y: home.y + home.h, dist: 12 });
      },
    },
  },
  Armies: {
    'army-leaves': { title: 'The own army leaves', dist: '16', yaw: '0.9', pitch: '0.55', play: leaveTown },
    'army-returns': { title: 'Home after a defeat', dist: '16', yaw: '0.6', pitch: '0.55', play: comeHome },
    rout: { title: 'Rebels are routed', at: '24,44', dist: '17', yaw: '0.3', pitch: '0.6', play: routRebels },
    'field-army': {
      title: 'Armies in the field',
      at: '25,45',
      dist: '19',
      yaw: '0.3',
      pitch: '0.6',
      play: campInField,
    },
    armies: { title: 'Twenty columns', at: '88,85', dist: '30', yaw: '0.4', pitch: '0.8', play: fillStreets },
  },
  'Wild points': {
    'own-point': wildPoint('An own mine, and what it yields', 2, 18, { garrison: { kind: 'garrison' } }, (step) => ({
      mine: true,
      stashFull: step > 1,
      lastHarvestAt: `harvest ${step}`,
      lastHarvest: { iron_ore: 3, coal: 2 },
    })),
    'fought-point': wildPoint('A fight for a crystal works', 3, 13, { state: 'battle', garrison: { kind: 'rebel' } }),
    rally: wildPoint('Rebels gather before a lumber yard', 4, 8, { garrison: { kind: 'garrison' } }, (step, now) => ({
      state: 'counter',
      counterAt: iso(now + 3_725_000 - 5000 * step),
    })),
  },
  'Night and rain': {
    nightfall: {
      title: 'Night falls',
      hour: '17',
      play: ({ host, after }) => {
        for (let step = 1; step <= 100; step++)
          after(step * 0.3, () => host.call('debug', { timeOfDay: 17 + step * 0.045 }));
      },
    },
    'street-night': { title: 'Street by night', hour: '21.5', at: '88,112', yaw: '0.15', pitch: '0.35', dist: '15' },
    rain: { title: 'Rain', hour: '15', weather: 'rain' },
  },
  Places: {
    square: { title: 'Square and town hall', at: 'hall', yaw: '0.3', pitch: '0.5', dist: '24' },
    market: { title: 'Market', at: 'market', yaw: '3.1', pitch: '0.65', dist: '22' },
    temple: { title: 'Temple', at: 'temple', yaw: '-0.4', pitch: '0.5', dist: '24' },
    crafts: { title: 'Craftsmen and their yards', at: '97,99', yaw: '-1.1', pitch: '0.6', dist: '20' },
    homes: { title: 'Houses and gardens', at: '52,57', yaw: '0.3', pitch: '0.55', dist: '17' },
    gate: { title: 'Gate and moat', at: 'gate-south', yaw: '0.35', pitch: '0.4', dist: '22' },
    'wall-night': {
      title: 'Guards and fires at a gate',
      hour: '20',
      at: 'gate-west',
      yaw: '-1.2',
      pitch: '0.3',
      dist: '13',
    },
    patrol: { title: 'A patrol on the wall', at: '113,134', yaw: '0.3', pitch: '0.4', dist: '13' },
    'river-walk': { title: 'Shade and a well by the river', at: '140,106', yaw: '0.9', pitch: '0.5', dist: '18' },
    mountains: { title: 'Rolling mountains', at: '30,21', yaw: '0.6', pitch: '0.4', dist: '26' },
    river: { title: 'River and bridge', at: 'gate-east', yaw: '-1.2', pitch: '0.5', dist: '30' },
    harbour: { title: 'Harbour', at: 'fish_market', yaw: '0.6', pitch: '0.55', dist: '30' },
    farms: { title: 'Farms', at: 'farm_office', yaw: '-0.6', pitch: '0.6', dist: '26' },
    fields: { title: 'Ripe and young fields', at: '182,101', yaw: '0.5', pitch: '0.55', dist: '17' },
    mine: { title: 'Mine under the mountains', at: 'mine_cave', yaw: '0.3', pitch: '0.5', dist: '24' },
    quarry: { title: 'Quarry', at: '75,23', yaw: '0.3', pitch: '0.55', dist: '14' },
    crystals: { title: 'Valley of crystals', at: '167,18', yaw: '0.2', pitch: '0.55', dist: '22' },
    paddies: { title: 'Paddies and orchards', at: '165,50', yaw: '-0.6', pitch: '0.5', dist: '20' },
    forest: { title: 'Forest', at: 'lumber_hut', yaw: '0.9', pitch: '0.6', dist: '20' },
    shipyard: { title: 'Shipyard', at: 'shipyard', yaw: '-0.3', pitch: '0.5', dist: '22' },
    depot: { title: 'Depot', at: 'depot', yaw: '2.6', pitch: '0.5', dist: '22' },
    camp: { title: 'Barracks', at: 'camp', yaw: '-0.6', pitch: '0.6', dist: '24' },
    parade: { title: 'Parade ground', at: 'parade_ground', yaw: '2.9', pitch: '0.5', dist: '26' },
    legions: { title: 'Legion grounds', at: 'L02', yaw: '0.5', pitch: '0.6', dist: '34' },
    overview: { title: 'From above', at: 'market', dist: '75', pitch: '1', yaw: '0.2' },
  },
  'Yards and those who work there': {
    'tea-tables': { title: 'Tea under parasols', at: 'teahouse', yaw: '-0.9', pitch: '0.5', dist: '15' },
    class: { title: 'A class in the open air', at: 'school', yaw: '0.9', pitch: '0.5', dist: '16' },
    mail: { title: 'Mail and herbs', at: '93,50', yaw: '-0.9', pitch: '0.55', dist: '18' },
    stables: { title: 'Horses and an elephant', at: 'stable', yaw: '0.4', pitch: '0.35', dist: '15' },
    grain: { title: 'Grain on its cart', at: 'granary', yaw: '2.7', pitch: '0.5', dist: '15' },
    festival: { title: 'A festival', at: 'festival_square', yaw: '0.9', pitch: '0.5', dist: '19' },
    pagodas: { title: 'Monks around the pagoda', at: 'pagoda-2', yaw: '0.5', pitch: '0.5', dist: '17' },
    drill: { title: 'Soldiers drill before their office', at: '27,96', yaw: '0.4', pitch: '0.5', dist: '17' },
    dock: { title: 'Cargo on the beach', at: '58,158', yaw: '0.3', pitch: '0.5', dist: '18' },
  },
  Trade: {
    caravan: { title: 'Ox carts leave the farms', at: 'farm_office', yaw: '-2.4', dist: '18', play: trade },
    elephants: { title: 'Elephants carry timber', at: 'lumber_hut', yaw: '0.4', dist: '16', play: trade },
    carts: { title: 'Fish for the depot', at: 'fish_market', yaw: '0.4', dist: '16', play: trade },
    'empty-carts': { title: 'Empty carts leave the depot', at: 'depot', yaw: '0.4', dist: '18', play: trade },
    ranch: { title: 'An elephant ranch', at: 'elephant_ranch', yaw: '0.4', pitch: '0.6', dist: '12' },
  },
  Indoors: {
    enter: { title: 'Into the town hall', play: ({ host, after }) => after(0, () => host.visit('hall')) },
    hall: inside('Town hall', 'hall'),
    shop: inside('Shop', 'shop'),
    teahouse: inside('Teahouse', 'teahouse'),
    guests: {
      title: 'A full teahouse',
      play: ({ host }) => {
        for (const { pos } of host.people.others.slice(0, 18)) pos.inside = 'teahouse';
        host.pushOthers();
        host.enter('teahouse');
      },
    },
    smelter: inside('Smelter', 'smelter'),
    carpentry: inside('Carpentry', 'carpentry'),
    weaving: inside('Weaving room', 'weaving'),
    kiln: inside('Pottery', 'kiln'),
    kitchen: inside('Public kitchen', 'kitchen'),
    school: inside('School', 'school'),
    clinic: inside('Clinic', 'clinic'),
    'post-office': inside('Post office', 'post_office'),
    rooms: { title: 'Every room of the town', play: showRooms },
  },
  'At home': {
    hut: atHome('Wooden hut', 1),
    'stone-house': atHome('Stone house', 2),
    storeys: atHome('Two storeys', 3),
    manor: atHome('Manor', 4),
    'manor-night': { ...atHome('The manor by night', 4), hour: '22' },
    furnish: { title: 'Furnishing it', play: (stage) => furnish(stage, 2, 'sofa') },
    'full-home': { title: 'Forty pieces of furniture', play: openFullHome },
    slots: { title: 'Furnishing on numbered places', play: (stage) => furnishSlots(stage, 2) },
  },
  'Temple and market': {
    altar: atTemple('In the temple', false),
    'altar-night': { ...atTemple('A holy day, by night', true), hour: '22' },
    incense: atTemple('Lighting incense', true, 'incense'),
    wai: atTemple('Bowing', false, 'wai'),
    'lane-material': atMarket('Material lane', 'material'),
    'lane-food': atMarket('Food lane', 'food'),
    'lane-tool': atMarket('Tool lane', 'tool'),
    'lane-furniture': atMarket('Furniture lane', 'furniture'),
    'lane-general': atMarket('Sundries lane', 'general'),
    stall: atMarket('At a stall', 'food', 12, 5),
    stalls: atMarket('Thirty stalls', 'food', 30),
  },
  'The fleet': {
    showcase: shipyard('The ships on show', 'flagship'),
    skiff: shipyard('The skiff', 'skiff'),
    gunboat: shipyard('The gunboat', 'ballista_ship'),
    warship: shipyard('The warship', 'warship'),
    'on-deck': shipyard('On its deck', 'flagship', { az: 0.4, el: 0.5, dist: 0.35 }),
    quay: shipyard('From the sea', 'skiff', { az: 2, el: 0.12, dist: 2.2 }),
  },
  Battles: {
    battle: { title: 'A whole battle', play: playDemo },
    deploying: { title: 'Drawing up the lines', play: deploy },
    clash: { title: 'The lines meet', play: (stage) => join(stage, 7) },
    result: { title: 'The end of a battle', play: (stage) => join(stage, 0) },
  },
  'At sea': {
    sea: {
      title: 'Before the port, in the morning',
      hour: '7.5',
      yaw: '-0.9',
      pitch: '0.5',
      dist: '34',
      enter: sailOut,
      play(stage) {
        crowd(stage);
        tradeAtSea(stage, 'docked');
      },
    },
    sailing: {
      title: 'The own boat on its course',
      dist: '20',
      enter: (stage) => cross(stage, stage.town.sea.islands[0]!.landing, 0.35),
    },
    'fog-edge': { title: 'Where nobody has been', dist: '60', pitch: '0.6', enter: anchorAt(505, 340) },
    docking: {
      title: 'The cargo ship comes in',
      dist: '34',
      yaw: '-0.7',
      pitch: '0.5',
      enter: anchorAt(583, 314),
      play: (stage) => tradeAtSea(stage, 'arriving'),
    },
    fleets: { title: 'Pirates and the own fleet', dist: '36', pitch: '0.5', enter: anchorAt(548, 338), play: fleets },
    rainforest: { title: 'Rainforest island', dist: '48', yaw: '1.2', pitch: '0.6', enter: landOn('rain') },
    'pirate-cove': { title: 'Pirate cove', dist: '40', yaw: '1.2', pitch: '0.6', enter: landOn('cove', 'galleon') },
    'lighthouse-night': {
      title: 'The lighthouse by night',
      hour: '22',
      dist: '34',
      yaw: '1.1',
      pitch: '0.4',
      enter: landOn('light'),
    },
    'sea-chart': {
      title: 'The whole chart',
      enter: sailOut,
      play: ({ host }) => host.call('camera', { overview: true }),
    },
    'forty-boats': {
      title: 'Forty boats',
      dist: '45',
      pitch: '0.6',
      yaw: '-1.1',
      enter: anchorAt(578, 330),
      play(stage) {
        crowd(stage, 40);
        tradeAtSea(stage, 'docked');
      },
    },
  },
  'The large city': {
    city: { title: 'From the own pet', town: 'large' },
    flight: {
      title: 'A flight over it',
      town: 'large',
      at: 'market',
      dist: '24',
      play: ({ host, town, after }) => {
        const { x, y } = placeOf(town, 'market')!;
        for (let step = 1; step <= 120; step++)
          after(step * 0.1, () => host.call('camera', { x: x + step, y: y - Math.round(step / 3) }));
      },
    },
  },
};

export const SITUATIONS: Record<string, Situation> = Object.assign({}, ...Object.values(GROUPS));
