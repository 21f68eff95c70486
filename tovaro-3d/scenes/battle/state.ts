/**
 * The battle's one shared record. Every concern is a function over it, in a file of its own, and owns the part that its
 * `create…` function makes. What belongs to one battle stands in `Fight`, and is new with the next one.
 */

import type { Group, IUniform, Object3D, PerspectiveCamera, Scene, Vector3, WebGLRenderer } from 'three';
import type { BattleModels } from '../../art/war/batches/models.ts';
import type { BattleFx } from '../../art/war/effects/battle-fx.ts';
import type { BattleVfx } from '../../art/war/effects/glow-particles.ts';
import type { Portions } from '../../core/portions.ts';
import type { Quality } from '../../core/quality.ts';
import type { ViewInsets } from '../../model/types.ts';
import type { Guard } from '../../services/gl/guard.ts';
import type { Gestures } from '../../services/input/gestures.ts';
import type { Panels } from '../stage/panels.ts';
import type { WarSceneOptions } from './api.ts';
import type { BattleCamera } from './camera/camera.ts';
import type { BattleClock } from './clock.ts';
import type { BattleContext } from './context.ts';
import type { Capture } from './field/capture.ts';
import type { Deco } from './field/deco.ts';
import type { Skills } from './fight/skills.ts';
import type { SoundGate } from './fight/sound.ts';
import type { Grid } from './grid.ts';
import type { Hands } from './hands/hands.ts';
import type { LandLayer } from './land/api.ts';
import type { NavalLayer } from './naval/api.ts';
import type { Intro } from './open/intro.ts';
import type { Forces, Side, WarOpen, Words } from './records.ts';
import type { Banner } from './screen/banners.ts';
import type { Floats } from './screen/floats.ts';
import type { Hud } from './screen/hud.ts';
import type { Layers } from './screen/layers.ts';
import type { Overlays } from './screen/overlays.ts';
import type { BuildingState, Corpse, SquadState } from './squad.ts';
import type { Detail } from './squads/detail.ts';
import type { Leaders } from './squads/leaders.ts';
import type { StepQueue } from './steps/queue.ts';

export interface Team {
  side: Side;
  name: Words;
  color: number;
  emblem: string;
}

/** What both sides still have. */
interface Strength {
  /** The last count of a step, and that of the end. */
  now: Forces | null;
  end: Forces | null;
  /** Men at the start; squads still to come, and how many men those have. */
  start: Partial<Record<Side, number>>;
  reserve: Record<Side, number>;
  reserveMen: Record<Side, number>;
}

/** All that one battle has: `newFight` makes it. What of it lies on the GPU is freed by `closeBattle`. */
export interface Fight {
  /** Its record; squads that join are added to the `units` there. Null without a battle. */
  battle: WarOpen | null;
  phase: 'none' | 'deploy' | 'battle';
  mySide: Side;
  spectator: boolean;
  /** Milliseconds of a step. */
  stepMs: number;
  /** Epoch milliseconds at which the deployment or the battle ends; NaN without an end. */
  endsAt: number;
  marchUntil: number;
  grid: Grid;
  teams: Map<string, Team>;
  units: Map<string, SquadState>;
  builds: Map<string, BuildingState>;
  corpses: Corpse[];
  strength: Strength;
  capture: Capture;
  intro: Intro;
  steps: StepQueue;
  hands: Hands;
  detail: Detail;
  /** Which squad each player's pet leads. */
  leaders: Leaders;
  /** When each squad may show a lasting effect again. */
  pace: Map<string, number>;
  /** Where the tip of each commander's blade was, for its trail. */
  blades: Map<string, Vector3>;
}

export interface BattleState extends Fight {
  readonly options: WarSceneOptions;
  readonly el: HTMLElement;
  readonly renderer: WebGLRenderer;
  readonly scene: Scene;
  readonly camera: PerspectiveCamera;
  /** The field and all on it, turned by half a turn for a player on side "b". All places are this group's own. */
  readonly root: Group;
  /** The ground and what stands on it, which the camera does not pass. */
  readonly ground: Group;
  /** Ends frames and listeners with the scene. */
  readonly abort: AbortController;
  readonly clock: BattleClock;
  /** The scene's one generator: a battle that is played in the same order looks the same. */
  rnd(): number;

  quality: Quality;
  low: boolean;
  /** They belong to the tier: never keep one. */
  models: BattleModels;
  fx: BattleFx;
  vfx: BattleVfx;
  /** What a drag shows of a squad, one for each kind. */
  readonly ghosts: Map<string, Object3D>;

  /** The battle that comes next, while it is built. */
  readonly building: Portions;
  /** The language of the server's names. */
  lang: string;
  /** The water's time, where there is water. */
  water: IUniform<number> | null;

  /** What land and ships get of all this. */
  lent: BattleContext;
  land: LandLayer;
  naval: NavalLayer | null;

  readonly cam: BattleCamera;
  /** What the host's panels cover: the view glides after them, what stands on the page goes there at once. */
  readonly panels: Panels;
  readonly insets: Readonly<ViewInsets>;
  /** The canvas, or what surrounds the field, has to be measured anew. */
  dirty: boolean;
  gestures: Gestures | null;

  readonly layers: Layers;
  readonly hud: Hud;
  readonly banner: Banner;
  readonly floats: Floats;
  readonly overlays: Overlays;
  readonly deco: Deco;
  readonly sound: SoundGate;
  readonly skills: Skills;
  /** Battles whose opening horn was heard. */
  readonly horns: Set<string>;
  /** A pass that fails is tried again, and told once in each battle. */
  readonly guard: Guard;

  /** Ends the demo that plays. */
  stopDemo: (() => void) | null;
  frameNo: number;
  paused: boolean;
}
