/**
 * A yard while it is laid out, seen from the middle of its building: the front is towards +z, the back towards −z, and
 * the width runs along x. What stands there stays off streets and out of the way to the door.
 */

import type { Standing } from '../../../art/env/gatherings.ts';
import { PET_FUR } from '../../../art/env/life/blob-pet.ts';
import { worksOf } from '../../../art/env/outdoor/works.ts';
import { officialYaw } from '../../../art/kit/facing.ts';
import type { Point, Spot } from '../../../core/motion.ts';
import { record } from '../../../core/outside.ts';
import { hash1 } from '../../../core/random.ts';
import { holds } from '../../../model/tiles.ts';
import type { OfficialBuilding, TileBounds, TileRect } from '../../../model/types.ts';
import type { Outfit } from '../figures/outfits.ts';
import type { Props } from '../props.ts';
import type { Beast, Ground } from '../scenery.ts';
import { type Act, type Worker, wayAround, wayBetween, worker } from '../workers.ts';

/** Grass, official ground, the earth of markets, sand. */
const OPEN = 'gOkc';
/** Where people may be, too: on roads, piers and bridges, and in gates. */
const WALKED = `${OPEN}RpbG`;
/** Pavement this many tiles across is a square: one may put things there. On narrower ones people walk. */
const SQUARE = 7;
/** Half the width of the way that leads to a door. */
export const WAY = 1.1;

type Local = readonly [x: number, z: number];
type Manner = Partial<Pick<Worker, 'y' | 'size' | 'phase'>>;

/** What lays out one kind of yard. It yields between portions of work, if there is more than one. */
export type Layout = (yard: Yard) => Generator<void, void> | undefined;

const grown = ({ x, y, w, h }: TileRect, by: number): TileBounds => ({
  x0: x - by,
  x1: x + w + by,
  y0: y - by,
  y1: y + h + by,
});

export class Yard {
  /** Across the front, and from the front to the back. */
  readonly w: number;
  readonly d: number;
  readonly props: Props;
  readonly low: boolean;
  /** The room that its things take beside the building. */
  readonly standing: Standing[] = [];
  private readonly middle: Spot;
  private readonly yaw: number;
  /** What stands there already: nobody walks through it. */
  private readonly taken: TileBounds[];
  /** That, the steps before doors, and the ground on which others work: there things would be in the way. */
  private readonly kept: TileBounds[];
  private furs: number;

  constructor(
    readonly building: OfficialBuilding,
    readonly ground: Ground,
  ) {
    const { x, y, w, h, facing } = building;
    const { props, city, quality } = ground;
    const sideways = facing === 'east' || facing === 'west';
    [this.w, this.d] = sideways ? [h, w] : [w, h];
    this.middle = { x: x + w / 2, z: y + h / 2 };
    this.yaw = officialYaw(facing);
    this.low = quality === 'low';
    this.props = props.seed(1 + Math.floor(1e6 * hash1(x, y))).frame(this.middle.x, this.middle.z, this.yaw);
    this.furs = Math.floor(PET_FUR.length * hash1(x, y, 3));
    const near = (one: TileRect) => Math.abs(one.x - x) < 40 && Math.abs(one.y - y) < 40;
    const around = city.officials.filter(near);
    const small = [...city.stalls, ...city.nodes].map(({ x, y }) => ({ x, y, w: 1, h: 1 })).filter(near);
    this.taken = [...around.filter(({ id, kind }) => id !== building.id && kind !== 'gate'), ...small].map((one) =>
      grown(one, 0.3),
    );
    const doorOf = ({ door }: OfficialBuilding): TileRect[] => {
      const { x, y } = record<Point>(door);
      return typeof x === 'number' && typeof y === 'number' ? [{ x, y, w: 1, h: 1 }] : [];
    };
    // What belongs to this building's own work is no stranger here.
    const [own] = doorOf(building);
    const works = worksOf(city).filter((one) => near(one) && !(own && holds(grown(one, 0), own.x, own.y)));
    this.kept = [
      ...this.taken,
      ...works.map((one) => grown(one, 0)),
      ...around.flatMap(doorOf).map((one) => grown(one, 0.4)),
    ];
  }

  /** Where a place of the yard lies in the world. */
  at(x: number, z: number): Spot {
    const [sin, cos] = [Math.sin(this.yaw), Math.cos(this.yaw)];
    return { x: this.middle.x + x * cos + z * sin, z: this.middle.z - x * sin + z * cos };
  }

  /** The tile there; a blank where nothing has arrived. */
  tile(x: number, z: number): string {
    const spot = this.at(x, z);
    return this.ground.tileAt(Math.floor(spot.x), Math.floor(spot.z));
  }

  /** Whether things may stand around (x, z), so far to each side. */
  fits(x: number, z: number, halfW: number, halfD: number): boolean {
    const [across, along] = [Math.ceil(2 * halfW), Math.ceil(2 * halfD)];
    for (let i = 0; i <= across; i++)
      for (let j = 0; j <= along; j++)
        if (!this.open(this.at(x + halfW * ((2 * i) / across - 1), z + halfD * ((2 * j) / along - 1)))) return false;
    return true;
  }

  /** The same for whoever puts them there at once: pets go round them. */
  free(x: number, z: number, halfW: number, halfD: number): boolean {
    if (!this.fits(x, z, halfW, halfD)) return false;
    const r = Math.min(halfW, halfD);
    const count = Math.ceil(Math.max(halfW, halfD) / r);
    for (let i = 0; i < count; i++) {
      const aside = count > 1 ? (Math.max(halfW, halfD) - r) * ((2 * i) / (count - 1) - 1) : 0;
      this.standing.push({ ...(halfW > halfD ? this.at(x + aside, z) : this.at(x, z + aside)), r });
    }
    return true;
  }

  private open({ x, z }: Spot): boolean {
    const [tx, ty] = [Math.floor(x), Math.floor(z)];
    const tile = this.ground.tileAt(tx, ty);
    if (!OPEN.includes(tile) && !(tile === 'R' && this.square(tx, ty))) return false;
    return !this.kept.some((bounds) => holds(bounds, x, z));
  }

  private square(x: number, y: number): boolean {
    const run = (dx: number, dy: number) => {
      let length = 1;
      for (const way of [-1, 1])
        for (let i = 1; i < SQUARE && 'RO'.includes(this.ground.tileAt(x + i * way * dx, y + i * way * dy)); i++)
          length++;
      return length;
    };
    return run(1, 0) >= SQUARE && run(0, 1) >= SQUARE;
  }

  /** Whether somebody can be there: not in the sea, nor in a house. */
  private walked({ x, z }: Spot): boolean {
    const tile = this.ground.tileAt(Math.floor(x), Math.floor(z));
    return WALKED.includes(tile) && !this.taken.some((bounds) => holds(bounds, x, z));
  }

  /** Somebody at work, if there is ground to stand on; yaw 0 looks where the building's front does. */
  one(outfit: Outfit, act: Act, x: number, z: number, yaw = 0, manner: Manner = {}): void {
    if (this.walked(this.at(x, z))) this.add(outfit, act, x, z, { yaw: yaw + this.yaw, ...manner });
  }

  private add(outfit: Outfit, act: Act, x: number, z: number, more: Partial<Worker>): void {
    const spot = this.at(x, z);
    const fur = PET_FUR[this.furs++ % PET_FUR.length]!;
    const phase = 40 * hash1(Math.floor(7 * spot.x), Math.floor(7 * spot.z));
    this.ground.workers.push(worker({ outfit, act, ...spot, fur, phase, ...more }));
  }

  /** Somebody who goes to and fro, as far as the ground allows around the middle of the way. */
  walker(outfit: Outfit, from: Local, to: Local, manner: Manner = {}): void {
    const [dx, dz] = [(to[0] - from[0]) / 2, (to[1] - from[1]) / 2];
    const middle = [from[0] + dx, from[1] + dz] as const;
    const steps = Math.ceil(2 * Math.hypot(dx, dz));
    const end = (way: number): Spot => {
      let last = this.at(...middle);
      for (let i = 1; i <= steps; i++) {
        const next = this.at(middle[0] + (way * dx * i) / steps, middle[1] + (way * dz * i) / steps);
        if (!this.walked(next)) break;
        last = next;
      }
      return last;
    };
    if (this.walked(this.at(...middle)))
      this.add(outfit, 'walk', ...middle, { way: wayBetween(end(-1), end(1)), ...manner });
  }

  /** Somebody who walks around the building, where nothing is in the way; `turn` says where. */
  circler(outfit: Outfit, r: number, turn = 0): void {
    for (let a = 0; a < 16; a++)
      if (!this.walked(this.at(r * Math.cos((Math.PI * a) / 8), r * Math.sin((Math.PI * a) / 8)))) return;
    this.add(outfit, 'circle', r, turn, { round: wayAround(this.middle, r, turn) });
  }

  beast(kind: Beast['kind'], x: number, z: number, yaw = 0): void {
    this.ground.beasts.push({ kind, ...this.at(x, z), yaw: yaw + this.yaw });
  }
}
