/*
 * Drives a whole home as its host and its player would, and checks what it answers and where
 * things stand. A command goes in through tell(), which gives the messages it caused; home.hands
 * stands for the finger, whose messages gather in said until a test empties it. The tests then
 * compare home.obstacles(), the places that hold now, with those in the host's last list. Much of
 * this is about answers that come late, twice or not at all, so the order of moves, lists and
 * waits within a test matters.
 */
import { type Material, type Mesh, type Object3D, PerspectiveCamera, Raycaster, type Scene, Vector3 } from 'three';
import { expect, it, vi } from 'vitest';
import type { Vec3 } from '../../../core/pieces.ts';
import { lookOver } from '../camera.ts';
import { overlap } from '../furnish/fit.ts';
import { layoutFor } from '../furnish/layout.ts';
import { above, openHome } from './open-home.ts';

/**
 * The id is fixed, so a test with two chairs has to override it for the second.
 */
const chair = (x: number, z: number) => ({ id: 'c1', itemId: 'furniture_chair', x, z, rot: 0 });

it('tells where a new piece fits, and what a turned one runs into', () => {
  const { tell } = openHome({ level: 1, room: {} });
  expect(tell({ on: true, hold: 'furniture_chair' })).toEqual([
    { type: 'furnishPlace', itemId: 'furniture_chair', x: 0, z: 0.25, rot: 0, ok: true },
  ]);
  // The list in the same command puts the chair back to rot 0 at the new spot before it is turned,
  // so each call ends at 90 and the turns do not add up. At x 2.6 the chair reaches past the hut's
  // side, which is at 5.6 / 2 = 2.8.
  const turned = (x: number, z: number) => tell({ items: [chair(x, z)], rotate: 'c1', by: 90 });
  const moved = { type: 'furnishMove', id: 'c1', itemId: 'furniture_chair', rot: 90, ok: false };
  expect(turned(-0.5, -1)).toEqual([{ ...moved, x: -0.5, z: -1, code: 'OVERLAP', with: ['bed'] }]);
  expect(turned(2.6, 0)).toEqual([{ ...moved, x: 2.6, z: 0, code: 'OUT_OF_ROOM' }]);
  expect(turned(0, 1)).toEqual([{ ...moved, x: 0, z: 1, code: 'BLOCKS_DOOR' }]);
});

it('lets a finger drag pieces of house and yard, and puts them back when the host does not confirm', () => {
  const yard = { room: null, items: [{ id: 'y1', itemId: 'furniture_yard_bench', x: -1.75, z: 0 }] };
  const { home, said, tell } = openHome({ level: 1, furniture: [chair(0, 0)], yard });
  const drag = (from: [number, number], to: [number, number]) => {
    // Emptied in place, so that the result holds the messages of this drag alone. It is false when
    // the finger took nothing.
    said.length = 0;
    const taken = home.hands.down(above(...from));
    home.hands.move(above(...to));
    home.hands.up();
    return taken && said;
  };
  expect(drag([0, 0], [1, 0])).toBe(false);
  tell({ on: true });
  expect(drag([0, 0], [1, 0.1])).toMatchObject([{ type: 'furnishMove', id: 'c1', x: 1, z: 0, ok: true }]);
  // The yard's middle lies 3.275 m before the room's.
  expect(drag([-1.75, 3.275], [0, 3.275])).toMatchObject([
    { type: 'furnishMove', area: 'yard', id: 'y1', x: 0, code: 'BLOCKS_PATH' },
  ]);
  // A drag that ends where it began counts as a tap. It reports x 0, where the host last had the
  // chair, while the chair already stands at 1 and waits for an answer.
  expect(drag([1, 0], [1, 0])).toMatchObject([{ type: 'furnishTap', id: 'c1', mode: 'place', x: 0, z: 0 }]);
  expect(home.obstacles()).toMatchObject([
    { id: 'c1', x: 1 },
    { id: 'y1', x: 0 },
  ]);
  const places = () => home.obstacles().map(({ x }) => x);
  // What did not fit is refused at once; the list with the other one is still to come, also when furnishing ends.
  tell({ cancel: true });
  // The bench did not fit and the chair did, so the no without a name goes to the yard. The next
  // one finds nothing to refuse there and takes the chair back to 0.
  expect(places()).toEqual([1, -1.75]);
  tell({ on: false });
  expect(places()).toEqual([1, -1.75]);
  tell({ cancel: true });
  expect(places()).toEqual([0, -1.75]);
});

it('means the nearest piece, and the floor while one is in the hand', () => {
  const { home, said, tell } = openHome({ level: 2, room: {}, furniture: [chair(0, 0)] });
  const tap = (x: number, z: number) => {
    said.length = 0;
    // When down() has taken a piece, up() ends the tap; otherwise tap() has to deliver it.
    if (home.hands.down(above(x, z))) home.hands.up();
    else home.hands.tap(above(x, z));
    return said;
  };
  tell({ on: true });
  expect(tap(0.5, 0)).toMatchObject([{ type: 'furnishTap', id: 'c1' }]);
  expect(tap(0.8, 0)).toMatchObject([{ type: 'furnishTap', id: null }]);
  tell({ hold: 'chair' });
  // Beside the other one, and then right beside where it has come to stand.
  expect(tap(0.5, 0)).toMatchObject([{ type: 'furnishPlace', x: 0.5, z: 0 }]);
  expect(tap(1, 0)).toMatchObject([{ type: 'furnishPlace', x: 1, z: 0 }]);
});

it('shows the second of two equal pieces beside the first, and leaves it in the hand when the first one stands', () => {
  const { home, tell } = openHome({ level: 2, room: {}, furniture: [] });
  tell({ on: true });
  const [first] = tell({ hold: 'chair' });
  const [second] = tell({ hold: 'chair' });
  expect(second).toMatchObject({ ok: true });
  // Two equal pieces on one spot could not be told apart, so the second is offered at least 0.4 m
  // away.
  expect(Math.hypot(Number(first!.x) - Number(second!.x), Number(first!.z) - Number(second!.z))).toBeGreaterThan(0.4);
  // Whoever only looks at the next thing finds it in the middle, as the first.
  expect(tell({ hold: 'flower_pot' })).toMatchObject([{ x: first!.x, z: first!.z }]);
  tell({ hold: 'chair' });
  // This list has a single chair, on the first one's spot. It accounts for that one only, so the
  // chair beside it stays in the hand.
  tell({ items: [{ id: 1, itemId: 'chair', x: first!.x, z: first!.z, rot: 0 }] });
  expect(home.furnished().holding).toBe(true);
});

it('takes back what was refused, and not what a finger holds meanwhile', () => {
  const chairs = [chair(0, 0), { ...chair(1.5, 0), id: 'c2' }];
  const { home, tell } = openHome({ level: 2, furniture: chairs, room: {} });
  tell({ on: true });
  home.hands.down(above(0, 0));
  home.hands.move(above(0, 1));
  home.hands.up();
  home.hands.down(above(1.5, 0));
  home.hands.move(above(1.5, 1));
  // Only c1 has been let go, so the no can mean just that move. c2 is still under the finger and
  // keeps its z of 1.
  tell({ cancel: true });
  expect(home.obstacles()).toMatchObject([
    { id: 'c1', z: 0 },
    { id: 'c2', z: 1 },
  ]);
});

it('forgets a drag that becomes a pinch: the piece stands where the host has it', () => {
  const { home, said, tell } = openHome({ level: 1, furniture: [chair(0, 0)] });
  tell({ on: true });
  expect(home.hands.down(above(0, 0))).toBe(true);
  home.hands.move(above(1, 0));
  expect(home.obstacles()).toMatchObject([{ id: 'c1', x: 1 }]);
  // An answer to an earlier change comes in between.
  tell({ items: [chair(0.5, 0)] });
  // The piece goes to 0.5, from the list that came during the drag, and not to 0, where the finger
  // took it up. The up() that follows has nothing left to report.
  home.hands.putBack();
  home.hands.up();
  expect(home.obstacles()).toMatchObject([{ id: 'c1', x: 0.5, z: 0 }]);
  expect(said).toEqual([]);
});

it('gives what belongs outside to the yard, and the rest to the house', () => {
  const { home, tell } = openHome({ level: 2, room: {} });
  tell({ on: true, items: [chair(0, 0), { id: 'y1', itemId: 'yard_field', x: 2, z: 0 }], hold: 'sofa' });
  // In its own list y1 has z 0. Here it has 3.9, because the yard's middle lies that far from the
  // middle of the house.
  expect(home.obstacles().map(({ id, z }) => [id, z])).toEqual([
    ['c1', 0],
    ['y1', 3.9],
  ]);
  expect(tell({ hold: 'yard_orchard' })).toMatchObject([
    { type: 'furnishPlace', area: 'yard', itemId: 'yard_orchard' },
  ]);
  // A turn of 'hold' goes to the yard as long as the yard holds something. Taking up the sofa
  // empties that hand, so the same command turns the sofa afterwards.
  expect(tell({ rotate: 'hold' })).toMatchObject([{ type: 'furnishPlace', area: 'yard', rot: 45 }]);
  expect(tell({ hold: { itemId: 'sofa' } })).toMatchObject([{ type: 'furnishPlace', itemId: 'sofa' }]);
  expect(tell({ rotate: 'hold' })).toMatchObject([{ type: 'furnishPlace', itemId: 'sofa', rot: 45 }]);
  tell({ remove: 'y1' });
  expect(home.obstacles().map(({ id }) => id)).toEqual(['c1']);
  // A list without outdoor pieces says nothing about the yard.
  tell({ items: [], cancel: true });
  // The empty list clears the house of c1. The no finds something to take back only in the yard,
  // the removal of y1, and so the field returns.
  expect(home.obstacles().map(({ id }) => id)).toEqual(['y1']);
});

it('places furniture on numbered slots until it hears of free places, and stays in furnishing mode then', () => {
  const { home, said, tell } = openHome({ level: 1, furniture: [{ itemId: 'wood_chair', roomSlot: 2, rotation: 45 }] });
  const tap = (x: number, z: number) => {
    said.length = 0;
    home.hands.tap(above(x, z));
    return [...said];
  };
  tell({ on: true });
  // On numbered places a piece goes by its slot, and the host gets the whole list instead of a
  // single move.
  expect(tell({ rotate: 2 })).toEqual([
    { type: 'furnishChanged', items: [{ itemId: 'wood_chair', roomSlot: 2, rotation: 180 }] },
  ]);
  tell({ hold: 'sofa' });
  // This spot is slot 2 of the hut. The sofa takes over the slot together with the rotation of 180
  // that the chair had been turned to.
  expect(tap(1.08, -0.12)).toMatchObject([
    { type: 'furnishTap', roomSlot: 2, itemId: 'sofa', replaced: 'wood_chair', mode: 'place' },
    { type: 'furnishChanged', items: [{ itemId: 'sofa', roomSlot: 2, rotation: 180 }] },
  ]);
  tell({ hold: 'flower_pot' });
  // Slot 0 was filled last but comes first in the list.
  expect(tap(2.18, 0.78)).toMatchObject([
    { type: 'furnishTap', roomSlot: 0, itemId: 'flower_pot' },
    { type: 'furnishChanged', items: [{ roomSlot: 0, rotation: 270 }, { roomSlot: 2 }] },
  ]);
  expect(tap(-2, 0)).toEqual([]);
  tell({ items: [chair(0, 0)] });
  // The first list with free places replaces the editor. The new one is switched on because the
  // old one was and the command did not mention it; from here on a piece goes by its id.
  expect(home.hands.furnishing).toBe(true);
  expect(tell({ rotate: 'c1' })).toMatchObject([{ type: 'furnishMove', id: 'c1', rot: 45, ok: true }]);
});

it('takes away what old homes are given once the player has placed something', () => {
  const { home, tell } = openHome({ level: 2 });
  // Without a list the home has two pieces of its own. They are away while furnishing is on and
  // return if nothing was placed, but a single sofa in a slot replaces both.
  expect(home.obstacles()).toHaveLength(2);
  tell({ on: true });
  expect(home.obstacles()).toEqual([]);
  tell({ on: false });
  expect(home.obstacles()).toHaveLength(2);
  tell({ items: [{ itemId: 'sofa', roomSlot: 5 }] });
  expect(home.obstacles()).toHaveLength(1);
});

it('keeps a drag going when the list that confirms the last one arrives', () => {
  const { home, said, tell } = openHome({ level: 2, furniture: [chair(0, 0)] });
  tell({ on: true });
  home.hands.down(above(0, 0));
  home.hands.move(above(0.5, 0));
  // The list still has c1 at 0 and brings only a new field and a second chair. The finger must not
  // lose c1 over that, so the drag goes on and ends in one message at x 1.
  tell({
    items: [
      { ...chair(0, 0), special: true },
      { ...chair(2, 0), id: 'c2' },
    ],
  });
  home.hands.move(above(1, 0));
  home.hands.up();
  expect(said).toMatchObject([{ type: 'furnishMove', id: 'c1', x: 1 }]);
});

it('empties the hand for the list that has its piece, and for no answer to an earlier one', () => {
  const { home, tell } = openHome({ level: 2, room: {}, furniture: [] });
  const piece = (id: string, itemId: string, x: number, z: number) => ({ id, itemId, x, z, rot: 0 });
  // Turning the held piece makes the home name it; with an empty hand there is no message.
  const inHand = () => tell({ rotate: 'hold' }).map(({ itemId }) => itemId);
  const [first, second] = [piece('c1', 'chair', 2, 0), piece('c2', 'chair', 0, 0)];
  const table = piece('t1', 'table', -1, 0.5);
  tell({ on: true, hold: 'chair' });
  home.hands.tap(above(2, 0));
  // The player takes the next chair, then a table, before the first answer comes.
  tell({ hold: 'chair' });
  home.hands.tap(above(0, 0));
  tell({ items: [first] });
  // The list answers the tap at 2. The chair in the hand is the one tapped down at 0, so it has to
  // wait for a list with c2.
  expect(inHand()).toEqual(['chair']);
  tell({ hold: 'table' });
  tell({ items: [first, second] });
  expect([inHand(), home.furnished().holding]).toEqual([['table'], true]);
  tell({ items: [first, second, table] });
  // A list with a table in it is enough to empty the hand, even though this table was never tapped
  // down.
  expect([inHand(), home.furnished().holding]).toEqual([[], false]);
});

it('leaves moved pieces where they are when the answer to an earlier change comes', () => {
  const at = (x1: number, x2: number, rot = 0) => [
    { ...chair(x1, 0), rot },
    { ...chair(x2, 0), id: 'c2' },
  ];
  const { home, tell } = openHome({ level: 2, furniture: at(-0.5, 1) });
  const move = (from: number, to: number) => {
    home.hands.down(above(from, 0));
    home.hands.move(above(to, 0));
    home.hands.up();
  };
  const places = () => home.obstacles().map(({ id, x }) => [id, x]);
  tell({ on: true });
  move(-0.5, 0);
  move(0, 0.25);
  move(1, 2);
  // This answers the move to 0. By now c1 has gone on to 0.25 and c2 to 2, both without an answer,
  // so neither follows the list back.
  tell({ items: at(0, 1) });
  expect(places()).toEqual([
    ['c1', 0.25],
    ['c2', 2],
  ]);
  tell({ remove: 'c2' });
  // Grants 0.25 but still has c2, whose removal is not answered yet. The piece must not reappear
  // for that.
  tell({ items: at(0.25, 1) });
  expect(places()).toEqual([['c1', 0.25]]);
  // The same list once more may be the network's doing: it only says no to the rest when nothing follows.
  const clock = vi.spyOn(performance, 'now');
  const wait = (ms: number) => {
    const now = performance.now() + ms;
    // From the first wait on, the clock stands still between calls. The frame after the jump lets
    // the home notice that time has passed.
    clock.mockReturnValue(now);
    home.update({ t: 0, dt: 0.1 }, { camera: new PerspectiveCamera(), width: 0, height: 0 });
  };
  tell({ items: at(0.25, 1) });
  wait(2000);
  expect(places()).toEqual([['c1', 0.25]]);
  // Now 4.5 s have gone by since the repeated list with no further news, so the removal counts as
  // refused and c2 is back at 1.
  wait(2500);
  clock.mockRestore();
  expect(places()).toEqual([
    ['c1', 0.25],
    ['c2', 1],
  ]);
  move(1, 2);
  // The place 1.5 is neither where c2 was nor where the finger put it, so it is news from the host
  // and wins over the open move.
  tell({ items: at(0.25, 1.5) });
  expect(places()[1]).toEqual(['c2', 1.5]);
});

it('knows which change a no means, whenever and however often it comes', () => {
  const clock = vi.spyOn(performance, 'now');
  const open = () => {
    const { home, tell } = openHome({ level: 2, furniture: [chair(-1, 1)] });
    const wait = (ms: number) => {
      const now = performance.now() + ms;
      clock.mockReturnValue(now);
      home.update({ t: 0, dt: 0.1 }, { camera: new PerspectiveCamera(), width: 0, height: 0 });
    };
    const move = (from: number, to: number) => {
      home.hands.down(above(from, 1));
      home.hands.move(above(to, 1));
      home.hands.up();
    };
    tell({ on: true });
    return { tell, wait, move, x: () => home.obstacles()[0]!.x };
  };
  // The phone has slept.
  const late = open();
  // An open move does not lapse with time: a no that names the chair a minute later still takes it
  // from 1 to -1.
  late.move(-1, 1);
  late.wait(60_000);
  late.tell({ cancel: 'c1' });
  expect(late.x()).toBe(-1);

  // The host sends its list now and then, and says no with it, too.
  const lists = open();
  lists.tell({ items: [chair(-1, 1)] });
  lists.wait(100);
  lists.move(-1, 1);
  // The silence before the repeated list does not count. Two seconds after that list, five after
  // the move, the chair is still at 1; 4.1 seconds after the list it is back at -1.
  lists.wait(3000);
  lists.tell({ items: [chair(-1, 1)] });
  lists.wait(2000);
  expect(lists.x()).toBe(1);
  lists.wait(2100);
  expect(lists.x()).toBe(-1);

  const twice = open();
  twice.tell({ remove: 'gone' });
  twice.move(-1, 1);
  twice.move(1, 1.5);
  // Its place means the first move, to 1, and not the later one to 1.5. The second copy finds that
  // move settled and must leave the later one alone. Once that is refused too, the chair goes to
  // -1, as 1 was never granted.
  const no = { cancel: 'c1', at: { x: 1, z: 1, rot: 0 } };
  twice.tell(no);
  twice.tell(no);
  expect(twice.x()).toBe(1.5);
  twice.tell({ cancel: true });
  expect(twice.x()).toBe(-1);

  // Back where it was: the list that grants it has nothing new.
  const back = open();
  // The no settles the move to 1, and the list settles the way back although it shows the same -1
  // as before. The last no is then about the third move alone and undoes it.
  back.move(-1, 1);
  back.move(1, -1);
  back.tell({ cancel: 'c1' });
  back.tell({ items: [chair(-1, 1)] });
  back.move(-1, 1);
  back.tell({ cancel: 'c1' });
  expect(back.x()).toBe(-1);
  clock.mockRestore();
});

it('keeps what it cannot show on the list of an old home, and shows what is only named', () => {
  const names = ['furniture_wood_table', 'furniture_flower_pot'];
  const far = { itemId: 'sofa', roomSlot: 17, rotation: 90 };
  // The sofa's slot 17 cannot be shown in this home, so it is missing from the obstacles, yet it
  // has to survive in each list that goes back to the host.
  const { home, said, tell } = openHome({ level: 2, furniture: [...names, far] });
  const ids = () => home.obstacles().map(({ id }) => id);
  expect(ids()).toEqual(['table', 'flower_pot']);
  tell({ on: true, hold: 'chair' });
  home.hands.tap(above(1.28, 0.38));
  // Bare names turn into entries with an itemId, the sofa stays as it was, and the new chair comes
  // last. Removing slot 7 therefore leaves the first three.
  const list = [...names.map((itemId) => ({ itemId })), far, { itemId: 'chair', roomSlot: 7, rotation: 0 }];
  expect(said.at(-1)).toEqual({ type: 'furnishChanged', items: list });
  tell({ on: false });
  // The named pieces were away during furnishing. They come before the placed one, whose id is its
  // slot behind an s.
  expect(ids()).toEqual(['table', 'flower_pot', 's7']);
  expect(tell({ items: list, remove: 7 })).toEqual([{ type: 'furnishChanged', items: list.slice(0, 3) }]);
});

it.each([1, 2, 3, 4])('finds room for what a list only names in a home of level %i', (level) => {
  const names = ['wood_table', 'wood_chair', 'wood_cabinet', 'sofa', 'copper_lamp', 'flower_pot'];
  const altar = { itemId: 'thai_shrine', roomSlot: 1, rotation: 0 };
  const { home, built } = openHome({ level, furniture: [...names, altar] });
  const pieces = home.obstacles();
  // The manor has cabinets of its own.
  expect(pieces).toHaveLength(level < 4 ? 6 : 5);
  // The altar is not among the obstacles, so its ground is added by hand around the place of the
  // house's shrine.
  const { x, z } = built.props.find(({ id }) => id === 'shrine')!.object.position;
  const shrine = { id: 'shrine', x, z, w: 1.6, d: 0.7, rot: 0 };
  const things = [...pieces, shrine, ...layoutFor(level).fixed.filter(({ rug }) => !rug)];
  // The pieces come first in things and in the same order, so slicing from i + 1 compares each
  // pair once and no piece with itself. Fixed things are not compared with each other, and a piece
  // on a rug is no clash.
  const meet = pieces.flatMap((one, i) => things.slice(i + 1).filter((other) => overlap(one, other)));
  expect(meet).toEqual([]);
});

it('leaves what the player has put on places since when a list comes late', () => {
  const { home, said, tell } = openHome({ level: 2, furniture: [] });
  const put = (itemId: string, x: number, z: number) => {
    tell({ on: true, hold: itemId });
    home.hands.tap(above(x, z));
    return said.at(-1)!.items as object[];
  };
  const ids = () => home.furnished().items!.map(({ itemId }) => itemId);
  const first = put('chair', 1.28, 0.38);
  put('sofa', 2.23, 0.38);
  tell({ items: first });
  expect(ids()).toEqual(['chair', 'sofa']);
  // Once more, it is the host's no to the second.
  tell({ items: first });
  // On numbered places the repeated list works at once, whereas with free places it takes a wait
  // without further news.
  expect(ids()).toEqual(['chair']);
});

it.each([
  ['that never had a list', undefined, 2],
  ['that was emptied', [], 0],
])('furnishes a home %s', (_, furniture, pieces) => {
  // An empty list is truthy and is passed on, so the home starts bare. Undefined leaves the field
  // out, and the home shows its own two pieces.
  const { home, tell } = openHome({ level: 2, ...(furniture && { furniture }) });
  expect(home.obstacles()).toHaveLength(pieces);
  // What the player takes out again does not bring the first furniture back.
  tell({ on: true, hold: 'chair' });
  home.hands.tap(above(1.28, 0.38));
  tell({ remove: 7 });
  tell({ on: false });
  expect(home.obstacles()).toEqual([]);
});

it('turns the piece of the floor that is meant, whatever its id is', () => {
  const yard = {
    room: null,
    items: [1, 7].map((id) => ({ id, itemId: 'furniture_yard_bench', x: id / 2 - 2, z: 0 })),
  };
  const { tell } = openHome({ level: 2, furniture: [{ ...chair(1, 0), id: '1' }], yard });
  tell({ on: true });
  // The ids 1 and '1' count as the same, and without an area the house is asked first. So 1 turns
  // the chair, '1' with the yard's area turns a bench, and 7, which the house does not know, turns
  // the other bench.
  const turned = (command: object) => tell(command as Record<string, unknown>).map(({ id, itemId }) => [id, itemId]);
  expect(turned({ rotate: 1 })).toEqual([['1', 'furniture_chair']]);
  expect(turned({ rotate: '1', area: 'yard' })).toEqual([[1, 'furniture_yard_bench']]);
  expect(turned({ rotate: 7 })).toEqual([[7, 'furniture_yard_bench']]);
});

/** What a camera sees first on its way to a point. */
function seenBetween(scene: Scene, eye: Vector3, point: Vector3): Object3D | undefined {
  // The ray ends at the point, so what lies behind it does not count. Hidden objects are left out,
  // and so is what is transparent with an opacity of 0.5 or less, since one can look through it.
  const way = point.clone().sub(eye);
  const ray = new Raycaster(eye, way.clone().normalize(), 0, way.length());
  const drawn: Object3D[] = [];
  scene.traverseVisible((object) => void ((object as Mesh).isMesh && drawn.push(object)));
  return ray.intersectObjects(drawn, false).find(({ object }) => {
    const { transparent, opacity } = (object as Mesh).material as Material;
    return !transparent || opacity > 0.5;
  })?.object;
}

it('shows a pet in its yard to a camera that looks out of the house', () => {
  const { home, scene } = openHome({ level: 3, room: {} });
  const camera = new PerspectiveCamera();
  const [eye, pet] = [new Vector3(2, 0.8, 2.6), new Vector3(2, 0.4, 4)];
  camera.position.copy(eye);
  const look = (more = {}) => {
    // Two seconds of frames, so that a change which takes time is over before the look.
    for (let i = 0; i < 60; i++) home.update({ t: i / 30, dt: 1 / 30 }, { camera, width: 0, height: 0, ...more });
    return seenBetween(scene, eye, pet);
  };
  // The line runs from z 2.6 to z 4 both times. With the pet indoors something blocks it; with the
  // pet at its far end it has to be clear.
  expect(look({ pet: new Vector3(0, 0, 1) })).toBeDefined();
  expect(look({ pet })).toBeUndefined();
});

it.each([2, 3, 4])('looks over the fence of level %i at a pet in its yard', (level) => {
  const { home, scene, finish } = openHome({ level, room: {} });
  finish();
  // The pet is 1 m inside the yard's far end. The camera starts 2.2 m further out, so 1.2 m beyond
  // that end and 0.5 m high, where something blocks the view.
  const pet = new Vector3(1.2, 0, home.D / 2 + home.yard - 1);
  const face = pet.clone().setY(0.4);
  const camera = new PerspectiveCamera();
  camera.position.copy(face).add(new Vector3(0, 0.1, 2.2));
  camera.lookAt(face);
  expect(seenBetween(scene, camera.position, face)).toBeDefined();
  lookOver(home, pet, camera, 2.2);
  expect(seenBetween(scene, camera.position, face)).toBeUndefined();
  // project() uses the inverse of the camera's world matrix, which has to match its new position.
  // A result near 0, 0 is the middle of the picture.
  camera.updateMatrixWorld();
  const { x, y } = face.project(camera);
  expect(Math.hypot(x, y)).toBeLessThan(0.01);
});

it('moves the held piece to the floor under the finger, however near a piece of the yard is', () => {
  const yard = { room: null, items: [{ id: 'y1', itemId: 'furniture_yard_sala', x: -2.75, z: -0.25 }] };
  const { home, scene, said, tell } = openHome({ level: 3, room: {}, yard });
  tell({ on: true, hold: 'flower_pot' });
  const eye = new Vector3(-2.75, 5, 15);
  const camera = new PerspectiveCamera();
  for (let i = 0; i < 60; i++) {
    // Set again before each frame, since update() lifts the camera while furniture is being
    // placed.
    camera.position.copy(eye);
    home.update({ t: i / 30, dt: 1 / 30 }, { camera, width: 0, height: 0 });
  }
  scene.updateMatrixWorld(true);
  const floor = Array.from({ length: 100 }, (_, i) => new Vector3(-2.75, 0.03, 2.7 - 0.05 * i));
  // The points run from z 2.7 back to -2.25. The first one in plain sight is where the finger
  // passes closest to the yard's piece, and it must still count as floor of the house, hence no
  // area in the message.
  const free = floor.find((point) => !seenBetween(scene, eye, point))!;
  said.length = 0;
  home.hands.tap(new Raycaster(eye, free.clone().sub(eye).normalize()));
  expect(said).toMatchObject([{ type: 'furnishPlace', itemId: 'flower_pot' }]);
  expect(said[0]).not.toHaveProperty('area');
});

it('has one altar: the one that the player has placed', () => {
  const altar = { id: 'a1', itemId: 'thai_shrine', x: 0.5, z: -1.5, rot: 0 };
  const { home, said, props } = openHome({ level: 1, furniture: [altar] });
  expect(props()).not.toContain('shrine');
  // Outside of furnishing, a touch on a placed altar starts worship and gives no furnishTap.
  expect(home.hands.pick(above(0.5, -1.5), Number.POSITIVE_INFINITY)).toBe(true);
  expect(said).toEqual([{ type: 'worship' }]);
  // One that stood at the wall makes room for it.
  const old = openHome({ level: 1, furniture: ['thai_shrine'] });
  const atWall = () => seenBetween(old.scene, new Vector3(0, 1, 1), new Vector3(0, 1, -1.9)) !== undefined;
  expect([old.props().includes('shrine'), atWall()]).toEqual([true, true]);
  old.tell({ on: true, items: [{ ...altar, x: 1.5 }] });
  expect([old.props().includes('shrine'), atWall()]).toEqual([false, false]);
});

it('shows a bed and an altar on numbered places in the house, as soon as furnishing ends', () => {
  const { home, tell, built } = openHome({ level: 1, furniture: [] });
  /** How high the house's own piece is; 0 without one. */
  const height = (id: string) => built.props.find((one) => one.id === id)?.place.bounds.max.y ?? 0;
  // Told apart by height alone: a bed is higher than 0.4 and a mat is not, and a shrine is higher
  // than 1.
  const shown = () => [height('bed') > 0.4 ? 'bed' : 'mat', height('shrine') > 1];
  const put = (itemId: string, x: number, z: number) => {
    tell({ on: true, hold: itemId });
    home.hands.tap(above(x, z));
  };
  put('wood_bed', 1.08, -0.12);
  put('thai_shrine', 1.98, -0.12);
  // The house hears what the player owns on numbered places only when furnishing is off, so
  // neither piece shows yet.
  expect(shown()).toEqual(['mat', false]);
  tell({ on: false });
  expect(shown()).toEqual(['bed', true]);
  // Mat and bed share one id, so the bed has to replace the entry and not join it.
  expect(built.props.filter(({ id }) => id === 'bed')).toHaveLength(1);
  // Once they stand freely, the house has none beside them.
  tell({ items: [{ id: 'b', itemId: 'wood_bed', x: 1, z: 0.5, rot: 0 }] });
  expect(shown()).toEqual(['mat', false]);
});

it('has room in the yard of a hut for every outdoor piece', () => {
  const { tell } = openHome({ level: 1, room: {} });
  const places = ['sala', 'spirit_house', 'clothesline', 'garden', 'field', 'orchard', 'lily_pond', 'stone_path'];
  const things = ['swing', 'bench', 'pet_bed', 'lamp', 'flower_stand', 'flower_bed', 'fruit_tree'];
  tell({ on: true });
  // Each hold takes the place of the one before and nothing is put down, so each piece has the
  // empty yard to itself.
  for (const name of [...places, ...things])
    expect(tell({ hold: `furniture_yard_${name}` }), name).toMatchObject([{ area: 'yard', ok: true }]);
});

it('shows the room from every side, and closed walls from within', () => {
  const { home, scene } = openHome({ level: 2 });
  const camera = new PerspectiveCamera();
  const look = (from: Vec3) => {
    camera.position.set(...from);
    for (let i = 0; i < 60; i++) home.update({ t: i / 30, dt: 1 / 30 }, { camera, width: 0, height: 0 });
    return (to: Vec3) => seenBetween(scene, camera.position, new Vector3(...to));
  };
  // From these five places the middle of the room must be in plain sight; the last looks down from
  // almost straight above, so the roof has to give way as well.
  const outside: Vec3[] = [
    [0, 7, 12],
    [9, 2, 0.3],
    [-9, 2, 0.3],
    [0.2, 2, -9],
    [0, 12, 0.1],
  ];
  for (const eye of outside) expect(look(eye)([0, 1.2, 0]), `from ${eye}`).toBeUndefined();
  // From within, each line leads out through a wall or the ceiling and has to meet something on
  // its way.
  const inside = look([0.3, 1.6, 0.4]);
  const beyond: Vec3[] = [
    [0.3, 1.6, -4],
    [5, 1.6, 0.4],
    [-5, 1.6, 0.4],
    [1.6, 1.6, 4],
    [0.3, 5, 0.4],
  ];
  for (const point of beyond) expect(inside(point), `towards ${point}`).toBeDefined();
});

// The number is the expected width of the house. A list with slots but no level gets a home that
// has the slot, and an error code is reported; bare names give the hut without one.
it.each([
  ['the level that holds the slots in use', { furniture: [{ itemId: 'chair', roomSlot: 7 }] }, 7, ['FURNISH_NO_LEVEL']],
  ['a hut for a list of names', { furniture: ['chair'] }, 5.6, []],
  ['the largest for any higher level', { level: 9 }, 10, []],
  ['no endless yard', { level: 1, yard: { room: { W: 1e9, D: 'x' }, items: [] } }, 5.6, []],
])('builds %s', (_, spec, W, codes) => {
  const { home, errors } = openHome(spec);
  expect([home.W, errors]).toEqual([W, codes]);
  // Checked for each row, but it matters for the one whose yard is 1e9 wide and has a depth that
  // is no number.
  expect(home.yard).toBeLessThan(41);
});
