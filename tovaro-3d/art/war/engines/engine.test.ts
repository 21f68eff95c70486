/*
 * Checks finished engine models from outside: which parts can move, how damage tilts and lowers
 * the striking part, and that the banner keeps its colour in a fire. The tests build real models
 * through `engineModel` and read the scene graph or the vertex data, so they depend on the order
 * in which children are added.
 */
import type { Mesh, Object3D } from 'three';
import { expect, test } from 'vitest';
import { linearRgb } from '../../../core/outside.ts';
import { cellOf } from '../atlas-cells.ts';
import type { LookState } from '../model-kit.ts';
import { SENT_TEAM } from '../skins/looks.ts';
import { engineModel } from './engine.ts';
import type { EngineKind } from './kinds.ts';

const KINDS = ['catapult', 'ram', 'ladder', 'tower_cart', 'cannon'] as const;
const parts = (engine: Object3D) => engine.children.map(({ userData }) => userData.part).filter(Boolean);

test.each<[EngineKind, LookState, string[]]>([
  ['catapult', 'ok', ['arm', 'w0', 'w1', 'w2', 'w3']],
  ['catapult', 'damaged', ['arm', 'w0', 'w1', 'w2']],
  ['catapult', 'broken', ['arm', 'w0', 'w1']],
  ['ram', 'ok', ['ram', 'w0', 'w1', 'w2', 'w3', 'w4', 'w5']],
  ['tower_cart', 'ok', ['w0', 'w1', 'w2', 'w3']],
  ['cannon', 'damaged', ['gun', 'w0']],
])('a %s that is %s moves %j', (kind, state, expected) => {
  // Wheels are numbered as they are kept, so w0 is the first one still standing: a damaged
  // catapult loses one of four and ends at w2.
  expect(parts(engineModel(kind, 2, state, { wheelParts: true }))).toEqual(expected);
  // Without `wheelParts` the wheels merge into the body, which leaves the striking part alone, or
  // nothing for the tower cart, whose list starts with w0.
  expect(parts(engineModel(kind, 2, state))).toEqual(expected.slice(0, 1).filter((name) => name !== 'w0'));
});

test('what strikes sags around its pivot', () => {
  // The striking part is added before the body, hence child 0.
  const arm = (state: LookState) => engineModel('catapult', 1, state).children[0]!;
  expect(arm('damaged').rotation.toArray().slice(0, 3)).toEqual([-0.55, 0, 0.12]);
  // A broken engine keeps 0.55 of the pivot's height: 1.62 * 0.55 = 0.891.
  expect(arm('broken').position.y).toBeCloseTo(0.891);
});

test('no fire changes the colour that stands for any legion', () => {
  const [left, bottom] = cellOf('cloth');
  const team = linearRgb(SENT_TEAM);
  let corners = 0;
  for (const kind of KINDS)
    for (const state of ['damaged', 'broken'] as const)
      for (const level of [2, 3]) {
        const engine = engineModel(kind, level, state, { team: SENT_TEAM, low: true });
        const { attributes } = (engine.getObjectByName('body') as Mesh).geometry;
        const { uv, color } = attributes;
        for (let i = 0; i < uv!.count; i++) {
          // A vertex counts as cloth when its uv lies strictly within 0.25 of the cell's lower
          // left corner on both axes.
          const inside = [uv!.getX(i) - left, uv!.getY(i) - bottom].every((at) => at > 0 && at < 0.25);
          if (!inside) continue;
          corners++;
          for (const [c, value] of team.entries()) expect(color!.getComponent(i, c)).toBeCloseTo(value, 3);
        }
      }
  // Without this count the test would also pass if no vertex had matched.
  expect(corners).toBeGreaterThan(100);
});
