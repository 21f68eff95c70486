/** Siege engines on the troops' common picture: a body, the part that strikes, and wheels that may turn. */

import { Box3, Group, Mesh } from 'three';
import { finish } from '../../../core/frame.ts';
import { sootColumn } from '../damage.ts';
import { clampLevel, type LookState } from '../model-kit.ts';
import { atlasMaterial } from '../skins/troop-material.ts';
import { cannon } from './cannon.ts';
import { catapult } from './catapult.ts';
import { EngineBuilder } from './engine-builder.ts';
import { type EngineContext, type Planning, partGroup } from './joinery.ts';
import { type EngineKind, PUSH_POINTS } from './kinds.ts';
import { ladder } from './ladder.ts';
import { ram } from './ram.ts';
import { towerCart } from './tower-cart.ts';

interface EngineOptions {
  low?: boolean;
  /** 0 for near detail. */
  lod?: number;
  /** The banner's colour. */
  team?: number;
  /** Each wheel that stands becomes a part of its own, "w0" to "w5". */
  wheelParts?: boolean;
}

const BUILDERS: Readonly<Record<EngineKind, (c: EngineContext) => Planning>> = {
  catapult,
  ram,
  ladder,
  tower_cart: towerCart,
  cannon,
};

/** An engine that advances towards +z. The geometries belong to the caller, the material to the page. */
export const engineModel = (...args: Parameters<typeof shapeEngine>): Group => finish(shapeEngine(...args));

/** Builds an engine in small portions. */
export function* shapeEngine(
  kind: EngineKind,
  level = 1,
  state: LookState = 'ok',
  options: EngineOptions = {},
): Generator<void, Group> {
  const { low = false, lod = 0, team = 0x2a8a3a, wheelParts = false } = options;
  const lv = clampLevel(level);
  const material = atlasMaterial(low);
  const b = new EngineBuilder(state, 11 + 7 * kind.length + lv);
  const c: EngineContext = { b, hi: lod === 0, lv, team, ...(wheelParts && { wheelsOut: [] }) };

  const engine = new Group();
  const plan = yield* BUILDERS[kind](c);
  yield;
  const part = plan && (yield* partGroup(c, plan, material));
  yield;
  if (part) engine.add(part);
  const body = new Mesh(yield* b.assemble(), material);
  body.name = 'body';
  engine.add(body);
  for (const [i, { p, wheel }] of (c.wheelsOut ?? []).entries()) {
    const part = new Group().add(new Mesh(yield* wheel.assemble(), material));
    part.position.set(...p);
    part.userData.part = `w${i}`;
    engine.add(part);
  }
  if (state !== 'ok' && !low) engine.add(sootColumn(0, 0, 0.55 * new Box3().setFromObject(engine).max.y));
  if (part && state !== 'ok') {
    part.rotation.z += state === 'broken' ? 0.7 : 0.12;
    if (state === 'broken') part.position.y *= 0.55;
  }
  engine.userData = { kind, level: lv, state, pushPoints: PUSH_POINTS[kind], pushFacing: 0 };
  return engine;
}
