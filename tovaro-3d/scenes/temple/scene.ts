/**
 * The temple hall: the golden statue in candlelight, the day's offerings, and the own pet before the altar. It shows as
 * many offerings as the host counts, plays the rites that the host asks for, and tells when each is over.
 */

import {
  AmbientLight,
  Fog,
  HemisphereLight,
  type Mesh,
  MeshStandardMaterial,
  PMREMGenerator,
  type Scene,
  SpotLight,
  type Texture,
  Vector3,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { finite } from '../../core/outside.ts';
import { createOrbitView } from '../../services/input/orbit.ts';
import { T } from '../../services/text/text.ts';
import { createActor, focusOn } from '../stage/actor.ts';
import { corners, createShotCamera, type Shot } from '../stage/fit.ts';
import { createViewKeeper, type Seen } from '../stage/kept-view.ts';
import { createStage } from '../stage/stage.ts';
import { createAir } from './air.ts';
import type { TempleScene, TempleSceneOptions, TempleState } from './api.ts';
import { buildHall, hallPaints } from './hall.ts';
import { createOfferings, type Offerings } from './offerings.ts';
import { createRites, type Rites } from './rites.ts';
import { loadBakedBuddha } from './statue/baked.ts';
import { buildBuddha } from './statue/statue.ts';

const LOOK = new Vector3(0, 2.15, -3.6);
const STATUE_Z = -3.4;
const ENTRY_MS = 3800;

/** The statue with its flame, and the pet's feet. */
export const HALL_SHOT: Shot = {
  box: [...corners(1.95, 4.15, -5.25, -2.35), new Vector3(-0.3, 0, -0.7), new Vector3(0.3, 0, -0.7)],
  look: LOOK,
  eye: 1.95,
  band: 40,
  near: 2,
  far: 60,
};

const count = (value: unknown) => Math.max(0, Math.floor(finite(value, 0)));

function readState(state: Partial<TempleState> | undefined): TempleState {
  const { incense, candles, flowers, goldLeaf } = state ?? {};
  return { incense: count(incense), candles: count(candles), flowers: count(flowers), goldLeaf: count(goldLeaf) };
}

/** What gold mirrors: a plain bright room. Its owner frees the target. */
export function reflections(renderer: WebGLRenderer): WebGLRenderTarget {
  const generator = new PMREMGenerator(renderer);
  const room = new RoomEnvironment();
  const target = generator.fromScene(room, 0.04);
  room.dispose();
  generator.dispose();
  return target;
}

/** Only metal mirrors: walls and wood would lose their dusk. */
export function mirror(scene: Scene, picture: Texture): void {
  scene.traverse((object) => {
    const { material } = object as Mesh;
    if (!(material instanceof MeshStandardMaterial) || material.metalness < 0.5) return;
    material.envMap = picture;
    material.envMapIntensity = 0.62;
  });
}

export function lightHall(scene: Scene): void {
  const key = new SpotLight(0xffe2b0, 60, 20, 0.6, 0.8, 1.4);
  key.position.set(0, 7.5, 3.5);
  key.target.position.set(0, 1.6, -3);
  scene.add(key, key.target, new HemisphereLight(0xffdcb0, 0x4a2410, 1.5), new AmbientLight(0xffd8a8, 0.5));
}

/** From where one sees a praying pet up close: before its face stands the altar. */
const BESIDE = 1.5;

export function createTempleScene(el: HTMLElement, options: TempleSceneOptions = {}): TempleScene | null {
  const stage = createStage(el, {
    ...options,
    label: T('佛殿：金色坐佛在正中，供桌上有香炉、蜡烛和鲜花'),
    notice: T('正在进殿…'),
    background: 0x1a110b,
    fade: 0.8,
  });
  if (!stage) return null;
  const { scene, camera, low, renderer } = stage;
  setNightGlow(0.6);
  /** Null until the hall stands. */
  let hall: (Seen & { offerings: Offerings; rites: Rites }) | null = null;
  const owned: { dispose(): void }[] = [];
  /** Answers to rites that the hall is not ready for. */
  const unheld = new Set<() => void>();
  const figure = loadBakedBuddha();

  stage.build(function* () {
    const mirrored = reflections(renderer);
    owned.push(mirrored);
    yield;
    const fog = new Fog(0x1a110b, 9, 22);
    scene.fog = fog;
    lightHall(scene);

    const paints = hallPaints();
    const { room, hanging } = buildHall(paints);
    scene.add(room, ...hanging.map(({ group }) => group));
    yield;
    const offerings = createOfferings();
    const air = createAir(scene, offerings, low);
    const pet = createActor(options, low, 0.63);
    owned.push(pet.kit);
    pet.group.position.z = -0.7;
    pet.group.rotation.y = Math.PI;
    const rites = createRites(pet, air);
    scene.add(offerings.group, pet.group, ...rites.objects);
    offerings.lay(readState(options.state));
    yield;

    const shot = createShotCamera(camera, HALL_SHOT);
    const orbit = createOrbitView({ x0: -6.6, x1: 6.6, y0: 0, y1: 7.5, z0: -7.6, z1: 7.6 });
    orbit.setFocus(() => {
      const focus = focusOn(pet.group);
      return focus && { p: focus.p, d: focus.d, face: BESIDE };
    });
    hall = { offerings, rites, orbit, pet: pet.group };
    // Nothing in the hall answers taps.
    stage.control(orbit);

    async function placeStatue(): Promise<void> {
      const baked = await figure;
      // With the hall it would be too much for one task.
      await new Promise((resolve) => setTimeout(resolve));
      if (stage!.signal.aborted) return;
      const statue = buildBuddha(paints.gold, baked, low);
      statue.position.z = STATUE_Z;
      scene.add(statue);
      mirror(scene, mirrored.texture);
    }

    const standing = new Vector3();
    stage.open(
      [
        [
          'camera',
          ({ dt }) => {
            const fit = shot.update(el.clientWidth, el.clientHeight, stage.insets, dt);
            const entry = 1 - (1 - Math.min(1, stage.entered() / ENTRY_MS)) ** 3;
            const distance = fit.dist * (1 + 0.5 * (1 - entry));
            standing.set(LOOK.x, fit.eye, LOOK.z + distance);
            orbit.apply(camera, standing, LOOK, dt);
            fog.near = distance + 1;
            fog.far = distance + 16;
          },
        ],
        ['offerings', ({ dt }) => offerings.update(dt)],
        ['rites', ({ dt }) => rites.update(dt)],
        [
          'air',
          ({ t, dt }) => {
            paints.gold.emissiveIntensity = 0.12 + 0.03 * Math.sin(0.6 * t);
            for (const { group, reach, phase } of hanging) group.rotation.z = reach * Math.sin(0.55 * t + phase);
            air.update(t, dt);
          },
        ],
      ],
      placeStatue(),
    );
  });

  return {
    ...createViewKeeper(stage, () => hall),
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    isBuilding: stage.isBuilding,
    setViewport: stage.setViewport,
    setPaused: stage.setPaused,
    setState: (next) => stage.whenBuilt(() => hall?.offerings.lay(readState(next), hall.rites.takeFlower())),
    play(action, id, report = action) {
      const done = () => options.onAnimDone?.('temple', report, id);
      unheld.add(done);
      const hold = () => {
        unheld.delete(done);
        if (hall) hall.rites.play(action, done);
        else done();
      };
      stage.whenBuilt(() => (hall ? stage.whenSeen(hold) : hold()));
    },
    dispose() {
      // The host never waits for a rite of a hall that is gone.
      for (const done of unheld) done();
      for (const one of owned) one.dispose();
      stage.dispose();
    },
  };
}
