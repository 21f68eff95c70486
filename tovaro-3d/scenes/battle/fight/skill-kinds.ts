/** The commanders' skills, a row for each. */

import type { CrownId } from '../../../art/pets/types.ts';
import { known, lookup } from '../../../core/outside.ts';
import type { Word } from '../../../services/text/text.ts';

/** Those that nobody here knows are "other". */
export type Skill = 'puff' | 'star' | 'bun' | 'bow' | 'shield' | 'awe' | 'guard' | 'regen' | 'chain' | 'other';

export interface SkillStyle {
  /** The main colour, the bright core, the accent. */
  c1: number;
  c2: number;
  c3: number;
  /** Light and deep, for texts. */
  css: readonly [light: string, deep: string];
}

interface Casting {
  big: boolean;
  /** Seconds from its start until the skill is let go, and until the pet is itself again. */
  release: number;
  end: number;
}

/** Big skills belong to a pet's class, all others to its crown. */
const BIG: Casting = { big: true, release: 0.42, end: 1.4 };
const SMALL: Casting = { big: false, release: 0.22, end: 1.25 };

interface SkillRow {
  /** Where the server leaves it without one. */
  name: Word | '';
  /** Other words under which it comes. */
  aliases: readonly string[];
  crown?: CrownId;
  casting: Casting;
  /** What is marked on the ground, where the server does not tell; else each target is. */
  area?: 'line' | 'circle';
  style: SkillStyle;
}

const CYAN: SkillStyle = { c1: 0x5ae0ff, c2: 0xe8fdff, c3: 0x2a6aff, css: ['#c8f8ff', '#2aa8ff'] };

/** It comes under its name and its crown's, too. */
const ofCrown = (crown: CrownId, name: Word, style: SkillStyle): SkillRow => ({
  name,
  aliases: [name, crown],
  crown,
  casting: SMALL,
  style,
});

export const SKILLS: Readonly<Record<Skill, SkillRow>> = {
  puff: { name: '穿透重击', aliases: ['剑气斩'], casting: BIG, area: 'line', style: CYAN },
  star: {
    name: '星落眩晕',
    aliases: ['天雷'],
    casting: BIG,
    area: 'circle',
    style: { c1: 0xffd84a, c2: 0xfff8d0, c3: 0x9a60ff, css: ['#fff0a0', '#a070ff'] },
  },
  bun: {
    name: '包子震击',
    aliases: ['爱心冲击'],
    casting: BIG,
    area: 'circle',
    style: { c1: 0xff6ab0, c2: 0xffe6f2, c3: 0x6af08a, css: ['#ffd6ea', '#ff4f9a'] },
  },
  bow: {
    name: '三连射',
    aliases: ['箭雨'],
    casting: BIG,
    style: { c1: 0x8cf05a, c2: 0xf4ffd8, c3: 0xffd54a, css: ['#eaffc8', '#3ab85a'] },
  },
  shield: ofCrown('silver', '银辉护体', { c1: 0xd8e4ff, c2: 0xffffff, c3: 0x8aa0d8, css: ['#ffffff', '#9ab0d8'] }),
  awe: ofCrown('black', '王者威压', { c1: 0x9a40ff, c2: 0xe8c8ff, c3: 0xff3a7a, css: ['#e8c8ff', '#7a2ad8'] }),
  guard: ofCrown('diamond', '钻石壁垒', { c1: 0x6af0ff, c2: 0xe8ffff, c3: 0x3a7aff, css: ['#e0ffff', '#3ac8e8'] }),
  regen: ofCrown('gold', '黄金之心', { c1: 0xffd040, c2: 0xfff6c8, c3: 0x6af08a, css: ['#fff2b0', '#e0a020'] }),
  chain: ofCrown('purplegold', '紫电追击', { c1: 0xb870ff, c2: 0xf0e0ff, c3: 0x5a7aff, css: ['#f0dcff', '#9a4af0'] }),
  other: { name: '', aliases: [], casting: SMALL, style: CYAN },
};

export const SKILL_WORDS = Object.keys(SKILLS) as readonly Skill[];
const ALIASES = Object.fromEntries(SKILL_WORDS.flatMap((skill) => SKILLS[skill].aliases.map((word) => [word, skill])));

/** The skill that the host names by any of its words. */
export const skillOf = (word: string): Skill => lookup(ALIASES, word, known(SKILLS, word, 'other'));
