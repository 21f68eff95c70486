import type { Mesh } from 'three';
import { expect, test } from 'vitest';
import { linearRgb } from '../../core/outside.ts';
import { Pieces } from '../../core/pieces.ts';
import { Props } from './props.ts';

const GREY = 0x808080;

/** The red of each box that is built, and where the first corner of the last one stands. */
function build(make: (props: Props) => void) {
  const pieces = Pieces.joining(new Map(), undefined, 'YXZ');
  make(new Props(pieces));
  const { position, color } = (pieces.build().children[0] as Mesh).geometry.attributes;
  const reds = Array.from({ length: position!.count / 24 }, (_, i) => color!.getX(24 * i));
  const last = position!.count - 24;
  return { reds, corner: [position!.getX(last), position!.getY(last), position!.getZ(last)] };
}

test('pieces differ a little in colour, in the same way whenever a place is built', () => {
  const row = (props: Props) => {
    for (let i = 0; i < 4; i++) props.box([i, 0, 0], [1, 1, 1], GREY);
  };
  const [red] = linearRgb(GREY);
  const { reds } = build((props) => row(props.seed(7)));
  expect(new Set(reds).size).toBe(4);
  for (const one of reds) expect(Math.abs(one / red - 1)).toBeLessThan(0.061);
  expect(build((props) => row(props.seed(7).frame(3, 3, 1))).reds).toEqual(reds);
  // One that keeps its colour takes its turn all the same.
  const { reds: later } = build((props) => row(props.seed(7).box([0, 0, 0], [1, 1, 1], GREY, 0, 0)));
  expect(later[0]).toBeCloseTo(red, 4);
  expect(later.slice(1, 4)).toEqual(reds.slice(1));
});

test('a piece leans first, and then turns with what it belongs to', () => {
  const { corner } = build((props) =>
    props.frame(10, 0, Math.PI / 2).box([0, 0, 1], [2, 2, 2], GREY, [0, Math.PI / 2, Math.PI / 2]),
  );
  const [x, y, z] = corner as [number, number, number];
  // (1, 1, 1) leans to (-1, 1, 1), turns to (1, 1, 1), stands at (1, 1, 2), and with the frame at (12, 1, -1).
  expect([x, y, z].map(Math.round)).toEqual([12, 1, -1]);
});
