/*
 * Runs the JavaScript example out of the host guide against the real `bakeFrames` and checks that
 * its three poses come back in order, each with something drawn.
 */
import { expect, test, vi } from 'vitest';
import guide from '../docs/host-interface.md?raw';
import { bakeFrames } from './frames.ts';
import type { FramePose, FrameReceiver, PetSheet } from './messages.ts';

/** How many dots of a picture show something. */
async function dotsOf(png: string): Promise<number> {
  const image = new Image();
  image.src = `data:image/png;base64,${png}`;
  await image.decode();
  const canvas = new OffscreenCanvas(image.width, image.height);
  const draw = canvas.getContext('2d')!;
  draw.drawImage(image, 0, 0);
  const { data } = draw.getImageData(0, 0, image.width, image.height);
  // Bytes 3, 7, 11 and so on hold each dot's alpha, so a fully transparent picture counts 0.
  return data.filter((value, i) => i % 4 === 3 && value > 0).length;
}

test("the guide's example gives a picture for each pose", async () => {
  const [, chapter = ''] = guide.split('\n## Pictures of a pet for your app\n');
  const [, example = ''] = /^```js\n([\s\S]*?)^```/m.exec(chapter)!;
  const host = {} as { SPB: FrameReceiver };
  const frames = new Map<string, string>();
  // The example must set `window.SPB` before it calls this, since `host` starts empty.
  const bake = async (sheet: PetSheet, poses: FramePose[], scale: number) => {
    host.SPB.frame = (name, png) => void frames.set(name, png);
    vi.spyOn(host.SPB, 'done');
    await bakeFrames(host.SPB, sheet, poses, scale);
  };
  // The added `return` hands the bake's promise to `await`, so a rejection fails the test too.
  await new Function('window', 'SPBake', `${example.replace('SPBake(', 'return SPBake(')}`)(host, bake);
  expect(host.SPB.done).toHaveBeenCalledWith('ok');
  expect([...frames.keys()]).toEqual(['still', 'jump', 'asleep']);
  for (const [name, png] of frames) expect([name, (await dotsOf(png)) > 1000]).toEqual([name, true]);
});
