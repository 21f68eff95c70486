/**
 * What every scene gains without knowing of it: no needless reallocation of the drawing surface, translucent
 * things drawn once, shadows without changing programs, and compiled programs that stay.
 */

import {
  DoubleSide,
  type InstancedMesh,
  type Material,
  MeshDepthMaterial,
  type Object3D,
  type Texture,
  Vector2,
  type WebGLRenderer,
} from 'three';
import { shared } from '../../core/dispose.ts';
import { page } from '../page.ts';
import { programKeeper } from './programs.ts';

/** No device takes so long for a picture: the view was in the background, or under a menu. */
const GAP = 3000;
/** A scene is swept in its first render and every this many after, so new things are met within half a second. */
const SWEEP_EVERY = 30;
const DEPTH_NAME = 'quilInstDepth';

/** When the last long pause between two renders ended, or a lost context was still away, in monotonic ms; 0 before. */
export let lastRenderGapAt = 0;

/** When anything was drawn last. */
let previous = 0;

const single = new WeakSet<Material>();

/** Draws both sides of a translucent material in one pass, not the back first and then the front. */
function fixMat(material: Material): void {
  // Opaque ones are looked at again: they may fade later.
  if (!material.transparent || material.side !== DoubleSide || single.has(material)) return;
  single.add(material);
  if (material.forceSinglePass) return;
  material.forceSinglePass = true;
  material.needsUpdate = true;
}

type Cut = Material & { map?: Texture | null };

const depths = new Map<string, MeshDepthMaterial>();
/** By the picture that cuts the shape, so that they go with it. */
const cutDepths = new WeakMap<Texture, Map<string, MeshDepthMaterial>>();

/** The depth material that all meshes drawn alike share, so that the shadow pass keeps one program for them. */
function depthFor(inst: boolean, icol: boolean, src: Material, skin = false): MeshDepthMaterial {
  const { map, alphaTest } = src as Cut;
  let key = skin ? 'sk' : icol ? 'ic' : inst ? 'i' : 'n';
  let known = depths;
  if (map && alphaTest > 0) {
    key += `:${map.id}:${alphaTest}`;
    known = cutDepths.get(map) ?? new Map();
    cutDepths.set(map, known);
  }
  let depth = known.get(key);
  if (!depth) {
    depth = shared(new MeshDepthMaterial());
    depth.name = DEPTH_NAME + key;
    if (known !== depths) {
      depth.map = map ?? null;
      depth.alphaTest = alphaTest;
    }
    known.set(key, depth);
  }
  return depth;
}

/** Looks through everything below `root` for materials to fix and, with shadows, depth materials to share. */
export function sweep(root: Object3D, shadows: boolean): void {
  root.traverse((object) => {
    const { material } = object as Object3D & { material?: Material | Material[] };
    if (!material) return;
    if (Array.isArray(material)) {
      for (const one of material) fixMat(one);
      return;
    }
    fixMat(material);
    if (!shadows || !object.castShadow) return;
    const chosen = object.customDepthMaterial;
    if (chosen && !chosen.name.startsWith(DEPTH_NAME)) return;
    const mesh = object as InstancedMesh & { isSkinnedMesh?: boolean };
    const inst = mesh.isInstancedMesh === true;
    const skin = mesh.isSkinnedMesh === true;
    const cut = material.alphaTest > 0 && !!(material as Cut).map;
    if (!inst && !skin && !cut) {
      if (chosen) delete object.customDepthMaterial;
      return;
    }
    const depth = depthFor(inst, inst && mesh.instanceColor !== null, material, skin);
    if (chosen !== depth) object.customDepthMaterial = depth;
  });
}

/** Decorates the renderer. It must come last, so that calls that change nothing end here. */
export function renderFix(renderer: WebGLRenderer): void {
  const setSize = renderer.setSize.bind(renderer);
  const render = renderer.render.bind(renderer);
  const compile = renderer.compile.bind(renderer);
  const canvas = renderer.domElement;
  const keepPrograms = programKeeper(renderer);
  const counts = new WeakMap<Object3D, number>();
  const size = new Vector2();

  // Every reallocation blanks the picture, which showed as a flash whenever a scene opened.
  renderer.setSize = (width, height, updateStyle = true) => {
    const ratio = renderer.getPixelRatio();
    renderer.getSize(size);
    const same =
      size.x === width &&
      size.y === height &&
      canvas.width === Math.floor(width * ratio) &&
      canvas.height === Math.floor(height * ratio);
    if (!same) return setSize(width, height, updateStyle);
    if (!updateStyle) return;
    canvas.style.width = `${width}px`;
    canvas.style.height = `${height}px`;
  };

  // Without the fixes a compile would build programs that no frame uses.
  renderer.compile = (root, camera, scene) => {
    if (!page.__quilNoRenderFix) sweep(root, renderer.shadowMap.enabled);
    const materials = compile(root, camera, scene);
    keepPrograms(root);
    return materials;
  };

  renderer.render = (scene, camera) => {
    const now = performance.now();
    // Without a context nothing is drawn, at a frame rate that says nothing of the device.
    if (renderer.getContext().isContextLost()) {
      lastRenderGapAt = now;
      return;
    }
    if (previous > 0 && now - previous > GAP) lastRenderGapAt = now;
    previous = now;
    const count = (counts.get(scene) ?? 0) + 1;
    counts.set(scene, count % SWEEP_EVERY);
    if (count === 1 && !page.__quilNoRenderFix) sweep(scene, renderer.shadowMap.enabled);
    if (page.__quilGrab) Object.assign(page, { __quilScene: scene, __quilCamera: camera, __quilR: renderer });
    render(scene, camera);
    keepPrograms(scene);
  };
}
