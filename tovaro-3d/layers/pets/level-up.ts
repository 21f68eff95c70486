/** A new level: a pillar of light, rings on the ground, stars that fly up, and big words. */

import { type Object3D, Vector3 } from 'three';
import { Label } from '../../core/label.ts';
import { fitFont } from './gain-label.ts';
import type { Gains } from './gains.ts';
import type { GatherFx } from './gather/prop.ts';

const GOLD = 0xffe08a;
const WIDTH = 512;
const HEIGHT = 160;

function paintWords(g: CanvasRenderingContext2D, words: string): void {
  const lines = words.split('\n');
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.lineJoin = 'round';
  g.lineWidth = 12;
  g.strokeStyle = 'rgba(110,50,0,.95)';
  const gold = g.createLinearGradient(0, 30, 0, 130);
  gold.addColorStop(0, '#fff6c0');
  gold.addColorStop(1, '#ffb020');
  g.fillStyle = gold;
  for (const [i, whole] of lines.entries()) {
    const line = fitFont(g, whole, '900', lines.length > 1 ? 66 : 96, 496);
    const y = 84 + 64 * (i - (lines.length - 1) / 2);
    g.strokeText(line, WIDTH / 2, y);
    g.fillText(line, WIDTH / 2, y);
  }
}

interface LevelUpFx extends Pick<GatherFx, 'flash' | 'burst'>, Pick<Gains, 'float'> {}

export function celebrateLevel(pet: Object3D, words: string, { flash, burst, float }: LevelUpFx, low: boolean): void {
  const foot = pet.position;
  const at = (height: number) => new Vector3(foot.x, foot.y + height, foot.z);
  flash({ shape: 'pillar', at: at(0), from: 1, to: 1, life: 1.8, color: GOLD });
  flash({ shape: 'ring', at: at(0.06), from: 0.5, to: 3.2, life: 1, color: GOLD });
  flash({ shape: 'ring', at: at(0.08), from: 0.3, to: 2, life: 0.8, color: 0xffffff });
  const stars = low ? 8 : 16;
  for (let i = 0; i < stars; i++) {
    const angle = (2 * Math.PI * i) / stars;
    const speed = new Vector3(1.6 * Math.cos(angle), 3 + 1.5 * Math.random(), 1.6 * Math.sin(angle));
    const color = i % 3 === 0 ? 0xfff6c8 : 0xffd84a;
    flash({ shape: 'star', at: at(1), from: 1.4, to: 0.6, life: 1.4 + 0.4 * Math.random(), color, speed });
  }
  burst('levelSparks', at(1.2));
  const label = new Label({ width: WIDTH, height: HEIGHT, renderOrder: 25, paint: paintWords });
  label.set(words, words);
  float(label, pet, { height: 2.45, life: 2.6, rise: 0.8, size: 1.6 });
}
