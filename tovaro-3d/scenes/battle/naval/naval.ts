/** The ships of a battle. They decide nothing: they show what the server tells. */

import { set } from '../../../core/set.ts';
import { page } from '../../../services/page.ts';
import type { BattleContext } from '../context.ts';
import { CELL } from '../grid.ts';
import type { NavalLayer } from './api.ts';
import { createArcs, drawArcs } from './arcs.ts';
import { createCrews, drawCrews } from './crews.ts';
import { playEvent } from './events.ts';
import { createFleet, drawFleet } from './fleet.ts';
import { aimPoint, guns, impact } from './gunnery.ts';
import { cancelLanding, createLanding, frameLanding, land } from './landing.ts';
import { lookOf } from './looks.ts';
import { bindUnits, musterAll, setWind } from './muster.ts';
import { createOverlays, frameOverlays } from './overlays.ts';
import { shipNamedAt } from './plates.ts';
import { sail } from './sailing.ts';
import { afloat, isFlagship } from './ship.ts';
import { type NavalState, navalGroup } from './state.ts';
import { suffer } from './suffering.ts';
import { createWakes, drawWakes } from './wakes.ts';
import { bounds, bowOf, deckOf, ontoDeck, shipAt, shipOf, standAboard, standOf } from './whereabouts.ts';
import { aftermath, createWrecks, driftWrecks } from './wrecks.ts';

/** What a frame does, in order. */
const FRAME: readonly ((n: NavalState, t: number, dt: number) => void)[] = [
  sail,
  drawFleet,
  standAboard,
  drawWakes,
  suffer,
  driftWrecks,
  frameOverlays,
  frameLanding,
  drawArcs,
  drawCrews,
];

export function createNaval(ctx: BattleContext): NavalLayer {
  const group = navalGroup(ctx.root);
  const n: NavalState = {
    ctx,
    group,
    ships: new Map(),
    aboard: new Map(),
    stands: new Map(),
    bows: new Set(),
    archers: new Set(),
    wind: { yaw: 0, force: 1 },
    selected: null,
    tapped: null,
    winner: null,
    fleet: createFleet(group, ctx),
    wakes: createWakes(group, ctx),
    arcs: createArcs(group, ctx),
    crews: createCrews(group, ctx),
    wrecks: createWrecks(group, ctx),
    landing: createLanding(group, ctx),
    overlays: createOverlays(group, ctx),
  };
  const parts = [n.fleet, n.wakes, n.arcs, n.crews, n.wrecks, n.landing, n.overlays];
  const { ships } = n;
  const clear = () => {
    for (const part of parts) part.clear();
    for (const known of [ships, n.aboard, n.stands, n.bows, n.archers]) known.clear();
    set(n, { selected: null, tapped: null, winner: null });
  };

  const shown = () =>
    [...ships.values()].map(({ d, pos, visible, hp, sinkAt, burning }) => {
      const [x, z] = [pos.x, pos.z].map((at) => Number(at.toFixed(1)));
      return { id: d.id, kind: d.kind, x, z, visible, hp, sinkAt, burning };
    });
  page.__naval = shown;

  return {
    group,
    get count() {
      return ships.size;
    },
    set: (list, doomed) => musterAll(n, list, doomed),
    renew() {
      for (const part of parts) part.renew();
      for (const ship of ships.values()) ship.look = lookOf(ship.look.kind, ship.look.pirate, CELL, ctx.low());
    },
    clear,
    bindUnits: (squads) => bindUnits(n, squads),
    setWind: (wind) => setWind(n, wind),
    shipOf: (squad) => shipOf(n, squad),
    stand: (squad, out) => standOf(n, squad, out),
    bow: (squad, out, commander = true) => bowOf(n, squad, out, commander),
    deckOf: (ship, out) => deckOf(n, ship, out),
    ontoDeck: (squad, place) => ontoDeck(n, squad, place),
    frame(t, dt) {
      for (const pass of FRAME) pass(n, t, dt);
    },
    event: (event, t) => playEvent(n, event, t),
    shipLocal: (id) => ships.get(id)?.pos ?? null,
    shipAt: (point) => shipAt(n, point),
    shipNamedAt(point) {
      const ship = shipNamedAt(n, point);
      return ship ? { id: ship.d.id, mine: ship.mine } : null;
    },
    bounds: () => bounds(n),
    alive(id) {
      const ship = ships.get(id);
      return ship !== undefined && afloat(ship);
    },
    isMine: (id) => ships.get(id)?.mine === true,
    isFlag(id) {
      const ship = ships.get(id);
      return ship !== undefined && isFlagship(ship);
    },
    select: (selected, tapped) => set(n, { selected, tapped }),
    landing: (plan) => land(n, plan),
    cancelLanding: () => cancelLanding(n),
    aftermath: (winner) => aftermath(n, winner),
    guns: (id, target, count, t, number) => guns(n, id, target, count, t, number),
    aimPoint: (id, hit, part) => aimPoint(n, id, hit, part),
    impact: (id, point, hit, t) => impact(n, id, point, hit, t),
    dispose() {
      clear();
      for (const part of parts) part.dispose();
      group.removeFromParent();
      if (page.__naval === shown) page.__naval = undefined;
    },
  };
}
