/** Chests that pets find: a plain one out of the ground, or one that has lain in the sea for long. */

import { AdditiveBlending, Group, MeshBasicMaterial, MeshLambertMaterial, type Object3D } from 'three';
import { shared } from '../../../core/dispose.ts';
import { copyMaterial, hook, inject } from '../../../core/material.ts';
import { smooth01 } from '../../../core/motion.ts';
import { linearRgb } from '../../../core/outside.ts';
import { type Pieces, shapeOf } from '../../../core/pieces.ts';
import { box, cone, cylinder, sharedShape } from '../../../core/shapes.ts';
import type { Tint } from '../../../core/triangles.ts';
import { type Prop, thing } from '../attach.ts';

const BRIGHTEST = 1.2;

/** Gold and brass shine by themselves, each piece as strongly as its fourth channel lacks. */
export const shiny = shared(
  hook(new MeshLambertMaterial({ vertexColors: true }), 'shine by alpha', (shader) => {
    const shine = `totalEmissiveRadiance += vColor.rgb * ( 1.0 - vColor.a ) * ${BRIGHTEST};
diffuseColor.a = 1.0;`;
    shader.fragmentShader = inject(shader.fragmentShader, '#include <emissivemap_fragment>', shine);
  }),
);

/** Gold and brass that are held up high, and can be drawn over name tags. */
export const proud = shared(copyMaterial(shiny));
proud.transparent = true;

export function shine(color: number, strength: number): Tint {
  const [red, green, blue] = linearRgb(color);
  return [red, green, blue, 1 - strength / BRIGHTEST];
}

const glowing = { transparent: true, depthWrite: false, blending: AdditiveBlending };
const sheen = shared(new MeshBasicMaterial({ color: 0xc8eeff, opacity: 0.12, ...glowing }));

const PLAIN = { size: 1, wood: 0x7a4220 as Tint, band: shine(0xd8b040, 0.3) };
const WRECK = { size: 1.5, wood: shine(0x6f9a86, 0.18), band: shine(0xc8a85a, 0.35) };

function trunk(pieces: Pieces, { wood, band }: typeof PLAIN): void {
  pieces.place(box(), wood, [0, 0.14, 0], [0.5, 0.28, 0.34]);
  pieces.place(box(), band, [0, 0.14, 0.175], [0.08, 0.3, 0.01]);
  for (const x of [-0.2, 0.2]) pieces.place(box(), band, [x, 0.14, 0], [0.03, 0.29, 0.35]);
}

/** Around its hinge. */
function lid(pieces: Pieces, { wood }: typeof PLAIN): void {
  pieces.place(cylinder(12), wood, [0, 0, 0.17], [0.34, 0.5, 0.34], [0, 0, Math.PI / 2]);
  for (const x of [-0.2, 0, 0.2])
    pieces.place(cylinder(12), PLAIN.band, [x, 0, 0.17], [0.352, x ? 0.03 : 0.08, 0.352], [0, 0, Math.PI / 2]);
}

function growth(pieces: Pieces): void {
  const barnacle = shine(0xf4eee2, 0.25);
  for (let i = 0; i < 9; i++) {
    const at = [((i % 5) - 2) * 0.1, 0.05 + (i % 3) * 0.09, 0.18] as const;
    pieces.place(cone(10), barnacle, at, [0.07, 0.06, 0.07], [Math.PI / 2, 0, 0]);
  }
  for (let i = 0; i < 4; i++) {
    const at = [0.26, 0.06 + 0.06 * i, 0.07 * i - 0.1] as const;
    pieces.place(cone(10), barnacle, at, [0.06, 0.05, 0.06], [0, 0, -Math.PI / 2]);
    const turn = [0, 0, 0.35 - 0.22 * i] as const;
    pieces.place(box(), shine(0x46c870, 0.3), [0.14 * i - 0.22, 0.02, 0.18], [0.045, 0.3, 0.012], turn);
  }
}

function gold(pieces: Pieces): void {
  pieces.place(box(), shine(0xffd24a, 1.2), [0, 0.27, 0], [0.42, 0.04, 0.28]);
}

export interface Chest extends Prop {
  lid: Object3D;
  gold: Object3D;
}

export function makeChest(wreck = false, material = shiny): Chest {
  const kind = wreck ? WRECK : PLAIN;
  const shape = (name: string, ...build: ((pieces: Pieces, look: typeof PLAIN) => void)[]) =>
    thing(
      sharedShape(`${wreck ? 'wreck' : 'plain'} chest ${name}`, () =>
        shapeOf((pieces) => {
          for (const one of build) one(pieces, kind);
        }),
      ),
      material,
    );
  const object = new Group();
  const chest = { object, lid: shape('lid', lid), gold: shape('gold', gold) };
  chest.lid.position.set(0, 0.28, -0.17);
  object.scale.setScalar(kind.size);
  object.add(shape('trunk', trunk, ...(wreck ? [growth] : [])), chest.lid, chest.gold);
  if (wreck) {
    const wet = thing(box(), sheen);
    wet.position.y = 0.15;
    wet.scale.set(0.54, 0.32, 0.38);
    object.add(wet);
  }
  return chest;
}

/** Throws the lid open between two moments of its time; tells how far it is. */
export function openLid({ lid, gold }: Chest, share: number, wide: number): number {
  const open = smooth01(share);
  lid.rotation.x = -wide * open;
  gold.visible = open > 0.05;
  return open;
}
