/** Photographs the pet in a series of poses, for the atlas from which the host draws it outside the town. */

import { Scene, Vector3 } from 'three';
import { buildPet } from '../tovaro-3d/art/pets/body/build.ts';
import { eggColorFor } from '../tovaro-3d/art/pets/body/egg-colors.ts';
import { animatePet } from '../tovaro-3d/art/pets/body/idle.ts';
import { buildCrown, wearCrown } from '../tovaro-3d/art/pets/crowns/build.ts';
import { CROWNS } from '../tovaro-3d/art/pets/crowns/styles.ts';
import { dressDragon } from '../tovaro-3d/art/pets/dragon/dress.ts';
import { attachDragonItem } from '../tovaro-3d/art/pets/dragon/items.ts';
import { buildSprite } from '../tovaro-3d/art/pets/sprite/build.ts';
import { animateIdle } from '../tovaro-3d/art/pets/sprite/idle.ts';
import { sparkTexture } from '../tovaro-3d/art/pets/sprite/spark.ts';
import { type Disposable, makeKit } from '../tovaro-3d/art/pets/studio-kit.ts';
import type { Aura, BuilderKit, CrownId, PetBodyParts, SpriteRig } from '../tovaro-3d/art/pets/types.ts';
import { finite, lookup, text } from '../tovaro-3d/core/outside.ts';
import { colorNamed } from '../tovaro-3d/model/pets.ts';
import type { FramePose, FrameReceiver, PetSheet } from './messages.ts';
import { addSpots, openStage, stageCamera } from './studio.ts';

const REST: Readonly<Required<Omit<FramePose, 'name'>>> = {
  t: 0,
  hop: 0,
  lift: 0,
  yaw: 0,
  tilt: 0,
  sx: 1,
  sy: 1,
  eyes: 1,
};

const RARITY = {
  common: 0x8c939b,
  fine: 0x3fae4a,
  rare: 0x3b82f6,
  epic: 0x9b59d0,
  legend: 0xf08a24,
  myth: 0xd7263d,
};

/** Gives all that glows around a piece of gear the colour of its rarity. */
function tint(kit: BuilderKit, { halo, ring, parts }: Aura, rarity: string): void {
  const color = lookup(RARITY, rarity, 0xf0c766);
  ring.material.color.setHex(color);
  ring.material.emissive.setHex(color);
  for (const { material } of [halo!, ...parts.map(({ sprite }) => sprite)]) {
    // Without a colour of its own, which would darken this one.
    material.map = sparkTexture(kit, 0xffffff);
    material.color.setHex(color);
  }
}

const place = new Vector3();

/** A halo faces the camera and would cut through what it surrounds; it has to stay behind. */
function setHalosBack({ auras }: SpriteRig): void {
  for (const { g, halo } of auras) {
    g.updateWorldMatrix(true, false);
    place.setFromMatrixPosition(g.matrixWorld).z -= 0.9;
    halo?.position.copy(g.worldToLocal(place));
  }
}

interface Figure {
  rig: SpriteRig;
  dragon: PetBodyParts;
}

function buildFigure(kit: BuilderKit, { color, weapon, shield, crown, items }: PetSheet): Figure {
  if (!Array.isArray(items)) throw new Error('the pet has no list of `items`; an empty one will do');
  const rig = buildSprite(kit);
  animateIdle(rig, 0, true);
  const dragon = buildPet(kit, eggColorFor(colorNamed(text(color).trim().toLowerCase())?.egg ?? color));
  const dress = dressDragon(rig, dragon);
  rig.weaponG.visible = Boolean(weapon);
  rig.shieldG.visible = Boolean(shield);
  if (weapon) tint(kit, rig.auras[0], weapon);
  if (shield) tint(kit, rig.auras[1], shield);
  if (crown && Object.hasOwn(CROWNS, crown)) wearCrown(buildCrown(kit, crown as CrownId), dress.mount);
  for (const id of items) attachDragonItem(kit, dress, id);
  return { rig, dragon };
}

function strike({ rig, dragon }: Figure, pose: FramePose): void {
  const at = (field: keyof typeof REST) => finite(pose[field], REST[field]);
  animatePet(dragon, at('t'));
  rig.root.position.y = at('hop') + at('lift');
  rig.root.rotation.set(0, at('yaw'), at('tilt'));
  rig.root.scale.set(at('sx'), at('sy'), at('sx'));
  for (const eye of [...rig.eyes, ...dragon.eyes]) eye.scale.y = at('eyes');
  setHalosBack(rig);
}

const PNG = 'data:image/png;base64,';

/** Answers through `host` alone: each frame as soon as it is drawn, then how it ended. */
export async function bakeFrames(
  host: FrameReceiver,
  sheet: PetSheet,
  frames: readonly FramePose[],
  scale: number,
): Promise<void> {
  // Hosts get their call back before the first answer.
  await Promise.resolve();
  const made: Disposable[] = [];
  let status: 'ok' | 'fail' = 'fail';
  try {
    const renderer = openStage(scale);
    made.push({
      dispose() {
        renderer.dispose();
        if (!renderer.getContext().isContextLost()) renderer.forceContextLoss();
      },
    });
    const scene = new Scene();
    const kit = makeKit(renderer, scene, made);
    addSpots(scene);
    const figure = buildFigure(kit, sheet);
    scene.add(figure.rig.root);
    const camera = stageCamera();
    for (const pose of frames) {
      strike(figure, pose);
      renderer.render(scene, camera);
      const picture = renderer.domElement.toDataURL('image/png');
      // Without its context a canvas still gives a picture, an empty one.
      if (renderer.getContext().isContextLost()) throw new Error('WebGL context lost');
      if (!picture.startsWith(PNG)) throw new Error('no picture');
      host.frame(pose.name, picture.slice(PNG.length));
    }
    status = 'ok';
  } catch (error) {
    host.log(`bake failed: ${error instanceof Error ? error.message : error}`);
  }
  // The renderer came first and goes last.
  for (const resource of made.reverse()) {
    try {
      resource.dispose();
    } catch {
      // The others still have to go.
    }
  }
  host.done(status);
}
