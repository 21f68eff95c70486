/** Cracks, holes, scorches and craters: flat pictures that lie on walls and on the ground, from one painted sheet. */

import {
  BufferAttribute,
  type BufferGeometry,
  CanvasTexture,
  DoubleSide,
  Euler,
  type Group,
  Matrix4,
  MeshBasicMaterial,
  PlaneGeometry,
  Quaternion,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { hook, inject } from '../../../core/material.ts';
import { MinStd } from '../../../core/random.ts';

export const DECAL = { crack: 0, cracks: 1, hole: 2, scorch: 3, crater: 4 } as const;
const FRAMES = 5;
const SIZE = 128;

type Draw = () => number;

function crack(g: CanvasRenderingContext2D, r: Draw, branches: number, width: number): void {
  g.strokeStyle = 'rgba(28,18,12,0.95)';
  g.lineCap = 'round';
  const branch = (x: number, y: number, turn: number, length: number, wide: number, depth: number): void => {
    const parts = 5 + Math.floor(4 * r());
    const line: [number, number][] = [[x, y]];
    const sides: (() => void)[] = [];
    let [px, py, angle] = [x, y, turn];
    for (let i = 0; i < parts; i++) {
      angle += 0.9 * (r() - 0.5);
      px += (length / parts) * Math.cos(angle);
      py += (length / parts) * Math.sin(angle);
      line.push([px, py]);
      if (depth === 0 || r() >= 0.35) continue;
      const [bx, by, side] = [px, py, angle + 1.6 * (r() - 0.5)];
      sides.push(() => branch(bx, by, side, length / 2, 0.6 * wide, depth - 1));
    }
    g.lineWidth = wide;
    g.beginPath();
    for (const point of line) g.lineTo(...point);
    g.stroke();
    for (const side of sides) side();
  };
  for (let i = 0; i < branches; i++)
    branch(64 + 10 * (r() - 0.5), 64 + 10 * (r() - 0.5), 6.28 * r(), 40 + 22 * r(), width, 2);
}

function spot(
  g: CanvasRenderingContext2D,
  from: number,
  to: number,
  stops: readonly (readonly [number, string])[],
): void {
  const fill = g.createRadialGradient(64, 64, from, 64, 64, to);
  for (const [at, colour] of stops) fill.addColorStop(at, colour);
  g.fillStyle = fill;
}

const PAINTERS: readonly ((g: CanvasRenderingContext2D, r: Draw) => void)[] = [
  (g, r) => crack(g, r, 5, 3.2),
  (g, r) => crack(g, r, 7, 2.6),
  (g, r) => {
    spot(g, 6, 50, [
      [0, 'rgba(10,6,4,1)'],
      [0.55, 'rgba(40,26,18,0.95)'],
      [0.8, 'rgba(90,64,44,0.6)'],
      [1, 'rgba(90,64,44,0)'],
    ]);
    g.beginPath();
    for (let i = 0; i < 18; i++) {
      const [a, size] = [(i / 18) * 2 * Math.PI, 30 + 18 * r()];
      g.lineTo(64 + size * Math.cos(a), 64 + size * Math.sin(a));
    }
    g.fill();
    crack(g, r, 6, 2.2);
  },
  (g) => {
    spot(g, 4, 60, [
      [0, 'rgba(12,8,6,0.95)'],
      [0.6, 'rgba(30,22,18,0.6)'],
      [1, 'rgba(30,22,18,0)'],
    ]);
    g.fillRect(0, 0, SIZE, SIZE);
  },
  (g, r) => {
    for (let i = 0; i < 26; i++) {
      const [a, away] = [6.28 * r(), 40 + 18 * r()];
      g.fillStyle = `rgba(110,84,54,${0.35 + 0.3 * r()})`;
      g.beginPath();
      g.arc(64 + away * Math.cos(a), 64 + away * Math.sin(a), 2 + 3 * r(), 0, 7);
      g.fill();
    }
    spot(g, 18, 46, [
      [0, 'rgba(150,120,80,0)'],
      [0.55, 'rgba(176,146,102,0.85)'],
      [1, 'rgba(176,146,102,0)'],
    ]);
    g.fillRect(0, 0, SIZE, SIZE);
    spot(g, 2, 32, [
      [0, 'rgba(38,26,16,0.95)'],
      [0.6, 'rgba(70,50,32,0.85)'],
      [1, 'rgba(90,66,42,0)'],
    ]);
    g.fillRect(0, 0, SIZE, SIZE);
  },
];

function sheet(): CanvasTexture {
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = [FRAMES * SIZE, SIZE];
  const g = canvas.getContext('2d')!;
  const dice = new MinStd(77);
  for (const [i, paint] of PAINTERS.entries()) {
    g.save();
    g.beginPath();
    g.rect(i * SIZE, 0, SIZE, SIZE);
    g.clip();
    g.translate(i * SIZE, 0);
    paint(g, () => dice.unit());
    g.restore();
  }
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 4;
  return texture;
}

/** Which picture an instance, or a whole shape, shows is its `aFrame`. */
export function decalMaterial(): MeshBasicMaterial {
  const material = new MeshBasicMaterial({
    map: sheet(),
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
  });
  return hook(material, 'decals', (shader) => {
    const head = inject(shader.vertexShader, '#include <common>', 'attribute float aFrame;');
    const code = `vMapUv = vec2((vMapUv.x + aFrame) / ${FRAMES}.0, vMapUv.y);`;
    shader.vertexShader = inject(head, '#include <uv_vertex>', code);
  });
}

/** A square that always shows the same picture. */
export function decalSquare(frame: number): BufferGeometry {
  const shape = new PlaneGeometry(1, 1);
  return shape.setAttribute('aFrame', new BufferAttribute(new Float32Array(4).fill(frame), 1));
}

export interface Decals {
  /** The newest takes the place of the oldest once there are too many. A `flat` one lies on the ground. */
  add(
    p: Vector3,
    size: number,
    frame: number,
    yaw: number,
    roll: number,
    more?: { flat?: boolean; owner?: string },
  ): void;
  /** Takes away what an owner has. */
  drop(owner: string): void;
  clear(): void;
}

const GONE = new Matrix4().makeScale(0, 0, 0);
const matrix = new Matrix4();
const turn = new Quaternion();
const angles = new Euler();
const scale = new Vector3();

export function createDecals(group: Group, material: MeshBasicMaterial, limit: number, order: number): Decals {
  const pool = new InstancePool(new PlaneGeometry(1, 1), material, { limit, capacity: limit, extra: { aFrame: 1 } });
  pool.mesh.renderOrder = order;
  group.add(pool.mesh);
  let owners: string[] = [];
  return {
    add(p, size, frame, yaw, roll, { flat = false, owner = '' } = {}) {
      turn.setFromEuler(angles.set(flat ? -Math.PI / 2 : 0, yaw, roll, 'YXZ'));
      owners[pool.ring(matrix.compose(p, turn, scale.set(size, size, 1)), 0xffffff, [frame])] = owner;
      pool.end();
    },
    drop(owner) {
      for (const [at, one] of owners.entries()) if (one === owner) pool.move(at, GONE);
      pool.end();
    },
    clear() {
      owners = [];
      pool.begin();
      pool.end();
    },
  };
}
