/**
 * How a model shows itself on the turntable of the sample shell: a folder's `gallery.ts` exports `models`,
 * one line each.
 */

import type { Object3D, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import type { Quality } from './quality.ts';

export interface Exhibit {
  object: Object3D;
  /** Called in every frame with the seconds since the start and the darkness, 0 to 1. */
  update?(t: number, night: number): void;
  /** A scene with a light, sky and camera of its own, shown instead of the object on the turntable. */
  stage?: { scene: Scene; camera: PerspectiveCamera };
}

export interface ExhibitParams {
  quality: Quality;
  /** Darkness, 0 to 1. */
  night: number;
  /** What draws it, for models that need pictures of their own. */
  renderer: WebGLRenderer;
  /** A parameter of the address as a number or a word. */
  num(name: string, fallback: number): number;
  word(name: string, fallback: string): string;
}

export type GalleryModels = Record<string, (params: ExhibitParams) => Object3D | Exhibit | Promise<Object3D | Exhibit>>;
