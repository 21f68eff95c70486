/** Every room that the view knows, with a door for each on the page beside it. */

import { WORKSHOPS } from '../tovaro-3d/model/workshops.ts';
import { ROOM_KINDS } from '../tovaro-3d/scenes/interiors/rooms.ts';
import { make, row } from './page.ts';
import type { Stage } from './situations.ts';

/** These open in other situations. */
const ELSEWHERE = new Set(['house', 'market', 'workshop']);

/** What a server would tell with the room; each takes what it needs. */
const RECORDS = {
  level: 3,
  legion: { color: '#2a5a9a', emblem: 'lotus' },
  stable: { adults: 9, foals: [1, 2, 3] },
  owner: { petName: 'Mali', color: 'blue' },
  shop: { name: '' },
};

export function showRooms({ host, panel }: Stage): void {
  const open = (room: object) => host.call('room', { ...RECORDS, ...room });
  const door = (name: string, room: object) =>
    make('button', { type: 'button', onclick: () => open(room) }, name.replaceAll('_', ' '));
  panel.append(
    row('Rooms', ...[...ROOM_KINDS].filter((kind) => !ELSEWHERE.has(kind)).map((kind) => door(kind, { kind }))),
    row('Workshops', ...[...WORKSHOPS].map((id) => door(id, { kind: 'workshop', id }))),
  );
  open({ kind: 'granary' });
}
