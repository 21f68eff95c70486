import { expect, test, vi } from 'vitest';
import { bakeFrames } from './frames.ts';
import type { FramePose, PetSheet } from './messages.ts';

interface Answers {
  frames: [name: string, png: string][];
  logs: string[];
  status: string[];
}

/**
 * `onFrame` runs inside the host's `frame` call, after the picture is recorded, so a test can step
 * in between two frames.
 */
async function bake(sheet: PetSheet, frames: FramePose[], scale: number, onFrame = () => {}): Promise<Answers> {
  const answers: Answers = { frames: [], logs: [], status: [] };
  const host = {
    frame(name: string, png: string) {
      answers.frames.push([name, png]);
      onFrame();
    },
    log: (text: string) => answers.logs.push(text),
    done: (status: string) => answers.status.push(status),
  };
  await bakeFrames(host, sheet, frames, scale);
  return answers;
}

const pose = (name: string, change: Partial<FramePose> = {}): FramePose => ({ name, ...change });

async function pixelsOf(png: string): Promise<ImageData> {
  const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob());
  const paper = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!;
  paper.drawImage(picture, 0, 0);
  return paper.getImageData(0, 0, picture.width, picture.height);
}

/** Width and height of what is not transparent, and how much of it is dark. */
function measure({ width, data }: ImageData): { wide: number; high: number; dark: number } {
  // Sets of columns and rows count those with at least one visible pixel, so gaps inside the pet
  // make it narrower here than its outer bounds.
  const [columns, rows] = [new Set<number>(), new Set<number>()];
  let dark = 0;
  for (let i = 0; i < data.length / 4; i++) {
    if (data[i * 4 + 3]! < 128) continue;
    columns.add(i % width);
    rows.add(Math.floor(i / width));
    // The brightest channel decides: a strong green is not dark, however little red it has.
    if (Math.max(data[i * 4]!, data[i * 4 + 1]!, data[i * 4 + 2]!) < 80) dark++;
  }
  return { wide: columns.size, high: rows.size, dark };
}

test('frames show the pet in its poses on a clear ground', async () => {
  const poses = [pose('open', { t: 5 }), pose('shut', { eyes: 0.1 }), pose('flat', { sx: 1.2, sy: 0.7 })];
  const { frames, logs, status } = await bake({ color: '#2ee6a6', items: [] }, poses, 40);
  expect([logs, status]).toEqual([[], ['ok']]);
  expect(frames.map(([name]) => name)).toEqual(['open', 'shut', 'flat']);
  const pictures = await Promise.all(frames.map(([, png]) => pixelsOf(png)));
  // At a scale of 40 the picture measures 5.2 by 3.2 times the scale.
  expect([pictures[0]!.width, pictures[0]!.height]).toEqual([208, 128]);
  // Looks at the alpha of the top left pixel, which the pet must not reach.
  expect(pictures.every(({ data }) => data[3] === 0)).toBe(true);
  const [open, shut, flat] = pictures.map(measure);
  // Nearly shut eyes must lose more than half of the dark pixels.
  expect(shut!.dark).toBeLessThan(open!.dark / 2);
  expect(flat!.wide).toBeGreaterThan(open!.wide);
  expect(flat!.high).toBeLessThan(open!.high);
});

test('what a pose leaves out is as at rest, and colours have the words of the town', async () => {
  // Spells out the resting value of each field. The set below holds the PNG texts themselves, so
  // its size of 1 means that all four pictures are identical to the byte, with null treated like a
  // missing field.
  const rest = pose('rest', { t: 0, hop: 0, lift: 0, yaw: 0, tilt: 0, sx: 1, sy: 1, eyes: 1 });
  const words = await bake(
    { color: 'gold', items: [] },
    [rest, pose('short'), pose('null', { sx: null } as never)],
    20,
  );
  // The town's gold is this colour and not the CSS one of that name, which is #ffd700.
  const digits = await bake({ color: '#ffc233', items: [] }, [rest], 20);
  const pictures = new Set([...words.frames, ...digits.frames].map(([, png]) => png));
  expect([words.frames.length, pictures.size]).toEqual([3, 1]);
});

test('a bake that cannot be finished says so', async () => {
  const noItems = await bake({ color: 'pink' } as PetSheet, [pose('a')], 10);
  expect(noItems).toMatchObject({ frames: [], status: ['fail'] });
  expect(noItems.logs).toEqual([expect.stringMatching(/^bake failed: .*`items`/)]);

  // The phone takes the context away between two frames.
  const getContext = vi.spyOn(HTMLCanvasElement.prototype, 'getContext');
  // The spy still calls the real `getContext`, and its results are the way to the context that the
  // bake made. It is lost while "a" is being handed over, so "a" counts as delivered and "b" never
  // comes.
  const lost = await bake({ items: [] }, [pose('a'), pose('b')], 10, () => {
    for (const { value } of getContext.mock.results)
      if (value instanceof WebGL2RenderingContext) value.getExtension('WEBGL_lose_context')?.loseContext();
  });
  // Restored before the checks, so that a failing one cannot leave the prototype patched.
  getContext.mockRestore();
  expect(lost.frames.map(([name]) => name)).toEqual(['a']);
  expect([lost.logs, lost.status]).toEqual([['bake failed: WebGL context lost'], ['fail']]);
});
