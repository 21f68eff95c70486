/** What all workshops have in common. */

import { table } from '../../../art/furniture/joinery.ts';
import { hammer, STEEL } from '../../../art/furniture/tools.ts';
import { HALL } from '../../../art/kit/place.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { RoomBuilder, RoomKit, RoomSize, ShellSpec } from '../kit/kit.ts';

/** Builds one in its colours; `fill` puts in what is worked with. */
export function workshop(
  H: number,
  colours: Omit<ShellSpec, keyof RoomSize>,
  fill: (kit: RoomKit, size: RoomSize) => void,
): RoomBuilder {
  // Nothing is built until the scene calls this with its kit.
  return (kit) => {
    const size = { W: 10, D: 7.5, H };
    // The type of `colours` leaves out the measures, so the spread cannot override the size that
    // `fill` and the scene also get.
    kit.shell({ ...size, ...colours });
    fill(kit, size);
    // Hung by the height, so a room of 4.4 has them at 3.55.
    for (const x of [-2.4, 2.4]) kit.lantern([x, H - 0.85, 0.6]);
    return size;
  };
}

/** Where tools are mended. */
export function toolBench(kit: RoomKit, p: Vec3): void {
  // The name is fixed, so two benches in one room would share it.
  kit.interactive(
    'tool_table',
    kit.fns(['repair']),
    p,
    (place) => {
      table(place, [1.5, 0.8, 0.7]);
      hammer(place.at([-0.35, 0.84, 0.05], [Math.PI / 2, 0, 0.9]), 0.46);
      place.box([0.2, 0.82, 0.1], [0.6, 0.03, 0.08], STEEL, [0, 0.15, 0]);
      // The stone sinks a little into its tray, whose top is at 0.825.
      place.box([0.45, 0.84, -0.16], [0.32, 0.08, 0.14], HALL.stone);
      place.box([0.45, 0.81, -0.16], [0.38, 0.03, 0.19], HALL.teakDark);
    },
    { text: '工具台（修工具）', plate: 1.5 },
  );
}
