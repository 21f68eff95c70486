/*
 * Checks the particles of light through what reaches the graphics card: `seen` reads the instance
 * attributes back after an update, and the last case renders single pixels. Randomness is fixed at
 * one half, which makes offsets centred on it vanish, so places can be calculated exactly. Each
 * update gets the clock and the length of the step by hand. Particles are spawned first, then the
 * clock moves, then the attributes are read.
 */
import { type InstancedBufferGeometry, OrthographicCamera, Scene, WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import { type BattleVfx, createVfx, FR } from './glow-particles.ts';

const here = { x: 0, y: 1, z: 0 };
const half = () => 0.5;

/** What is drawn of each particle. */
function seen({ mesh }: BattleVfx) {
  const geometry = mesh.geometry as InstancedBufferGeometry;
  // Only some components are of interest: the length is the fourth of the direction, the alpha the
  // fourth of the colour, the size the first of the look.
  const [place, way, color, look] = ['iPos', 'iDir', 'iCol', 'iP'].map((name) => geometry.getAttribute(name));
  // A hidden mesh shows nothing, whatever its instance count says.
  return Array.from({ length: mesh.visible ? geometry.instanceCount : 0 }, (_, i) => ({
    x: place!.getX(i),
    y: place!.getY(i),
    length: way!.getW(i),
    alpha: color!.getW(i),
    size: look!.getX(i),
  }));
}

test('a light grows, appears and fades over its life', () => {
  const fx = createVfx(new Scene(), 'high', half);
  fx.spawn(here, { life: 1, size: 1, size1: 3, fadeIn: 0.4, alpha: 0.8 });
  const at = (now: number, dt: number) => {
    fx.update(now, dt);
    return seen(fx)[0];
  };
  // Halfway through the fade-in: 0.8 * 0.2 / 0.4 = 0.4.
  expect(at(0.2, 0.2)!.alpha).toBeCloseTo(0.4);
  // Growth slows down towards the end: at half its life the light is three quarters of the way
  // from 1 to 3.
  expect(at(0.5, 0.3)).toMatchObject({ alpha: expect.closeTo(0.8), size: expect.closeTo(2.5) });
  expect(at(0.775, 0.275)!.alpha).toBeCloseTo(0.4);
  expect(at(1, 0.225)).toBeUndefined();
  expect(fx.mesh.visible).toBe(false);
});

test('when one dies, the others keep their ways and what they follow', () => {
  const fx = createVfx(new Scene(), 'high', half);
  const horse = { x: 5, y: 0, z: 0 };
  fx.spawn(here, { life: 0.1 });
  fx.spawn(here, { life: 9, follow: () => horse });
  fx.spawn(here, { life: 9, vel: { x: 1, y: 0, z: 0 } });
  // Without anything to follow it stays.
  fx.spawn(here, { life: 9, follow: () => null });
  // The horse moves by 3 after the spawn. The light follows by that distance and does not jump to
  // the horse.
  horse.x = 8;
  fx.update(0.5, 0.5);
  // The last particle has taken the place of the dead one, so its 0 comes first; then 3 from the
  // horse and 1 * 0.5 from the speed.
  expect(seen(fx).map(({ x }) => x)).toEqual([0, 3, 0.5]);
});

test('each tier has its share of sparks, and a full pool gives up one of them', () => {
  const fx = createVfx(new Scene(), 'low', half);
  const count = (emit: () => void) => {
    // Each count starts from an empty pool, so the cases do not add up.
    fx.clear();
    emit();
    fx.update(0, 0.001);
    return seen(fx).length;
  };
  expect(count(() => fx.burst(here, 1))).toBe(1);
  expect(count(() => fx.burst(here, 3))).toBe(2);
  // However many are asked for, the low tier stops at 520.
  expect(count(() => fx.burst(here, 5000))).toBe(520);
});

test('what falls bounces off the ground, and circles lie above it', () => {
  const fx = createVfx(new Scene(), 'high', half);
  fx.spawn({ x: 0, y: 0.1, z: 0 }, { grav: 10, life: 9 });
  fx.spawn({ x: 0, y: 0.1, z: 0 }, { vel: { x: 0, y: -1, z: 0 }, life: 9 });
  fx.ring({ x: 0, y: 0, z: 0 }, 1);
  fx.disc({ x: 0, y: -1, z: 0 }, 1);
  fx.update(0.2, 0.2);
  // In hundredths: what falls is caught at 0.03, while a particle without gravity goes through the
  // ground to 0.1 - 0.2. The ring and the circle are lifted to 0.06 and 0.07, even from below.
  expect(seen(fx).map(({ y }) => Math.round(y * 100))).toEqual([3, -10, 6, 7]);
  fx.update(0.25, 0.05);
  expect(seen(fx)[0]!.y).toBeGreaterThan(0.03);
});

test('what waits starts on time', () => {
  const fx = createVfx(new Scene(), 'high', half);
  const slot = fx.spawn(here, { delay: 0.5 });
  // A waiting particle has no slot yet, so -1 comes back, and `dirOf` has to put up with it.
  expect(slot).toBe(-1);
  fx.dirOf(slot, here, 1);
  fx.update(0.4, 0.1);
  expect(seen(fx)).toHaveLength(0);
  // The delay is over at exactly 0.5, and that frame already shows the light.
  fx.update(0.5, 0.1);
  expect(seen(fx)).toHaveLength(1);
});

test('a comet flies, also in slow frames, and its hit may begin anything', () => {
  const fx = createVfx(new Scene(), 'high', half);
  const there = { x: 4, y: 1, z: 0 };
  const hits: string[] = [];
  fx.comet(here, there, { dur: 9, onHit: () => hits.push('cleared') });
  fx.comet(here, there, {
    dur: 0.3,
    trail: 0,
    onHit() {
      hits.push('first');
      fx.clear();
      fx.comet(here, there, { dur: 0.1, onHit: () => hits.push('second') });
    },
  });
  fx.update(0.15, 0.1);
  // The head, its streak and the first comet's.
  expect(seen(fx).filter(({ x }) => Math.abs(x - 2) < 0.2)).toHaveLength(2);
  // The newer comet lands first and clears the older one, which is why `cleared` is never heard,
  // not even at 20, long after its 9 s.
  fx.update(0.3, 0.15);
  expect(hits).toEqual(['first']);
  // The comet begun by the hit starts at 0.3 and lands at 0.4, so this update tells of it.
  fx.update(0.5, 0.1);
  fx.update(20, 0.1);
  expect(hits).toEqual(['first', 'second']);
});

test('lightning jumps while it lives', () => {
  const fx = createVfx(new Scene(), 'high', half);
  fx.bolt([here, { x: 1, y: 1, z: 0 }, { x: 1, y: 0, z: 0 }], { life: 0.2 });
  fx.update(0, 0.016);
  const pieces = seen(fx);
  // Two stretches of 5 pieces. Each covers 0.2 of a stretch, drawn a tenth longer: 0.22.
  expect(pieces).toHaveLength(10);
  for (const { length } of pieces) expect(length).toBeCloseTo(0.22);
  fx.update(0.3, 0.1);
  expect(seen(fx)).toHaveLength(0);
});

test('light shows from the front, on the ground and as a streak', () => {
  // The buffer is kept after drawing, so that the pixel can still be read.
  const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
  renderer.setSize(32, 32, false);
  const gl = renderer.getContext();
  const camera = new OrthographicCamera(-1, 1, 1, -1, 0, 10);
  const scene = new Scene();
  const fx = createVfx(scene, 'low', half);
  const middle = (emit: () => void, from: [number, number, number]) => {
    fx.clear();
    emit();
    fx.update(0, 0.01);
    camera.position.set(...from);
    camera.lookAt(0, 0, 0);
    renderer.render(scene, camera);
    const pixel = new Uint8Array(4);
    // The camera looks at the origin, so the middle of the 32 by 32 picture shows what was spawned
    // there.
    gl.readPixels(16, 16, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return pixel[0]!;
  };
  const origin = { x: 0, y: 0, z: 0 };
  expect(middle(() => fx.flash(origin, 2), [0, 0, 5])).toBeGreaterThan(150);
  // Seen from above. The small z keeps the view from running exactly along the camera's up
  // direction, where lookAt has no clear answer. Without a fade-in the circle is bright at time 0.
  expect(middle(() => fx.disc(origin, 1, { fadeIn: 0 }), [0, 5, 0.01])).toBeGreaterThan(150);
  expect(
    middle(() => fx.dirOf(fx.spawn(origin, { frame: FR.streak, size: 2 }), { x: 1, y: 0, z: 0 }, 2), [0, 0, 5]),
  ).toBeGreaterThan(150);
  fx.dispose();
  expect(scene.children).toHaveLength(0);
  // The renderer counts what is still on the graphics card, so zeros mean that `dispose` has
  // released both geometry and texture.
  expect(renderer.info.memory).toMatchObject({ geometries: 0, textures: 0 });
  renderer.dispose();
});
