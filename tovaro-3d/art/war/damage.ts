/** Turns a finished model into its damaged or broken look. Equal seeds give equal ruins. */

import { Box3, type Group, type Mesh, type MeshLambertMaterial, type Object3D, Raycaster, Vector3 } from 'three';
import { mixedRgb } from '../../core/outside.ts';
import { facetMaterial, Pieces, plainMaterial, type Vec3 } from '../../core/pieces.ts';
import { MinStd } from '../../core/random.ts';
import { sphere } from '../../core/shapes.ts';
import { type LookState, WAR, type WarKit } from './model-kit.ts';

const SOOT = 0x3a3430;
const ASH = 0xc8c4bc;
/** How much of a piece's own colour the fire leaves. */
const TRACE = 0.2;
/** What smoke leaves of a picture's light. */
const SMOKED = [0.22, 0.2, 0.18];

/** Parts that sag when their model is hit. */
const HANGING = ['arm', 'ram', 'ladder', 'shield', 'roof', 'gun'];
const DEBRIS = 14;
const PUFFS = 5;

type Draw = () => number;

/** Charred or sooty, a piece keeps a trace of its own colour, and a flag its picture. */
function burn(mesh: Mesh, colour: number): void {
  const { tint } = mesh.userData;
  const material = mesh.material as MeshLambertMaterial;
  if (material.map) {
    mesh.userData.tint = [...SMOKED, ...(Array.isArray(tint) ? tint.slice(3) : [])];
    return;
  }
  mesh.userData.tint = mixedRgb(colour, typeof tint === 'number' ? tint : colour, TRACE);
  if (material !== plainMaterial) mesh.material = facetMaterial;
}

/** Walls, decks and hulls, and whatever else must not vanish; what carries others, such as a mast, says `bears`. */
function isBig(mesh: Mesh): boolean {
  if (mesh.userData.bears) return true;
  const { x, y, z } = new Box3().setFromObject(mesh, true).getSize(new Vector3());
  return x * y * z > 0.35 || Math.max(x, z) > 1.4;
}

function damage(mesh: Mesh, big: boolean, draw: Draw): void {
  const r = draw();
  if (!big && r < 0.12 && !mesh.parent?.userData.wheel) {
    mesh.visible = false;
    return;
  }
  if (r < (big ? 0.3 : 0.4)) burn(mesh, r < 0.2 ? WAR.char : SOOT);
  if (big || draw() >= 0.3) return;
  mesh.rotation.x += (draw() - 0.5) * 0.3;
  mesh.rotation.z += (draw() - 0.5) * 0.3;
}

function ruin(mesh: Mesh, big: boolean, top: number, draw: Draw): void {
  const r = draw();
  if (big) {
    burn(mesh, r < 0.5 ? WAR.char : SOOT);
    mesh.scale.y /= 2;
    mesh.position.y /= 2;
    mesh.rotation.z += (draw() - 0.5) * 0.15;
    return;
  }
  if (r < 0.35) {
    mesh.visible = false;
    return;
  }
  burn(mesh, r < 0.75 ? WAR.char : SOOT);
  // What stood high fell deep: no less than the roof below it.
  const k = mesh.getWorldPosition(new Vector3()).y / Math.max(0.1, top);
  mesh.position.y *= 1 - Math.min(0.55, 1.3 * k);
  mesh.rotation.x += (draw() - 0.5) * 1.2 * k;
  mesh.rotation.z += (draw() - 0.5) * 1.2 * k;
}

function debris(kit: WarKit, model: Object3D, width: number, depth: number, draw: Draw): void {
  for (let i = 0; i < DEBRIS; i++) {
    const plank = draw() < 0.5;
    const at: Vec3 = [(draw() - 0.5) * width, 0.06 + 0.1 * draw(), (draw() - 0.5) * depth];
    const size: Vec3 = plank ? [0.12, 0.1, 0.6 + 0.6 * draw()] : [0.25, 0.18, 0.25];
    const colour = draw() < 0.5 ? WAR.char : plank ? WAR.teakDark : WAR.stoneDark;
    kit.box(model, at, size, colour, [0, 3 * draw(), (draw() - 0.5) * 0.4]);
  }
}

/** The height of what stands highest over a point of the ground. */
function roofOver(model: Object3D, meshes: readonly Mesh[], x: number, z: number): number {
  model.updateMatrixWorld(true);
  const ray = new Raycaster(new Vector3(x, 100, z), new Vector3(0, -1, 0));
  const [hit] = ray.intersectObjects(meshes.filter((mesh) => mesh.visible));
  return hit?.point.y ?? 0;
}

/**
 * Smoke of opaque puffs, so that it costs next to nothing. Whoever draws smoke of their own leaves out what says
 * `fx`.
 */
export function sootColumn(x: number, z: number, foot: number): Group {
  const pieces = new Pieces().soft();
  for (let i = 0; i < PUFFS; i++) {
    const size = 0.3 + 0.07 * i;
    const tint = mixedRgb(SOOT, ASH, 0.06 * i);
    const at: Vec3 = [x + 0.08 * Math.sin(1.7 * i) + 0.06 * i, foot + 0.26 * i, z];
    pieces.place(sphere(10, 8), tint, at, [size, 0.9 * size, size]);
  }
  const column = pieces.build();
  column.userData.fx = 'smoke';
  return column;
}

/**
 * Changes a model that was just built, and still stands at the origin, in place. Pieces with the same word for a
 * `whole` are lost together.
 */
export function applyState<M extends Object3D>(kit: WarKit, model: M, state: LookState, seed = 7): M {
  if (state === 'ok') return model;
  const dice = new MinStd(seed);
  const draw = () => dice.unit();
  const broken = state === 'broken';
  const box = new Box3().setFromObject(model, true);
  const top = box.max.y;
  const { x: width, z: depth } = box.getSize(new Vector3());

  const meshes: Mesh[] = [];
  const hanging: Object3D[] = [];
  model.traverse((object) => {
    const { terrain, part } = object.userData;
    if ((object as Mesh).isMesh && !terrain) meshes.push(object as Mesh);
    if (HANGING.includes(part)) hanging.push(object);
  });
  for (const mesh of meshes) {
    if (broken) ruin(mesh, isBig(mesh), top, draw);
    else damage(mesh, isBig(mesh), draw);
  }
  // A blade does not float beside the boat when its shaft has gone.
  const lost = new Set(meshes.filter(({ visible }) => !visible).map(({ userData }) => userData.whole));
  for (const mesh of meshes) if (mesh.userData.whole && lost.has(mesh.userData.whole)) mesh.visible = false;
  for (const part of hanging) {
    part.rotation.z += broken ? 0.7 : 0.12;
    if (broken) part.position.y *= 0.55;
  }
  if (broken) debris(kit, model, width, depth, draw);
  else if (!kit.low) {
    const x = (draw() - 0.5) * 0.4 * width;
    const z = (draw() - 0.5) * 0.3 * depth;
    model.add(sootColumn(x, z, roofOver(model, meshes, x, z)));
  }
  return model;
}
