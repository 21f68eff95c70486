/*
 * Draws a high-quality infantry batch once and prints, for each shader program that three.js made
 * for it, the active attributes with their locations. It expects nothing of the result.
 */
import { Matrix4, OrthographicCamera, Scene, WebGLRenderer } from 'three';
import { test } from 'vitest';
import { createModels } from './models.ts';
test('x', () => {
  const renderer = new WebGLRenderer();
  const models = createModels('high', renderer);
  const look = { form: 'sprite', color: 'red', gear: { weapon: 'sword' } };
  const batch = models.generalBatch('infantry', 2, false, look);
  batch.set(batch.alloc(), new Matrix4());
  models.commit();
  const gl = renderer.getContext();
  // Programs are made when something is first drawn, so the list below is filled by this call.
  renderer.render(new Scene().add(models.root), new OrthographicCamera());
  for (const one of renderer.info.programs!) {
    const { program } = one as unknown as { program: WebGLProgram };
    const n = gl.getProgramParameter(program, gl.ACTIVE_ATTRIBUTES);
    console.log(Array.from({ length: n }, (_, i) => gl.getActiveAttrib(program, i)!.name + gl.getAttribLocation(program, gl.getActiveAttrib(program, i)!.name)).join(' '));
  }
});
