/*
 * Builds every room of the table twice, with the low tier on and off, in a bare three.js scene,
 * and compares it with what its row expects. The key of a row is the kind and its spec is laid
 * over that, so the builder is found through builderFor. The builder runs on the kit first, then
 * the room is finished and its world matrices are updated, and only after that are positions read
 * from the props. From there the checks go through size, props, places to work and places to
 * sleep. Scene and kit are disposed after each pass, so the next one starts with new ones.
 */
import { Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { disposeTree } from '../../../core/dispose.ts';
import { finish } from '../../../core/frame.ts';
import type { RoomSpec } from '../api.ts';
import { createRoomKit } from '../kit/room-kit.ts';
import { restPose } from '../life/sleeper.ts';
import { workSpot } from '../life/work-spot.ts';
import { builderFor } from './builders.ts';

interface Room {
  /**
   * Spread over the kind, for rooms that need more than that: the id 'shipyard' on the workshop
   * row is what leads builderFor to the shipyard.
   */
  spec?: Partial<RoomSpec>;
  /** Width, depth and height. */
  size: readonly [number, number, number];
  /** Props with their functions: hosts know them by these names, and see them in this order. */
  props: readonly string[];
  /** Where a pet works, by its activity; '' is at the door. */
  works?: Readonly<Record<string, string>>;
}

/**
 * Each prop reads as its id, a colon, and its functions joined by commas, so the order of the
 * functions counts too. An id may occur twice, as fish_stall does, and then stands for two
 * separate props. The inner arrays are spread flat and only group the list.
 */
const ROOMS: Readonly<Record<string, Room>> = {
  granary: { size: [11, 8, 5], props: ['lockers:locker', 'counter:locker'] },
  apartment: {
    size: [11, 7.5, 4.2],
    props: ['front_desk:rent_apartment,rest,storage', 'bed:rest', 'cabinet:storage'],
  },
  fish_market: {
    size: [12, 8, 4.6],
    props: [
      ...['fish_stall:fish_trade', 'fish_stall:fish_trade', 'tank:fish_trade'],
      ...['price_board:market', 'shipping:shipping'],
    ],
    works: { craft: '' },
  },
  dock: { size: [11, 7.5, 4.4], props: ['chart_table:shipping', 'harbormaster:shipping'], works: { craft: '' } },
  workshop: {
    spec: { id: 'shipyard' },
    size: [13, 9, 5.6],
    props: ['hull:big_ship,craft', 'workbench:craft', 'tool_wall:repair', 'launch:shipping'],
    works: { craft: 'hull', fish: 'hull' },
  },
  fisher_hut: {
    size: [10, 7, 3.8],
    props: ['rods:repair', 'bait:bait', 'buyer:buy_local', 'hammock:rest'],
    works: { fish: 'rods' },
  },
  stable: {
    size: [13, 9, 5.4],
    props: ['elephant:stable,mount', 'trough:feed', 'cart:stable,mount', 'tack:mount,stable'],
    works: { craft: '' },
  },
  lumber_hut: {
    size: [10, 7, 3.8],
    props: [
      ...['stove:rest', 'axes:repair', 'grindstone:repair'],
      ...['log_buyer:buy_local', 'bed:rest', 'herbs:buy_local'],
    ],
    works: { log: 'axes' },
  },
  mine_cave: {
    size: [11, 8, 4.4],
    props: ['tunnel:cave', 'lamps:lamp', 'grindstone:repair', 'ore_buyer:buy_local'],
    works: { mine: 'tunnel' },
  },
  farm_office: {
    size: [11, 7.5, 4.2],
    props: ['field_map:farm', 'weather:weather', 'counter:farm,buy_local', 'seeds:buy_local'],
    works: { farm: 'field_map', craft: 'counter' },
  },
  visit: {
    spec: { level: 4, shop: {} },
    size: [10, 7, 4],
    props: ['host_pet:trade,visit', 'guestbook:visit', 'shop_shelf:shop', 'rent_room:visit'],
  },
  barracks: {
    spec: { level: 5 },
    size: [12, 9, 4.8],
    props: [
      ...['recruit_table:troops_hire', 'gear_bench:troops_gear', 'sand_table:troops_form'],
      ...['wounded_beds:troops_heal', 'siege_corner:troops_siege', 'upkeep_desk:troops_upkeep'],
    ],
  },
  horse_stable: {
    spec: { stable: { adults: 9, foals: 4 } },
    size: [12, 9, 4.8],
    props: ['horse_pens:mounts', 'horse_feed:mount_feed', 'horse_trainer:mount_train', 'foal_pen:mount_breed'],
  },
  elephant_shed: {
    spec: { level: 3 },
    size: [14, 10, 6.4],
    props: ['elephant_pens:mounts', 'elephant_feed:mount_feed', 'elephant_trainer:mount_train', 'calf_pen:mount_breed'],
  },
  legion_hall: {
    size: [12, 9, 6],
    props: ['leader_seat:legion_manage', 'roster:legion_members', 'merits:legion_log', 'war_table:legion_log'],
  },
  legion_barracks: { size: [12, 9, 5], props: ['bunks:legion_troops', 'weapon_rack:legion_troops'] },
  legion_workshop: {
    size: [13, 9, 5.5],
    props: ['siege_wip:legion_siege', 'blueprints:legion_siege', 'ram_wip:legion_siege'],
  },
  legion_warehouse: { size: [11, 8, 5], props: ['legion_lockers:legion_storage', 'quartermaster:legion_storage'] },
  legion_training: {
    size: [14, 10, 5.5],
    props: [
      ...['dummies:legion_train,legion_camp', 'targets:legion_train,legion_camp'],
      'review_stand:legion_camp,legion_train',
    ],
  },
  board: { size: [8, 5.5, 3.8], props: ['notice_wall:board', 'ad_column:ads', 'clerk:ads,board'] },
  market_board: {
    size: [8, 5.5, 3.8],
    props: ['price_board:market', 'price_sign:market', 'price_sign:market', 'clerk:market'],
  },
  gate: {
    size: [10, 7, 5],
    props: ['city_gate:exit', 'gate_captain:exit,teleport', 'route_map:exit', 'teleport:teleport'],
  },
  watchtower: { size: [7, 6, 3.6], props: ['telescope:overview', 'lookout:overview'] },
  pagoda: { size: [10, 8, 5.5], props: ['stupa:worship', 'offering:worship'] },
  festival_square: {
    size: [13, 9, 5.2],
    props: [
      ...['stage:festival', 'festival_notice:festival'],
      ...['leaderboard:leaderboard', 'water_lanterns:festival'],
    ],
  },
  depot: {
    size: [14, 10, 6.5],
    props: [
      ...['shelves_l:depot_take', 'shelves_r:depot_take', 'ledger:depot_store,depot_take'],
      ...['intake_scale:depot_store', 'caravan_dock:caravan_send'],
    ],
  },
};

test.each(Object.entries(ROOMS))('%s has its props on every tier', (kind, { spec, size, props, works = {} }) => {
  // A tier may change the decoration but not the props: the depot sets out one porter on the low
  // tier and three otherwise, yet both must give the same list.
  for (const low of [true, false]) {
    const scene = new Scene();
    const wanted = { kind, ...spec };
    const built = createRoomKit(scene, wanted, low);
    // A row whose kind has no builder throws here, and so fails its test.
    const made = builderFor(wanted)!(built.kit);
    finish(built.finish(made));
    // Nothing is rendered here, so the world matrices must be brought up to date by hand; the
    // boxes below would otherwise be moved by stale ones.
    scene.updateMatrixWorld(true);
    // One step of the animation, so that an effect which throws when it runs fails the test as
    // well.
    built.animate(5);
    expect([made.W, made.D, made.H]).toEqual(size);
    expect(built.props.map(({ id, functions }) => `${id}:${functions}`)).toEqual(props);
    // The bounds are in the prop's own space. They are cloned because applyMatrix4 changes a box
    // in place and would shift those of the prop. The result is aligned to the axes, so for a
    // turned prop it is somewhat larger than the prop itself.
    const boxes = built.props.map(({ place, object }) => place.bounds.clone().applyMatrix4(object.matrixWorld));
    for (const [activity, prop] of Object.entries(works)) {
      const spot = workSpot(activity, built.props, made);
      expect(spot.prop, activity).toBe(prop);
      // Tested at 0.3 above the floor, so a prop that hangs higher on the wall does not count as
      // being in the way.
      const hidden = boxes.some((box) => box.containsPoint(new Vector3(spot.x, 0.3, spot.z)));
      expect(hidden, `${activity} inside a prop`).toBe(false);
    }
    // Ids are compared whole: this takes in the beds of the apartment and the lumber hut and the
    // hammock of the fisher hut, but not wounded_beds or bunks.
    for (const prop of built.props) if (['bed', 'hammock'].includes(prop.id)) expect(restPose(prop)).not.toBeNull();
    disposeTree(scene);
    built.dispose();
  }
});
