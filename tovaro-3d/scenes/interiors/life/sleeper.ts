/** A resting pet lies down on the room's bed, or dozes where it stands, under rising Zs. */

import { type Box3, type Group, type Matrix4, Quaternion, type Scene, type Sprite, Vector3 } from 'three';
import { canvasTexture, signSprite } from '../../../core/label.ts';
import type { Prop } from '../kit/kit.ts';

interface Pose {
  position: Vector3;
  turn: Quaternion;
  head: Vector3;
}

const Z_AXIS = new Vector3(0, 0, 1);
const X_AXIS = new Vector3(1, 0, 0);

/** How a pet lies on a bed, read off its parts: the mattress is its broadest low slab, the pillow tells the head. */
export function restPose({ place, object }: Prop): Pose | null {
  const boxes = place.boxes ?? [];
  const low = boxes.filter(({ min, max }) => max.y <= 1.1 && max.y - min.y <= 1);
  const wide = ({ min, max }: Box3) => [max.x - min.x, max.z - min.z] as const;
  const slabs = low.filter((box) => Math.min(...wide(box)) > 0.55);
  if (slabs.length === 0) return null;
  const bed = slabs[0]!.clone();
  for (const slab of slabs) bed.union(slab);
  const top = Math.max(...slabs.map(({ max }) => max.y));
  const pillow = low.filter((box) => !slabs.includes(box) && box.max.y > 0.3 && Math.max(...wide(box)) > 0.3).at(-1);
  const middle = bed.getCenter(new Vector3());
  const [length, depth] = wide(bed);
  const alongX = length >= depth;
  const at = pillow?.getCenter(new Vector3());
  const side = alongX && at && Math.abs(at.x) > Math.abs(at.z) && at.x > middle.x ? 1 : -1;
  const long = alongX ? length : depth;
  const shift = Math.min(0.35, 0.15 * long);
  const way = alongX ? X_AXIS : Z_AXIS;
  const turn = new Quaternion().setFromAxisAngle(alongX ? Z_AXIS : X_AXIS, (alongX ? -side : side) * (Math.PI / 2));
  const body = middle
    .clone()
    .addScaledVector(way, side * shift)
    .setY(top + 0.3);
  const position = body.sub(new Vector3(0, 0.3, 0).applyQuaternion(turn));
  const head = middle.addScaledVector(way, side * (shift + 0.35)).setY(top + 0.65);
  object.updateWorldMatrix(true, false);
  const world: Matrix4 = object.matrixWorld;
  return {
    position: position.applyMatrix4(world),
    turn: new Quaternion().setFromRotationMatrix(world).multiply(turn),
    head: head.applyMatrix4(world),
  };
}

const RISE_S = 2.6;

export interface Sleeper {
  readonly resting: boolean;
  setResting(resting: boolean): void;
  update(t: number): void;
  dispose(): void;
}

export function createSleeper(scene: Scene, pet: Group, props: readonly Prop[]): Sleeper {
  const letter = canvasTexture(64, 64, (g) => {
    g.font = 'bold 52px system-ui, sans-serif';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.lineWidth = 6;
    g.strokeStyle = 'rgba(40,40,80,0.8)';
    g.strokeText('Z', 32, 34);
    g.fillStyle = '#eaf2ff';
    g.fillText('Z', 32, 34);
  });
  const marks: Sprite[] = [0, 1, 2].map(() => {
    const mark = signSprite(letter);
    mark.renderOrder = 6;
    mark.visible = false;
    return mark;
  });
  scene.add(...marks);
  /** Where it stood; it walks by its turn about y, which no quaternion gives back. */
  let before: { position: Vector3; heading: number } | null = null;
  let bed: Prop | undefined;
  let pose: Pose | null = null;
  let resting = false;
  const head = new Vector3();
  const lieDown = () => {
    bed = props.find(({ id }) => id === 'bed' || id === 'hammock');
    pose = bed ? restPose(bed) : null;
    if (pose) pet.quaternion.copy(pose.turn);
  };

  return {
    get resting() {
      return resting;
    },
    setResting(next) {
      if (next === resting) return;
      resting = next;
      for (const mark of marks) mark.visible = next;
      if (next) {
        before = { position: pet.position.clone(), heading: pet.rotation.y };
        lieDown();
      } else if (before) {
        pet.position.copy(before.position);
        pet.rotation.set(0, before.heading, 0);
      }
    },
    update(t) {
      if (!resting) return;
      // The player may have bought a better one meanwhile.
      if (bed && !props.includes(bed)) lieDown();
      if (pose) pet.position.copy(pose.position);
      head.copy(pose?.head ?? pet.position);
      if (!pose) head.y += 0.7;
      marks.forEach((mark, i) => {
        const q = (t / RISE_S + i / 3) % 1;
        mark.position.set(head.x + 0.45 * q, head.y + 0.95 * q, head.z);
        mark.scale.setScalar(0.22 + 0.24 * q);
        mark.material.opacity = q < 0.15 ? q / 0.15 : 1 - (q - 0.15) / 0.85;
      });
    },
    dispose() {
      letter.dispose();
      for (const mark of marks) {
        mark.removeFromParent();
        mark.material.dispose();
      }
    },
  };
}
