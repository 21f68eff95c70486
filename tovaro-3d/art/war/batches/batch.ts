/**
 * Copies of one model, drawn with one call for each of its materials, whatever legions they belong to. A figure keeps
 * its slot for as long as it is drawn:
 *
 *     batch.own(batch.alloc(packQual(look), team), soldier);
 *     batch.set(soldier.slot, place);
 *     batch.commit(); // once a frame
 *     batch.release(soldier.slot);
 *
 * Slots stay packed, so that soldiers who are gone cost nothing: the last figure moves into the gap, and its owner's
 * `slot` with it. Where there was no room, the slot is -1, which all calls pass over.
 */

import { type Box3, Group, type InstancedMesh, Matrix4, type Object3D } from 'three';
import { finish } from '../../../core/frame.ts';
import { copyInstance, cull, drawFirst, InstanceValues, instanced } from '../../../core/instances.ts';
import { clamp } from '../../../core/motion.ts';
import { linearRgb, mixedRgb } from '../../../core/outside.ts';
import { writeGait } from '../../pets/gait.ts';
import type { TemplateData } from '../../pets/templates.ts';
import { gaitCode } from '../skins/battle-material.ts';
import { LIMB_ROWS, type Limb, type Outfit, outfit } from './outfit.ts';

export interface BatchOptions {
  /** For the fallen, who lie still and can fade away. */
  fade?: boolean;
  /** A few in a wide land: none is drawn or sent while all are out of view. */
  culled?: boolean;
  /** How the weapons strike, one of `SWING`. */
  wpn?: number;
  /** Moves the colours of all teams towards `c` by the share `k`. */
  teamMix?: { c: number; k: number };
}

/** Who stands in a slot. */
export interface SlotOwner {
  slot: number;
}

/** How the moving parts of a figure are turned and shifted about their hinges, by their names. */
type PartPoses = Readonly<Record<string, Matrix4>>;

const NOWHERE = new Matrix4().makeScale(0, 0, 0);
const REST = new Matrix4();
const moved = new Matrix4();
const rows = new Float32Array(12);
const steps = [0, 0, 0, 0];

export class Batch {
  readonly group = new Group();
  /** The way of one cycle of the legs, in the model's units; 0 for what has none. */
  readonly stride: number;
  /** What the model tells of itself. */
  readonly meta: Partial<TemplateData>;
  /** They share the instances' places. */
  private readonly meshes: InstancedMesh[];
  private readonly limbs: Limb[];
  private readonly values: InstanceValues;
  private readonly taken: Uint8Array;
  private readonly owners: (SlotOwner | undefined)[] = [];
  private live = 0;
  /** All slots from here on are free. */
  private used = 0;
  private changed = false;

  constructor(
    template: Object3D,
    readonly cap: number,
    private readonly options: BatchOptions = {},
    made: Outfit = finish(outfit(template, options.fade)),
  ) {
    const { looks, wants, limbs, stride } = made;
    this.meta = template.userData;
    this.stride = stride || (this.meta.stride ?? 0);
    this.limbs = limbs;
    this.taken = new Uint8Array(cap);
    this.values = new InstanceValues(wants, cap);
    this.meshes = looks.map(({ geometry, material }, i) => {
      this.values.giveTo(geometry);
      const mesh = instanced(geometry, material, i === 0 ? cap : 0);
      if (options.fade) mesh.renderOrder = 2;
      if (options.culled) cull(mesh);
      return mesh;
    });
    for (const mesh of this.meshes) mesh.instanceMatrix = this.meshes[0]!.instanceMatrix;
    this.group.add(...this.meshes);
  }

  /** Makes one in small portions. */
  static *make(template: Object3D, cap: number, options: BatchOptions = {}): Generator<void, Batch> {
    return new Batch(template, cap, options, yield* outfit(template, options.fade));
  }

  /** Sets `box` to what the model fills, in its own units. */
  measure(box: Box3): Box3 {
    box.makeEmpty();
    for (const { geometry } of this.meshes) {
      if (!geometry.boundingBox) geometry.computeBoundingBox();
      box.union(geometry.boundingBox!);
    }
    return box;
  }

  get drawCalls(): number {
    return this.meshes.length;
  }

  /**
   * Takes a slot, which stays hidden until it is `set`. `q` is the `packQual` of its owner; by their phases those who
   * stand about move differently.
   */
  alloc(q = 0, team = 0x2a8a3a, fur = 0xf2c890, phase = 2 * Math.PI * Math.random()): number {
    const slot = this.live < this.used ? this.taken.indexOf(0) : this.used;
    if (slot >= this.cap) return -1;
    this.taken[slot] = 1;
    this.live++;
    this.used = Math.max(this.used, slot + 1);
    const { values } = this;
    const { fade, wpn = 0, teamMix } = this.options;
    values.write(slot);
    values.set(slot, 'aPhase', phase);
    values.set(slot, 'aQual', q);
    values.set(slot, 'aTeam', teamMix ? mixedRgb(team, teamMix.c, teamMix.k) : linearRgb(team));
    values.set(slot, 'aFur', linearRgb(fur));
    values.set(slot, 'aWpn', wpn);
    if (fade) this.setFade(slot, 1);
    this.hide(slot);
    return slot;
  }

  /** Tells an owner the slot, now and whenever it changes. */
  own(slot: number, owner: SlotOwner): void {
    owner.slot = slot;
    if (this.taken[slot]) this.owners[slot] = owner;
  }

  /** Frees all slots, for those who place everybody anew in every frame. */
  clear(): void {
    for (let slot = 0; slot < this.used; slot++) this.leave(slot);
    this.changed ||= this.used > 0;
    this.live = this.used = 0;
  }

  release(slot: number): void {
    if (!this.taken[slot]) return;
    this.hide(slot);
    this.leave(slot);
    const last = this.used - 1;
    const mover = this.owners[last];
    if (mover?.slot === last) {
      copyInstance(this.meshes[0]!, last, slot);
      this.values.copy(last, slot);
      this.leave(last);
      this.taken[slot] = 1;
      this.own(slot, mover);
    }
    this.live--;
    while (this.used > 0 && !this.taken[this.used - 1]) this.used--;
  }

  private leave(slot: number): void {
    const owner = this.owners[slot];
    // Whoever releases a figure twice must not hit the one that took its place.
    if (owner?.slot === slot) owner.slot = -1;
    this.owners[slot] = undefined;
    this.taken[slot] = 0;
  }

  /** Places a figure. Moving parts without a pose are at rest. */
  set(slot: number, place: Matrix4, poses?: PartPoses): void {
    if (!this.taken[slot]) return;
    this.meshes[0]!.setMatrixAt(slot, place);
    for (let i = 0; i < this.limbs.length; i++) {
      const { name, hinge, back } = this.limbs[i]!;
      const { elements } = moved.multiplyMatrices(hinge, poses?.[name] ?? REST).multiply(back);
      for (let k = 0; k < 12; k++) rows[k] = elements[Math.floor(k / 4) + 4 * (k % 4)]!;
      // The three rows lie side by side.
      this.values.set(slot, LIMB_ROWS[i]![0]!, rows);
    }
    this.changed = true;
  }

  hide(slot: number): void {
    this.set(slot, NOWHERE);
  }

  /** How hard a soldier strikes, from 0 to 1. */
  setAtk(slot: number, v: number): void {
    this.tell(slot, 'aAtkM', clamp(v, 0, 1) + 2 * Math.floor(this.values.get(slot, 'aAtkM') / 2));
  }

  /** The flash of a blow that a soldier took, from 1 down to 0. */
  setHit(slot: number, v: number): void {
    this.tell(slot, 'aHit', v);
  }

  /** The opacity of the fallen. */
  setFade(slot: number, a: number): void {
    if (this.options.fade) this.tell(slot, this.values.has('aFade') ? 'aFade' : 'aPhase', a);
  }

  /** Whether it walks or rolls. */
  hasGait(): boolean {
    return this.stride > 0 || this.values.has('aGait');
  }

  /** Where a soldier's legs are in their cycle, in radians, and how far they reach, from 0 to 1. Gives its code. */
  setGait(slot: number, phase: number, amp: number): number {
    if (!this.taken[slot] || !this.values.has('aAtkM')) return -1;
    const code = gaitCode(phase, amp);
    this.tell(slot, 'aAtkM', (this.values.get(slot, 'aAtkM') % 2) + 2 * code);
    return code;
  }

  /** Lets legs walk and wheels turn: `dist` is the way behind it, divided by the scale it is drawn at. */
  setLookGait(slot: number, dist: number, amp: number, seed = 0): void {
    writeGait(steps, 0, dist, amp, this.stride || 1, seed);
    this.tell(slot, 'aGait', steps);
    this.setGait(slot, steps[0]!, amp);
  }

  private tell(slot: number, name: string, value: number | readonly number[]): void {
    if (this.taken[slot]) this.values.set(slot, name, value);
  }

  /** Shows what has changed; once a frame, after all else. */
  commit(): void {
    if (this.changed) for (const mesh of this.meshes) drawFirst(mesh, this.used);
    this.changed = false;
    this.values.flush(this.used);
  }

  dispose(): void {
    this.group.removeFromParent();
    for (const mesh of this.meshes) {
      mesh.geometry.dispose();
      mesh.dispose();
    }
  }
}
