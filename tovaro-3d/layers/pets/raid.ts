/**
 * Who may be raided: a sword over every pet in raid mode, a granary with open doors beside its plot and fields,
 * and over the own sword the time that the mode is locked on.
 */

import { type Camera, Group, type Object3D } from 'three';
import { Label, pill } from '../../core/label.ts';
import { clamp } from '../../core/motion.ts';
import { finite, lookup, parseTime, record, text } from '../../core/outside.ts';
import { tag } from '../../model/chunk-site.ts';
import type { PvpRecord } from '../../records.ts';
import { hms } from '../../services/text/countdown.ts';
import { T, writeLine } from '../../services/text/text.ts';
import { sizeSign } from '../live/labels.ts';
import type { RaidLayer } from './api.ts';
import { createGranaries } from './raid/granaries.ts';
import { createSwords } from './raid/swords.ts';

/** Which corner of the plot is its front right one (0 the near, 1 the far edge), and how the granary turns there. */
const CORNERS = {
  north: [0, 0, Math.PI],
  east: [1, 0, Math.PI / 2],
  west: [0, 1, -Math.PI / 2],
  south: [1, 1, 0],
} as const;
const INSET = 0.7;

/** The share of the plate's height that its letters take. */
const LOCK_LETTERS = 28 / 56;

const isOn = (pvp: unknown) => Boolean(record<PvpRecord>(pvp).on);

function paintLock(g: CanvasRenderingContext2D, words: string): void {
  pill(g, 'rgba(120,20,12,.85)', [4, 4, 312, 48], 12);
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillStyle = '#fff0d8';
  writeLine(g, words, [160, 30], 28, 296);
}

export function createPvpLayer(scene: Object3D): RaidLayer {
  const group = tag(new Group(), { noPick: true });
  group.name = 'pvp';
  scene.add(group);
  const swords = createSwords(group);
  const granaries = createGranaries(group);
  const lock = new Label({ width: 320, height: 56, renderOrder: 6, paint: paintLock });
  lock.sprite.visible = false;
  group.add(lock.sprite);
  let own: { key: string; lockedUntil: number } | null = null;
  let last = Number.NaN;

  function showLock(serverMs: number, camera: Camera, height: number): void {
    const left = own ? own.lockedUntil - serverMs : 0;
    const sword = own && swords.get(own.key);
    lock.sprite.visible = left > 0 && sword != null && sword.size > 0;
    if (!lock.sprite.visible) return;
    const words = `⚔ ${T('互抢中')} · ${T('剩')} ${hms(left)}`;
    lock.set(words, words);
    const { at, size } = sword!;
    lock.sprite.position.set(at.x, at.y + 0.8 * size, at.z);
    sizeSign(lock.sprite, [2.3 * size, 0.4 * size], LOCK_LETTERS, camera, height);
  }

  function dropPet(key: string): void {
    swords.drop(key);
    if (own?.key === key) own = null;
  }

  return {
    dropPet,

    setPet(key, head, pvp, mine, tags = 0) {
      if (!isOn(pvp)) dropPet(key);
      else if (swords.set(key, head, tags) && mine)
        own = { key, lockedUntil: parseTime(record<PvpRecord>(pvp).lockedUntil) };
    },

    setPlot(plot, pvp) {
      const [x, y, w, h] = [finite(plot.x, 0), finite(plot.y, 0), finite(plot.w, 4), finite(plot.h, 4)];
      const [right, front, yaw] = lookup(CORNERS, plot.facing, CORNERS.south);
      const corner = (start: number, length: number, far: 0 | 1) => (far ? start + length - INSET : start + INSET);
      granaries.set(`p:${text(plot.id)}`, isOn(pvp), corner(x, w, right), corner(y, h, front), yaw, 1.3);
    },

    setField(field, pvp) {
      const [x, y] = [finite(field.x, 0), finite(field.y, 0)];
      granaries.set(`f:${text(field.id)}`, isOn(pvp), x + 0.45, y + 0.45, Math.PI / 4, 1);
    },

    dropPlot: (id) => granaries.drop(`p:${id}`),
    dropField: (id) => granaries.drop(`f:${id}`),

    tick(ms, camera, serverMs, height = Number.POSITIVE_INFINITY) {
      const dt = clamp((ms - last) / 1000 || 0, 0, 0.25);
      last = ms;
      camera.updateMatrixWorld();
      swords.tick(ms / 1000, camera);
      granaries.tick(ms / 1000, dt, camera);
      showLock(serverMs, camera, height);
    },

    dispose() {
      swords.dispose();
      granaries.dispose();
      lock.dispose();
      group.removeFromParent();
    },
  };
}
