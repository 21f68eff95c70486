/** What stands about outdoors: `?model=props` shows all, `?model=prop&kind=tent,campfire` some of it. */

import type { ExhibitParams, GalleryModels } from '../../core/gallery.ts';
import { lookup } from '../../core/outside.ts';
import { exhibit } from '../kit/exhibit.ts';
import type { FlagSite } from '../kit/flag.ts';
import { campfire, tent } from './camp.ts';
import { cart, oxCart } from './carts.ts';
import { barrel, basket, crate, fishBasket, logPile, sack } from './goods.ts';
import { lampPost, type PostKind } from './lamp-posts.ts';
import { scaffold } from './scaffold.ts';

/**
 * Props are built at this point of a frame of their own; `show` moves the frame, so that no
 * builder has to know its place in the row.
 */
const ORIGIN = [0, 0, 0] as const;
const post =
  (kind: PostKind) =>
  ({ pieces }: FlagSite) =>
    lampPost(pieces, { x: 0, z: 0, kind, yaw: 0 });

/**
 * The keys are the words that `kind` takes, and their order is the order of the row that `props`
 * shows.
 */
const PROPS: Readonly<Record<string, (site: FlagSite) => void>> = {
  crate: ({ pieces }) => crate(pieces, ORIGIN),
  sack: ({ pieces }) => sack(pieces, ORIGIN),
  barrel: ({ pieces }) => barrel(pieces, ORIGIN),
  basket: ({ pieces }) => basket(pieces, ORIGIN, 0xe8902a),
  'fish-basket': ({ pieces }) => fishBasket(pieces, ORIGIN),
  logs: ({ pieces }) => logPile(pieces, ORIGIN, 0, 6),
  campfire: (site) => campfire(site, ORIGIN),
  tent: ({ pieces }) => tent(pieces, [1.55, 1.05, 1.7]),
  cart: ({ pieces }) => cart(pieces),
  'ox-cart': ({ pieces }) => oxCart(pieces),
  street: post('street'),
  plaza: post('plaza'),
  lantern: post('lantern'),
  roadside: post('roadside'),
  // It is 2.8 wide and 2.2 high, with its front at z = 1 and its back at z = -1.
  scaffold: ({ pieces }) => scaffold(pieces, 2.8, 1, -1, 2.2),
};

const show = ({ quality }: ExhibitParams, kinds: readonly string[]) =>
  exhibit((site) => {
    let x = 0;
    for (const kind of kinds) {
      // Only `pieces` and `low` are replaced; the rest of the site passes through to props such as
      // the campfire, which take it whole.
      lookup(PROPS, kind, PROPS.crate!)({ ...site, pieces: site.pieces.frame([x, 0, 0]), low: quality === 'low' });
      x += 2;
    }
  });

export const models: GalleryModels = {
  prop: (params) => show(params, [params.word('kind', 'crate')]),
  // Fifteen keys at steps of 2 stand from x = 0 to x = 28.
  props: (params) => show(params, Object.keys(PROPS)),
};
