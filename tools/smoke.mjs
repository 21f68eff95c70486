// Opens the built page straight from the file system, as a host app does, and waits for its first message.
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium } from 'playwright';
import { browserArgs, findBrowser } from './browser.mjs';
import { root } from './setup.mjs';

const browser = await chromium.launch({ executablePath: findBrowser(), args: browserArgs });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
const faults = [];
page.on('pageerror', (error) => faults.push(String(error)));
await page.addInitScript(() => {
  // The page must start in a web view of 2020, which lacks these.
  delete Object.hasOwn;
  for (const type of [Array, String, Object.getPrototypeOf(Int8Array)]) {
    delete type.prototype.at;
    delete type.prototype.findLast;
    delete type.prototype.replaceAll;
  }
  delete CanvasRenderingContext2D.prototype.roundRect;
  delete window.structuredClone;
  delete Intl.Segmenter;
  window.posted = [];
  window.QuilNative = { post: (text) => window.posted.push(JSON.parse(text)) };
});
await page.goto(pathToFileURL(join(root, 'dist/tovaro-3d/index.html')).href);
await page
  .waitForFunction(() => window.posted.some((message) => message.type === 'ready'), null, { timeout: 30_000 })
  .catch((error) => faults.push(error.message));
if (faults.length > 0) {
  console.error(`The built page does not start: ${faults.join('; ')}`);
  process.exit(1);
}
const ready = await page.evaluate(() => window.posted.find((message) => message.type === 'ready'));
await browser.close();
console.log(`The built page is ready: version ${ready.version}, ${ready.webgl ? 'with' : 'without'} 3D.`);
