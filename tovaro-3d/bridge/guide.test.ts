import type { InstancedMesh } from 'three';
import { expect, test, vi } from 'vitest';
import guide from '../../docs/host-interface.md?raw';
import { Batch } from '../art/war/batches/batch.ts';
import type { HostMessage } from '../messages.ts';
import { freshViews, pass, view } from './test-view.ts';

freshViews({ real: true });

/** The examples of a chapter, to be pasted after the small town. */
function examplesOf(title: string): string[] {
  const chapter = guide.split(/^#{2,3} /m).find((text) => text.startsWith(`${title}\n`)) ?? '';
  return [...chapter.matchAll(/^```js\n([\s\S]*?)^```/gm)].map(([, example]) => example!);
}

const TOWN = 'A small town to copy';
const SEA = 'A small sea to copy';

function paste(...examples: string[]): void {
  new Function('Quil', examples.join('\n'))(view.quil);
}

/** A general who is drawn as his pet. */
const PET = Symbol('a pet at the head');
/** Words that are written somewhere in the picture, and messages that the view answers. */
type Shown = string | typeof PET | { type: HostMessage['type']; [field: string]: unknown };

const room = (inside: string) => ({ type: 'mode', mode: 'room', inside }) as const;
const steps = (last: number) => ({ type: 'warStepDone', n: last }) as const;

const { commit } = Batch.prototype;

/** Tells whether soldiers have had a pet among them since. */
function watchGenerals(): () => boolean {
  let seen = false;
  vi.spyOn(Batch.prototype, 'commit').mockImplementation(function (this: Batch) {
    commit.call(this);
    const isPet = this.meta.k !== undefined || this.meta.seat !== undefined;
    seen ||= isPet && this.group.children.some((mesh) => (mesh as InstancedMesh).count > 0);
  });
  return () => seen;
}

/** What the guide promises, for each example of a chapter. */
const PROMISES: Readonly<Record<string, readonly (readonly Shown[])[]>> = {
  [TOWN]: [['Lek', 'Building · ends in 0:55:00']],
  Buildings: [[{ type: 'mode', mode: 'temple', inside: 'wat' }], [room('forge'), 'Blacksmith']],
  Houses: [['Mali Shop']],
  'Fields, stalls and nodes': [['Mali', 'Full']],
  'Quarters and the land around': [[{ type: 'district', id: 'old', name: 'Old town' }]],
  'At work and on the way': [['Som', 'Kan', 'Plank 5:00'], ['🔨']],
  'What pets look like': [['Mali', 'Kan']],
  'Legions and raids': [['Mali', 'Lotus', '⚔ Raids on · ends in 1:00:00']],
  'Who holds a mine': [
    ['Blue Works · Lotus', 'Full', '⚔ In battle', 'Rebels rallying 1:01h', { type: 'focusMine', ok: true, id: 'g2' }],
  ],
  Armies: [
    [PET, 'Lek · 2:00'],
    [PET, 'Lek · 1:00', '⚔ Mali · In battle'],
  ],
  'Rebel camps': [['Lv. 8', '⚔ In battle']],
  Camps: [[], ['Lek · Lotus', 'Mali', 'Barracks Office']],
  "A home, and a friend's": [[room('plot-8')], [room('plot-9'), 'Mali Shop']],
  'Furnishing the own home': [[room('own-home'), { type: 'furnishPlace', itemId: 'wood_chair', ok: true }]],
  'Other rooms': [[room('lotus-hall')]],
  'The market': [['Mali Fruits', 'Uncle Fu', '5 coins a day', { type: 'stallFocus', stallId: 's2', npc: true }]],
  [SEA]: [[{ type: 'mode', mode: 'sea' }, 'Palm Island']],
  'Who else sails there': [['Golden Rice', '☠ Black Sail Lv. 3']],
  'Boats and the fleet': [[], [], []],
  Caravans: [[]],
  'A fight to copy': [[PET, steps(3), { type: 'warDone', winner: 'a' }]],
  'Legions, pets and skills': [
    [PET, { type: 'warSkill', unitId: 'c1', ok: true }, { type: 'warSkill', unitId: 'c1', cast: true }, steps(1)],
  ],
  'Walls to storm': [[{ type: 'warCapture', holder: 'guard', by: 'lotus', progress: 0.5 }, steps(3)]],
  'Battles at sea': [[steps(4), { type: 'warDone', winner: 'a' }]],
};

const CASES = Object.entries(PROMISES).flatMap(([title, examples]) =>
  examples.map((shown, i) => ({ name: i === 0 ? title : `${title}, ${i + 1}`, title, i, shown })),
);

/** Taps the picture, by default its middle, and gives what the view says of it. */
async function tap(down = 0.5): Promise<unknown> {
  const canvas = view.root.querySelector('canvas')!;
  const { left, top, width, height } = canvas.getBoundingClientRect();
  const at = { clientX: left + width / 2, clientY: top + height * down, pointerId: 1, isPrimary: true, bubbles: true };
  canvas.dispatchEvent(new PointerEvent('pointerdown', at));
  canvas.dispatchEvent(new PointerEvent('pointerup', at));
  await pass(500);
  return view.posted.filter(({ type }) => type === 'tap' || type === 'warTap').at(-1);
}

test('every example of the guide has its promise', () => {
  const chapters = guide.slice(guide.indexOf(`\n## ${TOWN}\n`), guide.indexOf('\n## Methods\n'));
  expect(CASES).toHaveLength(chapters.match(/^```js$/gm)!.length);
});

test.each(CASES)('what the guide promises is there: $name', async ({ title, i, shown }) => {
  const words = new Set<string>();
  vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText').mockImplementation((text) => void words.add(text));
  const hasPet = watchGenerals();
  const isThere = (one: Shown) => {
    if (one === PET) return hasPet();
    if (typeof one === 'string') return words.has(one);
    return view.posted.some((message) =>
      Object.entries(one).every(([field, value]) => value === Object(message)[field]),
    );
  };
  const missing = () => shown.filter((one) => !isThere(one));

  const before = title === 'Who else sails there' ? [SEA] : [];
  paste(...[TOWN, ...before].flatMap(examplesOf), title === TOWN ? '' : examplesOf(title)[i]!);
  // What is written does not wait for a picture of the town, which costs most of the time.
  view.quil.perf({ hide: ['render'] });
  // Longer than the longest battle.
  for (let tenths = 0; tenths < 200 && (tenths < 10 || missing().length > 0); tenths++) await pass(100);
  expect([missing(), view.take('error')]).toEqual([[], []]);
});

test.each([
  ["a house of the guide's town", TOWN, 0, { x: 6, y: 18 }, { kind: 'plot', id: 'plot-8' }],
  ['barracks beside a house', 'Houses', 0, { x: 36, y: 23 }, { kind: 'annex', id: 'barracks', plotId: 'plot-20' }],
  ["a legion's camp", 'Camps', 0, { x: 46, y: 46 }, { kind: 'legion_slot', id: 'L01' }],
  ['a ship in port', 'Boats and the fleet', 2, { x: 52.5, y: 4.5 }, { kind: 'ship', id: 'n1' }],
])('a tap on %s is answered as the guide says', async (_, title, i, at, target) => {
  paste(...examplesOf(TOWN), title === TOWN ? '' : examplesOf(title)[i]!);
  view.quil.camera({ ...at, dist: 12, pitch: 1 });
  for (let times = 0; times < 40; times++) await pass(50);
  expect(await tap()).toMatchObject({ type: 'tap', target });
});

test("the gate in the guide's siege stands", async () => {
  const [siege = ''] = examplesOf('Walls to storm');
  const { quil } = view;
  paste(...examplesOf(TOWN));
  // Without its squads, which a finger would mean first.
  const withoutSquads = { war: (battle: object) => quil.war({ ...battle, units: [] }), warStep() {} };
  new Function('Quil', 'minutes', siege)(withoutSquads, () => new Date().toISOString());
  for (let tenths = 0; tenths < 200 && view.take('warReady').length === 0; tenths++) await pass(100);
  await pass(5000);
  const met: unknown[] = [];
  for (let down = 0.58; down < 0.76; down += 0.02) {
    met.push(await tap(down));
    // A tap right after another one, and right beside it, means nothing.
    await tap(0.95);
  }
  expect(met).toContainEqual(expect.objectContaining({ target: expect.objectContaining({ id: 'g1', side: 'b' }) }));
});
