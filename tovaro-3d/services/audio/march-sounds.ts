/**
 * Sounds that the camera's place alone cannot give: drums and horns when a watched army sets out or comes home,
 * its steps when the camera is near, and the ambience of the nearest camp, stable or depot.
 */

import { Kept } from '../../core/kept.ts';
import { type Point, type Polyline, pointAt, polyline } from '../../core/motion.ts';
import { isRecord, list, parsePath, parseTime, record, text, type Unread } from '../../core/outside.ts';
import type { Sound } from '../../model/sounds.ts';
import type { MarchesRecord, MarchRecord, OwnerRecord } from '../../records.ts';

interface SoundSpot extends Point {
  kind: string;
}

export interface SoundEvents {
  setSpots(spots: readonly SoundSpot[]): void;
  /** The marches that may sound: their ids, battle ids, leaders' keys, or "mine". */
  setFocus(watched: readonly string[]): void;
  /** Caravans pass in silence. */
  setCaravans(feed: unknown): void;
  setMarches(feed: unknown, serverNow: number): void;
  /** Plays what is due, and tells the kind of the sound spot the camera is at. */
  tick(x: number, y: number, serverNow: number): string | null;
}

interface March {
  record: Unread<MarchRecord>;
  path: Polyline;
  departAt: number;
  arriveAt: number;
}

const JUST_LEFT_MS = 60_000;
const EARSHOT = 25;
const STEPS_MS = 1300;
const LISTEN_MS = 1000;
/** More marches than ever are on the road at once. */
const REMEMBERED = 1000;

function march(value: unknown): March | null {
  const fields = record<MarchRecord>(value);
  const path = polyline(parsePath(fields.path));
  const departAt = parseTime(fields.departAt);
  const arriveAt = parseTime(fields.arriveAt);
  return path.points.length >= 2 && arriveAt > departAt ? { record: fields, path, departAt, arriveAt } : null;
}

export function createSoundEvents(play: (name: Sound, volume: number) => void): SoundEvents {
  const seen = new Kept<{ state?: string }>(REMEMBERED);
  let marches: March[] = [];
  let spots: readonly SoundSpot[] = [];
  let watched: readonly string[] = [];
  let primed = false;
  let nextSteps = 0;

  function isWatched({ record: { id, battleId, leaderKey, owner, mine } }: March): boolean {
    const names = [
      text(id),
      text(battleId),
      text(leaderKey) || text(record<OwnerRecord>(owner).key),
      mine ? 'mine' : '',
    ];
    return names.some((name) => name !== '' && watched.includes(name));
  }

  function signal({ record: fields, departAt }: March, before: string | undefined, serverNow: number): Sound | null {
    const result = text(fields.result);
    const returns = text(fields.dir, 'out') === 'back';
    // Its result may come later, and tells then which horn it is.
    if (returns && result !== '') return result === 'win' ? 'horn_triumph' : 'horn_retreat';
    if (before !== undefined) return null;
    if (returns) return 'march_drum';
    return serverNow - departAt < JUST_LEFT_MS ? 'march_drum' : null;
  }

  function setMarches(feed: unknown, serverNow: number): void {
    marches = list(isRecord<MarchesRecord>(feed) ? feed.marches : feed)
      .map(march)
      .filter((one) => one !== null);
    for (const one of marches) {
      const { id, dir, result } = one.record;
      const now = [text(dir, 'out'), text(result)].join('|');
      const known = seen.get(text(id), () => ({}));
      const before = known.state;
      known.state = now;
      if (!primed || before === now || !isWatched(one)) continue;
      const name = signal(one, before, serverNow);
      if (name) play(name, 0.8);
    }
    primed = true;
  }

  function steps(x: number, y: number, serverNow: number): void {
    if (performance.now() < nextSteps) return;
    let nearest = EARSHOT;
    for (const one of marches) {
      const { path, departAt, arriveAt } = one;
      if (serverNow < departAt || serverNow > arriveAt || !isWatched(one)) continue;
      const head = pointAt(path, ((serverNow - departAt) / (arriveAt - departAt)) * path.total);
      nearest = Math.min(nearest, Math.hypot(head.x - x, head.y - y));
    }
    const heard = nearest < EARSHOT;
    if (heard) play('march_steps', 0.6 * (1 - nearest / EARSHOT) ** 2);
    nextSteps = performance.now() + (heard ? STEPS_MS : LISTEN_MS);
  }

  function spotKind(x: number, y: number): string | null {
    let nearest: SoundSpot | null = null;
    let distance = Number.POSITIVE_INFINITY;
    for (const spot of spots) {
      const d = Math.hypot(spot.x - x, spot.y - y);
      if (d < distance) [nearest, distance] = [spot, d];
    }
    return nearest && distance < (nearest.kind === 'parade' ? 14 : 10) ? nearest.kind : null;
  }

  return {
    setSpots: (next) => {
      spots = next;
    },
    setFocus: (next) => {
      watched = next;
    },
    setCaravans: () => {},
    setMarches,
    tick: (x, y, serverNow) => {
      steps(x, y, serverNow);
      return spotKind(x, y);
    },
  };
}
