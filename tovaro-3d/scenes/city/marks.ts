/** How the host points at things: hint icons, golden rings, the mark on the tile a pet walks to. */

import {
  type CanvasTexture,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  RingGeometry,
  Sprite,
  SpriteMaterial,
} from 'three';
import { disposeTree } from '../../core/dispose.ts';
import { Kept } from '../../core/kept.ts';
import { canvasTexture } from '../../core/label.ts';
import type { Point } from '../../core/motion.ts';
import { finite, list, record, text } from '../../core/outside.ts';
import { cylinder, sharedShape } from '../../core/shapes.ts';
import { tag } from '../../model/chunk-site.ts';
import { idOf, type Signed, signed } from '../../model/pick-tile.ts';
import type { Named, TileRect } from '../../model/types.ts';
import type { CityContext } from './context.ts';
import { groundHeight } from './settings.ts';

interface Hint {
  id: string;
  icon: string;
}

/** How far marks lie above the ground. */
const ABOVE = 0.07;

/** The height of hints over small things, clear of the tags of a pet that stands there. */
const SMALL = 3.85;

const KEPT_ICONS = 64;

/** The tiles of whatever an id names, how high its hint hangs, and what it is. */
function rectOf(ctx: CityContext, id: string): (TileRect & { height: number; sign: Signed }) | null {
  const { officials, plots, fields, stalls, nodes, teleports } = ctx.data.city;
  const named = <R extends Named>(records: readonly R[]) => records.find((entry) => entry.id === id);
  const sized = (kind: string | undefined, record: Named & TileRect, height: number) => {
    const { x, y, w, h } = record;
    return { x, y, w, h, height, sign: signed(kind, idOf(record), { x: x + w / 2, z: y + h / 2 }) };
  };
  const official = named(officials);
  if (official) {
    // A gate is no building that one visits: whoever taps it goes there.
    const kind = official.kind === 'gate' ? undefined : 'official';
    return sized(kind, official, Math.min(9, 0.9 * finite(official.height, 3) + 3.4));
  }
  const plot = named(plots);
  if (plot) return sized('plot', plot, 5);
  const field = named(fields);
  if (field) return sized('field', field, SMALL);
  const spots: Record<string, readonly (Named & Point)[]> = { stall: stalls, node: nodes, teleport: teleports };
  for (const [kind, records] of Object.entries(spots)) {
    const spot = named(records);
    if (spot) return sized(kind, { ...spot, w: 1, h: 1 }, SMALL);
  }
  return null;
}

/** The highest ground of some tiles: piers stand above the land around them. */
function highest(ctx: CityContext, x0: number, y0: number, x1: number, y1: number): number {
  let top = 0;
  for (let y = Math.floor(y0); y < y1; y++)
    for (let x = Math.floor(x0); x < x1; x++) top = Math.max(top, groundHeight(ctx.tileAt(x, y)));
  return top;
}

function paintHint(icon: string): CanvasTexture {
  return canvasTexture(128, 128, (g) => {
    g.lineWidth = 8;
    g.lineJoin = 'round';
    g.strokeStyle = 'rgba(60,30,10,.9)';
    g.textAlign = 'center';
    g.textBaseline = 'middle';
    g.beginPath();
    if (icon === '!') {
      g.arc(64, 64, 52, 0, 2 * Math.PI);
      g.fillStyle = '#ffcf3a';
    } else {
      // One outline round bubble and tail.
      g.moveTo(48, 94);
      g.lineTo(40, 118);
      g.lineTo(70, 94);
      g.arcTo(118, 94, 118, 14, 26);
      g.arcTo(118, 14, 10, 14, 26);
      g.arcTo(10, 14, 10, 94, 26);
      g.arcTo(10, 94, 48, 94, 26);
      g.closePath();
      g.fillStyle = '#ffffff';
    }
    g.fill();
    g.stroke();
    g.fillStyle = icon === '!' ? '#5a2a0a' : '#5a3a1a';
    g.font = `bold ${icon === '!' ? 78 : 54}px system-ui, sans-serif`;
    g.fillText(icon === '...' ? '…' : icon, 64, icon === '!' ? 68 : 54);
  });
}

export function createMarks(ctx: CityContext) {
  const hints = new Group();
  const rings = new Group();
  // Where one that has gone still hangs, it comes back by itself.
  const icons = new Kept<CanvasTexture>(KEPT_ICONS, (texture) => texture.dispose());
  let ids: string[] = [];
  /** Hints for what has not arrived yet. */
  let waiting: Hint[] = [];

  const marker = new Mesh(
    sharedShape('walk marker', () => new RingGeometry(0.32, 0.46, 32).rotateX(-Math.PI / 2)),
    new MeshBasicMaterial({ transparent: true, side: DoubleSide, depthWrite: false, toneMapped: false }),
  );
  marker.visible = false;
  hints.renderOrder = 10;
  ctx.scene.add(hints, rings, marker);

  function clearHints(): void {
    for (const hint of [...hints.children]) {
      hint.removeFromParent();
      (hint as Sprite).material.dispose();
    }
  }

  function addHint({ id, icon }: Hint): boolean {
    const rect = rectOf(ctx, id);
    if (!rect) return false;
    // They point at things from afar: no haze and no tone takes their colour.
    const plain = { depthTest: false, transparent: true, fog: false, toneMapped: false };
    const sprite = new Sprite(new SpriteMaterial({ map: icons.get(icon, () => paintHint(icon)), ...plain }));
    sprite.position.set(rect.x + rect.w / 2, rect.height, rect.y + rect.h / 2);
    sprite.renderOrder = 10;
    sprite.userData.base = rect.height;
    hints.add(tag(sprite, { sign: rect.sign }));
    return true;
  }

  function drawRings(): void {
    for (const child of [...rings.children]) disposeTree(child);
    for (const id of ids) {
      const rect = rectOf(ctx, id);
      if (!rect) continue;
      const r = Math.max(rect.w, rect.h) * 0.62 + 0.4;
      const light = { transparent: true, depthWrite: false, toneMapped: false };
      const ring = new Mesh(
        new RingGeometry(r, r + 0.18, 48).rotateX(-Math.PI / 2),
        new MeshBasicMaterial({ color: 0xffd46a, side: DoubleSide, ...light }),
      );
      const column = new Mesh(cylinder(8), new MeshBasicMaterial({ color: 0xffe9a8, opacity: 0.12, ...light }));
      column.scale.set(2 * r, 6, 2 * r);
      const [x, z] = [rect.x + rect.w / 2, rect.y + rect.h / 2];
      ring.position.set(x, highest(ctx, x - r, z - r, x + r, z + r) + ABOVE, z);
      column.position.set(x, 3, z);
      ring.userData.ring = true;
      rings.add(ring, column);
    }
  }

  return {
    /** They hang over what they point at, and answer taps as that does. */
    hints,
    /** The city has changed: things have moved, or have only now arrived. */
    refresh(): void {
      drawRings();
      waiting = waiting.filter((hint) => !addHint(hint));
    },
    highlight(next: string[]): void {
      ids = list(next).map((id) => text(id));
      drawRings();
    },
    setHints(next: Hint[]): void {
      clearHints();
      waiting = list(next)
        .map(record<Hint>)
        .map(({ id, icon }) => ({ id: text(id), icon: text(icon, '!') || '!' }))
        .filter((hint) => !addHint(hint));
    },
    setMarker(tile: Point | null): void {
      marker.visible = tile !== null && Number.isFinite(tile.x) && Number.isFinite(tile.y);
      if (tile && marker.visible) marker.position.set(tile.x + 0.5, 0, tile.y + 0.5);
    },
    update(): void {
      const t = ctx.now / 1000;
      if (marker.visible) {
        const q = (performance.now() / 900) % 1;
        marker.scale.setScalar(0.8 + 0.6 * q);
        marker.material.opacity = 0.9 * (1 - q);
        const { x, z } = marker.position;
        marker.position.y = highest(ctx, x, z, x, z) + ABOVE;
      }
      const breath = Math.sin(2.2 * t);
      for (const child of rings.children) {
        const { material } = child as Mesh<RingGeometry, MeshBasicMaterial>;
        if (child.userData.ring) child.scale.setScalar(1 + 0.04 * breath);
        material.opacity = child.userData.ring ? 0.55 + 0.3 * breath : 0.08 + 0.05 * breath;
      }
      const k = ctx.overview ? 3 : 1;
      for (const hint of hints.children) {
        const base = hint.userData.base as number;
        hint.position.y = base * (ctx.overview ? 1.2 : 1) + Math.sin(3 * t + hint.position.x) * 0.15 * k;
        hint.scale.setScalar((1.3 + 0.05 * Math.sin(6 * t)) * k);
      }
    },
    dispose(): void {
      clearHints();
      icons.clear();
      for (const part of [hints, rings, marker]) disposeTree(part);
    },
  };
}
