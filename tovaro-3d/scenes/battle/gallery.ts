/**
 * A moment of a battle, always the same: `?model=battle&terrain=city&step=9&t=1.2` is 1.2 seconds into its ninth step.
 * So are `terrain=sea` and `island`, where `look=s1` brings the camera to a ship, and `arcs=1&select=a2` shows the reach of one. `deploy=1` draws up the lines instead,
 * `side=b` and `big=1` are other armies. `look=a3` brings the camera to a squad or building (`zoom`, `pitch`, `az`),
 * `select=a3` selects one. `skill=puff` lets the squad `by` cast at `at`, `event=crit` happens to `at`, or at the column
 * `x` of a wall; `end=a` ends it, and `after=1` looks around the field. `below=280` keeps so many pixels free for a
 * host's cards. With `pets=1` real pets lead the squads, with `pets=alone` `pet-a` and `pet-b` fight each other. Without
 * `t` it plays on.
 */

import { Group } from 'three';
import type { GalleryModels } from '../../core/gallery.ts';
import { type Outside, record } from '../../core/outside.ts';
import type { DemoTerrain } from './demo/armies.ts';
import { joinBattle, withPets } from './demo/joined.ts';
import type { SeaTerrain } from './naval/demo/forces.ts';
import { joinSeaBattle } from './naval/demo/sea-battle.ts';
import { createWarScene } from './scene.ts';

const DUEL = [
  { id: 'pet-a', state: 'fight', target: 'pet-b' },
  { id: 'pet-b', state: 'fight', target: 'pet-a' },
];

const ARCS = [
  { from: 40, to: 140, range: 5, ready: true, inArc: true },
  { from: 220, to: 320, range: 5, ready: false },
  { from: 340, to: 20, range: 3, ready: true },
];

/** On the way to its moment the picture has so many pixels for one of the page's, and costs next to nothing. */
const COARSE = 1 / 16;

export const models: GalleryModels = {
  battle({ quality, num, word }) {
    const el = document.createElement('div');
    const place = document.querySelector('main') ?? document.body;
    const [w, h] = [place.clientWidth, place.clientHeight];
    el.style.cssText = `position:absolute;left:0;top:0;z-index:1;width:${w}px;height:${h}px`;
    place.style.position = 'relative';
    place.append(el);
    const fine = devicePixelRatio;
    const pixels = (value: number) => Object.defineProperty(window, 'devicePixelRatio', { value, configurable: true });
    pixels(COARSE);
    const war = createWarScene(el, { quality, onError: (code, text) => console.error(code, text) })!;
    const terrain = word('terrain', 'field') as DemoTerrain | SeaTerrain;
    const side = word('side', 'a') === 'b' ? 'b' : 'a';
    const { open, last } =
      terrain === 'sea' || terrain === 'island'
        ? joinSeaBattle(terrain, side, num('step', 8), 1800)
        : joinBattle({ terrain, side, big: num('big', 0) > 0 }, num('step', 8));
    const deploy = num('deploy', 0) > 0;
    const pets = word('pets', '');
    war.cmd({ ...(pets ? withPets(open, pets === 'alone') : open), phase: deploy ? 'deploy' : 'battle' });
    const [first] = (last.units as Outside[]).filter(({ target, state }) => target && state === 'fight');
    const by = word('by', String(first?.id));
    const at = word('at', String(first?.target));
    const x = num('x', -1);
    const [skill, event] = [word('skill', ''), word('event', '')];
    if (!deploy)
      war.cmd({
        ...last,
        units: pets === 'alone' ? [...(last.units as Outside[]), ...DUEL] : last.units,
        ...(num('arcs', 0) > 0 && { ships: (last.ships as Outside[]).map((ship) => ({ ...ship, arcs: ARCS })) }),
        skills: skill ? [{ commander: by, skill, targets: [at], damage: 120 }] : last.skills,
        ...(event && { events: [{ kind: event, id: at, ship: at, target: at, ...(x >= 0 && { x }) }] }),
      });
    if (word('end', '')) war.cmd({ op: 'end', winner: word('end', 'a') });
    if (num('after', 0)) war.cmd({ op: 'aftermath', winner: word('end', 'a') });
    if (word('select', '')) war.cmd({ op: 'select', unitId: word('select', '') });
    const t = num('t', Number.NaN);
    if (!Number.isNaN(t)) {
      war.setPaused(true);
      war.bench(Math.max(1, Math.round(60 * t)));
    }
    pixels(fine);
    war.setViewport({ top: 0, bottom: num('below', 0), left: 0, right: 0 });
    if (word('look', '')) {
      const view = record({ zoom: num('zoom', 0.3), pitch: num('pitch', 0.5), az: num('az', -0.7) });
      war.cmd({ op: 'camera', cmd: 'look', unitId: word('look', ''), ...view });
    }
    // The shot is on its way for a moment.
    war.bench(2);
    for (const animation of el.getAnimations({ subtree: true })) if (animation.id === 'veil') animation.finish();
    return new Group();
  },
};
