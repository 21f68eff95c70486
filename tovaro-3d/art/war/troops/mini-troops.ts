/** Plain troops for the far field: a few faces each, but the colours and outlines of the large ones. */

import { type BufferGeometry, CylinderGeometry, type Group } from 'three';
import { facetMaterial, Pieces, type Vec3 } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { box, cone, cylinder, sharedShape, solid } from '../../../core/shapes.ts';
import { WAR } from '../model-kit.ts';
import { SOLDIERS, type SoldierKind } from './kinds.ts';
import { BODY, CLOTH, COAT, DARK, EAR, GREY, levelOf, METAL, ofLevel, RATTAN, STEEL } from './plain-parts.ts';

const skirt = () => sharedShape('troop skirt', () => new CylinderGeometry(0.34, 0.37, 1, 6, 1, true));

const SWORD: Vec3 = [0.5, 0, -0.35];
const ACROSS: Vec3 = [0, 0, -0.4];

type Put = (shape: BufferGeometry, color: number, at: Vec3, size: Vec3, turn?: Vec3) => void;
const putInto =
  (pieces: Pieces): Put =>
  (shape, color, at, size, turn) =>
    pieces.place(shape, color, at, size, turn);

const model = (build: (pieces: Pieces) => void): Group => {
  const pieces = new Pieces().in(facetMaterial);
  build(pieces);
  return pieces.build();
};

/** What they hold, in a mini troop and in an impostor. */
interface Arms {
  near(put: Put, level: number): void;
  far(put: Put): void;
}

const SWORDSMAN: Arms = {
  near(put, level) {
    put(box(), STEEL, [0.36, 0.38, 0.22], [0.05, 0.55, 0.04], SWORD);
    const shield = level === 1 ? RATTAN : ofLevel(METAL, level);
    put(cylinder(6), shield, [-0.34, 0.28, 0.14], [0.42, 0.05, 0.42], [Math.PI / 2, 0, 0.5]);
  },
  far: (put) => put(box(), STEEL, [0.34, 0.4, 0.2], [0.05, 0.6, 0.05], SWORD),
};

const ARMS: Readonly<Record<SoldierKind, Arms>> = {
  recruit: SWORDSMAN,
  infantry: SWORDSMAN,
  archer: {
    near(put, level) {
      const wood = level === 3 ? ofLevel(METAL, level) : WAR.teakDark;
      put(box(), wood, [-0.38, 0.34, 0.1], [0.04, 0.62, 0.05], [0, 0, 0.12]);
      put(box(), WAR.hide, [0.2, 0.44, -0.26], [0.1, 0.4, 0.1], [0.3, 0, -0.35]);
    },
    far: (put) => put(box(), WAR.teakDark, [-0.36, 0.34, 0.1], [0.04, 0.6, 0.05]),
  },
  cavalry_horse: SWORDSMAN,
  cavalry_elephant: { near() {}, far() {} },
  engineer: {
    near(put) {
      put(box(), WAR.teak, [0.36, 0.3, 0.1], [0.04, 0.6, 0.04], ACROSS);
      put(box(), WAR.iron, [0.48, 0.56, 0.1], [0.22, 0.12, 0.12], ACROSS);
    },
    far: (put) => put(box(), WAR.iron, [0.4, 0.45, 0.1], [0.2, 0.2, 0.12]),
  },
};

function soldier(pieces: Pieces, kind: SoldierKind, level: number, cloth: number = ofLevel(CLOTH, level)): void {
  const put = putInto(pieces);
  put(solid(20), BODY, [0, 0.3, 0], [0.64, 0.54, 0.6]);
  for (const side of BOTH) put(cone(3), BODY, [0.13 * side, 0.58, 0], [0.13, 0.17, 0.13]);
  put(box(), DARK, [0, 0.36, 0.28], [0.26, 0.05, 0.02]);
  put(skirt(), cloth, [0, 0.14, 0], [1, 0.26, 0.92]);
  put(cone(5), ofLevel(METAL, level), [0, 0.62 + 0.03 * level, 0], [0.42, 0.28 + 0.08 * level, 0.42]);
  ARMS[kind].near(put, level);
}

function horse(put: Put, level: number): void {
  const coat = ofLevel(COAT, level);
  put(solid(20), coat, [0, 0.75, 0], [0.6, 0.55, 1.2]);
  for (const x of [-0.18, 0.18]) for (const z of [-0.38, 0.38]) put(box(), coat, [x, 0.3, z], [0.12, 0.62, 0.12]);
  put(box(), coat, [0, 1.1, 0.62], [0.2, 0.55, 0.24], [0.6, 0, 0]);
  put(box(), coat, [0, 1.3, 0.85], [0.22, 0.22, 0.42], [0.2, 0, 0]);
  put(box(), DARK, [0, 1.18, 0.47], [0.06, 0.5, 0.1], [0.6, 0, 0]);
  put(box(), DARK, [0, 0.68, -0.64], [0.08, 0.5, 0.08], [0.3, 0, 0]);
  put(box(), level === 1 ? WAR.hide : ofLevel(CLOTH, level), [0, 0.98, 0], [0.66, 0.12, 0.6]);
}

function elephant(put: Put, level: number): void {
  put(solid(20), GREY, [0, 1, 0], [1.3, 1.1, 1.8]);
  put(solid(20), GREY, [0, 1.2, 1], [0.8, 0.8, 0.75]);
  for (const x of [-0.35, 0.35]) for (const z of [-0.5, 0.5]) put(box(), GREY, [x, 0.375, z], [0.3, 0.75, 0.3]);
  for (const side of BOTH) {
    put(box(), EAR, [0.45 * side, 1.25, 0.9], [0.1, 0.65, 0.5]);
    put(cone(3), 0xf2ecd8, [0.2 * side, 0.85, 1.35], [0.09, 0.45, 0.09], [1.9, 0, 0]);
  }
  put(box(), GREY, [0, 0.75, 1.32], [0.18, 0.75, 0.18], [0.25, 0, 0]);
  if (level > 1) put(box(), ofLevel(CLOTH, level), [0, 1.33, -0.05], [1.2, 0.5, 1.15]);
  put(box(), WAR.teak, [0, 1.7, -0.15], [0.75, 0.3, 0.8]);
  for (const x of [-0.33, 0.33]) for (const z of [-0.5, 0.2]) put(box(), WAR.teakDark, [x, 2.1, z], [0.05, 0.6, 0.05]);
  put(cone(4, true), level === 1 ? WAR.thatch : WAR.tile, [0, 2.45, -0.15], [1.1, 0.5, 1.1]);
}

/** 90 to 294 triangles. `team` is what those on foot wear. */
export function miniTroop(kind: SoldierKind, level = 1, team?: number): Group {
  const lv = levelOf(level);
  return model((pieces) => {
    const put = putInto(pieces);
    const { on } = SOLDIERS[kind];
    if (on === 'horse') {
      horse(put, lv);
      soldier(pieces.frame([0, 0.95, -0.05]), kind, lv);
      put(box(), WAR.teak, [0.35, 1.6, 0.4], [0.04, 1.6, 0.04], [0.5, 0, 0]);
    } else if (on === 'elephant') {
      elephant(put, lv);
      soldier(pieces.frame([0, 1.85, -0.15]), kind, lv);
      put(box(), WAR.teak, [0.28, 2.6, 0.1], [0.04, 1.6, 0.04], [0.35, 0, 0]);
    } else soldier(pieces, kind, lv, team);
  });
}

/** 40 to 52 triangles. */
export function impostorTroop(kind: SoldierKind, level = 1): Group {
  const lv = levelOf(level);
  const metal = ofLevel(METAL, lv);
  const cloth = ofLevel(CLOTH, lv);
  return model((pieces) => {
    const put = putInto(pieces);
    const { on } = SOLDIERS[kind];
    if (on === 'horse') {
      put(box(), ofLevel(COAT, lv), [0, 0.72, 0], [0.5, 0.55, 1.3]);
      put(solid(20), BODY, [0, 1.25, -0.05], [0.55, 0.5, 0.5]);
      put(cone(4), metal, [0, 1.6, -0.05], [0.4, 0.35, 0.4]);
      return;
    }
    if (on === 'elephant') {
      put(solid(20), GREY, [0, 1, 0.1], [1.4, 1.3, 2.2]);
      put(box(), lv === 1 ? WAR.teak : cloth, [0, 1.75, -0.15], [0.8, 0.35, 0.8]);
      put(cone(4, true), WAR.tile, [0, 2.2, -0.15], [1, 0.5, 1]);
      return;
    }
    put(solid(20), BODY, [0, 0.3, 0], [0.66, 0.6, 0.62]);
    put(cone(4), metal, [0, 0.66, 0], [0.45, 0.35, 0.45]);
    put(box(), cloth, [0, 0.12, 0], [0.62, 0.2, 0.56]);
    ARMS[kind].far(put);
  });
}
