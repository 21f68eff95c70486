/**
 * Soldiers, generals and mounts. One troop by its words: `?model=troop&kind=infantry&level=3&lod=0&team=2a5a9a`; a
 * mount: `?model=mount&kind=elephant&variant=foal`. `troops`, `mounts` and `generals` are sheets of all.
 */

import { BufferAttribute, type BufferGeometry, Group, Mesh, type Object3D } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { parseColor } from '../../../core/outside.ts';
import { sheet } from '../sheet.ts';
import { troopMaterial } from '../skins/troop-material.ts';
import { generalGeo } from './general.ts';
import { mount2Geo } from './mounts.ts';
import { GEO, troop2Geo } from './troops.ts';

const LEVELS = [1, 2, 3];
const TEAMS = [0x2a8a3a, 0x2a5a9a, 0xb0402a];

/** Dresses shapes in the troops' material, which moves them. */
function show({ quality, num }: ExhibitParams, arrange: (dress: (shape: BufferGeometry) => Mesh) => Object3D): Exhibit {
  const material = troopMaterial(quality === 'low');
  const dress = (shape: BufferGeometry) => {
    const own = shape.clone();
    own.setAttribute('aPhase', new BufferAttribute(new Float32Array(shape.getAttribute('position').count), 1));
    return new Mesh(own, material);
  };
  const object = arrange(dress);
  return {
    object,
    update(t) {
      const { uTime, uAttack } = material.userData.uniforms;
      uTime.value = t;
      uAttack.value = num('attack', 0);
    },
  };
}

const teamOf = ({ word }: ExhibitParams) => parseColor(word('team', ''), TEAMS[0]!);

export const models: GalleryModels = {
  troop: (params) =>
    show(params, (dress) => {
      const { num, word } = params;
      return dress(troop2Geo(word('kind', 'infantry'), num('lod', 0), num('level', 3), teamOf(params)));
    }),
  troops: (params) =>
    show(params, (dress) => {
      const lod = params.num('lod', 0);
      return sheet(LEVELS.map((lv) => Object.keys(GEO).map((kind) => dress(troop2Geo(kind, lod, lv, TEAMS[lv - 1]!)))));
    }),
  mount: (params) =>
    show(params, (dress) => {
      const { num, word } = params;
      const [kind, variant] = [word('kind', 'horse'), word('variant', 'war')];
      return dress(mount2Geo(kind, variant, num('level', 3), teamOf(params), num('lod', 0)));
    }),
  mounts: (params) =>
    show(params, (dress) => {
      const lod = params.num('lod', 0);
      const row = (kind: string) => [
        ...['foal', 'plain', 'wild'].map((variant) => dress(mount2Geo(kind, variant, 3, TEAMS[0], lod))),
        ...LEVELS.map((lv) => dress(mount2Geo(kind, 'war', lv, TEAMS[lv - 1], lod))),
      ];
      return sheet([row('horse'), row('elephant')]);
    }),
  generals: (params) =>
    show(params, (dress) => {
      const furs = [undefined, 0xf8f0e8, 0x9a6a4a];
      return new Group().add(sheet([TEAMS.map((team, i) => dress(generalGeo(team, furs[i])))]));
    }),
};
