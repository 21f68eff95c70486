// npm start: the sample town's host with the view in it.
import { installPackages } from './setup.mjs';

installPackages();
const { serve } = await import('./serve.mjs');
const { url } = await serve(Number(process.env.PORT) || 5173);
console.log(`The sample town: ${url}/shell/\nThe model gallery: ${url}/shell/gallery.html`);
