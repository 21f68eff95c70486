/** Short notices under the force bars, and under the tip for the selected squad. */

import { element } from '../screen/element.ts';

export interface Toasts {
  show(text: string, colour: string): void;
  dispose(): void;
}

const MOST = 3;
const FRAMES = [
  { opacity: 0, translate: '0 6px' },
  { opacity: 1, translate: '0 0', offset: 0.1 },
  { opacity: 1, translate: '0 0', offset: 0.9 },
  { opacity: 0, translate: '0 0' },
];

export function createToasts(overlay: HTMLElement): Toasts {
  const box = element(
    overlay,
    'position:absolute;left:50%;top:calc(var(--notices, 84px) + var(--top, 0px));transform:translateX(-50%);z-index:5;display:grid;' +
      'width:max-content;max-width:94%;justify-items:center;gap:4px;pointer-events:none',
  );
  return {
    show(text, colour) {
      const toast = element(
        box,
        'padding:4px 14px;border-radius:14px;font-weight:800;font-size:14px;line-height:1.2;text-align:center;text-wrap:balance;' +
          `background:#18100ab8;border:1px solid #ffdc8c59;color:${colour}`,
        text,
      );
      toast.animate(FRAMES, { duration: 2700 }).onfinish = () => toast.remove();
      while (box.childElementCount > MOST) box.firstElementChild!.remove();
    },
    dispose: () => box.remove(),
  };
}
