/**
 * The host app's part in the sample town: it frames the view, speaks the parent-window channel, answers what the
 * view asks for as a server would, and lets the town's pets live on server time.
 */

import type { Log } from './log.ts';
import { Dice } from './town/dice.ts';
import { ME } from './town/names.ts';
import { People, type Task } from './town/people.ts';
import { iso, type Spot, type Town } from './town/records.ts';
import type { Bounds } from './town/tiles.ts';
import { chunksIn, meRecord, seaChunksIn, seaScene, seaSummary, summary } from './town/wire.ts';

/** A message of the view, as it arrives. */
export interface Message {
  type: string;
  [field: string]: unknown;
}

export interface HostOptions {
  frame: HTMLIFrameElement;
  town: Town;
  log: Log;
  lang: string;
  quality: string;
  muted: boolean;
  /** Called once the view has been given the town. */
  onEntered(): void;
}

/** The server's clock runs ahead of this page's. */
const AHEAD = 1234;
const OTHERS_MS = 4000;

export class Host {
  readonly people: People;
  /** Answers that are still on their way. */
  waiting = 0;
  private watching = false;
  /** How often the view sent each type of message, and when it last did. */
  readonly heard = new Map<string, { count: number; first: number; last: number }>();
  private readonly listeners = new Set<(message: Message) => void>();
  private readonly dice: Dice;
  private othersChanged = false;
  private othersSent = 0;
  /** The building that the own pet is on its way to. */
  private visits?: string | undefined;

  constructor(private readonly options: HostOptions) {
    this.people = new People(options.town);
    this.dice = new Dice(options.town.seed + 1000);
    window.addEventListener('message', ({ source, data }) => {
      if (source === options.frame.contentWindow && data?.source === 'world3d') this.hear(data as Message);
    });
    setInterval(() => this.liveOn(), 1000);
  }

  now(): number {
    return Date.now() + AHEAD;
  }

  /** Calls one method of the view. */
  call(method: string, argument?: unknown): void {
    this.options.log.add('out', method, argument);
    this.post(method, argument);
  }

  private post(method: string, argument: unknown): void {
    this.options.frame.contentWindow?.postMessage({ quil: [method, argument] }, '*');
  }

  /** What the view says of itself. The page asks for it all the time, so neither side stands in the log. */
  async state(): Promise<Record<string, unknown> | undefined> {
    this.watching = true;
    this.post('debug', {});
    const answer = await this.next(({ type }) => type === 'debug', 3000);
    this.watching = false;
    return answer && { ...(answer.state as object) };
  }

  on(listener: (message: Message) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** Waits for the next message that fits; nothing when none comes in time. */
  next(fits: (message: Message) => boolean, ms: number): Promise<Message | undefined> {
    return new Promise((resolve) => {
      const end = (message?: Message) => {
        clearTimeout(timer);
        off();
        resolve(message);
      };
      const timer = setTimeout(end, ms);
      const off = this.on((message) => fits(message) && end(message));
    });
  }

  private hear(data: Message): void {
    const { source: _, ...message } = data;
    const now = performance.now();
    const known = this.heard.get(message.type);
    this.heard.set(message.type, { count: (known?.count ?? 0) + 1, first: known?.first ?? now, last: now });
    if (!(this.watching && message.type === 'debug')) this.options.log.add('in', message.type, message);
    this.answers[message.type]?.(message);
    for (const listener of [...this.listeners]) listener(message);
  }

  /** What the server's side answers, each after a network's delay. */
  private readonly answers: Record<string, (message: Message) => void> = {
    ready: () => this.open(),
    needChunks: (message) => {
      const request = message as unknown as Bounds & { tiles: boolean };
      const { town } = this.options;
      this.reply(60, 220, () => {
        if (message.sea) this.call('chunks', seaChunksIn(town, request, this.now()));
        else this.call('chunks', chunksIn(town, request, request.tiles, this.now()));
      });
    },
    needCamp: () =>
      this.reply(80, 300, () => {
        const { camp, campSlots } = this.options.town;
        this.call('campSlots', { serverNow: iso(this.now()), camp, slots: campSlots });
      }),
    needMines: () =>
      this.reply(80, 300, () => this.call('mines', { serverNow: iso(this.now()), mines: this.options.town.mines })),
    needJobs: () =>
      this.reply(60, 200, () => this.call('jobs', { serverNow: iso(this.now()), jobs: this.options.town.jobs })),
    needSea: () => this.reply(60, 200, () => this.call('sea', seaSummary(this.options.town, this.now()))),
    tap: ({ target }) => {
      const { kind, id, x, y } = target as { kind: string; id?: string } & Spot;
      // What grows or lies about is a place to go to, like the ground around it.
      if (['ground', 'tree', 'fruit', 'rock'].includes(kind)) this.walk({ x, y });
      if (kind === 'official') this.visit(id!);
    },
  };

  private reply(from: number, to: number, send: () => void): void {
    this.waiting++;
    setTimeout(
      () => {
        this.waiting--;
        send();
      },
      this.dice.int(from, to),
    );
  }

  private open(): void {
    const { town, lang, quality, muted } = this.options;
    const settings = { mode: 'world', lang, quality, muted, myKey: ME, pickSelf: true, debugTools: true };
    this.call('init', { ...settings, ...summary(town, this.now()) });
    this.pushMe();
    this.pushOthers();
    this.call('navy', town.navy);
    this.options.onEntered();
  }

  pushMe(): void {
    this.call('me', meRecord(this.people.me, this.now()));
  }

  pushOthers(): void {
    this.othersChanged = false;
    this.othersSent = this.now();
    // Without its name the list would be of all pets there are, and those at sea would be gone.
    const scene = this.options.town.iso3;
    this.call('pets', { serverNow: iso(this.now()), scene, pets: this.people.others });
  }

  /** Sends a changed part of the town again, without its tiles. */
  pushChunk({ x, y }: Spot): void {
    this.call('chunks', chunksIn(this.options.town, { x0: x, y0: y, x1: x, y1: y }, false, this.now()));
  }

  /** The own pet walks to a tile; says how long it takes in ms. */
  walk(to: Spot): number {
    this.visits = undefined;
    const ms = this.people.send(this.people.me, to, this.now());
    if (ms === undefined) return 0;
    this.call('marker', to);
    this.pushMe();
    return ms;
  }

  /** The own pet walks to a building and goes in. */
  visit(id: string): void {
    const building = this.options.town.officials.find((official) => official.id === id);
    if (!building?.enterable) return;
    const walks = this.walk(building.door) > 0;
    this.visits = id;
    if (!walks) this.arrive();
  }

  /** The own pet goes into a building at once, or out into the street. */
  enter(id: string | null): void {
    this.people.me.pos.inside = id;
    this.pushMe();
  }

  /** Out into the street, from wherever the view is. */
  leave(): void {
    this.enter(null);
    this.call('room');
  }

  /** The own pet sails on the chart, from a tile along a course; without one it lies there. */
  sail(from: Spot, task: Task | null = null, ship = 'boat'): void {
    const { town } = this.options;
    const { me } = this.people;
    this.call('sea', seaSummary(town, this.now()));
    Object.assign(me.pos, { ...from, scene: seaScene(town), inside: null, sea: { mode: 'sail', ship } });
    me.task = task;
    this.pushMe();
  }

  private arrive(): void {
    this.call('marker');
    this.enter(this.visits ?? this.people.me.pos.inside);
    this.visits = undefined;
  }

  private liveOn(): void {
    if (!this.heard.has('ready')) return;
    const changed = this.people.step(this.now());
    if (changed.me) this.arrive();
    this.othersChanged ||= changed.others;
    // As a server's poll would bring them: all at once, every few seconds.
    if (this.othersChanged && this.now() - this.othersSent > OTHERS_MS) this.pushOthers();
  }
}
