/** A battle opens from its record, and everything of it goes before the next one. */

import { shapeField } from '../../../art/war/field/land.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { set } from '../../../core/set.ts';
import { curLang } from '../../../services/text/text.ts';
import { out, postUnits } from '../answers.ts';
import { beginView, fitBase, placeCam } from '../camera/camera.ts';
import { lineUp } from '../camera/follow.ts';
import { buildBuilding, freeBuilding, refreshWallTop, wallHeight } from '../field/buildings.ts';
import { setCapture } from '../field/capture.ts';
import { buildDeco, clearDeco } from '../field/deco.ts';
import { sfx } from '../fight/sound.ts';
import { CELL, cellPos, rearward, wx } from '../grid.ts';
import { dropDrag } from '../hands/deploy.ts';
import { createNaval } from '../naval/naval.ts';
import { isOurs } from '../places.ts';
import type { Side, WarOpen } from '../records.ts';
import { hideBanner } from '../screen/banners.ts';
import { clearFloats } from '../screen/floats.ts';
import { drawTip, relabel } from '../screen/hud.ts';
import { TEAM } from '../screen/names.ts';
import { clearCorpses } from '../squads/fallen.ts';
import { pickCommanders } from '../squads/leaders.ts';
import { buildUnit, freeUnit } from '../squads/squads.ts';
import type { BattleState } from '../state.ts';
import { createQueue, type StepQueue } from '../steps/queue.ts';
import { shipsOf, startIntro } from './intro.ts';
import { newFight } from './new-fight.ts';
import { makeShaders } from './prewarm.ts';

/** Frees what a battle has drawn and forgets the rest of it. The scene is ready for the next one. */
export function closeBattle(s: BattleState): void {
  s.clock.clear();
  s.land.clear();
  s.naval?.clear();
  for (const u of s.units.values()) freeUnit(u);
  for (const b of s.builds.values()) freeBuilding(b);
  clearCorpses(s);
  s.models.letPetsGo();
  clearFloats(s);
  clearGround(s);
  clearDeco(s);
  s.fx.clear();
  s.vfx.clear();
  dropDrag(s);
  hideBanner(s);
  set(s.cam, { shot: null, past: null, follow: null });
  s.hud.on = false;
  s.guard.told.clear();
  set(s, newFight());
  drawTip(s);
}

export function clearGround(s: BattleState): void {
  for (const piece of [...s.ground.children]) disposeTree(piece);
  s.water = null;
}

/** Colours for those who came without one. */
const SYSTEM: Readonly<Record<string, number>> = { garrison: 0x8a8a7a, volunteers: 0xb08a4a };

function setTeams(s: BattleState, { teams }: WarOpen): void {
  for (const { id, side, name, color, emblem } of teams) {
    const own = SYSTEM[id] ?? (side === s.mySide ? TEAM.me : TEAM.foe);
    s.teams.set(id, { side, name, color: color ?? own, emblem });
  }
}

function setGrid({ grid }: BattleState, { field, buildings }: WarOpen): void {
  const { cols, rows, deployRows, terrain } = field;
  const siege = !['field', 'sea', 'island'].includes(terrain);
  set(grid, { cols, rows, deployRows, terrain, siege });
  if (siege) grid.wallRow = wallRowOf(field, buildings);
}

function wallRowOf({ wallRow, rows, deployRows }: WarOpen['field'], buildings: WarOpen['buildings']): number {
  const wall = buildings.find(({ kind }) => kind === 'wall' || kind === 'gate');
  return Math.round(wallRow ?? wall?.pos[1] ?? rows - deployRows);
}

/** The ground belongs to the tier as well. */
export function* layGround(s: BattleState, { field, buildings }: WarOpen): Generator<void, void> {
  const { cols, rows, terrain, siege } = s.grid;
  const { point } = s.capture;
  const wall = buildings.find(({ kind }) => kind === 'wall');
  const ground = yield* shapeField(s.ground, {
    cols,
    rows,
    terrain,
    siege,
    low: s.low,
    seed: 9,
    seaBg: field.seaBg,
    wallX: wx(s.grid, wallRowOf(field, buildings)),
    wallH: wallHeight(wall?.level ?? 2),
    capture: point && { x: point.at.x, z: point.at.z, r: point.r },
  });
  s.water = ground.userData.waterT ?? null;
}

/** The field without anybody on it. */
export function* openField(s: BattleState, w: WarOpen): Generator<void, void> {
  setGrid(s, w);
  const { capture } = w.field;
  if (capture) s.capture.point = { at: cellPos(s.grid, ...capture.pos), r: (capture.r + 0.5) * CELL };
  clearGround(s);
  yield* layGround(s, w);
}

function setNavy(s: BattleState, w: WarOpen): void {
  const { field, ships, units } = w;
  s.naval?.dispose();
  s.naval = null;
  if (field.terrain !== 'sea' && field.terrain !== 'island' && ships.length === 0) return;
  s.naval = createNaval(s.lent);
  s.naval.set(shipsOf(w));
  s.naval.bindUnits(units);
  s.naval.setWind(field.wind);
  // Shows everybody once, so that their shaders are made with all others.
  s.naval.frame(s.clock.now, 0);
}

/** What the force bars begin with. */
function setStrength(s: BattleState, { forces, start, reserve }: WarOpen): void {
  const mean = (side: Side) => {
    const men = [...s.units.values()]
      .filter((u) => u.side === side && u.kind !== 'commander' && u.menMax > 0)
      .map(({ menMax }) => menMax);
    return men.length > 0 ? men.reduce((sum, n) => sum + n, 0) / men.length : 0;
  };
  const reserveMen = { a: mean('a'), b: mean('b') };
  s.strength = { now: forces, end: null, start: { ...start }, reserve: { ...reserve }, reserveMen };
}

/** Squads that have just marched here walk onto their cells. */
function walkIn(s: BattleState): void {
  const t = s.clock.now;
  for (const u of s.units.values()) {
    if (!isOurs(s, u) || !u.placed) continue;
    u.from.y = u.cur.y = u.to.y + 3 * rearward(u.side);
    set(u, { t0: t + 0.2, dur: 1.8, state: 'move' });
  }
  s.clock.later(t + 2.1, () => {
    for (const u of s.units.values()) if (isOurs(s, u) && u.state === 'move' && !u.ordered) u.state = u.told.state;
  });
}

/** Once for each battle that is already being fought. */
function soundHorn(s: BattleState, { id, finished }: WarOpen): void {
  if (s.phase !== 'battle' || finished || s.horns.has(id)) return;
  s.horns.add(id);
  s.clock.later(s.clock.now + 0.5, () => {
    sfx(s, 'war_horn');
    sfx(s, 'march_drum', null, 0.9);
  });
}

/** Those of the battle that opened last, maybe in a scene that has closed since. */
let lastSteps: StepQueue | undefined;

/** Puts the battle on its field. All its models have to be there. */
export function open(s: BattleState, w: WarOpen): void {
  s.battle = w;
  set(s, {
    lang: w.lang ?? curLang(),
    mySide: w.mySide,
    spectator: w.spectator,
    stepMs: w.stepMs,
    marchUntil: w.marchUntil,
    phase: w.phase,
  });
  s.hud.on = w.hud.deploy || w.hud.top || w.hud.banner;
  s.cam.fights = s.phase === 'battle';
  fitBase(s);
  beginView(s);
  setTeams(s, w);
  s.root.rotation.y = s.mySide === 'b' ? Math.PI : 0;
  relabel(s);
  for (const d of w.buildings) s.builds.set(d.id, buildBuilding(s, d));
  refreshWallTop(s);
  buildDeco(s);
  if (w.capture) setCapture(s, w.capture, true);
  pickCommanders(s, w.units);
  for (const d of w.units) s.units.set(d.id, buildUnit(s, d));
  setStrength(s, w);
  setNavy(s, w);
  startIntro(s);
  s.layers.fadeIn();
  if (w.enter) walkIn(s);
  s.steps = lastSteps = createQueue(w, s.clock.now, lastSteps);
  soundHorn(s, w);
  s.endsAt = s.phase === 'deploy' ? w.deploy.endsAt : w.battleEndsAt;
  if (s.phase === 'deploy') lineUp(s, Number.POSITIVE_INFINITY);
  s.dirty = true;
  placeCam(s);
  s.land.open(w);
}

/** The first picture may come, and the host may know. */
export function present(s: BattleState, w: WarOpen): void {
  makeShaders(s);
  out(s, { type: 'warReady', id: w.hostId });
  s.options.onZone?.(s.phase === 'deploy' ? 'war_deploy' : 'war_battle');
  postUnits(s);
}
