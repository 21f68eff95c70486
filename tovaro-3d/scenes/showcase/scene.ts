/** The ships of the fleet, one at a time on quiet water: turned by two fingers, paged through by swipes. */

import { DirectionalLight, Fog, HemisphereLight } from 'three';
import { createHorizon } from '../../art/env/horizon.ts';
import { createSkyDome } from '../../art/env/sky-dome.ts';
import { setClock } from '../../art/kit/moving.ts';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { matte } from '../../art/kit/place.ts';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import { disposeTree } from '../../core/dispose.ts';
import { smooth01, wrap } from '../../core/motion.ts';
import { finite, type Outside } from '../../core/outside.ts';
import { T } from '../../services/text/text.ts';
import { createStage } from '../stage/stage.ts';
import type { Shipyard, ShipyardOptions } from './api.ts';
import { type CrewedShip, createCrewedShip } from './crewed.ts';
import { grainedMaterial } from './grain.ts';
import { buildQuay } from './quay.ts';
import { placeOfKind, readShips, wholeFleet } from './ships.ts';
import { createTurntable, onSwipe } from './turntable.ts';
import { createRings, createWater } from './water.ts';

const SKY = 0xa8cfe0;
const SLIDE_S = 0.6;
/** How far apart two ships are while one follows the other. */
const APART = 14;

export function createShipyard(el: HTMLElement, options: ShipyardOptions): Shipyard | null {
  const reduced = options.reduced || options.quality === 'low';
  const stage = createStage(el, {
    ...options,
    reduced,
    label: T('造船厂'),
    notice: T('造船厂'),
    background: SKY,
    fade: 0.5,
    fpsEveryMs: 2000,
  });
  if (!stage) return null;
  const { scene, camera, canvas, low, signal } = stage;
  camera.far = 200;
  scene.fog = new Fog(SKY, 30, 90);
  setNightGlow(0.35);
  const sun = new DirectionalLight(0xfff0d8, 2.2);
  sun.position.set(8, 12, 6);
  const rim = new DirectionalLight(0xffd8a0, 0.7);
  rim.position.set(-8, 4, -10);
  const dome = createSkyDome();
  dome.top.set(0x5a9fd0);
  dome.horizon.set(SKY);
  const hills = createHorizon();
  hills.far.set(0x8fb4c4);
  hills.near.set(0x7ea796);
  hills.mist.set(SKY);

  const quay = buildQuay();
  if (low) matte(quay);
  const timber = grainedMaterial();
  const rings = createRings();
  const kit = createPetKit(low ? 'low' : 'high');
  scene.add(new HemisphereLight(0xdcefff, 0x6a5a40, 1.1), sun, rim, dome.mesh, hills.mesh);
  scene.add(createWater(low), quay, rings.pool.mesh);

  let ships = wholeFleet();
  let index = 0;
  let shown: CrewedShip | undefined;
  let leaving: CrewedShip | undefined;
  let slide = 1;
  let from: 1 | -1 = 1;
  let frozen: number | undefined;
  const began = performance.now();

  function leave(): void {
    if (!leaving) return;
    disposeTree(leaving.holder);
    leaving = undefined;
  }

  function show(next: number, direction: 1 | -1): void {
    index = wrap(next, ships.length);
    leave();
    leaving = shown;
    const ship = ships[index]!;
    shown = createCrewedShip(ship, low, timber.material, kit);
    scene.add(shown.holder);
    slide = leaving ? 0 : 1;
    from = direction;
    const report = { kind: ship.kind, index, count: ships.length, name: T(ship.name) };
    options.onOut?.({ type: 'shipyard', ...report });
  }

  const page = (step: 1 | -1) => show(index + step, step);
  const table = createTurntable();
  stage.control(table);
  onSwipe(canvas, signal, page);

  stage.open([
    [
      'ships',
      ({ dt }) => {
        const t = frozen ?? (performance.now() - began) / 1000;
        setClock(t);
        slide = Math.min(1, slide + dt / SLIDE_S);
        if (slide === 1) leave();
        const way = smooth01(slide);
        rings.pool.begin();
        shown?.float(APART * (1 - way) * from, t, dt, rings);
        leaving?.float(-APART * way * from, t, dt, rings);
        rings.pool.end();
      },
    ],
    [
      'camera',
      () => {
        table.apply(camera, shown);
        dome.mesh.position.copy(camera.position);
        hills.follow(camera.position.x, camera.position.y, camera.position.z);
      },
    ],
  ]);

  function command({ op = 'show', ...given }: Outside): void {
    if (op === 'next') page(1);
    else if (op === 'prev') page(-1);
    else if (op === 'reset') stage!.resetView();
    else if (op === 'view') {
      table.view(given);
      frozen = finite(given.t);
      if (given.settle) slide = 1;
    } else if (op === 'show') {
      const wanted = readShips(given.ships);
      if (wanted.length > 0) ships = wanted;
      const known = ships.length;
      const next = given.kind ? placeOfKind(ships, given.kind) : 0;
      show(next, shown && next < known && next < index ? -1 : 1);
    }
  }

  return {
    cmd: command,
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    setPaused: stage.setPaused,
    dispose() {
      kit.dispose();
      stage.dispose();
      timber.dispose();
    },
  };
}
