/** The marches' plates: whose column it is and when it arrives, which army walks there, who fights. */

import type { EngineKind } from '../../../art/war/engines/kinds.ts';
import { emblemOf } from '../../../art/war/flags/emblems.ts';
import { paintFlag } from '../../../art/war/flags/team-flag.ts';
import type { SoldierKind } from '../../../art/war/troops/kinds.ts';
import { pill } from '../../../core/label.ts';
import { cssColor, lookup } from '../../../core/outside.ts';
import { minutes } from '../../../services/text/countdown.ts';
import { fitLine, localName, T, type Word } from '../../../services/text/text.ts';
import type { LabelKind } from '../labels.ts';
import type { ArmyLook, Column } from './columns.ts';

/**
 * `time` is either empty or brings its own separator, as timeLeft writes it.
 */
interface NameWords {
  name: string;
  time: string;
  team: number;
  emblem: string;
  ink: string;
}

const OWN = '#ffe27a';
const BEATEN = '#e8c8b8';
const OTHERS = '#ffffff';

/** Over the head of a column or a field army: the legion's flag and its owner. */
export const NAME_PLATE: LabelKind<NameWords> = {
  name: 'march',
  width: 256,
  height: 64,
  size: 0.75,
  order: 18,
  steady: 15,
  near: 11,
  letters: 26,
  stacks: true,
  ticking: ['time'],
  paint(g, { name, time, team, emblem, ink }, width) {
    const line = fitLine(g, name, 26, 180, time);
    const wide = g.measureText(line).width + 72;
    const left = (width - wide) / 2;
    pill(g, 'rgba(28,20,12,0.72)', [left, 10, wide, 44], 12);
    paintFlag(g, { color: team, emblem }, left + 8, 16, 44);
    g.fillStyle = ink;
    g.textBaseline = 'middle';
    g.fillText(line, left + 60, 33);
  },
};

/**
 * An empty owner name gives way to the general's. `mine` goes before `beaten`: the own army keeps
 * its colour even when it has lost.
 */
export const nameWords = (
  { ownerName, general, team, emblem, mine }: ArmyLook,
  time = '',
  beaten = false,
): NameWords => ({
  name: ownerName || localName(general?.name),
  time,
  team,
  emblem: emblemOf(emblem ?? 'sword'),
  ink: mine ? OWN : beaten ? BEATEN : OTHERS,
});

/** How long the own army has still to go. */
export function timeLeft({ mine, arr }: Column, now: number): string {
  // Rounded up, so 1,200 ms count as 2 seconds and the last millisecond still as one; from the
  // arrival on, the word stands instead.
  if (!mine) return '';
  const s = Math.ceil((arr - now) / 1000);
  return ` · ${s > 0 ? minutes(s) : T('到达')}`;
}

interface Note {
  text: string;
  /** In CSS. */
  ground: string;
}

/**
 * Heights are shares of the plate, since notes and banners differ in theirs. The outline follows
 * the path that `pill` leaves behind, so no other path may begin before `stroke`. At most `width -
 * 2` is filled, which leaves room for that outline.
 */
function paintNote(g: CanvasRenderingContext2D, { text, ground }: Note, width: number, height: number): void {
  const line = fitLine(g, text, 0.46 * height, width - 22);
  const wide = g.measureText(line).width + 20;
  pill(g, ground, [(width - wide) / 2, 0.12 * height, wide, 0.76 * height], 10);
  g.lineWidth = 3;
  g.strokeStyle = 'rgba(30,16,8,0.85)';
  g.stroke();
  g.fillStyle = '#fff';
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillText(line, width / 2, 0.52 * height);
}

/** What happens at a place. */
export const NOTE: LabelKind<Note> = {
  name: 'note',
  width: 192,
  height: 56,
  size: 0.68,
  order: 18,
  steady: 15,
  near: 11,
  letters: 26,
  stacks: true,
  paint: paintNote,
};
/** Before each army of a column. */
export const BANNER: LabelKind<Note> = {
  name: 'banner',
  width: 192,
  height: 48,
  size: 0.55,
  order: 17,
  steady: 15,
  near: 11,
  letters: 22,
  stacks: true,
  paint: paintNote,
};

/**
 * The key type makes a new kind of soldier or engine fail to compile until it has an entry here.
 */
const KINDS: Readonly<Record<SoldierKind | EngineKind, readonly [icon: string, name: Word]>> = {
  infantry: ['⚔', '步兵'],
  recruit: ['🛡', '新兵'],
  archer: ['🏹', '弓兵'],
  cavalry_horse: ['🐎', '骑兵'],
  cavalry_elephant: ['🐘', '象兵'],
  engineer: ['🔨', '工兵'],
  catapult: ['🪨', '投石车'],
  cannon: ['💥', '火炮'],
  ram: ['🪵', '攻城车'],
  ladder: ['🪜', '云梯'],
  tower_cart: ['🗼', '箭塔车'],
};

/**
 * The army's own name goes before that of its kind. A kind without an entry and without a name
 * leaves the bare ⚑, its trailing space trimmed. `d9` is appended as the alpha, about 85%, so the
 * colour has to come as six hex digits.
 */
export function bannerWords({ kind, armyName, team }: ArmyLook): Note {
  const [icon, name] = lookup(KINDS, kind, ['⚑', ''] as const);
  return { text: `${icon} ${armyName || (name && T(name))}`.trim(), ground: `${cssColor(team)}d9` };
}
