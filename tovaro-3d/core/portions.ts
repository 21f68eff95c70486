/**
 * Something large is built in portions, so that nothing on the page stalls. What is said to it meanwhile waits, and
 * keeps its order.
 */

interface Options {
  /** Whether nobody would see a stall. Frames and timers may not come for a long time then, so all is built at once. */
  unseen(): boolean;
  failed(error: unknown): void;
}

interface Building {
  readonly begin: () => Generator<void>;
  work: Generator<void>;
  /** A portion is at work; whoever hears of it may answer at once. */
  busy: boolean;
  readonly waiting: (() => void)[];
}

/** Most of each frame: under the door's card, nobody misses frames. With its last step it stays below 100. */
const PORTION_MS = 70;

export class Portions {
  private building: Building | null = null;

  constructor(private readonly options: Options) {}

  get pending(): boolean {
    return this.building !== null;
  }

  /** Gives up what is being built, and begins with something else. Generators get to run their `finally`. */
  build(begin: () => Generator<void>): void {
    this.drop();
    const building = { begin, work: begin(), busy: false, waiting: [] };
    this.building = building;
    if (this.options.unseen()) this.goOn();
    else this.goOnSoon(building);
  }

  /** Builds the same from its beginning. What waits goes on waiting. */
  again(): void {
    const { building } = this;
    if (!building) return;
    const { work } = building;
    building.work = building.begin();
    if (!building.busy) work.return(undefined);
  }

  /** Gives up what is being built, with all that waits for it. */
  drop(): void {
    const { building } = this;
    this.building = null;
    if (building && !building.busy) building.work.return(undefined);
  }

  /** Does it now, or when all is built. */
  whenBuilt(act: () => void): void {
    if (!this.building) {
      act();
      return;
    }
    this.building.waiting.push(act);
    if (this.options.unseen()) this.goOn();
  }

  /** Builds for some milliseconds, or to the end. */
  goOn(budget = this.options.unseen() ? Number.POSITIVE_INFINITY : PORTION_MS): void {
    const { building } = this;
    if (!building || building.busy) return;
    const until = performance.now() + budget;
    building.busy = true;
    try {
      while (!this.step(building))
        if (performance.now() >= until) {
          this.goOnSoon(building);
          return;
        }
    } catch (error) {
      if (this.building === building) this.options.failed(error);
    } finally {
      building.busy = false;
    }
    if (this.building !== building) return;
    this.building = null;
    for (const act of building.waiting) this.whenBuilt(act);
  }

  /** Not with the frames, which slow phones have few of. */
  private goOnSoon(building: Building): void {
    setTimeout(() => {
      if (this.building === building) this.goOn();
    });
  }

  /** True when there is nothing more to do. Whoever heard of the step may have given it up, or begun anew. */
  private step(building: Building): boolean {
    const { work } = building;
    const done = work.next().done === true;
    const dropped = this.building !== building;
    if (!dropped && building.work === work) return done;
    work.return(undefined);
    return dropped;
  }
}
