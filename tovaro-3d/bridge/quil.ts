/** The interface object: reads the host's arguments, and hands the bridge one message for each call. */

import { finite, isRecord, list, type Outside, record, text } from '../core/outside.ts';
import type { QuilMethods } from '../messages.ts';
import { gpuInfo } from '../services/quality.ts';
import { createBridge } from './bridge.ts';
import { homeSpec } from './rooms/spec.ts';
import { PROTOCOL, type Report, toQuil } from './wire.ts';

export { QUIL_VERSION } from './wire.ts';

/** An argument as data: JSON text is parsed, any other text stands for itself, and nothing is null. */
function quilArg(argument: unknown): unknown {
  if (typeof argument !== 'string') return argument ?? null;
  try {
    return JSON.parse(argument);
  } catch {
    return argument;
  }
}

/** Methods whose whole argument is one record or list for the bridge to keep, with the message they make. */
const RECORDS = {
  me: 'me',
  pets: 'others',
  seaShips: 'seaShips',
  seaPirates: 'seaPirates',
  seaFog: 'seaFog',
  navy: 'navy',
  marches: 'marches',
  wild: 'wild',
  caravans: 'caravans',
  campSlots: 'campSlots',
  jobs: 'jobs',
  mines: 'mines',
  legionBases: 'legionBases',
  petLook: 'petLook',
} as const;

/** Methods whose whole argument is one command, passed on under the method's own name. */
const COMMANDS = [
  'war',
  'shipyard',
  'mapSnapshot',
  'weather',
  'gain',
  'treasure',
  'boats',
  'furnish',
  'market',
] as const;

type Method = (argument?: unknown) => void;

export function createQuil(
  root: HTMLElement,
  post: (text: string) => void,
  scenes?: Parameters<typeof createBridge>[2],
): QuilMethods {
  const webgl = gpuInfo() !== null;
  let myKey = '';

  const sink = (report: Report) => {
    for (const message of toQuil(report, webgl)) {
      try {
        post(JSON.stringify(message));
      } catch {
        // One message that cannot travel must not keep back the next.
      }
    }
  };
  const bridge = createBridge(root, sink, scenes);
  const hand = (type: string, fields: Outside = {}) => bridge.postMessage({ ...fields, type });
  // The page has to publish the interface before the host hears that it is there.
  setTimeout(() => sink({ type: 'ready', protocol: PROTOCOL }));

  const passing = {
    ...table(Object.keys(RECORDS) as (keyof typeof RECORDS)[], (name) => (argument) => {
      hand(RECORDS[name], { data: quilArg(argument) });
    }),
    ...table(COMMANDS, (name) => (argument) => hand(name, { value: quilArg(argument) })),
  };

  const say: Method = (argument) => hand('petBubble', spoken(argument, 'text'));

  return {
    ...passing,

    init(argument) {
      const settings = record(quilArg(argument));
      const { city, sea, parsed, mode, lang, muted, quality, deviceScore } = settings;
      myKey = text(settings.myKey) || myKey;
      hand('init', {
        mode: mode === 'temple' ? 'temple' : 'world',
        lang: text(lang),
        muted,
        quality: quality ?? 'auto',
        deviceScore: finite(deviceScore),
        reduced: Boolean(settings.reduced),
        myKey: settings.myKey,
        pickSelf: settings.pickSelf ?? true,
        autoRefresh: settings.autoRefresh ?? false,
        autoInterior: settings.autoInterior ?? true,
        sea: Boolean(sea && !city),
        debugTools: settings.debugTools === true,
      });
      if (parsed) hand('city', { parsed });
      else if (city || sea) hand('city', { data: settings });
    },

    chunks(argument) {
      const data = quilArg(argument);
      const { parsed } = record(data);
      if (parsed) hand('city', { parsed });
      else hand('chunks', { data });
    },

    sea(argument) {
      const data = quilArg(argument);
      if (data) hand('city', { data });
      else hand('sea', { data: null });
    },

    time(argument) {
      const time = quilArg(argument);
      hand('time', { serverNow: typeof time === 'string' ? time : record(time).serverNow });
    },

    setLang(argument) {
      const lang = quilArg(argument);
      hand('lang', { lang: typeof lang === 'string' ? lang : (record(lang).lang ?? 'zh') });
    },

    setDict(argument) {
      const words = quilArg(argument);
      const { dict = words, replace } = record(words);
      hand('dict', { dict, replace: replace === true });
    },

    setQuality(argument) {
      const isJson = typeof argument === 'string' && argument.startsWith('{');
      hand('quality', { value: isJson ? record(quilArg(argument)).value : argument });
    },

    autoQuality(argument) {
      hand('autoQuality', { value: argument !== false && argument !== 'false' && argument !== '0' });
    },

    room(argument) {
      const spec = quilArg(argument);
      const { building, plot } = record(spec);
      hand('room', { spec: building || plot ? homeSpec(record(spec), myKey) : spec || null });
    },

    temple(argument) {
      const temple = record(quilArg(argument));
      hand('temple', temple.state ? { state: temple.state } : { data: temple });
    },

    warStep(argument) {
      const steps = quilArg(argument);
      hand('war', { value: { ...(Array.isArray(steps) ? { steps } : record(steps)), op: 'step' } });
    },

    warEnd(argument) {
      hand('war', { value: { ...record(quilArg(argument)), op: 'end' } });
    },

    camera(argument) {
      const command = record(quilArg(argument));
      hand('camera', { ...command, follow: command.cmd === 'follow' });
    },

    flyTo(argument) {
      hand('flyToXY', record(quilArg(argument)));
    },

    focusMine(argument) {
      const mine = quilArg(argument);
      // An id of digits alone reads as a number, and a long one would lose its last digits.
      if (isRecord(mine)) hand('focusMine', mine);
      else hand('focusMine', { id: typeof mine === 'number' ? String(argument) : mine });
    },

    viewport(argument) {
      hand('viewport', record(quilArg(argument)));
    },

    hint(argument) {
      const hints = quilArg(argument);
      const { list: named, ids, icon } = record(hints);
      const found = [hints, named].find(Array.isArray) ?? list(ids).map((id) => ({ id, icon }));
      hand('hint', { list: found });
    },

    highlight(argument) {
      const ids = quilArg(argument);
      hand('highlight', { ids: Array.isArray(ids) ? ids : list(record(ids).ids) });
    },

    marker(argument) {
      const { x, y } = record(quilArg(argument));
      hand('marker', { x, y });
    },

    play(argument) {
      hand('play', { target: 'me', ...record(quilArg(argument)) });
    },

    fx(argument) {
      const effect = record(quilArg(argument));
      // Many hosts send every field of a record, null where they have nothing.
      const { kind, type, target, petId } = effect;
      hand('fx', { ...effect, kind: kind || type, target: target || petId || 'me' });
    },

    petReact(argument) {
      hand('petReact', spoken(argument, 'kind'));
    },

    petBubble: say,
    petSay: say,

    petPortrait(argument) {
      hand('petPortrait', record(quilArg(argument)));
    },

    audio(argument) {
      const { music, sfx, mute, base } = record(quilArg(argument));
      hand('audio', { music, sfx, mute, base });
    },

    setMuted(argument) {
      hand('audio', { muted: typeof argument === 'string' ? argument === 'true' : Boolean(argument) });
    },

    sfx(argument) {
      const sound = quilArg(argument);
      hand('sfx', typeof sound === 'string' ? { name: sound } : record(sound));
    },

    perf(argument) {
      hand('perf', { hide: list(record(quilArg(argument)).hide) });
    },

    debug(argument) {
      hand('debug', record(quilArg(argument)));
    },

    pause: () => hand('pause'),
    resume: () => hand('resume'),
    dispose: () => hand('dispose'),
  };
}

/** What a pet says or does: the bare words, or a record that holds them. */
function spoken(argument: unknown, field: 'text' | 'kind'): Outside {
  const isJson = typeof argument !== 'string' || argument.trim().startsWith('{');
  const value = isJson ? quilArg(argument) : argument;
  return typeof value === 'string' ? { [field]: value } : record(value);
}

function table<K extends string>(names: readonly K[], make: (name: K) => Method): Record<K, Method> {
  return Object.fromEntries(names.map((name) => [name, make(name)])) as Record<K, Method>;
}
