/** Everything the chart is made of, in the order in which it is made. */

import { createJobs } from '../../layers/live/marks/jobs.ts';
import { createBoats } from './boats/boats.ts';
import { createBuilding } from './chart/building.ts';
import { createStreaming } from './chart/streaming.ts';
import type { SeaContext } from './context.ts';
import { createFog } from './fog/fog.ts';
import { createGulls } from './gulls.ts';
import { createLand } from './land/land.ts';
import { buildMainland } from './land/mainland.ts';
import { createProps } from './land/props.ts';
import { createSigns } from './land/signs.ts';
import { createMarker } from './picking/marker.ts';
import { createLandmarks } from './port/landmarks.ts';
import { createMarkers } from './port/markers.ts';
import { createPort } from './port/port.ts';
import { createSky } from './water/sky.ts';
import { createWater } from './water/water.ts';

export type SeaLayers = ReturnType<typeof createLayers>;

export function createLayers(ctx: SeaContext) {
  const building = createBuilding(ctx);
  ctx.stage.scene.add(ctx.labels.mesh, buildMainland(ctx.summary, ctx.low));
  createPort(ctx);
  return {
    fog: createFog(ctx),
    sky: createSky(ctx),
    water: createWater(ctx),
    land: createLand(ctx),
    props: createProps(ctx),
    signs: createSigns(ctx),
    landmarks: createLandmarks(ctx),
    markers: createMarkers(ctx),
    boats: createBoats(ctx),
    gulls: createGulls(ctx),
    marker: createMarker(ctx),
    jobs: createJobs({ quality: ctx.quality, labels: ctx.labels, sea: true }),
    building,
    streaming: createStreaming(ctx, building.changed),
  };
}
