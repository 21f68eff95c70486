import { expect, test } from 'vitest';
import { drawNothing } from '../core/test-drawing.ts';
import type { WarScene } from '../scenes/battle/api.ts';
import { makeLine } from '../scenes/battle/steps/test-lines.ts';
import { holdTime, squadAt } from '../scenes/battle/test-battle.ts';
import { createQuil } from './quil.ts';
import { scenes } from './scenes.ts';

drawNothing();
const units = [squadAt('a1', 3, 3), squadAt('b1', 3, 10)];
const fallen = { units: [{ id: 'a1', state: 'dead', hp: 0, men: 0 }] };

test('battles one after the other hear their own steps through the interface, however the line is', () => {
  const pass = holdTime();
  const root = document.createElement('div');
  root.style.cssText = 'position:fixed;inset:0;width:40px;height:60px';
  document.body.append(root);
  let war: WarScene | undefined;
  let played: number[] = [];
  const hear = (text: string) => {
    const { type, n } = JSON.parse(text);
    if (type === 'warStepDone') played.push(n);
  };
  const createWarScene: typeof scenes.createWarScene = (...given) => (war = scenes.createWarScene(...given)!);
  const quil = createQuil(root, hear, { ...scenes, createWarScene });
  quil.pause();
  // Ten steps take two seconds.
  const stepMs = 200;
  for (let seed = 1; seed <= 12; seed++) {
    const line = makeLine(seed);
    const { id, n, last, deploys, starts, begins, own, strange, deliveries, away } = line;
    quil.war({ op: 'open', id: 'last', n: last.n, mySide: 'a', phase: 'battle', stepMs, units });
    war!.bench(1);
    played = [];
    quil.war({ op: 'open', id, n, mySide: 'a', phase: deploys ? 'deploy' : 'battle', stepMs, units });
    let t = 0;
    const until = (next: number) => {
      for (; t < next; t += 1 / 12) {
        if (deploys && starts && t >= begins && t - 1 / 12 < begins) quil.war({ op: 'start' });
        if (away.some(([from, to]) => t >= from && t < to)) pass(stepMs / 12);
        else war!.bench(1);
      }
    };
    for (const { at, steps } of deliveries) {
      until(at);
      quil.warStep(steps.map((step) => ({ ...step, ...(strange.has(step) && fallen) })));
    }
    until(t + 40);
    const came = own.filter((step) => deliveries.some(({ steps }) => steps.includes(step)));
    expect({ seed, played }).toEqual({ seed, played: came.map((step) => step.n) });
  }
  quil.dispose();
  root.remove();
});
