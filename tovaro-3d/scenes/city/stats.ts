/** Figures for the host's debug report: what a frame costs and what it draws. */

import type { BufferGeometry, InstancedMesh, Material, Mesh, Object3D } from 'three';
import type { Outside } from '../../core/outside.ts';
import { tagsOf } from '../../model/chunk-site.ts';
import { dynResState, rendererAA } from '../../services/gl/renderer.ts';
import type { CityContext } from './context.ts';
import type { FrameStats } from './frame.ts';

function categoryOf(object: Object3D): string {
  const tags = tagsOf(object);
  if (tags.veg) return 'veg';
  if (tags.ground) return 'ground';
  if (tags.merged) return 'statics';
  const shape = (object as InstancedMesh).isInstancedMesh ? 'inst' : ((object as Mesh).geometry?.type ?? object.type);
  const mark = Object.keys(object.userData).find((key) => key !== 'perfOff') ?? '';
  return `other:${tags.kind ?? (tags.node ? 'node' : object.name || `${mark}:${shape}`)}`;
}

/** Draw calls by category; "detail" among the hidden classes splits the rest by material and shape. */
function drawBreakdown(ctx: CityContext): Record<string, number> {
  const out: Record<string, number> = {};
  const detail = ctx.hidden.has('detail');
  const add = (key: string, n: number) => {
    out[key] = (out[key] ?? 0) + n;
  };
  const count = (object: Object3D, category: string): void => {
    if (!object.visible) return;
    const { material, geometry } = object as Mesh;
    if (material) {
      const materials = [material].flat();
      let key = category;
      if (detail && category.startsWith('other')) {
        const first = materials[0] as Material & { emissive?: { getHex(): number } };
        key += `/${first.type}${first.transparent ? '·透明' : ''}${first.emissive?.getHex() ? '·发光' : ''}/${geometry?.type ?? object.type}`;
      }
      add(key, materials.length);
      if (detail && (object as InstancedMesh).isInstancedMesh)
        add(`${category}·实例数`, (object as InstancedMesh).count);
    }
    for (const child of object.children) count(child, category);
  };
  const chunks = new Set([...ctx.chunks.values()].map((chunk) => chunk.group as Object3D));
  const pets = new Set([...ctx.pets.values()].map((pet) => pet.group as Object3D));
  for (const top of ctx.scene.children) {
    if (!top.visible) continue;
    if (chunks.has(top)) for (const child of top.children) count(child, categoryOf(child));
    else count(top, pets.has(top) ? 'pets' : `top:${top.name || top.type}`);
  }
  return out;
}

function geometryMegabytes(scene: Object3D): number {
  const seen = new Set<BufferGeometry>();
  let bytes = 0;
  scene.traverse((object) => {
    const { geometry } = object as Mesh;
    if (!geometry || seen.has(geometry)) return;
    seen.add(geometry);
    for (const attribute of Object.values(geometry.attributes)) bytes += attribute.array.byteLength;
    bytes += geometry.index?.array.byteLength ?? 0;
    if ((object as InstancedMesh).isInstancedMesh) bytes += (object as InstancedMesh).instanceMatrix.array.byteLength;
  });
  return Math.round(bytes / 1e5) / 10;
}

const tenth = (value: number) => Math.round(value * 10) / 10;

export function perfStats(ctx: CityContext, frame: FrameStats, settled: boolean): Outside {
  const { renderer } = ctx;
  const { calls, triangles } = renderer.info.render;
  return {
    calls,
    tris: triangles,
    quality: ctx.quality,
    frameMs: tenth(frame.cpu),
    renderMs: tenth(frame.render),
    pixelRatio: renderer.getPixelRatio(),
    dynRes: dynResState(renderer),
    shadow: ctx.shadow,
    toneMapping: renderer.toneMapping,
    size: [renderer.domElement.width, renderer.domElement.height],
    chunks: ctx.chunks.size,
    settled,
    pets: ctx.pets.size,
    hidden: [...ctx.hidden],
    fps: Math.round(1000 / Math.max(1, frame.interval)),
    antialias: rendererAA(renderer),
    draws: drawBreakdown(ctx),
    geoMB: geometryMegabytes(ctx.scene),
  };
}
