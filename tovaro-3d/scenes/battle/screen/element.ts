/** Page elements over the picture. Server names reach them as text only, never as markup. */

export function element(parent: HTMLElement, css: string, text = ''): HTMLElement {
  const el = document.createElement('div');
  el.style.cssText = css;
  el.textContent = text;
  parent.append(el);
  return el;
}

/** Writes only what changed: most frames change nothing. */
export function write(el: HTMLElement, text: string): void {
  if (el.textContent !== text) el.textContent = text;
}

export const shown = (el: HTMLElement): boolean => el.style.visibility !== 'hidden';

/** Keeps its place, whatever it is laid out by. */
export function show(el: HTMLElement, on: boolean): void {
  if (shown(el) !== on) el.style.visibility = on ? '' : 'hidden';
}

export function style(el: HTMLElement, name: string, value: string): void {
  if (el.style.getPropertyValue(name) !== value) el.style.setProperty(name, value);
}
