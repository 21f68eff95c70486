/** Who camps beside a wild point: its guards around their fire, and rebels who gather before its gate. */

import { Group } from 'three';
import type { Quality } from '../../../core/quality.ts';
import { shadePool } from '../../../services/gl/shade.ts';
import { burn, type Company, put, putSoldier } from '../marches/place.ts';
import { beside, type Pose } from '../marches/track.ts';
import type { LiveModels } from '../models.ts';
import { REBEL, type WildPoint } from './records.ts';

const CANVAS = 0xf0e4c8;
const TENT = [1.4, 1.2, 1.7] as const;

/** Where a point stands, and how far it reaches. */
export interface Site extends Pose {
  reach: number;
}

export interface Guards {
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

/** On the east side: tents that open towards a fire, and two guards before the gate. */
function camp(kit: Company, { id, band, team }: WildPoint, site: Site, low: boolean): void {
  const away = site.reach + 1.5;
  const fire = around(site, Math.PI / 2, away);
  burn(kit, fire);
  for (let i = 0; i < band; i++) {
    const side = i % 2 ? -1 : 1;
    const aside = (side * (2.4 + 2.2 * (i >> 1))) / away;
    tent(kit, around(site, Math.PI / 2 + aside, away, (side * Math.PI) / 2), 0.95, i % 2 ? team : CANVAS);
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
