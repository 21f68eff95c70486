/*
 * Checks the looks of single soldiers by the colour that the GPU gives them. `seen` draws one
 * piece of the troops' picture as a batch of one and returns one pixel, and most tests compare two
 * such pixels instead of naming a colour, so that light and texture cancel out. The rest pin the
 * equipment code, the number of vertex attributes and the sharing of materials and clocks.
 */
import {
  AmbientLight,
  type BufferGeometry,
  Color,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  OrthographicCamera,
  Scene,
  WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { afterAll, expect, test } from 'vitest';
import { missingAnchors } from '../../../core/material.ts';
import { linearRgb } from '../../../core/outside.ts';
import { plane } from '../../../core/shapes.ts';
import type { Region } from '../atlas-cells.ts';
import { Builder } from '../builder.ts';
import { battleMaterial } from './battle-material.ts';
import { packQual, SENT_FUR, SENT_TEAM, teamMaterial } from './looks.ts';
import { movedBy } from './motion.ts';
import { atlasMaterial, troopMaterial } from './troop-material.ts';

const renderer = new WebGLRenderer();
afterAll(() => renderer.forceContextLoss());

/** What a batch of soldiers gives each of them beside its place. */
const PER_SOLDIER = { aPhase: 1, aQual: 1, aHit: 1, aTeam: 3, aFur: 3, aWpn: 1, aAtkM: 1 };
/**
 * A trait that is left out is filled with zeroes: plain equipment, no blow, and black for team and
 * fur.
 */
type Look = Partial<Record<keyof typeof PER_SOLDIER, readonly number[]>>;

/** The colour in the middle of a piece of cloth. */
function seen(material: Material, color: number, look: Look = {}, region: Region = 'cloth', part = 0): number[] {
  const geometry: BufferGeometry = new Builder()
    .add(plane(), region, color, [0, 0, 0], [2, 2, 2], undefined, part)
    .done();
  for (const [name, size] of Object.entries(PER_SOLDIER)) {
    const value = look[name as keyof Look] ?? new Array(size).fill(0);
    geometry.setAttribute(name, new InstancedBufferAttribute(new Float32Array(value), size));
  }
  const scene = new Scene();
  scene.add(new AmbientLight(0xffffff, 2), new InstancedMesh(geometry, material, 1));
  // Only 0.2 by 0.2 around the middle is in view, well inside the piece, so its edges cannot mix
  // into the pixel.
  const camera = new OrthographicCamera(-0.1, 0.1, 0.1, -0.1);
  camera.position.z = 1;
  const target = new WebGLRenderTarget(1, 1);
  renderer.setRenderTarget(target);
  renderer.render(scene, camera);
  const pixel = new Uint8Array(4);
  renderer.readRenderTargetPixels(target, 0, 0, 1, 1, pixel);
  return [...pixel.subarray(0, 3)];
}

test('equipment has one code', () => {
  // The code is the best grade plus four times the weapon's. Fine alone gives 1 + 4 * 1 = 5, as an
  // unnamed weapon is as good; with null for the weapon, epic stays 3. `constructor` is a name
  // that plain objects inherit, and it must not pass for a grade.
  const cases = [
    [undefined, 0],
    [{ quality: 'fine' }, 5],
    [{ quality: 'epic', weaponQuality: null }, 3],
    [{ quality: 'rare', weaponQuality: 'common' }, 2],
    [{ weaponQuality: 'epic' }, 12],
    [{ quality: 'constructor' }, 0],
  ] as const;
  for (const [look, code] of cases) expect(packQual(look)).toBe(code);
});

test('a batch of soldiers needs no more attributes than phones give', () => {
  const gl = renderer.getContext();
  for (const low of [true, false]) {
    // The program made by the draw is told by its absence from this set, so each material has to
    // compile a new one here.
    const before = new Set(renderer.info.programs);
    seen(battleMaterial(troopMaterial(low)), 0xffffff);
    const made = renderer.info.programs!.find((one) => !before.has(one));
    const { program } = made as unknown as { program: WebGLProgram };
    let slots = 0;
    for (let i = gl.getProgramParameter(program, gl.ACTIVE_ATTRIBUTES); i-- > 0; )
      slots += gl.getActiveAttrib(program, i)!.type === gl.FLOAT_MAT4 ? 4 : 1;
    // A mat4 takes four slots, one for each column, and anything else in use here takes one. WebGL
    // 2 promises no more than 16, so another trait has to share a slot with an existing one.
    expect(slots).toBe(16);
  }
  expect(missingAnchors).toEqual([]);
});

test('placeholders take the colours of each instance', () => {
  const [team, fur] = [0x3060c0, 0xd08030];
  const own = { aTeam: linearRgb(team), aFur: linearRgb(fur) };
  for (const material of [battleMaterial(troopMaterial(true)), battleMaterial(troopMaterial())]) {
    expect(seen(material, SENT_TEAM, own)).toEqual(seen(material, team));
    expect(seen(material, SENT_FUR, own)).toEqual(seen(material, fur));
    // The shift in lightness is far more than the 0.002 within which the shader takes a colour for
    // the placeholder, so this one has to stay as it is.
    const other = new Color(SENT_TEAM).offsetHSL(0, 0, 0.02).getHex();
    expect(seen(material, other, own)).toEqual(seen(material, other));
  }
  expect(seen(teamMaterial(atlasMaterial()), SENT_TEAM, own)).toEqual(seen(atlasMaterial(), team));
});

test('good arms shine, and blows flash', () => {
  const material = battleMaterial(troopMaterial());
  const light = (pixel: number[]) => pixel.reduce((sum, value) => sum + value);
  const shown = (aQual: number, region: Region, part = 0) =>
    light(seen(material, 0x808080, { aQual: [aQual] }, region, part));
  // Code 4: grade 0 for the armour and 1 for the weapon. Metal of part 0 therefore stays plain,
  // while part 1 shines even where it is wood.
  const fineWeapon = packQual({ weaponQuality: 'fine' });
  expect(shown(fineWeapon, 'metal')).toBe(shown(0, 'metal'));
  expect(shown(fineWeapon, 'wood', 1)).toBeGreaterThan(shown(0, 'wood', 1));
  const fineArmour = packQual({ quality: 'fine', weaponQuality: null });
  for (const metal of ['gold', 'metal', 'bronze'] as const)
    expect(shown(fineArmour, metal)).toBeGreaterThan(shown(0, metal));
  expect(shown(fineArmour, 'cloth')).toBe(shown(0, 'cloth'));
  // At 0.5 the flash is still pure red, since white begins at 0.62, and it makes up 0.62 * 0.5 =
  // 0.31 of the colour. Without it green would be stronger than red.
  const [red, green] = seen(material, 0x204060, { aHit: [0.5] });
  expect(red).toBeGreaterThan(2 * green!);
});

test('one clock moves all variants of a material', () => {
  const base = troopMaterial();
  // The very same object, not an equal one: time written once has to reach the base and its
  // variants.
  expect(movedBy(battleMaterial(base)).uniforms).toBe(movedBy(base).uniforms);
  expect(battleMaterial(base)).toBe(battleMaterial(base));
});
