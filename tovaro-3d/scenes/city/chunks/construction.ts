/** What is being built on a plot, and the countdown above its scaffold. */

import { Label, pill } from '../../../core/label.ts';
import { clamp } from '../../../core/motion.ts';
import { finite, parseTime, record, text } from '../../../core/outside.ts';
import { fading, sizeSign } from '../../../layers/live/labels.ts';
import type { PetTask, Plot } from '../../../model/types.ts';
import type { OwnerRecord, TaskDetail } from '../../../records.ts';
import { hms } from '../../../services/text/countdown.ts';
import { T, writeLine } from '../../../services/text/text.ts';
import type { CityContext } from '../context.ts';
import { CH } from '../settings.ts';
import { chunkKey } from './versions.ts';

export interface ConstructionInfo {
  toLevel: number;
  /** Epoch milliseconds; absent when the records name no time, NaN when it can't be read. */
  start?: number;
  end?: number;
}

/** The first time that is given at all. */
function firstTime(...values: unknown[]): number | undefined {
  const given = values.find((value) => value !== undefined && value !== null && value !== '');
  return given === undefined ? undefined : parseTime(given);
}

function buildTask(ctx: CityContext, plot: Plot): PetTask | undefined {
  const owner = record<OwnerRecord>(plot.owner).key;
  const tasks = plot.mine ? [ctx.data.me?.pet?.task] : [];
  if (owner) tasks.push(...ctx.data.others.filter((pet) => pet.key === owner).map((pet) => pet.task));
  return (
    tasks.find((task) => {
      const plotId = text(record<TaskDetail>(task?.detail).plotId);
      return task?.kind === 'build' && (!plotId || plotId === plot.id);
    }) ?? undefined
  );
}

export function constructionOf(ctx: CityContext, plot: Plot): ConstructionInfo | null {
  const task = buildTask(ctx, plot);
  const b = plot.building;
  const next = finite(b?.level, 0) + 1;
  const planned = record<TaskDetail>(task?.detail).level;
  if (b?.state === 'building')
    return {
      toLevel: Number(b.toLevel ?? b.nextLevel ?? planned ?? next) || next,
      start: firstTime(b.startedAt, task?.startedAt),
      end: firstTime(b.endsAt, b.readyAt, task?.endsAt),
    };
  const end = firstTime(task?.endsAt);
  if (!task || end === undefined || !(end > ctx.now)) return null;
  return { toLevel: Number(planned ?? next) || next, start: firstTime(task.startedAt), end };
}

/** Has what lacks a building site built again: of some only the builder's task tells, which comes with no chunk. */
export function renewSites(ctx: CityContext): void {
  const { city, me, others } = ctx.data;
  const builds = (task: PetTask | null | undefined) => task?.kind === 'build';
  const builders = new Set<unknown>(others.filter(({ task }) => builds(task)).map(({ key }) => key));
  const own = builds(me?.pet?.task);
  if (!own && builders.size === 0) return;
  for (const plot of city.plots) {
    if (!(own && plot.mine) && !builders.has(record<OwnerRecord>(plot.owner).key)) continue;
    const chunk = ctx.chunks.get(chunkKey(Math.floor(plot.x / CH), Math.floor(plot.y / CH)));
    if (chunk && !chunk.sites.includes(plot.id) && constructionOf(ctx, plot)) chunk.renewAt = ctx.now;
  }
}

const SIZE = [2.6, 0.55] as const;
/** The share of the plate's height that its letters take. */
const LETTERS = 26 / 64;
/** From this far away the plate is gone. */
const GONE = 45;

/** A plate with the time left and a bar; `update` paints at most once a second. */
export function countdown(ctx: CityContext, plot: Plot, built: ConstructionInfo) {
  const label = new Label<ConstructionInfo>({
    width: 384,
    height: 64,
    depthTest: true,
    renderOrder: 6,
    paint(g, { start, end }) {
      const left = end === undefined ? 0 : end - ctx.now;
      pill(g, 'rgba(40,24,12,0.82)', [4, 4, 376, 56], 12);
      g.fillStyle = '#ffe9b0';
      g.textAlign = 'center';
      g.textBaseline = 'middle';
      const timed = end !== undefined && Number.isFinite(end);
      const words = timed ? `${T('施工中')} · ${T('剩')} ${hms(left)}` : T('施工中');
      // The house itself changes with the server's word.
      writeLine(g, timed && left <= 0 ? T('完成') : words, [192, 24], 26, 360);
      const span = start !== undefined && end !== undefined ? end - start : 0;
      g.fillStyle = 'rgba(255,255,255,0.18)';
      g.fillRect(24, 44, 336, 10);
      g.fillStyle = '#e8b84a';
      g.fillRect(24, 44, span > 0 ? 336 * clamp(1 - left / span, 0, 1) : 0, 10);
    },
  });
  const { sprite } = label;
  // It grows upwards, clear of the scaffold.
  sprite.center.y = 0;
  let live = built;
  let { me, others } = ctx.data;
  const update = (): void => {
    sizeSign(sprite, SIZE, LETTERS, ctx.camera, ctx.size.height);
    sprite.material.opacity = fading(sprite.position.distanceTo(ctx.camera.position), GONE);
    // Pets' tasks come anew with their records, every few seconds.
    if (me !== ctx.data.me || others !== ctx.data.others) {
      ({ me, others } = ctx.data);
      // A task that has just run out keeps counting from what was known at the build.
      live = constructionOf(ctx, plot) ?? built;
    }
    label.set(String(live.end === undefined ? '' : Math.max(0, Math.ceil((live.end - ctx.now) / 1000))), live);
  };
  update();
  return { sprite, update };
}
