/**
 * The host app's part in furnishing the own home. It keeps the list of pieces, tells the view what the player holds,
 * and answers every change as a server would: what fits is confirmed with a new list, all else goes back.
 */

import type { Message } from './host.ts';
import { make, row } from './page.ts';
import type { Stage } from './situations.ts';

interface Piece {
  id: string;
  itemId: string;
  x: number;
  z: number;
  rot: number;
}

type Spot = readonly [itemId: string, x: number, z: number, rot?: number];

/** What stands in the sample homes, by house level. */
const ROOMS: readonly (readonly Spot[])[] = [
  [
    ['wood_table', 0.25, -0.25],
    ['wood_chair', 0.25, 0.5, 180],
    ['flower_pot', 2.25, 0.5],
    ['copper_lamp', -0.25, -1.75],
  ],
  [
    ['hardwood_table', 0, 0],
    ['hardwood_chair', -1, 0, 90],
    ['hardwood_chair', 1, 0, 270],
    ['wood_cabinet', 0.5, -2],
    ['glass_lamp', -0.75, -2],
    ['furniture_leather_cushion', 2.5, 0.5, 270],
    ['flower_pot', -3, -0.25],
  ],
  [
    ['wood_table', 0.5, -0.25],
    ['wood_chair', 0.5, 0.5, 180],
    ['wood_chair', 0.5, -1, 0],
    ['sofa', -2.25, 0.5, 90],
    ['glass_lamp', -2.5, -0.75],
    ['furniture_rosewood_cabinet', 1.5, -2.5],
    ['crystal_ornament', 3.75, -0.25],
    ['flower_pot', -1.75, 2.5],
    ['bouquet', 2.25, -2.5],
  ],
  [
    ['furniture_mithril_lamp', -2.5, -3],
    ['furniture_rosewood_cabinet', 2.25, -3],
    ['ancient_table', 2, -1.25],
    ['ancient_chair', 2, -2, 0],
    ['ancient_chair', 2, -0.5, 180],
    ['crystal_ornament', 4.5, -1.25],
    ['jewelry_stand', 1.25, -3],
    ['flower_pot', -2.25, 2.75],
    ['bouquet', -4.5, -1.25],
    ['glass_lamp', 1.75, 1.75],
    ['flower_pot', 2.25, 2.75],
  ],
];
const YARDS: readonly (readonly Spot[])[] = [
  [
    ['furniture_yard_bench', -1.75, -0.5],
    ['furniture_yard_flower_bed', 1.75, 0.25],
  ],
  [
    ['furniture_yard_swing', -2.25, -0.25],
    ['furniture_yard_lily_pond', 2, 0.25],
    ['furniture_yard_lamp', 1, -1],
  ],
  [
    ['furniture_yard_sala', -2.75, -0.25],
    ['furniture_yard_pet_bed', 1.5, -1],
    ['furniture_yard_fruit_tree', 3.25, -0.75],
    ['yard_field', 2.5, 0.75],
  ],
  [
    ['furniture_yard_sala', -3.5, -0.5],
    ['furniture_yard_lily_pond', 2.25, 0.25],
    ['furniture_yard_spirit_house', 4.25, 1.25, 315],
    ['furniture_yard_fruit_tree', 4, -1],
    ['furniture_yard_bench', -1.5, -1.25],
    ['furniture_yard_lamp', -1, 1.25],
    ['furniture_yard_lamp', 1, 1.25],
  ],
];

const placed = (spots: readonly Spot[], prefix: string): Piece[] =>
  spots.map(([itemId, x, z, rot = 0], i) => ({ id: `${prefix}-${i}`, itemId, x, z, rot }));

/** Goes into the own home of a level, with its sample furniture. */
export function openHome({ host }: Stage, level: number): { house: Piece[]; yard: Piece[] } {
  const house = placed(ROOMS[level - 1]!, 'house');
  const yard = placed(YARDS[level - 1]!, 'yard');
  host.call('room', { kind: 'house', id: 'own-home', level, furniture: house, yard: { items: yard } });
  return { house, yard };
}

const MANY = ['wood_chair', 'flower_pot', 'glass_lamp', 'bouquet', 'wood_table', 'jewelry_stand', 'copper_pot', 'sofa'];

/** A manor with forty pieces in house and yard: as much as anybody may own. */
export function openFullHome({ host }: Stage): void {
  const spots = Array.from({ length: 28 }, (_, i): Spot => {
    const [row, column] = [Math.floor(i / 7), i % 7];
    return [MANY[i % MANY.length]!, 1.25 * (column - 3), 1.4 * (row - 1.5), 45 * i];
  });
  const outside = [...YARDS[3]!, ...YARDS[2]!.slice(1), ...YARDS[1]!.slice(0, 2)];
  const yard = { items: placed(outside, 'yard') };
  host.call('room', { kind: 'house', id: 'own-home', level: 4, furniture: placed(spots, 'house'), yard });
}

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
    put.disabled = !held || held.ok !== true;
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
      const { id, x, z, rot, ok } = message as unknown as Piece & { ok: boolean };
      const piece = [...home.house, ...home.yard].find((one) => one.id === id);
      if (piece && ok) Object.assign(piece, { x, z, rot });
      if (ok) confirm();
      else server(() => host.call('furnish', { cancel: true }));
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

/** The same for hosts that only know numbered places: the view changes the list itself, and the host keeps it. */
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
