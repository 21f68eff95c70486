/** Where armies are on their way: for the host's small map, and for the camera that flies to one. */

import { type Point, pointAt, polyline, segmentAt } from '../../core/motion.ts';
import {
  type Also,
  isRecord,
  list,
  parsePath,
  parseTime,
  record,
  sentId,
  text,
  type Unread,
} from '../../core/outside.ts';
import type { CameraCommand, MarchPos } from '../../messages.ts';
import type { Id, LegionRecord, MarchesRecord, MarchRecord } from '../../records.ts';
import { localName } from '../../services/text/text.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { serverNow } from '../time.ts';
import { centre } from './places.ts';

/** An arrived march stays on the map a little, until the server tells what became of it. */
const LINGER_MS = 4000;

type Pair = [x: number, y: number];

/** Its legion may also stand beside its owner. */
type OutsideMarch = MarchRecord & Also<'legion' | 'legionId'>;
type ArmyOwner = MarchRecord['owner'];

/** The marches of a record as the host sends them: a list, or a record that holds one. */
function marchesOf(data: unknown): Unread<OutsideMarch>[] {
  return (Array.isArray(data) ? data : list(record<MarchesRecord>(data).marches)).filter(isRecord<OutsideMarch>);
}

/** The id of a march as the host sent it. */
export function sentMarch(s: BridgeState, id: unknown): Id | undefined {
  const march = marchesOf(s.town.marches).find((one) => text(one.id) === text(id));
  return sentId(march?.id ?? id) ?? undefined;
}

const tenth = (value: number) => Math.round(value * 10) / 10;

/** The march's place at a server time and the way it has left; null when its record does not tell. */
function marchNow(march: Unread<MarchRecord>, time: number): (Point & { rest: Pair[] }) | null {
  const line = polyline(parsePath(march.path));
  const departs = parseTime(march.departAt);
  const arrives = parseTime(march.arriveAt);
  if (line.points.length < 2 || !(arrives > departs)) return null;
  const walked = line.total * Math.max(0, Math.min(1, (time - departs) / (arrives - departs)));
  const { x, y } = pointAt(line, walked);
  const ahead = line.points.slice(segmentAt(line, walked).index + 1).map((point): Pair => [point.x, point.y]);
  return { x, y, rest: [[tenth(x), tenth(y)], ...ahead] };
}

/** Tells the way of the own and the allied marches, whenever it differs from what was told before. */
export function tellMarches(s: BridgeState): void {
  const now = serverNow(s);
  const { me } = s.pets;
  const legion = text(me?.legion?.id) || text(record<LegionRecord>(me?.pet?.legion).id);
  const found: MarchPos[] = [];
  for (const march of marchesOf(s.town.marches)) {
    const mine = Boolean(march.mine);
    const flag = march.legion ?? record<ArmyOwner>(march.owner).legion;
    const theirs = text(record<LegionRecord>(flag).id ?? march.legionId);
    const ally = !mine && (march.ally === true || (legion !== '' && legion === theirs));
    const at = (mine || ally) && marchNow(march, now);
    if (!at || parseTime(march.arriveAt) < now - LINGER_MS) continue;
    found.push({
      id: sentId(march.id) ?? '',
      armyId: sentId(march.armyId),
      name: localName(march.armyName) || localName(march.ownerName) || null,
      kind: text(march.kind) || null,
      mine,
      ally,
      dir: text(march.dir) || 'out',
      x: tenth(at.x),
      y: tenth(at.y),
      arriveAt: march.arriveAt,
      path: at.rest,
    });
  }
  const told = JSON.stringify(found);
  if (told === s.sent.marches) return;
  s.sent.marches = told;
  send(s, { type: 'marchPos', iso3: s.town.city?.iso3 ?? '', list: found });
}

/** The march camera. */
export function flyTo(s: BridgeState, command: Unread<CameraCommand>): void {
  const marchId = sentId(command.marchId);
  const armyId = sentId(command.armyId);
  const named = (id: unknown, asked: Id | null) => asked !== null && text(id) === text(asked);
  const march = marchesOf(s.town.marches).find(({ id, armyId: army }) => named(id, marchId) || named(army, armyId));
  const now = serverNow(s);
  const at = march && marchNow(march, now);
  if (!march || !at) {
    const asked = { ...(marchId !== null && { marchId }), ...(armyId !== null && { armyId }) };
    send(s, { type: 'flyTo', ok: false, reason: march ? 'NO_PATH' : 'NOT_MARCHING', ...asked });
    return;
  }
  const id = text(march.id);
  if (parseTime(march.arriveAt) > now) s.live.world?.followMarch(id, false);
  else centre(s, { x: Math.floor(at.x), y: Math.floor(at.y) });
  const place = { x: Math.round(at.x), y: Math.round(at.y) };
  send(s, { type: 'flyTo', ok: true, marchId: id, armyId: sentId(march.armyId), ...place });
}
