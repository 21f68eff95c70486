/** What visitors change while the town runs: hour, weather, quality, language and sound. The address keeps their choice. */

import type { Weather } from '../tovaro-3d/art/env/weather.ts';
import { gameHour } from '../tovaro-3d/services/clock.ts';
import type { Host } from './host.ts';
import { make, row } from './page.ts';
import type { Start } from './situations.ts';

interface Setting {
  title: string;
  options: Readonly<Record<string, string>>;
  apply(host: Host, value: string): void;
}

const SETTINGS: Partial<Record<keyof Start, Setting>> = {
  weather: {
    title: 'Weather',
    options: { clear: 'Clear', cloudy: 'Cloudy', rain: 'Rain', storm: 'Storm' } satisfies Record<Weather, string>,
    apply: (host, kind) => host.call('weather', { kind }),
  },
  quality: {
    title: 'Quality',
    options: { auto: 'Automatic', low: 'Low', medium: 'Medium', high: 'High' },
    apply: (host, tier) => host.call('setQuality', tier),
  },
  lang: {
    title: 'Language',
    options: { th: 'ไทย', en: 'English', zh: '中文', my: 'မြန်မာ' },
    apply: (host, lang) => host.call('setLang', lang),
  },
  sound: {
    title: 'Sound',
    options: { on: 'On', off: 'Off' },
    apply: (host, sound) => host.call('setMuted', sound === 'off'),
  },
};

function clockFace(hour: number): string {
  const minutes = Math.round(hour * 60) % 1440;
  return `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`;
}

/** The hour stands where it is put, or runs with the server's clock. */
function hourSetting(host: Host, start: Start, keep: (value: string) => void): HTMLElement {
  const slider = make('input', { type: 'range', min: '0', max: '24', step: '0.25', ariaLabel: 'Hour' });
  const face = make('output', {});
  const running = make('input', { type: 'checkbox', checked: start.hour === 'auto' });
  const show = (hour: number) => {
    slider.value = String(hour);
    face.value = clockFace(hour);
  };
  const set = (value: string) => {
    keep(value);
    host.call('debug', { timeOfDay: value === 'auto' ? value : Number(value) });
  };
  const follow = () => running.checked && show(gameHour(host.now()));
  if (running.checked) follow();
  else show(Number(start.hour));
  setInterval(follow, 1000);
  slider.oninput = () => {
    running.checked = false;
    face.value = clockFace(Number(slider.value));
    set(slider.value);
  };
  running.onchange = () => {
    set(running.checked ? 'auto' : slider.value);
    follow();
  };
  const bar = make('div', { className: 'hour' }, slider, face);
  return row('Hour', bar, make('label', {}, running, 'Clock runs'));
}

/** Fills the form; `start` follows what is chosen. */
export function showSettings(form: HTMLElement, host: Host, start: Start): void {
  const keep = (name: keyof Start, value: string) => {
    Object.assign(start, { [name]: value });
    const address = new URL(location.href);
    address.searchParams.set(name, value);
    history.replaceState(null, '', address);
  };
  form.append(hourSetting(host, start, (value) => keep('hour', value)));
  for (const [name, { title, options, apply }] of Object.entries(SETTINGS) as [keyof Start, Setting][]) {
    const choices = Object.entries(options).map(([value, word]) => {
      const radio = make('input', { type: 'radio', name, value, checked: start[name] === value });
      radio.onchange = () => {
        keep(name, value);
        apply(host, value);
      };
      return make('label', {}, radio, word);
    });
    form.append(row(title, ...choices));
  }
}
