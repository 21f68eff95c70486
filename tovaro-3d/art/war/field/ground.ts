/** What all battlefields are made of: a painted ground, and everything that stands on it as one more mesh. */

import { BufferAttribute, type BufferGeometry, type Group, type Material, Matrix4, Mesh, PlaneGeometry } from 'three';
import { linearRgb } from '../../../core/outside.ts';
import { facetMaterial, Pieces } from '../../../core/pieces.ts';
import { type Extra, Triangles } from '../../../core/triangles.ts';

export interface FieldOptions {
  cols: number;
  rows: number;
  /** Whether a place is defended; every terrain but "field", "sea" and "island". */
  siege?: boolean;
  low?: boolean;
  /** Where the wall stands. */
  wallX?: number;
  wallH?: number;
  seed?: number;
  terrain?: string;
  /** What the armies fight for. */
  capture?: { x: number; z: number; r: number } | null;
  /** The host's isles on the horizon. */
  seaBg?: unknown;
}

export type Rgb = readonly [number, number, number];

export const rgb = (colour: number): Rgb => linearRgb(colour);

export const blend = (from: Rgb, to: Rgb, share: number): Rgb => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
  from[2] + (to[2] - from[2]) * share,
];

/** Height and colour of the ground at a place. */
export type Painter = (x: number, z: number) => readonly [y: number, colour: Rgb];

/** The last row on each side reaches out until the haze has swallowed it. */
export const REACH = 3;

/** Corners that are painted in one go. */
const STRETCH = 1500;

function* surface([width, depth]: Pair, [across, along]: Pair, paint: Painter): Generator<void, BufferGeometry> {
  const plane = new PlaneGeometry(width, depth, across, along).rotateX(-Math.PI / 2);
  const places = plane.getAttribute('position');
  const colours = new Float32Array(places.count * 3);
  for (let i = 0; i < places.count; i++) {
    const [x, z] = [places.getX(i), places.getZ(i)];
    const [y, colour] = paint(x, z);
    const out = (at: number, size: number) => (Math.abs(at) > size / 2 - 0.01 ? REACH * at : at);
    places.setXYZ(i, out(x, width), y, out(z, depth));
    colours.set(colour, 3 * i);
    if (i % STRETCH === STRETCH - 1) yield;
  }
  plane.setAttribute('color', new BufferAttribute(colours, 3));
  return plane;
}

type Pair = readonly [number, number];

interface GroundPlan {
  /** Width and depth. */
  size: Pair;
  segments: Pair;
  paint: Painter;
  material?: Material;
  /** How much of the waves reaches a place. */
  wave?: Extra;
}

export function* layGround(group: Group, { size, segments, paint, material, wave }: GroundPlan): Generator<void, Mesh> {
  const shape = yield* surface(size, segments, paint);
  const triangles = new Triangles(wave && { extra: { aWave: 1 } });
  triangles.add(shape, new Matrix4(), 0xffffff, wave);
  const ground = new Mesh(triangles.geometry(), material ?? facetMaterial);
  ground.userData.ground = true;
  group.add(ground);
  yield;
  return ground;
}

/** Everything that stands on a battlefield, drawn at once. The group's `occluders` are its boxes for the camera. */
export function* addProps(group: Group, build: (p: Pieces) => Generator<void>): Generator<void> {
  const pieces = new Pieces().in(facetMaterial);
  yield* build(pieces);
  group.userData.occluders = pieces.occluders;
  for (const props of pieces.build().children) {
    props.name = 'field:props';
    group.add(props);
  }
}
