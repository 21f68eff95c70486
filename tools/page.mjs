// Opens the sample town, the model gallery or the map in a browser, for pictures and measurements.
import { installBrowser, installPackages } from './setup.mjs';

/** Splits a command line into its first plain word and its options ("--hour 19", "--json"). */
export function readOptions(args = process.argv.slice(2)) {
  const words = [];
  const options = {};
  for (let i = 0; i < args.length; i++) {
    if (!args[i].startsWith('--')) {
      words.push(args[i]);
      continue;
    }
    const [name, value] = args[i].slice(2).split(/=(.*)/s);
    const next = args[i + 1];
    options[name] = value ?? (next === undefined || next.startsWith('--') ? 'true' : args[++i]);
  }
  return { words, options };
}

/** The address of a situation ("walk"), a model ("?model=house") or a map ("?map=small"). */
export function addressOf(situation, extra = {}) {
  const query = new URLSearchParams(situation.startsWith('?') ? situation : { situation });
  for (const [name, value] of Object.entries(extra)) query.set(name, value);
  if (!query.has('bare')) query.set('bare', '1');
  const page = query.has('model') ? 'gallery.html' : query.has('map') ? 'map.html' : 'index.html';
  return `/shell/${page}?${query}`;
}

/**
 * Runs in every frame of a page, before its scripts: lets the processor that draws the pictures pass for a GPU. The
 * view then draws what it draws on a phone with this one, shadows and smooth edges included.
 */
function nameGpu(name) {
  const UNMASKED_RENDERER_WEBGL = 37446;
  for (const context of [WebGLRenderingContext, WebGL2RenderingContext]) {
    const { getParameter } = context.prototype;
    context.prototype.getParameter = function (parameter) {
      return parameter === UNMASKED_RENDERER_WEBGL ? name : getParameter.call(this, parameter);
    };
  }
}

/**
 * A served project and a browser; `open` gives pages that report their faults on the console. `gpu` is the name of
 * the GPU that they believe to have, such as "Adreno (TM) 650", and `dots` how many of the screen's make one of the page's.
 */
export async function openBrowser({ gpu, dots = 1 } = {}) {
  installPackages();
  await installBrowser();
  const { chromium } = await import('playwright');
  const { browserArgs, findBrowser } = await import('./browser.mjs');
  const { serve } = await import('./serve.mjs');
  const { url, close } = await serve(0, { hmr: false, watch: null });
  const browser = await chromium.launch({ executablePath: findBrowser(), args: browserArgs });
  return {
    async open(address, width, height, ...prepare) {
      const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: dots });
      page.on('pageerror', (error) => console.error(`page error: ${error.message}`));
      page.on('console', (message) => {
        // The table of replacement sounds is optional, and browsers report every file that is not there.
        if (!['error', 'warning'].includes(message.type()) || /sfx-test/.test(message.location().url)) return;
        console.error(`page ${message.type()}: ${message.text()} ${message.location().url}`);
      });
      // A page that breaks off would never show its picture: `settled` then stops waiting.
      await page.addInitScript(() => {
        if (window !== window.top) return;
        window.addEventListener('error', ({ message }) => (window.shotError = message));
        window.addEventListener('unhandledrejection', ({ reason }) => (window.shotError = String(reason)));
      });
      if (gpu) await page.addInitScript(nameGpu, gpu);
      for (const script of prepare) await page.addInitScript(script);
      await page.goto(url + address, { timeout: 180_000 });
      return page;
    },
    async close() {
      await browser.close();
      await close();
    },
  };
}

/** Waits until a page says that its picture stands; gives what it tells about itself. */
export async function settled(page, timeout = 180_000) {
  await page.waitForFunction(() => window.shotReady || window.shotError, null, { timeout });
  const [ready, error, info] = await page.evaluate(() => [window.shotReady, window.shotError, window.shotInfo]);
  if (!ready) throw new Error(`The page broke off: ${error}`);
  return info;
}

/**
 * Gives a page its full size and waits until the framed view has drawn a few pictures in it. On a slow machine the
 * view has lowered its resolution by then: a picture shows the one it wanted.
 */
export async function enlarge(page, width, height) {
  await page.setViewportSize({ width, height });
  const view = page.frames().at(-1);
  const frames = (count) =>
    view.evaluate(async (left) => {
      window.__quilGrab = true;
      while (left-- > 0) await new Promise((resolve) => requestAnimationFrame(resolve));
    }, count);
  await frames(4);
  const state = await page.evaluate(() => window.host.state());
  await view.evaluate(
    (ratio) => window.__quilR?.setDrawingBufferSize(innerWidth, innerHeight, ratio),
    state?.perf?.dynRes?.want ?? 1,
  );
  await frames(4);
}
