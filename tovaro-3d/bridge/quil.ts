/** The interface object: reads the host's arguments, and hands the bridge one message for each call. */

import { isRecord, list, type Outside, record } from '../core/outside.ts';
import type { QuilMethods } from '../messages.ts';
import { createBridge } from './bridge.ts';
import type { BridgeMessage, CommandName, DataOf } from './commands/table.ts';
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

/** Methods whose whole argument is what a command takes. */
const WHOLE = {
  me: 'me',
  pets: 'others',
  marches: 'marches',
  wild: 'wild',
  caravans: 'caravans',
  campSlots: 'campSlots',
  jobs: 'jobs',
  mines: 'mines',
  legionBases: 'legionBases',
  weather: 'weather',
  treasure: 'treasure',
  marker: 'marker',
  gain: 'gain',
  boats: 'boats',
  navy: 'navy',
  seaShips: 'seaShips',
  seaPirates: 'seaPirates',
  seaFog: 'seaFog',
  room: 'room',
  furnish: 'furnish',
  market: 'market',
  temple: 'temple',
  war: 'war',
  shipyard: 'shipyard',
  petLook: 'petLook',
} as const satisfies Partial<Record<keyof QuilMethods, CommandName>>;

/** Methods whose argument is a record with fields that the command names. */
const FIELDS = {
  flyTo: 'flyToXY',
  mapSnapshot: 'mapSnapshot',
  play: 'play',
  petPortrait: 'petPortrait',
  debug: 'debug',
} as const satisfies Partial<Record<keyof QuilMethods, CommandName>>;

/** The same, where bare words can only be a mistake that nobody would notice. */
const NO_WORDS = {
  camera: 'camera',
  viewport: 'viewport',
  audio: 'audio',
} as const satisfies Partial<Record<keyof QuilMethods, CommandName>>;

type Method = (argument?: unknown) => void;

export function createQuil(
  root: HTMLElement,
  post: (text: string) => void,
  scenes?: Parameters<typeof createBridge>[2],
): QuilMethods {
  const sink = (report: Report) => {
    for (const message of toQuil(report)) {
      try {
        post(JSON.stringify(message));
      } catch {
        // One message that cannot travel must not keep back the next.
      }
    }
  };
  const bridge = createBridge(root, sink, scenes);
  const hand = <N extends CommandName>(type: N, ...[data]: DataOf<N>) =>
    bridge.postMessage({ type, data } as BridgeMessage);
  // The page has to publish the interface before the host hears that it is there.
  setTimeout(() => sink({ type: 'ready', protocol: PROTOCOL }));

  /** Acts on the fields of a record; text that is none, such as JSON that was cut off, is answered instead. */
  function withFields(method: keyof QuilMethods, argument: unknown, act: (fields: Outside) => void): void {
    const data = quilArg(argument);
    if (typeof data === 'string' && data !== '') sink({ type: 'error', code: 'BAD_MESSAGE', message: method });
    else act(record(data));
  }

  const say: Method = (argument) => hand('petBubble', spoken(argument, 'text'));

  return {
    ...methods(WHOLE, (command) => (argument) => hand(command, quilArg(argument))),
    ...methods(FIELDS, (command) => (argument) => hand(command, record(quilArg(argument)))),
    ...methods(NO_WORDS, (command) => (argument) => withFields(command, argument, (fields) => hand(command, fields))),

    init(argument) {
      withFields('init', argument, (settings) => {
        hand('init', settings);
        if (settings.parsed || settings.city || settings.sea) hand('city', settings);
      });
    },

    chunks(argument) {
      const data = quilArg(argument);
      if (record(data).parsed) hand('city', data);
      else hand('chunks', data);
    },

    sea(argument) {
      const data = quilArg(argument);
      if (data) hand('city', data);
      else hand('sea');
    },

    time(argument) {
      const time = quilArg(argument);
      hand('time', isRecord(time) ? time.serverNow : time);
    },

    setLang(argument) {
      const lang = quilArg(argument);
      hand('lang', typeof lang === 'string' ? lang : (record(lang).lang ?? 'zh'));
    },

    setDict(argument) {
      const words = quilArg(argument);
      const { dict = words, replace } = record(words);
      hand('dict', { dict, replace });
    },

    setQuality(argument) {
      const isJson = typeof argument === 'string' && argument.startsWith('{');
      hand('quality', isJson ? record(quilArg(argument)).value : argument);
    },

    autoQuality(argument) {
      hand('autoQuality', argument !== false && argument !== 'false' && argument !== '0');
    },

    warStep(argument) {
      const steps = quilArg(argument);
      hand('war', { ...(Array.isArray(steps) ? { steps } : record(steps)), op: 'step' });
    },

    warEnd(argument) {
      hand('war', { ...record(quilArg(argument)), op: 'end' });
    },

    focusMine(argument) {
      const mine = quilArg(argument);
      // An id of digits alone reads as a number, and a long one would lose its last digits.
      hand('focusMine', isRecord(mine) ? mine : { id: typeof mine === 'number' ? argument : mine });
    },

    hint(argument) {
      const hints = quilArg(argument);
      const { list: named, ids, icon } = record(hints);
      hand('hint', [hints, named].find(Array.isArray) ?? list(ids).map((id) => ({ id, icon })));
    },

    highlight(argument) {
      const ids = quilArg(argument);
      hand('highlight', Array.isArray(ids) ? ids : list(record(ids).ids));
    },

    fx(argument) {
      const effect = record(quilArg(argument));
      // Many hosts send every field of a record, null where they have nothing.
      const { kind, type, target, petId } = effect;
      hand('fx', { ...effect, kind: kind || type, target: target || petId });
    },

    petReact(argument) {
      hand('petReact', spoken(argument, 'kind'));
    },

    petBubble: say,
    petSay: say,

    setMuted(argument) {
      hand('audio', { mute: typeof argument === 'string' ? argument === 'true' : Boolean(argument) });
    },

    sfx(argument) {
      const sound = quilArg(argument);
      hand('sfx', typeof sound === 'string' ? { name: sound } : record(sound));
    },

    perf(argument) {
      hand('perf', list(record(quilArg(argument)).hide));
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

/** A method for each entry of a table. */
function methods<T extends Record<string, CommandName>>(
  table: T,
  make: (command: T[keyof T]) => Method,
): Record<keyof T, Method> {
  const made = Object.entries(table).map(([name, command]) => [name, make(command as T[keyof T])]);
  return Object.fromEntries(made) as Record<keyof T, Method>;
}
