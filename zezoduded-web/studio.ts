/** The stage on which the pet is photographed: its lights, its camera and the size of a frame. */

import { PerspectiveCamera, PointLight, type Scene, SpotLight, WebGLRenderer } from 'three';

/** World units that a frame shows, and how far below the ground it begins. */
const WIDTH = 5.2;
const HEIGHT = 3.2;
const BELOW = 0.2;
/** A dragon on this stage, against the pet home whose lights and distances it keeps. */
const SIZE = 1.533;
const DISTANCE = 6.1 * SIZE;
const ELEVATION = 0.12;

/** A transparent canvas of its own, in pixels per world unit. */
export function openStage(scale: number): WebGLRenderer {
  const renderer = new WebGLRenderer({
    canvas: document.createElement('canvas'),
    alpha: true,
    antialias: true,
    powerPreference: 'low-power',
    preserveDrawingBuffer: true,
  });
  renderer.setPixelRatio(1);
  renderer.setSize(Math.round(WIDTH * scale), Math.round(HEIGHT * scale), false);
  renderer.setClearColor(0x000000, 0);
  return renderer;
}

export function addSpots(scene: Scene): void {
  const spot = new SpotLight(0xffffff, 18, 12 * SIZE, 0.45, 0.6, 1.2);
  spot.position.set(0, 6 * SIZE, 1.5 * SIZE);
  spot.target.position.set(0, 0.3 * SIZE, 0);
  const side = new PointLight(0xffffff, 1.8);
  side.position.set(3, 6, 4);
  scene.add(spot, spot.target, side);
}

export function stageCamera(): PerspectiveCamera {
  const middle = HEIGHT / 2 - BELOW;
  const field = 2 * Math.atan(HEIGHT / 2 / DISTANCE) * (180 / Math.PI);
  const camera = new PerspectiveCamera(field, WIDTH / HEIGHT, 0.1, 60);
  camera.position.set(0, middle + DISTANCE * Math.sin(ELEVATION), DISTANCE * Math.cos(ELEVATION));
  camera.lookAt(0, middle, 0);
  return camera;
}
