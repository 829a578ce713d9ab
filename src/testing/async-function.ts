import { type Mock, vi } from "vitest";
import type { AnyFunction } from "#core/utilities/values/types.ts";
import { flushPromises } from "./time.ts";

type Outcome<F extends AnyFunction> = Awaited<ReturnType<F>>;

export type AsyncFunction<F extends AnyFunction> = Mock<F> & {
  /** Fulfils the oldest promise that is still pending, and lets go on what waited for it. */
  readonly resolve: (value: Outcome<F>) => Promise<void>;
  readonly reject: (reason: unknown) => Promise<void>;
};

/**
 * A function whose calls stay pending until the test settles them:
 *
 *     const readFile = asyncFn<(path: string) => Promise<string>>();
 *     showFile("notes.txt");
 *     await readFile.resolve("some text");
 */
export const asyncFn = <F extends AnyFunction>(): AsyncFunction<F> => {
  const pending: PromiseWithResolvers<Outcome<F>>[] = [];

  const takeOldest = () => {
    const oldest = pending.shift();

    if (!oldest) {
      throw new Error("Tried to settle a call of an asynchronous function, but none is pending");
    }

    return oldest;
  };

  const fn = vi.fn(() => {
    const call = Promise.withResolvers<Outcome<F>>();
    pending.push(call);

    return call.promise;
  });

  return Object.assign(fn as unknown as Mock<F>, {
    resolve: async (value: Outcome<F>) => {
      takeOldest().resolve(value);
      await flushPromises();
    },
    reject: async (reason: unknown) => {
      takeOldest().reject(reason);
      await flushPromises();
    },
  });
};
