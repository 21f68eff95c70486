/*
 * Checks ships by their numbers: marks of guns and masts, pieces baked apart, height in the water,
 * damage, and names that must be refused. One kit in full detail feeds both the navy and the older
 * builder, and `bakeShip` turns their models into corners that can be counted or compared. Whole
 * shapes come from `shipShape`, which keeps one per kind, detail and state.
 */
import { Box3, type Group, type Mesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createWarKit } from '../model-kit.ts';
import { createNavyShips, NAVY_KINDS } from './navy.ts';
import { createShips, OLDER_KINDS, type OlderKind } from './older.ts';
import { bakeShip, type ShipKind, shipShape } from './shapes.ts';

const kit = createWarKit({ low: false });
const navy = createNavyShips(kit);
const older = createShips(kit);

test('guns and masts are where the marks say, and the commander stands in nobody’s way', () => {
  const counts = NAVY_KINDS.map((kind) => {
    const { guns, masts, bow } = navy.ship(kind).userData;
    for (const { p, dir, heavy } of guns) {
      expect(dir[1]).toBe(0);
      expect(Math.hypot(...dir)).toBeCloseTo(1);
      const muzzle = new Vector3(...p);
      // Distance from the commander to the muzzle along the line of fire; negative when the
      // commander stands ahead of the muzzle.
      const behind = muzzle
        .clone()
        .sub(new Vector3(...bow))
        .dot(new Vector3(...dir));
      const aside = new Vector3(...bow)
        .addScaledVector(new Vector3(...dir), behind)
        .sub(muzzle)
        .setY(0);
      const barrel = heavy ? 1.6 : 0.85;
      // Only guns that point mostly to the bow count. Beside the barrel or ahead of the muzzle,
      // the commander must keep more than 0.2 from the line of fire, measured level.
      if (dir[2] > 0.5 && behind < barrel) expect(aside.length()).toBeGreaterThan(0.2);
    }
    return [kind, guns.length, guns.filter(({ heavy }) => heavy).length, masts.length];
  });
  // Kind, guns, heavy guns, masts, in the order of `NAVY_KINDS`. The warship's 21 are two sides of
  // 5 + 5 ports and one gun on deck.
  expect(counts).toEqual([
    ['skiff', 1, 0, 1],
    ['ballista_ship', 7, 1, 1],
    ['warship', 21, 0, 2],
    ['flagship', 37, 1, 3],
  ]);
});

const corners = (model: Group, take?: (piece: Mesh) => boolean) => bakeShip(model, take).getAttribute('position').count;

test('sails, masts and oars can be drawn apart from the hull', () => {
  const flagship = navy.ship('flagship');
  const part = (idx: number, kind: string) =>
    corners(flagship, ({ userData: { mastPart } }) => mastPart?.idx === idx && mastPart.kind === kind);
  const apart = [0, 1, 2].flatMap((idx) => [part(idx, 'pole'), part(idx, 'rig')]);
  expect(Math.min(...apart)).toBeGreaterThan(0);
  const hull = corners(flagship, ({ userData }) => !userData.mastPart);
  // Six mast parts and the rest must add up to the whole, so a piece with another `idx` or `kind`
  // would show up as missing.
  expect(apart.reduce((sum, count) => sum + count, hull)).toBe(corners(flagship));

  const skiff = navy.ship('skiff');
  const oars = (side: number) => corners(skiff, ({ userData }) => userData.oar === side);
  expect(oars(-1)).toBeGreaterThan(0);
  expect(oars(-1)).toBe(oars(1));
});

test.each<ShipKind>([...NAVY_KINDS, ...OLDER_KINDS])(
  'a %s floats, suffers and sinks in the same way each time',
  (kind) => {
    const shape = shipShape(kind, false);
    expect(shipShape(kind, false)).toBe(shape);
    const { min, max } = new Box3().setFromArray(shape.getAttribute('position').array);
    expect(min.y).toBeLessThan(-0.05);
    expect(max.y).toBeGreaterThan(1);
    // The bow may reach at most 0.7 less far than the stern: with the stern at -3, it must pass
    // 2.3.
    expect(max.z).toBeGreaterThan(-min.z - 0.7);
    expect(shipShape(kind, true).index!.count).toBeLessThan(0.75 * shape.index!.count);

    const build = (state: 'damaged' | 'broken') =>
      NAVY_KINDS.includes(kind as never) ? navy.ship(kind as never, state) : older.ship(kind as OlderKind, state);
    for (const state of ['damaged', 'broken'] as const) {
      // Bakes two models directly, since `shipShape` would return one shared object and prove
      // nothing about repeated builds.
      const [one, two] = [bakeShip(build(state)), bakeShip(build(state))];
      expect(one.getAttribute('position').array).toEqual(two.getAttribute('position').array);
      expect(one.getAttribute('color').array).not.toEqual(shape.getAttribute('color').array);
    }
    expect(build('broken').rotation.z).toBeCloseTo(0.3);
  },
);

test('words that name no ship build none', () => {
  expect(() => navy.ship('constructor' as never)).toThrow('constructor');
  expect(() => older.ship('skiff' as never)).toThrow('skiff');
});
