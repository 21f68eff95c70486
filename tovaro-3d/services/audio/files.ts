/** The host's sound files. Any of them may be missing: the view is silent there, and nothing is wrong. */

export type ReadFile = (url: string) => Promise<ArrayBuffer>;

/**
 * Hosts open the page straight from their package. Older web views let only this request read the files beside
 * it, and some then know no status.
 */
export const readFile: ReadFile = (url) =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('GET', url);
    request.responseType = 'arraybuffer';
    request.onload = () => {
      const bytes: ArrayBuffer | null = request.response;
      const found = request.status === 0 ? (bytes?.byteLength ?? 0) > 0 : request.status >= 200 && request.status < 300;
      if (found && bytes) resolve(bytes);
      else reject(new Error(`${url}: ${request.status}`));
    };
    request.onerror = () => reject(new Error(url));
    request.send();
  });

/** Reads and decodes each file once, however many ask for it; a file that cannot be had stays nothing. */
export class SoundFiles {
  private base = 'audio/';
  private cache = new Map<string, Promise<AudioBuffer | null>>();

  constructor(private readonly read: ReadFile) {}

  /** Another folder, and a new chance for what was missing. */
  setBase(folder: string): void {
    this.base = folder.endsWith('/') ? folder : `${folder}/`;
    this.cache.clear();
  }

  load(context: BaseAudioContext, name: string): Promise<AudioBuffer | null> {
    let sound = this.cache.get(name);
    if (!sound) {
      sound = this.decode(context, `${this.base}${name}.m4a`).catch(() => null);
      this.cache.set(name, sound);
    }
    return sound;
  }

  /** The page's own table of recorded effects that stand in for made ones. Most pages have none. */
  async replacements(context: BaseAudioContext, found: (effect: string, sound: AudioBuffer) => void): Promise<void> {
    const folder = 'sfx-test/';
    const table: unknown = JSON.parse(new TextDecoder().decode(await this.read(`${folder}map.json`)));
    if (typeof table !== 'object' || table === null || Array.isArray(table)) return;
    for (const [effect, file] of Object.entries(table)) {
      if (typeof file !== 'string' || !/^[\w.-]+\.(m4a|mp3)$/.test(file)) continue;
      this.decode(context, folder + file).then(
        (sound) => found(effect, sound),
        () => {},
      );
    }
  }

  private async decode(context: BaseAudioContext, url: string): Promise<AudioBuffer> {
    return context.decodeAudioData(await this.read(url));
  }
}
