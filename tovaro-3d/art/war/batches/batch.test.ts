/*
 * Tests batches on a real WebGL renderer, from the bookkeeping of slots to the pixels that come
 * out. `drawn` reads the instance matrices after a commit, while `shown` renders a scene and sums
 * up its light, so that a test can tell where something stands, in which colours and at how many
 * calls. The renderer is shared by all tests, and its memory counters run on from one to the next.
 */
import {
  AmbientLight,
  BoxGeometry,
  Group,
  type InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  OrthographicCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import { afterAll, expect, test, vi } from 'vitest';
import { missingAnchors } from '../../../core/material.ts';
import type { Quality } from '../../../core/quality.ts';
import { Batch } from './batch.ts';
import { createModels } from './models.ts';

const renderer = new WebGLRenderer();
renderer.setSize(32, 32);
afterAll(() => renderer.forceContextLoss());

const at = (x: number, y = 0, z = 0) => new Matrix4().makeTranslation(x, y, z);
const meshes = ({ group }: Batch) => group.children as InstancedMesh[];

/** Where the instances that are drawn stand along x; null for hidden ones. */
function drawn(batch: Batch, part = 0): (number | null)[] {
  // Without a commit the mesh would still have the count of the last one.
  batch.commit();
  const mesh = meshes(batch)[part]!;
  const place = new Matrix4();
  return Array.from({ length: mesh.visible ? mesh.count : 0 }, (_, i) => {
    mesh.getMatrixAt(i, place);
    // Hidden instances have a matrix of scale 0, so their first element is 0; element 12 is the
    // shift along x.
    return place.elements[0] === 0 ? null : place.elements[12];
  });
}

const block = () => new Mesh(new BoxGeometry(0.4, 0.4, 0.4), new MeshBasicMaterial());

test('slots stay packed, and their owners hear of it', () => {
  const batch = new Batch(block(), 4);
  const owners = [0, 1, 2, 3].map((x) => {
    const owner = { slot: -1 };
    batch.own(batch.alloc(), owner);
    // The fourth is left as `alloc` made it, hidden, and reads as null below.
    if (x < 3) batch.set(owner.slot, at(x + 1));
    return owner;
  });
  const [a, b, c, d] = owners as [{ slot: number }, { slot: number }, { slot: number }, { slot: number }];
  expect(batch.alloc()).toBe(-1);
  expect(drawn(batch)).toEqual([1, 2, 3, null]);
  batch.release(d.slot);
  const gone = a.slot;
  // The last figure, c, moves from slot 2 into slot 0. The second call gets -1, since a's owner
  // was told, and so can't remove c from there.
  batch.release(a.slot);
  batch.release(a.slot);
  expect([a.slot, b.slot, c.slot]).toEqual([-1, 1, gone]);
  expect(drawn(batch)).toEqual([3, 2]);

  // Without an owner nobody can be told, so that the gap stays until it is filled.
  const lone = batch.alloc();
  batch.set(lone, at(9));
  // The last slot, 2, has no owner, so nothing moves into slot 1: it stays hidden, and three slots
  // are still drawn.
  batch.release(b.slot);
  expect(drawn(batch)).toEqual([3, null, 9]);
  batch.release(1);
  // The gap at 1 is filled before the batch grows to slot 3.
  expect([batch.alloc(), batch.alloc()]).toEqual([1, 3]);
  for (const slot of [1, 3, lone, c.slot, -1]) batch.release(slot);
  expect([drawn(batch), meshes(batch)[0]!.visible, batch.alloc()]).toEqual([[], false, 0]);
});

test('gait and strength share a number', () => {
  const batch = createModels('low', renderer).troopBatch('infantry', 1, 2);
  const acts = () => (meshes(batch)[0]!.geometry.getAttribute('aAtkM') as InstancedMesh['instanceMatrix']).getX(0);
  const slot = batch.alloc();
  // The attribute holds the strike plus twice the gait code, here 0 + 2 * 1007. The array is
  // evaluated from left to right, so that `acts` reads what `setGait` has written.
  expect([batch.setGait(slot, Math.PI, 1), acts()]).toEqual([1007, 2014]);
  // Clamped to 1, the strike makes 2014 into 2015 and leaves the gait alone; -3 is clamped to 0
  // and takes it back.
  batch.setAtk(slot, 1.7);
  expect(acts()).toBe(2015);
  batch.setAtk(slot, -3);
  expect(acts()).toBe(2014);
  // Phase, reach and expected code. A full reach at phase 0 gives 975; half a turn adds 32, as
  // above, and -π/2 counts as three quarters of a turn, 48. Just short of a full turn wraps to 0,
  // a tiny reach rounds to 0, and 7 counts as 1.
  const cases = [
    [1, 0.03, 0],
    [2 * Math.PI - 0.01, 1, 975],
    [-Math.PI / 2, 1, 48 + 975],
    [0, 7, 975],
  ] as const;
  for (const [phase, amp, code] of cases) expect(batch.setGait(slot, phase, amp)).toBe(code);
  // Neither slot is taken, so no code is worked out.
  expect([batch.setGait(-1, 1, 1), batch.setGait(1, 1, 1)]).toEqual([-1, -1]);
  // Half a stride is half a cycle, the same phase π as above.
  batch.setLookGait(slot, batch.stride / 2, 1);
  expect(acts()).toBe(2014);
});

/**
 * It sees 2 by 2 units, so that 16 of the 32 pixels make one unit, with the middle at y = 0.5.
 */
const camera = new OrthographicCamera(-1, 1, 1.5, -0.5, 0, 100);
camera.position.z = 50;

/** The light of a picture, where its middle is, and what it cost. */
function shown(scene: Scene) {
  renderer.render(scene, camera);
  const pixels = new Uint8Array(32 * 32 * 4);
  const gl = renderer.getContext();
  gl.readPixels(0, 0, 32, 32, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  let [red, blue, x, y] = [0, 0, 0, 0];
  for (let i = 0; i < 32 * 32; i++) {
    const light = pixels[4 * i]!;
    red += light;
    blue += pixels[4 * i + 2]!;
    x += light * ((i % 32) - 15.5);
    y += light * (Math.floor(i / 32) - 15.5);
  }
  // The light's centre of gravity, in units from the middle of the view and rounded to tenths.
  // Adding 0 turns -0 into 0, which `toEqual` tells apart.
  const middle = [x, y].map((sum) => Math.round((10 * sum) / red / 16) / 10 + 0);
  return { red, blue, middle, calls: renderer.info.render.calls };
}

test('parts turn about their hinges, and what is hidden or an effect stays out', () => {
  const model = new Group();
  // The model's own place must not count, or everything would be out of view.
  model.position.x = 100;
  const arm = new Group();
  arm.position.set(0, 0.5, 0);
  arm.userData.part = 'arm';
  const hand = block();
  hand.position.x = 0.6;
  // Smoke and the hidden block stand at the origin, within view: were either drawn, it would pull
  // the measured middle away from the hand.
  const smoke = new Group().add(block());
  smoke.userData.fx = 'smoke';
  const lost = new Group().add(block());
  lost.visible = false;
  model.add(arm.add(hand), smoke, lost);
  const batch = new Batch(model, 1);
  const scene = new Scene().add(batch.group);
  const slot = batch.alloc();
  const look = (pose?: Matrix4) => {
    batch.set(slot, at(0), pose && { arm: pose });
    batch.commit();
    return shown(scene).middle;
  };
  expect(look()).toEqual([0.6, 0]);
  // A quarter turn about the hinge at y = 0.5, the middle of the view, swings the hand from 0.6
  // beside it to 0.6 above it.
  expect(look(new Matrix4().makeRotationZ(Math.PI / 2))).toEqual([0, 0.6]);
  // A part without a pose goes back to rest and doesn't keep its last one.
  expect(look()).toEqual([0.6, 0]);
});

test('a second team costs no call more, and everybody wears their own colours', () => {
  for (const quality of ['high', 'low'] as const) {
    const models = createModels(quality, renderer);
    const scene = new Scene().add(new AmbientLight(0xffffff, 3), models.root);
    for (const lod of [0, 1, 2]) {
      const batch = models.troopBatch('infantry', 1, 9, false, lod);
      const slots = [0xe01010, 0x1010e0].map((team) => batch.alloc(0, team));
      const [red, blue] = slots.map((front) => {
        // The other soldier is far out of view but still an instance of the same mesh, so that the
        // picture shows one team while the call serves both.
        for (const slot of slots) batch.set(slot, at(slot === front ? 0 : 99));
        models.commit();
        return shown(scene);
      });
      const name = `${quality} ${lod}`;
      expect([red!.calls, blue!.calls], name).toEqual([1, 1]);
      expect(red!.red, name).toBeGreaterThan(1.05 * blue!.red);
      expect(blue!.blue, name).toBeGreaterThan(1.05 * red!.blue);
      for (const slot of slots) batch.release(slot);
    }
    models.dispose();
  }
  expect(missingAnchors).toEqual([]);
});

test('the fallen fade, where the tier allows it', () => {
  for (const lod of [0, 2]) {
    const models = createModels('high', renderer);
    const scene = new Scene().add(new AmbientLight(0xffffff, 3), models.root);
    const batch = models.troopBatch('archer', 1, 9, true, lod);
    const slot = batch.alloc();
    batch.set(slot, at(0));
    const light = [1, 0.5, 0].map((opacity) => {
      batch.setFade(slot, opacity);
      batch.commit();
      return shown(scene).red;
    }) as [number, number, number];
    // The background is black, so that less light means a fainter figure, and none at all means
    // that it is gone.
    expect(light[0]).toBeGreaterThan(1.2 * light[1]);
    expect(light[1]).toBeGreaterThan(0);
    expect(light[2]).toBe(0);
  }
  const batch = createModels('low', renderer).troopBatch('archer', 1, 9, true);
  expect((meshes(batch)[0]!.material as Material).transparent).toBe(false);
});

test('everything that fights can be drawn, and leaves nothing on the GPU', () => {
  const look = { form: 'dragon', color: 'red', gear: { weapon: 'sword' } };
  const play = (quality: Quality) => {
    const models = createModels(quality, renderer);
    const scene = new Scene().add(models.root);
    const kinds = ['infantry', 'cavalry_horse', 'cavalry_elephant'] as const;
    // Twenty batches: two of troops, twelve of generals (near and far, with and without a look,
    // three kinds), two engines and four buildings.
    const all = [
      ...(['recruit', 'infantry'] as const).map((kind) => models.troopBatch(kind, 7, 2)),
      ...[false, true].flatMap((far) =>
        [null, look].flatMap((own) => kinds.map((kind) => models.generalBatch(kind, 2, false, own, null, far))),
      ),
      ...(['ram', 'cannon'] as const).map((kind) => models.engineBatch(kind, 'ok', 2)),
      ...['gate', 'wall', 'tent', 'constructor'].map((kind) => models.buildingBatch(kind, 2, 'broken', 2)),
    ];
    for (const batch of all) batch.set(batch.alloc(), at(0));
    models.commit();
    // Each batch has one figure in view, so that the renderer must count as many calls as the
    // batches claim.
    expect(shown(scene).calls).toBe(models.drawCalls());
    models.dispose();
  };
  play('high');
  // The first round also makes what outlives `dispose`, such as shared textures. Only from here on
  // may the numbers not grow.
  const { geometries, textures } = renderer.info.memory;
  play('high');
  // The low tier is played after this comparison, so that what it makes doesn't count.
  expect({ ...renderer.info.memory }).toEqual({ geometries, textures });
  play('low');
});

test('older models serve once a newer one could not be made', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Pictures of far soldiers need a renderer.
  const models = createModels('medium', null as unknown as WebGLRenderer);
  // The order matters: this one is made before the far batch fails and so keeps the newer model,
  // while those asked for afterwards get older ones.
  const newer = models.troopBatch('archer', 1, 2);
  const far = models.troopBatch('archer', 1, 2, false, 2);
  const older = models.troopBatch('infantry', 1, 2);
  const general = models.generalBatch('infantry', 2);
  // All slots are free, so -1 can only mean a batch without the attribute for gait, which tells
  // the older models from the newer.
  expect([newer, far, older, general].map((batch) => batch.setGait(batch.alloc(), 0, 1) >= 0)).toEqual([
    ...[true, false, false, false],
  ]);
  expect(warn).toHaveBeenCalledTimes(1);
  warn.mockRestore();
});
