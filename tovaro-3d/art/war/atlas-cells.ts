/** Where each material of soldiers, mounts and engines lies in their common picture. */

import { BufferAttribute, BufferGeometry } from 'three';

/** The regions in the order of their cells, four to a row from the top. */
export const REGIONS = [
  'fur',
  'cloth',
  'gold',
  'metal',
  'wood',
  'eye',
  'hide',
  'capar',
  'ivory',
  'rope',
  'leather',
  'bronze',
  'gem',
  'rattan',
  'cape',
  'carve',
] as const;

export type Region = (typeof REGIONS)[number];

/** The part of a cell that shapes are fitted into, so that filtering never reaches its neighbours. */
const WINDOW = 0.24;
const EDGE = 0.005;

/** The lower left corner of a region's cell in texture space. */
export function cellOf(region: Region): readonly [number, number] {
  const index = REGIONS.indexOf(region);
  return [(index % 4) / 4, 1 - (Math.floor(index / 4) + 1) / 4];
}

const known = new WeakMap<BufferGeometry, Map<string, BufferGeometry>>();

/**
 * A copy of a shape whose texture coordinates lie in a region's cell, made once. The region's picture runs `repeat`
 * times along u: faces are cut where it begins anew.
 */
export function inCell(shape: BufferGeometry, region: Region, repeat = 1): BufferGeometry {
  let copies = known.get(shape);
  if (!copies) known.set(shape, (copies = new Map()));
  const key = `${region} ${repeat}`;
  let copy = copies.get(key);
  if (!copy) copies.set(key, (copy = fitted(repeat > 1 ? cutAlong(shape, repeat) : shape, region, repeat)));
  return copy;
}

function fitted(shape: BufferGeometry, region: Region, repeat: number): BufferGeometry {
  const copy = new BufferGeometry();
  copy.setAttribute('position', shape.getAttribute('position'));
  if (!shape.getAttribute('normal')) shape.computeVertexNormals();
  copy.setAttribute('normal', shape.getAttribute('normal'));
  copy.setIndex(shape.index);
  const uv = shape.getAttribute('uv');
  const [left, bottom] = cellOf(region);
  const out = new Float32Array(uv.count * 2);
  for (let i = 0; i < uv.count; i++) {
    const u = repeat > 1 ? uv.getX(i) : clamp01(uv.getX(i));
    out[i * 2] = left + WINDOW * u + EDGE;
    out[i * 2 + 1] = bottom + WINDOW * clamp01(uv.getY(i)) + EDGE;
  }
  copy.setAttribute('uv', new BufferAttribute(out, 2));
  return copy;
}

const clamp01 = (value: number) => Math.max(0, Math.min(1, value));

/** One corner as position, normal and uv. */
type Corner = readonly number[];

/** The shape cut into strips of u, each with coordinates from 0 to 1 of its own. */
function cutAlong(shape: BufferGeometry, strips: number): BufferGeometry {
  if (!shape.getAttribute('normal')) shape.computeVertexNormals();
  const flat = shape.index ? shape.toNonIndexed() : shape;
  const [position, normal, uv] = [flat.getAttribute('position'), flat.getAttribute('normal'), flat.getAttribute('uv')];
  const corner = (i: number): Corner => [
    position.getX(i),
    position.getY(i),
    position.getZ(i),
    normal.getX(i),
    normal.getY(i),
    normal.getZ(i),
    clamp01(uv.getX(i)) * strips,
    uv.getY(i),
  ];
  const places: number[] = [];
  const normals: number[] = [];
  const uvs: number[] = [];
  for (let i = 0; i < position.count; i += 3) {
    const face = [corner(i), corner(i + 1), corner(i + 2)];
    const [a, b, c] = [face[0]![6]!, face[1]![6]!, face[2]![6]!];
    const first = Math.min(strips - 1, Math.floor(Math.min(a, b, c) + 1e-4));
    const last = Math.max(first, Math.ceil(Math.max(a, b, c) - 1e-4) - 1);
    for (let strip = first; strip <= last; strip++) {
      const part = first === last ? face : below(above(face, strip), strip + 1);
      for (let k = 2; k < part.length; k++)
        for (const one of [part[0]!, part[k - 1]!, part[k]!]) {
          places.push(one[0]!, one[1]!, one[2]!);
          normals.push(one[3]!, one[4]!, one[5]!);
          uvs.push(clamp01(one[6]! - strip), one[7]!);
        }
    }
  }
  const result = new BufferGeometry();
  result.setAttribute('position', new BufferAttribute(new Float32Array(places), 3));
  result.setAttribute('normal', new BufferAttribute(new Float32Array(normals), 3));
  result.setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2));
  return result;
}

const above = (face: Corner[], edge: number) => clipped(face, (one) => one[6]! - edge);
const below = (face: Corner[], edge: number) => clipped(face, (one) => edge - one[6]!);

/** What remains of a polygon where `side` is positive. */
function clipped(face: Corner[], side: (corner: Corner) => number): Corner[] {
  return face.flatMap((here, i) => {
    const next = face[(i + 1) % face.length]!;
    const [a, b] = [side(here), side(next)];
    const kept = a >= 0 ? [here] : [];
    if (a * b < 0) kept.push(here.map((value, c) => value + (next[c]! - value) * (a / (a - b))));
    return kept;
  });
}
