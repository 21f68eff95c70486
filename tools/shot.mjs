// npm run shot -- <situation> [--hour 19] [--quality low] [--size 390x844] [--out file.png]
// A situation is a name from the shell's list, or "?model=house&level=3" for the model gallery.
// Every other --name value goes into the address.
import { mkdirSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { installBrowser, installPackages, root } from './setup.mjs';

installPackages();
await installBrowser();
const { chromium } = await import('playwright');
const { browserArgs, findBrowser } = await import('./browser.mjs');
const { serve } = await import('./serve.mjs');

const { values, positionals, tokens } = parseArgs({ strict: false, allowPositionals: true, tokens: true });
const extra = new URLSearchParams();
const known = { size: '390x844', out: '', wait: '0' };
// parseArgs gives unknown options no value, so "--hour 19" is put together here.
const words = new Set(positionals);
for (const [i, token] of tokens.entries()) {
  if (token.kind !== 'option') continue;
  const next = tokens[i + 1];
  const value = token.value ?? (next?.kind === 'positional' ? next.value : 'true');
  if (token.value === undefined && next?.kind === 'positional') words.delete(next.value);
  if (token.name in known) known[token.name] = value;
  else extra.set(token.name, value);
}
void values;
const situation = [...words][0] ?? 'town';
const gallery = situation.startsWith('?');
const query = new URLSearchParams(gallery ? situation : { situation });
for (const [name, value] of extra) query.set(name, value);
query.set('bare', '1');
const [width, height] = known.size.split('x').map(Number);
const out = known.out ? resolve(known.out) : join(root, 'shots', `${query.toString().replace(/[^\w.,=-]+/g, '_')}.png`);

const { url, close } = await serve(0, { hmr: false, watch: null });
const browser = await chromium.launch({ executablePath: findBrowser(), args: browserArgs });
const page = await browser.newPage({ viewport: { width, height } });
page.on('pageerror', (error) => console.error(`page error: ${error.message}`));
page.on('console', (message) => {
  if (['error', 'warning'].includes(message.type())) console.error(`page ${message.type()}: ${message.text()}`);
});
let failed = false;
try {
  await page.goto(`${url}/shell/${gallery ? 'gallery.html' : 'index.html'}?${query}`);
  await page.waitForFunction(() => window.shotReady === true, null, { timeout: 120_000 });
  await page.waitForTimeout(Number(known.wait));
  mkdirSync(dirname(out), { recursive: true });
  await page.screenshot({ path: out, timeout: 120_000 });
  const info = await page.evaluate(() => window.shotInfo);
  console.log(out, info ? JSON.stringify(info) : '');
} catch (error) {
  console.error(String(error));
  failed = true;
}
await browser.close();
await close();
process.exit(failed ? 1 : 0);
