/**
 * Armies on their way through the city, in the field and on the run. Where each is follows from server time and its
 * path; this layer draws the nearest with all their soldiers and plates, and the others as one soldier under a flag. It
 * knows which pets are away with their armies, and where camps need free ground.
 */

import type { Raycaster } from 'three';
import { setClock } from '../../../art/kit/moving.ts';
import type { Pose } from '../../../core/motion.ts';
import { isRecord, type Outside, sameData } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { page } from '../../../services/page.ts';
import { probe } from '../../../services/probe.ts';
import type { LiveKit, MarchLayer } from '../api.ts';
import {
  type ArmyLook,
  type Column,
  chaseAt,
  endOf,
  headPose,
  isOut,
  namedColumn,
  readColumns,
  seenHead,
  spansNow,
} from './columns.ts';
import { drawCamps, FIELD_ROOM, roomOf } from './draw-camps.ts';
import { drawColumn, muster } from './draw-column.ts';
import { isBeaten } from './formation.ts';
import { createKit, type MarchKit } from './kit.ts';
import { hoist, putSoldier, tappable } from './place.ts';
import { readField, readFighters } from './records.ts';
import { createTaps } from './taps.ts';
import { layNext } from './way.ts';
import { setCamps } from './wild.ts';

/** How many columns are drawn whole, how near they have to be, and how many of them have a plate. */
const WHOLE = {
  low: { most: 6, reach: 22, plates: 3 },
  medium: { most: 12, reach: 34, plates: 6 },
  high: { most: 20, reach: 34, plates: 10 },
};
const MOST_HEADS = 8;

/** Whoever is far away, or one of too many: a soldier under a large flag. */
function drawToken(kit: MarchKit, column: Column, at: Pose): void {
  const beaten = isBeaten(column);
  putSoldier(kit, 'infantry', 1, at, { army: column, scale: 1 });
  const flag = beaten ? { height: 2, lean: 0.9 } : { height: 2.6 };
  hoist(kit, column, { ...at, x: at.x - 0.45 }, { ...flag, width: 1.4 });
  tappable(kit, column.id, 'march', at, 1.2);
}

function isLed(armies: readonly ArmyLook[], key: string): boolean {
  for (const { leader } of armies) if (leader === key) return true;
  return false;
}

export function createMarches(live: LiveKit): MarchLayer {
  const { quality, models } = live;
  const kit = createKit(live);
  const { group, flags, shade, routes } = kit;
  const limits = WHOLE[quality];
  const taps = createTaps();
  let frame = 0;
  let shown = false;

  function drawColumns(x: number, z: number, radius: number): number {
    const { now } = kit;
    const spots = kit.columns
      .filter((column) => isOut(column, now))
      .map((column) => {
        const at = seenHead(column, now);
        return { column, at, away: Math.hypot(at.x - x, at.z - z) };
      })
      .filter(({ at }) => Math.abs(at.x - x) <= radius + 8 && Math.abs(at.z - z) <= radius + 8)
      .sort((a, b) => a.away - b.away);
    const whole = spots.filter(({ away }, i) => i < limits.most && away <= limits.reach);
    for (const [i, { column }] of whole.entries()) drawColumn(kit, column, i < limits.plates);
    for (const { column } of spots.slice(whole.length)) drawToken(kit, column, headPose(column, now));
    return whole.length;
  }

  /** Asks for what one more column will need, before it comes near. */
  function prepare(): void {
    const column = kit.columns.find((one) => !one.warmed && kit.now < endOf(one));
    if (!column || page.__quilNoMarchWarm) return;
    const missing = models.missing();
    kit.dry = true;
    drawColumn(kit, column, false);
    kit.dry = false;
    column.warmed = models.missing() === missing;
  }

  function draw(x: number, z: number, radius: number): void {
    const { now, columns, field, fighting, wild } = kit;
    const any = columns.length + field.length + fighting.length + wild.camps.length + wild.routs.length > 0;
    if (!any && !shown) return;
    shown = any;
    layNext(columns, frame++, routes);
    kit.chasing = new Set(columns.filter((column) => chaseAt(column, now)).map(({ leader }) => leader));
    kit.chasing.delete('');
    setClock(now / 1000);
    kit.hits = [];
    flags.begin();
    shade.begin();
    const whole = drawColumns(x, z, radius);
    prepare();
    drawCamps(kit, x, z, radius, limits.plates - whole);
    flags.end();
    shade.end();
    taps.note(kit.hits);
  }

  /** Whether one of these armies has its pet with it now, on the road or in the field. */
  const isAway = (whose: (army: ArmyLook) => boolean) =>
    kit.field.some((army) => army.led && whose(army)) ||
    spansNow(
      kit.columns.filter((army) => army.led && whose(army)),
      kit.now,
    );

  const layer: MarchLayer = {
    group,
    // All pets of the town are asked about in every frame, and hardly one of them leads.
    leads: (key) =>
      key !== '' && (isLed(kit.field, key) || isLed(kit.columns, key)) && isAway(({ leader }) => leader === key),
    leadsMine: () => isAway(({ mine }) => mine),
    leaderPos(key) {
      const column = namedColumn(kit.columns, key, kit.now);
      return column ? seenHead(column, kit.now) : null;
    },
    heads: () =>
      kit.columns
        .filter((column) => isOut(column, kit.now))
        .slice(0, MOST_HEADS)
        .map((column) => headPose(column, kit.now)),
    update({ now, at: { x, z }, radius }) {
      kit.now = now;
      if (group.visible) draw(x, z, radius);
    },
    set(data) {
      probe.note('marchSet');
      const feed: Outside = isRecord(data) ? data : { marches: data };
      const before = kit.columns;
      kit.columns = readColumns(feed.marches, routes);
      for (const column of kit.columns) {
        muster(column, quality);
        // Hosts tell of all armies whenever one sets out: those that were on their way have found theirs.
        const known = before.find(({ id, centered }) => id === column.id && centered);
        if (known && column.centered && sameData(known.raw, column.raw)) column.lines = known.lines;
      }
      const field = feed.field ?? feed.fields;
      if (Array.isArray(field) || 'marches' in feed) kit.field = readField(field);
      if (Array.isArray(feed.battling) || 'marches' in feed) kit.fighting = readFighters(feed.battling);
      if ('wild' in feed) setCamps(kit.wild, feed.wild);
    },
    setWild: (data) => setCamps(kit.wild, data),
    clearings: () =>
      [
        ...kit.field.map((army) => ({ ...army, r: FIELD_ROOM })),
        ...kit.wild.camps.map((camp) => ({ ...camp, r: roomOf(camp) })),
      ].map(({ x, y, r }) => ({ x: Math.floor(x), y: Math.floor(y), r })),
    setNudge(nudge) {
      routes.nudge = nudge;
    },
    setTile(tileAt, streets) {
      set(routes, { tileAt, streets });
    },
    pick({ ray }: Raycaster) {
      const hit = group.visible ? taps.find(ray) : null;
      return hit && { id: hit.id, kind: hit.kind, x: hit.x, z: hit.z };
    },
    dispose() {
      if (page.__quilMarch === shownMarches) delete page.__quilMarch;
      flags.dispose();
      shade.dispose();
      group.removeFromParent();
    },
  };
  const shownMarches = {
    columns: () => kit.columns,
    tile: (x: number, y: number) => routes.tileAt?.(x, y) ?? ' ',
    leaderPos: layer.leaderPos,
    leads: layer.leads,
  };
  if (page.__quilDebug) page.__quilMarch = shownMarches;
  return layer;
}
