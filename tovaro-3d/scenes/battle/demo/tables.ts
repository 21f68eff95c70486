/** What the demo's fighters are worth, and who they are. The live battle never computes an outcome. */

import type { Side } from '../records.ts';

export const HP: Readonly<Record<string, number>> = {
  recruit: 600,
  infantry: 1000,
  archer: 700,
  cavalry_horse: 900,
  cavalry_elephant: 1500,
  catapult: 600,
  ram: 900,
  ladder: 500,
  tower_cart: 800,
  cannon: 500,
  arrow_tower: 1600,
  battery: 1600,
  palisade: 900,
  wall: 2400,
  gate: 5200,
};

export const ATK: Readonly<Record<string, number>> = {
  recruit: 45,
  infantry: 70,
  archer: 55,
  cavalry_horse: 80,
  cavalry_elephant: 110,
  catapult: 160,
  ram: 260,
  ladder: 0,
  tower_cart: 45,
  cannon: 190,
  arrow_tower: 50,
  battery: 120,
  palisade: 0,
  wall: 0,
  gate: 0,
};

export const MEN: Readonly<Record<string, number>> = {
  recruit: 120,
  infantry: 120,
  archer: 100,
  cavalry_horse: 60,
  cavalry_elephant: 20,
};

export const GEN = [
  ...['มะลิ', 'ข้าวปั้น', 'ทองดี', 'น้ำผึ้ง', 'ขนุน', 'บัวลอย'],
  ...['ใบเตย', 'กะทิ', 'ส้มโอ', 'ฟักทอง', 'ชาเย็น', 'ลูกชุบ'],
];
export const COLORS = ['orange', 'gold', 'pink', 'blue', 'white', 'green'];
export const GRADES = ['common', 'fine', 'rare', 'epic'];
export const SKILLS = ['puff', 'star', 'bun', 'bow', 'shield', 'awe', 'guard', 'regen', 'chain'];

export interface DemoTeam {
  id: string;
  side: Side;
  name: Readonly<Record<string, string>>;
  color?: string;
  emblem?: string;
}

const legion = (id: string, side: Side, names: readonly string[], color: string, emblem: string): DemoTeam => {
  const [zh, en, th] = names as [string, string, string];
  return { id, side, name: { zh, en, th }, color, emblem };
};

export const DEMO_TEAMS: readonly DemoTeam[] = [
  legion('L1', 'a', ['赤剑军团', 'Red Swords', 'กองดาบแดง'], '#d8382a', 'sword'),
  legion('L2', 'b', ['蓝象军团', 'Blue Elephants', 'กองช้างคราม'], '#3a6ad8', 'elephant'),
  legion('L3', 'a', ['金莲军团', 'Golden Lotus', 'กองบัวทอง'], '#e0a020', 'lotus'),
  { id: 'garrison', side: 'b', name: { zh: '守军', en: 'Garrison', th: 'กองรักษาการณ์' } },
  { id: 'volunteers', side: 'b', name: { zh: '义军', en: 'Volunteers', th: 'กองอาสา' } },
];

/** They fill the field in the stress test. */
export const MORE_TEAMS: readonly DemoTeam[] = [
  legion('L4', 'a', ['青龙军团', 'Jade Nagas', 'กองนาคหยก'], '#2a9a8a', 'naga'),
  legion('L5', 'b', ['紫星军团', 'Violet Stars', 'กองดาวม่วง'], '#8a4ad0', 'star'),
];
