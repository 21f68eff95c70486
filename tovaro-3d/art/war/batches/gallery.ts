/**
 * `army` shows 900 soldiers of two legions who march, meet and fight, drawn as in a battle. `count`, `teams=1`,
 * `kind=archer` and `lod=2` take fewer, one legion, one kind, one detail.
 */

import { Matrix4, type Object3D, Vector3 } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { clamp, wrap } from '../../../core/motion.ts';
import { stageOf } from '../../pets/exhibit-stage.ts';
import type { LookState } from '../model-kit.ts';
import { packQual } from '../skins/looks.ts';
import { shoots, soldierKind } from '../troops/kinds.ts';
import type { Batch } from './batch.ts';
import { createModels } from './models.ts';
import { CELL, DETAIL_CAP, petScale, squadSpec } from './squads.ts';

/**
 * Stages batched war models for viewing. Each exhibit makes its own `createModels`, reserves a
 * slot per figure once while it is set up, and afterwards only writes transforms and states into
 * those slots. `army` and `siege` do so anew in `update`, while `fallen` poses its figures a
 * single time and returns a plain object. In all three `commit` comes last, since it shows what
 * the calls before it have changed.
 */
const TEAMS = [0x2a8a3a, 0x2a5a9a];
/** From the first line to the last. */
const LINES = ['infantry', 'cavalry_horse', 'infantry', 'cavalry_elephant', 'engineer', 'archer', 'recruit'] as const;
/**
 * Squads side by side in one line of one army; at a `CELL` of 2.4 a line is 24 wide.
 */
const COLUMNS = 10;
/**
 * Dealt out by squad number; `common` stands twice, so two squads in five get it.
 */
const GRADES = ['common', 'common', 'fine', 'rare', 'epic'];

/**
 * What `update` needs to place one soldier anew each frame without working out its squad again.
 */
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
/**
 * Has to exceed `MARCH`: the remaining 9 seconds are the fight, then the march begins again.
 */
const PLAY = 14;
const WAY = 6;

/**
 * Fills both armies squad by squad until `count` is reached, then moves everybody by one shared
 * distance walked.
 */
function army(params: ExhibitParams): Exhibit {
  const { quality, renderer, num, word } = params;
  const models = createModels(quality, renderer);
  const [only, count, teams] = [word('kind', ''), num('count', 900), num('teams', 2)];
  const soldiers: Soldier[] = [];
  for (let squad = 0; soldiers.length < count; squad++) {
    const side = squad % 2;
    const line = Math.floor(squad / 2 / COLUMNS);
    const kind = only ? soldierKind(only) : LINES[line % LINES.length]!;
    const { n, cols, gap, s } = squadSpec(kind, quality === 'low');
    const detail = quality === 'high' && soldiers.length < DETAIL_CAP.high / 2 ? 0 : 1;
    // The cap counts both armies together. On the high tier with full infantry squads of 12,
    // squads 0 to 8 start below 100 soldiers and get detail 0, squads 9 to 15 get 1, and squad 16
    // would reach 204 of 200, so pictures begin there. A `lod` parameter overrides all of this.
    const lod = num('lod', soldiers.length + n > DETAIL_CAP[quality] ? 2 : detail);
    const batch = models.troopBatch(kind, 1 + (squad % 3), 900, false, lod);
    const middle = ((Math.floor(squad / 2) % COLUMNS) - (COLUMNS - 1) / 2) * CELL;
    // The second condition cuts the last squad short, so that `count` is met exactly.
    for (let i = 0; i < n && soldiers.length < count; i++) {
      const x = middle + ((i % cols) - (cols - 1) / 2) * gap;
      const back = 0.6 + line * CELL + Math.floor(i / cols) * gap;
      // The slot is a placeholder: `army` never assigns it again and relies on `batch.own` to fill
      // it in before `update` reads it.
      const soldier = { batch, slot: -1, side, x, back, scale: s, shoots: shoots(kind) };
      // This `quality` hides the tier of the same name inside the inner loop only; the tier checks
      // above still see the outer one.
      const quality = packQual({ quality: GRADES[squad % GRADES.length] });
      // With `teams=1` the remainder is 0 for both sides, so they wear one colour but still face
      // each other.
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
      // Grows from 0 to `WAY` and then stays: 3 after 2.5 seconds, 6 from second 5 on.
      const walked = WAY * clamp(played / MARCH, 0, 1);
      const walks = played < MARCH;
      models.tickAnim(t);
      for (const { batch, slot, side, x, back, scale, shoots } of soldiers) {
        const facing = side === 0 ? 1 : -1;
        place.makeRotationY(side * Math.PI).scale(size.setScalar(scale));
        // A first rank with `back` 0.6 starts 6.6 from the middle and halts at 0.6, on the
        // negative side for side 0 and the positive for side 1, so the armies stop 1.2 apart.
        batch.set(slot, place.setPosition(x, 0, facing * (walked - WAY - back)));
        // The way is divided by the scale because legs step in the model's own size: at 0.72, a
        // walk of 6 counts as 8.33.
        batch.setLookGait(slot, walked / scale, walks ? 1 : 0, x);
        // Only the first line has a `back` below `CELL`, as the second starts at 3; those behind
        // strike only if they shoot.
        batch.setAtk(slot, !walks && (shoots || back < CELL) ? 1 : 0);
      }
      models.commit();
    },
  };
}

/** Soldiers on their way out. */
function fallen({ quality, renderer, num }: ExhibitParams): Object3D {
  const models = createModels(quality, renderer);
  const place = new Matrix4();
  for (const [row, kind] of (['infantry', 'archer', 'cavalry_horse'] as const).entries()) {
    const batch = models.troopBatch(kind, 3, 8, true, num('lod', 0));
    for (let i = 0; i < 8; i++) {
      const slot = batch.alloc(0, TEAMS[i % 2]);
      // 1.45 radians is about 83 degrees, which lays the figure on its side.
      batch.set(slot, place.makeRotationZ(1.45).setPosition(1.6 * i, 0.2, -2 * row));
      // Runs from 1 for the first of a row down to 0.125 for the last.
      batch.setFade(slot, 1 - i / 8);
    }
  }
  models.commit();
  return models.root;
}

const PETS = [
  { form: 'dragon', color: 'red', gear: { weapon: 'sword' } },
  { form: 'sprite', color: 'blue', gear: { weapon: 'sword', shield: 'shield' } },
  { form: 'sprite', color: 'pink', ride: 'elephant' },
];

/** What moves in parts: engines that roll and strike, generals with and without a look, guns and a gate. */
function siege({ quality, renderer, num, word }: ExhibitParams): Exhibit {
  const models = createModels(quality, renderer);
  const state = word('state', 'ok') as LookState;
  const engines = (['catapult', 'ram', 'ladder', 'tower_cart', 'cannon'] as const).map((kind, i) =>
    models.engineBatch(kind, state, 24, 1 + (i % 3)),
  );
  const kinds = ['infantry', 'cavalry_horse', 'cavalry_elephant'] as const;
  const far = num('far', 0) > 0;
  // The order matters: generals without a look come first, then those with one, both in the order
  // of `kinds`, so that `x % 3` below finds the kind of either half.
  const generals = [
    ...kinds.map((kind) => models.generalBatch(kind, 80, false, null, null, far)),
    ...kinds.map((kind, i) => models.generalBatch(kind, 80, false, PETS[i], null, far)),
  ];
  const buildings = ['gate', 'wall', 'battery', 'arrow_tower', 'camp'].map((kind) =>
    models.buildingBatch(kind, num('level', 3), state, 64),
  );
  const figures = [generals, engines, buildings].flatMap((row, z) =>
    row.map((batch, x) => ({
      batch,
      slot: batch.alloc(0, TEAMS[x % 2]),
      at: new Vector3(5 * (x - 2.5), 0, -5 * z),
      scale: row === generals ? petScale(kinds[x % 3]!, false) : 1,
    })),
  );
  const [place, swing, back] = [new Matrix4(), new Matrix4(), new Matrix4()];
  return {
    object: models.root,
    update(t) {
      models.tickAnim(t);
      swing.makeRotationX(-0.8 * Math.abs(Math.sin(2 * t)));
      back.makeTranslation(0, 0, -0.25 * Math.abs(Math.sin(2 * t)));
      // Keyed by the part names of the models. `doors` is not among them, so a gate gets no pose
      // for its doors here.
      const poses = { armR: swing, arm: swing, ladder: swing, gun: back, ram: back };
      for (const { batch, slot, at, scale } of figures) {
        batch.set(slot, place.makeScale(scale, scale, scale).setPosition(at), poses);
        batch.setLookGait(slot, t / scale, 1);
        batch.setAtk(slot, 1);
      }
      models.commit();
    },
  };
}

export const models: GalleryModels = { army, siege, fallen };
