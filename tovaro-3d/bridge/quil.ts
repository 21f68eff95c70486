/** The interface object: reads the host's arguments, and hands the bridge one message for each call. */

import { type Also, isRecord, list, type Outside, record } from '../core/outside.ts';
import type { PlayCommand, QuilMethods } from '../messages.ts';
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

/**
 * Methods that take a record of the server. What is none changes nothing, and is answered: text that was cut off on
 * its way, a proxy's page, an empty answer, the server's own error. These tables judge only that; which fields a record
 * needs is its command's affair (`need`).
 */
const RECORDS = {
  me: 'me',
  pets: 'others',
  marches: 'marches',
  wild: 'wild',
  caravans: 'caravans',
  campSlots: 'campSlots',
  jobs: 'jobs',
  mines: 'mines',
  legionBases: 'legionBases',
  treasure: 'treasure',
  gain: 'gain',
  boats: 'boats',
  navy: 'navy',
  seaShips: 'seaShips',
  seaPirates: 'seaPirates',
  seaFog: 'seaFog',
  furnish: 'furnish',
  market: 'market',
  temple: 'temple',
} as const satisfies Partial<Record<keyof QuilMethods, CommandName>>;

/** Methods that take a record, or no argument, which has a meaning of its own. */
const OPTIONAL = {
  room: 'room',
  marker: 'marker',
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

/** Methods with named fields, where bare words can only be a mistake that nobody would notice. */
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

  const refuse = (method: keyof QuilMethods) => sink({ type: 'error', code: 'BAD_MESSAGE', message: method });

  /** Acts on a record, a list or null; whatever else came is answered instead. */
  function withRecord(method: keyof QuilMethods, argument: unknown, act: (data: unknown) => void): void {
    const data = quilArg(argument);
    if (typeof data !== 'object' || record<Also<'error'>>(data).error) refuse(method);
    else act(data);
  }

  /** Acts on a record, a list or null, where no argument can only be an answer without a body. */
  function withAnswer(method: keyof QuilMethods, argument: unknown, act: (data: unknown) => void): void {
    if (argument === undefined) refuse(method);
    else withRecord(method, argument, act);
  }

  /** Acts on the fields of a command, which may be left out. */
  function withFields(method: keyof QuilMethods, argument: unknown, act: (fields: Outside) => void): void {
    withRecord(method, argument === '' ? null : argument, (data) => act(record<Outside>(data)));
  }

  const say: Method = (argument) => hand('petBubble', spoken(argument, 'text'));

  return {
    ...methods(RECORDS, (command, name) => (argument) => withAnswer(name, argument, (data) => hand(command, data))),
    ...methods(OPTIONAL, (command, name) => (argument) => withRecord(name, argument, (data) => hand(command, data))),
    ...methods(FIELDS, (command) => (argument) => hand(command, record<Outside>(quilArg(argument)))),
    ...methods(
      NO_WORDS,
      (command, name) => (argument) => withFields(name, argument, (fields) => hand(command, fields)),
    ),

    init(argument) {
      withFields('init', argument, (settings) => {
        hand('init', settings);
        if (settings.parsed || settings.city || settings.sea) hand('city', { ...settings, open: true });
      });
    },

    chunks(argument) {
      withAnswer('chunks', argument, (data) =>
        hand(record<{ parsed: unknown }>(data).parsed ? 'city' : 'chunks', data),
      );
    },

    sea(argument) {
      withRecord('sea', argument, (data) => {
        if (data) hand('city', data);
        else hand('sea');
      });
    },

    weather(argument) {
      const data = quilArg(argument);
      // Any words may name the weather, but not what is left of a record or a page.
      if (typeof data === 'string' && /^\s*[^\s{[<"]/.test(data)) hand('weather', data);
      else withAnswer('weather', argument, () => hand('weather', data));
    },

    time(argument) {
      const time = quilArg(argument);
      hand('time', isRecord<{ serverNow: unknown }>(time) ? time.serverNow : time);
    },

    setLang(argument) {
      const lang = quilArg(argument);
      hand('lang', typeof lang === 'string' ? lang : (record<{ lang: unknown }>(lang).lang ?? 'zh'));
    },

    setDict(argument) {
      withAnswer('setDict', argument, (words) => {
        const { dict = words, replace } = record<{ dict: unknown; replace: unknown }>(words);
        hand('dict', { dict, replace });
      });
    },

    setQuality(argument) {
      const tier = quilArg(argument);
      hand('quality', typeof argument === 'string' && isRecord<{ value: unknown }>(tier) ? tier.value : tier);
    },

    autoQuality(argument) {
      hand('autoQuality', argument !== false && argument !== 'false' && argument !== '0');
    },

    warStep(argument) {
      withAnswer('warStep', argument, (steps) =>
        hand('war', { ...(Array.isArray(steps) ? { steps } : record(steps)), op: 'step' }),
      );
    },

    warEnd(argument) {
      withAnswer('warEnd', argument, (result) => hand('war', { ...record(result), op: 'end' }));
    },

    focusMine(argument) {
      const mine = quilArg(argument);
      // An id of digits alone reads as a number, and a long one would lose its last digits.
      hand('focusMine', isRecord<Outside>(mine) ? mine : { id: typeof mine === 'number' ? argument : mine });
    },

    hint(argument) {
      withRecord('hint', argument, (hints) => {
        const { list: named, ids, icon } = record<{ list: unknown; ids: unknown; icon: unknown }>(hints);
        hand('hint', [hints, named].find(Array.isArray) ?? list(ids).map((id) => ({ id, icon })));
      });
    },

    highlight(argument) {
      withRecord('highlight', argument, (ids) =>
        hand('highlight', Array.isArray(ids) ? ids : list(record<{ ids: unknown }>(ids).ids)),
      );
    },

    fx(argument) {
      const effect = record<PlayCommand & Also<'kind' | 'type' | 'petId'>>(quilArg(argument));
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
      hand('sfx', typeof sound === 'string' ? { name: sound } : record<Outside>(sound));
    },

    perf(argument) {
      hand('perf', list(record<{ hide: unknown }>(quilArg(argument)).hide));
    },

    pause: () => hand('pause'),
    resume: () => hand('resume'),
    dispose: () => hand('dispose'),
  };
}

/** What a pet says or does: the bare words, or a record that holds them. */
function spoken(argument: unknown, field: 'text' | 'kind'): Outside {
  const isJson = typeof argument !== 'string' || /^\s*[{"]/.test(argument);
  const value = isJson ? quilArg(argument) : argument;
  return typeof value === 'string' ? { [field]: value } : record<Outside>(value);
}

/** A method for each entry of a table. */
function methods<T extends Record<string, CommandName>>(
  table: T,
  make: (command: T[keyof T], name: keyof QuilMethods) => Method,
): Record<keyof T, Method> {
  const made = Object.entries(table).map(([name, command]) => [
    name,
    make(command as T[keyof T], name as keyof QuilMethods),
  ]);
  return Object.fromEntries(made) as Record<keyof T, Method>;
}
