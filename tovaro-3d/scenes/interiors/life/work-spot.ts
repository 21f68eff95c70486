/** Where in a room a pet does its work: at the prop that fits it best. */

import { Box3, Vector3 } from 'three';
import { clamp } from '../../../core/motion.ts';
import { lookup } from '../../../core/outside.ts';
import type { Prop, RoomSize } from '../kit/kit.ts';

const NO_WORK = new Set(['', 'walk', 'ride', 'travel', 'teleport', 'sail', 'rest', 'sleep', 'heal', 'stall', 'mail']);

/** Whole words of a prop's id: a medicine cabinet has no net. */
const words = (...list: string[]) => new RegExp(`(^|_)(${list.join('|')})s?(_|\\d|$)`, 'i');

const AT_WORK: Readonly<Record<string, RegExp>> = {
  mine: words('tunnel', 'vein', 'rock', 'ore', 'ore_wall'),
  log: words('stump', 'chop', 'log', 'log_pile', 'axe', 'wood'),
  fish: words('rod', 'net', 'pier'),
  sea_fish: words('rod', 'net', 'pier'),
  gather: words('herb', 'basket', 'rack'),
  medicine: words('herb', 'mortar', 'medicine'),
  farm: words('field', 'seed'),
};

const WORK_PLACE = words(
  ...['workbench', 'bench', 'anvil', 'forge', 'furnace', 'smelt', 'smelter', 'saw', 'lathe', 'loom', 'wheel', 'kiln'],
  ...['stove', 'wok', 'pot', 'table', 'desk', 'vein', 'ore', 'rock', 'wall', 'log', 'stump', 'pile', 'tree', 'net'],
  ...['hull', 'keel', 'mortar', 'counter', 'craft', 'work'],
);
const NEVER = words('buyer', 'bed', 'hammock', 'locker');
const IDLE = new Set(['rest', 'buy_local', 'locker', 'bait', 'weather', 'shipping', 'lamp']);

export const isWork = (activity: string): boolean => !NO_WORK.has(activity);

function score({ id, functions }: Prop, activity: string): number {
  if (NEVER.test(id) || (functions.length > 0 && functions.every((one) => IDLE.has(one)))) return 0;
  const fits = lookup(AT_WORK, activity, null)?.test(id) ? 6 : 0;
  const crafts = functions.some((one) => one === 'craft' || one.endsWith('/craft')) ? 3 : 0;
  return fits + crafts + (WORK_PLACE.test(id) ? 2 : 0) + (functions.length > 0 ? 1 : 0);
}

interface WorkSpot {
  x: number;
  z: number;
  yaw: number;
  /** The prop's id; empty at the door. */
  prop: string;
}

const box = new Box3();

export function workSpot(activity: string, props: readonly Prop[], { W, D }: RoomSize): WorkSpot {
  let best: Prop | undefined;
  let most = 1;
  for (const prop of props) {
    const value = score(prop, activity);
    if (value > most) [best, most] = [prop, value];
  }
  if (!best || best.place.bounds.isEmpty()) return { x: 0, z: D / 2 - 0.9, yaw: Math.PI, prop: '' };
  if (best.worker) {
    const { p, turn } = best.worker;
    return { x: p[0], z: p[2], yaw: turn, prop: best.id };
  }
  best.object.updateWorldMatrix(true, false);
  box.copy(best.place.bounds).applyMatrix4(best.object.matrixWorld);
  const centre = box.getCenter(new Vector3());
  const size = box.getSize(new Vector3());
  // In front of it, where the visitor sees both.
  const [dx, dz] = [-centre.x, D / 2 - 0.6 - centre.z];
  const far = (Math.max(size.x, size.z) / 2 + 0.38) / (Math.hypot(dx, dz) || 1);
  const x = clamp(centre.x + dx * far, -W / 2 + 0.4, W / 2 - 0.4);
  const z = clamp(centre.z + dz * far, -D / 2 + 0.4, D / 2 - 0.4);
  return { x, z, yaw: Math.atan2(centre.x - x, centre.z - z), prop: best.id };
}
