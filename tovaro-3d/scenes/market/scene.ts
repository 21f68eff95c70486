/** The market street: the own pet strolls along a lane of stalls, and each of them answers a tap. */

import { DirectionalLight, Fog, HemisphereLight, Vector3 } from 'three';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { disposeTree } from '../../core/dispose.ts';
import { clamp, lerp, turnTowards } from '../../core/motion.ts';
import { isRecord, type Outside, text } from '../../core/outside.ts';
import { aim } from '../../services/input/aim.ts';
import { createOrbitView } from '../../services/input/orbit.ts';
import { T } from '../../services/text/text.ts';
import { countTriangles } from '../interiors/triangles.ts';
import { createActor, focusOn } from '../stage/actor.ts';
import { corners, setPicture } from '../stage/fit.ts';
import { createStage } from '../stage/stage.ts';
import type { MarketData, MarketStreet, MarketStreetOptions } from './api.ts';
import { type Card, createCards } from './cards.ts';
import { type Framing, frame } from './framing.ts';
import { type BuiltLane, buildLane } from './lane.ts';
import { ASIDE, type LaneLayout, layLane, outlineOf, type PlacedStall } from './layout.ts';
import { isVacant, type Lane, laneOf, listed, mergeStalls, normStall, STREETS } from './records.ts';
import { createSigns } from './signs.ts';
import { tickVendors } from './vendors/vendors.ts';

const ENTRANCE = new Vector3(0, 0, 1.4);
const REFRESH_S = 0.3;
/** How far from the middle of the lane pets stroll. */
const STROLL = 1.35;

export function createMarketStreet(
  el: HTMLElement,
  init: MarketData,
  options: MarketStreetOptions = {},
): MarketStreet | null {
  const stage = createStage(el, {
    ...options,
    label: T('集市'),
    notice: T('正在进门…'),
    background: 0x3a2c3e,
    fade: 0.6,
  });
  if (!stage) return null;
  const { scene, camera, canvas, low, poke } = stage;
  stage.setLazy(low);
  setNightGlow(0.5);
  scene.fog = new Fog(0x3a2c3e, 18, 40);
  const sun = new DirectionalLight(0xffe0b0, 1.6);
  sun.position.set(-6, 10, 6);
  scene.add(new HemisphereLight(0xffe8d0, 0x4a3828, 2.1), sun);
  const send = (type: string, fields: object) => options.onMarket?.({ type, ...fields });

  const pet = createActor(options, low, 0.78);
  scene.add(pet.group);
  const signs = createSigns();
  const cards = createCards(scene, low, poke);
  const stalls = new Map<string, Outside>();
  let lane: Lane = 'material';
  let layout: LaneLayout = { placed: [], zEnd: -10.2 };
  let built: BuiltLane | null = null;
  let focus: string | null = null;
  const target = ENTRANCE.clone();
  let heading = Math.PI;
  let walking = false;
  let sinceRefresh = 0;

  const find = (id: string | null) => layout.placed.find(({ s }) => s.id === id);

  function rebuild(): void {
    if (built) disposeTree(built.group);
    cards.clear();
    layout = layLane(listed(stalls, lane));
    built = buildLane(lane, layout, signs, low);
    scene.add(built.group);
    if (!find(focus)) focus = null;
    goToFocus();
    showGoods();
    poke();
  }

  /** To the counter of the focused stall, wherever that stands by now, or back into the lane. */
  function goToFocus(): void {
    const stall = find(focus);
    if (!stall) {
      target.x = clamp(target.x, -STROLL, STROLL);
      return;
    }
    // Close before the counter, where it hides no goods: at the stall's end, or nearer in a narrow picture.
    target.set(stall.side * 1.65, 0, stall.z + 1.05 - 0.4 * uprightness());
    heading = (stall.side * Math.PI) / 2;
  }

  function showGoods(): void {
    sinceRefresh = 0;
    cards.refresh(layout.placed, focus, find(focus)?.z ?? pet.group.position.z);
  }

  function setFocus(id: string | null, tell = true): void {
    const stall = find(id);
    focus = stall ? stall.s.id : null;
    goToFocus();
    showGoods();
    if (tell) {
      const npc = stall?.s.npc;
      send('stallFocus', {
        stallId: focus,
        vacant: stall !== undefined && isVacant(stall.s),
        ...(npc && { npc: true, rentable: npc.rentable }),
      });
    }
    poke();
  }

  function setStreet(next: Lane, tell: boolean): void {
    lane = next;
    focus = null;
    pet.group.position.copy(ENTRANCE);
    pet.group.rotation.y = heading = Math.PI;
    target.copy(ENTRANCE);
    rebuild();
    base.copy(START);
    if (tell) send('marketStreet', { street: lane });
  }

  // The camera's own place, and where it wants to be.
  const START = new Vector3(0, 2.75, 6);
  const base = START.clone();
  const look = new Vector3(0, 0.9, -1);
  const [wantedBase, wantedLook] = [new Vector3(), new Vector3()];
  let picture: Framing | null = null;
  const orbit = createOrbitView(null, { yawFar: Math.PI });
  orbit.setFocus(() => focusOn(pet.group));

  /** A pet that stands there, with its wings. */
  const around = ({ x, z }: Vector3) => corners(0.6, 0.8, -0.3, 0.3).map((p) => p.add(new Vector3(x, 0, z)));

  /** Both rows ahead, the lanterns over them, and the lane's name at its end. */
  const laneFrom = (z: number) => [
    ...corners(2.6, 2.4, z - 3.8, z - 3.8),
    new Vector3(0, 3.7, z - 2),
    ...[-1.6, 1.6].map((x) => new Vector3(x, 3.2, layout.zEnd - 0.4)),
  ];

  /** From 0 for a picture wider than high to 1 for a phone held upright. */
  function uprightness(): number {
    const { top, bottom } = stage!.insets;
    return clamp((1.1 - el.clientWidth / Math.max(80, el.clientHeight - top - bottom)) / 0.6, 0, 1);
  }

  function placeCamera(dt: number): void {
    const [w, h] = [Math.max(1, el.clientWidth), Math.max(1, el.clientHeight)];
    const upright = uprightness();
    const stall = find(focus);
    const { x, z } = pet.group.position;
    if (stall) {
      wantedLook.set(stall.side * ASIDE * 0.92, 1.2, stall.z);
      wantedBase.set(-stall.side * (1.2 + 0.15 * upright), 2.05 + 0.2 * upright, stall.z + 0.75 - 0.6 * upright);
    } else {
      wantedLook.set(0, 0.9, z - 2.2);
      // In the middle, where no sign comes between it and the pet.
      wantedBase.set(0.2 * x, 2.75, z + 4.6 + 1.4 * upright);
    }
    const seen = stall ? [...outlineOf(stall), ...around(target)] : [...laneFrom(z), ...around(pet.group.position)];
    const wanted = frame(seen, wantedBase, wantedLook, [w, h], stage!.insets);
    const share = 1 - 0.02 ** dt;
    base.lerp(wantedBase, share);
    look.lerp(wantedLook, share);
    picture ??= wanted;
    for (const name of ['fov', 'dx', 'dy'] as const) picture[name] = lerp(picture[name], wanted[name], share);
    setPicture(camera, w, h, picture);
    orbit.apply(camera, base, look, dt);
  }

  function walk(t: number, dt: number): void {
    const { position, rotation } = pet.group;
    const [dx, dz] = [target.x - position.x, target.z - position.z];
    const distance = Math.hypot(dx, dz);
    const was = walking;
    walking = distance > 0.03;
    if (walking) {
      const step = Math.min(distance, Math.max(2.4, 1.6 * distance) * dt) / distance;
      position.x += dx * step;
      position.z += dz * step;
      rotation.y = turnTowards(rotation.y, Math.atan2(dx, dz), Math.min(1, 10 * dt));
    } else if (focus) rotation.y = turnTowards(rotation.y, heading, Math.min(1, 8 * dt));
    position.y = walking && !low ? 0.06 * Math.abs(Math.sin((1000 * t) / 110)) : 0;
    pet.kit.animate(pet.parts, t, dt, walking ? 1 : 0);
    sinceRefresh += dt;
    if (walking) poke();
    if ((walking && sinceRefresh > REFRESH_S) || (was && !walking)) showGoods();
  }

  function tap(event: PointerEvent): void {
    if (!built) return;
    const ray = aim(canvas, camera, event);
    const card: Card | null = cards.hit(ray);
    if (card) {
      if (card.stallId !== focus) setFocus(card.stallId);
      send('stallItem', { ...card });
      return;
    }
    const way = ray.intersectObjects(built.ways)[0];
    if (way) {
      setStreet(way.object.userData.lane as Lane, true);
      return;
    }
    const met = ray.intersectObjects(built.stalls)[0]?.object.userData.stall as PlacedStall | undefined;
    if (met) {
      if (met.s.id !== focus) setFocus(met.s.id);
      else if (isVacant(met.s)) send('stallRent', { stallId: met.s.id });
      return;
    }
    const ground = ray.intersectObject(built.ground)[0];
    if (!ground) return;
    const had = focus !== null;
    focus = null;
    target.set(clamp(ground.point.x, -STROLL, STROLL), 0, clamp(ground.point.z, layout.zEnd + 0.3, 2.6));
    showGoods();
    if (had) send('stallFocus', { stallId: null, vacant: false });
  }

  mergeStalls(stalls, init.stalls);
  cards.setBase(text(init.iconBase));
  const first = STREETS.find((street) => listed(stalls, street.lane).length > 0)?.lane ?? 'material';
  setStreet(laneOf(init.street) ?? first, false);
  const wished = text(init.focus);
  if (wished && find(wished)) {
    setFocus(wished);
    pet.group.position.copy(target);
    pet.group.rotation.y = heading;
  }

  stage.control(orbit, { tap, tilt: () => {} });
  stage.open([
    ['pet', ({ t, dt }) => walk(t, dt)],
    ['camera', ({ dt }) => placeCamera(dt)],
    ['vendors', ({ t }) => tickVendors(low ? 0 : t, low)],
  ]);

  return {
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    setViewport: stage.setViewport,
    setPaused: stage.setPaused,
    setGuests() {},
    setResting() {},
    furnish() {},
    market(data) {
      if (!isRecord(data)) return;
      if (typeof data.iconBase === 'string') cards.setBase(data.iconBase);
      const changed = mergeStalls(stalls, data.stalls);
      const next = laneOf(data.street);
      if (next && next !== lane) setStreet(next, false);
      else if (changed) rebuild();
      if (data.focus === undefined) return;
      const id = text(data.focus) || null;
      const other = id ? normStall(stalls.get(id))?.lane : undefined;
      if (other && other !== lane) setStreet(other, true);
      setFocus(id);
    },
    triangles: () => countTriangles(scene),
    dispose() {
      pet.kit.dispose();
      cards.dispose();
      stage.dispose();
      signs.dispose();
    },
  };
}
