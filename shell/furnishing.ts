/**
 * The host app's part in furnishing the own home. It keeps the list of pieces, tells the view what the player holds,
 * and answers every change as a server would: what fits is confirmed with a new list, all else goes back.
 */

import { openHome, type Piece } from './homes.ts';
import type { Message } from './host.ts';
import { make, row } from './page.ts';
import type { Stage } from './situations.ts';

const PALETTE: Readonly<Record<string, string>> = {
  wood_chair: 'Chair',
  wood_table: 'Table',
  sofa: 'Sofa',
  glass_lamp: 'Lamp',
  flower_pot: 'Plant',
  furniture_rosewood_cabinet: 'Cabinet',
  furniture_yard_swing: 'Swing (yard)',
  furniture_yard_flower_bed: 'Flower bed (yard)',
  yard_orchard: 'Tree (yard)',
};

const REASONS: Readonly<Record<string, string>> = {
  OUT_OF_ROOM: 'It does not fit between the walls.',
  BLOCKS_DOOR: 'The door must stay free.',
  BLOCKS_PATH: 'The path must stay free.',
  OVERLAP: 'Something stands there already.',
};

const SERVER_MS = 120;
const START = 'Take a piece from the store, or drag one that stands there.';

const button = (text: string, act: () => void) => make('button', { type: 'button', onclick: act }, text);
const store = (take: (itemId: string) => void, items = Object.keys(PALETTE)) =>
  row('Take', ...items.map((itemId) => button(PALETTE[itemId]!, () => take(itemId))));

/**
 * A tour through furnishing: the page beside the view has the buttons that an app would have. `first` is in the
 * player's hand from the start.
 */
export function furnish(stage: Stage, level: number, first?: string): void {
  const { host, panel } = stage;
  const home = openHome(stage, level);
  /** The last place of the piece in the player's hand. */
  let held: Message | null = null;
  let chosen: string | null = null;
  let count = 0;

  const says = make('p', { role: 'status' }, '');
  const tell = (text: string) => {
    says.textContent = text;
  };
  const server = (act: () => void) => setTimeout(act, SERVER_MS);
  const confirm = () => server(() => host.call('furnish', { items: home.house, yard: { items: home.yard } }));

  const put = button('Put it there', () => {
    if (!held) return;
    const { itemId, x, z, rot, area } = held as unknown as Piece & { area?: string };
    home[area === 'yard' ? 'yard' : 'house'].push({ id: `new-${count++}`, itemId, x, z, rot });
    host.call('furnish', { hold: null });
    confirm();
    held = null;
    show('It stands there now. Drag any piece, or tap one to turn or remove it.');
  });
  const turn = button('Turn', () => host.call('furnish', { rotate: held ? 'hold' : chosen, by: 45 }));
  const away = button('Put away', () => {
    if (held) host.call('furnish', { hold: null });
    else if (chosen) {
      host.call('furnish', { remove: chosen });
      for (const list of [home.house, home.yard]) {
        const at = list.findIndex(({ id }) => id === chosen);
        if (at >= 0) list.splice(at, 1);
      }
      confirm();
    }
    held = chosen = null;
    show('It is back in the store.');
  });
  const done = make('input', { type: 'checkbox', checked: true });
  done.onchange = () => {
    host.call('furnish', { on: done.checked });
    held = chosen = null;
    show(done.checked ? START : 'The home as the pet lives in it. Tap furniture to greet it.');
  };

  function show(text: string): void {
    tell(text);
    put.disabled = held?.ok !== true;
    turn.disabled = away.disabled = !held && !chosen;
  }

  const verdict = ({ ok, code }: Message) =>
    ok ? 'It fits here.' : (REASONS[String(code)] ?? 'It cannot stand here.');
  const answers: Record<string, (message: Message) => void> = {
    furnishPlace(message) {
      held = message;
      chosen = null;
      show(`${verdict(message)} Drag it, or tap where it should go.`);
    },
    furnishMove(message) {
      const { id, x, z, rot, ok, area } = message as unknown as Piece & { ok: boolean; area?: string };
      const piece = [...home.house, ...home.yard].find((one) => one.id === id);
      if (piece && ok) Object.assign(piece, { x, z, rot });
      if (ok) confirm();
      else server(() => host.call('furnish', { cancel: id, area, at: { x, z, rot } }));
      show(ok ? verdict(message) : `${verdict(message)} It goes back.`);
    },
    furnishTap({ id, mode }) {
      if (mode !== 'place') return;
      chosen = typeof id === 'string' ? id : null;
      if (held) host.call('furnish', { hold: null });
      held = null;
      show(chosen ? 'Drag it to another place, turn it, or put it away.' : START);
    },
  };
  host.on((message) => answers[message.type]?.(message));

  panel.append(
    store((itemId) => host.call('furnish', { hold: itemId })),
    row('With it', put, turn, away, make('label', {}, done, 'Furnishing')),
    says,
  );
  show(START);
  host.call('furnish', { on: true, ...(first && { hold: first }) });
}

/** Furnishing for hosts that only know numbered places: the view changes the list itself, and the host keeps it. */
export function furnishSlots({ host, panel }: Stage, level: number): void {
  let items: unknown = [
    { itemId: 'wood_table', roomSlot: 5, rotation: 0 },
    { itemId: 'wood_chair', roomSlot: 7, rotation: 270 },
    { itemId: 'glass_lamp', roomSlot: 1, rotation: 0 },
    { itemId: 'flower_pot', roomSlot: 9, rotation: 0 },
  ];
  let slot: unknown = null;
  host.call('room', { kind: 'house', id: 'own-home', level, furniture: items });
  host.on((message) => {
    if (message.type === 'furnishTap') slot = message.itemId ? message.roomSlot : null;
    if (message.type !== 'furnishChanged') return;
    items = message.items;
    setTimeout(() => host.call('furnish', { items }), SERVER_MS);
  });
  const indoors = Object.keys(PALETTE).filter((itemId) => !itemId.includes('yard'));
  const act = (what: string) => () => void (slot !== null && host.call('furnish', { [what]: slot }));
  panel.append(
    store((hold) => host.call('furnish', { hold }), indoors),
    row('With the last', button('Turn', act('rotate')), button('Put away', act('remove'))),
    make('p', {}, 'Take a piece, and tap the place where it should stand.'),
  );
  host.call('furnish', { on: true, hold: 'sofa' });
}
