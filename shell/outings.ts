/** The host app's part in the temple hall and on the market street: what a server would know, and an app's buttons. */

import type { Message } from './host.ts';
import { make, row } from './page.ts';
import type { Stage } from './situations.ts';
import { PET_NAMES } from './town/names.ts';

const button = (text: string, act: () => void) => make('button', { type: 'button', onclick: act }, text);

const RITES = {
  incense: 'Incense',
  candle: 'Candle',
  flower: 'Flowers',
  gold_leaf: 'Gold leaf',
  wai: 'Wai',
  fortune: 'Fortune sticks',
  donate: 'Donate',
  circle: 'Walk around',
};
export type Rite = keyof typeof RITES;

/** Goes into the temple; `many` people have been there today already. */
export function worship({ host, town, panel, after }: Stage, many: boolean, first?: Rite): void {
  const says = make('p', { role: 'status' }, 'Choose what to offer.');
  let count = 0;
  const offer = (action: Rite) => {
    says.textContent = `${RITES[action]}…`;
    host.call('play', { action, target: 'temple', id: `rite-${count++}` });
  };
  host.on(({ type, action }) => {
    if (type === 'animDone') says.textContent = `${RITES[action as Rite] ?? action}: done.`;
  });
  const state = many
    ? { incense: 12, candles: 10, flowers: 8, goldLeaf: 6 }
    : { incense: 2, candles: 1, flowers: 1, goldLeaf: 0 };
  host.call('temple', { state });
  host.enter(town.officials.find(({ kind }) => kind === 'temple')!.id);
  panel.append(
    row('At the altar', ...Object.entries(RITES).map(([id, title]) => button(title, () => offer(id as Rite)))),
    says,
  );
  if (first) after(1, () => offer(first));
}

const GOODS = {
  material: ['🪵 ไม้', '🪨 หิน', '🧵 ไหม', '🪶 ขนนก', '🧱 อิฐ', '💎 คริสตัล', '🐚 เปลือกหอย'],
  food: ['🥭 มะม่วง', '🐟 ปลา', '🍚 ข้าว', '🥥 มะพร้าว', '🍜 ก๋วยเตี๋ยว', '🍌 กล้วย', '🌶️ พริก', '🍤 กุ้ง'],
  tool: ['🪓 ขวาน', '⛏️ อีเต้อ', '🎣 คันเบ็ด', '🔨 ค้อน', '🪣 ถัง', '🧺 ตะกร้า'],
  furniture: ['🪑 เก้าอี้', '🛏️ เตียง', '🪔 ตะเกียง', '🪴 ต้นไม้', '🖼️ ภาพ', '🏺 แจกัน'],
  general: ['🎁 ของขวัญ', '🪁 ว่าว', '🧸 ตุ๊กตา', '🎐 กระดิ่ง', '📿 ลูกประคำ', '🌸 พวงมาลัย'],
};
export type Lane = keyof typeof GOODS;
const TIERS = ['common', 'good', 'rare', 'epic'];
const COLOURS = ['pink', 'blue', 'green', 'orange', 'white'];

/** Every fourth stall is free, every fourth a pet's, the others belong to the market's own vendors. */
function stallsOf(lane: Lane, count: number) {
  return Array.from({ length: count }, (_, i) => {
    const goods = GOODS[lane];
    const items = Array.from({ length: 4 + ((i * 5) % 8) }, (_, k) => ({
      itemId: `${lane}-${(i + k) % goods.length}`,
      name: goods[(i + k) % goods.length]!,
      qty: 1 + ((i + 3 * k) % 9),
      tier: TIERS[(i + k) % TIERS.length]!,
      listingId: `${lane}-${i}-${k}`,
    }));
    const stall = { id: `${lane}_${i + 1}`, lane, ord: i + 1 };
    if (i % 4 === 3) return stall;
    const petName = PET_NAMES[(i * 7) % PET_NAMES.length]!;
    if (i % 4 === 1)
      return { ...stall, owner: { key: `pet-${i}`, petName, color: COLOURS[i % COLOURS.length] }, items };
    const name = { zh: '阿福', en: 'Uncle Fu', th: 'ลุงฟู' };
    return { ...stall, npc: { name, look: `npc_${lane}_${i + 1}` }, items };
  });
}

/** Goes to the market street; `focus` is the number of a stall to walk up to. */
export function stroll({ host, panel }: Stage, lane: Lane, count = 12, focus?: number): void {
  const stalls = Object.keys(GOODS).flatMap((each) => stallsOf(each as Lane, each === lane ? count : 10));
  const says = make('p', { role: 'status' }, 'Tap a stall, or what it sells.');
  const answers: Record<string, (message: Message) => void> = {
    stallFocus: ({ stallId, vacant }) => {
      const which = vacant ? 'a free stall' : 'a stall';
      says.textContent = stallId ? `At ${which}: ${stallId}.` : 'In the middle of the lane.';
    },
    stallItem: ({ stallId, itemId }) => {
      says.textContent = `${itemId}, sold at ${stallId}.`;
    },
    stallRent: ({ stallId }) => {
      says.textContent = `${stallId} is to let.`;
    },
    marketStreet: ({ street }) => {
      says.textContent = `In the lane "${street}".`;
    },
  };
  host.on((message) => answers[message.type]?.(message));
  host.call('market', { street: lane, stalls, ...(focus && { focus: `${lane}_${focus}` }) });
  host.call('room', { kind: 'market' });
  panel.append(
    row('Lane', ...Object.keys(GOODS).map((street) => button(street, () => host.call('market', { street })))),
    says,
  );
}
