/** Three stalls of fish on the shore, and a sign that tells when the cargo ship comes. */

import { type Group, Mesh } from 'three';
import { blobPet } from '../../../art/env/life/blob-pet.ts';
import { createBoards, written } from '../../../art/kit/boards.ts';
import { glow } from '../../../art/kit/glow.ts';
import { Place } from '../../../art/kit/place.ts';
import { basket } from '../../../art/props/goods.ts';
import { sphere } from '../../../core/shapes.ts';
import { T, Tf } from '../../../services/text/text.ts';

/**
 * Builds the market once as a single group, after which just the sign's face and its lamp change.
 * Planks, stalls and post are gathered in one Place and built together, while sign and lamp are
 * objects of their own, added afterwards, so that `setCargo` can reach them. It is called once at
 * creation, because the sign starts as an empty mesh, and then whenever the port has news.
 */
interface FishMarket {
  /** Its front faces +z. */
  group: Group;
  /** `next` is a clock time; empty when nobody knows. */
  setCargo(inPort: boolean, next: string): void;
  dispose(): void;
}

const DARK = 0x4a2a14;
const FISH = [0x9aa8b8, 0xd88a6a, 0xc8c0a8, 0x7a8a9a];
const AWNINGS = [0xc0392b, 0x2e86c1, 0x27ae60];
const SELLERS = [0xe8c25a, 0x7fb2e5, 0xf2a3b8];

function fish(place: Place, colour: number): void {
  place.sph([0, 0, 0], [0.42, 0.1, 0.14], colour);
  place.cone([-0.25, 0, 0], [0.16, 0.12, 0.04], colour, [0, 0, -Math.PI / 2]);
  place.sph([0.15, 0.03, 0.05], [0.03, 0.03, 0.03], 0x1a1a1a);
}

function stall(place: Place, s: number): void {
  place.box([0, 0.4, 0.3], [1.8, 0.8, 0.8], 0x7a4a26);
  for (let i = 0; i < 5; i++) place.box([-0.72 + 0.36 * i, 0.4, 0.71], [0.32, 0.7, 0.02], 0x8a5630);
  place.box([0, 0.82, 0.3], [1.74, 0.07, 0.74], 0xdde8ee);
  // Two rows of three, with every second fish turned further. Fish 4 lies at x 0, z 0.44, turned
  // by 0.3; at stall 1 it takes colour (4 + 1) % 4 = 1.
  for (let f = 0; f < 6; f++)
    fish(
      place.at([-0.6 + 0.6 * (f % 3), 0.89, 0.12 + 0.32 * Math.floor(f / 3)], [0, 0.3 + 0.4 * (f % 2), 0]),
      FISH[(f + s) % 4]!,
    );
  for (const side of [-1, 1]) place.cyl([0.85 * side, 1.05, -0.05], [0.06, 2.1, 0.06], DARK);
  const awning = place.at([0, 2, 0.3], [0.25, 0, 0]);
  // Centres lie 0.333 apart and each strip is 0.335 wide, so they overlap a little and leave no
  // gap. The cones below share the tilted frame and follow its front edge at z = 1.3 / 2.
  for (let i = 0; i < 6; i++) awning.box([(i - 2.5) / 3, 0, 0], [0.335, 0.05, 1.3], i % 2 ? 0xf2ece0 : AWNINGS[s]!);
  for (let i = 0; i < 6; i++)
    awning.cone([(i - 2.5) / 3, -0.1, 0.65], [0.32, 0.18, 0.05], i % 2 ? 0xf2ece0 : AWNINGS[s]!, [Math.PI, 0, 0]);
  for (let i = 0; i < 4; i++) {
    place.box([-0.6 + 0.4 * i, 1.72, 0.6], [0.015, 0.34, 0.015], 0xc8a868);
    place.sph([-0.6 + 0.4 * i, 1.42, 0.6], [0.1, 0.32, 0.06], 0xb08a5a);
  }
  basket(place.pieces, [0.75, 0, 0.95], s === 1 ? 0xd84a2a : 0x8a7a6a, 1.3);
  // On a step, to look over the counter.
  place.box([0, 0.29, -0.5], [1.5, 0.46, 0.7], 0x7a5a3a);
  blobPet(place.at([0, 0.52, -0.45]).pieces, SELLERS[s]!);
  if (s !== 1) return;
  place.cyl([-0.7, 1.1, 0.75], [0.04, 0.5, 0.04], DARK);
  place.cyl([-0.7, 0.87, 0.75], [0.3, 0.03, 0.3], 0xb08a3a);
}

export function createFishMarket({ low }: { low: boolean }): FishMarket {
  const market = new Place();
  for (let i = 0; i < 8; i++) market.box([-2.8 + 0.8 * i, 0.03, 0], [0.77, 0.06, 3.2], i % 2 ? 0x8a6a48 : 0x94734f);
  // Stalls stand at x -2.1, 0 and 2.1. `s` also picks awning and seller, so a fourth stall needs
  // an entry in both lists.
  for (let s = 0; s < 3; s++) stall(market.at([2.1 * (s - 1), 0, -0.2]), s);
  const post = market.at([2.9, 0, 1.3], [0, -0.3, 0]);
  post.cyl([0, 0.8, 0], [0.08, 1.6, 0.08], DARK);
  post.box([0, 1.55, 0.01], [1.28, 0.56, 0.04], 0xb8862c);
  post.box([0.3, 1.96, 0], [0.7, 0.05, 0.05], DARK);
  post.cyl([0, 1.8, 0], [0.06, 0.36, 0.06], DARK);
  const group = market.pieces.build();

  const boards = createBoards(256);
  const sign = new Mesh();
  // Sign and lamp lie outside the post's frame, so its place and its turn of -0.3 are worked out
  // again here: 0.04 along the post's own z, just before the board's face at 0.03. Moving the post
  // means changing these lines too.
  sign.position.set(2.9 - 0.04 * Math.sin(0.3), 1.55, 1.3 + 0.04 * Math.cos(0.3));
  sign.rotation.y = -0.3;
  // Width to height is 2.5, as in the 320 by 128 sheet, which keeps the letters from being
  // stretched.
  sign.scale.set(1.2, 0.48, 1);
  const shine = new Place();
  shine.add(sphere(8, 6), [0, 0, 0], [0.16, 0.2, 0.16], glow(0xffd070, 1.4));
  const lamp = shine.pieces.build();
  lamp.position.set(2.9 + 0.62 * Math.cos(0.3), 1.84, 1.3 + 0.62 * Math.sin(0.3));
  group.add(sign, lamp);

  function setCargo(inPort: boolean, next: string): void {
    const buying = next ? Tf('下一班货船 {0}', [next]) : T('收鲜鱼');
    const [title, line] = inPort ? [T('货船在港'), T('收鱼 ×120%')] : [T('码头鱼市'), buying];
    const { shape, material } = boards.board(
      `${title} ${line}`,
      2.5,
      written({
        sheet: [320, 128],
        background: inPort ? '#a8261c' : '#3a2a1a',
        frame: '#e8b840',
        lines: [
          { text: title, size: 40, color: '#f2d27a', y: 44 },
          { text: line, size: 32, color: '#ffffff', y: 92 },
        ],
      }),
    );
    sign.geometry = shape;
    sign.material = material;
    lamp.visible = inPort && !low;
  }
  setCargo(false, '');
  return { group, setCargo, dispose: boards.dispose };
}
