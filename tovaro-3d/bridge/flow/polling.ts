/** Twice a second: sounds of the town, and what the host has to fetch or show again. */

import { parseTime, text } from '../../core/outside.ts';
import { isResting } from '../../scenes/interiors/rooms.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { due, serverNow } from '../time.ts';
import { tellMarches } from './marches.ts';
import { sndZone } from './zone.ts';

/** How long a march that was tapped is listened to. */
const PICKED_MS = 120_000;

export function poll(s: BridgeState): void {
  s.sound.tick();
  s.live.room?.setResting(isResting(s.pets.me?.pet?.task, serverNow(s)));
  s.live.room?.setActivity?.(meAct(s));
  const { world, sea } = s.live;
  // In town the zone follows the camera; at sea only night falls.
  if (sea) sndZone(s);
  if (!world || !s.hearing.ear || s.settings.paused) return;

  const { sent } = s;
  const { city } = s.town;
  const now = serverNow(s);
  if (city && due(sent.minesAt, now, world.minesActive() ? 20_000 : 60_000)) {
    sent.minesAt = now;
    send(s, { type: 'needMines', iso3: city.iso3 });
  }
  if (city && due(sent.jobsAt, now, world.jobsMineActive() ? 10_000 : 30_000)) {
    sent.jobsAt = now;
    send(s, { type: 'needJobs', iso3: city.iso3 });
  }
  if (due(sent.marchesAt, now, 2000)) {
    sent.marchesAt = now;
    tellMarches(s);
  }
  listen(s, now);
}

/** Armies and special places around the camera. */
function listen(s: BridgeState, now: number): void {
  const { events, hearing, town } = s;
  const { ear, picked } = hearing;
  const { world } = s.live;
  if (!world || !ear) return;
  if (hearing.caravans !== town.caravans) {
    hearing.caravans = town.caravans;
    events.setCaravans(town.caravans);
  }
  // The focus first: a march that has just been picked must be heard leaving.
  const march = picked && !due(picked.at, Date.now(), PICKED_MS) ? picked.id : '';
  events.setFocus([march, world.followTarget() ?? ''].filter((key) => key !== ''));
  if (hearing.marches !== town.marches) {
    hearing.marches = town.marches;
    events.setMarches(town.marches, now);
  }
  events.setSpots(world.soundSpots());
  const near = events.tick(ear.x, ear.y, now);
  if (near === hearing.spot) return;
  hearing.spot = near;
  sndZone(s);
}

/** What the own pet is working at now; empty when at nothing. */
function meAct(s: BridgeState): string {
  const task = s.pets.me?.pet?.task;
  if (!task) return '';
  const now = serverNow(s);
  const start = task.startedAt ? parseTime(task.startedAt) : 0;
  const end = task.endsAt ? parseTime(task.endsAt) : Number.POSITIVE_INFINITY;
  if (!(now >= start && now < end)) return '';
  return text(task.activity) || (task.kind === 'craft' || task.kind === 'gather' ? task.kind : '');
}
