/** The sides' formations: each squad moves its soldiers into the shape, and a notice names it. */

import { FR } from '../../../art/war/effects/glow-particles.ts';
import { clamp, lerp, type Spot, smooth01 } from '../../../core/motion.ts';
import { cssColor, lookup } from '../../../core/outside.ts';
import { T, Tf, type Word } from '../../../services/text/text.ts';
import { other } from '../grid.ts';
import type { FormationDef, Side, WarOpen } from '../records.ts';
import { redraw, type SquadState } from '../squad.ts';
import { slots } from './layouts.ts';
import type { LandState } from './state.ts';

interface Form {
  name: Word;
  layout: string;
  colour: number;
  atk?: number;
  def?: number;
}

/**
 * Stands in for whatever the battle's own definitions leave out. The last four carry no numbers,
 * so their notice shows the name alone unless a definition gives some.
 */
const FORMS: Readonly<Record<string, Form>> = {
  naga: { name: '那伽冲阵', layout: 'wedge', colour: 0xff8a3a, atk: 15, def: -10 },
  lotus: { name: '莲花阵', layout: 'wide', colour: 0xff9ad0, atk: 5, def: 5 },
  stupa: { name: '佛塔方阵', layout: 'square', colour: 0xffd54a, atk: -10, def: 20 },
  wedge: { name: '锋矢阵', layout: 'wedge', colour: 0xff8a3a },
  scale: { name: '鱼鳞阵', layout: 'wide', colour: 0x8ad0ff },
  square: { name: '方圆阵', layout: 'square', colour: 0xffd54a },
  wide: { name: '横阵', layout: 'wide', colour: 0x8ad0ff },
};

/**
 * Both lists are indexed by soldier: entry i of each belongs to soldier i of the squad.
 */
interface FormationMove {
  style: string;
  t0: number;
  from: readonly Spot[];
  to: readonly Spot[];
}

export interface Formations {
  defs: Readonly<Record<string, FormationDef>>;
  readonly sides: Map<Side, string>;
  /**
   * By squad. A finished move stays here, since its style tells which formation the squad already
   * has; it goes when the squad is dead or missing.
   */
  readonly moves: Map<string, FormationMove>;
  /** How each squad was drawn up at first: later shapes are made of it. */
  readonly base: Map<string, readonly Spot[]>;
}

export const createFormations = (): Formations => ({ defs: {}, sides: new Map(), moves: new Map(), base: new Map() });

export function clearFormations({ formations: f }: LandState): void {
  // Replaced rather than emptied, because openFormations stores the battle record's own object
  // here.
  f.defs = {};
  for (const kept of [f.sides, f.moves, f.base]) kept.clear();
}

const SECONDS = 0.9;

const defOf = ({ formations }: LandState, id: string) => lookup(formations.defs, id, undefined);
const formOf = (id: string) => lookup(FORMS, id, undefined);
/**
 * Undefined for an id known to neither source; setSideForm and applyForm then leave everything as
 * it is.
 */
const layoutOf = (l: LandState, id: string) => defOf(l, id)?.layout ?? formOf(id)?.layout;

function nameOf(l: LandState, id: string): string {
  const form = formOf(id);
  // The definition's name comes first, then the built-in one, and the bare id if there is neither.
  return l.ctx.nameOf(defOf(l, id)?.name) || (form ? T(form.name) : id);
}

/** Such as "ATK +15% DEF −10%". */
function noteOf(l: LandState, id: string): string {
  const def = defOf(l, id);
  // The two numbers come from one source together: a definition with only an attack value hides
  // the built-in defence value too.
  const { atk, def: guard } = def?.atk !== undefined || def?.def !== undefined ? def : (formOf(id) ?? {});
  // Zero counts as nothing to tell, like a missing value, and is filtered out below.
  const part = (label: Word, value: number | undefined) =>
    value ? `${T(label)} ${value > 0 ? '+' : '−'}${Math.abs(value)}%` : '';
  return [part('攻', atk), part('防', guard)].filter(Boolean).join(' ');
}

/** The least distance between neighbours among different values. */
function gap(values: readonly number[], from: number, most: number): number {
  const sorted = [...values].sort((a, b) => a - b);
  const gaps = sorted.slice(1).map((value, i) => value - sorted[i]!);
  // Steps no greater than the threshold count as the same value. For 0, 0.05 and 0.5 with a
  // threshold of 0.12 only 0.45 remains; if no step remains, the upper limit is the answer.
  return Math.min(most, ...gaps.filter((one) => one > from));
}

/**
 * Gives indexes, not spots: greatest z first, which is the front, and within a rank by rising x.
 */
const ranked = (spots: readonly Spot[]) =>
  spots.map((_, i) => i).sort((i, j) => spots[j]!.z - spots[i]!.z || spots[i]!.x - spots[j]!.x);

/** Starts moving a squad into a formation; those in front stay in front. */
function applyForm(l: LandState, u: SquadState, id: string, t: number, instant: boolean): void {
  const layout = layoutOf(l, id);
  const { moves, base } = l.formations;
  // Machines, commanders and empty squads keep their places. A squad already in this formation, or
  // on its way, is not started again.
  if (u.machine || u.kind === 'commander' || u.soldiers.length === 0 || !layout || moves.get(u.id)?.style === id)
    return;
  // Copied the first time only. Measuring each new shape from the first one keeps the spacing from
  // drifting with every change.
  const own = base.get(u.id) ?? u.soldiers.map(({ spot: { x, z } }) => ({ x, z }));
  base.set(u.id, own);
  const gx = Math.max(
    0.32,
    gap(
      own.map(({ x }) => x),
      0.12,
      0.5,
    ),
  );
  // Rounded to tenths, so soldiers a little out of line still count as one row.
  const rows = [...new Set(own.map(({ z }) => Math.round(10 * z) / 10))];
  // Two or more different rows have at least one step above zero, so the infinite limit doesn't
  // come out. A single row has no step to measure and takes 0.5.
  const gz = rows.length > 1 ? Math.max(0.3, gap(rows, 0, Number.POSITIVE_INFINITY)) : 0.5;
  const places = slots(own.length, layout, gx, gz, Math.max(-9, ...own.map(({ z }) => z)));
  const order = ranked(places);
  const to: Spot[] = [];
  // The k-th soldier from the front gets the k-th place from the front. With soldiers ranked 2, 0,
  // 1 and places ranked 1, 0, 2, soldier 2 goes to place 1 and soldier 0 to place 0.
  for (const [k, soldier] of ranked(own).entries()) to[soldier] = places[order[k]!]!;
  // Starting from where they stand now lets a change in mid-move go on without a jump. Nine
  // seconds back is well past the length of a move, so an instant one is complete at once.
  const move = { style: id, t0: instant ? t - 9 : t, from: u.soldiers.map(({ spot: { x, z } }) => ({ x, z })), to };
  moves.set(u.id, move);
  // Needed here, as frameFormations passes over moves that are this old.
  if (instant) advance(u, move, t);
}

function advance(u: SquadState, { t0, from, to }: FormationMove, t: number): void {
  const share = smooth01(clamp((t - t0) / SECONDS, 0, 1));
  for (const [i, { spot, scattered }] of u.soldiers.entries()) {
    const [a, b] = [from[i], to[i]];
    // A soldier without an entry in both lists stays where it is.
    if (!a || !b) continue;
    const [x, z] = [lerp(a.x, b.x, share), lerp(a.z, b.z, share)];
    // Its scattered place moves along.
    scattered.x += x - spot.x;
    scattered.z += z - spot.z;
    // Only now may the spot change: the scattered place was shifted by the difference from the old
    // one.
    spot.x = x;
    spot.z = z;
  }
  redraw(u);
}

export function frameFormations({ formations, ctx }: LandState, t: number): void {
  for (const [id, move] of formations.moves) {
    const u = ctx.units.get(id);
    // Moves run 0.1 seconds over, so that a last frame can set the end positions exactly. After
    // that the squad is not redrawn from here.
    if (!u || u.dead) formations.moves.delete(id);
    else if (t - move.t0 < SECONDS + 0.1) advance(u, move, t);
  }
}

const who = ({ ctx }: LandState, side: Side) => ctx.sideName(side);

export function setSideForm(l: LandState, side: Side, id: string | undefined, t: number, instant: boolean): void {
  if (!id || !layoutOf(l, id)) return;
  const { ctx, formations, toasts } = l;
  const before = formations.sides.get(side);
  formations.sides.set(side, id);
  const squads = [...ctx.units.values()].filter((u) => u.side === side && !u.dead && !u.gone);
  for (const u of squads) applyForm(l, u, id, t, instant);
  // A repeated order still reaches squads that lack the formation, but only a real change is
  // announced.
  if (instant || id === before) return;
  const colour = formOf(id)?.colour ?? 0xffd54a;
  for (const u of squads) {
    if (!u.placed || u.machine) continue;
    const at = ctx.unitWorld(u).setY(0.08);
    ctx.vfx().disc(at, 1.5, { r1: 1.9, col: colour, life: 1.3, frame: FR.rune, spin: 1.4, alpha: 0.85 });
  }
  const words = { who: who(l, side), form: nameOf(l, id) };
  const note = noteOf(l, id);
  // The first formation of a side is worded as a plain statement, a later one as a change.
  const text = Tf(before ? '{who}变阵：{form}' : '{who}：{form}', words);
  toasts.show(note ? `${text}　${note}` : text, cssColor(side === ctx.mySide() ? 0xffe08a : 0xffb0a0));
}

/** Those who join take their side's formation. */
export function joinForm(l: LandState, u: SquadState | undefined, t: number): void {
  const id = u && l.formations.sides.get(u.side);
  // Instant, so newcomers don't march into place. Without a squad or a formation on its side
  // nothing happens.
  if (id) applyForm(l, u, id, t, true);
}

/** New figures take their side's formation. */
export function renewFormations(l: LandState): void {
  const { moves, base } = l.formations;
  // Without this applyForm would take the new figures for already drawn up, and the old base would
  // give the places of the former ones.
  moves.clear();
  base.clear();
  for (const u of l.ctx.units.values()) joinForm(l, u, l.ctx.now());
}

/** The battle begins in formation; a notice names both sides'. */
export function openFormations(l: LandState, { formations, formation }: WarOpen, t: number): void {
  const { ctx } = l;
  // Must come before the sides are set, since their layouts are looked up here.
  l.formations.defs = formations;
  // Instant also keeps each side's own notice back; the one below names both.
  for (const side of ['a', 'b'] as const) setSideForm(l, side, formation[side], t, true);
  const own = ctx.mySide();
  // The viewer's side comes first; a side without a formation leaves no gap in the line.
  const lines = [own, other(own)].flatMap((side) => {
    const id = l.formations.sides.get(side);
    return id ? `${who(l, side)} ${nameOf(l, id)}` : [];
  });
  if (lines.length > 0) ctx.later(t + 0.9, () => l.toasts.show(lines.join('　·　'), '#ffe08a'));
}
