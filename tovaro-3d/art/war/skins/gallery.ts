/**
 * The troops' picture and the soldiers who wear it. `troop-atlas` shows it with its relief, `far-troops` each near
 * soldier beside his far picture. `squad` is a battle's batch of one kind, two legions in one draw call:
 * `?model=squad&kind=archer&level=3&attack=1&weapon=epic`, also with `best`, `hit` and `walk=1`.
 */

import { Group, Matrix4, Mesh, MeshBasicMaterial, type Texture } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { plane } from '../../../core/shapes.ts';
import { troopAtlas } from '../atlas.ts';
import { createModels } from '../batches/models.ts';
import { sheet } from '../sheet.ts';
import { isMounted, SOLDIER_KINDS, type SoldierKind, soldierKind } from '../troops/kinds.ts';
import { packQual } from './looks.ts';
import { troop2Impostor, troopModel } from './troop-models.ts';

/**
 * `far` gives level 1 the first colour and level 3 the last, so a fourth entry would ask for a
 * level 4. A squad's two legions take the first two.
 */
const TEAMS = [0x2a8a3a, 0x2a5a9a, 0xb0402a];

function atlas(): Group {
  const { map, normal } = troopAtlas();
  const board = (picture: Texture) =>
    new Mesh(plane().clone().translate(0, 0.5, 0), new MeshBasicMaterial({ map: picture, toneMapped: false }));
  return sheet([[board(map), board(normal)]], 0.02);
}

function far({ quality, renderer }: ExhibitParams): Group {
  const pair = (kind: SoldierKind, lv: number): Group => {
    const team = TEAMS[lv - 1]!;
    const near = troopModel(kind, lv, 0, team, quality === 'low');
    const other = troop2Impostor(renderer, kind, lv, team);
    // The near model's bounding sphere has to exist by now, as nothing here computes it. A radius
    // of 1 puts the far picture 1.4 to the side.
    other.position.x = 1.4 * near.geometry.boundingSphere!.radius;
    return new Group().add(near, other);
  };
  return sheet(TEAMS.map((_, i) => SOLDIER_KINDS.map((kind) => pair(kind, i + 1))));
}

function squad({ quality, renderer, num, word }: ExhibitParams): Exhibit {
  const models = createModels(quality, renderer);
  const [columns, count] = [num('columns', 5), num('count', 10)];
  const kind = soldierKind(word('kind', ''));
  const batch = models.troopBatch(kind, num('level', 3), count, false, num('lod', 0));
  // Both grades are named here, so the weapon does not follow the best piece: `weapon=epic` alone
  // gives 0 + 4 * 3 = 12, and `best=epic` alone gives 3, not 15.
  const equipment = packQual({ quality: word('best', 'common'), weaponQuality: word('weapon', 'common') });
  const gap = num('gap', isMounted(kind) ? 2.6 : 1.3);
  for (let i = 0; i < count; i++) {
    const slot = batch.alloc(equipment, TEAMS[i % 2]);
    // Rows go back along -z. With five columns and a gap of 1.3, soldier 7 stands in column 2 of
    // row 1, at x 2.6 and z -1.3.
    batch.set(slot, new Matrix4().setPosition((i % columns) * gap, 0, -Math.floor(i / columns) * gap));
    batch.setHit(slot, num('hit', 0));
    batch.setAtk(slot, num('attack', 0));
  }
  return {
    object: models.root,
    update(t) {
      models.tickAnim(t);
      // Counts from 0 instead of keeping what `alloc` returned, so a new batch has to hand out the
      // slots 0 to count - 1.
      for (let slot = 0; slot < count; slot++) batch.setLookGait(slot, t, num('walk', 0));
      models.commit();
    },
  };
}

export const models: GalleryModels = { 'troop-atlas': atlas, 'far-troops': far, squad };
