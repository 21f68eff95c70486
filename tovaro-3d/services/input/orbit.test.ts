/*
 * Drives orbit views with hand gestures and checks where they put a real three.js camera. A helper
 * builds a view and camera for each case; gestures change only the view's state, and the camera
 * moves when frames are applied. Most checks therefore run frames first and then read position,
 * heading or returned distance. Expected numbers follow from the limits, margins and rates in the
 * orbit code, so changing those means changing them here.
 */
import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createOrbitView, type OrbitOptions, type RoomBox } from './orbit.ts';

const room: RoomBox = { x0: -5, x1: 5, y0: 0, y1: 4, z0: -5, z1: 5 };
const look = new Vector3(0, 1, 0);
const stage = new Vector3(0, 3, 9);
const face = { p: new Vector3(2, 0.5, -1), d: 0.5, face: Math.PI };

/**
 * Passing null really means no room, since the default replaces only undefined.
 */
function set(box: RoomBox | null = room, options?: OrbitOptions) {
  const view = createOrbitView(box, options);
  const camera = new PerspectiveCamera(50, 0.5);
  const frames = (seconds = 0) => {
    // A step of 0 places the camera without letting time pass, so limits and walls apply but
    // nothing eases.
    let distance = view.apply(camera, stage, look, 0);
    for (let t = 0; t < seconds; t += 0.02) distance = view.apply(camera, stage, look, 0.02);
    return distance;
  };
  /** The camera's heading around a point. */
  const heading = (around = look) => Math.atan2(camera.position.x - around.x, camera.position.z - around.z);
  return { view, camera, frames, heading };
}

test('untouched it is the stage camera; zoomed in it fills the picture with the focus', () => {
  const { view, camera, frames } = set();
  view.setFocus(() => face);
  expect(frames()).toBeCloseTo(stage.distanceTo(look));
  expect(camera.position.distanceTo(stage)).toBeLessThan(1e-6);
  expect(view.isCustom()).toBe(false);

  // Zoom adds half the logarithm: 0.5 × 2 takes z from 0 straight to 1.
  view.zoom(Math.E ** 2);
  expect(view.st.z).toBe(1);
  // A close-up of 2.1 in portrait, seen level.
  expect(frames()).toBeCloseTo(0.5 / (Math.tan((25 * Math.PI) / 180) * 0.5));
  expect(camera.position.distanceTo(face.p)).toBeCloseTo(2.145, 2);
  expect(camera.getWorldDirection(new Vector3()).y).toBeCloseTo(-Math.sin(0.12));

  view.reset();
  expect(view.isCustom()).toBe(false);
  frames(3);
  expect(camera.position.distanceTo(stage)).toBeLessThan(1e-6);
});

test('the stage view turns only so far, a close one all the way round and back the short way', () => {
  const { view, frames, heading } = set();
  view.twist(-9);
  // The limit is applied only in a frame: here it cuts 9 to 1.05. Without this frame the next zoom
  // would fold 9 to about 2.72, and the close view would keep that.
  frames();
  expect(heading()).toBeCloseTo(1.05);
  view.zoom(Math.E);
  view.twist(-3 * 2 * Math.PI);
  frames();
  expect(heading()).toBeCloseTo(1.05);
  view.zoom(Math.E ** -1);
  frames();
  expect(heading()).toBeCloseTo(1.05);

  const street = set(null);
  street.view.orbit(1000, 0);
  street.frames();
  expect(street.heading()).toBeCloseTo(-0.35);

  const home = set();
  home.view.setFree(true);
  home.view.twist(-(6 * Math.PI + 1));
  home.view.reset();
  expect(home.view.st.yaw).toBeCloseTo(1);
});

test.each([
  { what: 'a side wall', twist: -1.05, zoom: 1 },
  { what: 'the back wall', twist: Math.PI, zoom: Math.E ** 0.8 },
])('the camera stops before $what', ({ twist, zoom }) => {
  const { view, camera, frames } = set({ ...room, x0: -2, x1: 2, z0: -2 });
  view.zoom(zoom);
  view.twist(twist);
  frames();
  expect(Math.abs(camera.position.x)).toBeLessThanOrEqual(2 - 0.22 + 1e-6);
  expect(camera.position.z).toBeGreaterThanOrEqual(-2 + 0.22 - 1e-6);
  // The same gestures without walls end over a unit farther out, which shows that the walls
  // shortened the reach.
  const free = set({ ...room, x0: -2, x1: 2, z0: -2 });
  free.view.setFree(true);
  free.view.zoom(zoom);
  free.view.twist(twist);
  free.frames();
  expect(free.camera.position.distanceTo(look)).toBeGreaterThan(camera.position.distanceTo(look) + 1);
});

test('in a lane one may look all the way round, but not from behind its sides', () => {
  const lane = { x0: -2, x1: 2, y0: 0, y1: Number.POSITIVE_INFINITY, z0: -Infinity, z1: Infinity };
  const { view, camera, frames, heading } = set(lane, { yawFar: Math.PI });
  for (const turned of [Math.PI / 2, Math.PI]) {
    view.twist(-Math.PI / 2);
    frames();
    expect(Math.abs(heading())).toBeCloseTo(turned);
    expect(Math.abs(camera.position.x)).toBeLessThan(2);
  }
  expect(camera.position.z).toBeCloseTo(-9);
});

test('in a closet the camera stays outside the wall', () => {
  const { view, camera, frames } = set({ ...room, x0: -1, x1: 1 });
  view.zoom(Math.E);
  view.twist(-Math.PI / 2);
  frames();
  // The wall would allow only about 0.8, less than the closest distance of 1.6, which wins.
  expect(camera.position.distanceTo(look)).toBeCloseTo(1.6);
});

test('zooming in brings the face round, unless the player has just turned the view', async () => {
  // A new view has turnAt 0, so in the page's first 1.5 seconds it would count as just turned by
  // hand.
  await expect.poll(() => performance.now()).toBeGreaterThan(1500);
  const turned = (byHand: boolean) => {
    const { view, frames } = set();
    view.setFocus(() => face);
    // Turning by 0 sets the time of the last turn and leaves the yaw alone.
    if (byHand) view.twist(0);
    view.zoom(Math.E ** 2);
    frames(1);
    return Math.abs(view.st.yaw);
  };
  expect(turned(true)).toBe(0);
  // The turn lasts 0.6 of the second at rate 2.2, giving about 2.3 of π.
  expect(turned(false)).toBeCloseTo(Math.PI * (1 - Math.exp(-2.2 * 0.6)), 0);
});

test('the framed default view leans towards the pet and lets go as the player zooms in', () => {
  const { view, camera, frames, heading } = set(room, { frame: true });
  view.setFocus(() => face);
  frames();
  const middle = new Vector3(1, 0.5 + 0.35 * 0.5, -0.5);
  expect(heading(middle)).toBeCloseTo(0.28);
  // This changes `middle` in place, so the heading around it has to be read before.
  expect(camera.getWorldDirection(new Vector3()).dot(middle.sub(camera.position).normalize())).toBeCloseTo(1);
  view.zoom(Math.E ** 2);
  frames();
  expect(heading(face.p)).toBeCloseTo(0);
});
