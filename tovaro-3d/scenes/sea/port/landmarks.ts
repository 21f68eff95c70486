/** What stands on the islands: lighthouse, camp, jetties, resource points, and the two who live there. */

import {
  AdditiveBlending,
  Box3,
  ConeGeometry,
  DoubleSide,
  Group,
  Mesh,
  type Object3D,
  ShaderMaterial,
  Vector3,
} from 'three';
import { blobPet } from '../../../art/env/life/blob-pet.ts';
import { Place } from '../../../art/kit/place.ts';
import { disposeTree } from '../../../core/dispose.ts';
import type { Point } from '../../../core/motion.ts';
import { T } from '../../../services/text/text.ts';
import type { SeaContext } from '../context.ts';
import { AFLOAT_H, LAND_H, siteOf, surfH, surfMin } from '../land/ground.ts';
import type { SeaIsland, SentId } from '../summary.ts';
import { camp, jettyBeside, LAMP, landing, lighthouse, ruin } from './islands.ts';
import { islandNode } from './nodes.ts';

/** Somebody on an island who can be tapped. */
export interface SeaFigure {
  kind: 'lighthouse_keeper' | 'pirate';
  /** The island's. */
  id: SentId;
  /** Where a tap finds them. */
  at: Vector3;
}

interface Landmarks {
  /** Places everything on the ground as it is known now; called again when more of it has arrived. */
  build(): void;
  /** Lamp and beams, and what the fog hides; `dt` in seconds. */
  update(dt: number): void;
  figures: readonly SeaFigure[];
  /** How many islands have theirs. */
  count(): number;
}

/** Radians a second. */
const TURNING = 0.8;

function beamMaterial(): ShaderMaterial {
  return new ShaderMaterial({
    name: 'beams',
    uniforms: { uOp: { value: 0.1 } },
    vertexShader: /* glsl */ `
varying float vAlong;
varying vec3 vNormal;
varying vec3 vEye;
void main() {
  vec4 at = modelViewMatrix * vec4(position, 1.0);
  vAlong = uv.y;
  vNormal = normalMatrix * normal;
  vEye = -at.xyz;
  gl_Position = projectionMatrix * at;
}`,
    fragmentShader: /* glsl */ `
uniform float uOp;
varying float vAlong;
varying vec3 vNormal;
varying vec3 vEye;
void main() {
  float facing = dot(normalize(vNormal), normalize(vEye));
  float light = uOp * pow(clamp(vAlong, 0.0, 1.0), 2.6) * facing * facing * smoothstep(3.0, 18.0, vEye.z);
  gl_FragColor = vec4(vec3(1.0, 0.94, 0.72) * light, 1.0);
}`,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    side: DoubleSide,
    toneMapped: false,
  });
}

const COATS = { lighthouse_keeper: [0x2a5a9a, 0x1a2a4a], pirate: [0xb82a2a, 0x151515] } as const;

function figure(place: Place, kind: SeaFigure['kind']): void {
  const [coat, hat] = COATS[kind];
  const body = place.at([0, 0, 0], undefined, 2.1);
  blobPet(body.pieces, kind === 'pirate' ? 0xc89a6a : 0xf2f2ee);
  body.cyl([0, 0.2, 0], [0.6, 0.24, 0.56], coat);
  body.cyl([0, 0.3, 0], [0.59, 0.04, 0.55], 0xd8b040);
  body.cyl([0, 0.56, -0.02], [0.5, 0.05, 0.48], hat);
  body.cyl([0, 0.65, -0.02], [0.32, 0.16, 0.3], hat);
  if (kind === 'pirate') body.sph([0.1, 0.37, 0.25], [0.12, 0.11, 0.05], 0x151515);
}

export function createLandmarks(ctx: SeaContext): Landmarks {
  const { grid, summary, stage, low } = ctx;
  const all = new Group();
  stage.scene.add(all);
  const tower = new Box3();
  ctx.obstacles.add(tower);
  const light = beamMaterial();
  const cone = new ConeGeometry(2.6, 34, 16, 1, true).rotateZ(Math.PI / 2).translate(17, 0, 0);
  const beams = new Group();
  beams.add(new Mesh(cone, light), new Mesh(cone, light));
  beams.children[1]!.rotation.y = Math.PI;
  for (const beam of beams.children) beam.renderOrder = 6;
  beams.visible = false;

  let fogged: { object: Object3D; at: Point }[] = [];
  let figures: SeaFigure[] = [];
  let seen = -1;

  /** Shows with a place, which its own unless another one is named. */
  function stand(x: number, y: number, z: number, build: (place: Place) => void, turn = 0, seenWith?: Point): void {
    const object = Place.shapeOf(build);
    object.position.set(x, y, z);
    object.rotation.y = turn;
    all.add(object);
    fogged.push({ object, at: seenWith ?? { x, y: z } });
  }

  function landAt({ landing: shore, kind }: SeaIsland): void {
    if (!shore) return;
    const to = { x: shore.boatX - shore.x, y: shore.boatY - shore.y };
    const [x, z] = [shore.x + 0.5, shore.y + 0.5];
    const ground = surfH(grid, x, z) - 0.03;
    const beside = jettyBeside(to);
    const [jx, jz] = [x + beside.x, z + beside.y];
    const lowest = surfMin(grid, {
      x0: jx + 0.9 * Math.min(0, to.x) - 0.7,
      y0: jz + 0.9 * Math.min(0, to.y) - 0.7,
      x1: jx + 0.9 * Math.max(0, to.x) + 0.7,
      y1: jz + 0.9 * Math.max(0, to.y) + 0.7,
    });
    const jetty = Math.max(0, lowest - 0.05);
    stand(x, ground, z, (place) => landing(place, to, jetty - ground, kind === 'pirate_cove'));
  }

  function landmark(island: SeaIsland): void {
    const { kind, building: b } = island;
    const site = siteOf(grid, island);
    const [x, z] = [site.x + 0.5, site.y + 0.5];
    const ground = surfH(grid, x, z);
    if (kind === 'rainforest') stand(x, ground - 0.05, z, ruin);
    else if (kind === 'pirate_cove') stand(x, ground - 0.05, z, camp, 0.4);
    else if (kind === 'lighthouse' && b) {
      stand(x, ground, z, (place) => lighthouse(place, low));
      tower.setFromCenterAndSize(new Vector3(x, ground + LAMP / 2, z), new Vector3(2.2, LAMP, 2.2));
      beams.position.set(x, ground + LAMP, z);
      // Apart from the landmarks: light is nothing that the camera has to keep clear of.
      if (!low) stage.scene.add(beams);
    }
  }

  /** The points of an island are one shape, and come into view together. */
  function pointsOf(): void {
    const groups = new Map<string, typeof summary.nodes>();
    const home = (x: number, y: number) =>
      summary.islands.find(({ bounds: b }) => x >= b.x0 - 1 && x <= b.x1 + 1 && y >= b.y0 - 1 && y <= b.y1 + 1)?.id;
    for (const node of summary.nodes) {
      if (node.kind === 'sea_spot') continue;
      const key = node.region || String(home(node.x, node.y) ?? 'x');
      groups.set(key, [...(groups.get(key) ?? []), node]);
    }
    for (const [key, nodes] of groups) {
      const island = summary.islands.find(({ id }) => String(id) === key || `isle_${id}` === key);
      const middle = island ? { x: island.cx, y: island.cy } : { x: 0, y: 0 };
      const build = (place: Place) => {
        for (const node of nodes) {
          const [x, z] = [node.x + 0.5, node.y + 0.5];
          const ground = grid.at(node.x, node.y) in LAND_H ? surfH(grid, x, z) : AFLOAT_H;
          islandNode(place.at([x, ground, z]), node);
        }
      };
      stand(0, 0, 0, build, 0, middle);
    }
  }

  function inhabitant(kind: SeaFigure['kind'], { id }: SeaIsland, x: number, z: number): void {
    const ground = surfH(grid, x, z);
    stand(x, ground, z, (place) => figure(place, kind));
    const of: SeaFigure = { kind, id, at: new Vector3(x, ground + 1.2, z) };
    figures.push(of);
    const [text, color] = kind === 'pirate' ? [T('海盗'), '#ffc0a0'] : [T('守塔人'), '#bfe0ff'];
    ctx.layers.signs.set(kind, { text, color, x, y: ground + 2.6, z, size: 2.2, of });
  }

  function people(): void {
    const tower = summary.islands.find(({ kind }) => kind === 'lighthouse');
    const door = tower?.building?.door;
    if (summary.keeper && door) inhabitant('lighthouse_keeper', tower!, door.x + 1.7, door.y + 1.1);
    const cove = summary.islands.find(({ kind }) => kind === 'pirate_cove');
    if (!summary.pirate || !cove) return;
    const site = siteOf(grid, cove);
    inhabitant('pirate', cove, site.x - 1.9, site.y + 1.9);
  }

  return {
    build() {
      for (const { object } of fogged) disposeTree(object);
      fogged = [];
      figures = [];
      seen = -1;
      for (const island of summary.islands) {
        landAt(island);
        landmark(island);
      }
      pointsOf();
      people();
    },
    update(dt) {
      const { fog } = ctx.layers;
      light.uniforms.uOp!.value = 0.06 + 0.32 * ctx.night;
      beams.rotation.y += TURNING * dt;
      if (seen === fog.version) return;
      seen = fog.version;
      for (const { object, at } of fogged) object.visible = fog.lit(at.x, at.y);
      beams.visible = fog.lit(beams.position.x, beams.position.z);
    },
    get figures() {
      return figures;
    },
    count: () => (fogged.length > 0 ? summary.islands.length : 0),
  };
}
