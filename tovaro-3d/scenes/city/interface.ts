/** What the bridge can do with the city: records in, the camera steered, reports out. */

import { weatherOf } from '../../art/env/weather.ts';
import { list } from '../../core/outside.ts';
import type { CityScene } from './api.ts';
import { cameraControls } from './camera/controls.ts';
import { placeWithoutPet } from './camera/without-pet.ts';
import { renewSites } from './chunks/construction.ts';
import { settle } from './clearings.ts';
import { type CityContext, serverNow, withOwnPet } from './context.ts';
import { mapImage } from './map-image.ts';

/** What the interface needs of the scene's other concerns. */
interface CityParts {
  /** Forces the canvas size and pixel ratio to be worked out again. */
  resize(): void;
  checkPath(me: CityContext['data']['me']): void;
  marks: Pick<CityScene, 'highlight' | 'setHints' | 'setMarker'> & { refresh(): void };
  actions: Pick<CityScene, 'play' | 'floatText'>;
  draw(): void;
  isBuilding(): boolean;
  perfStats(): ReturnType<CityScene['perfStats']>;
  hideTop(on: boolean): void;
  setPaused(paused: boolean): void;
  dispose(): void;
}

function recordsPart(ctx: CityContext, parts: CityParts) {
  const { data, layers, cam } = ctx;
  return {
    setCity(city: CityContext['data']['city']): void {
      if (city === data.city) return;
      data.city = city;
      parts.marks.refresh();
    },
    setMe(me: CityContext['data']['me']): void {
      const isFirst = data.me === null;
      data.me = me;
      if (isFirst && me && cam.follow) cam.free.copy({ ...placeWithoutPet(ctx), y: 0 });
      renewSites(ctx);
      parts.checkPath(me);
    },
    setOthers(pets: CityContext['data']['others']): void {
      data.others = pets;
      renewSites(ctx);
    },
    setSkew(ms: number): void {
      ctx.skewClock.set(ms);
      ctx.skew = ctx.skewClock.get();
    },
    setTreasureNear(near: boolean): void {
      data.treasureNear = near;
    },
    setMarches: (feed: unknown) => settle(ctx, layers.marches, () => layers.marches.set(feed)),
    setWild: (feed: unknown) => settle(ctx, layers.marches, () => layers.marches.setWild(feed)),
    setCaravans(feed: unknown): void {
      const { caravans } = layers;
      const before = caravans.skipped();
      caravans.setBlockers(data.city);
      caravans.set(feed);
      if (caravans.skipped() === before) return;
      for (const route of caravans.skipped()) ctx.opts.onError?.(`CARAVAN_ROUTE_BLOCKED:${route}`);
    },
    setCamp: (section: unknown) => settle(ctx, layers.camp, () => layers.camp.setSection(section)),
    setCampSlots: (slots: unknown) => settle(ctx, layers.camp, () => layers.camp.setSlots(slots)),
    setYard: (yard: unknown) => settle(ctx, layers.harbour, () => layers.harbour.setYard(yard)),
    setNavy: (navy: unknown) => layers.harbour.setNavy(navy),
    setJobs: (jobs: Parameters<CityScene['setJobs']>[0]) => layers.jobs.set(jobs),
    mergeJobs: (...args: Parameters<CityScene['mergeJobs']>) => layers.jobs.mergeBoxes(...args),
    jobsMineActive: () => layers.jobs.hasMineActive(serverNow(ctx)),
    setMines: (feed: unknown) => settle(ctx, layers.mines, () => layers.mines.set(feed)),
    minesActive: () => layers.mines.active(),
    minePos: (id: string) => layers.mines.pos(id),
    setWeather: (weather: unknown) => layers.sky.setWeather(weatherOf(weather)),
  };
}

export function createInterface(ctx: CityContext, parts: CityParts): CityScene {
  const { cam, layers } = ctx;

  function setPerf(hide: string[]): void {
    ctx.hidden.clear();
    for (const name of list(hide)) ctx.hidden.add(String(name));
    parts.resize();
    parts.hideTop(ctx.hidden.has('top'));
  }

  return {
    ...recordsPart(ctx, parts),
    ...cameraControls(ctx),
    setViewport: ctx.panels.tell,
    setPerf,
    setPaused: parts.setPaused,
    highlight: parts.marks.highlight,
    setHints: parts.marks.setHints,
    setMarker: parts.marks.setMarker,
    play: parts.actions.play,
    floatText: parts.actions.floatText,
    petReact: (kind, { ms }) => withOwnPet(ctx, () => layers.reactor.react(kind, ms)),
    petBubble: (text, ms) => withOwnPet(ctx, () => layers.reactor.say(text, ms)),
    gain: (items) => withOwnPet(ctx, (own) => layers.gather.gainItems(own, items)),
    mutePet(ms) {
      ctx.muteUntil = performance.now() + ms;
    },
    marchSpots() {
      const spots = new Set(['mine', ...(cam.followMarch ? [cam.followMarch] : [])]);
      return [...spots].flatMap((key) => {
        const head = layers.marches.leaderPos(key);
        return head ? [{ x: head.x, y: head.z }] : [];
      });
    },
    soundSpots: () => [...ctx.spots.values(), ...layers.caravans.entrySpots()],
    mapImage: (size) => mapImage(ctx, layers.mines.dots(), size),
    draw: parts.draw,
    isBuilding: parts.isBuilding,
    perfStats: parts.perfStats,
    dispose: parts.dispose,
  };
}
