/** The commanders' skills: their names, and the colours in which each shines. */

import { lookup } from '../../../core/outside.ts';

export interface SkillStyle {
  /** The main colour, the bright core, the accent. */
  c1: number;
  c2: number;
  c3: number;
  /** Light and deep, for texts. */
  css: readonly [light: string, deep: string];
}

/** The big ones, which belong to a commander's class. */
export const CLS: readonly string[] = ['puff', 'star', 'bun', 'bow'];

export const STY: Readonly<Record<string, SkillStyle>> = {
  puff: { c1: 0x5ae0ff, c2: 0xe8fdff, c3: 0x2a6aff, css: ['#c8f8ff', '#2aa8ff'] },
  star: { c1: 0xffd84a, c2: 0xfff8d0, c3: 0x9a60ff, css: ['#fff0a0', '#a070ff'] },
  bun: { c1: 0xff6ab0, c2: 0xffe6f2, c3: 0x6af08a, css: ['#ffd6ea', '#ff4f9a'] },
  bow: { c1: 0x8cf05a, c2: 0xf4ffd8, c3: 0xffd54a, css: ['#eaffc8', '#3ab85a'] },
  shield: { c1: 0xd8e4ff, c2: 0xffffff, c3: 0x8aa0d8, css: ['#ffffff', '#9ab0d8'] },
  awe: { c1: 0x9a40ff, c2: 0xe8c8ff, c3: 0xff3a7a, css: ['#e8c8ff', '#7a2ad8'] },
  guard: { c1: 0x6af0ff, c2: 0xe8ffff, c3: 0x3a7aff, css: ['#e0ffff', '#3ac8e8'] },
  regen: { c1: 0xffd040, c2: 0xfff6c8, c3: 0x6af08a, css: ['#fff2b0', '#e0a020'] },
  chain: { c1: 0xb870ff, c2: 0xf0e0ff, c3: 0x5a7aff, css: ['#f0dcff', '#9a4af0'] },
};

export const styleOf = (skill: string): SkillStyle => lookup(STY, skill, STY.puff!);

/** Names for skills that the server leaves without one. */
export const SKILL_ZH: Readonly<Record<string, string>> = {
  puff: '穿透重击',
  star: '星落眩晕',
  bun: '包子震击',
  bow: '三连射',
  shield: '银辉护体',
  awe: '王者威压',
  guard: '钻石壁垒',
  regen: '黄金之心',
  chain: '紫电追击',
};

/** Other words under which skills come: names, and the crowns they belong to. */
export const SKILL_ALIAS: Readonly<Record<string, string>> = {
  剑气斩: 'puff',
  天雷: 'star',
  爱心冲击: 'bun',
  箭雨: 'bow',
  银辉护体: 'shield',
  silver: 'shield',
  王者威压: 'awe',
  black: 'awe',
  钻石壁垒: 'guard',
  diamond: 'guard',
  黄金之心: 'regen',
  gold: 'regen',
  紫电追击: 'chain',
  purplegold: 'chain',
};

/** The crowns whose skills these are. */
export const CROWN_OF: Readonly<Record<string, string>> = {
  shield: 'silver',
  awe: 'black',
  guard: 'diamond',
  regen: 'gold',
  chain: 'purplegold',
};
