// npm run bench [-- situation or ?model=… …] [--json file] [--quality low] [--changes 50] [--gpu "Adreno (TM) 650"]
// Measures the finished page in named situations, and models of the gallery, and prints one table; a dash stands for
// what is not there.
// Nothing is really drawn, so that the work of a missing GPU stays out of the figures. "ratio" compares
// the view's whole frame with `renderer.render` alone on the same scene at rest: machines differ, the ratio hardly
// does. "of it drawing" is what the same call costs within the frame, where everything moves.
// "steady ms" and "garbage kB" are what a frame at rest costs the main thread in processor time, which other programs
// do not lengthen, and in memory to be cleared away: compare them with those of the same machine before a change.
// Draw calls and triangles, in thousands, are those of an upright picture and of a wide one. With a phone’s GPU
// named they include its shadows; without, there are none.
// Chunk times are the view's own user-timing measures named "chunk".
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { addressOf, openBrowser, readOptions, settled } from './page.mjs';
import { root, run } from './setup.mjs';

const { words, options } = readOptions();
const { json, changes = '50', gpu, ...extra } = options;
const situations =
  words.length > 0 ? words : ['town', 'throng', 'street-night', 'overview', 'city', 'flight', '?model=army'];
const FRAMES = 90;
const ROUNDS = 12;
const WARM_UP_MS = 8000;
/** A phone upright and lying, which shows more of the town. The wide one comes last: the rest is measured in it. */
const SHAPES = [
  ['tall', 74, 160],
  ['wide', 160, 74],
];

if (!run(process.execPath, [join(root, 'tools/build.mjs')], { shell: false })) process.exit(1);
const script = readFileSync(join(root, 'dist/tovaro-3d/main.js'));

/** Runs before every page script: adds up what the animation-frame callbacks of each frame cost. */
function countFrames() {
  const ask = window.requestAnimationFrame.bind(window);
  const costs = [];
  let frame = -1;
  window.requestAnimationFrame = (callback) =>
    ask((time) => {
      const start = performance.now();
      try {
        callback(time);
      } finally {
        const cost = performance.now() - start;
        if (time === frame) costs[costs.length - 1] += cost;
        else costs.push(cost);
        frame = time;
      }
    });
  window.bench = { ask, costs };
}

/**
 * Runs before every page script. A GPU would draw while the processor goes on; without one the processor needs up to
 * seconds for a picture. So nothing is drawn; all else is done and counted.
 */
function drawNothing() {
  for (const name of ['drawArrays', 'drawElements', 'drawArraysInstanced', 'drawElementsInstanced'])
    WebGL2RenderingContext.prototype[name] = () => {};
}

/** Runs in the view's page: whole frames first, then the renderer alone on the same scene. */
async function measure(frames) {
  const { ask, costs } = window.bench;
  const next = () => new Promise((resolve) => ask(resolve));
  const median = (list) => [...list].sort((a, b) => a - b)[list.length >> 1];
  window.__quilGrab = true;
  for (let i = 0; i < 60 && !window.__quilR; i++) await next();
  const { __quilR: renderer } = window;
  if (!renderer) return null;
  // What the frame itself spends on drawing, with all that has moved since the last one.
  const drawing = [];
  const { render } = renderer;
  renderer.render = (...args) => {
    const start = performance.now();
    render.apply(renderer, args);
    drawing.push(performance.now() - start);
  };
  costs.length = 0;
  for (let i = 0; i < 600 && costs.length < frames; i++) await next();
  renderer.render = render;
  const whole = costs.slice();
  const { __quilScene: scene, __quilCamera: camera } = window;
  const bare = [];
  for (let i = 0; i < frames; i++) {
    await next();
    const start = performance.now();
    renderer.render(scene, camera);
    bare.push(performance.now() - start);
  }
  window.__quilGrab = false;
  const chunks = performance.getEntriesByName('chunk').map((entry) => entry.duration);
  chunks.sort((a, b) => a - b);
  const share = (part) => chunks[Math.min(chunks.length - 1, Math.floor(chunks.length * part))];
  const { geometries, textures } = renderer.info.memory;
  return {
    frame: median(whole),
    drawing: median(drawing),
    bare: median(bare),
    geometries,
    textures,
    ...(chunks.length > 0 && {
      chunks: chunks.length,
      chunkMedian: share(0.5),
      chunk95: share(0.95),
      chunkWorst: share(1),
    }),
  };
}

/** What a frame costs the page's main thread, host included, in processor time and in garbage. */
async function steady(page, view) {
  const wire = await page.context().newCDPSession(page);
  const pass = (frames) =>
    view.evaluate(async (count) => {
      while (count-- > 0) await new Promise((resolve) => window.bench.ask(resolve));
    }, frames);
  const spent = async () => {
    const { metrics } = await wire.send('Performance.getMetrics');
    return 1000 * metrics.find(({ name }) => name === 'ScriptDuration').value;
  };
  const used = async () => (await wire.send('Runtime.getHeapUsage')).usedSize / 1024;
  const median = (list) => list.sort((a, b) => a - b)[list.length >> 1];
  await wire.send('Performance.enable', { timeDomain: 'threadTicks' });
  const times = [];
  const garbage = [];
  for (let i = 0; i < ROUNDS; i++) {
    const before = await spent();
    await pass(30);
    times.push(((await spent()) - before) / 30);
    const heap = await used();
    await pass(3);
    const grown = (await used()) - heap;
    // The browser may have cleared it away meanwhile.
    if (grown > 0) garbage.push(grown / 3);
  }
  await wire.detach();
  return { steady: median(times), garbage: median(garbage) };
}

/** Runs in the view's page: what a picture takes once the view has settled in its window. */
async function drawn() {
  for (let i = 0; i < 40; i++) await new Promise((resolve) => window.bench.ask(resolve));
  const { calls, triangles } = window.__quilR.info.render;
  return { calls, triangles };
}

/** Runs in the host's page: enters and leaves a house again and again. */
async function changeScenes(times) {
  const { host, town, settle } = window;
  const { id, kind } = town.officials.find((official) => official.kind === 'teahouse');
  const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms));
  for (let i = 0; i < times; i++) {
    const mode = i % 2 ? 'world' : 'room';
    const changed = host.next((message) => message.type === 'mode' && message.mode === mode, 4000);
    host.call('room', i % 2 ? null : { kind, id });
    if (!(await changed)) return false;
    await pause(300);
  }
  await settle();
  return true;
}

const browser = await openBrowser({ gpu });
const rows = [];
for (const situation of situations) {
  const row = { situation };
  rows.push(row);
  try {
    const address = addressOf(situation, { view: '/dist/tovaro-3d/index.html', patience: 40, ...extra });
    const page = await browser.open(address, 160, 74, countFrames, drawNothing);
    const { readyMs, pictureMs, missing } = await settled(page);
    Object.assign(row, { readyMs, pictureMs, missing });
    // The view uses its first quiet seconds to prepare what may come; that is no part of a frame's cost.
    await page.waitForTimeout(WARM_UP_MS);
    const town = page.frames().find((frame) => frame.url().includes('/dist/'));
    const view = town ?? page.mainFrame();
    Object.assign(row, await view.evaluate(measure, FRAMES));
    if (row.geometries) {
      Object.assign(row, await steady(page, view));
      for (const [shape, width, height] of SHAPES) {
        await page.setViewportSize({ width, height });
        row[shape] = await view.evaluate(drawn);
      }
    }
    if (
      town &&
      rows.length === 1 &&
      row.geometries &&
      Number(changes) > 0 &&
      (await page.evaluate(changeScenes, Number(changes)))
    ) {
      const after = await view.evaluate(measure, 10);
      Object.assign(row, { geometriesAfter: after.geometries, texturesAfter: after.textures });
    }
    await page.close();
  } catch (error) {
    row.error = String(error);
    console.error(`${situation}: ${row.error}`);
  }
}
await browser.close();

const cell = (value, digits = 0) => (Number.isFinite(value) ? value.toFixed(digits) : '–');
const columns = {
  situation: (r) => r.situation,
  'ready s': (r) => cell(r.readyMs / 1000, 2),
  'picture s': (r) => cell(r.pictureMs === null ? null : r.pictureMs / 1000, 2),
  'chunk ms 50/95/100%': (r) => [r.chunkMedian, r.chunk95, r.chunkWorst].map((ms) => cell(ms, 1)).join(' / '),
  'frame ms': (r) => cell(r.frame, 2),
  'of it drawing': (r) => cell(r.drawing, 2),
  'bare ms': (r) => cell(r.bare, 2),
  ratio: (r) => cell(r.bare ? r.frame / r.bare : null, 2),
  'steady ms': (r) => cell(r.steady, 2),
  'garbage kB': (r) => cell(r.garbage),
  'calls tall / wide': (r) => `${cell(r.tall?.calls)} / ${cell(r.wide?.calls)}`,
  'triangles k': (r) => `${cell(r.tall?.triangles / 1000)} / ${cell(r.wide?.triangles / 1000)}`,
  geometries: (r) => cell(r.geometries),
  textures: (r) => cell(r.textures),
  [`after ${changes} changes`]: (r) => `${cell(r.geometriesAfter)} / ${cell(r.texturesAfter)}`,
};
const table = [Object.keys(columns), ...rows.map((row) => Object.values(columns).map((text) => text(row)))];
const widths = table[0].map((_, i) => Math.max(...table.map((line) => line[i].length)));
const size = { bytes: script.length, gzip: gzipSync(script).length };
console.log(`Script: ${(size.bytes / 1024).toFixed(0)} kB, ${(size.gzip / 1024).toFixed(0)} kB compressed\n`);
for (const line of table)
  console.log(line.map((text, i) => (i ? text.padStart(widths[i]) : text.padEnd(widths[i]))).join('  '));
if (json) writeFileSync(json, `${JSON.stringify({ at: new Date().toISOString(), script: size, rows }, null, 2)}\n`);
