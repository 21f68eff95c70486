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
  window.posted = [];
  window.QuilNative = { post: (text) => window.posted.push(JSON.parse(text)) };
});
await page.goto(pathToFileURL(join(root, 'dist/tovaro-3d/index.html')).href);
await page.waitForFunction(() => window.posted.some((message) => message.type === 'ready'), null, { timeout: 30_000 });
const ready = await page.evaluate(() => window.posted.find((message) => message.type === 'ready'));
await browser.close();
if (faults.length > 0) throw new Error(`The built page reported: ${faults.join('; ')}`);
console.log(`The built page is ready: version ${ready.version}, ${ready.webgl ? 'with' : 'without'} 3D.`);
