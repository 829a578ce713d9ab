import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { promise } from "#core/utilities/promises/promises.ts";
import { isPromiseLike } from "#core/utilities/values/guards.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/** A function that releases something, or an object that knows how to `dispose` of itself. */
export type Releasable = Disposer | { readonly dispose: Disposer } | null | undefined;

/** Releases all that it holds, and can be filled again afterwards. */
export type DisposerCollection = {
  (): unknown;
  readonly push: (...added: readonly Releasable[]) => void;
};

/**
 * Gathers what has to be released together:
 *
 *     const stop = disposer(addWindowEventListener("resize", update));
 *     stop.push(reaction(…));
 *     stop();
 *
 * All is released even if some of it fails. The errors are thrown afterwards.
 */
export const disposer = (...initial: readonly Releasable[]): DisposerCollection => {
  const held = [...initial];

  const releaseAll = () => {
    const errors: unknown[] = [];

    const outcomes = held.splice(0).map((each) => {
      try {
        return typeof each === "function" ? each() : each?.dispose();
      } catch (error) {
        errors.push(error);
        return undefined;
      }
    });

    if (!outcomes.some(isPromiseLike)) {
      return throwAll(errors);
    }

    // Closing the application waits for what takes its time, whatever else has failed.
    return Promise.allSettled(outcomes).then((settled) =>
      throwAll([...errors, ...promise.fromAllSettled(settled).errors]),
    );
  };

  return Object.assign(releaseAll, {
    push: (...added: readonly Releasable[]) => {
      held.push(...added);
    },
  });
};

const throwAll = (errors: readonly unknown[]): void => {
  if (errors.length > 1) {
    throw new AggregateError(errors, formatUnknownError(errors));
  }

  if (errors.length > 0) {
    throw errors[0];
  }
};
