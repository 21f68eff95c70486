/** Pirates and the own navy, in formation. */

import { NAVY_KINDS } from '../../../art/war/ships/navy.ts';
import type { Point } from '../../../core/motion.ts';
import { T } from '../../../services/text/text.ts';
import type { SeaContext } from '../context.ts';
import type { SeaShip } from '../kinds.ts';
import { type BoatWish, boatKey } from './boat.ts';
import { onLeg } from './merchants.ts';
import type { Navy } from './records.ts';

/** Most ships of a fleet that are drawn. */
const DRAWN = 3;
const SPACING = 4.2;
const PIRATE = 0x3a3030;
const PINK = 0xf2a3b8;
/** How far the clouds part around them. */
const PIRATES_SHOW = 26;
const NAVY_SHOWS = 34;

interface Sailing extends Point {
  yaw: number;
  moving: boolean;
}

const isNavy = (kind: string) => (NAVY_KINDS as readonly string[]).includes(kind);

function pirateShip(kind: string): SeaShip {
  if (isNavy(kind)) return `pirate_${kind}` as SeaShip;
  return kind === 'pirate_brig' ? kind : 'pirate_sloop';
}

function navyShip(kind: string): SeaShip {
  if (isNavy(kind)) return kind as SeaShip;
  return kind.includes('galleon') ? 'war_galleon' : 'warship';
}

/** How far a ship keeps behind the first, and to its side. */
export function stationOf(formation: string, i: number, n: number): readonly [behind: number, side: number] {
  if (formation === 'column') return [SPACING * i, 0];
  if (formation === 'line') return [0, (i - (n - 1) / 2) * SPACING * 0.9];
  return i === 0 ? [0, 0] : [3.6 * Math.ceil(i / 2), i % 2 ? 2.2 : -2.2];
}

function inFormation(
  ctx: SeaContext,
  ships: readonly SeaShip[],
  { x, y, yaw, moving }: Sailing,
  formation: string,
  common: Pick<BoatWish, 'owner' | 'id' | 'color' | 'name' | 'tail' | 'mine' | 'shown'>,
): BoatWish[] {
  // Behind the first ship as it turns: the last ones would leap round it.
  const looks = ctx.boats.get(boatKey(common.owner, common.id))?.yaw ?? yaw;
  const [ahead, across] = [Math.sin(looks), Math.cos(looks)];
  return ships.slice(0, DRAWN).map((ship, index, all) => {
    const [behind, side] = stationOf(formation, index, all.length);
    return {
      ...common,
      index,
      ship,
      name: index === 0 ? common.name : '',
      x: x - ahead * behind + across * side,
      z: y - across * behind - ahead * side,
      yaw,
      moving,
      pet: false,
    };
  });
}

function navyAt({ at, sail }: Navy, t: number): Sailing | null {
  if (!sail) return at && { ...at, yaw: Math.PI / 2, moving: false };
  return onLeg(sail, t) ?? { ...(at ?? { x: 0, y: 0 }), yaw: 0, moving: false };
}

/** Their ships for this frame. Sets `ctx.fleet`, and parts the clouds around them with `ctx.layers.fog.part`. */
export function fleetBoats(ctx: SeaContext): BoatWish[] {
  const { data, layers, shipNow } = ctx;
  const own = data.navy?.ships.map(navyShip) ?? [];
  const home = own.length > 0 && data.navy ? navyAt(data.navy, shipNow) : null;
  const pirates = data.pirates.map((fleet) => {
    const { x, y, yaw, leg } = fleet;
    return { fleet, at: { x, y, yaw, moving: false, ...onLeg(leg, shipNow) } };
  });
  ctx.fleet = home && { x: home.x, y: home.y };
  // The own fleet first: there is room for a few only.
  layers.fog.part([
    ...(home ? [{ x: home.x, z: home.y, radius: NAVY_SHOWS }] : []),
    ...pirates.map(({ at }) => ({ x: at.x, z: at.y, radius: PIRATES_SHOW })),
  ]);

  const boats = pirates.flatMap(({ fleet, at }) => {
    const kinds = (fleet.ships.length > 0 ? fleet.ships : ['pirate_sloop']).map(pirateShip);
    const words = { name: `☠ ${fleet.name || T('海盗')}`, tail: fleet.level ? ` Lv. ${fleet.level}` : '' };
    const common = { owner: 'pirate', id: fleet.id, color: PIRATE, ...words, mine: false } as const;
    return inFormation(ctx, kinds, at, 'wedge', { ...common, shown: layers.fog.lit(at.x, at.y) });
  });
  if (!home) return boats;
  const common = { owner: 'navy', id: '', color: PINK, name: T('⚓ 我的舰队'), mine: true, shown: true } as const;
  return [...boats, ...inFormation(ctx, own, home, data.navy!.formation, common)];
}
