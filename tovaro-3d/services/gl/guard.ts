/** Keeps one failing part of a scene from taking the picture down with it. */

/** One thing that a frame does, with the name under which the host hears of its failure. */
export type Step<A extends unknown[]> = readonly [name: string, run: (...args: A) => void];

/** What has failed so often is left out. */
export const STRIKES = 3;

export interface Guard {
  /** Names that have failed; they are not told again. */
  readonly told: Set<string>;
  /** Tells the host and the console about a failure, the first time that it has this name. */
  report(name: string, error: unknown): void;
  /**
   * Does something; what keeps failing is left out from then on. Whatever is done for each of many names the `one` it is
   * done for: only that is left out, until another takes its place.
   */
  run<A = void>(name: string, act: (argument: A) => void, one?: object, argument?: A): void;
  /** Runs steps in turn; false when one of them told the host something that made it close the scene. */
  all<A extends unknown[]>(steps: readonly Step<A>[], ...args: A): boolean;
}

export function createGuard(
  signal: AbortSignal,
  tell: (code: string, error: unknown) => void,
  strikes = STRIKES,
): Guard {
  const told = new Set<string>();
  const failures = new WeakMap<object, number>();

  function report(name: string, error: unknown): void {
    if (told.has(name)) return;
    told.add(name);
    const code = `LAYER_FAILED:${name}`;
    console.error(code, error);
    tell(code, error);
  }

  const isOut = (one: object) => (failures.get(one) ?? 0) >= strikes;

  function fail(name: string, one: object, error: unknown): void {
    failures.set(one, (failures.get(one) ?? 0) + 1);
    report(name, error);
  }

  return {
    told,
    report,
    run(name, act, one = act, argument) {
      if (isOut(one)) return;
      try {
        act(argument!);
      } catch (error) {
        fail(name, one, error);
      }
    },
    all(steps, ...args) {
      for (const step of steps) {
        if (signal.aborted) return false;
        if (isOut(step[1])) continue;
        try {
          step[1](...args);
        } catch (error) {
          fail(step[0], step[1], error);
        }
      }
      return !signal.aborted;
    },
  };
}
