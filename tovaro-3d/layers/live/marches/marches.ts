/**
 * Armies on their way through the city, in the field and on the run. Where each is follows from server time and its
 * path; this layer draws the nearest with all their soldiers and plates, and the others as one soldier under a flag. It
 * knows which pets are away with their armies, and where camps need free ground.
 */

import type { Raycaster } from 'three';
import { setClock } from '../../../art/kit/moving.ts';
import type { Pose, Spot } from '../../../core/motion.ts';
import { type Also, isRecord, type Unread } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import type { MarchesRecord } from '../../../records.ts';
import { page } from '../../../services/page.ts';
import { probe } from '../../../services/probe.ts';
import type { LiveKit, MarchLayer } from '../api.ts';
import {
  type Absence,
  type ArmyLook,
  absencesOf,
  type Column,
  chaseAt,
  endOf,
  headAt,
  headPose,
  isOut,
  namedColumn,
  readColumns,
  seenHead,
} from './columns.ts';
import { drawCamps, FIELD_ROOM, roomOf } from './draw-camps.ts';
import { drawColumn, muster } from './draw-column.ts';
import { isBeaten } from './formation.ts';
import { createKit, type MarchKit } from './kit.ts';
import { type Hoist, hoist, putSoldier, tappable } from './place.ts';
import { type FieldArmy, readField, readFighters } from './records.ts';
import { createTaps } from './taps.ts';
import { posOn } from './track.ts';
import { isLined, keepLines, layNext } from './way.ts';
import { setCamps } from './wild.ts';

/** How many columns are drawn whole, how near they have to be, and how many of them have a plate. */
const WHOLE = {
  low: { most: 6, reach: 22, plates: 3 },
  medium: { most: 12, reach: 34, plates: 6 },
  high: { most: 20, reach: 34, plates: 10 },
};
const MOST_HEADS = 8;
/** How many columns are prepared in a frame. */
const AT_ONCE = 8;
/** Models that nobody asks for are given up after minutes: those on the road ask so often, however far away they are. */
const REMIND_MS = 60_000;
/** From the middle of a way to whoever goes past something on it. */
const BESIDE = 6;

const isOwnCamp = ({ mine, led }: ArmyLook) => mine && led;

const FLAG: Hoist = { height: 2.6, width: 1.4 };
const BEATEN_FLAG: Hoist = { height: 2, lean: 0.9, width: 1.4 };

/** Whoever is far away, or one of too many: a soldier under a large flag. */
function drawToken(kit: MarchKit, column: Column, at: Pose): void {
  putSoldier(kit, 'infantry', 1, at, { army: column, scale: 1 });
  tappable(kit, column.id, 'march', at, 1.2);
  hoist(kit, column, { x: at.x - 0.45, z: at.z, yaw: at.yaw }, isBeaten(column) ? BEATEN_FLAG : FLAG);
}

export function createMarches(live: LiveKit): MarchLayer {
  const { quality, models } = live;
  const kit = createKit(live);
  const { group, flags, shade, routes } = kit;
  const limits = WHOLE[quality];
  const taps = createTaps();
  let frame = 0;
  let shown = false;
  let remindedAt = 0;
  /** Whether one has looked for its line past what stands on its way in this frame. */
  let looked = false;
  /** When the pets are away, by their keys, and the player's own. */
  let absences = new Map<string, Absence>();
  let ownAbsence: Absence | undefined;
  /** Those who are in the field with their armies. */
  let camping = new Set<string>();
  /** Whom the camera is about to follow. */
  let wanted: Column | undefined;

  const canBeSeen = ({ warmed }: Column) => warmed || page.__quilNoMarchWarm === true;

  /** One whose pet waits in town is not on the road yet. */
  const isShown = (column: Column) => !column.awaited || canBeSeen(column);

  const isAway = (absence: Absence | undefined) =>
    absence !== undefined && kit.now >= absence.from && kit.now <= absence.to && absence.columns.some(isShown);

  const campOf = (key: string) =>
    kit.field.find((army) => (key === 'mine' ? isOwnCamp(army) : army.led && army.leader === key));

  function placeOf(army: Column | FieldArmy | undefined): Spot | null {
    if (!army) return null;
    return 'dep' in army ? seenHead(army, kit.now) : { x: army.x + 0.5, z: army.y + 0.5 };
  }

  /** Asks for what a column needs, and tells whether all of it is there. */
  function warm(column: Column): boolean {
    kit.dry = true;
    const missing = models.missing();
    drawColumn(kit, column, seenHead(column, kit.now), false);
    column.asked = models.missing() === missing;
    column.warmed ||= column.asked;
    kit.dry = false;
    return column.asked;
  }

  /** Lines take a moment to find: one new column finds its own in each frame, the others wait. */
  function knowsItsLine(column: Column): boolean {
    if (isLined(column, column.wide)) return true;
    if (looked) return false;
    looked = true;
    return true;
  }

  function drawColumns(x: number, z: number, radius: number): number {
    const { now, leading, chasing } = kit;
    leading.clear();
    chasing.clear();
    const spots: { column: Column; at: Pose; away: number }[] = [];
    for (const column of kit.columns) {
      if (column.leader && chaseAt(column, now)) chasing.add(column.leader);
      if (!isOut(column, now)) continue;
      if (column.led && now < endOf(column)) leading.add(column.leader);
      const isNear = (at: Spot, far: number) => Math.abs(at.x - x) <= far && Math.abs(at.z - z) <= far;
      const roughly = posOn(column.path, headAt(column, now));
      if (!chaseAt(column, now) && !isNear(roughly, radius + 8 + BESIDE)) continue;
      if (!knowsItsLine(column)) continue;
      const at = seenHead(column, now);
      if (isNear(at, radius + 8)) spots.push({ column, at, away: Math.hypot(at.x - x, at.z - z) });
    }
    spots.sort((a, b) => a.away - b.away);
    let whole = 0;
    for (const { column, at, away } of spots)
      if (!isShown(column)) {
        // Half an army would march beside its pet in town.
        if (away <= limits.reach) warm(column);
      } else if (whole < limits.most && away <= limits.reach) drawColumn(kit, column, at, whole++ < limits.plates);
      else drawToken(kit, column, column.lead ? headPose(column, now) : at);
    return whole;
  }

  /** Asks for what columns will need, before they come near: first the one to be followed, and the player's own. */
  function prepare(): void {
    if (page.__quilNoMarchWarm) return;
    if (Math.abs(kit.now - remindedAt) > REMIND_MS) {
      remindedAt = kit.now;
      for (const column of kit.columns) column.asked = false;
    }
    const cold = kit.columns.filter((one) => !one.asked && kit.now < endOf(one));
    if (cold.length === 0) return;
    // Where they will camp.
    models.fire();
    models.prop('tent');
    const urgency = (one: Column) => Number(one.mine) + 2 * Number(one === wanted);
    for (const column of cold.sort((a, b) => urgency(b) - urgency(a)).slice(0, AT_ONCE))
      if (!knowsItsLine(column) || !warm(column)) break;
  }

  function draw(x: number, z: number, radius: number): void {
    const { now, columns, field, fighting, wild } = kit;
    const any = columns.length + field.length + fighting.length + wild.camps.length + wild.routs.length > 0;
    if (!any && !shown) return;
    shown = any;
    layNext(columns, frame++, routes, now);
    setClock(now / 1000);
    kit.hits = [];
    kit.generals.clear();
    flags.begin();
    shade.begin();
    looked = false;
    const whole = drawColumns(x, z, radius);
    prepare();
    drawCamps(kit, x, z, radius, limits.plates - whole);
    flags.end();
    shade.end();
    taps.note(kit.hits);
  }

  const layer: MarchLayer = {
    group,
    // All pets of the town are asked about in every frame.
    leads: (key) => camping.has(key) || isAway(absences.get(key)),
    leadsMine: () => kit.field.some(isOwnCamp) || isAway(ownAbsence),
    leaderPos(key) {
      return placeOf(namedColumn(kit.columns, key, kit.now) ?? campOf(key));
    },
    general(key) {
      const column = namedColumn(
        kit.columns.filter(({ led }) => led),
        key,
        kit.now,
      );
      if (column && !canBeSeen(column)) return null;
      const army = column ?? campOf(key);
      return kit.generals.get(`${column ? 'march' : 'field'} ${army?.id}`) ?? placeOf(army);
    },
    shows(key) {
      const column = namedColumn(kit.columns, key, kit.now);
      wanted = column;
      return column ? canBeSeen(column) : campOf(key) !== undefined;
    },
    heads: () =>
      kit.columns
        .filter((column) => isOut(column, kit.now) && isShown(column) && isLined(column, column.wide))
        .slice(0, MOST_HEADS)
        .map((column) => headPose(column, kit.now)),
    update({ now, at: { x, z }, radius }) {
      kit.now = now;
      if (group.visible) draw(x, z, radius);
    },
    set(data) {
      probe.note('marchSet');
      const feed: Unread<MarchesRecord & Also<'fields'>> = isRecord<MarchesRecord>(data) ? data : { marches: data };
      const before = new Map(kit.columns.map((column) => [column.id, column]));
      kit.columns = readColumns(feed.marches, routes);
      for (const column of kit.columns) {
        muster(column, quality);
        // Hosts tell of all armies whenever one sets out.
        const known = before.get(column.id);
        const isAtHome = kit.now > 0 && !layer.leads(column.leader) && !(column.mine && layer.leadsMine());
        set(column, { warmed: known?.warmed ?? false, awaited: known?.awaited ?? (column.led && isAtHome) });
        keepLines(column, known);
      }
      absences = absencesOf(kit.columns, ({ leader }) => leader);
      ownAbsence = absencesOf(kit.columns, ({ mine }) => (mine ? 'mine' : '')).get('mine');
      const field = feed.field ?? feed.fields;
      if (Array.isArray(field) || 'marches' in feed) kit.field = readField(field);
      camping = new Set(kit.field.filter(({ led }) => led).map(({ leader }) => leader));
      if (Array.isArray(feed.battling) || 'marches' in feed) kit.fighting = readFighters(feed.battling);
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
    pick({ ray }: Raycaster, share) {
      const hit = group.visible ? taps.find(ray, performance.now(), share) : null;
      return (
        hit && {
          id: hit.id,
          kind: hit.kind,
          x: hit.x,
          z: hit.z,
          d: Math.hypot(hit.x - ray.origin.x, hit.h - ray.origin.y, hit.z - ray.origin.z),
        }
      );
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
