/** For tests that look at no picture: without a GPU, a single one of a large scene can take seconds. */

const gl = WebGL2RenderingContext.prototype;
const DRAWS = ['drawArrays', 'drawElements', 'drawArraysInstanced', 'drawElementsInstanced'] as const;

/** From now on this page, or another one, does all the work for a picture, but draws none. */
export function drawNothing(page: typeof globalThis = window): void {
  for (const name of DRAWS) page.WebGL2RenderingContext.prototype[name] = () => {};
}

/** From now on this page takes its GPU for a good phone's, and draws what it draws there: shadows, for one. */
export function drawAsPhones(): void {
  const UNMASKED_RENDERER_WEBGL = 37446;
  const { getParameter } = gl;
  gl.getParameter = function (name) {
    return name === UNMASKED_RENDERER_WEBGL ? 'Adreno (TM) 650' : getParameter.call(this, name);
  };
}

/** What a vertex array reads: its triangles, and the attributes by their number. */
interface Sources {
  index: WebGLBuffer | null;
  attributes: (WebGLBuffer | null)[];
  enabled: Set<number>;
}

/**
 * Counts, from now on, the draws that read buffers which were deleted. Browsers say nothing of it: the vertex array
 * keeps the old data, and nothing that is uploaded later reaches it.
 */
export function countStaleDraws(): { draws: number } {
  const stale = { draws: 0 };
  const deleted = new WeakSet<WebGLBuffer>();
  const empty = (): Sources => ({ index: null, attributes: [], enabled: new Set() });
  const arrays = new WeakMap<object, Sources>();
  const bound = new WeakMap<WebGL2RenderingContext, { array: Sources; buffer: WebGLBuffer | null }>();
  const sourcesOf = (owner: object): Sources => {
    const known = arrays.get(owner) ?? empty();
    arrays.set(owner, known);
    return known;
  };
  const now = (context: WebGL2RenderingContext) => {
    const known = bound.get(context) ?? { array: sourcesOf(context), buffer: null };
    bound.set(context, known);
    return known;
  };
  type Note = (context: WebGL2RenderingContext, ...args: never[]) => void;
  const before = (name: keyof WebGL2RenderingContext, note: Note) => {
    const call = gl[name] as (...args: unknown[]) => unknown;
    Object.assign(gl, {
      [name](this: WebGL2RenderingContext, ...args: never[]) {
        note(this, ...args);
        return call.apply(this, args);
      },
    });
  };

  before('bindBuffer', (context, target: number, buffer: WebGLBuffer | null) => {
    if (target === gl.ARRAY_BUFFER) now(context).buffer = buffer;
    if (target === gl.ELEMENT_ARRAY_BUFFER) now(context).array.index = buffer;
  });
  before('bindVertexArray', (context, array: WebGLVertexArrayObject | null) => {
    now(context).array = sourcesOf(array ?? context);
  });
  before('deleteBuffer', (context, buffer: WebGLBuffer | null) => {
    if (!buffer) return;
    deleted.add(buffer);
    // The array that is bound lets go of it.
    const { array } = now(context);
    if (array.index === buffer) array.index = null;
    array.attributes = array.attributes.map((source) => (source === buffer ? null : source));
  });
  for (const name of ['vertexAttribPointer', 'vertexAttribIPointer'] as const)
    before(name, (context, i: number) => {
      const { array, buffer } = now(context);
      array.attributes[i] = buffer;
    });
  before('enableVertexAttribArray', (context, i: number) => now(context).array.enabled.add(i));
  before('disableVertexAttribArray', (context, i: number) => now(context).array.enabled.delete(i));
  for (const name of DRAWS)
    before(name, (context) => {
      const { index, attributes, enabled } = now(context).array;
      const read = [...enabled].map((i) => attributes[i]);
      if (name.startsWith('drawElements')) read.push(index);
      if (read.some((buffer) => buffer && deleted.has(buffer))) stale.draws++;
    });
  return stale;
}
