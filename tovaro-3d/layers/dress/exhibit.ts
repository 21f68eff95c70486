/** Shows a part of the dressing on a stage, with its people at work. */

import { stageOf } from '../../art/pets/exhibit-stage.ts';
import { HeavySlot } from '../../core/frame.ts';
import type { Exhibit, ExhibitParams } from '../../core/gallery.ts';
import { parseCity } from '../../model/city.ts';
import type { CityModel } from '../../model/types.ts';
import { shadePool } from '../../services/gl/shade.ts';
import { createLabels } from '../live/labels.ts';
import { createModels } from '../live/models.ts';
import type { DressFrame, DressKit, DressPart } from './api.ts';
import { createCrowd } from './figures/crowd.ts';
import { createScenery } from './scenery.ts';

/** A city of one kind of ground, around the middle of the stage. */
const meadow = (ground: string, city: Partial<CityModel>) => ({
  city: { ...parseCity({ city: { width: 64, height: 64 } }), ...city },
  tileAt: () => ground,
});

/** The camera looks at `x`, `z`: at most 20 tiles from the corner of the map. */
export function showPart(
  params: ExhibitParams,
  make: (kit: DressKit) => DressPart,
  { far = 18, ground = 'O', x = 0, z = 0, frame = {} as Partial<DressFrame>, city = {} as Partial<CityModel> } = {},
): Exhibit {
  const { quality, night } = params;
  const shade = shadePool();
  const stage = stageOf(params, 1, params.num('far', far));
  const [labels, models, crowd] = [createLabels(), createModels(quality), createCrowd(quality, shade)];
  const scenery = createScenery(quality, console.error);
  const kit = { quality, group: stage.scene, scenery, labels, models };
  const part = make(kit);
  stage.scene.add(crowd.group, labels.mesh, models.group);
  stage.camera.position.x += x;
  stage.camera.position.z += z;
  stage.camera.updateMatrixWorld();
  const land = meadow(ground, city);
  let last = 0;
  return {
    object: stage.scene,
    stage,
    update(t) {
      const [dt, now] = [t - last, 1000 * t];
      last = t;
      const at = { x, z };
      const common = {
        at,
        crowd,
        shade,
        night,
        dt,
        t,
        now,
        camera: stage.camera,
        me: null,
        camp: null,
        ...land,
      };
      const nobody = { pets: [], standing: () => [], busy: [] };
      const open = { clearings: () => [], sees: () => true, seen: false };
      const all: DressFrame = { ...common, ...nobody, ...open, heavy: new HeavySlot(), ...frame };
      labels.begin();
      models.begin(t);
      shade.begin();
      crowd.begin(at, stage.camera, t);
      part.update(all);
      // A picture is taken soon: all is built at once.
      for (let i = 0; i < 100; i++) scenery.update({ ...all, t: all.t + i, heavy: new HeavySlot() });
      for (const mesh of scenery.meshes()) if (!mesh.parent) stage.scene.add(mesh);
      models.commit();
      models.work();
      crowd.end();
      labels.end(stage.camera);
    },
  };
}
