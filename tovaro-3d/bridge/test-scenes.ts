/**
 * Scenes for tests: a quiet colour instead of a picture. Each keeps what it was built with and every call it got, so
 * that tests read what a real scene would have been told.
 */

import { clamp } from '../core/motion.ts';
import { petColor } from '../model/pets.ts';
import type { SceneApi } from '../model/scene-api.ts';
import type { WarScene } from '../scenes/battle/api.ts';
import type { CityScene, KeptCamera } from '../scenes/city/api.ts';
import type { RoomScene } from '../scenes/interiors/api.ts';
import type { MarketStreet } from '../scenes/market/api.ts';
import type { SeaScene } from '../scenes/sea/api.ts';
import type { Shipyard } from '../scenes/showcase/api.ts';
import type { KeptStage } from '../scenes/stage/kept-view.ts';
import type { TempleScene } from '../scenes/temple/api.ts';
import type { SceneFactories } from './scenes.ts';

export interface Recording {
  scene: string;
  /** What the factory was given after the root. */
  given: unknown[];
  calls: [name: string, ...args: unknown[]][];
}

/** `keep` gets a recording for each scene as it is made. */
export function standIns(keep: (recording: Recording) => void): SceneFactories {
  /** `answers` are the members that must give something back; all others only take. */
  const make =
    <T extends SceneApi>(scene: string, colour: string, answers: Partial<T>) =>
    (root: HTMLElement, ...given: unknown[]): T => {
      const picture = document.createElement('div');
      Object.assign(picture.style, { position: 'absolute', inset: '0', background: colour });
      root.append(picture);
      const calls: Recording['calls'] = [];
      keep({ scene, given, calls });
      const member = (target: T, name: string | symbol) => {
        const answer: unknown = Reflect.get(target, name);
        return (...args: unknown[]) => {
          calls.push([String(name), ...args]);
          if (name === 'dispose') picture.remove();
          return typeof answer === 'function' ? answer(...args) : undefined;
        };
      };
      return new Proxy(answers as T, { get: member });
    };

  const isCustom = () => false;
  const now = (act: () => void) => act();
  const waits = { whenBuilt: now, whenSeen: now };
  const camera = { isCustom, following: () => true, perfStats: () => ({ chunks: 4 }) };
  const view = { follow: true, x: 0, y: 0, yaw: 0, pitch: 0.65, dist: 15 };
  const kept = { focus: 'p2', touched: true } as KeptCamera;
  const keepView = () => ({ x: 1, z: 2 }) as KeptStage;
  const town = { ...view };
  return {
    createWorldScene: make<CityScene>('world', '#9db487', {
      ...camera,
      getCamera: () => town,
      camera({ dist = town.dist }) {
        town.dist = dist;
      },
      keepCamera: () => kept,
      followTarget: () => null,
      setOverview(on) {
        town.dist = on ? 76 : view.dist;
      },
      overviewOn: () => town.dist > 40,
      marchSpots: () => [],
      soundSpots: () => [],
      jobsMineActive: () => false,
      minesActive: () => false,
      minePos: () => null,
      mapImage: () => ({ width: 0, height: 0, scale: 1, url: '', missing: 0 }),
    }),
    createSeaScene: make<SeaScene>('sea', '#5d93a8', { ...camera, getCamera: () => view, fogState: () => null }),
    createTempleScene: make<TempleScene>('temple', '#b98d4c', { isCustom, keepView }),
    createRoomScene: make<RoomScene>('room', '#a98361', {
      isCustom,
      keepView,
      ...waits,
      triangles: () => 0,
      work: () => ({}),
    }),
    createMarketStreet: make<MarketStreet>('market', '#c99b62', { isCustom, keepView, ...waits, triangles: () => 0 }),
    createWarScene: make<WarScene>('war', '#7c8c5c', { isCustom }),
    createShipyard: make<Shipyard>('shipyard', '#7fb0c2', { isCustom }),
    renderPortrait: (_renderer, _look, color, size) => disc(petColor({ color }, 0xf2a3b8), size),
  };
}

function disc(color: number, size: number): string {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = clamp(size, 64, 512);
  const draw = canvas.getContext('2d')!;
  const middle = canvas.width / 2;
  draw.fillStyle = `#${color.toString(16).padStart(6, '0')}`;
  draw.arc(middle, middle, middle * 0.8, 0, 2 * Math.PI);
  draw.fill();
  return canvas.toDataURL();
}
