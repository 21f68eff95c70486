/**
 * Soldiers, generals and mounts. `troops` shows them all; one of them by its words:
 * `?model=troop&kind=infantry&level=3&lod=1&team=2a5a9a`, `?model=general&fur=9a6a4a`,
 * `?model=mount&kind=elephant&variant=foal`. `attack=1` lets weapons thrust.
 */

import { BufferAttribute, type BufferGeometry, Mesh, type Object3D } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { parseColor } from '../../../core/outside.ts';
import { createWarKit } from '../model-kit.ts';
import { sheet } from '../sheet.ts';
import { ownTroopMaterial } from '../skins/troop-material.ts';
import { generalGeo } from './general.ts';
import { type Mount, SOLDIER_KINDS, SOLDIERS, type SoldierKind, soldierKind } from './kinds.ts';
import { impostorTroop, miniTroop } from './mini-troops.ts';
import { mountShape } from './mounts.ts';
import { createTroops } from './plain-troops.ts';
import { troopShape } from './troops.ts';

const LEVELS = [1, 2, 3];
const TEAMS = [0x2a8a3a, 0x2a5a9a, 0xb0402a];

const allOn = (mount: Mount) => SOLDIER_KINDS.filter((kind) => SOLDIERS[kind].on === mount);

/** Dresses shapes in the troops' material, which moves them. */
function show({ quality, num }: ExhibitParams, arrange: (dress: (shape: BufferGeometry) => Mesh) => Object3D): Exhibit {
  const material = ownTroopMaterial(quality === 'low');
  const object = arrange((shape) => {
    const own = shape.clone();
    own.setAttribute('aPhase', new BufferAttribute(new Float32Array(shape.getAttribute('position').count), 1));
    return new Mesh(own, material);
  });
  return {
    object,
    update(t) {
      const { uTime, uAttack } = material.userData.uniforms;
      uTime.value = t;
      uAttack.value = num('attack', 0);
    },
  };
}

const one = (params: ExhibitParams, make: (lv: number, team: number, lod: number) => BufferGeometry) =>
  show(params, (dress) =>
    dress(make(params.num('level', 3), parseColor(params.word('team', ''), TEAMS[0]!), params.num('lod', 0))),
  );

/** On foot, with horses and with elephants. */
function all(params: ExhibitParams): Exhibit {
  const lod = params.num('lod', 0);
  return show(params, (dress) => {
    const troop = (kind: SoldierKind) => LEVELS.map((lv) => dress(troopShape(kind, lod, lv, TEAMS[lv - 1]!)));
    const mounts = (kind: string) => [
      ...['foal', 'plain', 'wild'].map((variant) => dress(mountShape(kind, variant, 3, TEAMS[0], lod))),
      ...LEVELS.map((lv) => dress(mountShape(kind, 'war', lv, TEAMS[lv - 1], lod))),
    ];
    const generals = [undefined, 0xf8f0e8, 0x9a6a4a].map((fur, i) => dress(generalGeo(TEAMS[i]!, fur)));
    return sheet([
      [...allOn('foot').flatMap(troop), ...generals],
      [...mounts('horse'), ...allOn('horse').flatMap(troop)],
      [...mounts('elephant'), ...allOn('elephant').flatMap(troop)],
    ]);
  });
}

/** Troops without the common picture: `form` is "full", "simple", "mini" or "impostor". */
function plain({ quality, word, num }: ExhibitParams): Object3D {
  const { troop } = createTroops(createWarKit({ low: quality === 'low' }));
  const form = word('form', 'full');
  const make = (kind: SoldierKind, level: number) => {
    if (form === 'mini') return miniTroop(kind, level);
    return form === 'impostor' ? impostorTroop(kind, level) : troop(kind, level, form === 'simple');
  };
  const kind = word('kind', '');
  return kind
    ? make(soldierKind(kind), num('level', 3))
    : sheet(LEVELS.map((lv) => SOLDIER_KINDS.map((each) => make(each, lv))));
}

export const models: GalleryModels = {
  troops: all,
  troop: (params) => one(params, (lv, team, lod) => troopShape(soldierKind(params.word('kind', '')), lod, lv, team)),
  general: (params) => one(params, (_, team) => generalGeo(team, parseColor(params.word('fur', ''), 0xf2c890))),
  mount: (params) =>
    one(params, (lv, team, lod) =>
      mountShape(params.word('kind', 'horse'), params.word('variant', 'war'), lv, team, lod),
    ),
  'plain-troops': plain,
};
