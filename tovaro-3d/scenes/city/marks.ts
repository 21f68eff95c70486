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
import { canvasTexture } from '../../core/label.ts';
import type { Point } from '../../core/motion.ts';
import { finite, list, record, text } from '../../core/outside.ts';
import { cylinder, sharedShape } from '../../core/shapes.ts';
import type { TileRect } from '../../model/types.ts';
import type { CityContext } from './context.ts';

export interface Hint {
  id: string;
  icon: string;
}

/** The height of hints over small things, clear of the tags of a pet that stands there. */
const SMALL = 3.2;

/** The tiles of whatever an id names, and how high its hint hangs. */
function rectOf(ctx: CityContext, id: string): (TileRect & { height: number }) | null {
  const { officials, plots, fields, stalls, nodes, teleports } = ctx.data.city;
  const named = <R extends { id: string }>(records: readonly R[]) => records.find((entry) => entry.id === id);
  const sized = ({ x, y, w, h }: TileRect, height: number) => ({ x, y, w, h, height });
  const official = named(officials);
  if (official) return sized(official, Math.min(9, 0.9 * finite(official['height'], 3) + 3.4));
  const plot = named(plots);
  if (plot) return sized(plot, 5);
  const field = named(fields);
  if (field) return sized(field, SMALL);
  const spot = named(stalls) ?? named(nodes) ?? named(teleports);
  return spot ? sized({ ...spot, w: 1, h: 1 }, SMALL) : null;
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
  const icons = new Map<string, CanvasTexture>();
  let ids: string[] = [];

  const marker = new Mesh(
    sharedShape('walk marker', () => new RingGeometry(0.32, 0.46, 32).rotateX(-Math.PI / 2)),
    new MeshBasicMaterial({ transparent: true, side: DoubleSide, depthWrite: false }),
  );
  marker.visible = false;
  hints.renderOrder = 10;
  ctx.scene.add(hints, rings, marker);

  function iconOf(icon: string): CanvasTexture {
    let texture = icons.get(icon);
    if (!texture) {
      texture = paintHint(icon);
      icons.set(icon, texture);
    }
    return texture;
  }

  function clearHints(): void {
    for (const hint of [...hints.children]) {
      hint.removeFromParent();
      (hint as Sprite).material.dispose();
    }
  }

  function refresh(): void {
    for (const child of [...rings.children]) disposeTree(child);
    for (const id of ids) {
      const rect = rectOf(ctx, id);
      if (!rect) continue;
      const r = Math.max(rect.w, rect.h) * 0.62 + 0.4;
      const light = { transparent: true, depthWrite: false };
      const ring = new Mesh(
        new RingGeometry(r, r + 0.18, 48).rotateX(-Math.PI / 2),
        new MeshBasicMaterial({ color: 0xffd46a, side: DoubleSide, ...light }),
      );
      const column = new Mesh(cylinder(8), new MeshBasicMaterial({ color: 0xffe9a8, opacity: 0.12, ...light }));
      column.scale.set(2 * r, 6, 2 * r);
      ring.position.set(rect.x + rect.w / 2, 0.08, rect.y + rect.h / 2);
      column.position.set(ring.position.x, 3, ring.position.z);
      ring.userData['ring'] = true;
      rings.add(ring, column);
    }
  }

  return {
    refresh,
    highlight(next: string[]): void {
      ids = list(next).map((id) => text(id));
      refresh();
    },
    setHints(next: Hint[]): void {
      clearHints();
      for (const entry of list(next)) {
        const { id, icon } = record(entry);
        const rect = rectOf(ctx, text(id));
        if (!rect) continue;
        const material = new SpriteMaterial({
          map: iconOf(text(icon, '!') || '!'),
          depthTest: false,
          transparent: true,
        });
        const sprite = new Sprite(material);
        sprite.position.set(rect.x + rect.w / 2, rect.height, rect.y + rect.h / 2);
        sprite.renderOrder = 10;
        sprite.userData['base'] = rect.height;
        hints.add(sprite);
      }
    },
    setMarker(tile: Point | null): void {
      marker.visible = tile !== null && Number.isFinite(tile.x) && Number.isFinite(tile.y);
      if (tile && marker.visible) marker.position.set(tile.x + 0.5, 0.07, tile.y + 0.5);
    },
    update(): void {
      const t = ctx.now / 1000;
      if (marker.visible) {
        const q = (performance.now() / 900) % 1;
        marker.scale.setScalar(0.8 + 0.6 * q);
        marker.material.opacity = 0.9 * (1 - q);
      }
      const breath = Math.sin(2.2 * t);
      for (const child of rings.children) {
        const { material } = child as Mesh<RingGeometry, MeshBasicMaterial>;
        if (child.userData['ring']) child.scale.setScalar(1 + 0.04 * breath);
        material.opacity = child.userData['ring'] ? 0.55 + 0.3 * breath : 0.08 + 0.05 * breath;
      }
      const k = ctx.overview ? 3 : 1;
      for (const hint of hints.children) {
        const base = hint.userData['base'] as number;
        hint.position.y = base * (ctx.overview ? 1.2 : 1) + Math.sin(3 * t + hint.position.x) * 0.15 * k;
        hint.scale.setScalar((1.3 + 0.05 * Math.sin(6 * t)) * k);
      }
    },
    dispose(): void {
      clearHints();
      for (const texture of icons.values()) texture.dispose();
      for (const part of [hints, rings, marker]) disposeTree(part);
    },
  };
}
