/*
 * Feeds a probe made-up times and positions and checks the reports it hands to its sender. Each
 * test gets a fresh probe that is already switched on, gives it notes, samples and frames, and
 * lets a frame five seconds after the start set off the report. The tests run from start to end
 * without awaiting, so the animation loop that the probe starts for itself cannot slip real frames
 * in between.
 */
import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { MotionProbe, type ProbeReport } from './probe.ts';

function started(): { probe: MotionProbe; reports: ProbeReport[]; start: number } {
  const probe = new MotionProbe();
  const reports: ProbeReport[] = [];
  probe.setSender((report) => reports.push(report));
  probe.enable(true);
  // Read after enabling, so it is no earlier than the probe's own start, and a frame at start +
  // 5000 surely completes the five seconds.
  return { probe, reports, start: performance.now() };
}

test('a report without motion tells which events did not happen', () => {
  const { probe, reports, start } = started();
  probe.note('marchSet');
  // The first frame has no earlier one to measure from, so the report counts 0 intervals.
  probe.frame(start + 5000);
  // Once switched off, the probe ignores the next note and frame, which leaves a single report.
  probe.enable(false);
  probe.note('marchSet');
  probe.frame(start + 20_000);
  expect(reports).toEqual([
    {
      type: 'motionProbe',
      frame: { n: 0, p50: 0, p95: 0, max: 0, over50: 0 },
      kinds: {},
      notes: { pixelRatio: 0, clockStale: 0, clockReset: 0, marchSet: 1 },
    },
  ]);
});

test('jumps are told from steady walking and from long pauses', () => {
  const { probe, reports, start } = started();
  probe.setTrace('pet:*');
  const camera = new PerspectiveCamera(50, 1, 0.1, 50);
  camera.position.set(0, 6, 0);
  camera.lookAt(0, 0, 0);
  // Projecting uses the inverse world matrix; no renderer refreshes it here, so it would still be
  // that of an unmoved camera.
  camera.updateMatrixWorld();
  let x = -2;
  let now = start;
  const walk = (frames: number) => {
    for (let i = 0; i < frames; i++) {
      now += 16;
      // 0.032 units in 16 ms make a steady 2 units per second.
      x += 0.032;
      probe.track('pet', 'a', { x, z: 1 }, i % 2 === 0, now, camera);
      probe.track('pet', 'b', { x: 0, z: 0 }, false, now);
    }
  };
  walk(20);
  x += 0.5;
  walk(20);
  // With the next step this makes a gap of 416 ms, over the 250 ms limit, so the leap of 3 units
  // counts neither as a sample nor as a jump.
  now += 400;
  x += 3;
  walk(10);
  for (let t = 0; t < 4; t++) probe.frame(start + [4000, 4016, 4100, 5000][t]!);
  probe.enable(false);
  const [report] = reports as [ProbeReport & { kinds: Record<string, unknown>; trace: number[][]; jumpLog: string[] }];
  // The intervals are 16, 84 and 900: index floor(3 × 0.5) = 1 gives 84, floor(3 × 0.95) = 2 gives
  // 900.
  expect(report.frame).toEqual({ n: 3, p50: 84, p95: 900, max: 900, over50: 2 });
  // Each pet has 50 samples, less the first and the one after the pause: 2 × 48 = 96. Only "a"
  // moves. The 94 is the fall from 33.25 back to 2 after the jump, one deviation among 28, so the
  // 95th percentile stays 0.
  expect(report.kinds.pet).toEqual({
    n: 96,
    moving: 48,
    speedDevP95: 0,
    speedDevMax: 94,
    jumps: 1,
    screenJumps: 1,
    notAnimating: 25,
  });
  expect(report.jumpLog).toEqual(['pet:a|d0.53|e0.032|dt16|v2.00>33.25|(-1.36,1.00)->(-0.83,1.00)']);
  // The wildcard settles on "a", the first pet met; its trace also keeps the two samples that the
  // statistics leave out.
  expect(report.trace).toHaveLength(50);
  expect(report.trace[0]!.slice(1)).toEqual([-1.968, 1, 1]);
  expect(report.frames).toEqual([16, 84, 900]);
});
