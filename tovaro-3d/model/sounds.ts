/**
 * The short sounds by name, as scenes and layers ask for them. Each has its recipe in `services/audio/`. What a host
 * asks for stays a text, and may be none of these.
 */

type Step = 'step_stone' | 'step_dirt' | 'step_grass' | 'step_wood' | 'step_sand' | 'march_steps';
type Gait = 'camel_step' | 'horse_clop' | 'elephant_step' | 'cart_roll' | 'hooves';
type Work = 'pick' | 'chop' | 'hoe' | 'hammer' | 'saw' | 'cast' | 'reel' | 'splash' | 'net' | 'dig';
type Chest = 'chest' | 'wreck_chest' | 'open_chest' | 'lift_chest';
type Progress = 'level_up' | 'build_done' | 'harvest' | 'teleport' | 'quest_ding' | 'item' | 'reward';
type Trade = 'coin' | 'buy' | 'sell' | 'hire' | 'leave';
type Door = 'click' | 'open' | 'close' | 'deny' | 'door' | 'door_open';
type Surroundings = 'bird' | 'gull' | 'pigeon' | 'frog' | 'chime' | 'far_hammer';
type Animal = 'horse_neigh' | 'horse_snort' | 'elephant_trumpet' | 'feed' | 'foal_born';
type Load = 'crate' | 'crate_take' | 'cart' | 'load_point' | 'dock_work' | 'ship_horn';
type Army = 'march_drum' | 'march' | 'horn_triumph' | 'horn_retreat' | 'drill_chant' | 'weapon_clash';
type Feast = 'cheer' | 'celebrate' | 'defense_up';
type Siege = 'battle' | 'siege_ram' | 'wall_collapse' | 'gate_break';
type Pet = 'pet_ok' | 'pet_no' | 'pet_done' | 'pet_idea' | 'pet_talk';

type Signal = 'war_horn' | 'war_rout' | 'war_charge';
type Weapon = 'war_clash' | 'war_block' | 'war_impact' | 'war_bow' | 'war_arrows' | 'war_arrow_hit';
type Mount = 'war_hooves' | 'war_elephant' | 'war_stomp' | 'war_cart';
type Engine = 'war_cannon' | 'war_explode' | 'war_catapult' | 'war_rock' | 'war_ram';
type Building = 'war_gate_break' | 'war_palisade_fall' | 'war_collapse' | 'war_hammer' | 'war_place';

export type BattleEffect = Signal | Weapon | Mount | Engine | Building;
export type SoundEffect =
  | (Step | Gait | Work | Chest | Progress | Trade | Door | Surroundings | Animal | Load)
  | (Army | Feast | Siege | Pet | BattleEffect);
/** Answered with music. */
export type BattleResult = 'war_victory' | 'war_defeat';
export type Sound = SoundEffect | BattleResult;
