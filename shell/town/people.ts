/** The pets of the town and what they do all day: walk, work, eat, rest. The server's side of their lives. */

import { Dice } from './dice.ts';
import { LEGIONS, ME, MY_NAME, PET_NAMES } from './names.ts';
import { iso, type Legion, type Spot, type Town } from './records.ts';
import { lengthOf, Ways } from './ways.ts';

export interface Task {
  id: string;
  kind: string;
  activity: string;
  startedAt: string;
  endsAt: string;
  path?: [number, number][];
  detail?: object;
}

export interface Pet {
  key: string;
  petName: string;
  color: string;
  level: number;
  look: object;
  legion?: Legion;
  loadout?: object;
  pvp?: { on: boolean };
  guarding?: boolean;
  pos: Spot & { scene: string; inside: string | null };
  task: Task | null;
}

/** A place where pets do something. */
interface Errand {
  at: Spot;
  kind: string;
  activity: string;
}

/** Tiles per second. */
const PACE = 1.7;

const COLOURS = ['ff4fa0', '2ee6a6', '3db8ff', 'ffd93b', '9b6bff', 'ff7a45', 'ffc233'];
const NAMED = ['pink', 'green', 'blue', 'yellow', 'purple', 'orange', 'gold'];
const WORN = [
  'star_cap',
  'tech_coat',
  'star_backpack',
  'soft_ball',
  'magic_wand',
  'sneakers',
  'pet_shirt',
  'pet_dress',
];
const RARITIES = ['common', 'fine', 'rare', 'epic', 'legend', 'myth'];
const CROWNS = ['gold', 'silver', 'diamond', 'purplegold', 'black'];
const RIDES = ['carriage', 'elephant', 'baby_elephant', 'war_horse', 'war_elephant'];

const AT_NODE: Record<string, string> = {
  iron_vein: 'mine',
  coal_seam: 'mine',
  gold_vein: 'mine',
  stone_quarry: 'mine',
  dirt_pit: 'mine',
  tree: 'log',
  hardwood_tree: 'log',
  berry_bush: 'gather',
  beach: 'fish',
  sea_spot: 'fish',
};
const AT_HOUSE: Record<string, [kind: string, activity: string]> = {
  smelter: ['craft', 'smelt'],
  carpentry: ['craft', 'carpentry'],
  kitchen: ['craft', 'cook'],
  weaving: ['craft', 'weave'],
  kiln: ['craft', 'pottery'],
  shipyard: ['craft', 'shipbuild'],
  school: ['learn', 'learn'],
  clinic: ['heal', 'heal'],
  teahouse: ['eat', 'eat'],
  post_office: ['gather', 'mail'],
};
/** What is made there. */
const RECIPE: Record<string, string> = {
  smelt: 'iron_ingot',
  carpentry: 'plank',
  cook: 'tom_yum',
  weave: 'cloth',
  pottery: 'clay_brick',
  shipbuild: 'boat',
};

export class People {
  readonly me: Pet;
  readonly others: Pet[];
  private readonly ways: Ways;
  private readonly dice: Dice;
  private readonly work: Errand[];
  private readonly leisure: Errand[];
  private tasks = 0;

  constructor(
    private readonly town: Town,
    count = 40,
  ) {
    this.ways = new Ways(town);
    this.dice = new Dice(town.seed + 900);
    const { plan } = town;
    const heart = { x: plan.avenues[plan.centre.avenue]!.b, y: plan.streets[plan.centre.street]!.a };
    const close = (errand: Errand) => Math.abs(errand.at.x - heart.x) + Math.abs(errand.at.y - heart.y) < 110;
    this.work = this.errandsOfWork().filter(close);
    this.leisure = this.errandsOfLeisure(heart).filter(close);
    const home = this.ways.near({ x: heart.x + 5, y: heart.y - 5 })!;
    this.me = {
      key: ME,
      petName: MY_NAME,
      color: 'orange',
      level: 12,
      look: { form: 'dragon', color: '#ff7a45', worn: { head: 'star_cap', back: 'star_backpack' }, gear: {}, rev: 1 },
      legion: LEGIONS[0]!,
      pos: { ...home, scene: town.iso3, inside: null },
      task: null,
    };
    this.others = Array.from({ length: count }, (_, i) => this.makePet(i));
  }

  private errandsOfWork(): Errand[] {
    const list: Errand[] = [];
    const add = (spot: Spot, kind: string, activity: string) => {
      const at = this.ways.near(spot);
      if (at) list.push({ at, kind, activity });
    };
    // North of a vein lies its rock, and south of it may be an adit.
    for (const { kind, x, y } of this.town.nodes) if (AT_NODE[kind]) add({ x: x + 1, y }, 'gather', AT_NODE[kind]!);
    for (const official of this.town.officials) {
      const trade = AT_HOUSE[official.workshop ?? official.kind];
      if (trade) add(official.door, ...trade);
    }
    for (const field of this.town.fields)
      if (field.lease) add({ x: field.x + 2, y: field.y + field.h }, 'farm', 'farm');
    for (const stall of this.town.stalls.slice(0, 12)) add(stall, 'gather', 'stall');
    return list;
  }

  private errandsOfLeisure(heart: Spot): Errand[] {
    const spots: Spot[] = [heart, { x: heart.x + 12, y: heart.y - 3 }, { x: heart.x - 12, y: heart.y - 2 }];
    for (const official of this.town.officials)
      if (['hall', 'temple', 'market', 'festival_square', 'teahouse', 'shop'].includes(official.kind))
        spots.push(official.door);
    for (const plot of this.town.plots.filter((p) => p.owner).slice(0, 30))
      spots.push({ x: plot.x + (plot.w >> 1), y: plot.y + (plot.h >> 1) });
    return spots.flatMap((spot) => {
      const at = this.ways.near(spot);
      return at ? [{ at, kind: 'rest', activity: this.dice.pick(['', '', 'rest', 'eat']) }] : [];
    });
  }

  private makePet(i: number): Pet {
    const { dice, town } = this;
    const colour = dice.int(0, COLOURS.length - 1);
    const worn = dice.chance(0.6) ? { head: dice.pick(WORN), body: dice.pick(WORN) } : {};
    const gear = {
      ...(dice.chance(0.3) && { weapon: dice.pick(RARITIES) }),
      ...(dice.chance(0.2) && { shield: dice.pick(RARITIES) }),
      ...(dice.chance(0.15) && { crown: dice.pick(CROWNS) }),
    };
    const rides = dice.chance(0.15) && { ride: dice.pick(RIDES) };
    const form = dice.chance(0.7) ? 'dragon' : 'sprite';
    const errand = dice.pick(i % 3 === 1 ? this.work : this.leisure);
    const pet: Pet = {
      key: `pet-${i + 1}`,
      petName: PET_NAMES[i % PET_NAMES.length]!,
      color: NAMED[colour]!,
      level: dice.int(1, 40),
      look: { form, color: `#${COLOURS[colour]}`, worn, gear, rev: 1, ...rides },
      ...(dice.chance(0.5) && { legion: dice.pick(LEGIONS) }),
      ...(dice.chance(0.08) && { pvp: { on: true } }),
      pos: { ...errand.at, scene: town.iso3, inside: null },
      task: null,
    };
    // The day is already under way: a third is walking, a third at work, a third at leisure.
    if (i % 3 === 0) {
      this.send(pet, dice.pick(this.leisure).at, town.born);
      const task = pet.task as Task | null;
      if (task) {
        const gone = dice.unit() * 0.7 * (Date.parse(task.endsAt) - Date.parse(task.startedAt));
        task.startedAt = iso(Date.parse(task.startedAt) - gone);
        task.endsAt = iso(Date.parse(task.endsAt) - gone);
      }
    } else this.begin(pet, errand, town.born);
    return pet;
  }

  private begin(pet: Pet, errand: Errand, now: number): void {
    pet.task = {
      id: `task-${++this.tasks}`,
      kind: errand.kind,
      activity: errand.activity,
      startedAt: iso(now - 1000),
      endsAt: iso(now + this.dice.int(40, 150) * 1000),
      detail: { recipeId: RECIPE[errand.activity] },
    };
  }

  /** Sets a pet on its way; says how long it takes in ms, or nothing when there is no way. */
  send(pet: Pet, to: Spot, now: number): number | undefined {
    const from = this.whereIs(pet, now);
    const goal = this.ways.near(to);
    const way = goal && this.ways.find(from, goal);
    if (!way || way.length < 2) return undefined;
    const ms = (lengthOf(way) / PACE) * 1000;
    pet.pos = { ...pet.pos, ...from, inside: null };
    pet.task = {
      id: `task-${++this.tasks}`,
      kind: 'move',
      activity: 'walk',
      startedAt: iso(now),
      endsAt: iso(now + ms),
      path: way.map(({ x, y }) => [x, y]),
    };
    return ms;
  }

  /** The tile a pet stands on, also in the middle of a walk. */
  whereIs(pet: Pet, now: number): Spot {
    const { task, pos } = pet;
    if (!task?.path) return { x: pos.x, y: pos.y };
    const start = Date.parse(task.startedAt);
    let left = Math.min(1, Math.max(0, (now - start) / (Date.parse(task.endsAt) - start)));
    left *= lengthOf(task.path.map(([x, y]) => ({ x, y })));
    for (let i = 1; i < task.path.length; i++) {
      const [ax, ay] = task.path[i - 1]!;
      const [bx, by] = task.path[i]!;
      const length = Math.abs(bx - ax) + Math.abs(by - ay);
      if (left <= length)
        return { x: Math.round(ax + ((bx - ax) * left) / length), y: Math.round(ay + ((by - ay) * left) / length) };
      left -= length;
    }
    const [x, y] = task.path.at(-1)!;
    return { x, y };
  }

  /** Moves the day on; says which pets began something new. */
  step(now: number): { me: boolean; others: boolean } {
    const changed = { me: false, others: false };
    if (this.me.task && Date.parse(this.me.task.endsAt) <= now) {
      Object.assign(this.me.pos, this.whereIs(this.me, now));
      this.me.task = null;
      changed.me = true;
    }
    for (const pet of this.others) {
      if (pet.task && Date.parse(pet.task.endsAt) > now) continue;
      changed.others = true;
      Object.assign(pet.pos, this.whereIs(pet, now));
      const here = [...this.work, ...this.leisure].find(({ at }) => at.x === pet.pos.x && at.y === pet.pos.y);
      const arrived = pet.task?.kind === 'move';
      if (arrived && here) this.begin(pet, here, now);
      else if (!this.send(pet, this.dice.pick(this.dice.chance(0.5) ? this.work : this.leisure).at, now))
        pet.task = null;
    }
    return changed;
  }
}
