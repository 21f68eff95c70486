/**
 * The small pets of the town in their outfits. All outfits are one shape, in which each part knows who wears it: the
 * shader drops the others. What many wear in different colours is there once.
 */

import {
  type BufferGeometry,
  CylinderGeometry,
  Euler,
  Matrix4,
  MeshLambertMaterial,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';
import { type Joint, PART } from '../../../art/pets/gait.ts';
import { hook, inject } from '../../../core/material.ts';
import { linearRgb } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, ring, sharedShape, sphere } from '../../../core/shapes.ts';
import { Triangles } from '../../../core/triangles.ts';
import { DYES, OUTFITS, type Outfit } from './outfits.ts';

/** Instead of a colour: that of the fur, or one of the outfit's own. */
const FUR = -1;
/**
 * The negative codes end up in `aWorn.y` without their sign: fur 1, coat 2, belt 3, hat 4, and 0
 * for a real colour. Coat, belt and hat must keep the order of the three colours in `DYES`, as the
 * shader takes the code less two as the place within the outfit.
 */
const COAT = -2;
const BELT = -3;
const HAT = -4;

const WOOD = 0x6a4a2c;
const IRON = 0x8a8e94;
const GOLD = 0xd9a83a;

const EARED = ['plain', 'farmer', 'porter', 'vendor', 'cook'] as const;
const SOLDIERS = ['spear', 'drill'] as const;
/**
 * Where a foot's joint lies. It also fills in for pieces without a joint of their own, which go
 * with the body.
 */
const FOOT = { y: 0.2, z: 0.08 };

interface Worn {
  /** Everybody, unless told otherwise. */
  by?: readonly Outfit[];
  /**
   * In radians, applied about the figure's x first, then y, then z.
   */
  turn?: Vec3;
  joint?: Joint;
}

/**
 * `size` stretches the shape first, then `turn` and `at` put it in place, so `at` is the middle of
 * a shape centred on its origin.
 */
type Put = (shape: BufferGeometry, colour: number, at: Vec3, size: Vec3, worn?: Worn) => void;

/** A band without ends, wider below. */
const hoop = (sides: number, top = 1) =>
  sharedShape(`hoop ${sides} ${top}`, () => new CylinderGeometry(0.5 * top, 0.5, 1, sides, 1, true));

/** Cloth on a round belly: around all of it, or as wide as an apron. */
const cloth = (sides: number, rows: number, wide = 2 * Math.PI) =>
  sharedShape(
    `cloth ${sides} ${rows} ${wide}`,
    () => new SphereGeometry(0.5, sides, rows, (Math.PI - wide) / 2, wide, 0.46 * Math.PI, 0.38 * Math.PI),
  );

/** A stick or a barrel, closed above. */
const lid = (sides: number, top = 1) =>
  sharedShape(`lid ${sides} ${top}`, () => new CylinderGeometry(0.5 * top, 0.5, 1, sides));

/** Belly and clothes have their edges in the same places, or one would show through the other. */
const around = (far: boolean) => (far ? 8 : 12);

function body(put: Put, far: boolean): void {
  put(sphere(around(far), far ? 5 : 8), FUR, [0, 0.3, 0], [0.56, 0.5, 0.52]);
  const small = far ? sphere(5, 3) : sphere(6, 4);
  for (const s of BOTH) {
    put(cone(4), FUR, [0.13 * s, 0.57, -0.02], [0.13, 0.17, 0.11], { turn: [0, 0, -0.25 * s], by: EARED });
    put(small, 0x1a1410, [0.1 * s, 0.36, 0.245], [0.06, 0.08, 0.04]);
    const part = s < 0 ? PART.legFL : PART.legFR;
    put(small, FUR, [0.12 * s, 0.04, 0.08], [0.12, 0.08, 0.16], { joint: { part, x: 0.12 * s, ...FOOT } });
  }
  put(cone(far ? 3 : 5), FUR, [0, 0.25, -0.3], [0.1, 0.24, 0.1], {
    turn: [-1.9, 0, 0],
    joint: { part: PART.tail, y: 0.25, z: -0.26 },
  });
  if (!far) put(sphere(5, 3), 0xe87a8a, [0, 0.28, 0.27], [0.05, 0.035, 0.03]);
}

function clothes(put: Put, far: boolean): void {
  const by = OUTFITS.filter((outfit) => outfit !== 'plain');
  // Both counts divide by four. A full `cloth` starts a quarter turn back, at -π/2, and with 12
  // sides of 30° or 8 of 45° that still falls on an edge of a circle started at 0; with 10 sides
  // of 36° it would not.
  const sides = around(far);
  const apron = cloth(far ? 2 : 4, 2, 1.3);
  // The layers lie over each other by width: belly 0.56, coat 0.6, belt 0.605, apron 0.63. Changed
  // sizes have to keep that order, or a layer sinks into the one below.
  put(cloth(sides, far ? 2 : 3), COAT, [0, 0.3, 0], [0.6, 0.54, 0.56], { by });
  put(hoop(sides), BELT, [0, 0.31, 0], [0.605, 0.045, 0.565], { by });
  put(apron, 0x3a281c, [0, 0.29, 0.005], [0.63, 0.56, 0.6], { by: ['smith'] });
  put(apron, 0xffffff, [0, 0.29, 0.005], [0.63, 0.56, 0.6], { by: ['cook'] });
  put(hoop(sides), BELT, [0, 0.31, 0], [0.6, 0.09, 0.57], { by: ['monk'], turn: [0, 0, 0.75] });
  if (!far) put(box(), 0xe8c25a, [0, 0.22, 0.27], [0.09, 0.09, 0.02], { by: SOLDIERS, turn: [0.3, 0, 0] });
}

function hats(put: Put, far: boolean): void {
  const sides = around(far);
  put(hoop(sides, 0.83), HAT, [0, 0.5, 0], [0.46, 0.12, 0.46], { by: SOLDIERS });
  put(hoop(sides), GOLD, [0, 0.44, 0], [0.49, 0.04, 0.47], { by: SOLDIERS });
  put(cone(8), GOLD, [0, 0.68, 0], [0.38, 0.26, 0.38], { by: SOLDIERS });
  put(lid(sides, 0.9), HAT, [0, 0.51, 0], [0.46, 0.08, 0.46], { by: ['archer'] });
  put(cone(sides), HAT, [0, 0.58, 0], [0.76, 0.22, 0.76], { by: ['porter', 'farmer', 'vendor'] });
  put(hoop(sides, 0.9), HAT, [0, 0.45, 0], [0.49, 0.06, 0.46], { by: ['smith', 'shipwright', 'weaver'] });
  put(lid(sides, 0.9), HAT, [0, 0.54, 0], [0.42, 0.16, 0.42], { by: ['clerk'] });
  put(hoop(sides), GOLD, [0, 0.47, 0], [0.46, 0.04, 0.44], { by: ['clerk'] });
  put(lid(sides, 1.2), HAT, [0, 0.58, 0], [0.34, 0.22, 0.34], { by: ['cook'] });
  // What comes after this is in the near shape alone; a piece that has to show from afar belongs
  // above.
  if (far) return;
  put(sphere(5, 3), 0xf2d27a, [0, 0.82, 0], [0.05, 0.05, 0.05], { by: SOLDIERS });
  put(box(), 0xc8a24a, [0.12, 0.62, -0.08], [0.04, 0.16, 0.02], { by: ['archer'], turn: [0, 0, -0.4] });
}

function tools(put: Put, far: boolean): void {
  const stick = hoop(far ? 3 : 5);
  // The shaft reaches from 0.01 to 1.31 and the tip begins at about 1.305, so the tip covers the
  // shaft's open end.
  put(stick, WOOD, [0.31, 0.66, 0.06], [0.04, 1.3, 0.04], { by: SOLDIERS });
  put(cone(4), IRON, [0.31, 1.39, 0.06], [0.08, 0.17, 0.08], { by: SOLDIERS });
  put(box(), IRON, [0.39, 1.22, 0.06], [0.16, 0.1, 0.015], { by: ['spear'], turn: [0, 0, 0.25] });
  put(ring(0.024, far ? 5 : 8, 3, 0.9 * Math.PI), 0x5a3a1e, [-0.3, 0.36, 0.1], [0.68, 0.68, 0.68], {
    by: ['archer'],
    turn: [0, 0, 0.55 * Math.PI],
  });
  put(hoop(far ? 3 : 6), 0x7a4a2a, [0.12, 0.42, -0.24], [0.12, 0.34, 0.12], { by: ['archer'], turn: [0.35, 0, -0.3] });
  put(stick, WOOD, [0.3, 0.36, 0.12], [0.04, 0.36, 0.04], { by: ['smith', 'shipwright'], turn: [0.9, 0, 0] });
  put(box(), 0x3a3a3e, [0.3, 0.48, 0.26], [0.1, 0.08, 0.12], { by: ['smith'] });
  put(lid(far ? 4 : 6), 0x8a6a42, [0.3, 0.46, 0.25], [0.12, 0.14, 0.12], {
    by: ['shipwright'],
    turn: [0, 0, Math.PI / 2],
  });
  // The underside is at 0.68, just above the porter's two raised paws, which stand at 0.62 and are
  // 0.09 high.
  put(box(), 0xa8784a, [0, 0.8, 0], [0.36, 0.24, 0.3], { by: ['porter'] });
  // Tilted by -1.25, the upper end of the handle comes to y 0.58 and z -0.45, where the blade of
  // the next line sits. The two have to move together.
  put(stick, WOOD, [0.33, 0.44, -0.02], [0.036, 0.9, 0.036], { by: ['farmer'], turn: [-1.25, 0, 0] });
  put(box(), IRON, [0.33, 0.52, -0.46], [0.14, 0.16, 0.03], { by: ['farmer'], turn: [0.35, 0, 0] });
  put(stick, WOOD, [0.26, 0.4, 0.2], [0.03, 0.4, 0.03], { by: ['cook'], turn: [0.6, 0, 0] });
  put(box(), 0xe8dcb6, [-0.2, 0.3, 0.26], [0.16, 0.2, 0.03], { by: ['clerk'], turn: [0, 0.5, 0] });
  put(lid(far ? 4 : 6), 0xc8302a, [0.28, 0.3, 0.16], [0.08, 0.16, 0.08], { by: ['weaver'], turn: [0, 0, Math.PI / 2] });
  if (far) return;
  put(sphere(5, 3), 0xc8282e, [0.31, 1.27, 0.06], [0.07, 0.06, 0.07], { by: SOLDIERS });
  put(box(), 0xe8e0d0, [-0.3, 0.36, 0.1], [0.005, 0.66, 0.005], { by: ['archer'] });
  for (const x of [0.16, 0.21])
    put(box(), 0xf2f2ee, [x, 0.62, -0.18], [0.03, 0.08, 0.01], { by: ['archer'], turn: [0.35, 0, -0.3] });
  put(box(), WOOD, [0, 0.8, 0], [0.375, 0.03, 0.315], { by: ['porter'] });
}

/** Where their paws are, most of them at their sides. */
function paws(put: Put, far: boolean): void {
  // Each row is a place followed by those who have a paw there. Every outfit comes up in exactly
  // two rows, and a new one needs two as well; the third row takes in whoever its filter does not
  // name.
  const places: readonly (readonly [number, number, number, ...Outfit[]])[] = [
    [0.3, 0.31, 0.08, 'spear', 'drill', 'smith', 'shipwright', 'cook', 'weaver'],
    [0.27, 0.24, 0.06, 'archer', 'clerk', 'vendor', 'plain'],
    [-0.27, 0.24, 0.05, ...OUTFITS.filter((outfit) => !['archer', 'porter', 'monk', 'clerk'].includes(outfit))],
    [-0.28, 0.3, 0.1, 'archer'],
    [0.24, 0.62, 0, 'porter'],
    [-0.24, 0.62, 0, 'porter'],
    [0.31, 0.36, 0.14, 'farmer'],
    [0.06, 0.34, 0.26, 'monk'],
    [-0.06, 0.34, 0.26, 'monk'],
    [-0.2, 0.26, 0.22, 'clerk'],
  ];
  for (const [x, y, z, ...by] of places)
    put(far ? sphere(4, 2) : sphere(5, 3), FUR, [x, y, z], [0.1, 0.09, 0.1], { by });
}

/** About 0.65 high without hats and tools, on the ground, looking towards +z. */
export function figureShape(far: boolean): BufferGeometry {
  // Six numbers for each corner: `aRig` takes the first four in the order part, y, z, x, and
  // `aWorn` the mask and the colour code.
  const out = new Triangles({ extra: { aRig: 4, aWorn: 2 } });
  const [matrix, place, spin, scale] = [new Matrix4(), new Vector3(), new Quaternion(), new Vector3()];
  const put: Put = (shape, colour, at, size, { by = OUTFITS, turn = [0, 0, 0], joint } = {}) => {
    const { part, x = 0, y, z } = joint ?? { part: PART.body, ...FOOT };
    // One bit for each wearer: porter 4, farmer 6 and vendor 7 give 16 + 64 + 128 = 208. The
    // shader reads the mask from a float and adds 0.5, which stays exact up to 23 bits; 13 are in
    // use.
    const mask = by.reduce((bits, outfit) => bits | (1 << OUTFITS.indexOf(outfit)), 0);
    spin.setFromEuler(new Euler(turn[0], turn[1], turn[2], 'ZYX'));
    matrix.compose(place.set(...at), spin, scale.set(...size));
    // Codes become white, so that for fur whatever three multiplies into the vertex colour comes
    // through unchanged. A colour of 0 turns white as well.
    out.add(shape, matrix, Math.max(0, colour) || 0xffffff, [part, y, z, x, mask, Math.max(0, -colour)]);
  };
  for (const some of [body, clothes, hats, tools, paws]) some(put, far);
  return out.geometry();
}

/** As numbers: three would write out a list of colours anew in every frame. */
const dyes = { value: new Float32Array(Object.values(DYES).flatMap((of) => of.flatMap((dye) => linearRgb(dye)))) };

/** Reads `aOutfit` of each instance. What somebody else wears shrinks to a point, after everything has moved. */
export const dyedMaterial = () =>
  hook(new MeshLambertMaterial({ vertexColors: true, name: 'folk' }), 'folk', (shader) => {
    shader.uniforms.uDyes = dyes;
    // Thirteen outfits with three colours make 39 entries. The smith is number 3 and the belt has
    // code 3, so his belt is entry 3 * 3 + 3 - 2 = 10.
    const head = `attribute vec2 aWorn;\nattribute float aOutfit;\nuniform vec3 uDyes[${dyes.value.length / 3}];`;
    let code = inject(shader.vertexShader, '#include <common>', head);
    code = inject(
      code,
      '#include <color_vertex>',
      `int dye = int(aWorn.y + 0.5);
      if (dye != 1) vColor.rgb = dye == 0 ? color.rgb : uDyes[3 * int(aOutfit + 0.5) + dye - 2];`,
    );
    // One `put` gives all corners of a piece the same mask, so its triangles fold up into one
    // point and have no area. With the mask 208 the vendor keeps the hat, as 208 >> 7 is 1, while
    // the smith drops it, as 208 >> 3 is 26, an even number.
    shader.vertexShader = inject(
      code,
      '#include <project_vertex>',
      'if (((int(aWorn.x + 0.5) >> int(aOutfit + 0.5)) & 1) == 0) transformed = vec3(0.0, -50.0, 0.0);',
      'before',
    );
  });
