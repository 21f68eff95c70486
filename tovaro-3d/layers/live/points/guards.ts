/** Who camps beside a wild point: its guards around their fire, and rebels who gather before its gate. */

import { Group } from 'three';
import type { Standing } from '../../../art/env/gatherings.ts';
import { type Pose, shortAngle } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import { shadePool } from '../../../services/gl/shade.ts';
import { dryTurn, isOpenGround, type TileAt } from '../marches/ground.ts';
import { burn, type Company, put, putSoldier } from '../marches/place.ts';
import { beside } from '../marches/track.ts';
import type { LiveModels } from '../models.ts';
import { REBEL, type WildPoint } from './records.ts';

const CANVAS = 0xf0e4c8;
const TENT = [1.4, 1.2, 1.7] as const;

/** Where a point stands, how far it reaches, and on which side its guards camp. */
interface Site extends Pose {
  reach: number;
  side: number;
}

interface Guards {
  group: Group;
  begin(): void;
  /** Puts those of one point into the picture. */
  show(point: WildPoint, site: Site, camps: Camps): void;
  end(): void;
  dispose(): void;
}

/** Seen from the middle of the point, at an angle from its gate towards the east. */
const around = (site: Site, angle: number, away: number, turn = 0): Pose =>
  beside({ ...site, yaw: site.yaw + angle }, away, 0, turn);

/** From a point's edge to the fire of its guards, and to the far side of their tents. */
const FIRE = 1.5;
export const CAMP_DEPTH = 3;
/** East, west, and behind the point: its gate looks south. */
const CAMP_SIDES = [Math.PI / 2, -Math.PI / 2, Math.PI];

/** How far the tents of a camp stand to both sides of its fire. */
const tentAside = (i: number) => 2.4 + 2.2 * (i >> 1);

/** The side of a point on which most of the ground lies open. */
export function campSide(site: Omit<Site, 'side'>, band: number, tileAt: TileAt): number {
  const wide = Math.ceil(tentAside(band - 1) + 1);
  const open = CAMP_SIDES.map((side) => {
    let count = 0;
    for (let ahead = 0; ahead <= CAMP_DEPTH; ahead++)
      for (let aside = -wide; aside <= wide; aside++) {
        if (isOpenGround(tileAt, beside({ ...site, yaw: site.yaw + side }, site.reach + ahead, aside))) count++;
      }
    return count;
  });
  return CAMP_SIDES[open.indexOf(Math.max(...open))]!;
}

interface Tent extends Pose {
  size: number;
  team: number;
}

/** What stands in the camps at a point. */
export interface Camps {
  fire: Pose | null;
  tents: readonly Tent[];
}

/**
 * Tents that open towards a fire beside the point, or one beside the gate; and a crescent of red ones that look at the
 * gate: in front of water it goes round the point, but not into the camp.
 */
export function campsOf({ band, guards, rallying, team }: WildPoint, site: Site, tileAt: TileAt): Camps {
  const tents: Tent[] = [];
  const away = site.reach + FIRE;
  const hasFire = guards !== null && guards !== 'militia';
  if (guards === 'militia') {
    const at = (turn: number) => around(site, turn - 0.35, site.reach + 1.2);
    tents.push({ ...at(dryTurn(tileAt, (turn) => [at(turn)])), size: 0.75, team: CANVAS });
  }
  for (let i = 0; hasFire && i < band; i++) {
    const side = i % 2 ? -1 : 1;
    const at = around(site, site.side + (side * tentAside(i)) / away, away, (side * Math.PI) / 2);
    tents.push({ ...at, size: 0.95, team: i % 2 ? team : CANVAS });
  }
  if (rallying) {
    const count = 2 + band;
    const far = site.reach + 2.6;
    const tentsAt = (turn: number) =>
      Array.from({ length: count }, (_, i) => around(site, turn + (2.1 * (i - (count - 1) / 2)) / far, far, Math.PI));
    const isFree = (turn: number) => !guards || Math.abs(shortAngle(turn - site.side)) > 1.3;
    for (const at of tentsAt(dryTurn(tileAt, tentsAt, isFree))) tents.push({ ...at, size: 0.9, team: REBEL });
  }
  return { fire: hasFire ? around(site, site.side, away) : null, tents };
}

/** The room that a fire and a tent of size 1 take. */
const FIRE_ROOM = 0.5;
const TENT_ROOM = 0.9;

/** What pets go round there. */
export function standingAtCamps({ fire, tents }: Camps): Standing[] {
  return [
    ...(fire ? [{ x: fire.x, z: fire.z, r: FIRE_ROOM }] : []),
    ...tents.map(({ x, z, size }) => ({ x, z, r: TENT_ROOM * size })),
  ];
}

/** Guards around their fire, and two before the gate. */
function men(kit: Company, { id, band, team }: WildPoint, site: Site, fire: Pose, low: boolean): void {
  const count = low ? 1 + band : 2 + 2 * band;
  for (let i = 0; i < count; i++) {
    const sentry = i < 2;
    const at = sentry
      ? beside(site, site.reach + 0.5, i ? 0.95 : -0.95)
      : beside({ ...fire, yaw: (2 * Math.PI * i) / (count - 2) + 0.4 }, 1.05 + 0.05 * count, 0, Math.PI);
    // Gold armour is for royal guards.
    putSoldier(kit, 'infantry', band > 2 ? 2 : 1, at, { team, seed: i + id.length });
  }
}

export function createGuards(quality: Quality, models: LiveModels): Guards {
  const shade = shadePool();
  const kit: Company = { models, shade, dry: false };
  const group = new Group().add(shade.mesh);
  return {
    group,
    begin: () => shade.begin(),
    show(point, site, { fire, tents }) {
      for (const at of tents) put(kit, models.prop('tent'), at, { scale: at.size, team: at.team, bulk: TENT });
      if (!fire) return;
      burn(kit, fire);
      men(kit, point, site, fire, quality === 'low');
    },
    end: () => shade.end(),
    dispose() {
      shade.dispose();
      group.removeFromParent();
    },
  };
}
