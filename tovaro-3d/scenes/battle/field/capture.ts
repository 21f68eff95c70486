/** The point that armies fight for, and who takes it. */

import type { Vector3 } from 'three';
import { approach, clamp } from '../../../core/motion.ts';
import { out } from '../answers.ts';
import type { CaptureRecord } from '../records.ts';
import type { BattleState } from '../state.ts';
import { setFlag } from './deco.ts';

export interface Capture {
  /** Where it is and how far it reaches; null in battles without one. */
  point: { at: Vector3; r: number } | null;
  holder: string | null;
  /** The team that takes it now. */
  by: string | null;
  /** 0 to 1, and the same as it is shown. */
  progress: number;
  shown: number;
  /** The last values as they came. */
  raw: CaptureRecord;
}

export const createCapture = (): Capture => ({
  point: null,
  holder: null,
  by: null,
  progress: 0,
  shown: 0,
  raw: {},
});

/** Without a need of steps, progress is a share, or counts in thirtieths. */
const THIRTIETHS = 30;

/** Takes what a record tells of the point; `instant` shows it at once, and always answers. */
export function setCapture(s: BattleState, record: CaptureRecord, instant = false): void {
  const { capture } = s;
  const before = { ...capture };
  const raw = (capture.raw = { ...capture.raw, ...record });
  const { progress } = record;
  if (record.holder !== undefined) capture.holder = record.holder;
  if (record.by !== undefined) capture.by = record.by;
  if (progress !== undefined) {
    const whole = raw.need === undefined ? (progress > 1 ? THIRTIETHS : 1) : Math.max(1, raw.need);
    capture.progress = clamp(progress / whole, 0, 1);
  } else if (record.by === null) capture.progress = 0;
  if (instant) capture.shown = capture.progress;
  setFlag(s);
  const moved = Math.abs(capture.progress - before.progress) > 0.001;
  if (!instant && !moved && capture.holder === before.holder && capture.by === before.by) return;
  out(s, {
    type: 'warCapture',
    holder: capture.holder,
    by: capture.by,
    progress: capture.progress,
    ...(raw.need !== undefined && { steps: raw.progress ?? 0, need: raw.need }),
  });
}

/** In every frame: lets the shown progress follow. */
export function easeCapture({ capture }: BattleState, _t: number, dt: number): void {
  capture.shown += (capture.progress - capture.shown) * approach(2.5, dt);
}
