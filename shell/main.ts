/** The page of the stand-in host: builds the town of the address, frames the view and plays the situation. */

import '../tovaro-3d/older-views.ts';
import { Host } from './host.ts';
import { Log } from './log.ts';
import { make, row } from './page.ts';
import { coverOf, fullPicture } from './ready.ts';
import { showSettings } from './settings.ts';
import { GROUPS, SITUATIONS, type Situation, START, type Stage, type Start, spotAt } from './situations.ts';
import { buildTown } from './town/town.ts';

const address = new URLSearchParams(location.search);
const name = address.get('situation') ?? 'arrival';
const situation: Situation | undefined = SITUATIONS[name];
if (!situation) throw new Error(`No situation is called "${name}". There are: ${Object.keys(SITUATIONS).join(', ')}.`);

const start: Start = { ...START };
for (const key of Object.keys(START) as (keyof Start)[])
  Object.assign(start, { [key]: address.get(key) ?? situation[key] ?? START[key] });

document.body.classList.toggle('bare', address.get('bare') === '1');
const nav = document.querySelector('nav')!;
for (const [group, situations] of Object.entries(GROUPS)) {
  const links = Object.entries(situations).map(([id, { title }]) => {
    const link = make('a', { href: `?situation=${id}`, className: id === name ? 'here' : '' }, title);
    // Every situation has its own hour and weather; what suits the visitor goes along.
    link.onclick = () => {
      const { quality, lang, sound } = start;
      link.search = new URLSearchParams({ situation: id, quality, lang, sound }).toString();
    };
    return link;
  });
  nav.append(row(group, ...links));
}

const log = new Log(document.querySelector('ol')!);
const frame = document.querySelector('iframe')!;
const town = buildTown(start.town, Number(address.get('seed') ?? 7));

/** Camera values that were given; the others are the view's own affair. */
const camera = Object.fromEntries(
  (['dist', 'yaw', 'pitch'] as const).flatMap((key) => (start[key] ? [[key, Number(start[key])]] : [])),
);

const host = new Host({
  frame,
  town,
  log,
  // Either may have changed by the time the view asks.
  get lang() {
    return start.lang;
  },
  get quality() {
    return start.quality;
  },
  muted: start.sound !== 'on',
  onEntered() {
    const stage: Stage = {
      host,
      town,
      panel: document.querySelector('#controls')!,
      after: (seconds, act) => void picture.then(() => setTimeout(act, seconds * 1000)),
    };
    situation.enter?.(stage);
    if (start.hour !== 'auto') host.call('debug', { timeOfDay: Number(start.hour) });
    if (start.weather !== 'clear') host.call('weather', { kind: start.weather });
    if (start.at || Object.keys(camera).length > 0)
      host.call('camera', { ...camera, ...(start.at && spotAt(town, start.at)) });
    situation.play?.(stage);
  },
});

if (situation.stands) Object.assign(host.people.me.pos, spotAt(town, situation.stands));

const form = document.querySelector('form')!;
showSettings(form, host, start);
const door = row('Indoors', make('a', { href: '#', onclick: () => void host.leave() }, 'Leave the building'));
door.hidden = true;
form.append(door);
host.on(({ type, mode }) => {
  if (type === 'mode') door.hidden = mode !== 'room' && mode !== 'temple';
});

const began = performance.now();
// Only a page: a script in this address would run with this page's rights.
const view = new URL(address.get('view') ?? '../tovaro-3d/index.html', location.href);
if (!/^(https?|file):$/.test(view.protocol)) throw new Error(`"${view}" is no page.`);
frame.src = view.href;
const settle = () => fullPicture(host, frame, Number(address.get('patience') ?? 30) * 1000);
const picture = settle();
picture.then(({ missing, state }) => {
  if (missing.length > 0) log.add('note', `No full picture: ${missing.join(', ')}.`, undefined);
  const ready = host.heard.get('ready');
  const shotInfo = {
    missing,
    state,
    readyMs: ready ? Math.round(ready.first - began) : null,
    pictureMs: missing.length > 0 ? null : Math.round(performance.now() - began),
    ...(missing.length > 0 && { log: log.tail(12) }),
  };
  Object.assign(window, { shotReady: true, shotInfo });
});
// For measurements and the console: `host.call('weather', { kind: 'storm' })`.
Object.assign(window, { host, town, settle, hidden: () => coverOf(frame.contentWindow!) });
