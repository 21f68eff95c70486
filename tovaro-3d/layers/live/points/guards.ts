/** Who camps beside a wild point: its guards around their fire, and rebels who gather before its gate. */

import { Group } from 'three';
import type { Pose } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import { shadePool } from '../../../services/gl/shade.ts';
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
  show(point: WildPoint, site: Site): void;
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
/** Grass, woods, sand, earth and rock: no water, and nobody's ground or way. */
const CAMP_GROUND = 'gFckq';

/** How far the tents of a camp stand to both sides of its fire. */
const tentAside = (i: number) => 2.4 + 2.2 * (i >> 1);

/** The side of a point on which most of the ground lies open. */
export function campSide(site: Omit<Site, 'side'>, band: number, tileAt: (x: number, y: number) => string): number {
  const wide = Math.ceil(tentAside(band - 1) + 1);
  const open = CAMP_SIDES.map((side) => {
    let count = 0;
    for (let ahead = 0; ahead <= CAMP_DEPTH; ahead++)
      for (let aside = -wide; aside <= wide; aside++) {
        const { x, z } = beside({ ...site, yaw: site.yaw + side }, site.reach + ahead, aside);
        if (CAMP_GROUND.includes(tileAt(Math.floor(x), Math.floor(z)) || ' ')) count++;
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

/** A crescent of red tents that look at the gate. */
function rally(kit: Company, { band }: WildPoint, site: Site): void {
  const count = 2 + band;
  const away = site.reach + 2.6;
  for (let i = 0; i < count; i++)
    tent(kit, around(site, (2.1 * (i - (count - 1) / 2)) / away, away, Math.PI), 0.9, REBEL);
}

export function createGuards(quality: Quality, models: LiveModels): Guards {
  const shade = shadePool();
  const kit: Company = { models, shade, dry: false };
  const group = new Group().add(shade.mesh);
  return {
    group,
    begin: () => shade.begin(),
    show(point, site) {
      if (point.guards === 'militia') tent(kit, around(site, -0.35, site.reach + 1.2), 0.75, CANVAS);
      else if (point.guards) camp(kit, point, site, quality === 'low');
      if (point.rallying) rally(kit, point, site);
    },
    end: () => shade.end(),
    dispose() {
      shade.dispose();
      group.removeFromParent();
    },
  };
}
