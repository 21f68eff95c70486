/** Where armies are on their way: for the host's small map, and for the camera that flies to one. */

import { type Point, pointAt, polyline, segmentAt } from '../../core/motion.ts';
import { isRecord, list, numeric, type Outside, parseTime, record, text } from '../../core/outside.ts';
import type { MarchPos } from '../../messages.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { serverNow } from '../time.ts';

/** An arrived march stays on the map a little, until the server tells what became of it. */
const LINGER_MS = 4000;

type Pair = [x: number, y: number];

/** The marches of a record as the host sends them: a list, or a record that holds one. */
function marchesOf(data: unknown): Outside[] {
  return (Array.isArray(data) ? data : list(record(data).marches)).filter(isRecord);
}

function readPoint(value: unknown): Point | null {
  const [x, y] = (Array.isArray(value) ? value : [record(value).x, record(value).y]).map(numeric);
  return x === undefined || y === undefined ? null : { x, y };
}

const tenth = (value: number) => Math.round(value * 10) / 10;

/** The march's place at a server time and the way it has left; null when its record does not tell. */
export function marchNow(march: Outside, time: number): (Point & { rest: Pair[] }) | null {
  const line = polyline(
    list(march.path)
      .map(readPoint)
      .filter((point) => point !== null),
  );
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
  const { me } = s;
  const legion = text(me?.legion?.id) || text(record(me?.pet?.legion).id);
  const found: MarchPos[] = [];
  for (const march of marchesOf(s.lastMarches)) {
    const mine = Boolean(march.mine);
    const theirs = text(record(march.legion).id ?? march.legionId);
    const ally = !mine && (march.ally === true || (legion !== '' && legion === theirs));
    const at = (mine || ally) && marchNow(march, now);
    if (!at || parseTime(march.arriveAt) < now - LINGER_MS) continue;
    found.push({
      id: text(march.id),
      armyId: text(march.armyId) || null,
      name: text(march.armyName) || text(march.ownerName) || null,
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
  send(s, { type: 'marchPos', iso3: s.city?.iso3 ?? '', list: found });
}

/** The march camera. */
export function flyTo(s: BridgeState, command: Outside): void {
  const marchId = text(command.marchId);
  const armyId = text(command.armyId);
  const march = marchesOf(s.lastMarches).find(
    ({ id, armyId: army }) => (marchId && text(id) === marchId) || (armyId && text(army) === armyId),
  );
  const now = serverNow(s);
  const at = march && marchNow(march, now);
  if (!march || !at) {
    const asked = { ...(marchId && { marchId }), ...(armyId && { armyId }) };
    send(s, { type: 'flyTo', ok: false, reason: march ? 'NO_PATH' : 'NOT_MARCHING', ...asked });
    return;
  }
  const id = text(march.id);
  if (parseTime(march.arriveAt) > now) s.live.world?.followMarch(id, false);
  else s.live.world?.centerOn(Math.floor(at.x), Math.floor(at.y));
  const { armyId: army = null } = march;
  send(s, { type: 'flyTo', ok: true, marchId: id, armyId: army, x: Math.round(at.x), y: Math.round(at.y) });
}
