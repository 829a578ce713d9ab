import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/**
 * Lets the close of the application call the disposer, and wait for it for a while. The work id names it
 * when it takes too long or fails. Gives the function that takes the work back once it is done:
 *
 *     const withdraw = involveInGracefulClose(`write-file(${path})`, () => written);
 */
export const involveInGracefulCloseOfApplicationInjectionToken = getInjectionToken2<
  () => (workId: string, disposer: Disposer) => () => void
>({ id: "involve-in-graceful-close-of-application", cardinality: "one" })();

/**
 * Lets the close of the application end what a function starts, unless its owner has done so before:
 *
 *     const watch = withAutoDispose((path: string) => startWatching(path));
 *     const stop = watch("/home/anna/.kube/config");
 */
export const withAutoDisposeInjectionToken = getInjectionToken2<
  () => <Arguments extends readonly unknown[]>(
    start: (...args: Arguments) => Disposer,
  ) => (...args: Arguments) => Disposer
>({ id: "with-auto-dispose-injection-token", cardinality: "one" })();

/**
 * Lets the signal that a function takes as its last argument also abort when the time is up, or when the
 * application closes: `withTimeToLive(fetchCharts, { timeoutMs: 10_000 })(url, signal)`
 */
export const withTimeToLiveInjectionToken = getInjectionToken2<
  () => <Arguments extends readonly unknown[], Outcome>(
    toBeLimited: (...args: [...Arguments, AbortSignal]) => Outcome,
    options: { readonly timeoutMs: number },
  ) => (...args: [...Arguments, AbortSignal]) => Outcome
>({ id: "with-time-to-live", cardinality: "one" })();

/** What containers of tests have yet to dispose of, all of them together. Empty in the application. */
export const globalDisposers = new Set<Disposer>();
