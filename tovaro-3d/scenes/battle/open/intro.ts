/** An assault on an island opens with a bombardment and boats that row ashore. */

import { out } from '../answers.ts';
import { camTo, nearShare, shareOf } from '../camera/camera.ts';
import { BEHIND } from '../camera/fit.ts';
import { CELL } from '../grid.ts';
import type { LandingPlan } from '../naval/api.ts';
import { LANDS } from '../naval/landing.ts';
import type { WarOpen, WarShip } from '../records.ts';
import { redraw } from '../squad.ts';
import type { BattleState } from '../state.ts';

export interface Intro {
  /** When it ends on the battle's clock; null when none plays. */
  until: number | null;
  /** When each squad is ashore; until then it is not drawn. */
  landAt: Map<string, number>;
}

export const createIntro = (): Intro => ({ until: null, landAt: new Map() });

/** The bombarding ships of an island whose record has none; they lie off the shore and do not fight. */
function introShips({ field, intro }: WarOpen): WarShip[] {
  const kinds = field.terrain === 'island' ? (intro.bombard?.ships ?? []) : [];
  return kinds.map((kind, i) => ({
    id: `intro${i + 1}`,
    side: LANDS,
    kind,
    hp: 100,
    hpMax: 100,
    pos: [Math.min(field.cols - 0.5, ((i + 0.5) * field.cols) / kinds.length), 1] as const,
    heading: 90,
    flagship: kind === 'flagship',
  }));
}

export const shipsOf = (w: WarOpen): readonly WarShip[] => (w.ships.length > 0 ? w.ships : introShips(w));

/** From the edge of the field's rows to the water before the island. */
const SHORE = 4.5 * CELL - 6;

function planOf(s: BattleState, w: WarOpen): LandingPlan {
  const { bombard, landing } = w.intro;
  const boats = Math.max(1, Math.round(landing?.boats ?? 0));
  const crews = Array.from({ length: Math.min(boats, landing?.units.length ?? 0) }, (_, boat) =>
    landing!.units
      .filter((_, k) => k % boats === boat)
      .map((id) => ({ id, color: s.units.get(id)?.record.general?.color ?? null })),
  );
  return {
    beachX: SHORE - (s.grid.rows * CELL) / 2,
    halfZ: (s.grid.cols * CELL) / 2,
    bomb: bombard && {
      ships: w.ships.length > 0 ? [] : introShips(w).map(({ id }) => id),
      targets: bombard.targets.flatMap((id) => s.builds.get(id)?.pos ?? []),
      guns: bombard.guns,
      seconds: bombard.seconds,
    },
    land: landing && { boats: landing.boats ?? 0, crews, seconds: landing.seconds },
  };
}

/** Starts it for an island that is attacked; a battle that is watched again does without. */
export function startIntro(s: BattleState): void {
  const { naval, battle, clock, grid } = s;
  if (!naval || !battle || grid.terrain !== 'island' || battle.replayed) return;
  const now = clock.now;
  const plan = planOf(s, battle);
  const landing = naval.landing(plan);
  if (!landing) {
    // Without a ship there is nothing to wait for: all are ashore.
    s.intro = { ...createIntro(), until: now };
    return;
  }
  const { total } = landing;
  const landAt = new Map([...landing.landAt].map(([id, after]) => [id, now + after]));
  s.intro = { until: now + total, landAt };
  // Soldiers jump out of their boats.
  for (const u of s.units.values()) if (u.side === LANDS) u.jumpAt = landAt.get(u.id) ?? now + total;
  if (battle.phase === 'battle') watch(s, plan.beachX, total);
}

/** Seconds in which the camera goes back to the field. */
const BACK = 1.6;

/** From behind the fleet, so that ships, boats and beach are in an upright picture. */
function watch(s: BattleState, beachX: number, total: number): void {
  const fleet = s.naval?.bounds();
  if (!fleet) return;
  const middle = fleet.c.clone().setX(beachX);
  const zoom = shareOf(s, { x: middle.x - fleet.c.x + fleet.x, z: fleet.z }, 0.5, BEHIND) / nearShare(s.cam);
  const times = { inT: 0, hold: total, outT: BACK };
  camTo(s, middle, { zoom, pitch: 0.75, az: BEHIND, ...times, kind: 'open' });
}

/** In every frame: squads are drawn anew while they land, and the host hears of the end once. */
export function tickIntro(s: BattleState, t: number): void {
  const { intro } = s;
  if (intro.until === null) return;
  for (const u of s.units.values()) if (u.side === LANDS) redraw(u);
  if (t < intro.until) return;
  s.intro = createIntro();
  out(s, { type: 'warIntroDone' });
}

/** Ends it with the next frame. */
export function skipIntro(s: BattleState): void {
  if (s.intro.until === null) return;
  s.naval?.cancelLanding();
  const { shot } = s.cam;
  if (shot?.kind === 'open') shot.hold = Math.max(0, s.clock.real - shot.t0 - shot.inT);
  s.intro = { until: s.clock.now, landAt: new Map() };
}

/** Whether a squad is still in its boat. */
export const atSea = (s: BattleState, u: { id: string; side: string }, t: number): boolean =>
  s.intro.until !== null && u.side === LANDS && t < (s.intro.landAt.get(u.id) ?? s.intro.until);
