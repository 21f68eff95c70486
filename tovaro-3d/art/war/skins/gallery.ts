/**
 * The troops' picture and the soldiers who wear it. `troop-atlas` shows it with its relief, `far-troops` each near
 * soldier beside his far picture. `squad` is a battle's batch of one kind, two legions in one draw call:
 * `?model=squad&kind=archer&level=3&attack=1&weapon=epic`, also with `best`, `hit` and `walk=1`.
 */

import {
  Group,
  InstancedBufferAttribute,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Texture,
  type WebGLRenderer,
} from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { linearRgb, lookup } from '../../../core/outside.ts';
import { plane } from '../../../core/shapes.ts';
import { troopAtlas } from '../atlas.ts';
import { sheet } from '../sheet.ts';
import { GEO } from '../troops/troops.ts';
import { battleMaterial, legEncode } from './battle-material.ts';
import { packQual, SENT_TEAM } from './looks.ts';
import { movedBy } from './motion.ts';
import { troop2Impostor, troop2Model } from './troop-models.ts';
import { SWING } from './weapon-swing.ts';

const TEAMS = [0x2a8a3a, 0x2a5a9a, 0xb0402a];

function atlas(): Group {
  const { map, normal } = troopAtlas();
  const board = (picture: Texture) =>
    new Mesh(plane().clone().translate(0, 0.5, 0), new MeshBasicMaterial({ map: picture, toneMapped: false }));
  return sheet([[board(map), board(normal)]], 0.02);
}

function far({ quality }: ExhibitParams): Group {
  const pair = (kind: string, lv: number): Group => {
    const team = TEAMS[lv - 1]!;
    const near = troop2Model(kind, lv, 0, team, quality === 'low');
    const other = near.clone();
    other.position.x = 1.4 * near.geometry.boundingSphere!.radius;
    // Far soldiers are made by the renderer, and only now it shows itself.
    near.onBeforeRender = (renderer: WebGLRenderer) => {
      near.onBeforeRender = () => {};
      const { geometry, material } = troop2Impostor(renderer, kind, lv, team);
      Object.assign(other, { geometry, material });
    };
    return new Group().add(near, other);
  };
  return sheet(TEAMS.map((_, i) => Object.keys(GEO).map((kind) => pair(kind, i + 1))));
}

const SWINGS = { archer: SWING.bow, engineer: SWING.hammer, cavalry_horse: SWING.mounted };

function squad({ quality, num, word }: ExhibitParams): Exhibit {
  const kind = word('kind', 'infantry');
  const { geometry: shape, material } = troop2Model(kind, num('level', 3), num('lod', 0), SENT_TEAM, quality === 'low');
  const geometry = shape.clone();
  const stride = legEncode(geometry);
  const [columns, count] = [num('columns', 5), num('count', 10)];
  const each = (name: string, value: (i: number) => readonly number[]) => {
    const values = Array.from({ length: count }, (_, i) => value(i));
    const attribute = new InstancedBufferAttribute(new Float32Array(values.flat()), values[0]!.length);
    geometry.setAttribute(name, attribute);
    return attribute;
  };
  const equipment = packQual({ quality: word('best', 'common'), weaponQuality: word('weapon', 'common') });
  each('aPhase', (i) => [2.4 * i]);
  each('aQual', () => [equipment]);
  each('aTeam', (i) => linearRgb(TEAMS[i % 2]!));
  each('aFur', () => [1, 1, 1]);
  each('aHit', () => [num('hit', 0)]);
  each('aWpn', () => [lookup(SWINGS, kind, SWING.thrust)]);
  const acts = each('aAtkM', () => [num('attack', 0)]);
  const mesh = new InstancedMesh(geometry, battleMaterial([material].flat()[0]!), count);
  const gap = 1.3 * geometry.boundingSphere!.radius;
  for (let i = 0; i < count; i++)
    mesh.setMatrixAt(i, new Matrix4().setPosition((i % columns) * gap, 0, -Math.floor(i / columns) * gap));
  return {
    object: mesh,
    update(t) {
      movedBy([mesh.material].flat()[0]!).uniforms!.uTime.value = t;
      if (num('walk', 0) === 0) return;
      const phase = Math.floor((t / stride) * 64) % 64;
      for (let i = 0; i < count; i++) acts.setX(i, num('attack', 0) + 2 * (phase + 65 * 15));
      acts.needsUpdate = true;
    },
  };
}

export const models: GalleryModels = { 'troop-atlas': atlas, 'far-troops': far, squad };
