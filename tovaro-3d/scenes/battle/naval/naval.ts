import { Group } from 'three';
import type { WarShip } from '../records.ts';
import type { NavalContext, NavalLayer } from './api.ts';

/** Knows the ships' records, and shows none of them yet. */
export function createNaval(context: NavalContext): NavalLayer {
  const ships = new Map<string, WarShip>();
  const group = new Group();
  group.name = 'naval';
  context.root.add(group);
  const nothing = () => {};
  const none = () => null;
  const no = () => false;
  return {
    group,
    get count() {
      return ships.size;
    },
    set(list) {
      for (const ship of list) ships.set(ship.id, { ...ships.get(ship.id), ...ship });
    },
    records: () => [...ships.values()],
    clear: () => ships.clear(),
    bindUnits: nothing,
    setWind: nothing,
    shipOf: none,
    lift: () => 0,
    bow: none,
    squeeze: () => 1,
    frame: nothing,
    event: none,
    shipLocal: none,
    shipAt: none,
    bounds: none,
    alive: no,
    isMine: no,
    isFlag: no,
    select: nothing,
    landing: none,
    cancelLanding: nothing,
    aftermath: nothing,
    guns: () => [],
    aimPoint: none,
    impact: nothing,
    dispose: () => group.removeFromParent(),
  };
}
