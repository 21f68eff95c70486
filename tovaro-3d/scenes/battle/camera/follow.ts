/** What the camera follows by itself: the armies, the fleet, a ball between two ships, or a hero. */

import { Vector3 } from 'three';
import { clamp, damp, shortAngle, smooth01, turnTowards } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { CELL, cellPos } from '../grid.ts';
import { onField, petWorld } from '../places.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { attends, focused, heroUnit, keepFull, leaveShot, nearShare, shareOf } from './camera.ts';
import { homeOf, isWater } from './fit.ts';
import { ownLines } from './lines.ts';
import { closeness } from './view.ts';

/** The distance of the default view, as a share of that which shows the whole field. */
const panoZoom = ({ cam, phase }: BattleState): number => (phase === 'deploy' && !cam.whole ? cam.lines : 1);

const HOME = { pano: { pitch: 1 }, hero: { zoom: 0.78, pitch: 0.95 } };

/** Back to the default view. From behind its sails a ship would hide a hero. */
function goHome(s: BattleState): void {
  const { cam } = s;
  const { zoom, pitch } = cam.pano
    ? { ...HOME.pano, zoom: panoZoom(s) }
    : { ...HOME.hero, zoom: HOME.hero.zoom * nearShare(cam) };
  const yaw = cam.pano || !isWater(s.grid) ? cam.front : 0;
  set(cam, { zoom, pitch, yaw, goal: false, leaps: true });
  if (!cam.pano) return;
  const { x, z } = homeOf(cam.front, place);
  set(cam, { tx: x, tz: z });
}

/** Moves what the camera looks at towards a place of the world, and its distance as well if one is given. */
function ease({ cam }: BattleState, { x, y, z }: Vector3, rate: number, dt: number, zoom = cam.zoom): void {
  const share = damp(rate, dt);
  cam.tx += (x - cam.tx) * share;
  cam.tz += (z - cam.tz) * share;
  cam.lookY += (y - cam.lookY) * share;
  cam.zoom += (zoom - cam.zoom) * share;
}

const place = new Vector3();

/** Follows a ball's way for the most part of it; false when none flies. */
function ride(s: BattleState, dt: number): boolean {
  const { cam, clock, grid } = s;
  const { follow } = cam;
  if (!follow || cam.followOff || cam.shot) return false;
  const passed = (clock.now - follow.t0) / follow.dur;
  if (passed >= 1) {
    set(cam, { follow: null, followEnd: clock.now });
    cam.goal ||= grid.terrain !== 'sea';
    return false;
  }
  place.copy(follow.a).lerp(follow.b, 0.4 + 0.2 * smooth01(1.4 * passed));
  ease(s, place.setY(0), 2.2, dt, follow.zoom);
  return true;
}

/** The middle of the squads on the field, and how far they reach along both its axes. */
function landBounds(s: BattleState): { c: Vector3; x: number; z: number } | null {
  const [min, max] = [new Vector3(Infinity, 0, Infinity), new Vector3(-Infinity, 0, -Infinity)];
  for (const u of s.units.values()) {
    if (!onField(u) || u.leaving) continue;
    petWorld(s, u, place).setY(0);
    min.min(place);
    max.max(place);
  }
  if (min.x > max.x) return null;
  const { x, z } = max.clone().sub(min).divideScalar(2).addScalar(CELL);
  return { c: min.add(max).divideScalar(2), x, z };
}

/** Where they fight hand to hand, and the player's own squads first; null when nobody does. */
function clashAt({ units, grid }: BattleState): Vector3 | null {
  const all = [...units.values()].filter((u) => u.state === 'fight' && onField(u) && !u.leaving);
  const own = all.filter((u) => u.mine);
  const fighting = own.length > 0 ? own : all;
  if (fighting.length === 0) return null;
  const middle = new Vector3();
  for (const { cur } of fighting) middle.add(cellPos(grid, cur.x, cur.y, place));
  return middle.divideScalar(fighting.length);
}

/** How soon the picture is where it should be. */
const RATE = { armies: 1.2, led: 3 };

/** Shows the field, and in a fight only as much of it as is fought on; it comes near to the clash, and to who is led. */
function watch(s: BattleState, dt: number): void {
  const { cam, naval, grid, root } = s;
  const sea = grid.terrain === 'sea';
  if (!cam.whole && sea && naval) {
    const own = cam.ship === null ? null : naval.shipLocal(cam.ship);
    if (own) {
      ease(s, root.localToWorld(place.copy(own).setY(0)), 2.2, dt, clamp(42 / cam.base, 0.4, 0.6));
      return;
    }
    const fleet = naval.bounds();
    if (fleet) {
      ease(s, root.localToWorld(place.copy(fleet.c)), 1.5, dt, shareOf(s, fleet, 0.3));
      return;
    }
  }
  if (cam.slid) return;
  const armies = !sea && s.phase === 'battle' ? landBounds(s) : null;
  if (!armies) {
    ease(s, homeOf(cam.front, place), 5, dt);
    return;
  }
  const led = focused(s);
  const near = led ? petWorld(s, led).setY(0) : clashAt(s);
  const all = cam.whole ? 1 : shareOf(s, armies, 0.5);
  const zoom = near ? Math.min(all, cam.near) : all;
  const at = keepFull(s, root.localToWorld(near ?? armies.c), zoom);
  ease(s, at, led ? RATE.led : RATE.armies, dt, zoom);
}

/** The height of soldiers' eyes, and of those of pets of size 1. */
const EYES = { soldier: 0.8, pet: 0.55 };

export function eyesOf(s: BattleState, u: SquadState, to = new Vector3()): Vector3 {
  petWorld(s, u, to).y += u.led && u.general ? EYES.pet * u.general.scale : EYES.soldier;
  return to;
}

/** From straight ahead one would see the back of whoever it fights. */
const ASIDE = 0.7;

/** How soon the view has turned back from a face. */
const BACK = 4;

/** Whoever has just come near to a hero also sees its face, and from afar the field lies as before. */
function face({ cam, root }: BattleState, hero: SquadState, dt: number): void {
  const near = closeness(cam.base * cam.zoom);
  const { yaw } = cam;
  if (cam.zoomInT > 0 && near > 0.35) {
    const face = hero.yaw + root.rotation.y;
    const side = shortAngle(yaw - face) < 0 ? -ASIDE : ASIDE;
    cam.yaw = turnTowards(yaw, face + side, damp(2.2 * near, dt));
  } else if (near === 0) cam.yaw -= cam.faced * damp(BACK, dt);
  cam.faced += shortAngle(cam.yaw - yaw);
  cam.zoomInT = Math.max(0, cam.zoomInT - dt);
}

/** Whom one sees from near: a hero, else the squad nearest to what the camera looks at, and an own one first. */
function inSight(s: BattleState): SquadState | undefined {
  const hero = heroUnit(s);
  if (hero) return hero;
  const { cam, units, root } = s;
  const all = [...units.values()].filter(onField);
  const own = all.filter((u) => u.mine);
  const away = (u: SquadState) => {
    const { x, z } = root.localToWorld(petWorld(s, u, place));
    return Math.hypot(x - cam.tx, z - cam.tz);
  };
  const [nearest] = (own.length > 0 ? own : all).map((u) => ({ u, d: away(u) })).sort((a, b) => a.d - b.d);
  return nearest?.u;
}

/** Stays with them. */
function stay(s: BattleState, dt: number): void {
  const hero = inSight(s);
  if (!hero) return;
  face(s, hero, dt);
  ease(s, keepFull(s, s.root.localToWorld(eyesOf(s, hero, place)), s.cam.zoom), 6, dt);
}

/** From this share of the view of the whole field one looks at the own rows, and from half as far at a squad. */
const NEAR = 0.6;

const lines = new Vector3();

/** Two fingers that only mean to zoom also turn a little. */
const ASKEW = 0.35;

function straighten({ cam, gestures }: BattleState, dt: number): void {
  const off = shortAngle(cam.yaw - cam.front);
  if (!gestures?.busy() && Math.abs(off) < ASKEW) cam.yaw = cam.front + off * (1 - damp(BACK, dt));
}

/** While squads are placed, the picture moves to their rows as it comes near, and never to empty ground. */
export function lineUp(s: BattleState, dt: number): void {
  const { cam, root, grid } = s;
  const zoom = cam.pano ? panoZoom(s) : cam.zoom;
  const near = cam.lines < 1 ? cam.lines : NEAR;
  const close = smooth01(2 * (1 - zoom / near));
  const squad = inSight(s);
  const { x, y } = ownLines(s);
  root.localToWorld(cellPos(grid, x, y, lines)).add(homeOf(cam.front, place));
  place.lerp(lines, clamp((1 - zoom) / (1 - near), 0, 1));
  if (squad) face(s, squad, dt);
  if (squad && close > 0) place.lerp(root.localToWorld(eyesOf(s, squad, lines)), close);
  else if (!cam.pano) straighten(s, dt);
  ease(s, place, 5, dt, zoom);
}

/** A squad that has been selected for orders comes into the picture, also from the host's cards. */
function attend({ cam, hands, phase, grid }: BattleState): void {
  const { selected } = hands;
  if (phase !== 'battle' || grid.terrain === 'sea' || cam.led === selected) return;
  if (selected) set(cam, { focus: selected, slid: false });
  else if (cam.focus === cam.led && !cam.userZoomed) cam.focus = null;
  cam.led = selected;
}

/** In every frame: lets the camera follow what it looks at. */
export function camFollow(s: BattleState, dt: number): void {
  const { cam } = s;
  attend(s);
  if (attends(s)) leaveShot(s);
  if (cam.goal) goHome(s);
  if (cam.pano && ride(s, dt)) return;
  // A fleet is shown as it lies.
  if (s.phase === 'deploy' && !(cam.pano && s.grid.terrain === 'sea')) lineUp(s, dt);
  else if (cam.pano) watch(s, dt);
  else stay(s, dt);
}
