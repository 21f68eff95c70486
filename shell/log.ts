/**
 * The list of messages between host and view, newest first. The same message again only raises its count; a click
 * opens one to its whole text.
 */

export type Way = 'in' | 'out' | 'note';

const KEPT = 300;
const SIGN: Record<Way, string> = { in: '←', out: '→', note: '!' };

export class Log {
  constructor(private readonly list: HTMLElement) {}

  add(way: Way, name: string, content: unknown): void {
    const key = `${way} ${name}`;
    // Question and answer often alternate: the last few lines are looked through. One that is being read stays.
    const lines = [...this.list.children].slice(0, 3) as HTMLElement[];
    const same = lines.find((line) => line.dataset.key === key && !line.querySelector('[open]'));
    const count = Number(same?.dataset.count ?? 0) + 1;
    same?.remove();
    const line = document.createElement('li');
    line.className = way;
    Object.assign(line.dataset, { key, count });
    line.title = new Date().toLocaleTimeString();
    const text = content === undefined ? '' : (JSON.stringify(content) ?? String(content));
    line.append(entry(`${SIGN[way]} ${name}${count > 1 ? ` ×${count}` : ''}`, text));
    this.list.prepend(line);
    if (this.list.childElementCount > KEPT) this.list.lastElementChild?.remove();
  }

  /** What was said last, oldest first, for a report. */
  tail(lines: number): string[] {
    return [...this.list.querySelectorAll('summary')]
      .map((line) => line.textContent!.slice(0, 160))
      .slice(0, lines)
      .reverse();
  }
}

function entry(head: string, text: string): HTMLElement {
  const details = document.createElement('details');
  const summary = document.createElement('summary');
  const name = document.createElement('b');
  name.textContent = head;
  summary.append(name, ` ${text.length > 400 ? `${text.slice(0, 400)}…` : text}`);
  details.append(summary);
  // Long ones are only laid out for whoever wants to read them.
  details.addEventListener(
    'toggle',
    () => {
      const whole = document.createElement('pre');
      whole.textContent = text === '' ? '(nothing more)' : JSON.stringify(JSON.parse(text), null, 2);
      details.append(whole);
    },
    { once: true },
  );
  return details;
}
