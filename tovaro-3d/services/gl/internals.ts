/**
 * What three keeps to itself and this view leans on: the compiled programs, which material uses them, and who hears of
 * turns. Only this file knows their shape, so a new version of three is checked here.
 */

import { type Euler, Material, type WebGLRenderer } from 'three';

/** A compiled shader program as three keeps it. */
export interface Program {
  /** The material class it was made for, such as "ShaderMaterial". */
  type: string;
  /** The number of materials that use it; at 0 three deletes the program. */
  usedTimes: number;
  /** Whether the driver has finished; always true where it cannot compile beside the page. */
  isReady(): boolean;
  /** The table of uniforms. Asking for it makes the driver finish the program. */
  getUniforms(): unknown;
}

function isProgram(value: object): value is Program {
  const { type, usedTimes, isReady, getUniforms } = value as Partial<Program>;
  return (
    typeof type === 'string' &&
    typeof usedTimes === 'number' &&
    typeof isReady === 'function' &&
    typeof getUniforms === 'function'
  );
}

const NONE: readonly Program[] = [];
let foreign = false;

function warn(what: string): void {
  if (!foreign) console.warn(`three has changed: ${what}. Shader programs are neither warmed up nor kept.`);
  foreign = true;
}

/** Looks once, when a renderer is made, whether three still keeps its things where this file reads them. */
export function checkInternals(renderer: WebGLRenderer): boolean {
  const kept = renderer.properties?.get?.(new Material());
  if (!Array.isArray(renderer.info.programs)) warn('no list of programs');
  else if (typeof kept !== 'object' || kept === null) warn('no properties of materials');
  return !foreign;
}

/** Calls back at every turn, in place of three, which would work out the quaternion each time. A three without this does it. */
export function takeTurns(rotation: Euler, turned: () => void): void {
  (rotation as Partial<Euler>)._onChange?.(turned);
}

/** Every program of the renderer. After a lost and restored context this is another list. */
export function programsOf(renderer: WebGLRenderer): readonly Program[] {
  const list = renderer.info.programs as readonly object[] | null;
  if (foreign || !list) return NONE;
  const last = list.at(-1);
  if (last && !isProgram(last)) {
    warn('another kind of program');
    return NONE;
  }
  return list as readonly Program[];
}

/** Whether the renderer has made a program for this material. */
export function isCompiled(renderer: WebGLRenderer, material: Material): boolean {
  return (renderer.properties.get(material) as { programs?: unknown }).programs !== undefined;
}
