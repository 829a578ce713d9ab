import type { Alias, Injectable } from "#core/container/alias.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, type InjectionToken2 } from "#core/container/injection-token.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";

/** The implementations of shared functions in this process, by the functions' ids. */
export const implementationInjectionToken = getInjectionToken2<() => AnyFunction>({
  id: "implementation",
  cardinality: "zero-or-many",
})();

/** How the answer comes: as a promise, at once, or piece by piece. */
export type Way = "asynchronous" | "synchronous" | "streamed";

/** The function that a window calls in place of an implementation that only main has. */
export const askMainInjectionToken = getInjectionToken2<(id: string, way: Way) => AnyFunction>({
  id: "ask-main",
  cardinality: "one",
})();

const getFunctionFor =
  <AnyShared extends AnyFunction>(way: Way) =>
  <Shared extends AnyShared>(
    id: string,
    injectionToken?: InjectionToken2<() => Shared>,
  ): Injectable<() => Shared> =>
    getInjectable<Shared>({
      id,
      ...(injectionToken && { injectionToken }),
      instantiate: (di) =>
        (di.injectMany(implementationInjectionToken.for(id))[0] ??
          di.inject(askMainInjectionToken, id, way)) as Shared,
    });

/**
 * Declares a function that both processes have, to be registered in both. It runs where it is
 * implemented: a window without an implementation asks main.
 *
 *     // contracts.ts
 *     export const readLinkInjectable =
 *       getSharedFunction<(path: string) => Promise<Result<string>>>("read-link");
 *
 *     // main/links.ts
 *     export const readLinkImplementation = implement(readLinkInjectable, (di) => {
 *       const { readlink } = di.inject(fsInjectable);
 *
 *       return withTryForResult(promisify(readlink));
 *     });
 *
 * What crosses is plain data, errors with all that they tell, and an abort signal among the arguments,
 * which also aborts when the page goes that called.
 * The id is unique among all shared functions.
 */
export const getSharedFunction =
  getFunctionFor<(...args: never) => Promise<unknown>>("asynchronous");

/** The page that calls it stands still until main has answered: only where it can't go on without. */
export const getSynchronousSharedFunction = getFunctionFor("synchronous");

/** Main makes values as fast as they are read. It ends with the reading, the signal or the page. */
export const getSharedStream =
  getFunctionFor<(...args: never) => AsyncIterable<unknown>>("streamed");

/** A function that each process implements in its own way. */
export const getLocalFunction = <Local extends AnyFunction>(
  id: string,
  injectionToken?: InjectionToken2<() => Local>,
): Injectable<() => Local> =>
  getInjectable<Local>({
    id,
    ...(injectionToken && { injectionToken }),
    instantiate: (di) => di.inject(implementationInjectionToken.for(id)) as Local,
  });

/** `id` is that of the function, and the two have the same type. */
export const implement = <Shared extends AnyFunction>(
  { id }: Alias<() => Shared>,
  instantiate: (di: Di) => Shared,
  options: { readonly causesSideEffects?: boolean } = {},
) =>
  getInjectable({
    ...options,
    id: `${id}-implementation`,
    injectionToken: implementationInjectionToken.for(id),
    instantiate,
  });
