/**
 * Draws what stands still in all chunks and in the dressing: each material with one call, and of each only what a
 * picture needs. Taps still find the chunks' own meshes.
 */

import { Box3, Group, type Material, type Mesh, MeshBasicMaterial } from 'three';
import { openTownMaterial, townMaterial } from '../../../art/kit/night-glow.ts';
import { isOpening } from '../../../art/kit/opening.ts';
import { type Cell, cellsOf } from '../../../core/cells.ts';
import { shared } from '../../../core/dispose.ts';
import { JoinedMesh, type Span, type View } from '../../../core/joined-mesh.ts';
import { set } from '../../../core/set.ts';
import { tag, tagsOf } from '../../../model/chunk-site.ts';
import { SHADE } from '../../../services/gl/shade.ts';
import type { CityContext } from '../context.ts';
import { pickMaterial } from '../materials.ts';
import { partsOf } from './parts.ts';

/** How much of a cell there is to see: nothing, its largest pieces, or smaller ones too, up to all of them. */
export type Level = 0 | 1 | 2 | 3 | 4;

/** The level of what lies in a box, when everything up to `margin` tiles away will soon count as well. */
export type LevelOf = (box: Box3, margin: number) => Level;

/** One of a chunk's meshes among those of its material. */
interface Standing {
  mesh: Mesh;
  box: Box3;
  cells: readonly Cell[];
  /** Whether its chunk, and its kind of thing, is shown at all. */
  on: boolean;
  /** What is listed of each cell for the picture, and for the sun. */
  levels: [seen: Uint8Array, shaded: Uint8Array];
}

interface Page {
  join: JoinedMesh<Mesh>;
  views: [seen: View, shaded: View | null];
  /** The frames in which one last looked whether a view's list can be shortened. */
  tidied: [seen: number, shaded: number];
  standing: Map<Mesh, Standing>;
}

/** The most corners of a page: a buffer that grows further would stall a phone while it is sent anew. */
const PAGE = 500_000;
/** Lists are made with this much to spare, in tiles, so that a turning camera does not need a new one every frame. */
const MARGIN = 5;
/** Flags, smoke and ripples reach so far beyond the place where they are listed. */
const STIRS = 2;
/** After this many frames a list may be shortened. */
const TIDY = 40;
/** Only its depth is ever drawn. */
const shadeMaterial = shared(new MeshBasicMaterial());
/** Shadows of fewer corners are not worth a call. */
const LEAST = 1000;
/** How large the pages of each material were when the last city closed: the next one is mostly the same. */
const sizes = new WeakMap<Material, readonly number[]>();

export interface Statics {
  /**
   * Takes in what new chunks bring; `hides` tells of a mesh whether it is switched off. Without `news` the chunks and what
   * is hidden are those of the last time.
   */
  update(hides: (mesh: Mesh) => boolean, news?: boolean): void;
  /** Lists what a picture needs; one that is taken from the same place as the last needs nothing new of what stood there. */
  see(levelOf: LevelOf, moved?: boolean): void;
  /** Lists what casts shadows into a picture, by the same rule. */
  shade(levelOf: LevelOf, moved?: boolean): void;
  dispose(): void;
}

export function createStatics(ctx: CityContext): Statics {
  const group = new Group();
  group.name = 'chunks together';
  ctx.scene.add(group);
  const pages = new Map<Material, Page[]>();
  const placed = new WeakMap<Mesh, Page>();
  let dressed: readonly Mesh[] = [];
  const both: Record<'dress' | 'far' | 'all', readonly Mesh[]> = { dress: [], far: [], all: [] };

  function openPage(mesh: Mesh, limit: number, expected: number | undefined): Page {
    const material = mesh.material as Material;
    const join = new JoinedMesh<Mesh>(limit, expected);
    const seen = join.view(material);
    const { receiveShadow, renderOrder, userData } = mesh;
    set(seen.mesh, { receiveShadow, renderOrder });
    tag(seen.mesh, { ...userData, noPick: true });
    group.add(seen.mesh);
    const solid = !material.transparent && material.depthWrite && !tagsOf(mesh).ground;
    const shaded = solid && ctx.shadow > 0 ? join.view(shadeMaterial) : null;
    if (shaded) {
      shaded.mesh.castShadow = true;
      shaded.mesh.layers.set(SHADE);
      group.add(shaded.mesh);
    }
    return { join, views: [seen, shaded], tidied: [0, 0], standing: new Map() };
  }

  /** Copies a mesh to those of its material; the chunk's own only answers taps from now on. */
  function place(mesh: Mesh): Page {
    const { geometry } = mesh;
    const own = pages.get(mesh.material as Material) ?? [];
    pages.set(mesh.material as Material, own);
    let page = own.find(({ join }) => join.add(mesh, geometry));
    if (!page) {
      const expected = sizes.get(mesh.material as Material)?.[own.length];
      page = openPage(mesh, Math.max(PAGE, geometry.getAttribute('position').count), expected);
      page.join.add(mesh, geometry);
      own.push(page);
    }
    const { join, standing } = page;
    const cells = cellsOf(geometry);
    const levels: Standing['levels'] = [new Uint8Array(cells.length), new Uint8Array(cells.length)];
    const box = cells.reduce((all, cell) => all.union(cell.box), new Box3());
    standing.set(mesh, { mesh, box, cells, on: false, levels });
    placed.set(mesh, page);
    geometry.addEventListener('dispose', () => {
      join.remove(mesh);
      standing.delete(mesh);
    });
    mesh.visible = false;
    mesh.material = pickMaterial;
    for (const name of Object.keys(geometry.attributes)) if (name !== 'position') geometry.deleteAttribute(name);
    return page;
  }

  function show(mesh: Mesh, on: boolean): void {
    const { standing, views } = placed.get(mesh) ?? place(mesh);
    const one = standing.get(mesh);
    // One that has gone stands nowhere.
    if (!one || on === one.on) return;
    one.on = on;
    for (const view of views) if (view) view.stale = true;
  }

  /** Whether a picture shows any of what is listed for it. */
  function isInView({ standing }: Page, levelOf: LevelOf): boolean {
    for (const { on, box, cells, levels } of standing.values())
      if (on && levelOf(box, STIRS) > 0)
        for (let i = 0; i < cells.length; i++) {
          const cell = cells[i]!;
          const level = levels[0][i]!;
          if (level > 0 && cell.ends[level - 1]! > cell.from && levelOf(cell.box, STIRS) > 0) return true;
        }
    return false;
  }

  /** Whether something shows that the last list has not, or too coarsely: asked in each frame in which the camera moves. */
  function lacks({ standing }: Page, which: 0 | 1, levelOf: LevelOf): boolean {
    for (const { on, box, cells, levels } of standing.values()) {
      if (!on || levelOf(box, 0) === 0) continue;
      for (let i = 0; i < cells.length; i++) if (levelOf(cells[i]!.box, 0) > levels[which][i]!) return true;
    }
    return false;
  }

  /**
   * Makes a new list when the last one lacks something, and now and then when it holds too much. False when there was no
   * reason to look.
   */
  function list(page: Page, which: 0 | 1, levelOf: LevelOf, moved: boolean, least = 0): boolean {
    const { join, views, standing, tidied } = page;
    const view = views[which];
    const tidies = ctx.tick - tidied[which] >= TIDY;
    if (!view || !(moved || tidies || view.stale)) return false;
    if (tidies) tidied[which] = ctx.tick;
    const exceeds = ({ on, cells, levels }: Standing) =>
      on && cells.some((cell, i) => levelOf(cell.box, 2 * MARGIN) < levels[which][i]!);
    const tidy = tidies && [...standing.values()].some(exceeds);
    if (!view.stale && !tidy && !lacks(page, which, levelOf)) return true;
    const spans: Span<Mesh>[] = [];
    for (const { on, mesh: key, cells, levels } of standing.values()) {
      if (!on) continue;
      for (const [i, { box, from, ends }] of cells.entries()) {
        const level = levelOf(box, MARGIN);
        levels[which][i] = level;
        if (level > 0 && ends[level - 1]! > from) spans.push({ key, from, to: ends[level - 1]! });
      }
    }
    const enough = spans.reduce((sum, { from, to }) => sum + to - from, 0) >= least;
    join.draw(view, enough ? spans : []);
    return true;
  }

  /** What stands in no chunk: from above the simple ones, in the town its dressing, and on the way down both. */
  function around(): readonly Mesh[] {
    if (ctx.overview) return ctx.far;
    const dress = ctx.layers.dress.meshes();
    if (ctx.far.length === 0) return dress;
    if (dress !== both.dress || ctx.far !== both.far) set(both, { dress, far: ctx.far, all: [...ctx.far, ...dress] });
    return both.all;
  }

  return {
    update(hides, news = true) {
      const now = around();
      if (!news && now === dressed) return;
      for (const chunk of ctx.chunks.values())
        for (const mesh of partsOf(chunk).statics) show(mesh, chunk.shown && !hides(mesh));
      if (now !== dressed) for (const mesh of dressed) if (!now.includes(mesh)) show(mesh, false);
      for (const mesh of now) show(mesh, !hides(mesh));
      dressed = now;
    },
    see(levelOf, moved = true) {
      const town = isOpening() ? openTownMaterial : townMaterial;
      for (const own of pages.values())
        for (const page of own) if (list(page, 0, levelOf, moved)) page.views[0].mesh.visible = isInView(page, levelOf);
      for (const { views } of pages.get(townMaterial) ?? []) views[0].mesh.material = town;
    },
    shade(levelOf, moved = true) {
      for (const own of pages.values()) for (const page of own) list(page, 1, levelOf, moved, LEAST);
    },
    dispose() {
      for (const [material, own] of pages) {
        sizes.set(
          material,
          own.map(({ join }) => join.most),
        );
        for (const { join } of own) join.dispose();
      }
    },
  };
}
