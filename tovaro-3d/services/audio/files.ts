/** Music and ambience, the view's own or the host's. Any file may be missing: it is silent there, and nothing is wrong. */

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

interface SoundFile {
  sound: Promise<AudioBuffer | null>;
  /** Whether it may play again: what is missing or plays once takes no place from others. */
  spare: boolean;
}

/** A decoded minute takes a phone some 12 MB. So many stay besides what plays, for those who go to and fro. */
const SPARE = 3;

/** Reads and decodes a file once for all who ask for it; a file that cannot be had stays nothing. */
export class SoundFiles {
  private base = 'audio/';
  /** The last ones used stand last. */
  private readonly files = new Map<string, SoundFile>();

  constructor(private readonly read: ReadFile) {}

  /** Another folder, and a new chance for what was missing. */
  setBase(folder: string): void {
    this.base = folder.endsWith('/') ? folder : `${folder}/`;
    this.clear();
  }

  clear(): void {
    this.files.clear();
  }

  /** What plays only `once` is let go as soon as it is handed out. */
  load(context: BaseAudioContext, name: string, once = false): Promise<AudioBuffer | null> {
    const known = this.files.get(name);
    if (known) return known.sound;
    const lost = () => {
      file.spare = false;
      return null;
    };
    const file: SoundFile = { sound: this.decode(context, `${this.base}${name}.m4a`).catch(lost), spare: !once };
    this.files.set(name, file);
    if (once) file.sound.then((sound) => sound && this.files.delete(name));
    return file.sound;
  }

  /** Gives up what was decoded, except what plays now and the last few that did. */
  keep(playing: readonly string[]): void {
    for (const name of playing) {
      const file = this.files.get(name);
      if (file && this.files.delete(name)) this.files.set(name, file);
    }
    const idle = [...this.files].filter(([name, file]) => file.spare && !playing.includes(name));
    for (const [name] of idle.slice(0, -SPARE)) this.files.delete(name);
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
