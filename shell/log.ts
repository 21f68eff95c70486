/** The list of messages between host and view, newest first. The same message again only raises its count. */

export type Way = 'in' | 'out' | 'note';

const KEPT = 300;
const SIGN: Record<Way, string> = { in: '←', out: '→', note: '!' };

export class Log {
  constructor(private readonly list: HTMLElement) {}

  add(way: Way, name: string, content: unknown): void {
    const key = `${way} ${name}`;
    // Question and answer often alternate: the last few lines are looked through.
    const same = [...this.list.children].slice(0, 3).find((line) => (line as HTMLElement).dataset.key === key);
    const count = Number((same as HTMLElement | undefined)?.dataset.count ?? 0) + 1;
    same?.remove();
    const line = document.createElement('li');
    line.className = way;
    Object.assign(line.dataset, { key, count });
    const text = content === undefined ? '' : (JSON.stringify(content) ?? String(content));
    const times = count > 1 ? ` ×${count}` : '';
    line.textContent = `${SIGN[way]} ${name}${times} ${text.length > 400 ? `${text.slice(0, 400)}… (${text.length})` : text}`;
    line.title = new Date().toLocaleTimeString();
    this.list.prepend(line);
    if (this.list.childElementCount > KEPT) this.list.lastElementChild?.remove();
  }

  /** What was said last, oldest first, for a report; the questions of the watch for the picture left out. */
  tail(lines: number): string[] {
    return [...this.list.children]
      .map((line) => line.textContent!.slice(0, 160))
      .filter((text) => !/^. debug/.test(text))
      .slice(0, lines)
      .reverse();
  }
}
