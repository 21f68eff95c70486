import { type BufferGeometry, DoubleSide, type Group, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { PART } from '../builder.ts';
import { createWarKit } from '../model-kit.ts';
import { isPlaceholder, SENT_TEAM } from '../skins/looks.ts';
import { elephantGeo } from './elephant.ts';
import { generalGeo } from './general.ts';
import { SOLDIER_KINDS, soldierKind } from './kinds.ts';
import { impostorTroop, miniTroop } from './mini-troops.ts';
import { mountShape } from './mounts.ts';
import { createTroops } from './plain-troops.ts';
import { troopShape } from './troops.ts';

const TEAM = 0x2a5a9a;
const faces = (shape: BufferGeometry) => shape.index!.count / 3;
const facesOf = (model: Group) => model.children.reduce((sum, mesh) => sum + faces((mesh as Mesh).geometry), 0);

/** Which parts a shape has, and the highest corner of its legs. */
function partsOf(shape: BufferGeometry) {
  const part = shape.getAttribute('aPart');
  const place = shape.getAttribute('position');
  const parts = new Set<number>();
  let hip = 0;
  for (let i = 0; i < part.count; i++) {
    parts.add(part.getX(i));
    if (part.getX(i) === PART.legA || part.getX(i) === PART.legB) hip = Math.max(hip, place.getY(i));
  }
  return { parts, hip };
}

test('soldiers of every kind, level and detail stand on the ground and can walk, fight and flutter', () => {
  const capeFrom = { infantry: 2, archer: 3, engineer: 3 };
  const hips = { cavalry_horse: 1.0, cavalry_elephant: 0.85 };
  for (const kind of SOLDIER_KINDS)
    for (const lod of [0, 1])
      for (const lv of [1, 2, 3]) {
        const shape = troopShape(kind, lod, lv, TEAM);
        const { parts, hip } = partsOf(shape);
        const name = `${kind} ${lod} ${lv}`;
        expect(shape.boundingBox!.min.y, name).toBeGreaterThan(-0.02);
        expect([...parts], name).toEqual(expect.arrayContaining([PART.weapon, PART.legA, PART.legB]));
        // Mounts stride by the height of their own hips, whoever rides them.
        expect(hip, name).toBeCloseTo(hips[kind as keyof typeof hips] ?? 0.09, 1);
        const cape = capeFrom[kind as keyof typeof capeFrom];
        // A plume counts as cloth too, but only near soldiers of level 2 wear one.
        if (cape && (lod === 1 || lv !== 2)) expect(parts.has(PART.cloth), name).toBe(lv >= cape);
        if (cape && lod === 1) expect(faces(shape), name).toBeLessThan(440);
      }
});

/** How much of what one sees of a shape, from above and along z, has the legion's colour. */
function dyed(shape: BufferGeometry, side: number): number {
  const { position, color } = shape.attributes;
  const index = shape.index!;
  const [a, b, c] = [new Vector3(), new Vector3(), new Vector3()];
  const seen = [0, 0];
  for (let i = 0; i < index.count; i += 3) {
    const corner = index.getX(i);
    a.fromBufferAttribute(position!, corner);
    b.fromBufferAttribute(position!, index.getX(i + 1)).sub(a);
    c.fromBufferAttribute(position!, index.getX(i + 2)).sub(a);
    const { y, z } = b.cross(c);
    seen[isPlaceholder(color!, corner, SENT_TEAM) ? 1 : 0]! += Math.max(0, y + side * z);
  }
  return seen[1]! / (seen[0]! + seen[1]!);
}

test('friend and foe can be told apart, from behind and from the front', () => {
  for (const kind of SOLDIER_KINDS)
    for (const lod of [0, 1])
      for (const lv of [1, 2, 3])
        for (const side of [-1, 1])
          expect(dyed(troopShape(kind, lod, lv, SENT_TEAM), side), `${kind} ${lod} ${lv} ${side}`).toBeGreaterThan(
            0.08,
          );
});

test('a shape is made once for each team', () => {
  expect(troopShape('archer', 1, 2, TEAM)).toBe(troopShape('archer', 1, 2, TEAM));
  expect(troopShape('archer', 1, 2, TEAM)).not.toBe(troopShape('archer', 1, 2, 0xb0402a));
});

test('unknown words fight as infantry', () => {
  const words = ['archer', 'dragon', 'constructor', '', 7, undefined];
  expect(words.map(soldierKind)).toEqual(['archer', ...Array(5).fill('infantry')]);
});

test('a general is a large soldier with a sword, a shield and a cape', () => {
  const general = generalGeo(TEAM);
  const { parts, hip } = partsOf(general);
  expect([...parts].sort()).toEqual([0, PART.weapon, PART.shield, PART.legA, PART.legB, PART.cloth]);
  expect(hip).toBeCloseTo(1.3 * partsOf(troopShape('infantry', 0, 3, TEAM)).hip);
});

test('young animals are small with large heads, at either detail', () => {
  for (const kind of ['horse', 'elephant']) {
    const foal = mountShape(kind, 'foal');
    const grown = mountShape(kind, 'plain', 3, TEAM, 1);
    const [small, large] = [foal.boundingBox!, grown.boundingBox!];
    const size = (small.max.y - small.min.y) / (large.max.y - large.min.y);
    expect(size, kind).toBeGreaterThan(0.6);
    expect(size, kind).toBeLessThan(0.85);
    expect(faces(mountShape(kind, 'foal', 3, TEAM, 1)), kind).toBe(faces(foal));
    expect(foal.getAttribute('aPhase').count, kind).toBe(foal.getAttribute('position').count);
  }
});

test('the tail of a horse grows out of its rump, near and far', () => {
  const solid = new MeshBasicMaterial({ side: DoubleSide });
  for (const lod of [0, 1]) {
    const horse = troopShape('cavalry_horse', lod, 1, TEAM);
    const [place, part] = [horse.getAttribute('position'), horse.getAttribute('aPart')];
    const root = new Vector3(0, 0, -9);
    for (let i = 0; i < place.count; i++) {
      const [tail, z] = [part.getX(i) === PART.cloth, place.getZ(i)];
      if (tail && z < -0.3 && z > root.z) root.fromBufferAttribute(place, i);
    }
    const body = horse.clone().setIndex([...horse.index!.array].filter((i) => part.getX(i) === 0));
    const coat = new Raycaster(root, new Vector3(0, 0, -1)).intersectObject(new Mesh(body, solid));
    expect(coat.length, `${lod}`).toBeGreaterThan(0);
  }
});

test('an elephant without a saddle carries nobody', () => {
  const wild = elephantGeo(0, 3, TEAM, { tack: false });
  expect(partsOf(wild).parts.has(PART.weapon)).toBe(false);
  expect(faces(elephantGeo(0, 3, TEAM, { tack: false, riders: false }))).toBe(faces(wild));
  expect(partsOf(mountShape('elephant', 'war')).parts.has(PART.weapon)).toBe(false);
});

test('small troops have few faces', () => {
  for (const [kind, mini, impostor] of [
    ['infantry', 102, 52],
    ['archer', 90, 52],
    ['engineer', 90, 52],
    ['cavalry_horse', 242, 40],
    ['cavalry_elephant', 294, 40],
  ] as const) {
    expect(facesOf(miniTroop(kind, 3)), kind).toBe(mini);
    expect(facesOf(impostorTroop(kind, 3)), kind).toBe(impostor);
  }
  expect(facesOf(miniTroop('cavalry_elephant'))).toBe(282);
});

test('plain troops take any level, and leave out small parts where there are crowds', () => {
  const { troop } = createTroops(createWarKit({ low: true }));
  const count = (...words: Parameters<typeof troop>) => facesOf(troop(...words));
  expect(count('infantry', 2.5)).toBe(count('infantry', 3));
  expect(count('infantry', 0)).toBe(count('infantry'));
  expect(count('infantry', 9)).toBe(count('infantry', 3));
  for (const kind of SOLDIER_KINDS) expect(count(kind, 3, true), kind).toBeLessThan(count(kind, 3));
  expect(count('infantry', 1, true)).toBeLessThan(count('infantry', 1));
  expect(count('infantry', 2, true)).toBe(count('infantry', 2));
});
