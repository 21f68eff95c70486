import { MinStd } from '../../tovaro-3d/core/random.ts';

/** Seeded choices: the same seed builds the same town. */
export class Dice {
  private readonly source: MinStd;

  constructor(seed: number) {
    this.source = new MinStd((seed % 2147483646) + 1);
    // The first draws of neighbouring seeds lie close together.
    for (let i = 0; i < 4; i++) this.source.next();
  }

  unit(): number {
    return this.source.unit();
  }

  chance(p: number): boolean {
    return this.unit() < p;
  }

  /** A whole number from a to b, both included. */
  int(a: number, b: number): number {
    return a + Math.min(b - a, Math.floor(this.unit() * (b - a + 1)));
  }

  pick<V>(list: readonly V[]): V {
    return list[this.int(0, list.length - 1)]!;
  }
}
