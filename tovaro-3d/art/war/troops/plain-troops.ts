/** Troops of plain colours, without the common picture: what a battle draws when the others cannot be made. */

import { Group } from 'three';
import { facetMaterial, Pieces, type Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { cylinder, ring } from '../../../core/shapes.ts';
import { pour, WAR, type WarKit } from '../model-kit.ts';
import { SOLDIERS, type SoldierKind } from './kinds.ts';
import { bow, helmet, shield, spear, sword } from './plain-arms.ts';
import { BODY, CLOTH, COAT, DARK, EAR, GREY, levelOf, METAL, ofLevel } from './plain-parts.ts';
import { GEM } from './recipe.ts';
import { capeGeo, hose, patch } from './shapes.ts';

interface Soldier {
  kind: SoldierKind;
  level: number;
  /** For crowds: without small parts. */
  simple: boolean;
  body?: number;
}

interface PlainTroops {
  troop(kind: SoldierKind, level?: number, simple?: boolean): Group;
}

export function createTroops(kit: WarKit): PlainTroops {
  return {
    troop(kind, level = 1, simple = false) {
      const lv = levelOf(level);
      const pieces = new Pieces().in(facetMaterial);
      const { on } = SOLDIERS[kind];
      if (on === 'horse') {
        horse(pieces, kit, lv);
        soldier(pieces.frame([0, 0.95, -0.05]), kit, { kind, level: lv, simple });
        spear(pieces.frame([0.35, 1.5, 0.3], [0.5, 0, 0], 0.85), kit, lv);
      } else if (on === 'elephant') {
        elephant(pieces, kit, lv);
        soldier(pieces.frame([0, 1.7, -0.15]), kit, { kind, level: lv, simple });
        const mahout = { kind, level: 1, simple: true, body: 0xe8c25a };
        soldier(pieces.frame([0, 1.4, 0.75], 0, 0.8), kit, mahout);
        spear(pieces.frame([0.28, 2.3, 0], [0.35, 0, 0]), kit, lv);
      } else soldier(pieces, kit, { kind, level: lv, simple });
      return pieces.build();
    },
  };
}

type Arms = (p: Pieces, kit: WarKit, soldier: Soldier) => void;

const withSword: Arms = (p, kit, { level, simple }) => {
  sword(p.frame([0.36, 0.18, 0.12], [0.5, 0, -0.35], 0.55), kit, level);
  if (level > 1 || !simple) shield(p.frame([-0.36, 0.28, 0.12], -0.5, 0.55), kit, level);
};

const ARMS: Readonly<Record<SoldierKind, Arms>> = {
  recruit: withSword,
  infantry: withSword,
  archer(p, kit, { level, simple }) {
    bow(p.frame([-0.38, 0.32, 0.1], 0, 0.6), kit, level);
    if (!simple) quiver(p.frame([0.2, 0.42, -0.26], [0.3, 0, -0.35]), kit);
  },
  cavalry_horse: withSword,
  cavalry_elephant() {},
  engineer(p, { geo }, { simple }) {
    const hammer = p.frame([0.36, 0.25, 0.1], [0, 0, -0.4]);
    hammer.place(geo.cyl, WAR.teak, [0, 0, 0], [0.04, 0.6, 0.04]);
    hammer.place(geo.box, WAR.iron, [0, 0.3, 0], [0.22, 0.12, 0.12]);
    if (simple) return;
    p.place(ring(0.156, 12, 5), WAR.rope, [0, 0.38, -0.3], 0.32);
    p.place(geo.box, WAR.hide, [0, 0.03, 0], [0.7, 0.06, 0.66]);
  },
};

function soldier(p: Pieces, kit: WarKit, one: Soldier): void {
  const { geo } = kit;
  const { kind, level, simple, body = BODY } = one;
  p.place(geo.sph, body, [0, 0.3, 0], [0.64, 0.54, 0.6]);
  for (const side of BOTH) {
    p.place(geo.cone, body, [0.2 * side, 0.6, 0], [0.13, 0.2, 0.1], [0, 0, -0.3 * side]);
    p.place(geo.sph, DARK, [0.1 * side, 0.36, 0.27], [0.05, 0.05, 0.03]);
  }
  p.place(cylinder(8, 0.94), ofLevel(CLOTH, level), [0, 0.14, 0], [0.72, 0.26, 0.66]);
  if (level > 1) p.place(patch(8, 5, 0.52, 0.75), ofLevel(METAL, level), [0, 0.3, 0], [0.7, 0.6, 0.66]);
  helmet(p.frame([0, 0.52, 0], 0, 0.62), kit, level);
  if (level === 3 && !simple) p.place(capeGeo(0.5, 0.42, 3, 5, 2), WAR.red, [0, 0.25, -0.36], 1, [0.15, 0, 0]);
  ARMS[kind](p, kit, one);
}

function quiver(p: Pieces, { geo }: WarKit): void {
  p.place(geo.cyl, WAR.hide, [0, 0, 0], [0.1, 0.42, 0.1]);
  for (const x of [-0.025, 0, 0.025]) p.place(geo.cyl6, 0xe8e0d0, [x, 0.2, 0.4 * x], [0.012, 0.3, 0.012]);
}

function horse(p: Pieces, { geo }: WarKit, level: number): void {
  const coat = ofLevel(COAT, level);
  p.place(geo.sph, coat, [0, 0.75, 0], [0.6, 0.55, 1.2]);
  for (const x of [-0.18, 0.18])
    for (const z of [-0.38, 0.38]) p.place(geo.cyl, coat, [x, 0.31, z], [0.12, 0.62, 0.12]);
  const neck = p.frame([0, 0.95, 0.5], [0.6, 0, 0]);
  neck.place(geo.cyl, coat, [0, 0.15, 0], [0.2, 0.6, 0.26]);
  neck.place(geo.box, DARK, [0, 0.22, -0.14], [0.06, 0.5, 0.08]);
  const head = neck.frame([0, 0.46, 0.1]);
  head.place(geo.sph, coat, [0, 0, 0], [0.24, 0.24, 0.42]);
  for (const side of BOTH) {
    head.place(geo.cone, coat, [0.07 * side, 0.13, -0.1], [0.06, 0.14, 0.06], [-0.4, 0, 0]);
    head.place(geo.sph, DARK, [0.105 * side, 0.05, 0.02], [0.03, 0.05, 0.05]);
  }
  p.place(geo.cyl, DARK, [0, 0.68, -0.66], [0.1, 0.55, 0.1], [0.5, 0, 0]);
  p.place(geo.box, WAR.hide, [0, 1.02, 0], [0.4, 0.08, 0.5]);
  if (level > 1) p.place(patch(12, 3, 0.08, 0.55), ofLevel(CLOTH, level), [0, 0.76, 0], [0.66, 0.6, 1.15]);
  if (level < 3) return;
  head.place(geo.box, ofLevel(METAL, 3), [0, 0.11, 0.05], [0.13, 0.04, 0.3]);
  head.place(geo.cone, WAR.red, [0, 0.24, -0.08], [0.09, 0.26, 0.09]);
}

const TRUNK: readonly Vec3[] = [
  [0, 1.15, 1.2],
  [0, 0.82, 1.44],
  [0, 0.5, 1.42],
  [0, 0.3, 1.3],
];

function elephant(p: Pieces, kit: WarKit, level: number): void {
  const { geo } = kit;
  p.place(geo.sph, GREY, [0, 1, 0], [1.3, 1.1, 1.8]);
  for (const x of [-0.35, 0.35]) for (const z of [-0.5, 0.5]) p.place(geo.cyl, GREY, [x, 0.375, z], [0.3, 0.75, 0.3]);
  p.place(geo.sph, GREY, [0, 1.2, 1], [0.8, 0.8, 0.75]);
  for (const side of BOTH) {
    p.place(geo.sph, EAR, [0.45 * side, 1.25, 0.9], [0.12, 0.7, 0.55], -0.3 * side);
    p.place(geo.sph, DARK, [0.28 * side, 1.35, 1.24], [0.06, 0.07, 0.05]);
    p.place(geo.cone, 0xf2ecd8, [0.2 * side, 0.85, 1.4], [0.09, 0.45, 0.09], [1.9, 0, 0]);
  }
  p.place(hose(TRUNK, 0.1, 8, 6), GREY, [0, 0, 0]);
  if (level > 1) armour(p, kit, level);
  howdah(p.frame([0, 1.65, -0.15]), kit, level);
}

function armour(p: Pieces, { geo }: WarKit, level: number): void {
  const metal = ofLevel(METAL, level);
  p.place(patch(12, 3, 0.05, 0.5), ofLevel(CLOTH, level), [0, 1.02, -0.05], [1.4, 1.2, 1.6]);
  for (const side of BOTH)
    for (let i = 0; i < 7; i++) {
      const angle = 0.3 * (i - 3);
      const at: Vec3 = [0.7 * Math.cos(angle) * side, 0.97, 0.8 * Math.sin(angle) - 0.05];
      p.place(geo.cone, metal, at, [0.07, 0.14, 0.07], [Math.PI, 0, 0]);
      if (i > 0 && i < 6) p.place(geo.box, metal, [0.97 * at[0], 1.17, at[2]], [0.03, 0.2, 0.16], -angle * side);
    }
  p.place(geo.sph, metal, [0, 1.42, 1.22], [0.5, 0.44, 0.3], [-0.6, 0, 0]);
  p.place(geo.cone, metal, [0, 1.72, 1.1], [0.12, 0.3, 0.12]);
  p.place(geo.sph, GEM.red, [0, 1.48, 1.36], 0.1);
}

function howdah(p: Pieces, kit: WarKit, level: number): void {
  const { geo } = kit;
  p.place(geo.box, WAR.teak, [0, -0.05, 0], [0.75, 0.3, 0.8]);
  const post = level === 3 ? ofLevel(METAL, 3) : WAR.teakDark;
  for (const x of [-0.33, 0.33]) for (const z of [-0.35, 0.35]) p.place(geo.cyl, post, [x, 0.45, z], [0.05, 0.7, 0.05]);
  if (level === 1) {
    p.place(geo.box, WAR.thatch, [0, 0.82, 0], [0.85, 0.06, 0.9]);
    return;
  }
  const roof = new Group();
  kit.thaiRoof(roof, 0.95, 0.75, level - 1);
  pour(roof, p);
}
