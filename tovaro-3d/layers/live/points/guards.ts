/** Who camps beside a wild point: its guards around their fire, and rebels who gather before its gate. */

import { Group } from 'three';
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
  show(point: WildPoint, site: Site, tileAt: TileAt): void;
  end(): void;
  dispose(): void;
}

const tent = (kit: Company, at: Pose, scale: number, team: number) =>
  put(kit, kit.models.prop('tent'), at, { scale, team, bulk: TENT });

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

/** Tents that open towards a fire beside the point, and two guards before its gate. */
function camp(kit: Company, { id, band, team }: WildPoint, site: Site, low: boolean): void {
  const away = site.reach + FIRE;
  const fire = around(site, site.side, away);
  burn(kit, fire);
  for (let i = 0; i < band; i++) {
    const side = i % 2 ? -1 : 1;
    const aside = (side * tentAside(i)) / away;
    tent(kit, around(site, site.side + aside, away, (side * Math.PI) / 2), 0.95, i % 2 ? team : CANVAS);
  }
  const men = low ? 1 + band : 2 + 2 * band;
  for (let i = 0; i < men; i++) {
    const sentry = i < 2;
    const at = sentry
      ? beside(site, site.reach + 0.5, i ? 0.95 : -0.95)
      : beside({ ...fire, yaw: (2 * Math.PI * i) / (men - 2) + 0.4 }, 1.05 + 0.05 * men, 0, Math.PI);
    // Gold armour is for royal guards.
    putSoldier(kit, 'infantry', band > 2 ? 2 : 1, at, { team, seed: i + id.length });
  }
}

/** One tent beside the gate. */
function militia(kit: Company, site: Site, tileAt: TileAt): void {
  const at = (turn: number) => around(site, turn - 0.35, site.reach + 1.2);
  tent(kit, at(dryTurn(tileAt, (turn) => [at(turn)])), 0.75, CANVAS);
}

/** A crescent of red tents that look at the gate. In front of water it goes round the point, but not into the camp. */
function rally(kit: Company, { band, guards }: WildPoint, site: Site, tileAt: TileAt): void {
  const count = 2 + band;
  const away = site.reach + 2.6;
  const tentsAt = (turn: number) =>
    Array.from({ length: count }, (_, i) => around(site, turn + (2.1 * (i - (count - 1) / 2)) / away, away, Math.PI));
  const isFree = (turn: number) => !guards || Math.abs(shortAngle(turn - site.side)) > 1.3;
  for (const at of tentsAt(dryTurn(tileAt, tentsAt, isFree))) tent(kit, at, 0.9, REBEL);
}

export function createGuards(quality: Quality, models: LiveModels): Guards {
  const shade = shadePool();
  const kit: Company = { models, shade, dry: false };
  const group = new Group().add(shade.mesh);
  return {
    group,
    begin: () => shade.begin(),
    show(point, site, tileAt) {
      if (point.guards === 'militia') militia(kit, site, tileAt);
      else if (point.guards) camp(kit, point, site, quality === 'low');
      if (point.rallying) rally(kit, point, site, tileAt);
    },
    end: () => shade.end(),
    dispose() {
      shade.dispose();
      group.removeFromParent();
    },
  };
}
