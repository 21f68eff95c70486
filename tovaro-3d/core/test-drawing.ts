/** For tests that look at no picture: without a GPU, a single one of a large scene can take seconds. */

const gl = WebGL2RenderingContext.prototype;

/** From now on this page does all the work for a picture, but draws none. */
export function drawNothing(): void {
  const nothing = () => {};
  Object.assign(gl, { drawArrays: nothing, drawElements: nothing });
  Object.assign(gl, { drawArraysInstanced: nothing, drawElementsInstanced: nothing });
}
