// Opens the built page straight from the file system, as a host app does, and waits for its first message. Then every
// scene in the oldest web view that is promised, with the sample town's host around it.
// node tools/smoke.mjs [--pictures folder] keeps a picture of each.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { gzipSync } from 'node:zlib';
import { chromium } from 'playwright';
import { browserArgs, findBrowser } from './browser.mjs';
import { bundle } from './bundle.mjs';
import { oldViewRunsHere, openOldView } from './old-view.mjs';
import { readOptions } from './page.mjs';
import { fail, root } from './setup.mjs';

/** What phones load, in kB after gzip. Whoever makes the script larger on purpose changes the figure. */
const SCRIPT_KB = 875;

const size = gzipSync(readFileSync(join(root, 'dist/tovaro-3d/main.js'))).length / 1024;
if (size > SCRIPT_KB * 1.02)
  fail(
    `The script has grown to ${size.toFixed(0)} kB compressed, from ${SCRIPT_KB}: see SCRIPT_KB in tools/smoke.mjs.`,
  );

for (const page of ['tovaro-3d', 'zezoduded-web'])
  if (!/\bthree\b[\s\S]*Copyright/.test(readFileSync(join(root, 'dist', page, 'licenses.md'), 'utf8')))
    fail(`dist/${page} lacks the notice of three.js, which its licence asks for.`);

const browser = await chromium.launch({ executablePath: findBrowser(), args: browserArgs });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
const faults = [];
page.on('pageerror', (error) => faults.push(String(error)));
await page.addInitScript(() => {
  window.posted = [];
  window.QuilNative = { post: (text) => window.posted.push(JSON.parse(text)) };
});
await page.goto(pathToFileURL(join(root, 'dist/tovaro-3d/index.html')).href);
await page
  .waitForFunction(() => window.posted.some((message) => message.type === 'ready'), null, { timeout: 180_000 })
  .catch((error) => faults.push(error.message));
if (faults.length > 0) {
  console.error(`The built page does not start: ${faults.join('; ')}`);
  process.exit(1);
}
const ready = await page.evaluate(() => window.posted.find((message) => message.type === 'ready'));

// Apps may forbid the page whatever does not lie beside it, and all that is written into it.
const strict = await browser.newPage({ viewport: { width: 390, height: 844 } });
await strict.route('http://app.test/**', (route) => {
  const path = join(root, 'dist/tovaro-3d', new URL(route.request().url()).pathname);
  const headers = { 'content-security-policy': "default-src 'self'" };
  return existsSync(path) ? route.fulfill({ path, headers }) : route.fulfill({ status: 404 });
});
await strict.addInitScript(() => {
  window.refused = [];
  addEventListener('securitypolicyviolation', (event) => window.refused.push(event.violatedDirective));
});
await strict.goto('http://app.test/index.html');
const { refused, size: shown } = await strict.evaluate(async () => {
  const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms));
  window.Quil.init({ city: { iso3: 'THA', width: 4, height: 2, tiles: ['gggg', 'gggg'] } });
  window.Quil.me({ pet: { key: 'p', pos: { x: 1, y: 1 } } });
  await pause(5000);
  // The last picture covers the town while it is built anew.
  window.Quil.setQuality('low');
  window.Quil.setLang('th');
  await pause(1000);
  const { clientWidth, clientHeight } = document.querySelector('#world3d canvas');
  return { refused: window.refused, size: `${clientWidth} × ${clientHeight}` };
});
if (refused.length > 0 || shown !== '390 × 844')
  fail(`Under a strict policy the town is ${shown} pixels large, and the page lacks: ${refused.join() || 'nothing'}`);
await browser.close();
console.log(`The built page is ready: version ${ready.version}, ${ready.webgl ? 'with' : 'without'} 3D.`);

/** Situations of the sample town, one for each scene, and the mode that the view is in then. */
const SCENES = {
  town: 'world',
  shop: 'room',
  hut: 'room',
  altar: 'temple',
  'lane-food': 'room',
  sea: 'sea',
  showcase: 'shipyard',
  deploying: 'war',
  clash: 'war',
};

/**
 * Runs before the view: complains of a crowd, a fleet or a wood of which one sees a single one. A GPU finds nothing wrong
 * with copies whose shader does not ask where each of them stands.
 */
function watchCopies() {
  const { prototype } = WebGL2RenderingContext;
  const known = new WeakSet();
  const placed = (gl, program) => {
    for (let i = gl.getProgramParameter(program, gl.ACTIVE_ATTRIBUTES) - 1; i >= 0; i--) {
      const at = gl.getAttribLocation(program, gl.getActiveAttrib(program, i).name);
      if (at >= 0 && gl.getVertexAttrib(at, gl.VERTEX_ATTRIB_ARRAY_DIVISOR) > 0) return true;
    }
    return false;
  };
  for (const name of ['drawElementsInstanced', 'drawArraysInstanced']) {
    const draw = prototype[name];
    prototype[name] = function (...values) {
      const program = this.getParameter(this.CURRENT_PROGRAM);
      if (program && !known.has(program) && !placed(this, program))
        console.error('All copies of a thing are in one place.');
      if (program) known.add(program);
      draw.apply(this, values);
    };
  }
}

/** Runs in the host's page: waits until one sees this mode's scene, lets it go on, and gives what the view complains of. */
async function watch(mode) {
  const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms));
  const end = performance.now() + 180_000;
  const { host, hidden } = window;
  const missing = async () => {
    const state = await host.state();
    if (state?.mode !== mode) return `it is in mode "${state?.mode}", not in "${mode}"`;
    if (!(state.gl?.calls > 0)) return 'it draws nothing';
    if (mode === 'war' && !host.heard.has('warReady')) return 'its battle does not stand';
    return hidden() && `its picture lacks ${hidden()}`;
  };
  for (let what = await missing(); what; what = await missing()) {
    if (performance.now() > end) return [what];
    await pause(200);
  }
  await pause(3000);
  const lines = [...document.querySelectorAll('#messages .in summary')].map((line) => line.textContent);
  return lines.filter((line) => line.startsWith('← error'));
}

/** Runs in the page that renders frames: bakes one, and gives what it complains of. */
const bakeOne = () =>
  new Promise((resolve) => {
    const said = [];
    window.SPB = { frame() {}, log: (text) => said.push(text), done: (status) => resolve(status === 'ok' ? [] : said) };
    const pose = { name: 'still', t: 0, hop: 0, lift: 0, yaw: 0, tilt: 0, sx: 1, sy: 1, eyes: 1 };
    window.SPBake({ color: 'pink', items: [] }, [pose], 1);
  });

async function complaints(name, address, question, pictures) {
  const page = await openOldView(address, { width: 195, height: 422, prepare: watchCopies });
  try {
    const faults = new Set([...(await page.ask(question)), ...page.said]);
    if (pictures) writeFileSync(join(pictures, `${name}.png`), await page.picture());
    return [...faults].map((fault) => `${name}: ${fault}`);
  } finally {
    await page.close();
  }
}

if (!oldViewRunsHere) {
  if (process.env.CI) fail('Chromium 80 needs Linux on x64.');
  console.log('Skipped: the pages in Chromium 80, which needs Linux on x64.');
} else {
  const { pictures } = readOptions().options;
  if (pictures) mkdirSync(pictures, { recursive: true });
  await bundle('shell', '.cache/shell');
  const addressOf = (file) => pathToFileURL(join(root, file)).href;
  const view = addressOf('dist/tovaro-3d/index.html');
  const checks = Object.entries(SCENES).map(([name, mode]) => {
    const query = new URLSearchParams({ situation: name, bare: '1', view });
    return [name, `${addressOf('.cache/shell/index.html')}?${query}`, `(${watch})('${mode}')`];
  });
  checks.push(['frames', addressOf('dist/zezoduded-web/index.html'), `(${bakeOne})()`]);
  const old = [];
  const work = async () => {
    for (let next = checks.shift(); next; next = checks.shift()) old.push(...(await complaints(...next, pictures)));
  };
  await Promise.all([work(), work()]);
  if (old.length > 0) fail(`In Chromium 80:\n${old.join('\n')}`);
  console.log('Every scene opens in Chromium 80.');
}
