import { MeshBasicMaterial, OrthographicCamera, WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import { cellsOf } from './cells.ts';
import { JoinedMesh, type View } from './joined-mesh.ts';
import { Pieces, plainMaterial } from './pieces.ts';
import { box } from './shapes.ts';

const material = new MeshBasicMaterial();

/** A row of boxes, each at its own x. */
function row(...places: number[]) {
  const pieces = new Pieces();
  for (const x of places) pieces.place(box(), 0xffffff, [x, 0, 0]);
  const [mesh] = pieces.build().children;
  return (mesh as View['mesh']).geometry;
}

/** Where the boxes stand that a view draws. */
function seen({ mesh }: View): number[] {
  if (!mesh.visible) return [];
  const { index, drawRange } = mesh.geometry;
  const places = new Set<number>();
  for (let i = 0; i < drawRange.count; i++)
    places.add(Math.round(mesh.geometry.getAttribute('position').getX(index!.getX(i)) / 10));
  return [...places];
}

test('a view shows the parts it lists, however its neighbours come and go', () => {
  const joined = new JoinedMesh<string>(200);
  const view = joined.view(material);
  const all = (key: string, boxes: number) => ({ key, from: 0, to: 36 * boxes });
  expect(joined.add('a', row(10, 20))).toBe(true);
  expect(joined.add('b', row(30))).toBe(true);
  joined.draw(view, [{ key: 'a', from: 36, to: 72 }, all('b', 1)]);
  expect(seen(view)).toEqual([2, 3]);

  // What it does not list may go.
  const other = joined.view(material);
  joined.draw(other, [all('b', 1)]);
  joined.remove('a');
  expect([view.stale, seen(view)]).toEqual([true, []]);
  expect([other.stale, seen(other)]).toEqual([false, [3]]);
  // The first takes the place of the one that has gone, the second makes the buffers grow.
  expect([joined.add('c', row(40)), joined.add('d', row(50, 60, 70, 80))]).toEqual([true, true]);
  joined.draw(view, [all('b', 1), all('c', 1), all('d', 4)]);
  expect(seen(view)).toEqual([3, 4, 5, 6, 7, 8]);
  expect(joined.add('e', row(90, 100, 110))).toBe(false);
  expect(joined.add('f', box())).toBe(false);
  joined.dispose();
});

test('a view goes on drawing when the list of another grows', () => {
  const renderer = new WebGLRenderer();
  renderer.setSize(8, 8);
  const camera = new OrthographicCamera(-1, 1, 1, -1, -10, 10);
  const joined = new JoinedMesh<string>();
  const views = [joined.view(material), joined.view(material)] as const;
  const drawn = (view: View, ...keys: string[]) => {
    joined.draw(
      view,
      keys.map((key) => ({ key, from: 0, to: 36 })),
    );
    renderer.render(view.mesh, camera);
    const gl = renderer.getContext();
    const pixel = new Uint8Array(4);
    gl.readPixels(4, 4, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return pixel[0];
  };
  joined.add('aside', row(5));
  expect(views.map((view) => drawn(view, 'aside'))).toEqual([0, 0]);
  expect(drawn(views[0], 'aside', 'aside', 'aside')).toBe(0);
  joined.add('ahead', row(0));
  expect(views.map((view) => drawn(view, 'ahead'))).toEqual([255, 255]);
  joined.dispose();
  renderer.dispose();
});

test('a large geometry is sorted by place and size of its pieces, and loses none', () => {
  const pieces = Pieces.joining(new Map([[material, { into: plainMaterial }]]), { x: 100, z: 0, side: 8, across: 2 });
  // A house, a bucket and a nail to the west; a house to the east that reaches beyond the grid.
  pieces.place(box(), 0xffffff, [104, 0, 4], 0.1);
  pieces.in(material).place(box(), 0xffffff, [104, 0, 4], 0.3);
  pieces.place(box(), 0xffffff, [117, 0, 4], 4);
  pieces.place(box(), 0xffffff, [102, 0, 4], 4);
  const meshes = pieces.build().children as View['mesh'][];
  expect(meshes).toHaveLength(1);
  const { geometry } = meshes[0]!;
  const cells = cellsOf(geometry);
  expect(cells.map(({ from, ends }) => [from, ...ends])).toEqual([
    [0, 36, 36, 72, 108],
    [108, 144, 144, 144, 144],
  ]);
  expect(cells.map((cell) => [cell.box.min.x, cell.box.max.x])).toEqual([
    [100, expect.closeTo(104.15)],
    [115, 119],
  ]);
  const widths = [0, 36, 72, 108].map((from) => {
    const xs = Array.from({ length: 36 }, (_, i) =>
      geometry.getAttribute('position').getX(geometry.index!.getX(from + i)),
    );
    return Math.max(...xs) - Math.min(...xs);
  });
  expect(widths).toEqual([4, expect.closeTo(0.3), expect.closeTo(0.1), 4]);
});

test('posts, and what they are known by, show from as far away as walls', () => {
  const pieces = Pieces.joining(new Map(), { x: 0, z: 0, side: 8, across: 1 });
  const lamp = pieces.telling();
  lamp.place(box(), 0xffffff, [4, 1.5, 4], 0.2);
  pieces.place(box(), 0xffffff, [4, 0.75, 4], [0.05, 1.5, 0.05]);
  // A fence's is no post that carries anything.
  pieces.place(box(), 0xffffff, [5, 0.3, 4], [0.05, 0.6, 0.05]);
  const [mesh] = pieces.build().children as View['mesh'][];
  expect(cellsOf(mesh!.geometry).map(({ ends }) => ends)).toEqual([[72, 72, 72, 108]]);
});
