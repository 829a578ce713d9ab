import { isPromise } from "#core/utilities/promises/promises.ts";

type Chain<Current> = {
  readonly apply: <Next>(
    step: (value: Awaited<Current>) => Next,
  ) => Chain<Current extends Promise<unknown> ? Promise<Awaited<Next>> : Next>;
  readonly toInner: () => Current;
};

/**
 * Passes a value through one step after the other, waiting for promises on the way:
 *
 *     const names = await pipechain(fetchPods()).apply(result.map(toNames)).toInner();
 */
export const pipechain = ((current: unknown) => ({
  apply: (step: (value: unknown) => unknown) =>
    pipechain(isPromise(current) ? current.then(step) : step(current)),
  toInner: () => current,
})) as <Current>(current: Current) => Chain<Current>;
