import type { Injectable } from "#core/container/alias.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, type InjectionToken2 } from "#core/container/injection-token.ts";
import type { AnyFunction } from "#core/utilities/types.ts";

type TokenOf<Shared> = InjectionToken2<() => Shared>;

/** What does the work of a shared function in this process, by the function's id. */
export const implementationInjectionToken = getInjectionToken2<() => AnyFunction>({
  id: "implementation",
  cardinality: "zero-or-many",
})();

/** What a window calls in place of an implementation that only main has. */
export const askMainInjectionToken = getInjectionToken2<
  (id: string, way: "asynchronous" | "synchronous") => AnyFunction
>({ id: "ask-main", cardinality: "one" })();

const getFunctionFor =
  (way: "asynchronous" | "synchronous") =>
  <Shared extends AnyFunction>(
    id: string,
    injectionToken?: TokenOf<Shared>,
  ): Injectable<() => Shared> =>
    getInjectable<Shared>({
      id,
      ...(injectionToken && { injectionToken }),
      instantiate: (di) =>
        (di.injectMany(implementationInjectionToken.for(id))[0] ??
          di.inject(askMainInjectionToken, id, way)) as Shared,
    });

/**
 * Declares a function that both processes have, registered in both. It runs where it is implemented:
 * a window without an implementation asks main.
 *
 *     // contracts.ts
 *     export const readLinkInjectable =
 *       getSharedFunction<(path: string) => Promise<Result<string>>>("read-link");
 *
 *     // main/links.ts
 *     export const readLinkImplementation = implement(readLinkInjectable, (di) => {
 *       const { readlink } = di.inject(fsInjectable);
 *
 *       return withTryForResult(readlink);
 *     });
 *
 * What crosses is plain data, errors with all that they tell, and abort signals. The id is unique among
 * all shared functions.
 */
export const getSharedFunction = getFunctionFor("asynchronous");

/** The page that calls it stands still until main has answered: only where it can't go on without. */
export const getSynchronousSharedFunction = getFunctionFor("synchronous");

export const implement = <Shared extends AnyFunction>(
  { id }: Injectable<() => Shared>,
  instantiate: (di: Di) => Shared,
) =>
  getInjectable({
    id: `${id}-implementation`,
    injectionToken: implementationInjectionToken.for(id),
    instantiate,
  });
