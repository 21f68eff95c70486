/** A running city for tests: a small town around the own pet, on a clock that only the test turns. */

import { PerspectiveCamera, Vector3 } from 'three';
import { vi } from 'vitest';
import { normMe, normPet } from '../../model/pets.ts';
import type { CityModel } from '../../model/types.ts';
import { tapAt } from '../../services/input/test-fingers.ts';
import { page } from '../../services/page.ts';
import type { CityPick, CityScene, CitySceneOptions } from './api.ts';
import { createWorldScene } from './scene.ts';
import { meadow } from './test-context.ts';

export const NOW = Date.UTC(2026, 10, 23, 4);

/** Grass with a lake in the north-west and a wall in the south. The own pet stands in the middle. */
export function smallTown(more: Record<string, unknown> = {}, size = 64): CityModel {
  return meadow(size, size, more, (x, y) => (x < 12 && y < 12 ? 's' : y === 50 ? 'W' : 'g'));
}

export interface TestCity {
  scene: CityScene;
  el: HTMLElement;
  /** Every report of the scene but the ones of each frame, in order. */
  told: [name: string, ...args: unknown[]][];
  /** What the camera looked at, frame by frame. */
  views: [x: number, z: number][];
  /** Lets time pass, a frame every 16 ms. */
  run(ms?: number): void;
  /** Taps on a point of the world and gives what the host was told. */
  tap(x: number, height: number, z: number): [CityPick, unknown] | undefined;
  /** The camera as it stands now. */
  eye(): PerspectiveCamera;
  close(): void;
}

export interface CameraReport {
  cam: [number, number, number];
  target: [number, number, number];
  pet?: [number, number, number];
  yaw: number;
  pitch: number;
  dist: number;
  far: number;
}

export const report = () => page.__quilCam!() as CameraReport;

export function openCity(city = smallTown(), options: Partial<CitySceneOptions> = {}): TestCity {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance', 'requestAnimationFrame', 'cancelAnimationFrame'] });
  const el = document.createElement('div');
  el.style.cssText = 'position:absolute;left:0;top:0;width:240px;height:240px';
  document.body.append(el);
  const told: TestCity['told'] = [];
  const views: TestCity['views'] = [];
  const tell =
    (name: string) =>
    (...args: unknown[]) =>
      void told.push([name, ...args]);
  const scene = createWorldScene(el, city, {
    quality: 'low',
    onPick: tell('pick'),
    onPetTap: tell('petTap'),
    onAnimDone: tell('done'),
    onError: tell('error'),
    onOverview3d: tell('overview'),
    onView: (x, z) => void views.push([x, z]),
    ...options,
  })!;
  scene.setMe(me());

  /** Only the last frames are drawn: without a GPU, pictures that nobody looks at cost minutes. */
  function run(ms = 16): void {
    const drawn = 3 * 16;
    if (ms > drawn) {
      scene.setPerf(['render']);
      vi.advanceTimersByTime(ms - drawn);
      scene.setPerf([]);
    }
    vi.advanceTimersByTime(Math.min(ms, drawn));
  }

  function eye(): PerspectiveCamera {
    const { cam, target } = report();
    const camera = new PerspectiveCamera(55, 1);
    camera.position.set(...cam);
    camera.lookAt(target[0], 1, target[2]);
    camera.updateMatrixWorld();
    return camera;
  }

  function tap(x: number, height: number, z: number) {
    const at = new Vector3(x, height, z).project(eye());
    const before = told.length;
    tapAt(el.querySelector('canvas')!, { x: 120 * (1 + at.x), y: 120 * (1 - at.y) });
    const [name, ...args] = told.slice(before).find(([name]) => name === 'pick') ?? [];
    return name ? (args as [CityPick, unknown]) : undefined;
  }

  function close(): void {
    scene.dispose();
    el.remove();
    vi.useRealTimers();
  }

  return { scene, el, told, views, run, tap, eye, close };
}

/** The own player's record; the pet stands in the middle of the town unless told otherwise. */
export function me(pet: Record<string, unknown> = {}) {
  return normMe({ pet: { key: 'own', name: 'ข้าวปั้น', color: 'pink', pos: { x: 32, y: 32 }, ...pet } });
}

export function pet(key: string, x: number, y: number, more: Record<string, unknown> = {}) {
  return normPet({ key, petName: key, color: 'blue', pos: { x, y }, ...more });
}

/** A walk that began `since` ms ago on the server's clock and takes `lasts` ms. */
export function walk(path: [number, number][], since: number, lasts: number, serverNow = NOW) {
  const iso = (ms: number) => new Date(ms).toISOString();
  return { id: 'w', kind: 'move', path, startedAt: iso(serverNow - since), endsAt: iso(serverNow - since + lasts) };
}
