/**
 * `army` shows 900 soldiers of two legions who march, meet and fight, drawn as in a battle. `count`, `teams=1`,
 * `kind=archer` and `lod=2` take fewer, one legion, one kind, one detail.
 */

import { Matrix4, Vector3 } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { clamp, wrap } from '../../../core/motion.ts';
import { stageOf } from '../../pets/exhibit-stage.ts';
import { packQual } from '../skins/looks.ts';
import type { Batch } from './batch.ts';
import { createModels } from './models.ts';
import { CELL, DETAIL_CAP, squadSpec } from './squads.ts';

const TEAMS = [0x2a8a3a, 0x2a5a9a];
/** From the first line to the last. */
const LINES = ['infantry', 'cavalry_horse', 'infantry', 'cavalry_elephant', 'engineer', 'archer', 'recruit'];
const COLUMNS = 10;
const GRADES = ['common', 'common', 'fine', 'rare', 'epic'];

interface Soldier {
  batch: Batch;
  slot: number;
  side: number;
  x: number;
  /** How far behind the first line. */
  back: number;
  scale: number;
  shoots: boolean;
}

/** Seconds of the march and of the whole play, and how far each army marches. */
const MARCH = 5;
const PLAY = 14;
const WAY = 6;

function army(params: ExhibitParams): Exhibit {
  const { quality, renderer, num, word } = params;
  const models = createModels(quality, renderer);
  const [only, count, teams] = [word('kind', ''), num('count', 900), num('teams', 2)];
  const soldiers: Soldier[] = [];
  for (let squad = 0; soldiers.length < count; squad++) {
    const side = squad % 2;
    const line = Math.floor(squad / 2 / COLUMNS);
    const kind = only || LINES[line % LINES.length]!;
    const { n, cols, gap, s } = squadSpec(kind, quality === 'low');
    const detail = quality === 'high' && soldiers.length < DETAIL_CAP.high / 2 ? 0 : 1;
    const lod = num('lod', soldiers.length + n > DETAIL_CAP[quality] ? 2 : detail);
    const batch = models.troopBatch(kind, 1 + (squad % 3), 900, false, lod);
    const middle = ((Math.floor(squad / 2) % COLUMNS) - (COLUMNS - 1) / 2) * CELL;
    for (let i = 0; i < n && soldiers.length < count; i++) {
      const x = middle + ((i % cols) - (cols - 1) / 2) * gap;
      const back = 0.6 + line * CELL + Math.floor(i / cols) * gap;
      const soldier = { batch, slot: -1, side, x, back, scale: s, shoots: kind === 'archer' };
      const quality = packQual({ quality: GRADES[squad % GRADES.length] });
      batch.own(batch.alloc(quality, TEAMS[side % teams]), soldier);
      soldiers.push(soldier);
    }
  }
  const [place, size] = [new Matrix4(), new Vector3()];
  const stage = stageOf(params, 0, 46);
  stage.scene.add(models.root);
  return {
    object: models.root,
    stage,
    update(t) {
      const played = wrap(t, PLAY);
      const walked = WAY * clamp(played / MARCH, 0, 1);
      const walks = played < MARCH;
      models.tickAnim(t);
      for (const { batch, slot, side, x, back, scale, shoots } of soldiers) {
        const facing = side === 0 ? 1 : -1;
        place.makeRotationY(side * Math.PI).scale(size.setScalar(scale));
        batch.set(slot, place.setPosition(x, 0, facing * (walked - WAY - back)));
        batch.setLookGait(slot, walked / scale, walks ? 1 : 0, x);
        batch.setAtk(slot, !walks && (shoots || back < CELL) ? 1 : 0);
      }
      models.commit();
    },
  };
}

export const models: GalleryModels = { army };
