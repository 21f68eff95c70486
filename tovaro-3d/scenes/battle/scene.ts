/**
 * A battle's scene. It is made once and shows any number of battles, one after the other: what belongs to one of them
 * is new with the next. It plays the steps that the server has decided, each laid out over its time; orders of the
 * player play at once, until the server's word counts again. `passes.ts` has its frame, `commands.ts` what the host may
 * say.
 */

import { Color, DirectionalLight, Fog, Group, HemisphereLight, PerspectiveCamera, Scene } from 'three';
import { MinStd } from '../../core/random.ts';
import { createGuard } from '../../services/gl/guard.ts';
import { disposeScene, enterScene } from '../../services/gl/renderer.ts';
import { onLang, T } from '../../services/text/text.ts';
import { createPanels } from '../stage/panels.ts';
import { said } from './answers.ts';
import type { WarScene, WarSceneOptions } from './api.ts';
import { createCamera, isCustom, resetView } from './camera/camera.ts';
import { BattleClock } from './clock.ts';
import { run } from './commands.ts';
import type { BattleContext } from './context.ts';
import { createDeco } from './field/deco.ts';
import { createSkills } from './fight/skills.ts';
import { createSoundGate } from './fight/sound.ts';
import { createFrames } from './frame.ts';
import { disposeGhosts } from './hands/deploy.ts';
import { listen } from './hands/gestures.ts';
import { createKit, disposeKit } from './kit.ts';
import type { LandLayer } from './land/api.ts';
import { createLand } from './land/land.ts';
import { lend } from './lend.ts';
import { createBuilding } from './open/building.ts';
import { newFight } from './open/new-fight.ts';
import { closeBattle } from './open/open.ts';
import { createBanner } from './screen/banners.ts';
import { createFloats } from './screen/floats.ts';
import { createHud, drawTip, relabel } from './screen/hud.ts';
import { createLayers } from './screen/layers.ts';
import { createOverlays } from './screen/overlays.ts';
import type { BattleState } from './state.ts';
import { setQuality } from './tier.ts';

const SKY = 0x9ac4e0;
const SEED = 12345;
const FRAME = 1 / 60;

function lightUp(scene: Scene): void {
  const sun = new DirectionalLight(0xfff0d0, 1.9);
  sun.position.set(-8, 16, 10);
  scene.add(new HemisphereLight(0xfff4e0, 0x5a6a3a, 1.7), sun);
  scene.background = new Color(SKY);
  scene.fog = new Fog(SKY, 60, 130);
}

/** Null on a device without 3D. */
export function createWarScene(el: HTMLElement, options: WarSceneOptions): WarScene | null {
  const s = createBattle(el, options);
  return s && createInterface(s);
}

/** All that a battle is; null on a device without 3D. */
export function createBattle(el: HTMLElement, options: WarSceneOptions): BattleState | null {
  const renderer = enterScene(el, { label: T('交战中'), hidden: true });
  if (!renderer) {
    options.onError?.('NO_WEBGL');
    return null;
  }
  const abort = new AbortController();
  const scene = new Scene();
  lightUp(scene);
  const root = new Group();
  const ground = new Group();
  scene.add(root);
  const dice = new MinStd(SEED);
  const rnd = () => dice.unit();
  const kit = createKit(root, renderer, options.quality ?? 'medium', rnd);
  root.add(ground);
  const layers = createLayers(el);
  const panels = createPanels();
  const s: BattleState = {
    ...kit,
    ...newFight(),
    ghosts: new Map(),
    options,
    el,
    renderer,
    scene,
    root,
    ground,
    rnd,
    abort,
    clock: new BattleClock(),
    camera: new PerspectiveCamera(36, 1, 0.5, 300),
    building: createBuilding(() => s),
    lang: 'zh',
    water: null,
    naval: null,
    land: null as unknown as LandLayer,
    lent: null as unknown as BattleContext,
    cam: createCamera(),
    panels,
    insets: panels.told,
    dirty: true,
    gestures: null,
    layers,
    hud: createHud(layers.hud),
    banner: createBanner(layers.banners),
    floats: createFloats(),
    overlays: createOverlays(root),
    deco: createDeco(root),

    sound: createSoundGate(),
    skills: createSkills(),
    horns: new Set(),
    guard: createGuard(abort.signal, (code, error) => options.onError?.(code, said(error)), Number.POSITIVE_INFINITY),
    stopDemo: null,
    frameNo: 0,
    paused: false,
  };
  s.lent = lend(s);
  s.land = createLand(s.lent);
  s.gestures = listen(s);
  layers.reset.addEventListener('click', () => resetView(s), { signal: abort.signal });
  return s;
}

/** Lets its frames run, and gives the bridge its controls. */
export function createInterface(s: BattleState): WarScene {
  const frames = createFrames(s);
  frames.setPaused(false);
  const endLang = onLang((lang) => {
    s.lang = lang;
    relabel(s);
    drawTip(s);
  });

  return {
    cmd: (command) => run(s, command),
    resetView: () => resetView(s),
    isCustom: () => isCustom(s),
    isBuilding: frames.isBuilding,
    setViewport(next) {
      s.panels.tell(next);
      s.dirty = true;
    },
    setPaused(paused) {
      frames.setPaused(paused);
      if (paused) s.building.goOn();
    },
    setQuality: (quality) => setQuality(s, quality),
    bench: (count = 60) => frames.run(count, FRAME),
    dispose() {
      s.abort.abort();
      s.building.drop();
      endLang();
      s.stopDemo?.();
      closeBattle(s);
      disposeGhosts(s);
      s.land.dispose();
      s.naval?.dispose();
      s.overlays.dispose();
      disposeKit(s);
      s.layers.dispose();
      disposeScene(s.scene);
    },
  };
}
