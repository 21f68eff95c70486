/** The small pets that work on ships and row boats: those of one colour are drawn at once, with what they hold. */

import {
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  type Group,
  type Material,
  Matrix4,
  Object3D,
  TorusGeometry,
} from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { bakeOf } from '../../../art/pets/bake-cache.ts';
import { JOINTS, type JointName } from '../../../art/pets/joints.ts';
import { lookOf } from '../../../art/pets/look.ts';
import { matsOf } from '../../../art/pets/materials.ts';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { derive, inject } from '../../../core/material.ts';
import { type Extra, Triangles } from '../../../core/triangles.ts';

export const TOOL = { none: 0, rod: 1, bow: 2, paddleLeft: 3, paddleRight: 4 } as const;

/** How a pet stands in the frame of its ship or boat. Arms at 0 hang down, at −1.5 point ahead, at −2.8 are up. */
export interface Stance {
  x: number;
  y: number;
  z: number;
  yaw: number;
  /** Bent forward. */
  lean: number;
  /** A step ahead. */
  step: number;
  left: number;
  right: number;
  tool: number;
  /** How far the rod is pushed or the bow drawn, from 0 to 1, and the paddle swung, from −1 to 1. */
  stroke: number;
}

/** What a corner belongs to; tools follow as `TOOLS` and the tool's number. */
const [BODY, LEFT, RIGHT, TOOLS] = [0, 1, 2, 2];

const HEAD = 'attribute vec4 aLimb;\nattribute vec4 aStance;';
const MOVE = `
if (aLimb.x > 0.5) {
  float angle = aLimb.x < 1.5 ? aStance.x : aStance.y;
  vec3 pivot = aLimb.yzw;
  float tool = aLimb.x - ${TOOLS}.0;
  if (tool > 0.5) {
    if (abs(tool - aStance.z) > 0.5) transformed = pivot;
    angle = tool > 2.5 ? -0.6 * aStance.w : tool > 1.5 ? -0.2 - 0.3 * aStance.w : 0.0;
  }
  vec2 arm = transformed.yz - pivot.yz;
  float c = cos(angle), s = sin(angle);
  transformed.yz = pivot.yz + vec2(c * arm.x - s * arm.y, s * arm.x + c * arm.y);
  if (abs(tool - 1.0) < 0.5) transformed.z += 0.5 * aStance.w;
}`;

const materials = new Map<Material, Material>();

/** For the page's whole life, as the pets' own. */
function working(base: Material): Material {
  let material = materials.get(base);
  if (!material) {
    material = derive(base, 'ship crew', (shader) => {
      const head = inject(shader.vertexShader, '#include <common>', HEAD);
      shader.vertexShader = inject(head, '#include <begin_vertex>', MOVE);
    });
    materials.set(base, shared(material));
  }
  return material;
}

const WOOD = 0x6a4a2a;
/** Where paws hold them. */
const ROD = [0.1, 0.75, 0.25] as const;
const BOW = [-0.15, 0.95, 0.45] as const;

function tools(triangles: Triangles): void {
  const add = (tool: number, at: readonly [number, number, number], shape: BufferGeometry) => {
    triangles.add(shape, new Matrix4().makeTranslation(...at), WOOD, [TOOLS + tool, ...at]);
    shape.dispose();
  };
  add(TOOL.rod, ROD, new CylinderGeometry(0.05, 0.05, 1.9, 4).rotateX(Math.PI / 2).translate(0, 0, 0.6));
  add(TOOL.bow, BOW, new TorusGeometry(0.55, 0.05, 3, 6, Math.PI).rotateZ(-Math.PI / 2));
  add(TOOL.bow, BOW, new BoxGeometry(0.02, 1.1, 0.02));
  for (const [tool, side] of [
    [TOOL.paddleLeft, 1],
    [TOOL.paddleRight, -1],
  ] as const) {
    const at = [1.15 * side, 1.1, 0.35] as const;
    add(tool, at, new CylinderGeometry(0.05, 0.05, 2.2, 4).translate(0, -0.5, 0).rotateZ(0.25 * side));
    add(tool, at, new BoxGeometry(0.06, 0.7, 0.36).translate(0, -1.7, 0).rotateZ(0.25 * side));
  }
}

/** A pet in this colour, with few triangles and all its tools. */
function build(colour: string): BufferGeometry {
  const { far, rests } = bakeOf(lookOf(null, colour), 'low');
  const every = far.toNonIndexed();
  // The far shape shares all corners of the near one: only its own are kept.
  const shape = mergeVertices(every);
  every.dispose();
  const bones = shape.getAttribute('skinIndex');
  const limbs = new Map<number, readonly number[]>();
  const joint = (limb: number, name: JointName, ...held: JointName[]) => {
    const at = rests.get(name)!.elements;
    for (const own of [name, ...held]) limbs.set(JOINTS.indexOf(own), [limb, at[12]!, at[13]!, at[14]!]);
  };
  joint(LEFT, 'armL', 'weapon');
  joint(RIGHT, 'armR', 'shield');
  const triangles = new Triangles({ extra: { aLimb: 4 } });
  let corner = 0;
  const limbOf: Extra = (out, at) => {
    const limb = limbs.get(bones.getX(corner++)) ?? [BODY, 0, 0, 0];
    for (let i = 0; i < 4; i++) out[at + i] = limb[i]!;
  };
  triangles.add(shape, new Matrix4(), 0xffffff, limbOf);
  shape.dispose();
  tools(triangles);
  return triangles.geometry();
}

const MOST = { low: 48, other: 140 };

const place = new Matrix4();
const spot = new Object3D();
spot.rotation.order = 'YXZ';
const values = [0, 0, 0, 0];

export class Figures {
  private readonly pools = new Map<string, InstancePool>();

  constructor(
    private readonly group: Group,
    private readonly low: () => boolean,
  ) {}

  private poolOf(colour: string): InstancePool {
    let pool = this.pools.get(colour);
    if (!pool) {
      const low = this.low();
      const material = working(matsOf(low ? 'low' : 'high').solid);
      const limit = low ? MOST.low : MOST.other;
      pool = new InstancePool(build(colour), material, { capacity: 32, limit, extra: { aStance: 4 } });
      pool.mesh.name = `${colour} crew`;
      this.pools.set(colour, pool);
      this.group.add(pool.mesh);
    }
    return pool;
  }

  /** Draws one in this frame, on a ship or boat with this matrix; those above the limit are left out. */
  put(colour: string, ship: Matrix4, size: number, stance: Readonly<Stance>): void {
    const { x, y, z, yaw, lean, step, left, right, tool, stroke } = stance;
    spot.position.set(x + Math.sin(yaw) * step, y, z + Math.cos(yaw) * step);
    spot.rotation.set(lean, yaw, 0);
    spot.scale.setScalar(size);
    spot.updateMatrix();
    values[0] = left;
    values[1] = right;
    values[2] = tool;
    values[3] = stroke;
    this.poolOf(colour).push(place.multiplyMatrices(ship, spot.matrix), undefined, values);
  }

  /** Ends a frame's figures, and begins the next one's. */
  flush(): void {
    for (const pool of this.pools.values()) {
      pool.end();
      pool.begin();
    }
  }

  free(): void {
    for (const pool of this.pools.values()) {
      pool.mesh.geometry.dispose();
      pool.dispose();
    }
    this.pools.clear();
  }
}
