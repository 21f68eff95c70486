/**
 * The market street: the own pet strolls along a lane of stalls, and each of them answers a tap. A lane is built anew
 * when its stalls change, and the old one stays until the new one stands. The host learns which stall the pet looks at
 * and which goods were tapped; it does the trade.
 */

import { CanvasTexture, DirectionalLight, Fog, HemisphereLight, type Scene, SRGBColorSpace, Vector3 } from 'three';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { createOrbitView } from '../../services/input/orbit.ts';
import { T } from '../../services/text/text.ts';
import { countTriangles } from '../interiors/triangles.ts';
import { createActor, focusOn } from '../stage/actor.ts';
import { createViewKeeper } from '../stage/kept-view.ts';
import { createStage } from '../stage/stage.ts';
import type { MarketData, MarketStreet, MarketStreetOptions } from './api.ts';
import { BEFORE_STALL, createCamera } from './camera.ts';
import { createCards } from './cards.ts';
import type { MarketContext } from './context.ts';
import { AISLE, layLane } from './layout.ts';
import { createSigns } from './signs.ts';
import { arrive, takeNews } from './street.ts';
import { tap } from './tap.ts';
import { tickVendors } from './vendors/vendors.ts';
import { walk } from './walk.ts';

/** The mist at the lane's end. */
const MIST = 0x8a5260;
/** From the top of the picture down to the roofs. */
const EVENING = [
  [0, '#1d1a3c'],
  [0.25, '#3d2c58'],
  [0.42, '#8a4e66'],
  [0.54, '#e0905e'],
] as const;

/** The last light of the day behind the roofs, and the night above. */
function eveningSky(scene: Scene): void {
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [2, 256];
  const g = canvas.getContext('2d')!;
  g.fillStyle = EVENING.reduce(
    (sky, [at, colour]) => {
      sky.addColorStop(at, colour);
      return sky;
    },
    g.createLinearGradient(0, 0, 0, canvas.height),
  );
  g.fillRect(0, 0, canvas.width, canvas.height);
  const sky = new CanvasTexture(canvas);
  sky.colorSpace = SRGBColorSpace;
  scene.background = sky;
  scene.fog = new Fog(MIST, 18, 40);
}

export function lightStreet(scene: Scene): void {
  const sun = new DirectionalLight(0xffe0b0, 1.6);
  sun.position.set(-6, 10, 6);
  scene.add(new HemisphereLight(0xffe8d0, 0x4a3828, 2.1), sun);
  eveningSky(scene);
}

function createContext(el: HTMLElement, opts: MarketStreetOptions): MarketContext | null {
  const stage = createStage(el, {
    ...opts,
    label: T('集市'),
    notice: T('正在进门…'),
    background: MIST,
    fade: 0.6,
  });
  if (!stage) return null;
  const { scene, low, poke } = stage;
  stage.setLazy(low);
  setNightGlow(0.5);
  lightStreet(scene);
  const pet = createActor(opts, low, 0.78);
  scene.add(pet.group);
  return {
    stage,
    opts,
    pet,
    signs: createSigns(),
    cards: createCards(scene, low, poke),
    stalls: new Map(),
    lane: 'material',
    layout: layLane([]),
    built: null,
    focus: null,
    target: new Vector3(),
    heading: 0,
    walking: false,
    goodsAge: 0,
    eye: new Vector3(),
    arrived: false,
  };
}

export function createMarketStreet(
  el: HTMLElement,
  init: MarketData,
  options: MarketStreetOptions = {},
): MarketStreet | null {
  const ctx = createContext(el, options);
  if (!ctx) return null;
  const { stage, pet, signs, cards } = ctx;
  const orbit = createOrbitView(AISLE, {
    get yawFar() {
      return ctx.focus ? BEFORE_STALL : Math.PI;
    },
  });
  orbit.setFocus(() => {
    const focus = focusOn(pet.group);
    // Before a stall the pet faces the counter, where a camera has no room.
    if (focus && ctx.focus) delete focus.face;
    return focus;
  });
  stage.build(function* () {
    yield* arrive(ctx, init);
    stage.control(orbit, { tap: (event) => tap(ctx, event) });
    stage.open([
      ['pet', (frame) => walk(ctx, frame)],
      ['camera', createCamera(ctx, orbit)],
      ['vendors', ({ t }) => tickVendors(stage.low ? 0 : t, stage.low)],
    ]);
  });

  const { keepView, resumeView } = createViewKeeper(stage, () => ctx.built && { orbit, pet: pet.group });
  return {
    keepView,
    resumeView(kept) {
      resumeView(kept);
      stage.whenBuilt(() => {
        // At a stall it stands already; in the lane it stays where it was.
        if (!ctx.focus) ctx.target.copy(pet.group.position);
        ctx.arrived = true;
      });
    },
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    isBuilding: stage.isBuilding,
    whenBuilt: stage.whenBuilt,
    whenSeen: stage.whenSeen,
    setViewport: stage.setViewport,
    setPaused: stage.setPaused,
    setGuests() {},
    setResting() {},
    furnish() {},
    market: (data) => stage.whenBuilt(() => stage.build(() => takeNews(ctx, data))),
    triangles: () => countTriangles(stage.scene),
    dispose() {
      pet.kit.dispose();
      cards.dispose();
      stage.dispose();
      signs.dispose();
    },
  };
}
