/** The few elements that the pages around the view are made of; `page.css` gives them their look. */

export function make<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  props: Partial<HTMLElementTagNameMap[K]>,
  ...children: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const element = Object.assign(document.createElement(tag), props);
  element.append(...children);
  return element;
}

/** The choices of one kind, with their name before them. */
export function row(title: string, ...choices: Node[]): HTMLElement {
  return make(
    'section',
    { className: 'row' },
    make('h2', {}, title),
    make('div', { className: 'choices' }, ...choices),
  );
}
