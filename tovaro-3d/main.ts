/** The page: publishes `Quil` for the app around it, and carries the view's messages out. */

import './older-views.ts';
import { paintGroundAtlas } from './art/env/ground-atlas.ts';
import { createQuil, QUIL_VERSION } from './bridge/quil.ts';
import { isRecord } from './core/outside.ts';
import { set } from './core/set.ts';
import type { QuilApi, WindowCall, WindowMessage } from './messages.ts';
import { loadBakedBuddha } from './scenes/temple/statue/baked.ts';
import { startQuality } from './services/quality.ts';
import { curLang, onLang } from './services/text/text.ts';

declare global {
  interface Window {
    Quil: QuilApi;
    /** Put into the page by a phone app, perhaps only after it has loaded. */
    QuilNative?: { post?(text: string): void };
  }
}

const framed = window.parent !== window;

function post(text: string): void {
  if (window.QuilNative?.post) window.QuilNative.post(text);
  else if (framed) window.parent.postMessage({ source: 'world3d', ...JSON.parse(text) } satisfies WindowMessage, '*');
}

const root = document.getElementById('world3d') ?? document.body;
// The town fills a page that has given it no place of its own.
if (!Number.parseFloat(getComputedStyle(root).height))
  for (const { style } of [document.documentElement, document.body, root])
    set(style, { width: '100%', height: '100%', margin: '0', overflow: 'hidden', touchAction: 'none' });
const quil: QuilApi = { ...createQuil(root, post), version: QUIL_VERSION };
window.Quil = quil;

/** A web page around the view calls a method by { quil: [name, argument] }. */
window.addEventListener('message', ({ source, data }) => {
  if (source !== window.parent || !isRecord<WindowCall>(data) || !Array.isArray(data.quil)) return;
  const [name, argument] = data.quil;
  if (typeof name !== 'string' || !Object.hasOwn(quil, name)) return;
  const method: unknown = quil[name as keyof QuilApi];
  if (typeof method === 'function') method(argument);
});

/** Screen readers, and the shapes of Chinese letters, go by the page's language. */
const tellLang = () => (document.documentElement.lang = curLang() === 'zh' ? 'zh-Hans' : curLang());
tellLang();
onLang(tellLang);

/** While the host still fetches its records, the ground is painted in slices that nobody feels. */
function paintAhead(): void {
  const until = performance.now() + 4;
  while (performance.now() < until) if (paintGroundAtlas(false)) return;
  setTimeout(paintAhead);
}
if (startQuality().q !== 'low') setTimeout(paintAhead);
// The temple's statue is unpacked long before anybody enters.
setTimeout(loadBakedBuddha, 3000);
