// npm run shot -- <situation …> [--hour 19] [--quality low] [--size 390x844] [--out file.png] [--wait ms] [--gpu name] [--dots 1]
// A situation is a name from the shell's list, "?model=house&level=3" for the model gallery, or "?map=small" for
// the town from above. Every other --name value goes into the address: --at 96,96 --dist 20 --yaw 0.5 --lang en.
// Several situations give several pictures; --out then names their folder.
// A picture shows what a good phone draws. --gpu "Mali-G57" names another GPU, and --gpu SwiftShader none: without one
// there are no shadows. It has the three dots a point of a phone's screen, so that one sees how sharp a tier is.
import { mkdirSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { addressOf, enlarge, openBrowser, readOptions, settled } from './page.mjs';
import { root } from './setup.mjs';

const { words, options } = readOptions();
const { size = '390x844', out, wait = '0', quality = 'high', gpu = 'Adreno (TM) 650', dots = '3', ...extra } = options;
const [width, height] = size.split('x').map(Number);
const situations = words.length > 0 ? words : ['town'];

const browser = await openBrowser({ gpu, dots: Number(dots) });
for (const situation of situations) {
  const address = addressOf(situation, { ...extra, quality });
  const name = [situation, ...Object.entries(extra).flat()].join('-').replace(/[^\w.,=-]+/g, '_');
  const folder = out && situations.length > 1 ? resolve(out) : join(root, 'shots');
  const file = out && situations.length === 1 ? resolve(out) : join(folder, `${name}.png`);
  // Without a GPU a frame takes as long as it has pixels: the view builds in a small window of the same shape.
  const small = address.includes('index.html') ? Math.min(1, 120 / width) : 1;
  try {
    const page = await browser.open(address, Math.round(width * small), Math.round(height * small));
    const info = await settled(page);
    if (small < 1) await enlarge(page, width, height);
    await page.waitForTimeout(Number(wait));
    mkdirSync(dirname(file), { recursive: true });
    await page.screenshot({ path: file, timeout: 120_000 });
    await page.close();
    const { missing, log, state, ...facts } = info ?? {};
    if (state) Object.assign(facts, { quality: state.quality, chunks: state.perf?.chunks, gl: state.gl });
    console.log(file, JSON.stringify(facts));
    if (missing?.length > 0)
      console.error(`Not a full picture; missing: ${missing.join(', ')}.\n  ${log.join('\n  ')}`);
  } catch (error) {
    console.error(`${situation}: ${error}`);
    process.exitCode = 1;
  }
}
await browser.close();
