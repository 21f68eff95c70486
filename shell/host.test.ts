import { expect, it } from 'vitest';
import { drawNothing } from '../tovaro-3d/core/test-drawing.ts';
import { Host } from './host.ts';
import { Log } from './log.ts';
import { fullPicture } from './ready.ts';
import { buildTown } from './town/town.ts';

it('brings the sample town into the real view, without a complaint', async () => {
  const frame = document.createElement('iframe');
  Object.assign(frame.style, { width: '120px', height: '160px' });
  const log = new Log(document.createElement('ol'));
  const town = buildTown('small');
  const host = new Host({ frame, town, log, lang: 'th', quality: 'low', muted: true, onEntered() {} });
  const errors: unknown[] = [];
  host.on((message) => void (message.type === 'error' && errors.push(message.message)));
  frame.addEventListener('load', () => drawNothing(frame.contentWindow as Window & typeof globalThis));
  frame.src = '/tovaro-3d/index.html';
  document.body.append(frame);
  const { missing, state } = await fullPicture(host, frame, 200_000, 0);
  frame.remove();
  expect(errors).toEqual([]);
  expect(missing, log.tail(10).join('\n')).toEqual([]);
  expect(state).toMatchObject({ mode: 'world', iso3: town.iso3, others: host.people.others.length });
});
