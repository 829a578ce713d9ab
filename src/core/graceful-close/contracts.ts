import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/**
 * Lets the close of the application call the disposer, and wait for it for a while. The work id names it
 * when it takes too long or fails. Gives the function that takes the work back once it is done:
 *
 *     const withdraw = involveInGracefulClose(`write-file(${path})`, () => written);
 */
export const involveInGracefulCloseOfApplicationInjectionToken = getServiceInjectionToken<
  (workId: string, disposer: Disposer) => () => void
>("involve-in-graceful-close-of-application");

/**
 * Lets the close of the application end what a function starts, unless its owner has done so before:
 *
 *     const watch = withAutoDispose((path: string) => startWatching(path));
 *     const stop = watch("/home/anna/.kube/config");
 */
export const withAutoDisposeInjectionToken = getServiceInjectionToken<
  <Arguments extends readonly unknown[]>(
    start: (...args: Arguments) => Disposer,
  ) => (...args: Arguments) => Disposer
>("with-auto-dispose-injection-token");

/**
 * Lets the signal that a function takes as its last argument also abort when the time is up, or when the
 * application closes: `withTimeToLive(fetchCharts, { timeoutMs: 10_000 })(url, signal)`
 */
export const withTimeToLiveInjectionToken =
  getServiceInjectionToken<
    <Arguments extends readonly unknown[], Outcome>(
      toBeLimited: (...args: [...Arguments, AbortSignal]) => Outcome,
      options: { readonly timeoutMs: number },
    ) => (...args: [...Arguments, AbortSignal]) => Outcome
  >("with-time-to-live");

/** The disposers that containers of tests have yet to call, all of them together. Empty in the application. */
export const globalDisposers = new Set<Disposer>();
