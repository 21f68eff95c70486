import { Group } from 'three';
import { afterEach, expect, test } from 'vitest';
import type { CityContext } from '../context.ts';
import type { CityPet } from '../pets/pet.ts';
import { meadow, testContext } from '../test-context.ts';
import { updateDoors } from './doors.ts';
import { createStreaming, type Streaming } from './streaming.ts';

const school = { id: 'school', kind: 'school', x: 12, y: 8, w: 7, h: 6, facing: 'south' };
const sounds: string[] = [];
let streaming: Streaming;

function town(): CityContext {
  const ctx = testContext(meadow(32, 32, { officials: [school] }), 'medium', {
    onSound: (name) => sounds.push(name),
  });
  ctx.drawn = true;
  streaming = createStreaming(ctx);
  return ctx;
}

/** Lets the own pet stand in front of the school, at this distance from its wall, for some time. */
function stand(ctx: CityContext, away: number, seconds: number): number {
  const group = new Group();
  group.position.set(15.5, 0, 14 + away);
  ctx.pets.set('__me', { group } as CityPet);
  for (let t = 0; t < seconds; t += 0.05) {
    do streaming.update(16, 16);
    while (!streaming.settled());
    updateDoors(ctx, 0.05);
  }
  return ctx.chunks.get('0,0')!.doors[0]!.open;
}

const rebuild = (ctx: CityContext) => void ctx.data.city.ver['0,0']!++;

afterEach(() => {
  streaming.dispose();
  sounds.length = 0;
});

test('a door goes on swinging when its chunk is built again', () => {
  const ctx = town();
  ctx.data.city.ver['0,0'] = 1;
  expect(stand(ctx, 8, 1)).toBe(0);
  const ajar = stand(ctx, 1, 0.2);
  expect(ajar).toBeGreaterThan(0.3);
  rebuild(ctx);
  expect(stand(ctx, 1, 0.05)).toBeCloseTo(ajar + 0.25 * (1 - ajar));
  expect(stand(ctx, 1, 2)).toBeGreaterThan(0.99);
  rebuild(ctx);
  expect(stand(ctx, 8, 0.05)).toBeCloseTo(0.75, 1);
  expect(sounds).toEqual(['door']);
});

test('a pet that stands before a door already is not greeted by it', () => {
  const ctx = town();
  expect(stand(ctx, 1, 0.05)).toBe(1);
  expect(sounds).toEqual([]);
});
