/** The page elements over the picture: the HUD, then passing texts and flashes, then banners. */

export interface Layers {
  hud: HTMLElement;
  /** Floating texts, captions and flashes; the result banner dims it. */
  effects: HTMLElement;
  banners: HTMLElement;
  reset: HTMLButtonElement;
  /** A veil of darkness that lifts over a new battle, also while no frames are drawn. */
  fadeIn(): void;
  dispose(): void;
}

/** Fingers reach the picture through everything but the button. */
function cover(parent: HTMLElement, order: number, more = ''): HTMLElement {
  const layer = document.createElement('div');
  layer.style.cssText = `position:absolute;left:0;top:0;width:100%;height:100%;z-index:${order};pointer-events:none;${more}`;
  parent.append(layer);
  return layer;
}

/** Pixels around the button that count as the button. */
export const EDGE = 8;

export function createLayers(el: HTMLElement): Layers {
  if (getComputedStyle(el).position === 'static') el.style.position = 'relative';
  const font = 'font-family:system-ui,"Noto Sans Thai",sans-serif';
  const hud = cover(el, 3, font);
  // Its bars come with the first picture.
  hud.hidden = true;
  const effects = cover(el, 4, `overflow:hidden;${font}`);
  const banners = cover(el, 30, font);
  const reset = document.createElement('button');
  reset.type = 'button';
  reset.hidden = true;
  // Its edge is for fingers that miss it by a little.
  reset.style.cssText =
    `position:absolute;right:${12 - EDGE}px;z-index:6;padding:${EDGE}px;border:0;background:none;` +
    'touch-action:manipulation';
  const face = document.createElement('span');
  face.textContent = '⟲';
  face.style.cssText =
    'display:block;box-sizing:border-box;width:36px;height:36px;border:1px solid #e8b84080;border-radius:50%;' +
    'background:#1a120ccc;color:#ffe8b0;font-size:20px;line-height:34px;text-align:center';
  reset.append(face);
  el.append(reset);
  let veil: HTMLElement | undefined;
  return {
    hud,
    effects,
    banners,
    reset,
    fadeIn() {
      veil?.remove();
      const dark = (veil = cover(el, 5, 'background:#0d0a07'));
      const lift = dark.animate([{ opacity: 1 }, { opacity: 0 }], { duration: 900, delay: 40, easing: 'ease-out' });
      lift.id = 'veil';
      lift.onfinish = () => dark.remove();
    },
    dispose() {
      for (const layer of [hud, effects, banners, reset, veil]) layer?.remove();
    },
  };
}
