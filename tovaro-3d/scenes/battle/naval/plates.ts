/** A plate over each ship: its name, and how much of it is left. */

import { Vector3 } from 'three';
import { type Painter, pill, risesOf } from '../../../core/label.ts';
import { approach, clamp, type Point } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { fitLine, T } from '../../../services/text/text.ts';
import { afloat, heave, isFlagship, type ShipState } from './ship.ts';
import { FONT, MOST_PLATES, SIGN, type Signs, SMALL } from './signs.ts';
import type { NavalState } from './state.ts';

interface Plate {
  /** The hit points that it tells, and since when the ship has others. */
  shown: number;
  hp: number;
  since: number;
  /** The middle of its lower edge stands over this point, and higher where another plate is in the way. */
  readonly anchor: Vector3;
  rise: number;
  way: number;
  /** It found no place near its ship. */
  strays: boolean;
  /** Where the point is on the screen, and how far the plate stands beside it to be seen whole. */
  x: number;
  y: number;
  aside: number;
  /** How high the ship itself is on the screen. */
  hull: number;
}

export const newPlate = (hp: number, t: number): Plate => ({
  shown: hp,
  hp,
  since: t,
  anchor: new Vector3(),
  rise: 0,
  way: 0,
  strays: false,
  x: 0,
  y: 0,
  aside: 0,
  hull: 0,
});

/** In pixels of the picture that it is painted on. */
const WIDTH = 292;
const BAR = { x: 14, y: 52, w: WIDTH - 28, h: 28 };
/** In pixels on the screen; small screens get larger shares, but not too large ones. */
const HEIGHT = 37;

export const OWN = 0x4aa8ff;
export const FOE = 0xff5a40;
const WEAK = { own: 0xff9a3a, foe: 0xff3a2a, from: 0.3 };
const css = (colour: number) => `#${colour.toString(16)}`;

const paintPlate =
  (name: string, ours: boolean, flagship: boolean): Painter<void> =>
  (g, _, __, height) => {
    g.beginPath();
    g.roundRect(3, 3, WIDTH - 6, height - 6, 16);
    set(g, { fillStyle: 'rgba(12,18,28,0.78)', strokeStyle: css(ours ? OWN : FOE), lineWidth: 4 });
    g.fill();
    g.stroke();
    set(g, { font: `bold 30px ${FONT}`, textBaseline: 'middle', fillStyle: '#ffd34a' });
    if (flagship) g.fillText('★', 14, 28);
    const x = flagship ? 46 : 16;
    g.fillStyle = '#fff';
    g.fillText(fitLine(g, name, 30, WIDTH - x - 16), x, 29);
    pill(g, 'rgba(0,0,0,0.6)', [BAR.x, BAR.y, BAR.w, BAR.h], 8);
  };

/** Stretched to the bar's size it has round corners. */
const paintBar: Painter<void> = (g, _, width, height) => {
  g.fillStyle = '#fff';
  g.beginPath();
  g.roundRect(0, 0, width, height, { x: (8 * width) / BAR.w, y: (8 * height) / BAR.h });
  g.fill();
};

/** Seconds until the ball that took the hit points has landed. */
const LANDS = 0.6;

/** Losses drain, and are told when they are seen; gains show at once. */
export function tell(plate: Plate, hp: number, t: number, dt: number): void {
  if (hp !== plate.hp) set(plate, { hp, since: t });
  if (hp >= plate.shown) plate.shown = hp;
  else if (t - plate.since > LANDS) plate.shown = Math.max(hp, plate.shown - Math.max(30, 4 * (plate.shown - hp)) * dt);
}

const nameOf = ({ ctx }: NavalState, { d }: ShipState): string => ctx.nameOf(d.name) || T('战船');

/** The height of all plates, as a part of the screen's. */
export const plateHeight = ({ ctx }: NavalState): number => clamp(HEIGHT / Math.max(1, ctx.viewHeight()), 0.043, 0.11);

const { w, h } = SIGN;

function barOf({ ours, hpMax }: ShipState, shown: number): { share: number; colour: number } {
  const share = clamp(shown / Math.max(1, hpMax), 0, 1);
  const weak = share < WEAK.from;
  return { share, colour: ours ? (weak ? WEAK.own : OWN) : weak ? WEAK.foe : FOE };
}

/** In pixels on the screen. */
const SLIM = { w: 54, h: 6, up: 5, star: 15 };
const DARK = 0x0c121c;

const paintStar: Painter<void> = (g, _, __, height) => {
  set(g, { font: `bold 84px ${FONT}`, textAlign: 'center', textBaseline: 'middle', fillStyle: '#ffd34a' });
  g.fillText('★', height / 2, height / 2);
};

/** All that there is room for in a crowd: how much is left, and who leads. */
function drawSlim(signs: Signs, ship: ShipState, { anchor, shown }: Plate, high: number): void {
  const px = high / HEIGHT;
  const { share, colour } = barOf(ship, shown);
  const [left, up] = [(-SLIM.w / 2) * px, SLIM.up * px];
  const [wide, tall] = [SLIM.w * px, SLIM.h * px];
  const rim = 1.5 * px;
  signs.put(anchor, [left - rim, up - rim, wide + 2 * rim, tall + 2 * rim], {
    key: 'bar',
    paint: paintBar,
    tint: DARK,
  });
  signs.put(anchor, [left, up, wide * share, tall], { key: 'bar', paint: paintBar, part: [0, share], tint: colour });
  if (!isFlagship(ship)) return;
  const star = SLIM.star * px;
  signs.put(anchor, [left - star, up + (tall - star) / 2, star, star], {
    key: 'star',
    paint: paintStar,
    part: [0, h / w],
  });
}

function drawPlate(n: NavalState, signs: Signs, ship: ShipState, plate: Plate, high: number): void {
  const { anchor, rise, shown, aside } = plate;
  const { ours, hpMax } = ship;
  const flagship = isFlagship(ship);
  const name = nameOf(n, ship);
  const size = high / h;
  const left = aside - (WIDTH / 2) * size;
  const { share, colour } = barOf(ship, shown);
  const key = `plate ${ours} ${flagship} ${name}`;
  signs.put(anchor, [left, rise, WIDTH * size, high], {
    key,
    paint: paintPlate(name, ours, flagship),
    part: [0, WIDTH / w],
  });
  const up = rise + (h - BAR.y - BAR.h) * size;
  signs.put(anchor, [left + BAR.x * size, up, BAR.w * share * size, BAR.h * size], {
    key: 'bar',
    paint: paintBar,
    part: [0, share],
    tint: colour,
  });
  const text = `${Math.max(0, Math.round(shown))}/${Math.round(hpMax)}`;
  const middle = rise + (h - BAR.y - BAR.h / 2) * size - high / 2;
  signs.number(anchor, text, { digits: SMALL, right: left + (WIDTH - 20) * size, up: middle, high, tint: 0xffffff });
}

/** Seconds between two looks at which plates are in the way of others. */
const LOOKS = 0.2;

/** Plates that would cover others give way upwards. */
export function makeRoom(plates: readonly Plate[], high: number): void {
  const width = (high * WIDTH) / h;
  const order = [...plates].sort((a, b) => a.y - b.y);
  const rises = risesOf(
    order.map(({ x, y, aside }) => ({ x: x + aside - width / 2, y, width, height: high })),
    () => 2.5 * high,
  );
  for (const [i, plate] of order.entries()) {
    const rise = rises[i]!;
    plate.way = rise ?? 0;
    plate.strays = rise === null || rise > high;
  }
}

/** The share of ships under the plates of others, or without their own, that makes a crowd, and at which it is over. */
const CROWD = { from: 0.3, until: 0.15 };

export function isCrowded(plates: readonly Plate[], high: number, already: boolean): boolean {
  const half = (high * WIDTH) / h / 2;
  const lost = plates.filter(
    ({ x, hull, strays }) =>
      strays || plates.some((other) => Math.abs(x - other.x) < half && hull > other.y && hull < other.y + high),
  );
  return lost.length > plates.length * (already ? CROWD.until : CROWD.from);
}

const onScreen = new Vector3();

/** Where a point is on the screen, in parts of its height from the middle. */
function project({ ctx, group }: NavalState, at: Vector3): Vector3 {
  const { camera } = ctx;
  group.localToWorld(onScreen.copy(at)).project(camera);
  return onScreen.set((onScreen.x * camera.aspect) / 2, onScreen.y / 2, onScreen.z);
}

/** How far something this wide has to move to be seen whole. Whoever has left the picture takes it along. */
export function intoView(n: NavalState, at: Vector3, width: number): number {
  const { x } = project(n, at);
  const half = n.ctx.camera.aspect / 2;
  const room = Math.max(0, half - width / 2 - 0.006);
  return clamp(clamp(x, -room, room) - x, -width, width);
}

/** How high over a point something stands, unless it would rise under the bars at the screen's top. */
export function underBars(n: NavalState, at: Vector3, up: number, high: number): number {
  const { ctx } = n;
  const room = 0.5 - ctx.covered() / Math.max(1, ctx.viewHeight()) - high - project(n, at).y;
  return clamp(room, up - 3 * high, up);
}

export interface Plates {
  readonly known: Map<string, Plate>;
  /** When they made room last, and for which height. */
  looked: number;
  high: number;
  /** Only the ships that the player means have a whole plate then. */
  crowded: boolean;
  /** The ships whose whole plates were drawn last: later ones lie over the others. */
  named: readonly (readonly [ShipState, Plate])[];
}

export const createPlates = (): Plates => ({ known: new Map(), looked: 0, high: 0, crowded: false, named: [] });

/** How high over the deck. */
const OVER = 2.6;

export const hasPlate = (ship: ShipState): boolean => ship.visible && afloat(ship) && ship.hp > 0;

/** The ship whose plate covers a point of the picture, in parts of its height from the middle. */
export function shipNamedAt(n: NavalState, { x, y }: Point): ShipState | undefined {
  const { named, high } = n.overlays.plates;
  const under = named.filter(([, plate]) => {
    const at = project(n, plate.anchor);
    const up = y - at.y - plate.rise;
    return at.z < 1 && Math.abs(x - at.x - plate.aside) <= (high * WIDTH) / h / 2 && up >= 0 && up <= high;
  });
  return under.pop()?.[0];
}

const isMeant = ({ selected, tapped }: NavalState, { d }: ShipState): boolean => d.id === selected || d.id === tapped;

export function drawPlates(n: NavalState, plates: Plates, signs: Signs, t: number, dt: number): void {
  const high = plateHeight(n);
  const shown: [ShipState, Plate][] = [];
  for (const ship of n.ships.values()) {
    const { id } = ship.d;
    let plate = plates.known.get(id);
    if (!plate) {
      const { hp } = ship;
      plate = newPlate(hp, t);
      plates.known.set(id, plate);
    }
    tell(plate, ship.hp, t, dt);
    if (afloat(ship)) plate.anchor.copy(ship.pos).setY(ship.look.deck + OVER + 0.5 * heave(ship, t));
    if (hasPlate(ship) && shown.length < MOST_PLATES) {
      shown.push([ship, plate]);
      plate.aside = intoView(n, plate.anchor, (high * WIDTH) / h);
      set(plate, { x: onScreen.x, y: onScreen.y });
      plate.hull = project(n, ship.pos).y;
    }
    plate.rise += (underBars(n, plate.anchor, plate.way, high) - plate.rise) * approach(8, dt);
  }
  const resized = high !== plates.high;
  if (resized || Math.abs(t - plates.looked) > LOOKS) {
    const all = shown.map(([, plate]) => plate);
    makeRoom(all, high);
    // Off an island they would hide the boats and those who land, after the battle those who cheer.
    const crowded = n.ctx.seaShift() !== 0 || n.winner !== null || isCrowded(all, high, plates.crowded);
    set(plates, { looked: t, high, crowded });
    if (crowded) {
      for (const plate of all) plate.way = 0;
      makeRoom(
        shown.filter(([ship]) => isMeant(n, ship)).map(([, plate]) => plate),
        high,
      );
    }
    if (resized) for (const plate of all) plate.rise = underBars(n, plate.anchor, plate.way, high);
  }
  // Above all slim ones.
  const whole: typeof shown = [];
  for (const one of shown)
    if (!plates.crowded || isMeant(n, one[0])) whole.push(one);
    else drawSlim(signs, ...one, high);
  // Those that hang down from above the picture lie under the names of nearer ships.
  const hangs = ({ rise }: Plate) => Math.min(0, rise);
  whole.sort(([, one], [, other]) => hangs(one) - hangs(other));
  for (const one of whole) drawPlate(n, signs, ...one, high);
  plates.named = whole;
}
