/**
 * Ships on the water: `?model=ship&kind=flagship&state=damaged`; `?model=navy` and `?model=older-ships` for all in
 * each state.
 */

import { Box3, Group, Mesh, MeshLambertMaterial, type Object3D } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { box } from '../../../core/shapes.ts';
import { setClock } from '../../kit/moving.ts';
import { setNightGlow } from '../../kit/night-glow.ts';
import type { LookState } from '../model-kit.ts';
import { sheet } from '../sheet.ts';
import { NAVY_KINDS } from './navy.ts';
import { OLDER_KINDS } from './older.ts';
import { type ShipKind, shipMaterial, shipShape } from './shapes.ts';

/**
 * `sheet` puts its first row in front, so the broken ships stand before the whole ones.
 */
const STATES = ['broken', 'damaged', 'ok'] as const;

const ship = (quality: string, kind: ShipKind, state: LookState) =>
  new Mesh(shipShape(kind, quality === 'low', state), shipMaterial);

/**
 * The ships must already stand in their places, as the sea is measured from their bounds, with 0.5
 * to spare on each side. Its box is 0.3 high and centred at -0.15, so the surface lies at y = 0
 * and whatever is lower shows as sunk.
 */
function afloat(ships: Object3D): Exhibit {
  const { min, max } = new Box3().setFromObject(ships);
  const sea = new Mesh(box(), new MeshLambertMaterial({ color: 0x3a92a8 }));
  sea.scale.set(max.x - min.x + 1, 0.3, max.z - min.z + 1);
  sea.position.set((min.x + max.x) / 2, -0.15, (min.z + max.z) / 2);
  return {
    object: new Group().add(sea, ships),
    update(t, night) {
      setNightGlow(night);
      setClock(t);
    },
  };
}

const fleet = ({ quality, word }: ExhibitParams, kinds: readonly ShipKind[]) => {
  // A state that is given leaves one row; otherwise there is a row for each of the three.
  const states = word('state', '') ? [word('state', '') as LookState] : STATES;
  const rows = states.map((state) => kinds.map((kind) => ship(quality, kind, state)));
  // The turn has to come before `sheet`, which measures each model as it stands: turning later
  // would spoil the spacing. Boxes around slanting hulls have empty corners, so a gap of 0 is
  // enough.
  for (const row of rows) for (const { rotation } of row) rotation.y = 0.9;
  return afloat(sheet(rows, 0));
};

export const models: GalleryModels = {
  ship: ({ quality, word }) =>
    afloat(ship(quality, word('kind', 'flagship') as ShipKind, word('state', 'ok') as LookState)),
  navy: (params) => fleet(params, NAVY_KINDS),
  'older-ships': (params) => fleet(params, OLDER_KINDS),
};
