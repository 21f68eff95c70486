/**
 * Any model builder alone on a turntable: `?model=house&level=3`. `az`, `el` (degrees) and `zoom` set the view, `hour`
 * or `night` the light, `lang` the language, `spin=1` turns it. Several models separated by commas, or parameters with
 * several values (`level=1,2,3,4`), stand side by side; `views=4` shows each from four sides. Models with a stage
 * of their own share the picture as a grid of `columns`.
 */

import {
  ACESFilmicToneMapping,
  Box3,
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  PCFShadowMap,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../tovaro-3d/core/gallery.ts';
import type { Quality } from '../tovaro-3d/core/quality.ts';
import { EXPOSURE } from '../tovaro-3d/services/gl/renderer.ts';
import { setLang } from '../tovaro-3d/services/text/text.ts';
import { make, row } from './page.ts';

const rooms = import.meta.glob<{ models: GalleryModels }>('../tovaro-3d/**/gallery.ts');
const models: GalleryModels = {};
/** The names of each folder's models. */
const groups: [folder: string, names: string[]][] = [];
for (const [path, load] of Object.entries(rooms)) {
  if (path.endsWith('core/gallery.ts')) continue;
  // A room that does not load must not close the others.
  await load().then(
    (room) => {
      Object.assign(models, room.models);
      groups.push([path.split('/').slice(2, -1).join('/'), Object.keys(room.models)]);
    },
    (error) => console.warn(`${path}: ${error}`),
  );
}

const address = new URLSearchParams(location.search);
const number = (name: string, fallback: number) => Number(address.get(name) ?? fallback);
const hour = number('hour', 12);
const night = number('night', hour < 5.5 || hour > 20 ? 1 : hour > 18 ? 0.6 : 0);

document.body.classList.toggle('bare', address.get('bare') === '1');
const shown = (address.get('model') ?? groups[0]?.[1][0] ?? '').split(',');
const nav = document.querySelector('nav')!;
for (const [folder, names] of groups) {
  const link = (name: string) =>
    make('a', { href: `?model=${name}`, className: shown.includes(name) ? 'here' : '' }, name);
  nav.append(row(folder, ...names.map(link)));
}
nav.querySelector('.here')?.scrollIntoView({ block: 'center' });

const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
renderer.toneMapping = ACESFilmicToneMapping;
renderer.shadowMap.enabled = true;
renderer.shadowMap.type = PCFShadowMap;

/** One set of parameters for each model and each value of the parameter that lists several. */
function variants(): { name: string; params: ExhibitParams }[] {
  let sets = [new Map<string, string>()];
  for (const [key, list] of address)
    if (key !== 'model' && list.includes(','))
      sets = sets.flatMap((set) => list.split(',').map((value) => new Map(set).set(key, value)));
  return shown.flatMap((name) =>
    sets.map((set) => {
      const word = (key: string, fallback: string) => set.get(key) ?? address.get(key) ?? fallback;
      const num = (key: string, fallback: number) => Number(word(key, String(fallback)));
      return { name, params: { quality: word('quality', 'high') as Quality, night, renderer, num, word } };
    }),
  );
}

const scene = new Scene();
scene.background = new Color(0xcfe3ea).lerp(new Color(0x0c1430), night);
const stage = new Group();
scene.add(stage);
const updates: NonNullable<Exhibit['update']>[] = [];
const stages: Exhibit[] = [];
let x = 0;
let tallest = 0;
let deepest = 0;
for (const { name, params } of variants()) {
  const make = models[name];
  if (!make) throw new Error(`No model is called "${name}".`);
  setLang(params.word('lang', 'zh'));
  const sides = number('views', 1);
  for (let side = 0; side < sides; side++) {
    const made = await make(params);
    const exhibit: Exhibit = 'object' in made ? made : { object: made };
    if (exhibit.stage) {
      stages.push(exhibit);
      continue;
    }
    const stand = new Group();
    stand.add(exhibit.object);
    stand.rotation.y = (side * 2 * Math.PI) / sides;
    stage.add(stand);
    if (exhibit.update) {
      exhibit.update(0, night);
      updates.push((t, dark) => exhibit.update!(t, dark));
    }
    const box = new Box3().setFromObject(stand);
    if (box.isEmpty()) continue;
    const width = box.max.x - box.min.x;
    const gap = Math.max(0.15 * width, 0.05);
    stand.position.x = x - box.min.x;
    x += width + gap;
    tallest = Math.max(tallest, box.max.y);
    deepest = Math.max(deepest, box.max.z - box.min.z);
  }
}
stage.position.x = -x / 2;
const size = Math.max(x, tallest, deepest, 0.1);

const floor = new Mesh(new PlaneGeometry(size * 40, size * 40), new MeshLambertMaterial({ color: 0x9aa86a }));
floor.rotation.x = -Math.PI / 2;
floor.position.y = -0.002 * size;
floor.receiveShadow = true;
if (address.get('floor') !== '0') scene.add(floor);
const sky = new HemisphereLight(0xe8f2ff, 0x8a7a5a, 1.6 - 1.2 * night);
const sun = new DirectionalLight(night > 0.5 ? 0x8fa8e8 : 0xfff0d8, 2.4 - 1.9 * night);
sun.position.set(size, size * 1.8, size * 1.4);
sun.castShadow = true;
sun.shadow.mapSize.set(2048, 2048);
sun.shadow.normalBias = 0.01 * size;
Object.assign(sun.shadow.camera, { left: -size, right: size, top: size, bottom: -size, far: size * 6 });
scene.add(sky, sun);
stage.traverse((object) => {
  object.castShadow = object.receiveShadow = true;
});

const place = document.querySelector('main')!;
place.append(renderer.domElement);
const camera = new PerspectiveCamera(35, 1, size * 0.01, size * 60);

/** Side by side and row by row, each in an equal part of the picture. */
function drawStages(w: number, h: number, t: number): void {
  const columns = number('columns', Math.ceil(Math.sqrt(stages.length)));
  const [width, height] = [w / columns, h / Math.ceil(stages.length / columns)];
  renderer.toneMappingExposure = EXPOSURE;
  renderer.setScissorTest(true);
  for (const [i, { stage: { scene: own, camera: eye } = { scene, camera }, update }] of stages.entries()) {
    update?.(t, night);
    const [left, bottom] = [(i % columns) * width, h - (Math.floor(i / columns) + 1) * height];
    renderer.setViewport(left, bottom, width, height);
    renderer.setScissor(left, bottom, width, height);
    eye.aspect = width / height;
    eye.updateProjectionMatrix();
    renderer.render(own, eye);
  }
}

function draw(ms: number): void {
  const { clientWidth: w, clientHeight: h } = place;
  renderer.setSize(w, h);
  const t = number('t', ms / 1000);
  if (stages.length > 0) {
    drawStages(w, h, t);
    return;
  }
  for (const update of updates) update(t, night);
  camera.aspect = w / h;
  const tan = Math.tan((camera.fov * Math.PI) / 360);
  const far = Math.max((x / 2 / (tan * camera.aspect)) * 1.08, (tallest / 2 / tan) * 1.25) + deepest / 2;
  const distance = far / number('zoom', 1);
  const az = (number('az', stage.children.length > 1 ? 0 : 25) * Math.PI) / 180 + (address.has('spin') ? ms / 3000 : 0);
  const el = (number('el', 18) * Math.PI) / 180;
  const middle = new Vector3(0, number('y', tallest / 2), 0);
  camera.position
    .set(Math.sin(az) * Math.cos(el), Math.sin(el), Math.cos(az) * Math.cos(el))
    .multiplyScalar(distance)
    .add(middle);
  camera.lookAt(middle);
  camera.updateProjectionMatrix();
  renderer.render(scene, camera);
}

draw(0);
const { triangles, calls } = renderer.info.render;
const shownStage = stages[0]?.stage ?? { scene, camera };
Object.assign(window, {
  shotReady: true,
  shotInfo: { triangles, calls, size: [x, tallest, deepest] },
  // Under the names the view has for them, for the benchmark.
  __quilR: renderer,
  __quilScene: shownStage.scene,
  __quilCamera: shownStage.camera,
});
renderer.setAnimationLoop(draw);
